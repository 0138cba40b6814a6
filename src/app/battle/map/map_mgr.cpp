/*
 * Loads stages, keeps those loaded ahead switched off, and swaps the one that is entered.
 * StageEnter leads through it: it empties the physics world, retires the old stage, takes the new
 * one from the cache or loads it, tells physics and camera, and rebuilds the lists of regions and
 * followers. UpdateBattleLevelLogic then steps these lists in two online modes. The searches go to
 * the current stage and find nothing while there is none. A stage that failed to load still
 * becomes the current one, so its Model and Logic have to be checked before use.
 */
#include "app/battle/map/map_mgr.h"

#include <tuple>

#include "app/battle/camera/camera_bounds.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/level_script/bll_container.h"
#include "app/battle/level_script/stage_gen_regions.h"
#include "app/battle/level_script/trigger_region.h"
#include "app/battle/map/fixed_twins.h"
#include "app/battle/map/follow.h"
#include "app/battle/map/map_data.h"
#include "app/battle/map/regions.h"
#include "app/render/material/map_resource_manager.h"
#include "engine/anim/clip/animator.h"
#include "engine/core/log.h"
#include "engine/core/wait.h"
#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"
#include "host/script/js_manager.h"
#include "host/script/safe_invoke.h"
#include "math/curves/collider_animator_fp.h"
#include "math/physics/physics_utility.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

using Moxa::Asset::AssetHelper;
using Moxa::Debug::LogTool;

// Both arguments are taken by value: the task holds the old stage itself, after the manager has
// let go of it.
Task<> DestroyInNextFrame(Ref<StageMapModel> model, Delegate<void()> onFinished) {
  co_await WaitNextFrame();
  model->Destroy();
  SafeInvoke(onFinished);
}

// Physics and camera know the stage that is entered, and none that waits: its colliders would stand in this one.
void TellWorld(BattleBase& battle, const StageMapModel& stage) {
  if (!stage.Model) return;
  // Also written when the new stage has no override, so that the one of the stage before does not
  // linger.
  if (battle.BattleScene) battle.BattleScene->MapCameraValueOverride = stage.Model->GetComponent<MapCameraValueOverride>();
  PhysicsUtility::InitPhysicsWorldByModel(*stage.Model, {});
  if (stage.Logic) PhysicsUtility::InitPhysicsWorldByLogic(*stage.Logic, {});
}

}  // namespace

MapMgr::MapMgr(Ptr<BattleBase> owner) : Owner(owner) {
  FSP_TRACK(359);
  m_root = AssetHelper::InstantiatePrefab("GamePlay/Logic/SceneRoot");
  if (!m_root) return;
  m_logicTransfrom = m_root->transform().Find("LogicRoot");
  // Regions look for this container among their parents, so it must stand above all stages.
  m_root->GetOrAddComponent<BLLContainer>();
}

void MapMgr::ReleaseModels() {
  FSP_TRACK(360);
  // The current stage is destroyed a frame later by a task that does not need the manager, so
  // Release may clear everything right after.
  DestroyCurModelAsync(nullptr);
  ClearCachedModels();
  Release();
}

void MapMgr::Release() {
  FSP_TRACK(361);
  Owner = nullptr;
  CachedStageModels.clear();
  SpawnPointsMask.clear();
  TriggerRegionList.clear();
  FollowList.clear();
}

void MapMgr::ClearCachedModels() {
  FSP_TRACK(362);
  for (const Ref<StageMapModel>& model : CachedStageModels) model->Destroy();
  CachedStageModels.clear();
}

void MapMgr::DestroyCurModelAsync(Delegate<void()> onFinished) {
  FSP_TRACK(363);
  // The member is emptied first, so a callback that runs at once already finds no current stage.
  const Ref<StageMapModel> old = std::exchange(m_curStageModel, nullptr);
  if (!old) return SafeInvoke(onFinished);
  old->SetActive(false);
  DestroyInNextFrame(old, onFinished).Forget();
}

void MapMgr::Place(GameObject& part) {
  part.transform().SetParent(m_logicTransfrom);
  // Comes after SetParent, since the position is measured from the new parent.
  part.transform().SetLocalPosition({});
}

// Returns a stage in every case, never null. After an error it is logged and has only the parts
// that were set before it.
Ref<StageMapModel> MapMgr::Load(const std::string& level) {
  auto stage = MakeRef<StageMapModel>(level);
  Ptr<GameObject> model, logic;
  try {
    std::tie(model, logic) = MapResourceManager::Instance()->InstanciateLevel(level);
  } catch (const std::exception& error) {
    LogTool::LogError("Asset", "InstanciateLevel error:" + level + " exception:" + error.what());
    return stage;
  }
  if (!model) {
    LogTool::LogError("Asset", "没有找到关卡文件(Model) :" + level);
    // Logic without a model is not used, and would otherwise stay behind in the scene.
    if (logic) GameObject::Destroy(logic);
    return stage;
  }
  Place(*model);
  stage->Model = model;
  // Decided while loading: a stage loaded ahead gets no twins later if the kind of physics changes
  // before it is entered.
  if (PhysicsUtility::PhysicsType != 0) AddFixedTwins(*model);
  const Ptr<MapData> data = model->GetComponentInChildren<MapData>(true);
  if (data && !data->ResName.empty()) stage->Style = data->ResName;

  if (!logic) {
    LogTool::LogError("Asset", "没有找到关卡文件(Logic) :" + level);
    return stage;
  }
  Place(*logic);
  stage->Logic = logic;
  if (PhysicsUtility::PhysicsType != 0) AddFixedTwins(*logic);
  return stage;
}

