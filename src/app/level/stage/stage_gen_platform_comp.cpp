/*
 * Builds a platform around its own origin out of prefab copies that hang below a child called
 * model. generateModel first finds or makes that child, then sizes the collider, removes the old
 * pieces and places new ones, so it can run again. The collider follows from the settings alone
 * and gets its size even when a prefab is missing.
 */
#include "app/level/stage/stage_gen_platform_comp.h"

#include "app/worldgen/stage/stage_boundary_gen_utils.h"
#include "engine/physics2d/collider2d.h"
#include "engine/scene/game_object.h"
#include "framework/asset/asset_manager.h"

namespace zarn {

void StageGenPlatformComp::FindModelParent() {
  if (!m_modelParent) m_modelParent = transform().Find("model");
  if (m_modelParent) return;
  const Ptr<GameObject> model = GameObject::Create("model", &transform());
  model->layer = gameObject().layer;
  m_modelParent = &model->transform();
}

void StageGenPlatformComp::FitCollider() {
  constexpr float thickness = 0.15f;
  // With two middles of 0.78 and both ends of 0.5 this runs from -1.28 to 1.28; without the right
  // end it stops at 0.78 and the offset becomes -0.25.
  const float left = -Half() - (EndLeft ? Settings.SideSize : 0), right = Half() + (EndRight ? Settings.SideSize : 0);
  const Ptr<BoxCollider2D> collider = m_modelParent->gameObject().GetOrAddComponent<BoxCollider2D>();
  collider->SetSize({right - left, thickness});
  collider->SetOffset({(left + right) / 2, 0});
}

void StageGenPlatformComp::Place(GameObject& piece, float x, float scaleX) {
  const Ptr<GameObject> copy = NamedObject::Instantiate(Ptr<GameObject>(&piece), m_modelParent);
  Moxa::Asset::AssetHelper::RetainAsset(Ptr<GameObject>(&piece), copy);
  copy->transform().SetLocalPosition({x, 0, 0});
  copy->transform().SetLocalRotation({});
  copy->transform().SetLocalScale({scaleX, 1, 1});
}

void StageGenPlatformComp::generateModel() {
  FindModelParent();
  FitCollider();
  while (m_modelParent->childCount() > 0) GameObject::DestroyImmediate(&m_modelParent->GetChild(0)->gameObject());
  const Ptr<GameObject> middle = StageBoundaryGenUtils::GetStageResPrefab(Settings.MidRes);
  const Ptr<GameObject> side = StageBoundaryGenUtils::GetStageResPrefab(Settings.SideRes);
  if (!middle || !side) return;
  // The centers of two pieces of 0.78 come to -0.39 and 0.39.
  for (int32_t i = 0; i < MiddleCount; ++i) Place(*middle, Settings.MidSize * (static_cast<float>(i) + 0.5f) - Half(), -1);
  if (EndLeft) Place(*side, -Half(), 1);
  if (EndRight) Place(*side, Half(), -1);
}

}  // namespace zarn
