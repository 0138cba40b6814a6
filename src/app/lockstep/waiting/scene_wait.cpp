/*
 * Takes the waiting room from entering to leaving. Enter sets up the battle and the room's logic,
 * then either starts the lobby service or, in debug mode, fills the room at once. InitPlayerList
 * creates the heroes and so brings the state from Ready to Run; until then the frame updates serve
 * just the lobby connection. Exit and OnDestroy both take things down and may follow one another.
 */
#include "app/lockstep/waiting/scene_wait.h"

#include "app/battle/actor/view/visual_manager.h"
#include "app/lockstep/driver/lockstep_log.h"
#include "app/lockstep/waiting/pvp_wait_logic.h"
#include "app/root/game_global.h"
#include "math/support/online_rooms.h"
#include "math/support/pvp_define.h"
#include "orvane/orvservice/lobby/lobby.pb.h"
#include "orvane/zarn/client/client.pb.h"

namespace zarn {

Ref<BattleBase> SceneWait::CreateBattleBase(Ref<BattleContextBase> context) {
  const Ref<zarn::BattleBase> made = battle = MakeRef<zarn::BattleBase>();
  made->Init(context);
  return made;
}

Task<> SceneWait::Enter() {
  // Keeps the scene alive while the coroutine is suspended.
  const Ref<SceneWait> self(this);
  co_await SceneController::Enter();
  self->m_roomState = PvpRoomState::Ready;
  PvpDefine::ls_info->seat = 0;  // who was in a match of friends before: this room knows accounts
  // Added before the room's logic, because InitLogic needs its instance.
  self->gameObject().AddComponent<VisualManager>()->Init();
  const auto room = self->gameObject().AddComponent<PvpWaitLogic>();
  room->Init();
  self->battleContext->BattleJsClass = "GamePlay/Battle/BattleWaitStagePvp";
  self->battleContext->Stage = "Test/Capitla_SocialRoom";
  self->CreateBattleBase(self->battleContext->Clone());
  if (!GameGlobal::DebugMode) co_return room->StartServer();
  PvpDefine::CreatePvpFightInfo();
  self->InitPlayerList(nullptr);
}

// Without a result the list is left empty, and InitPlayerList then makes up two players.
void SceneWait::ReadPlayerList(const JoinResult* result) {
  PvpWaitRoomInfo& info = *PvpDefine::waitRoominfo;
  info.Clear();
  if (result == nullptr) return;
  info.playerID = PvpRoomInfo::GetPlayerID();
  for (const auto& user : result->room().users()) info.playerList.push_back(PvpWaitLogic::MakeMember(user));
}

void SceneWait::InitPlayerList(const JoinResult* result) {
  if (m_roomState == PvpRoomState::Exit) return;  // the player has left before the lobby answered
  ReadPlayerList(result);
  const auto room = PvpWaitLogic::Instance();
  PvpWaitRoomInfo& info = *PvpDefine::waitRoominfo;
  // Player 1 becomes the local one, and 2 repeats its inputs in debug mode. With no lobby to tell
  // the time, the clock starts at zero here.
  if (info.playerList.empty()) {
    for (const char* id : {"1", "2"}) {
      const auto member = std::make_shared<::orvane::zarn::client::PvpPlayer>();
      member->set_id(id);
      member->set_name(std::string("Player") + id);
      info.playerList.push_back(member);
    }
    room->SetRoomTime(0);
  }
  room->InitLogic(info.playerID.empty() ? "1" : info.playerID, info.playerList);
}

void SceneWait::Tick(float deltaTime) {
  const Ref<PvpWaitLogic> room(PvpWaitLogic::Instance());
  if (!room) return;
  // Before the check for a running battle, since joining a room happens while there is none.
  room->UpdateServer();
  if (!IsRunning()) return;
  Ref(battle)->Update(PvpDefine::GetDeltaTime(deltaTime));
  // Asked again because the battle's update may have ended the room.
  if (IsRunning()) room->UpdateWaitLogic(deltaTime);
}

void SceneWait::LateTick(float deltaTime) {
  if (!IsRunning()) return;
  SceneController::LateTick(deltaTime);
  Ref(battle)->LateUpdate(deltaTime);
  if (const auto room = PvpWaitLogic::Instance()) room->UpdateWaitRender(deltaTime);
}

Task<> SceneWait::Exit() {
  const Ref<SceneWait> self(this);
  // Set before waiting, so ticks and messages stop while the scene is closing.
  m_roomState = PvpRoomState::Exit;
  if (const auto smoothing = VisualManager::Instance()) smoothing->Uninit();
  co_await SceneController::Exit();
  // Emptied before Exit runs, so OnDestroy doesn't take the same battle down again.
  if (const Ref<zarn::BattleBase> running = std::exchange(self->battle, nullptr)) running->Exit();
  if (const auto room = PvpWaitLogic::Instance()) room->Uninit();
  WarnLockstep("Exit WAIT");
}

void SceneWait::OnDestroy() {
  WarnLockstep("OnDestroy WAIT");
  PvpDefine::waitRoominfo->Clear();
  if (const auto room = PvpWaitLogic::Instance()) room->Uninit();
  if (const Ref<zarn::BattleBase> running = std::exchange(battle, nullptr)) running->Destroy();
  ISceneBase::OnDestroy();
}

}  // namespace zarn