void MapMgr::CacheStageModel(const std::string& level) {
  FSP_TRACK(364);
  const Ref<StageMapModel> stage = Load(level);
  // It stays switched off until StageEnter takes it. Its colliders are not told to physics here
  // either.
  stage->SetActive(false);
  CachedStageModels.push_back(stage);
}

Ref<StageMapModel> MapMgr::TakeCached(const std::string& level) {
  for (int i = 0; i < CachedStageModels.Count(); ++i) {
    // This copy keeps the stage alive when RemoveAt drops the list's reference. A level cached
    // twice has two entries, and only the first is taken.
    const Ref<StageMapModel> stage = CachedStageModels[i];
    if (stage->Name != level) continue;
    CachedStageModels.RemoveAt(i);
    return stage;
  }
  return {};
}

void MapMgr::StageEnter(const std::string& level, Delegate<void()> onFinished) {
  FSP_TRACK(365);
  // Must come before TellWorld, which fills the world with the colliders of the new stage.
  PhysicsUtility::ClearPhysicsWorld();
  // With no stage before, `onFinished` runs right here, before the new stage is loaded. Otherwise
  // it runs in the next frame, when the new one already stands.
  DestroyCurModelAsync(onFinished);
  m_curStageModel = TakeCached(level);
  if (!m_curStageModel) m_curStageModel = Load(level);
  // Has to come before BuildCache, whose search for generating regions and spawn masks leaves out
  // inactive objects.
  m_curStageModel->SetActive(true);
  TellWorld(*Owner, *m_curStageModel);
  BuildCache();
  // Scripts hear of the stage last, when searches by name and the lists already work.
  JsManager::Broadcast("StageCreated", m_curStageModel->Name);
}

void MapMgr::BuildCache() {
  const Ref<StageMapModel> stage = m_curStageModel;
  if (stage->Model) MapRoot = stage->Model->GetOrAddComponent<MapVisualRoot>();
  if (stage->Logic && !PvpDefine::PVPModeForbidden("RuntimeGenerateOnStart")) {
    // These regions run before the element cache and the lists are built, so that what they add is
    // found as well.
    for (const auto& region : stage->Logic->GetComponentsInChildren<StageSectorGenRegion>())
      region->RuntimeGenerateOnStart();
  }
  stage->RefreshMapElementCache(true);
  SpawnPointsMask.clear();
  TriggerRegionList.clear();
  FollowList.clear();
  if (stage->Logic) {
    for (const auto& mask : stage->Logic->GetComponentsInChildren<StageSpawnPointsMask>()) SpawnPointsMask.push_back(mask);
  }
  // Logic goes before the model, and the regions are later stepped in that order.
  AddLevelParts(stage->Logic);
  AddLevelParts(stage->Model);
}

void MapMgr::AddLevelParts(Ptr<GameObject> part) {
  if (!part) return;
  for (const auto& region : part->GetComponentsInChildren<TriggerRegion>(true)) {
    // An animation that the frames of the logic don't know may switch it on.
    const bool isLost = !region->isActiveAndEnabled() && region->GetComponentInParent<Animator>(true) &&
                        !region->GetComponent<ColliderAnimatorFpComponent>();
    // Being inactive is not enough to be left out: a region with no animator above it, or with a
    // fixed-point collider animation of its own, is still listed.
    if (!isLost) TriggerRegionList.push_back(region);
    else Log(LogLevel::Warning, "GamePlay", "--------TriggerRegion [" + region->name() + "] may be not used in logic");
  }
  for (const auto& follower : part->GetComponentsInChildren<Follow>(true)) FollowList.push_back(follower);
}

void MapMgr::UpdateBattleLevelLogic(DeltaTimeAndScale time) {
  FSP_TRACK(366, time.m_DeltaTime);
  // In all other modes this method steps neither regions nor followers.
  if (!PvpDefine::IsOnlineBreedMode() && !PvpDefine::IsOnlineBossMode()) return;
  // The count is read anew in each round and the pointer is copied, so the loop holds when a step
  // changes the list, as entering a stage would.
  for (int i = 0; i < TriggerRegionList.Count(); ++i) {
    const Ptr<TriggerRegion> region = TriggerRegionList[i];
    if (region) region->LogiclUpdate();
  }
  for (int i = 0; i < FollowList.Count(); ++i) {
    const Ptr<Follow> follower = FollowList[i];
    if (!follower) continue;
    follower->CheckLogic();
    follower->AutoBind(false);
    follower->LogicUpdate();
  }
}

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
    // BoundsRegion and CameraBoundsRegion share the number 13, so regions of either name are
    // returned. An element of that type that is no LogicRegion adds an empty entry.
    if (element && element->Type() == MapElementType::BoundsRegion) regions.push_back(Cast<LogicRegion>(element));
  }
  return regions;
}

void MapMgr::ForceModifyCurrentMapData(float camYSolid, float camZ) {
  FSP_TRACK(463);
  const Ptr<GameObject> model = m_curStageModel ? m_curStageModel->Model : nullptr;
  // Only a MapData on the model's own object counts here, while Load also searches its children.
  const Ptr<MapData> data = model ? model->GetComponent<MapData>() : nullptr;
  if (!data) return;
  data->CameraParam->ZAbsolute.Value = camZ;
  data->CameraParam->YOffsetSolid.Value = camYSolid;
  data->ForceSetCameraMapParam();
}

}  // namespace zarn
