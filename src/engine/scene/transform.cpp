/*
 * Keeps the local position, rotation and scale of an object and derives its world values from the
 * chain of parents. A change only marks the world matrix as old, here and below; the next one who
 * asks computes it, parents first. World rotations are carried through the chain as quaternions
 * instead of being read from the matrix, because a mirrored scale can't be told from a turn there.
 * Changing the parent uses both to find local values that keep the object in its place.
 */
#include "engine/scene/transform.h"

#include <algorithm>

#include "engine/core/error.h"
#include "engine/scene/game_object.h"
#include "engine/scene/scene.h"

namespace zarn {
namespace {

// The same turn seen from the other side of each mirrored axis.
Quaternion Mirror(Vector3 scale, Quaternion q) {
  // With a scale of (-1, 1, 1) the X part stays and Y and Z change sign, so 30 degrees about Z
  // become -30. Doing it twice gives the first rotation again, which FromWorld relies on. A scale
  // of 0 counts as not mirrored.
  const float x = scale.x < 0 ? -1 : 1, y = scale.y < 0 ? -1 : 1, z = scale.z < 0 ? -1 : 1;
  return {q.x * y * z, q.y * x * z, q.z * x * y, q.w};
}

// Turns each column back and reads it along its own axis. That keeps the sign of a mirrored axis,
// which the column's length would lose; what leans towards other axes is dropped.
Vector3 ScaleOf(const Matrix4x4& matrix, Quaternion rotation) {
  const Quaternion back = rotation.Inverse();
  return {(back * matrix.Column(0)).x, (back * matrix.Column(1)).y, (back * matrix.Column(2)).z};
}

}  // namespace

Transform::Transform() {
  isStarted = true;
  hasFixedUpdate = hasUpdate = hasLateUpdate = hasGui = false;
}

// Null for an object without a parent, whose local values are then its world values.
Transform* Transform::Above() const {
  const GameObject* parent = gameObject().parentObject;
  return parent != nullptr ? parent->ownTransform : nullptr;
}

void Transform::MarkMoved() {
  // Whatever is below an old matrix is old too, so there is nobody left to tell. This holds
  // because localToWorldMatrix brings the parents up to date before the object itself.
  if (isWorldOld) return;
  isWorldOld = true;
  // A listener must not add or remove listeners of this transform from OnMoved, since the loop
  // walks the list itself.
  for (MoveListener* listener : moveListeners) listener->OnMoved();
  for (const Own<GameObject>& child : gameObject().children) child->ownTransform->MarkMoved();
}

void Transform::Place(Vector3 localPosition) {
  ownPosition = localPosition;
  MarkMoved();
}

void Transform::SetLocalPosition(Vector3 position) {
  Place(position);
  // Comes last, so that an override sees the new position. It can correct it with Place, which
  // doesn't lead back here.
  OnPositionWritten();
}

void Transform::SetLocalRotation(Quaternion rotation) {
  // Inverse only flips signs, which is right only for length 1.
  ownRotation = rotation.Normalized();
  MarkMoved();
}

void Transform::SetLocalScale(Vector3 scale) {
  ownScale = scale;
  MarkMoved();
}

// Below a parent at x = 10 with scale 2, the world position 14 becomes the local 2.
void Transform::SetPosition(Vector3 position) {
  const Transform* above = Above();
  SetLocalPosition(above != nullptr ? above->InverseTransformPoint(position) : position);
}

// The scale of this object mirrors what is below it, so it acts on `local` before the object's own
// rotation does.
Quaternion Transform::ToWorld(Quaternion local) const {
  const Quaternion here = ownRotation * Mirror(ownScale, local);
  const Transform* above = Above();
  return above != nullptr ? above->ToWorld(here) : here;
}

// Undoes ToWorld from the top down, so the parents take their part away before this object does.
Quaternion Transform::FromWorld(Quaternion world) const {
  const Transform* above = Above();
  const Quaternion here = above != nullptr ? above->FromWorld(world) : world;
  return Mirror(ownScale, ownRotation.Inverse() * here);
}

Quaternion Transform::rotation() const {
  const Transform* above = Above();
  // Starts at the parent, because an object's own scale doesn't mirror its own rotation.
  return above != nullptr ? above->ToWorld(ownRotation) : ownRotation;
}

void Transform::SetRotation(Quaternion rotation) {
  const Transform* above = Above();
  SetLocalRotation(above != nullptr ? above->FromWorld(rotation) : rotation);
}

Vector3 Transform::lossyScale() const { return ScaleOf(localToWorldMatrix(), rotation()); }

// The reference is to the stored matrix, which a later call may overwrite after a move; copy it to
// keep an old place.
const Matrix4x4& Transform::localToWorldMatrix() const {
  if (isWorldOld) {
    const Transform* above = Above();
    world = Matrix4x4::Trs(ownPosition, ownRotation, ownScale);
    if (above != nullptr) world = above->localToWorldMatrix() * world;
    isWorldOld = false;
    ++changes;
  }
  return world;
}

uint32_t Transform::ChangeCount() const {
  // The count only grows when the matrix is computed, so that has to happen first. Three moves
  // between two calls count once.
  localToWorldMatrix();
  return changes;
}

Ptr<Transform> Transform::parent() const { return Above(); }

Ptr<Transform> Transform::root() const {
  const Transform* top = this;
  while (const Transform* above = top->Above()) top = above;
  return const_cast<Transform*>(top);
}

// A null `ancestor` gives false, as the loop then runs off the top.
bool Transform::IsChildOf(Ptr<Transform> ancestor) const {
  const Transform* next = this;
  while (next != nullptr && next != ancestor.Get()) next = next->Above();
  return next != nullptr;
}

// The rotation has to be known before the scale can be read from the matrix. The position is
// written last, through the setter, which marks the move and tells OnPositionWritten once for all
// three values.
void Transform::StandAt(const Matrix4x4& place, Quaternion turn, const Transform* above) {
  const Matrix4x4 local = above != nullptr ? above->worldToLocalMatrix() * place : place;
  ownRotation = (above != nullptr ? above->FromWorld(turn) : turn).Normalized();
  ownScale = ScaleOf(local, ownRotation);
  SetLocalPosition(local.Column(3));
}

void Transform::SetParent(Ptr<Transform> parent, bool keepWorld) {
  if (parent == Above()) return;
  GameObject& object = gameObject();
  // IsChildOf also counts the object itself, so it can't become its own parent either.
  if (parent && parent->IsChildOf(this)) {
    throw ArgumentError(object.Path() + " can't be put below " + parent->gameObject().Path() + ", which stands below it");
  }
  // Both are copied before the move, while the old parents still count. Asking also brings the
  // matrix up to date, so that MarkMoved below doesn't stop at once.
  const Matrix4x4 place = localToWorldMatrix();
  const Quaternion turn = rotation();
  const Ptr<GameObject> before = object.parentObject;
  object.MoveBelow(parent ? &parent->gameObject() : nullptr);
  MarkMoved();
  OnParentSet();
  if (keepWorld) StandAt(place, turn, Above());
  // Comes after StandAt, so that whoever is told finds the final values.
  object.TellMoved(before);
}

int Transform::childCount() const { return static_cast<int>(gameObject().children.size()); }

Ptr<Transform> Transform::GetChild(int index) const {
  const GameObject::Siblings& children = gameObject().children;
  if (index < 0 || static_cast<size_t>(index) >= children.size()) ThrowIndex(index, children.size());
  return children[static_cast<size_t>(index)]->ownTransform;
}

Ptr<Transform> Transform::Find(std::string_view path) const {
  const size_t slash = path.find('/');
  const std::string_view name = path.substr(0, slash);
  for (const Own<GameObject>& child : gameObject().children) {
    if (child->name() != name) continue;
    if (slash == path.npos) return child->ownTransform;
    // A dead end isn't the end: for "A/B" with two children named A, the second is tried when the
    // first has no B.
    if (Ptr<Transform> found = child->ownTransform->Find(path.substr(slash + 1))) return found;
  }
  return nullptr;
}

int Transform::siblingIndex() const {
  const GameObject::Siblings* siblings = gameObject().OwnSiblings();
  // Also 0 for an object that is in no list of siblings.
  return siblings != nullptr ? static_cast<int>(gameObject().IndexIn(*siblings)) : 0;
}

void Transform::SetSiblingIndex(int index) {
  GameObject::Siblings* siblings = gameObject().OwnSiblings();
  if (siblings == nullptr) return;
  const auto from = siblings->begin() + siblingIndex();
  const auto to = siblings->begin() + std::clamp(index, 0, static_cast<int>(siblings->size()) - 1);
  if (from == to) return;
  // Moves one entry and keeps the others in order: in a, b, c, d, moving a to 2 gives b, c, a, d,
  // and moving d to 1 gives a, d, b, c.
  if (from < to) std::rotate(from, from + 1, to + 1);
  else std::rotate(to, from, from + 1);
  if (const Transform* above = Above()) above->Notify(&Component::OnChildrenChanged);
}

void Transform::TakeOver(const Transform& other) {
  ownPosition = other.ownPosition;
  ownRotation = other.ownRotation;
  ownScale = other.ownScale;
  // Without this, MarkMoved would return at once for a transform that is already old, and its
  // listeners would hear nothing.
  isWorldOld = false;
  MarkMoved();
}

}  // namespace zarn
