/*
 * Gives its own transform the source's position and rotation, each with an offset, on the axes
 * that are chosen.
 */
#include "engine/anim/parent_constraint.h"

namespace zarn {

static Vector3 Choose(int axes, Vector3 followed, Vector3 own) {
  // With axes = 5, x and z come from `followed` and y from `own`.
  return {axes & 1 ? followed.x : own.x, axes & 2 ? followed.y : own.y, axes & 4 ? followed.z : own.z};
}

void ParentConstraint::Animate() {
  if (!source) return;
  const Quaternion turn = source->rotation();
  Transform& own = transform();
  if (translationAxes != 0) {
    own.SetPosition(Choose(translationAxes, source->position() + turn * translationOffset, own.position()));
  }
  if (rotationAxes != 0) {
    // The offset turns first, within the source's own axes.
    const Vector3 degrees = (turn * Quaternion::Euler(rotationOffset)).EulerAngles();
    own.SetEulerAngles(Choose(rotationAxes, degrees, own.eulerAngles()));
  }
}

}  // namespace zarn
