/*
 * Works out from where a map element can be seen and puts its stored settings onto an instance.
 * OnLoad must run before the rectangle is used, and the camera ray in DMEntityMgr must be set
 * before that. ApplyToInstance serves new and reused instances alike.
 */
#include "app/level/dynamic_map/dm_entity.h"

#include <cmath>

#include "app/battle/map/map_element.h"
#include "app/battle/map/scene_carry_platform.h"
#include "app/level/dynamic_map/dm_component_proc.h"
#include "app/level/dynamic_map/dm_entity_mgr.h"

namespace zarn {

Vector3 DMEntity::GetCenter() const { return TransformData.VValues.empty() ? CenterPos : TransformData.VValues[0]; }

// Far away more of the world is seen, and near the camera less.
void DMEntity::OnLoad() {
  // Size (4, 2) at center (10, 5) gives a corner at (8, 4).
  m_posRect = Rect(CenterPos.XY() - ScaledSize / 2, ScaledSize);
  if (std::abs(CenterPos.z) <= 1) return;
  // With a ray of (0.5, 0.3) and z = 10, that corner moves out to (3, 1) and the size grows to
  // (14, 8).
  const Vector2 more = DMEntityMgr::s_CachedCameraRightTopRayNormalized.XY() * CenterPos.z;
  m_posRect = Rect(m_posRect.min() - more, m_posRect.size() + more * 2);
}

void DMEntity::ApplyToInstance(Ptr<GameObject> root) {
  root->SetName(EntityName);
  for (const auto& element : root->GetComponentsInChildren<MapElement>(true)) element->m_GameObjectNameCached.clear();
  // Fewer than three values leave the root's transform alone.
  if (const List<Vector3>& place = TransformData.VValues; place.Count() >= 3) {
    root->transform().SetLocalPosition(place[0]);
    root->transform().SetLocalEulerAngles(place[1]);
    root->transform().SetLocalScale(place[2]);
  }
  for (const DMComponentData& component : Components) DMComponentProc::DataToComp(root, component);
  // Nobody is carried along from where it was before.
  for (const auto& platform : root->GetComponentsInChildren<SceneCarryPlatform>(true)) platform->ResetMoveDeltaCalc();
}

float DMEntityCollectable::ScaledWidth() const { return Width * std::abs(transform().lossyScale().x); }
float DMEntityCollectable::ScaledHeight() const { return Height * std::abs(transform().lossyScale().y); }

}  // namespace zarn
