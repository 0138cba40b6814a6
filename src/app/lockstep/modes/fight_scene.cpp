/*
 * Carries an online fight from login to departure for the scenes that share these steps. Begin
 * sets up the input, actor and visual managers and logs in; the login callback is where a mode
 * calls ReadPlayerList. CreatePlayerList then gives LockStepManager two callbacks, and from there
 * Advance ticks the manager, which calls back for logic steps and pictures. m_roomState gates
 * this: only in Run does the clock tick, a picture get drawn or an end get handled.
 */
#include "app/lockstep/modes/fight_scene.h"

#include "LsApi.pb.h"
#include "app/battle/player/player_obj.h"
#include "app/lockstep/driver/actor_manager.h"
#include "app/lockstep/driver/lockstep_log.h"
#include "app/lockstep/driver/online_heroes.h"
#include "app/root/scene_manager.h"
#include "engine/core/number.h"
#include "engine/input/package.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"
#include "orvane/zarn/client/client.pb.h"

namespace zarn {

namespace fight = ::orvane::orvservice::fight;

namespace {

constexpr int mostFighters = 100;  // hosts are peers: with a million this device would do nothing else any more

}  // namespace

void FightSceneParts::Begin(GameObject& scene, LockStepManager::RoomCallback onLogin) {
  m_roomState = PvpRoomState::Ready;
  // LeaveOnline later compares this copy with the room that is current by then, to tell whether
  // the player has moved on to another one.
  roomId = PvpDefine::ls_info->roomID;
  scene.AddComponent<PVP::InputManager>()->Init();
  scene.AddComponent<PVP::ActorManager>()->Init();
  scene.AddComponent<VisualManager>()->Init();
  m_showDebugUI = false;
  m_roomState = PvpRoomState::Run;
  const Ptr<LockStepManager> clock = LockStepManager::Instance();
  // In a change of stage no login takes place and onLogin is never called, so a mode that relies
  // on the callback must go on by itself after Begin.
  if (clock->m_changeScene) return;
  if (!PvpDefine::IsReplay) return clock->LoginRoom(std::move(onLogin), DescribeFighter(*PvpDefine::preparedData));
  PvpDefine::ls_info->Clear();  // the file has a room of its own
  clock->LoginRoom([clock, onLogin = std::move(onLogin)](std::shared_ptr<const FieldInfo>) {
    // IsReplay ends up telling whether the replay could be read. If it couldn't, onLogin gets
    // null, which ReadPlayerList treats as having no room.
    PvpDefine::IsReplay = clock->ReadReplay();
    onLogin(PvpDefine::IsReplay ? std::make_shared<FieldInfo>(clock->m_replay->field_info()) : nullptr);
  });
}

std::string FightSceneParts::DescribeFighter(const PvpPreparedDataCS& prepared) const {
  ::orvane::zarn::client::BossRushFightPlayerData fighter;
  fighter.set_actorid(static_cast<uint32_t>(prepared.heroId));
  fighter.set_skinid(static_cast<uint32_t>(prepared.skinId));
  fighter.set_name(prepared.playerName);
  return fighter.SerializeAsString();
}

// Turns the room's description into the player list of PvpDefine::ls_info. Null means that there
// is no room: the fight info is made anew, the room cleared and the tracking ended. A room with
// too many fighters, or with an id that isn't an unsigned 64-bit number, raises FormatError.
void FightSceneParts::ReadPlayerList(const FieldInfo* roomData) const {
  // This has to come before the fighters are read, because the modes insert them into maps by id,
  // and an insert would keep an old entry with the same id.
  ForgetFighters();
  PvpRoomInfo& room = *PvpDefine::ls_info;
  if (roomData == nullptr) {
    PvpDefine::CreatePvpFightInfo();
    room.Clear();
    FSPDebuger::EndTrack();
    return;
  }
  room.randomSeed = static_cast<uint32_t>(roomData->random_seed());
  // An interval of 0 counts as not given and leaves the clock's pace as it is.
  if (roomData->frame_interval_ms() != 0)
    LockStepManager::Instance()->SetFps(static_cast<uint32_t>(roomData->frame_interval_ms()));
  room.playerList.clear();
  if (roomData->fighter_infos_size() > mostFighters) throw FormatError("A room has more fighters than there can be.");
  for (const fight::FighterInfo& fighter : roomData->fighter_infos()) {
    const std::optional<uint64_t> uid = ParseNumber<uint64_t>(fighter.id());
    if (!uid) throw FormatError("A room has a fighter who can't be: " + fighter.id());
    const auto member = MakeRef<PvpNetPlayerInfo>();
    member->playerUid = *uid;
    // Taken before the member is added, so the index equals the place in the list: 0 for the first
    // fighter, 1 for the second.
    member->index = room.playerList.Count();
    member->teamId = fighter.team_id();
    ReadFighter(fighter.id(), fighter.user_data(), *member);
    room.playerList.push_back(member);
  }
  OnlineHeroes::DressApart(room.playerList);
  *LockStepManager::Instance()->m_replay->mutable_field_info() = *roomData;
  PvpDefine::InitLogTrack(*roomData);
}

Ref<BattleBase> FightSceneParts::CreateBattleBase(Ref<BattleContextBase> param) {
  const Ref<zarn::BattleBase> made = battle = MakeRef<zarn::BattleBase>();
  made->Init(param);
  return made;
}

// Only a replay passes its players on from here; a live fight hands over an empty list, so a self
// of 0 then stays 0. Both callbacks hold a bare this, so the clock must not call them once the
// scene is gone.
void FightSceneParts::CreatePlayerList() {
  List<Ref<PvpNetPlayerInfo>> players;
  if (PvpDefine::IsReplay) players = PvpDefine::ls_info->playerList;
  uint64_t self = LockStepManager::Instance()->Init(
      players, LockStepManager::RenderUpdate([this](float delta) { RenderFrameUpdate(delta); }),
      LockStepManager::LogicUpdate([this](Fp dt) { LogicFrameUpdate(dt); }));
  if (self == 0 && !players.empty()) self = players[0]->playerUid;  // replays are seen as the first one saw them
  Logic().InitLogic(self, players);
}

void FightSceneParts::Advance(float delta) const {
  if (m_roomState == PvpRoomState::Run) LockStepManager::Instance()->Tick(delta);
}

// One logic step. The order matters: the frame number rises first, so that the tracking, the mode
// and the hash check agree on it; then come the battle, the mode and the actors; the hash check is
// last and so sees the finished step. The first step has number 1, since the counter goes from 0
// to 1 before it is used.
void FightSceneParts::LogicFrameUpdate(Fp dt) {
  const Ref<LockStepManager> clock(LockStepManager::Instance());
  const auto queue = PVP::InputManager::Instance();
  const auto actors = PVP::ActorManager::Instance();
  if (clock->m_isGameOver || !queue || !actors) return;
  // Commands gathered before the first step don't belong to the fight and are dropped.
  if (clock->m_logicFrame == 0) queue->ClearCmdList();
  const uint32_t frame = ++clock->m_logicFrame;
  FSPDebuger::EnterTrackFrame(static_cast<int32_t>(frame));
  if (!clock->IsActive())
    clock->SendInputCommand(std::exchange(queue->m_cmdList, {}));  // what this step adds is for the next one
  // The local reference keeps the battle alive through the call, even if something in it empties
  // the member.
  if (const Ref<zarn::BattleBase> running = battle) running->Update(dt);
  UpdateMode(frame, dt);
  actors->Tick(dt);
  actors->LateTick(dt);
  actors->SyncTransform();
  clock->DoHashCheck(frame);
}

void FightSceneParts::RenderFrameUpdate(float deltaTime) {
  if (m_roomState != PvpRoomState::Run) return;  // what the relay told has led out of here
  if (const Ref<zarn::BattleBase> running = battle) running->LateUpdate(deltaTime);
  Logic().UpdateView(deltaTime);
  if (const auto actors = PVP::ActorManager::Instance()) {
    actors->UpdateRender(deltaTime);
    actors->UpdateUIBridge();
  }
}

void FightSceneParts::EndWhenDue() const {
  const Ptr<LockStepManager> clock = LockStepManager::Instance();
  const bool isChangingStage = clock->m_changeScene && clock->IsAvailable();  // which a closed room never ends
  if (m_roomState != PvpRoomState::Run || isChangingStage) return;
  // Reading the flag also resets it, so an end is acted on once. The returns above come before
  // this on purpose: an end that arrives during a change of stage stays in the clock until a later
  // call can handle it.
  const LockStepManager::EndFlag flag = std::exchange(clock->m_endFlag, LockStepManager::EndFlag::None);
  if (flag == LockStepManager::EndFlag::None) return;
  if (clock->m_isReplay) Moxa::Scene::SceneManager::LoadScene(SceneName());
  else if (flag == LockStepManager::EndFlag::Normal) EndNormally();
  else Logic().QuitFight(0);
}

void FightSceneParts::EndNormally() const { TellScripts("FightEnd"); }

void FightSceneParts::EndOnlineParts() {
  // Set before the managers are taken down, so that Advance and RenderFrameUpdate stop working
  // with them at once.
  m_roomState = PvpRoomState::Exit;
  if (const auto queue = PVP::InputManager::Instance()) queue->Uninit();
  if (const auto smoothing = VisualManager::Instance()) smoothing->Uninit();
  if (const auto actors = PVP::ActorManager::Instance()) actors->Uninit();
  WarnLockstep("Exit PVP");
}

// Takes the client out of online mode without harming a room it may be heading for. If this scene
// entered room "A" and ls_info now names "B", that is another room; an empty room id in ls_info is
// not.
void FightSceneParts::LeaveOnline() {
  WarnLockstep("OnDestroy PVP");
  const Ptr<LockStepManager> clock = LockStepManager::Instance();
  const Ref<PvpRoomInfo> room = PvpDefine::ls_info;
  const bool isAnother = roomId && !room->roomID.empty() && room->roomID != *roomId;  // to which the player is on the way
  // While the stage changes, the next scene goes on with the fight, and the mode can't be left. Whoever leaves once that
  // scene is there, or when all is over, leaves for good: entering the mode forgets the change.
  if (clock && (clock->m_changeEnter || clock->m_isGameOver || isAnother)) PvpDefine::EnterOnlineMode();
  // A blank info stands in during ExitOnlineMode, so whatever that does to ls_info can't touch the
  // room to come, which is put back afterwards.
  if (isAnother) PvpDefine::ls_info = MakeRef<PvpRoomInfo>();
  PvpDefine::ExitOnlineMode();
  if (isAnother) PvpDefine::ls_info = room;
  // FightScene::Exit empties this member once it has run through, so this is for a scene destroyed
  // before that point.
  if (battle) battle->Destroy();
}

// ---- By hand, without a relay

bool FightSceneParts::IsDebugKeyDown(int32_t key) {
  const auto devices = Plexin::Package::Instance();
  return !LockStepManager::Instance()->IsActive() && devices && devices->keyboard()->GetButtonDown(key);
}

// Puts the other actors where the own player is, raised by height, facing the same way, and
// returns them for further changes. Without an own player the list is empty, so the loop never
// uses the null pointer.
List<Ptr<PlayerObj>> FightSceneParts::BringOthersHere(Fp height) const {
  const Ptr<PlayerObj> self = battle ? battle->PlayerSelf : nullptr;
  List<Ptr<PlayerObj>> others = self ? Logic().Actors() : List<Ptr<PlayerObj>>();
  std::erase(others, self);
  for (const Ptr<PlayerObj>& other : others) {
    other->SetPositionFp(self->PositionFp() + Fp2(0, height));
    other->SetDirFp(self->DirFp());
  }
  return others;
}

}  // namespace zarn
