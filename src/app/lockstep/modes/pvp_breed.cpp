/*
 * Runs the breed mode's team fight, led by scripts or, when PvpDefine::IsFightTest is set, through
 * a fixed round of test stages. Normally Enter logs in, and LoginSucc reads the players and starts
 * the scripts. A fight test makes its battle before the login and its players in FightTestFun,
 * which is reached from LoginSucc on the first stage and from Enter on later ones. The position in
 * the round lies in LockStepManager, because each stage has a new scene.
 */
#include "app/lockstep/modes/pvp_breed.h"

#include "LsApi.pb.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/lockstep/driver/lockstep_log.h"
#include "config/messages.h"
#include "engine/input/package.h"
#include "math/support/pvp_define.h"
#include "orvane/zarn/client/client.pb.h"

namespace zarn {

using ::orvane::zarn::client::PveTeamFightPlayerData;

namespace {

constexpr const char* testStages[] = {"Stage03/2113183", "Stage03/2113223", "Stage02/2112134", "Stage01/2111241",
                                      "Stage03/2113142", "Stage03/2113202", "Stage04/2114031", "Stage03/2113081",
                                      "Stage02/2112291", "Stage03/2113171", "Stage03/2113193", "Stage04/2114131"};

}  // namespace

void PvpBreedLogic::InitSingleton() {
  PvpDefine::PvpBreedLogic = this;
  OnlineMode::Begin(Ptr<OnlineMode>(this, this));
}
void PvpBreedLogic::UninitSingleton() { PvpDefine::PvpBreedLogic = nullptr; }

void PvpBreedLogic::PrepareHero(PlayerObj& hero) {
  if (PvpDefine::IsFightTest) hero.BuffMgr->AddBuff("1109", 99999, 1, 1, {});
}
Ptr<Moxa::Core::DelegatedBehaviour> PvpBreedLogic::Scene() const { return ScenePvpBreed::Instance(); }
void PvpBreedLogic::LeaveScene() {
  if (const auto scene = ScenePvpBreed::Instance()) scene->m_roomState = PvpRoomState::Exit;
}

// With a count of 0 the first position is used whatever the index; otherwise count has no
// influence. Index 3 gives position 0 for a count of 0 and position 3 for a count of 4.
Fp2 PvpBreedLogic::GetBornPositionPhaseFive(int32_t index, int32_t count) { return GetBornPosition(count == 0 ? 0 : index); }

// ---- The scene

Task<> ScenePvpBreed::Enter() {
  const Ref<ScenePvpBreed> self(this);
  co_await SceneController::Enter();
  self->gameObject().AddComponent<PvpBreedLogic>()->Init();
  // The battle has to be there before Begin, because in a test the login callback goes straight on
  // to creating the players.
  if (PvpDefine::IsFightTest) self->CreateTestBattle();
  const Ptr<LockStepManager> clock = LockStepManager::Instance();
  const bool isNextStage = clock->m_changeScene;
  self->Begin(self->gameObject(),
              [scene = Ptr<ScenePvpBreed>(self)](std::shared_ptr<const FieldInfo> room) { scene->LoginSucc(room); });
  // On a later stage Begin returns without a login, so LoginSucc won't run and the test must be
  // carried on from here. On the first stage isNextStage is false, which keeps FightTestFun from
  // running here as well as after the login.
  if (isNextStage && self->FightTestFun()) clock->ChangeSceneBegin();
}

Task<> ScenePvpBreed::Exit() {
  const Ref<ScenePvpBreed> self(this);
  co_await FightScene::Exit();
  if (const auto logic = PvpBreedLogic::Instance()) logic->Uninit();
}

void ScenePvpBreed::CreateTestBattle() {
  // A reference, so the step below changes the manager's own counter and the next scene takes the
  // next stage. There are 12 stages, so 11 is followed by 0.
  int32_t& index = LockStepManager::Instance()->m_testIndex;
  const auto context = MakeRef<BattleContextBase>();
  context->BattleJsClass = "GamePlay/Battle/BattleTeamBreed";
  context->Stage = testStages[index];
  WarnLockstep("----TestStage---- {0} {1}", index, context->Stage);
  index = (index + 1) % static_cast<int32_t>(std::size(testStages));
  CreateBattleBase(context->Clone());
}

// The result tells the caller whether the test has taken over. If it is false, nothing has been
// done and the usual way through the scripts is still open.
bool ScenePvpBreed::FightTestFun() {
  if (!PvpDefine::IsFightTest) return false;
  // A test doesn't start the run scripts, so the preload is marked as finished here, before the
  // players are made.
  PvpBreedLogic::Instance()->SetPreloadFinished(true);
  CreatePlayerList();
  TellScripts("FightTest");
  return true;
}

void ScenePvpBreed::LoginSucc(std::shared_ptr<const FieldInfo> roomData) {
  ReadPlayerList(roomData.get());
  if (FightTestFun()) return;
  EvalInScripts("require('GamePlay/BattleTeamBreedRun/BattleTeamBreedRun').default.CreateInstanceFreshStart();",
                "ScenePvpBreed_Enter");
}

void ScenePvpBreed::DebugUpdate(float) const {
  constexpr int32_t above = 4;
  if (IsDebugKeyDown(static_cast<int32_t>(Plexin::KeyCode::V))) TellScripts("FightReset");
  if (!IsDebugKeyDown(static_cast<int32_t>(Plexin::KeyCode::N))) return;
  for (const Ptr<PlayerObj>& other : BringOthersHere(above)) {
    // The clamp is emptied first, so that it can't hold the health above the 0 set next.
    other->Attr->HPClamp = {};
    other->Attr->SetHP(0);
    other->netState = 1;
  }
}

void ScenePvpBreed::ForgetFighters() const { PvpDefine::pveTeamFightPlayerDataMap.clear(); }

// Replaces the shared version because this mode sends another message type, with the extra info
// added. ReadFighter on the other clients parses the same type, so a field changed here has to
// change there too.
std::string ScenePvpBreed::DescribeFighter(const PvpPreparedDataCS& prepared) const {
  PveTeamFightPlayerData fighter;
  fighter.set_seedactorid(static_cast<uint32_t>(prepared.heroId));
  fighter.set_seedskinid(static_cast<uint32_t>(prepared.skinId));
  fighter.set_name(prepared.playerName);
  fighter.set_extrainfo(prepared.extraInfo);
  return fighter.SerializeAsString();
}

// Called from ReadPlayerList after the uid and team are set, which the log line relies on. The
// parsed message also stays in the map under the fighter's id, for data that the member has no
// field for.
void ScenePvpBreed::ReadFighter(const std::string& id, const std::string& userData, PvpNetPlayerInfo& member) const {
  const auto data = ProtoExtension::FromData<PveTeamFightPlayerData>(userData);
  PvpDefine::pveTeamFightPlayerDataMap.insert({id, data});
  WarnLockstep("OnLogin, addPly={0}, teamID={1}, seedActorID={2}", member.playerUid, member.teamId, data->seedactorid());
  member.heroId = static_cast<int32_t>(data->seedactorid());
  member.skinId = static_cast<int32_t>(data->seedskinid());
  member.playerName = data->name();
  member.extraInfo = data->extrainfo();
}

}  // namespace zarn
