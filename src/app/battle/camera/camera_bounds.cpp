/*
 * Works out rectangles that limit a camera and keeps its view inside them. For CameraBounds, a new
 * rectangle is first only a target; UpdateCamBoundsSmooth moves the smoothed one towards it, and
 * ClampPosByCamRange reads just the smoothed one. ViewAt supplies what the camera sees, measured
 * from where it stands now.
 */
#include "app/battle/camera/camera_bounds.h"

#include <limits>

#include "engine/anim/curve/smooth_damp.h"
#include "engine/gfx/camera.h"

namespace zarn {
namespace {

constexpr float unlimited = std::numeric_limits<float>::infinity();

// So that the seen part stays between the edges; the low one wins.
float Shift(float look, float seenMin, float seenMax, float min, float max) {
  // A view from 4 to 12 in bounds from 0 to 10 moves by -2. A view from 0 to 12 first moves by -2
  // and then back by 2, which is why seenMin has to move along.
  if (seenMax > max) {
    look += max - seenMax;
    seenMin += max - seenMax;
  }
  return seenMin < min ? look + min - seenMin : look;
}

}  // namespace

Ref<CameraBoundsBase> CameraBoundsBase::Max() {
  return MakeRef<CameraBoundsBase>(zarn::Rect(-50000, -50000, 100000, 100000), Vector2(0.5f, 0.5f));
}

bool CameraBoundsBase::AreEqual(const Ref<CameraBoundsBase>& a, const Ref<CameraBoundsBase>& b) {
  // Two missing bounds are equal, but a missing one never equals a present one.
  if (!a || !b) return !a && !b;
  const Vector2 difference = a->AlignRule - b->AlignRule;
  // The rectangles are compared with ==, while the rules may differ by a distance of about
  // 0.00001.
  return a->Rect == b->Rect && difference.Dot(difference) < 9.9999994e-11f;
}

bool CameraBoundsFromLogic::AppliesTo(Vector3 target) const {
  return Enabled() && (IgnorePlayerPos || Rect.Contains({target.x, target.y}));
}

// The edges move and the width and height follow from them. The velocity holds left, right, bottom
// and top in that order, and the caller must keep it from one call to the next.
Rect SmoothRect(Rect current, Rect target, Vector4& velocity, float smoothTime, float dt) {
  const auto damp = [&](float from, float to, float& speed) {
    return SmoothDamp(from, to, speed, smoothTime, unlimited, dt);
  };
  const float left = damp(current.x, target.x, velocity.x);
  const float right = damp(current.x + current.width, target.x + target.width, velocity.y);
  const float bottom = damp(current.y, target.y, velocity.z);
  const float top = damp(current.y + current.height, target.y + target.height, velocity.w);
  return {left, bottom, right - left, top - bottom};
}

Rect ViewAt(const Camera& camera, float depth) {
  // Two opposite corners are enough only for a camera that is not turned.
  const Vector3 low = camera.ViewportToWorldPoint({0, 0, depth}), high = camera.ViewportToWorldPoint({1, 1, depth});
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void CameraBounds::UpdateCamBoundsSmooth(float dt) {
  m_bbRectSmoothed = SmoothRect(m_bbRectSmoothed, m_bbRectTarget, m_rangeRectSmoothVel, DefaultDampTime, dt);
}

Vector3 CameraBounds::ClampPosByCamRange(Vector3 look) const {
  const Transform& place = Camera->transform();
  // Adding the parent's z takes its shift out of the depth: a camera at local z = -25 under a
  // parent at z = 3 still gets a depth of 25.
  const float effect = IgnoreEffectPos && place.parent() ? place.parent()->localPosition().z : 0;
  const Rect view = ViewAt(*Camera, effect - place.position().z), bounds = m_bbRectSmoothed;
  // The view is measured at the present place, so this offset carries it to where it would be at
  // the new one.
  const Vector3 offset = look - place.position();
  return {Shift(look.x, offset.x + view.x, offset.x + view.x + view.width, bounds.x, bounds.x + bounds.width),
          Shift(look.y, offset.y + view.y, offset.y + view.y + view.height, bounds.y, bounds.y + bounds.height), look.z};
}

Rect CameraBounds::GetCurrentViewportRange() const { return ViewAt(*Camera, -Camera->transform().position().z); }

}  // namespace zarn
