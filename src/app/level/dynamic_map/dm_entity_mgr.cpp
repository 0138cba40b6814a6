/*
 * Keeps instances for the map elements that overlap the view and lends them out again from pools,
 * one for each prefab id. Init prepares prefabs, roots and the search tree and has to come first.
 * UpdateViewPort then decides which elements belong to m_EntityList, and UpdateDynamicLoad gives
 * them instances a few at a time, or ForceLoadAll does so at once. An instance that is given back
 * leaves the battle's script container and waits below an inactive root until another element of
 * the same prefab takes it or Release destroys it.
 */
#include "app/level/dynamic_map/dm_entity_mgr.h"

#include <algorithm>

#include "app/battle/camera/camera_director.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/level_script/bll_container.h"
#include "app/battle/level_script/bll_instruction_comp.h"
#include "app/battle/level_script/bll_trigger.h"
#include "app/level/dynamic_map/dynamic_map_mgr.h"
#include "engine/core/number.h"
#include "engine/gfx/camera.h"
#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

Ptr<Transform> FindOrCreateChild(Transform& parent, const std::string& name) {
  if (const Ptr<Transform> present = parent.Find(name)) return present;
  return &GameObject::Create(name, &parent)->transform();
}

// How far the corner of the picture moves out with each unit of depth.
Vector3 FindViewWidening() {
  const Ptr<CameraDirector> director = BattleBase::Cur->CameraDirector();
  const Ptr<Camera> camera = director ? director->MainCamera() : nullptr;
  if (!camera) return {};
  const Vector3 direction = camera->ViewportPointToRay({1, 1, 0}).direction;
  // Scaled to z = 1: (1, 0.5, 2) becomes (0.5, 0.25, 1), so x and y hold for one unit of depth.
  // With z = 0 that can't be done, and the direction stays as it is.
  return direction.z == 0 ? direction : direction / direction.z;
}

Ptr<DMEntityCollectable> ScriptPartsOf(const Ptr<GameObject>& instance) {
  return BattleBase::Cur && BattleBase::Cur->BllContainer ? instance->GetComponent<DMEntityCollectable>() : nullptr;
}

}  // namespace

void DMEntityMgr::Init(Ptr<DynamicMapMgr> owner, const List<Ref<DMEntity>>& entities) {
  FSP_TRACK(610, entities.Count());
  m_owner = owner;
  // With no stage or no elements the tree stays without a root, and searches find nothing.
  m_blockedIndexer.Root = nullptr;
  m_loadQueueCount = m_NextLoadIndex = 0;
  const Ptr<StageMapModel> stage = owner->CurStageModel();
  if (!stage || !stage->Model) return;
  FindRoots(*stage->Model);
  // OnLoad below reads this ray for elements that lie in depth.
  s_CachedCameraRightTopRayNormalized = FindViewWidening();
  LoadPrefabs(*stage->Model);
  if (entities.empty()) return;

  int32_t minX = INT32_MAX, minY = INT32_MAX, maxX = INT32_MIN, maxY = INT32_MIN;
  for (const Ref<DMEntity>& entity : entities) {
    // Sets the rectangle by which AddObject sorts, so it has to come before that.
    entity->OnLoad();
    const int32_t x = RoundHalfEven(entity->GetCenter().x), y = RoundHalfEven(entity->GetCenter().y);
    minX = std::min(minX, x);
    maxX = std::max(maxX, x);
    minY = std::min(minY, y);
    maxY = std::max(maxY, y);
  }
  // Centers from x = -3 to 12 give a start of -3 and a width of 16; the 1 keeps a map with a
  // single element from being 0 wide.
  m_blockedIndexer.Init(minX, minY, maxX - minX + 1, maxY - minY + 1);
  for (const Ref<DMEntity>& entity : entities) m_blockedIndexer.AddObject(entity);
}

void DMEntityMgr::FindRoots(GameObject& stage) {
  const Ptr<Transform> above = stage.transform().parent();
  Transform& parent = above ? *above : stage.transform();
  m_dmRoot = FindOrCreateChild(parent, "DynamicElementRoot");
  m_dmRoot->gameObject().GetOrAddComponent<DynamicElementRoot>();
  m_recycleRoot = FindOrCreateChild(parent, "RecycleRoot");
  m_recycleRoot->gameObject().SetActive(false);
}

void DMEntityMgr::LoadPrefabs(GameObject& stage) {
  m_mapIdToPrefab.clear();
  m_dmElementPool.clear();
  const auto paths = stage.GetComponent<DMEntityPath>();
  if (!paths) return;
  for (const EntityPathData& path : paths->PathList) {
    m_mapIdToPrefab[path.Id] =
        Moxa::Asset::AssetHelper::LoadAsset<GameObject>(DMDefine::ElementPath + path.PrefabPath, BattleBase::Cur);
    // createSceneEntity takes an id without a pool for an unknown prefab, so each path gets one,
    // even if empty.
    m_dmElementPool[path.Id] = {};
  }
}

// ---- What is near

