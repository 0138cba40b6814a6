/*
 * Runs the room where players gather before a fight. Room changes and inputs from the lobby become
 * heroes that appear, move, act or leave, while the local hero's place and commands are packed
 * into messages and sent out. InitLogic has to come first: the per-frame update does nothing until
 * the battle has a local hero, and peers' messages are refused until the scene's state is Run. The
 * member list, the local member and the room state in SceneWait are shared by these paths. In
 * debug mode no input goes to the lobby; Send hands it to the other members of the list instead.
 */
#include "app/lockstep/waiting/pvp_wait_logic.h"

#include <algorithm>

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/visual_manager.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/core/battle_js_object.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/map/bounce_players.h"
#include "app/battle/map/stage_map_model.h"
#include "app/battle/player/player_input.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_ui_info_board.h"
#include "app/input/input_cmd_enum_helper.h"
#include "app/lockstep/driver/lockstep_log.h"
#include "app/lockstep/host/pvp_match.h"
#include "app/lockstep/modes/team_fight.h"
#include "app/lockstep/waiting/lobby_service.h"
#include "app/lockstep/waiting/scene_wait.h"
#include "app/root/game_global.h"
#include "app/root/scene_manager.h"
#include "app/ui/world/ui_bridge.h"
#include "config/messages.h"
#include "math/support/pvp_define.h"
#include "orvane/orvservice/lobby/lobby.pb.h"
#include "orvane/zarn/client/client.pb.h"

