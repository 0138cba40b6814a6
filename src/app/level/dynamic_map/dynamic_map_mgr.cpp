/*
 * Runs a stage whose elements and monsters come and go with the camera. StageEnter loads both
 * lists and hands them to the managers; Tick then widens the camera's view, passes it on when it
 * has moved far enough, and drives loading, sections and the waiting monsters. Loading goes on in
 * every tick with a player, while the checks by place wait for a new view.
 */
#include "app/level/dynamic_map/dynamic_map_mgr.h"

#include <algorithm>
#include <cmath>

#include "app/battle/camera/camera_director.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/player_obj.h"
#include "framework/asset/asset_manager.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

Ptr<DMStorage> LoadMap(const std::string& name) {
  return Moxa::Asset::AssetHelper::LoadAsset<DMStorage>(DMDefine::MapDataPath + name, BattleBase::Cur);
}

// The lower edge also reaches down to the player. With a margin of 2, a view from 10 to 18 and a
// player at height 4, the result goes from 2 to 20. Sideways only the margin is added.
Rect AroundView(const Rect& view, Vector2 player) {
  constexpr float margin = DMDefine::VIEWPORT_MARGIN;
  const float bottom = std::min(view.y, player.y) - margin;
  return {view.x - margin, bottom, view.width + 2 * margin, view.yMax() + margin - bottom};
}

// One edge is enough, so a zoom counts as well as a move.
bool HasMoved(const Rect& now, const Rect& before) {
  constexpr float far = DMDefine::UPDATE_ENTITYVIEWPORT_DISTANCE;
  return std::abs(now.x - before.x) > far || std::abs(now.xMax() - before.xMax()) > far ||
         std::abs(now.y - before.y) > far || std::abs(now.yMax() - before.yMax()) > far;
}

}  // namespace

DynamicMapMgr::DynamicMapMgr(Ptr<BattleBase> owner) : MapMgr(owner) {
  // The default receiver; being public, the delegate can be pointed elsewhere.
  OnDynamicMonsterEnterView = {MonsterCtrl.Get(), &DMMonsterController::DynamicMapSpawnMonster};
}

void DynamicMapMgr::ReleaseModels() {
  FSP_TRACK(624);
  MapMgr::ReleaseModels();
  EntityMgr->Release();
  MonsterDataMgr->Release();
  MonsterCtrl->Release();
}

void DynamicMapMgr::StageEnter(const std::string& level, Delegate<void()> onFinished) {
  FSP_TRACK(625);
  EntityMgr->Release();  // of the stage before
  MapMgr::StageEnter(level, onFinished);
  InitDMData(level);
}

void DynamicMapMgr::InitDMData(const std::string& name) {
  // "a/b/c" gives "c". Without a slash, rfind returns npos, and adding 1 wraps round to 0, which
  // keeps the whole name.
  const std::string map = name.substr(name.rfind('/') + 1);
  m_lastViewport = {};
  m_mapData = LoadMap(map);
  // A map that didn't load gives an empty list, so the manager is still set up anew.
  EntityMgr->Init(this, m_mapData ? m_mapData->EntityList : List<Ref<DMEntity>>());
  m_mapDataLogic = LoadMap(map + "Logic");
  const List<Ref<DMMonsterData>> monsters = GetAllDynamicMonsterData();
  // Has to be done before the monsters are handed on to the data manager.
  for (const Ref<DMMonsterData>& monster : monsters) monster->LoadPostProc();
  MonsterDataMgr->Init(this, monsters);
  MonsterCtrl->Init(this);
}

// ---- While the battle runs

void DynamicMapMgr::Tick(DeltaTimeAndScale time) {
  const Ptr<PlayerObj> player = BattleBase::Cur ? BattleBase::Cur->PlayerSelf : nullptr;
  if (!player) return;
  const bool isUpdated = UpdateView(player->Position());
  EntityMgr->UpdateDynamicLoad();
  // Comes after UpdateView, so the elements are checked against the new view.
  if (isUpdated) EntityMgr->CheckByCurPlayerPos(player->Position());
  if (ScenariorSectionMgr) ScenariorSectionMgr->DoUpdate();

  m_tempSecondUpdateEllaps += time.m_DeltaTime;
  if (m_tempSecondUpdateEllaps <= Fp::One) return;
  // The rest is dropped, not carried over: with ticks of 0.3 this is reached at 1.2 and counting
  // starts again from 0. Exactly 1 isn't enough.
  m_tempSecondUpdateEllaps = 0;
  MonsterCtrl->UpdateSecond();
}

bool DynamicMapMgr::UpdateView(Vector2 player) {
  // Tick got its player from the current battle, so that is there.
  const Ptr<CameraDirector> camera = BattleBase::Cur->CameraDirector();
  if (!camera) return false;
  const Rect view = AroundView(camera->GetCurrentViewportRange(), player);
  if (!HasMoved(view, m_lastViewport)) return false;
  EntityMgr->UpdateViewPort(view);
  MonsterDataMgr->UpdateViewPort(view);
  MonsterCtrl->UpdateViewPort(view);
  // Kept only when the view was passed on. Small moves therefore add up until they cross the
  // distance, rather than being lost tick by tick.
  m_lastViewport = view;
  return true;
}

void DynamicMapMgr::OnMonsterEnterView(Ptr<DMMonsterData> monster) {
  // Killed monsters are stopped before the delegate, so this holds for whichever receiver is set.
  if (MonsterCtrl->KilledMonsterIds.contains(monster->UniqueId)) return;
  if (OnDynamicMonsterEnterView) OnDynamicMonsterEnterView(monster);
}

// ---- For scripts

List<Ref<DMMonsterData>> DynamicMapMgr::GetAllDynamicMonsterData() const {
  return m_mapDataLogic ? m_mapDataLogic->MonsterList : List<Ref<DMMonsterData>>();
}

List<DMKeyPointData> DynamicMapMgr::GetAllKeyPointData() const {
  return m_mapDataLogic ? m_mapDataLogic->KeyPoints : List<DMKeyPointData>();
}

DMKeyPointData DynamicMapMgr::GetKeyPointData(const std::string& key) const {
  const List<DMKeyPointData> points = GetAllKeyPointData();
  // The first of several with the same name wins.
  const auto found = std::ranges::find(points, key, &DMKeyPointData::Name);
  return found == points.end() ? DMKeyPointData() : *found;
}

}  // namespace zarn
