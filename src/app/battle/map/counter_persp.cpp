/*
 * Shifts a decoration with the camera so that it keeps covering the same point at depth 0 that it
 * covers when seen from its anchor. Every LateUpdate does this anew from the anchor, so shifts do
 * not add up.
 */
#include "app/battle/map/counter_persp.h"

#include <algorithm>

#include "app/battle/core/battle_utils.h"
#include "engine/core/nearly_equal.h"
#include "engine/gfx/camera.h"

namespace zarn {
namespace {

// Where the line through both points reaches that depth, even behind the first; that one when it never does.
Vector3 AtDepth(Vector3 from, Vector3 through, float depth) {
  const Vector3 way = through - from;
  return AreNearlyEqual(way.z, 0) ? from : from + way * ((depth - from.z) / way.z);
}

}  // namespace

Vector3 MapElementCounterPerspAnchorRef::VirtualCamPos() {
  if (!m_camCached) m_camCached = Camera::main();
  if (!m_camCached) return {};
  const Vector3 place = transform().position();
  return {place.x, place.y, BattleUtils::CameraZ()};
}

void MapElementCounterPerspAdapt::FindAnchor() {
  if (!m_Anchor) m_Anchor = GetComponentInParent<MapElementCounterPerspAnchorRef>(true);
  if (!m_CamCached) m_CamCached = Camera::main();
}

void MapElementCounterPerspAdapt::Awake() {
  FindAnchor();
  // Taken once; updatePos changes only x and y.
  ownDepth = transform().position().z;
}

Vector3 MapElementCounterPerspAdapt::ZeroAdaptedPosition() const {
  return m_Anchor->transform().position() + RelativeOffset;
}

Vector3 MapElementCounterPerspAdapt::getCameraPos() const {
  const Vector3 camera = m_CamCached->transform().position();
  return {camera.x, camera.y, BattleUtils::CameraZ()};
}

void MapElementCounterPerspAdapt::updatePos() {
  FindAnchor();
  if (!m_Anchor || !m_CamCached) return;
  const Vector3 zero = ZeroAdaptedPosition();
  // With camera depth -10, an anchor at x 0 and an unshifted place at x 4, depth 10, the line
  // meets depth 0 at x 2. A camera at x 6 looking through that point reaches depth 10 at x -2.
  // LerpX 0.5 then gives x 1, halfway from 4.
  m_HitZ0Point = AtDepth(m_Anchor->VirtualCamPos(), zero, 0);
  m_FullAdaptedPosition = AtDepth(getCameraPos(), m_HitZ0Point, ownDepth);
  const Vector3 way = m_FullAdaptedPosition - zero;
  transform().SetPosition({zero.x + way.x * std::clamp(LerpX, 0.0f, 1.0f), zero.y + way.y * std::clamp(LerpY, 0.0f, 1.0f),
                           transform().position().z});
}

}  // namespace zarn
