/*
 * Holds the battle-wide chores: asking for the online mode, freeing memory and cached effects,
 * finding the camera depth, and putting a running team battle back to its start. The reset is the
 * delicate part. It takes down everything that is not a main player, winds the id counters and
 * random generators back, and only then rebuilds the players and their boxes, so that the
 * rebuilding draws the same ids and numbers each time.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/items/hit_data.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_resource_manager.h"
#include "app/battle/actor/boxes_manager2d.h"
#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/camera/camera_bounds.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_cleaner.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/online_mode.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/level_script/bll_container.h"
#include "app/battle/map/scene_destruct_actor_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/vfx/vfx_manager.h"
#include "common_struct.pb.h"
#include "config/messages.h"
#include "engine/core/log.h"
#include "engine/graph/graph.h"
#include "framework/asset/asset_manager.h"
#include "host/script/js_util.h"
#include "math/physics/physics_utility.h"
#include "math/support/lockstep_state.h"
#include "math/support/online_rooms.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

bool BattleUtils::IsOnlineMode() { return PvpDefine::IsOnlineMode(); }
bool BattleUtils::IsPVPMode() { return PvpDefine::IsPVPGameMode(); }
bool BattleUtils::IsPVPReconnect() { return PvpDefine::IsPVPReconnect(); }

// PvpDefine::pvpFightInfo must be set before this is called, as it is dereferenced unchecked.
Bytes BattleUtils::GetPvpFightInfo() {
  const std::string bytes = ProtoExtension::ByteString(*PvpDefine::pvpFightInfo);
  return {bytes.begin(), bytes.end()};
}

void BattleUtils::ClearEngineMemory() {
  FSP_TRACK(311);
  // Scripts are collected first, so that assets held only by dead script objects can be let go in
  // the same call.
  Js::JsUtil::TriggerGC();
  if (const auto assets = Moxa::Asset::AssetManagerBase::Instance()) assets->CollectAssets();
}

void BattleUtils::ClearCacheEffect() {
  FSP_TRACK(312);
  if (const auto effects = Moxa::VFX::VFXManager::Instance()) effects->ReleaseCache();
}

namespace {

// Whoever comes back to the fight has made all boxes anew. Contacts are told in the order of their identities, so nobody
// else may keep a box, or its place in that order. Where boxes stand shapes the tree of the physics, on which it hangs
// which of several walls is found.
void RenewBoxes(const List<Ptr<PlayerObj>>& players) {
  if (const auto pool = BoxesManager2D::Instance()) {
    pool->ClearAllBox();
    pool->PreCreateBox(BoxesManager2D::OnlineCount);
  }
  for (const Ptr<PlayerObj>& player : players) {
    player->BehitBoxMgr->KeepOnlyBody();
    player->BehitBoxMgr->RefreshHitBoxs();  // where he has come to
  }
  PhysicsUtility::B2Physics2D.AddAllAnew();
}

}  // namespace

// Does nothing without a current lockstep state or battle. The order of the steps is part of the
// result: whatever takes ids or random draws during the teardown must do so before the counters
// and seeds are set back.
void BattleUtils::TeamBattleFullResetBattle() {
  FSP_TRACK(456);
  const Ptr<LockstepState> lockstep = LockstepState::Current;
  if (!lockstep || !BattleBase::Cur) return;
  // Holds a reference so that the battle outlives the teardown below.
  const Ref<BattleBase> battle(BattleBase::Cur);
  const List<Ptr<PlayerObj>> players = battle->GetAllMainPlayers();
  for (const Ptr<PlayerObj>& player : players) {
    player->ActionMgr->ChangeAction("stand");  // what that leaves behind goes, too
    // Must come before the loop over the actors, which spares root actors by their Faction; a
    // player whose faction had changed in battle could otherwise be deactivated with the rest.
    player->Faction = player->ActorSettings->Faction;
  }
  // A copy, since deactivating actors may change the list being walked.
  const List<Ref<ActorBase>> actors = battle->PlayerObjMgr->ActorList;
  for (const Ref<ActorBase>& actor : actors) {
    const bool isPlayers = actor->Faction == static_cast<int32_t>(ActorFaction::Player);
    if (isPlayers && actor->RootCaster() == actor) continue;
    if (actor->EffectMgr()) actor->EffectMgr()->StopAll(true);
    actor->DeactivateOnDeadEnd();
  }
  battle->PlayerObjMgr->ValidatePlayers(false);
  battle->PlayerObjMgr->DestroyPlayerObjsInCache();
  battle->BulletMgr->Release(true);
  BattleCleaner::ClearPool();
  if (battle->BllContainer) battle->BllContainer->DisableAll();
  battle->FullResetOnReconnect();
  ActorResourceManager::Instance()->CleanAllBevTreeCache();

  // From here to the players' FullReset nothing may create an actor, a hit box or hit data, or
  // draw a number. Otherwise the ids and draws that follow shift against those of the other
  // participants.
  battle->m_ActorUniqueIdGen = 2000;
  HitBox::s_UniqueIdGen = 0;
  ActionHitData::s_UniqueIdAutoIncrement = 0;
  const uint32_t seed = PvpDefine::ls_info->randomSeed;
  // The lockstep generator and Treelet keep separate states, so both are started from the room's
  // seed.
  lockstep->m_random.InitState(seed);
  Treelet::Seed(static_cast<int32_t>(seed));
  for (const Ptr<PlayerObj>& player : players)
    player->FullReset();  // some get buffs and companions, which take draws and ids
  // Comes after FullReset, because the hit boxes are refreshed at the places the players have
  // then.
  RenewBoxes(players);
  battle->SceneDestructActorMgr->Restore();
  Log(LogLevel::Warning, "GamePlay", "TeamBattleFullResetBattle: " + std::to_string(seed));
}

void BattleUtils::PrintFrameSyncLogs(int32_t secs) {
  if (OnlineMode::Current) OnlineMode::Current->PrintLogs(secs);
}

// A map's own override wins over the default, which also serves when there is no battle or scene.
float BattleUtils::CameraZ() {
  const Ptr<BattleBase> battle = BattleBase::Cur;
  const Ptr<MapCameraValueOverride> own =
      battle && battle->BattleScene ? battle->BattleScene->MapCameraValueOverride : nullptr;
  return own ? own->CameraZ : BattleDefine::CameraZ;
}

}  // namespace zarn
