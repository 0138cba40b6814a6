/*
 * Lets a region of the map sign on with the camera manager while it is enabled, and works out what
 * the regions around the followed target add up to. Parameters are merged from all of them, while
 * bounds come from a single one.
 */
#include "app/battle/camera/camera_region.h"

#include "app/battle/camera/camera_follow.h"
#include "app/battle/camera/camera_param_mgr.h"

namespace zarn {

void CameraRegionParam::Awake() {
  Region = GetGlobalRect();
  InitBounds();
}

void CameraRegionParam::OnEnable() {
  if (const auto parameters = CameraParamMgr::Instance()) parameters->RegCamRegion(this);
}

void CameraRegionParam::OnDisable() {
  if (const auto parameters = CameraParamMgr::Instance()) parameters->UnregCamRegion(this);
}

void CameraRegionParam::InitBounds() {
  m_bounds = nullptr;
  if (!BoundsEnable) return;
  const Vector3 place = transform().position();
  const Vector2 &center = BoundsCenterPosRelativeToSelf, &size = BoundsSize;
  // The centre is relative to the region's position, the rectangle starts at its lower corner:
  // with x at 10, a centre of 2 and a size of 6 it begins at 10 + 2 - 3 = 9.
  const Rect own{place.x + center.x - size.x / 2, place.y + center.y - size.y / 2, size.x, size.y};
  m_bounds = MakeRef<CameraBoundsBase>(RegionIsBounds ? Region : own, BoundsAlignRule);
}

Ref<CameraBoundsBase> CameraRegionParam::Bounds() {
  if (!m_bounds) InitBounds();
  return m_bounds;
}

void RegionParamMgr::Update() {
  m_dirty = false;
  Params->Reset();
  Bounds = nullptr;
  const Ptr<CameraFollowTarget> target = CameraParamMgr::Instance() ? CameraParamMgr::Instance()->CurFollowTarget : nullptr;
  if (!target) return;
  const Vector3 place = target->TargetPos();
  float priority = 0;
  for (const Ptr<CameraRegionParam>& region : List) {
    if (!region || !region->Region.Contains({place.x, place.y})) continue;
    Params->Update(region->RegionParam);
    // Equal priorities let the later region win: of 1, 2 and 2 the third gives the bounds.
    if (!region->Bounds() || (Bounds && region->BoundsPriority < priority)) continue;
    Bounds = region->Bounds();
    priority = region->BoundsPriority;
  }
}

void RegionParamMgr::Reset() {
  List.clear();
  Params->Reset();
}

}  // namespace zarn
