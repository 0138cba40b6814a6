/*
 * Runs a boss fight for a team, or for one player in a made-up room. Entering the scene adds
 * PvpBossLogic first and then logs in; LoginSucc reads the players and starts the scripts that
 * lead the fight. CreateMonster and ApplyReward are static and work on the current battle or the
 * given player. The mode and the single player's data are static too, so they outlast a scene and
 * must be set before one is entered.
 */
#include "app/lockstep/modes/pvp_boss.h"

#include "LsApi.pb.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/battle/player/trigger/player_trigger_node.h"
#include "app/lockstep/driver/lockstep_log.h"
#include "config/messages.h"
#include "config/xlsx/breed_dungeon_san_buff_level_conf.h"
#include "config/xlsx/st_trigger.h"
#include "config/xlsx_fixed_point/monster_config.h"
#include "config/xlsx_fixed_point/monster_in_boss_rush_config.h"
#include "engine/input/package.h"
#include "math/support/pvp_define.h"
#include "orvane/zarn/client/client.pb.h"
#include "typedef.pb.h"

namespace zarn {

using ::orvane::zarn::client::BossRushFightPlayerData;

void PvpBossLogic::InitSingleton() {
  // The pointer is published before the mode begins, so code that runs during Begin can already
  // find it. UninitSingleton takes it back.
  PvpDefine::PvpBossLogic = this;
  OnlineMode::Begin(Ptr<OnlineMode>(this, this));
}
void PvpBossLogic::UninitSingleton() { PvpDefine::PvpBossLogic = nullptr; }

void PvpBossLogic::PrepareHero(PlayerObj& hero) { hero.ActionMgr->SkipPlatformContinuityCheck = true; }
// Only Network mode refuses a free time scale; Single and Coop both allow it.
bool PvpBossLogic::HasFreeTimeScale() const { return ScenePvpBoss::s_BossrushMode != ScenePvpBoss::BossrushMode::Network; }
Ptr<Moxa::Core::DelegatedBehaviour> PvpBossLogic::Scene() const { return ScenePvpBoss::Instance(); }
void PvpBossLogic::LeaveScene() {
  if (const auto scene = ScenePvpBoss::Instance()) scene->m_roomState = PvpRoomState::Exit;
}

// Builds a boss from its table row, and returns nothing if the row, the monster's config or the
// actor itself is missing. BattleBase::Cur must be set, as it is used without a check.
Ptr<PlayerObj> PvpBossLogic::CreateMonster(int32_t id) {
  const auto row = XlsxFixedPoint::Xlsx::MonsterInBossRushConfigFixedPoint().Get(id);
  if (!row) return {};
  BattleBase& battle = *BattleBase::Cur;
  const auto start = MakeOwn<MonsterStartParams>();
  start->MonsterConfig = XlsxFixedPoint::Xlsx::MonsterConfigFixedPoint().Get(row->MonsterId());
  if (!start->MonsterConfig) return {};
  start->LevelOverride = battle.DefaultMonsterBossLevel();
  start->BornActionOverride = row->BornAction();
  const RectFp bounds = battle.PlayerMoveBounds;
  // The row gives the place as fractions of the movement bounds. With bounds from -10 and a width
  // of 20, a BornPositionX of 0.75 gives -10 + 0.75 * 20 = 5.
  const Fp2 place = {bounds.x() + row->BornPositionX() * bounds.width(),
                     bounds.y() + row->BornPositionY() * bounds.height()};
  start->Pos = BattleUtils::SnapToGroundSimple(place, row->GroundHeight());
  const List<Ptr<PlayerObj>>& players = battle.GetAllMainPlayers();
  const bool isRightOfThem = !players.empty() && start->Pos.x > players[0]->PositionFp().x;
  // A BornDir other than 0 is taken as it is. Otherwise the boss turns towards the first main
  // player: at x = 5 with the player at x = 2 it gets -1. With no players, or at the same x, it
  // gets 1.
  start->Dir = row->BornDir() != 0 ? Fp(row->BornDir()) : isRightOfThem ? -Fp::One : Fp::One;

  const Ref<PlayerObj> monster(battle.PlayerObjMgr->CreateMonsterActor(start));
  if (!monster) return {};
  monster->ActionMgr->SkipPlatformContinuityCheck = true;
  // The scan comes before the born action and the AI, so both start with its result in place.
  monster->TargetMgr->ScanTarget(0, 0, 9999, 9999, true, ActorTargetSort::Default, {});
  if (!row->BornAction().empty()) monster->ActionMgr->ChangeAction(row->BornAction());
  if (!row->AiRes().empty()) monster->StartAI(row->AiRes(), true, false);
  for (const std::string& text : row->BuffList()) {
    BuffStartParam buff;
    buff.ParseBriefString(text);
    monster->BuffMgr->AddBuff(buff);
  }
  monster->TagMgr->AppendTag("FinalBoss");
  // Announced last, so that whoever is told of the boss finds its buffs and the FinalBoss tag
  // already there.
  battle.NotifyPlayerSpawn(monster);
  return monster;
}

// Each type reads value in its own unit, and a type not listed changes nothing. The player must
// exist, as the cases use it unchecked.
void PvpBossLogic::ApplyReward(int32_t type, int32_t value, Ptr<PlayerObj> player) {
  constexpr int32_t mpSlot = 3;
  switch (type) {
    case ::EBossRushRewardType_HpRecover:
      // Here value is in ten-thousandths of the base maximum: 2500 with a maximum of 8000 gives
      // 8000 * 2500 / 10000 = 2000. Multiplying first keeps the precision that dividing first
      // could lose.
      player->BuffMgr->AddBuff("1100", 1, player->Attr->MaxHpBaseOri() * value / 10000, 1, {});
      break;
    // Here value is in hundredths, turned into fixed point before the division so that the
    // fraction survives: 150 adds 1.5.
    case ::EBossRushRewardType_SpRecover: player->Attr->ChangeMPBy(Fp(value) / 100, mpSlot); break;
    case ::EBossRushRewardType_Buff: {
      // Here value is the key of a table row, looked up at level 1. A missing row, a row without a
      // trigger or a node that can't be made ends the case without an effect.
      const auto row = Xlsx::BreedDungeonSanBuffLevelConf().Get(static_cast<uint32_t>(value), 1);
      if (!row || !row.HasTrigger()) break;
      const STTriggerRow trigger = row.Trigger();
      const auto node =
          PlayerTriggerMgr::NewTriggerNode(static_cast<int32_t>(trigger.Id()), static_cast<int32_t>(trigger.Level()));
      if (!node) break;
      node->Source = PlayerTriggerNodeSource::San;
      node->BlessID = value;
      // The node is started only if the manager has accepted it.
      if (player->TriggerMgr->AddTriggerNode(node)) player->TriggerMgr->TriggerNodeStartOnInstantAdded(node);
      break;
    }
    // Added to the present count, so rewards pile up: 1 left and a reward of 2 make 3. The flasks
    // below work alike.
    case ::EBossRushRewardType_Reborn: player->Attr->SetExtraRebornCount(player->Attr->ExtraRebornCount + value); break;
    case ::EBossRushRewardType_HealthFlask:
      player->Attr->SetExtraHealthFlaskCount(player->Attr->ExtraHealthFlask + value);
      break;
    default: break;
  }
}

// ---- The scene

Task<> ScenePvpBoss::Enter() {
  // The coroutine holds the scene itself, so that it still exists when the awaited step is done.
  const Ref<ScenePvpBoss> self(this);
  co_await SceneController::Enter();
  // This must precede Begin, since Logic() dereferences the instance without a check.
  self->gameObject().AddComponent<PvpBossLogic>()->Init();
  const bool isNextStage = LockStepManager::Instance()->m_changeScene;  // which the same players enter
  // A single player's first stage drops leftovers of an earlier room before Begin copies the room
  // id. A later stage keeps the room, because its players go on in it.
  if (s_BossrushMode == BossrushMode::Single && !isNextStage) PvpDefine::ls_info->Clear();
  self->Begin(self->gameObject(),
              [scene = Ptr<ScenePvpBoss>(self)](std::shared_ptr<const FieldInfo> room) { scene->LoginSucc(room); });
}

Task<> ScenePvpBoss::Exit() {
  const Ref<ScenePvpBoss> self(this);
  co_await FightScene::Exit();
  if (const auto logic = PvpBossLogic::Instance()) logic->Uninit();
}

// In Single mode the room that came with the login is ignored and replaced by one with at most the
// prepared fighter. Its interval is 0, so ReadPlayerList leaves the pace alone. The players are
// read before the scripts start, which can therefore rely on them.
void ScenePvpBoss::LoginSucc(std::shared_ptr<const FieldInfo> roomData) const {
  const bool isSingle = s_BossrushMode == BossrushMode::Single;
  if (isSingle) {
    const auto madeUp = std::make_shared<FieldInfo>();
    if (s_RunAsSinglePlayerFighterInfo) *madeUp->add_fighter_infos() = *s_RunAsSinglePlayerFighterInfo;
    roomData = madeUp;
  }
  ReadPlayerList(roomData.get());
  EvalInScripts("require('GamePlay/BattleTeamBossRush/BattleTeamBossRushRun').default.CreateInstanceFreshStart();",
                "ScenePvpBoss_Enter");
  if (!isSingle) return;
  TellScripts("LoadingEnd");
  LockStepManager::Instance()->m_LocalLogicUpdate = false;
}

void ScenePvpBoss::DebugUpdate(float) const {
  if (IsDebugKeyDown(static_cast<int32_t>(Plexin::KeyCode::V))) PvpBossLogic::Instance()->ReviveAllPlayer();
  if (IsDebugKeyDown(static_cast<int32_t>(Plexin::KeyCode::N))) BringOthersHere(0);
}

void ScenePvpBoss::InitFakeSinglePlayerFighterInfo(const Bytes& bsBuf) {
  s_BossrushMode = BossrushMode::Single;
  s_RunAsSinglePlayerFighterInfo = std::make_shared<::orvane::orvservice::fight::FighterInfo>();
  // ReadPlayerList parses this id like that of a fighter from the relay, so it has to be a number
  // here too.
  s_RunAsSinglePlayerFighterInfo->set_id(PvpRoomInfo::GetPlayerID());
  s_RunAsSinglePlayerFighterInfo->set_user_data(bsBuf.data(), bsBuf.size());
}
void ScenePvpBoss::ClearFakeFighterInfo() {
  s_BossrushMode = BossrushMode::Network;
  s_RunAsSinglePlayerFighterInfo.reset();
}

void ScenePvpBoss::ForgetFighters() const { PvpDefine::bossRushFightPlayerDataMap.clear(); }

// The map is keyed by the id as text, just as the room gave it, while the member already holds the
// parsed number. The fields copied here must match those that DescribeFighter writes.
void ScenePvpBoss::ReadFighter(const std::string& id, const std::string& userData, PvpNetPlayerInfo& member) const {
  const auto data = ProtoExtension::FromData<BossRushFightPlayerData>(userData);
  PvpDefine::bossRushFightPlayerDataMap.insert({id, data});
  member.heroId = static_cast<int32_t>(data->actorid());
  member.skinId = static_cast<int32_t>(data->skinid());
  member.playerName = data->name();
}

}  // namespace zarn
