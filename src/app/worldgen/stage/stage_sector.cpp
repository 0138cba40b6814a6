/*
 * Implements the helpers for fragments: making an instance, judging raycast hits and colouring
 * surfaces.
 */
#include "app/worldgen/stage/stage_sector.h"

#include "engine/core/number.h"

namespace zarn {

int32_t StageSectorGenFragment::GrowPlace::AttachSurfaceExtentInCells() const {
  // Cells that fit in part don't count: 1.3 / 0.5 = 2.6 gives 2.
  return Floor(AttachSurfaceExtent / StageSectorGenDefine::CellSize);
}

Ptr<GameObject> StageSectorGenUtil::InstantiateFromFragPrefab(Ptr<GameObject> prefab, Ptr<Transform> parent) {
  const Ptr<GameObject> made = prefab ? NamedObject::Instantiate(prefab) : nullptr;
  if (!made) return {};
  made->transform().SetParent(parent);
  // Set after the parent, since both are relative to it. The position is left to the caller.
  made->transform().SetLocalScale({1, 1, 1});
  made->transform().SetLocalRotation({});
  return made;
}

bool StageSectorGenUtil::isValidWallOrGroundHit(const RaycastHit2DWarp& hit) {
  return hit.collider && hit.distance != 0 && !hit.collider->GetComponentInParent<StageSectorGenFragment>(true);
}

Color StageSectorGenUtil::SurfaceFlagToColor(GrowSurfaceFlag flag) {
  // Solid gives red, platform green, both yellow; Ground has no influence on the hue.
  const float isSolid = Has(flag, GrowSurfaceFlag::Solid), isPlatform = Has(flag, GrowSurfaceFlag::Platform);
  return {0.7f * isSolid, 0.7f * isPlatform, 0, 1 + isSolid + isPlatform};
}

}  // namespace zarn
