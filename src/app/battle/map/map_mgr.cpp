#include "app/battle/map/map_mgr.h"

#include "app/battle/camera/camera_bounds.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/map/regions.h"
#include "engine/core/wait.h"
#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"
#include "host/script/js_manager.h"
#include "host/script/safe_invoke.h"
#include "math/physics/physics_utility.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

using Moxa::Asset::AssetHelper;
using Moxa::Debug::LogTool;

Task<> DestroyInNextFrame(Ref<StageMapModel> model, Delegate<void()> onFinished) {
  co_await WaitNextFrame();
  model->Destroy();
  SafeInvoke(onFinished);
}

}  // namespace

MapMgr::MapMgr(Ptr<BattleBase> owner) : Owner(owner) {
  FSP_TRACK(359);
  m_root = AssetHelper::InstantiatePrefab("GamePlay/Logic/SceneRoot");
  if (!m_root) return;
  m_logicTransfrom = m_root->transform().Find("LogicRoot");
}

void MapMgr::ReleaseModels() {
  FSP_TRACK(360);
  DestroyCurModelAsync(nullptr);
  ClearCachedModels();
  Release();
}

void MapMgr::Release() {
  FSP_TRACK(361);
  Owner = nullptr;
  CachedStageModels.clear();
}

void MapMgr::ClearCachedModels() {
  FSP_TRACK(362);
  for (const Ref<StageMapModel>& model : CachedStageModels) model->Destroy();
  CachedStageModels.clear();
}

void MapMgr::DestroyCurModelAsync(Delegate<void()> onFinished) {
  FSP_TRACK(363);
  const Ref<StageMapModel> old = std::exchange(m_curStageModel, nullptr);
  if (!old) return SafeInvoke(onFinished);
  old->SetActive(false);
  DestroyInNextFrame(old, onFinished).Forget();
}

bool MapMgr::AddPart(Ptr<GameObject>& part, const char* folder, const std::string& level, const char* kind) {
  const Ptr<GameObject> object = AssetHelper::InstantiatePrefab(folder + ("/" + level), nullptr);
  if (!object) {
    LogTool::LogError("Asset", "没有找到关卡文件(" + std::string(kind) + ") :" + level);
    return false;
  }
  object->transform().SetParent(m_logicTransfrom);
  object->transform().SetLocalPosition({});
  part = object;
  return true;
}

Ref<StageMapModel> MapMgr::Load(const std::string& level) {
  auto stage = MakeRef<StageMapModel>(level);
  if (!AddPart(stage->Model, SceneRoot, level, "Model")) return stage;
  PhysicsUtility::InitPhysicsWorldByModel(*stage->Model, {});
  if (Owner->BattleScene) Owner->BattleScene->MapCameraValueOverride = stage->Model->GetComponent<MapCameraValueOverride>();
  if (!AddPart(stage->Logic, SceneLogicRoot, level, "Logic")) return stage;
  PhysicsUtility::InitPhysicsWorldByLogic(*stage->Logic, {});
  return stage;
}

void MapMgr::CacheStageModel(const std::string& level) {
  FSP_TRACK(364);
  const Ref<StageMapModel> stage = Load(level);
  stage->SetActive(false);
  CachedStageModels.push_back(stage);
}

Ref<StageMapModel> MapMgr::TakeCached(const std::string& level) {
  for (int i = 0; i < CachedStageModels.Count(); ++i) {
    const Ref<StageMapModel> stage = CachedStageModels[i];
    if (stage->Name != level) continue;
    CachedStageModels.RemoveAt(i);
    // Its colliders went when the world was cleared.
    if (stage->Model) PhysicsUtility::InitPhysicsWorldByModel(*stage->Model, {});
    if (stage->Logic) PhysicsUtility::InitPhysicsWorldByLogic(*stage->Logic, {});
    return stage;
  }
  return {};
}

void MapMgr::StageEnter(const std::string& level, Delegate<void()> onFinished) {
  FSP_TRACK(365);
  PhysicsUtility::ClearPhysicsWorld();
  DestroyCurModelAsync(onFinished);
  m_curStageModel = TakeCached(level);
  if (!m_curStageModel) m_curStageModel = Load(level);
  BuildCache();
  JsManager::Broadcast("StageCreated", m_curStageModel->Name);
}

void MapMgr::BuildCache() {
  m_curStageModel->SetActive(true);
  if (m_curStageModel->Model) MapRoot = m_curStageModel->Model->GetOrAddComponent<MapVisualRoot>();
  m_curStageModel->RefreshMapElementCache(true);
}

void MapMgr::UpdateBattleLevelLogic(DeltaTimeAndScale time) { FSP_TRACK(366, time.m_DeltaTime); }

Ptr<MapElement> MapMgr::FindMapElementByName(const std::string& name) const {
  return m_curStageModel ? m_curStageModel->FindMapElementByName(name) : nullptr;
}

StageMapModel::Elements MapMgr::FindMapElementsByName(const std::string& name) const {
  return m_curStageModel ? m_curStageModel->FindMapElementsByName(name) : StageMapModel::Elements();
}

StageMapModel::Elements MapMgr::FindMapElements() const {
  return m_curStageModel ? m_curStageModel->FindMapElements() : StageMapModel::Elements();
}

Ptr<MapElement> MapMgr::FindMapElementByUniqueId(int32_t uid) const {
  return m_curStageModel ? m_curStageModel->FindMapElementByUniqueId(uid) : nullptr;
}

Ptr<LogicRegion> MapMgr::FindLogicRegionByName(const std::string& name) const {
  return Cast<LogicRegion>(FindMapElementByName(name));
}

List<Ptr<LogicRegion>> MapMgr::FindBoundsRegions() const {
  List<Ptr<LogicRegion>> regions;
  if (!m_curStageModel) return regions;
  for (const Ptr<MapElement>& element : m_curStageModel->MapElementListCached) {
    if (element && element->Type() == MapElementType::BoundsRegion) regions.push_back(Cast<LogicRegion>(element));
  }
  return regions;
}

}  // namespace zarn