void DMEntityMgr::UpdateViewPort(Rect view) {
  FSP_TRACK(611);
  bool isChanged = false;
  // Backwards, since RemoveAt moves up what follows.
  for (int i = m_EntityList.Count() - 1; i >= 0; --i) {
    const Ref<DMEntity> entity = m_EntityList[i];
    if (view.Overlaps(entity->PosRect())) continue;
    recycleInstantiatedObjFromEntity(*entity);
    m_EntityList.RemoveAt(static_cast<size_t>(i));
    isChanged = true;
  }
  for (const Ptr<IDMObject>& found : m_blockedIndexer.FindObjectsInRange(view)) {
    const Ref<DMEntity> entity(Cast<DMEntity>(found));
    if (entity->ObjInstantiated || m_EntityList.Contains(entity)) continue;
    m_EntityList.push_back(entity);
    ++m_loadQueueCount;
    isChanged = true;
  }
  // Removal shifts the places in the list, so the search for missing instances starts over;
  // UpdateDynamicLoad passes over those that have one.
  if (isChanged) m_NextLoadIndex = 0;
}

void DMEntityMgr::UpdateDynamicLoad() {
  for (int32_t made = 0; m_NextLoadIndex < m_EntityList.Count(); ++m_NextLoadIndex) {
    const Ref<DMEntity> entity = m_EntityList[m_NextLoadIndex];
    if (entity->ObjInstantiated) continue;
    createSceneEntity(*entity);
    // The index stays on the last one made: of five new ones, 0 and 1 are made, and the next call
    // starts at 1, passes over it and makes 2 and 3.
    if (++made == LOAD_COUNT_PER_FRAME) break;
  }
  m_loadQueueCount = std::max(m_EntityList.Count() - m_NextLoadIndex, 0);
}

void DMEntityMgr::CheckByCurPlayerPos(Vector2 position) {
  constexpr float near = 3;  // of all its edges
  for (int i = m_NextLoadIndex; i < m_EntityList.Count(); ++i) {
    const Rect place = m_EntityList[i]->PosRect();
    const float distance =
        std::max({position.x - place.x, place.xMax() - position.x, position.y - place.y, place.yMax() - position.y});
    if (!m_EntityList[i]->ObjInstantiated && distance < near) return ForceLoadAll();
  }
}

void DMEntityMgr::ForceLoadAll() {
  FSP_TRACK(612, m_EntityList.Count());
  for (int i = 0; i < m_EntityList.Count(); ++i) {
    const Ref<DMEntity> entity = m_EntityList[i];
    if (!entity->ObjInstantiated) createSceneEntity(*entity);
  }
  m_loadQueueCount = 0;
}

// ---- What is shown

void DMEntityMgr::createSceneEntity(DMEntity& entity) {
  const auto pool = m_dmElementPool.find(entity.PrefabId);
  const Ptr<GameObject> prefab = pool == m_dmElementPool.end() ? nullptr : m_mapIdToPrefab[entity.PrefabId];
  if (!prefab) {
    Moxa::Debug::LogTool::LogError("GamePlay", "找不到prefab " + std::to_string(entity.PrefabId));
    return;
  }
  Ptr<GameObject> instance;
  // Null entries of the pool are dropped on the way; a new instance is made only when nothing
  // usable is left.
  while (!instance && !pool->second.empty()) {
    instance = pool->second.back();
    pool->second.pop_back();
  }
  // Has to leave the inactive m_recycleRoot before the script parts are registered and the
  // settings applied.
  if (instance) instance->transform().SetParent(m_dmRoot);
  else instance = GameObject::Instantiate(prefab, m_dmRoot);
  entity.ObjInstantiated = instance;

  // Its settings may start lists, which move only what is active.
  if (const Ptr<DMEntityCollectable> parts = ScriptPartsOf(instance)) {
    for (const auto& list : parts->CachedBLLInstructionComps)
      BattleBase::Cur->BllContainer->DynamicRegisterInstructionComp(list);
    for (const auto& trigger : parts->CachedBLLTriggers) BattleBase::Cur->BllContainer->DynamicRegisterTrigger(trigger);
  }
  entity.ApplyToInstance(instance);
}

void DMEntityMgr::recycleInstantiatedObjFromEntity(DMEntity& entity) {
  // Cleared first, so the element counts as not shown and a second call does nothing.
  const Ptr<GameObject> instance = std::exchange(entity.ObjInstantiated, nullptr);
  if (!instance) return;
  if (const Ptr<DMEntityCollectable> parts = ScriptPartsOf(instance)) {
    for (const auto& list : parts->CachedBLLInstructionComps)
      BattleBase::Cur->BllContainer->DynamicUnRegisterInstructionComp(list);
    for (const auto& trigger : parts->CachedBLLTriggers) BattleBase::Cur->BllContainer->DynamicUnRegisterTrigger(trigger);
  }
  m_dmElementPool[entity.PrefabId].push_back(instance);
  instance->transform().SetParent(m_recycleRoot);
}

void DMEntityMgr::Release() {
  FSP_TRACK(613);
  // Shown instances go to the pools first, so the loop below destroys them along with the waiting
  // ones.
  for (int i = m_EntityList.Count() - 1; i >= 0; --i) recycleInstantiatedObjFromEntity(*m_EntityList[i]);
  m_EntityList.clear();
  for (const auto& [id, instances] : m_dmElementPool) {
    for (const Ptr<GameObject>& instance : instances) GameObject::Destroy(instance);
  }
  m_dmElementPool.clear();
}

}  // namespace zarn