namespace zarn {

namespace lobby = ::orvane::orvservice::lobby;
using ::orvane::zarn::client::LobbyRoomPlayerMsg;
using ::orvane::zarn::client::LobbyUserData;
using ::orvane::zarn::client::PvpPlayer;

namespace {

// Describe fills in the place and facing for both kinds, but a receiver takes them from a position
// message alone.
constexpr int32_t positionKind = 1, inputKind = 2;  // of messages between the players
// The cast to an integer cuts off what is left: 1.2345 travels as 1234 and arrives as 1.234.
constexpr float unit = 1000;                        // numbers in them are thousandths
// Numbers up to and including this one must be a known InputCmd and go to the hero's input; the
// rest are handled by the switch in ReceivePlayerInput.
constexpr int32_t lastCommand = 1000;               // greater ones are for this room alone
enum RoomCommand : int32_t {
  Thrown = 1001,
  ClearInput = 1002,
  Chat = 1003,
  TeamDungeon = 1004,
  BossRush = 1005,
  GoOn = 2001
};
// Whole, so that dividing whole seconds by it counts finished periods: seconds 6, 7 and 8 all give
// 2.
constexpr int32_t bouncePeriod = 3;                 // seconds

Fp2 DirectionIn(const LobbyRoomPlayerMsg& message) {
  return {Fp(static_cast<float>(message.cmd_x()) / unit), Fp(static_cast<float>(message.cmd_y()) / unit)};
}

std::string StateName(PvpRoomState state) { return EnumName(TypeOf<PvpRoomState>(), static_cast<int64_t>(state)); }

}  // namespace

// The service exists from the start, so the player's data can be filled in before StartServer. The
// empty local member lets its id be read before InitLogic has found the real one.
PvpWaitLogic::PvpWaitLogic()
    : m_selfPlayer(std::make_shared<PvpPlayer>()), m_lobbyService(MakeRef<Engine::Network::LobbyService>()) {}
PvpWaitLogic::~PvpWaitLogic() = default;

void PvpWaitLogic::InitSingleton() {
  PvpDefine::PvpWaitLogic = this;
  OnlineMode::Begin(Ptr<OnlineMode>(this, this));
}
// Takes back the pointers that InitSingleton published, after the lobby has been closed.
void PvpWaitLogic::UninitSingleton() {
  StopServer();
  PvpDefine::PvpWaitLogic = nullptr;
  OnlineMode::Begin(nullptr);
}

Ref<PvpPreparedDataCS> PvpWaitLogic::PvpClientData() const { return PvpDefine::preparedData; }
// Null while there is no battle or no local hero in it, so callers have to check before using it.
Ptr<PlayerObj> PvpWaitLogic::MainPlayer() const { return BattleBase::Cur ? BattleBase::Cur->PlayerSelf : nullptr; }

// ---- The connection to the lobby

void PvpWaitLogic::InitConnectInfo(const std::string& name, int32_t actorId, const std::vector<uint32_t>& skins,
                                   int32_t gameMode, int32_t heatMode, int32_t heatLevel) {
  // Not checked for null, unlike in the requests below: the player's data must be set before
  // StopServer gives the service up.
  Engine::Network::LobbyService& service = *m_lobbyService;
  service.loginName = name;
  service.actorID = static_cast<uint32_t>(actorId);
  service.skinList = skins;
  service.GameMode = static_cast<uint32_t>(gameMode);
  service.HeatMode = static_cast<uint32_t>(heatMode);
  service.HeatLevel = static_cast<uint32_t>(heatLevel);
}

void PvpWaitLogic::InitPlayerRecordInfo(const Bytes& record, const Bytes& heat, int32_t summaryDuration) {
  m_lobbyService->RecordData = record;
  m_lobbyService->HeatData = heat;
  m_lobbyService->SummaryDuration = summaryDuration;
}

void PvpWaitLogic::StartServer() {
  if (m_lobbyService) m_lobbyService->ReqLobbyService();
}
void PvpWaitLogic::StopServer() {
  // The member is emptied before closing, so a call that comes back meanwhile finds no service,
  // and a second StopServer does nothing.
  if (const auto service = std::exchange(m_lobbyService, nullptr)) service->CloseLobby();
}
void PvpWaitLogic::UpdateServer() {
  // The local reference keeps the service alive through Update, even if something called from
  // there runs StopServer.
  if (const auto service = m_lobbyService) service->Update();
}
void PvpWaitLogic::RequestRoomList() {
  if (m_lobbyService) m_lobbyService->ReqRoomList();
}
void PvpWaitLogic::RequestRoomSwitch(int32_t roomId) {
  if (m_lobbyService) m_lobbyService->ReqRoomSwitch(roomId);
}
void PvpWaitLogic::RequestSetUserData() {
  if (m_lobbyService) m_lobbyService->ReqSetUserData();
}

// ---- Who is here

PvpWaitLogic::Member PvpWaitLogic::MakeMember(const lobby::User& user) {
  // What the lobby itself knows is the id, name and input; the rest travels as a serialized
  // LobbyUserData inside the user's data.
  const auto data = ProtoExtension::FromData<LobbyUserData>(user.data());
  const auto member = std::make_shared<PvpPlayer>();
  member->set_id(user.id());
  member->set_name(user.name());
  *member->mutable_avatar() = data->avatar();
  member->set_input(user.input());
  // Members made from the lobby's users share one group.
  member->set_groupid(1);
  member->set_gamemode(data->gamemode());
  member->set_heatmode(data->heatmode());
  member->set_heatlevel(data->heatlevel());
  *member->mutable_delays() = data->delays();
  member->set_recorddata(data->recorddata());
  member->set_heatdata(data->heatdata());
  member->set_summaryduration(data->summaryduration());
  return member;
}

// The result points into m_playerList and is void once the list changes, so a caller that goes on
// to handle a message copies the shared pointer first.
const PvpWaitLogic::Member* PvpWaitLogic::FindMember(const std::string& id) const {
  const auto found = std::ranges::find(m_playerList, id, [](const Member& member) { return member->id(); });
  return found == m_playerList.end() ? nullptr : &*found;
}

void PvpWaitLogic::InitLogic(const std::string& selfId, const List<Member>& members) {
  interactablePlayer = nullptr;
  if (PveTest) mMoveSendDelay = 0.05f;
  // Follows the send interval, a little longer than it: 0.1 gives 0.13, and with PveTest 0.05
  // gives 0.055.
  VisualManager::Instance()->m_smoothRate = mMoveSendDelay * (PveTest ? 1.1f : 1.3f);
  BattleBase& battle = *BattleBase::Cur;
  battle.EnterStage(battle.BattleContextBase, nullptr);
  WarnLockstep("SelfPlayerID = {0}", selfId);
  m_playerList = members;
  for (const Member& member : members) {
    const bool isSelf = member->id() == selfId;
    // The local hero plays its birth action and can't be interacted with; the others just stand
    // and can be.
    const Ptr<PlayerObj> avatar = CreateNetPlayer(member, isSelf, !isSelf);
    InfoLockstep("Init {0}", member->id());
    // A member whose hero couldn't be made stays in the list; FindPlayer finds nobody for it
    // later, and its messages have no effect.
    if (!avatar) continue;
    if (!isSelf) {
      InitNetPlayer(avatar);
      continue;
    }
    battle.PlayerSelf = avatar;
    m_selfPlayer = member;
    const Ptr<ActorModel> model = avatar->ActorModel;
    if (model && model->UIBridge) {
      model->UIBridge->SetManualUpdate(model->VisualTransform, static_cast<float>(avatar->SceneCollideSize.y) + 0.2f);
      model->UIBridge->m_targetWindowName = SceneWait::Instance()->defaultWindow;  // there is none for a fight here
    }
    // Without an info board the group id keeps its earlier value, which is -1 at first.
    if (avatar->RecheckInfoBoard(true)) m_selfGroupId = member->groupid();
  }
  LetCameraFollow(battle.PlayerSelf, true);
  if (battle.BattleJs) battle.BattleJs->JsBattleInit();
  // Set once the heroes are there: from here on peers' messages are accepted and the scene starts
  // to tick the battle.
  SceneWait::Instance()->m_roomState = PvpRoomState::Run;
  TellScripts("RefreshPvpWaitPlayerList");
}

// Works out who came and who went by comparing ids in the old and the new list. With 1 and 2
// before and 1 and 3 now, 3 enters, 2 leaves, and 1 keeps its hero although its member object is
// new.
void PvpWaitLogic::OnLobbyRoomChangeNty(const lobby::Room& room, bool isSwitch) {
  WarnLockstep("OnLobbyRoomChangeNty {0}", room.users_size());
  const List<Member> before = m_playerList;
  List<Member> now;
  for (const lobby::User& user : room.users()) {
    now.push_back(MakeMember(user));
    InfoLockstep("List {0}", user.id());
    // The local member has to be the object in the new list, or a later change of its game mode
    // would go to one that has been dropped.
    if (user.id() == m_selfPlayer->id()) m_selfPlayer = now.back();
  }
  const auto isIn = [](const List<Member>& list, const Member& member) {
    return std::ranges::any_of(list, [&](const Member& one) { return one->id() == member->id(); });
  };
  for (const Member& member : now)
    if (!isIn(before, member)) OnNetPlayerEnter(member, isSwitch);
  for (const Member& member : before)
    if (!isIn(now, member)) OnNetPlayerExit(member->id());
  // Replaced after the heroes are handled; the copy in before is what both comparisons rest on.
  m_playerList = now;
}

void PvpWaitLogic::OnNetPlayerEnter(Member member, bool isSwitch) {
  if (!member) return;
  InfoLockstep("OnNetPlayerEnter {0}", member->id());
  // Refused for the local id, which already has a hero. On a switch of rooms the others are simply
  // standing there, without a birth action.
  const Ptr<PlayerObj> avatar = CheckMessageAvailable(member->id()) ? CreateNetPlayer(member, !isSwitch, true) : nullptr;
  if (!avatar) return;
  avatar->PlayAudio("sfx_f02_born");
  InitNetPlayer(avatar);
}

void PvpWaitLogic::OnNetPlayerExit(const std::string& id) {
  InfoLockstep("OnNetPlayerExit {0}", id);
  const Ptr<PlayerObj> avatar = CheckMessageAvailable(id) ? FindPlayer(id) : nullptr;
  if (avatar) avatar->DeactivateOnDeadEnd();
  // Done even when the message is refused or no hero is found, so no visual is left behind under
  // the id.
  visuals.erase(id);
}

// What the others say about this player isn't believed.
bool PvpWaitLogic::CheckMessageAvailable(const std::string& id) const {
  const auto scene = SceneWait::Instance();
  // Messages that arrive while the room is being left are dropped without a log line; the other
  // refusals below are logged, with the id if it is the player's own and with the state otherwise.
  if (!scene || scene->m_roomState == PvpRoomState::Exit) return false;
  const bool isRunning = scene->m_roomState == PvpRoomState::Run;
  if (isRunning && id != m_selfPlayer->id()) return true;
  WarnLockstep("run here? {0}", isRunning ? id : StateName(scene->m_roomState));
  return false;
}

// ---- The room's clock

void PvpWaitLogic::SetRoomTime(int32_t ms) {
  roomTime = static_cast<float>(ms) / 1000;
  // Later calls just correct the clock. The first also sets the counter to the periods already
  // over, so that they cause no bounce: 7400 ms is 7.4 s, and 7 / 3 gives 2, so the next bounce
  // comes at 9 s.
  if (std::exchange(firstSetTime, true)) return;
  WarnLockstep("SetRoomTime {0}", ms);
  bounceCounter = static_cast<int32_t>(roomTime) / bouncePeriod;
}

void PvpWaitLogic::UpdateWaitLogic(float deltaTime) {
  // UpdatePosition uses the local hero without a check of its own.
  if (!MainPlayer()) return;
  UpdateBounces(deltaTime);
  // Stops at zero, which SendInputCommand takes as unlocked.
  lockInputTime = std::max(0.0f, lockInputTime - deltaTime);
  UpdatePosition(deltaTime);
  UpdateCountdown(deltaTime);
}

// The lobby tells how old the room is, so everybody is thrown together.
void PvpWaitLogic::UpdateBounces(float deltaTime) {
  if (!firstSetTime) return;
  roomTime += deltaTime;
  const int32_t count = static_cast<int32_t>(roomTime) / bouncePeriod;
  const Ptr<StageMapModel> stage = BattleBase::Cur->CurStageModel();
  // The counter moves on even without a stage, so missed bounces aren't made up for later. A step
  // from 5.9 to 6.0 s turns 1 into 2 and bounces; a jump over several periods bounces once.
  if (std::exchange(bounceCounter, count) == count || !stage) return;
  for (const Ptr<GameObject>& part : {stage->Logic, stage->Model}) {
    if (!part) continue;
    for (const Ptr<BouncePlayers>& pad : part->GetComponentsInChildren<BouncePlayers>(false)) {
      pad->bounceElement();
      pad->detectSelf();
    }
  }
}

// Takes one off the count for each second gone by and loads the fight when it gets to zero. The
// count then stays at zero, which keeps the scene from being loaded again.
void PvpWaitLogic::UpdateCountdown(float deltaTime) {
  if (!fightPrepare) return;
  prepareTime += deltaTime;
  if (prepareTime < 1 || fightCount < 1) return;
  // The part beyond the second is dropped, so the countdown can run slightly longer than three
  // seconds.
  prepareTime = 0;
  if (--fightCount == 0) TellScripts("LoadPvpScene", "ScenePvp");
}

void PvpWaitLogic::OnPrepareFight(const std::string& roomId, const std::string& rdpAddr, const std::string& kcpAddr,
                                  const std::string& token) {
  const PvpRoomState state = SceneWait::Instance()->m_roomState;
  if (state == PvpRoomState::Exit) return;
  if (state != PvpRoomState::Run) return WarnLockstep("run here? {0}", StateName(state));
  // Another notice during the countdown starts it over from 3 and passes on the new room's
  // addresses.
  fightPrepare = true;
  fightCount = 3;
  prepareTime = 0;
  TellScripts("PvpWaitPrepareFight");
  PvpMatch::SetRoomInfo(roomId, token, "", kcpAddr, rdpAddr, false);
}

void PvpWaitLogic::QuitRoom(int32_t reason) {
  if (GameGlobal::DebugMode) return Moxa::Scene::SceneManager::LoadScene("SceneWait");
  // Set before the scripts are told, so that messages and ticks stop even if leaving takes a
  // while.
  if (const auto scene = SceneWait::Instance()) scene->m_roomState = PvpRoomState::Exit;
  TellScripts("QuitToLobby", std::to_string(reason));
}

// The local hero is kept when the lobby changes: it goes back to the birth place and starts over
// there, and the camera jumps after it.
void PvpWaitLogic::ChangeLobbySucceed() {
  const Ptr<PlayerObj> self = MainPlayer();
  if (!self) return;
  Place(*self, TeamFight::GetBornPosition(0), 1);
  self->ActorPosition->ClearAll();
  self->ActionMgr->ChangeAction("born");
  if (const Ptr<CameraDirector> camera = BattleBase::Cur->CameraDirector()) camera->TeleportToTarget();
}

// ---- What this player does

LobbyRoomPlayerMsg PvpWaitLogic::Describe(int32_t kind) const {
  // Needs a local hero; both callers have made sure of one.
  const PlayerObj& self = *MainPlayer();
  const Fp2 place = self.PositionFp();
  LobbyRoomPlayerMsg message;
  message.set_id(m_selfPlayer->id());
  message.set_kind(kind);
  message.set_pos_x(static_cast<int32_t>(static_cast<float>(place.x) * unit));
  message.set_pos_y(static_cast<int32_t>(static_cast<float>(place.y) * unit));
  // Just the sign is sent, and a facing of zero counts as 1.
  message.set_dir(self.DirFp() >= Fp::Zero ? 1 : -1);
  return message;
}

void PvpWaitLogic::Send(const LobbyRoomPlayerMsg& message) {
  if (!GameGlobal::DebugMode) {
    lobby::RoomInputReq request;
    request.set_input(ProtoExtension::ByteString(message));
    if (m_lobbyService) m_lobbyService->SendMessage(lobby::MSG_RoomInput, request);
    return;
  }
  // A copy is walked, so handling a message may change the list. The local member is skipped
  // because SendInputCommand has already applied the command to it.
  for (const Member& member : List(m_playerList)) {  // they do the same
    if (member->id() == m_selfPlayer->id()) continue;
    if (message.kind() == positionKind) ReceivePlayerTransform(member, message);
    else ReceivePlayerInput(member, message);
  }
}

// Sends the place at most once per mMoveSendDelay, and then only if it has changed. A hero
// standing still is sent about twice a second all the same, since a newcomer sees nothing of it
// until a position arrives.
void PvpWaitLogic::UpdatePosition(float deltaTime) {
  constexpr float longestSilence = 0.5f;
  const Vector2 nowhere{-9999, -9999};
  if ((mMoveSendForceTime += deltaTime) >= longestSilence) {
    mMoveSendForceTime = 0;
    // No hero stands there, so the comparison below takes the next place for a change.
    mLastSendPos = nowhere;
  }
  if ((mMoveSendTime += deltaTime) < mMoveSendDelay) return;
  mMoveSendTime = 0;
  const Fp2 place = MainPlayer()->PositionFp();
  const Vector2 now{static_cast<float>(place.x), static_cast<float>(place.y)};
  if (std::exchange(mLastSendPos, now) != now) Send(Describe(positionKind));
}

void PvpWaitLogic::SendInputCommand(int32_t command, Fp2 direction, int32_t press) {
  const bool isMove = command == static_cast<int32_t>(InputCmd::Move);
  // After a bounce the other commands are dropped, not kept for later, until the lock has run out.
  if (!MainPlayer() || (!isMove && lockInputTime > 0)) return;
  LobbyRoomPlayerMsg message = Describe(inputKind);
  message.set_cmd(command);
  message.set_cmd_x(static_cast<int32_t>(static_cast<float>(direction.x) * unit));
  message.set_cmd_y(static_cast<int32_t>(static_cast<float>(direction.y) * unit));
  message.set_press(press);
  // The local hero acts at once instead of waiting for the lobby. Should the command come back
  // from there, its own id gets it refused.
  ReceivePlayerInput(m_selfPlayer, message);
  Send(message);
}

void PvpWaitLogic::Bounce(Fp2 speed) {
  SendInputCommand(Thrown, speed, 1);
  // Locked after sending, because the throw is itself a command that the lock would hold back.
  lockInputTime = lockParam;
}

// ---- What the others do

void PvpWaitLogic::OnLobbyRoomInputNty(const lobby::RoomInputNotify& notice) {
  const auto message = ProtoExtension::FromData<LobbyRoomPlayerMsg>(notice.input());
  const Member* found = FindMember(message->id());
  // A sender that isn't in the list is ignored.
  if (found == nullptr) return;
  const Member member = *found;
  // A position is checked inside ReceivePlayerTransform. An input has to be checked here, since
  // ReceivePlayerInput also serves the local player, whose id the check refuses.
  if (message->kind() == positionKind) ReceivePlayerTransform(member, *message);
  else if (message->kind() == inputKind && CheckMessageAvailable(member->id())) ReceivePlayerInput(member, *message);
}

void PvpWaitLogic::ReceivePlayerTransform(Member member, const LobbyRoomPlayerMsg& message) {
  const Ptr<PlayerObj> avatar = CheckMessageAvailable(member->id()) ? FindPlayer(member->id()) : nullptr;
  if (!avatar) return;
  avatar->SetPositionFp({Fp(static_cast<float>(message.pos_x()) / unit), Fp(static_cast<float>(message.pos_y()) / unit)});
  avatar->SetDirFp(message.dir() < 0 ? -Fp::One : Fp::One);
  // The first position that arrives makes the hero visible, after it has been put in place.
  ActivePlayer(avatar, member);
}

void PvpWaitLogic::ReceivePlayerInput(Member member, const LobbyRoomPlayerMsg& message) {
  // Held for the whole call, since the actions started below may change the battle's actors.
  const Ref<PlayerObj> avatar(FindPlayer(member->id()));
  const Ptr<PlayerInput> input = avatar ? Cast<PlayerInput>(Ptr<IInput>(avatar->Input)) : nullptr;
  if (!input) return;
  const Fp2 direction = DirectionIn(message);
  if (message.cmd() <= lastCommand) {
    // The number comes from a peer, so it is checked before it is cast to the enum.
    if (!InputCmdEnumHelper::IsCommand(message.cmd())) return;
    const auto command = static_cast<InputCmd>(message.cmd());
    if (command == InputCmd::Move) input->OnInputDirChange(input->PlayerId(), command, direction);
    else input->OnInputCmdChange(input->PlayerId(), command, message.press() != 0, direction);
    return;
  }
  switch (message.cmd()) {
    case Thrown:
      // The old speed is wiped first, so the throw starts with the one in the message.
      avatar->ActorPosition->ForceSetCurrentPhysicsVelocity({});
      avatar->ActionMgr->ChangeActionByParams({.Name = "freeDrop", .StartVelocity = direction});
      break;
    case ClearInput: input->ClearSafe(); break;
    case Chat:
      // What to say travels in cmd_x, in thousandths like a direction: 7 is sent as 7000 and
      // divided back to 7. The first argument tells whether the hero faces left.
      if (avatar->UIInfoBoard)
        avatar->UIInfoBoard->NotifyWaitChat(avatar->DirFp() == -Fp::One, message.cmd_x() / static_cast<int32_t>(unit));
      break;
    case TeamDungeon: return SetGameMode(*avatar, member, 1);
    case BossRush: return SetGameMode(*avatar, member, 2);
    // SceneWait ticks the battle and this room only while this flag is set.
    case GoOn: SceneWait::Instance()->TestBattleRuning = true; break;
    default: break;
  }
}

void PvpWaitLogic::SetGameMode(PlayerObj& avatar, const Member& member, int32_t gameMode) {
  // The member is shared with m_playerList, so the list shows the new mode as well.
  member->set_gamemode(gameMode);
  if (avatar.UIInfoBoard) avatar.UIInfoBoard->SetTeamModeInfo(gameMode, member->heatmode(), member->heatlevel());
  TellScripts("OnUserDataUpdate");
  // Each client reports its own player's mode; for a peer's change the hero's board and the
  // scripts are enough.
  if (member->id() == m_selfPlayer->id()) RequestSetUserData();
}

void PvpWaitLogic::UpdateWaitRender(float deltaTime) {
  const auto smoothing = VisualManager::Instance();
  const auto placeTexts = [](PlayerObj& avatar) {
    if (avatar.ActorModel && avatar.ActorModel->UIBridge) avatar.ActorModel->UIBridge->ManualUpdate();
  };
  for (const Member& member : m_playerList) {
    const Ptr<PlayerObj> avatar = FindPlayer(member->id());
    // Leaves out the local hero, which isn't a WaitActor, and those whose place isn't known yet.
    if (!avatar || !avatar->WaitActor || !avatar->LogicActiveState()) continue;
    if (smoothing) smoothing->UpdateVisualObject(avatar->SmoothObject, deltaTime);
    placeTexts(*avatar);
  }
  // The local hero was passed over in the loop, so its texts are placed here.
  if (const Ptr<PlayerObj> self = MainPlayer()) placeTexts(*self);
}

}  // namespace zarn
