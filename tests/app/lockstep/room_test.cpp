/*
 * Plays a lockstep fight of two inside one process: a real relay, the manager, input queue and
 * actors of the local client, and a mate who only speaks the relay's protocol. The bench creates
 * the field and logs both in; the answer to the local login makes the heroes and installs the step
 * function. From then on the tests pump engine, clock and mate in a loop until a condition holds,
 * put in a command, a notice or a frame, and look at what became of it. The room's data lies in
 * the global PvpDefine::ls_info and the battle in BattleBase::Cur, so a bench has to clear up
 * before the next one begins.
 */
#include <sstream>
#include <thread>

#include "LsApi.pb.h"
#include "app/battle/bench.h"
#include "app/battle/core/battle_js_object.h"
#include "app/battle/player/i_input.h"
#include "app/lockstep/driver/actor_manager.h"
#include "app/lockstep/driver/lock_step_manager.h"
#include "app/lockstep/modes/fight_scene.h"
#include "lock_step.pb.h"
#include "net/fight_server/fight_svr.h"
#include "net/rest/rest_manager.h"

namespace zarn {
namespace {

namespace fight = ::orvane::orvservice::fight;
using LockstepModule::Define::LsConnType;
using LockstepModule::Define::LsLoginParam;

// The second player: another program, as far as the room knows.
class Mate : public LockstepModule::LockstepBase {
 public:
  uint32_t frames = 0;
  int losses = 0;
  // Frame numbers of the relay's notices in order of arrival. A test compares the whole list, so a
  // notice sent twice would show.
  std::vector<uint32_t> hashErrors;

  // Takes address and token from the room data, so the field must have been created before. The id
  // is one of the fighters named in that request.
  void Enter(const PvpRoomInfo& room, const std::string& id) {
    LsLoginParam login;
    login.RoomId = room.roomID;
    login.RoomToken = room.roomToken;
    login.TcpAddr = room.tcpAddr;
    login.FighterId = id;
    login.ConnType = LsConnType::Tcp;
    LoginRoom(login);
  }
  // Puts one instruction into a message of its own and sends it to the relay. `x` goes out as the
  // raw number, without any limit on this side.
  void Command(int32_t code, int32_t x, int32_t press = 0) {
    ::FightPlayerInstructions instructions;
    ::FightInstruction& one = *instructions.add_ins();
    one.set_cmd(code);
    one.set_dirx(x);
    one.set_press(press);
    const std::string bytes = instructions.SerializeAsString();
    SendInput({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
  }

 protected:
  // It has no scene to load, so it reports the full 100 as soon as it is let in.
  void OnLogin(const fight::FieldInfo&) override { SendLoading(100); }
  void OnBeginLockstep() override {}
  void OnRecvFrame(const fight::FrameInfo&) override { ++frames; }
  void OnHashError(const fight::HashErrorNty& notice) override { hashErrors.push_back(notice.frame_seq()); }
  void OnDisconnected() override { ++losses; }
};

// A fight of two over a real relay. This program plays the first one.
struct RoomBench {
  BattleBench battle;
  FightServer::FightSvr server;
  Ptr<Moxa::Network::Rest::RestManager> services =
      GameObject::Create("Services")->AddComponent<Moxa::Network::Rest::RestManager>();
  Ptr<LockStepManager> clock = GameObject::Create("Lockstep")->AddComponent<LockStepManager>();
  Ptr<PVP::InputManager> queue = GameObject::Create("Queue")->AddComponent<PVP::InputManager>();
  Ptr<PVP::ActorManager> actors = GameObject::Create("Actors")->AddComponent<PVP::ActorManager>();
  // Handed to clock->Init with nobody in it; the fighters go into ls_info->playerList instead.
  List<Ref<PvpNetPlayerInfo>> players;
  // By place in the relay's list of fighters: 0 is the local hero, 1 the mate's. Empty until Begin
  // has run.
  Ptr<PlayerObj> heroes[2];
  Ref<Mate> mate = MakeRef<Mate>();

  // The order counts: the components are initialised first, the relay runs before it is asked for
  // a token and a port, and the identity is set before the clock logs in. The mate comes last, as
  // it reads the finished room data.
  RoomBench() {
    SetLogSink([](LogLevel, std::string_view, std::string_view) {});
    actors->Init();
    queue->Init();
    clock->Init();
    EXPECT_TRUE(server.StartFightServer());
    fight::ApiCreateFieldPostReq request;
    request.set_specify_fieldid("room");
    // At 15 ms a step, the 30 steps that one test lets pass take about half a second.
    request.set_frame_interval_ms(15);
    request.set_max_lifetime_secs(600);
    request.set_open_hash_check(true);
    request.set_max_hasherrnty_count(1);
    for (const char* id : {"1", "2"}) request.add_fighter_infos()->set_id(id);
    // A reference and no copy: what is set here stays in the global, where Begin and the
    // destructor find it.
    PvpRoomInfo& room = *PvpDefine::ls_info;
    room.roomToken = server.CreateFightField(request)->token();
    room.roomID = "room";
    room.tcpAddr = "127.0.0.1:" + std::to_string(server.GetTcpPort());
    const auto identity = MakeRef<Moxa::Network::Identity>();
    identity->AccountId = "1";
    services->GetService("world")->Identity = identity;
    // The callback keeps a pointer to this bench, which therefore must stay where it was built for
    // as long as the clock can call it.
    clock->LoginRoom([this](std::shared_ptr<const fight::FieldInfo> info) { Begin(*info); });
    mate->Enter(room, "2");
  }
  // The clock leaves the room while the room's data is still there. The data outlives the bench
  // and is cleared for the next test, and the objects go last.
  ~RoomBench() {
    clock->Exit();
    PvpDefine::ls_info->Clear();
    for (const Ptr<Component>& one : {Ptr<Component>(clock), Ptr<Component>(queue), Ptr<Component>(actors)})
      NamedObject::DestroyImmediate(&one->gameObject());
  }

  void Begin(const fight::FieldInfo& info) {
    PvpDefine::ls_info->randomSeed = static_cast<uint32_t>(info.random_seed());
    for (int i = 0; i < info.fighter_infos_size(); ++i) {
      const auto member = MakeRef<PvpNetPlayerInfo>();
      // Ids must be decimal numbers, as std::stoull throws on anything else. "2" becomes 2, the
      // number by which a frame names its sender in fight_uid.
      member->playerUid = std::stoull(info.fighter_infos(i).id());
      member->index = i;
      PvpDefine::ls_info->playerList.push_back(member);
      // Place 0 has to be the local player. That holds as long as the relay lists the fighters in
      // the order of the request, where "1" comes first.
      heroes[i] = i == 0 ? battle.Hero(5) : BattleBase::Cur->CreatePlayerReplica(103501, "mate", 7, Fp::Point05, false);
      const auto actor = heroes[i]->gameObject()->AddComponent<ActorPVP>();
      actor->Init(heroes[i]);
      actors->AddActor(member->playerUid, actor);
    }
    BattleBase::Cur->PlayerSelf = heroes[0];
    // One step. The number goes up first, so that all work of the step and its hash belong to the
    // same frame. The hash check comes last, when battle and actors have finished changing the
    // state.
    clock->Init(players, nullptr, LockStepManager::LogicUpdate(clock.Get(), [this](Fp dt) {
                  ++clock->m_logicFrame;
                  BattleBase::Cur->Update(dt);
                  actors->Tick(dt);
                  actors->LateTick(dt);
                  clock->DoHashCheck(clock->m_logicFrame);
                }));
    // Comes after everything else, so that heroes and step function are in place before the fight
    // can start.
    clock->m_lockStep->ReportLoaded();
  }
  // Gives up after 5000 rounds, which is at least 10 seconds with 2 ms of sleep in each. `done` is
  // asked once more after the loop, so a condition met in the last round counts; it must bear
  // being called again after it was true.
  bool Until(const std::function<bool()>& done) {
    for (int i = 0; i < 5000 && !done(); ++i) {
      // Engine and clock are told 10 ms in each round, however long the round really took.
      MainLoop::Step(0.01);
      clock->Tick(0.01f);
      mate->Update(100);
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    return done();
  }
};

// A fight's scene as far as it knows who takes part, and when it ends. They bring their hero and its coat as plain numbers.
class SceneOfTest : public FightSceneParts {
 public:
  using FightSceneParts::EndWhenDue, FightSceneParts::LeaveOnline, FightSceneParts::ReadPlayerList;

 protected:
  // Throws, so that a test which strays into something that needs a mode fails at once.
  FightMode& Logic() const override { throw Error("Nobody fights"); }
  const char* SceneName() const override { return ""; }
  // Expects "hero coat", as in "103501 10350102". With empty user data nothing can be read and
  // both fields keep what they had.
  void ReadFighter(const std::string&, const std::string& userData, PvpNetPlayerInfo& member) const override {
    std::istringstream(userData) >> member.heroId >> member.skinId;
  }
};

TEST(LockstepRoom, DressesTwinsApart) {
  // Isn't pumped here; its destructor clears the player list that is written below.
  const RoomBench bench;
  fight::FieldInfo room;
  for (const char* member : {"103501 0", "103501 0", "103501 10350102", "101401 0", "103501 0"}) {
    fight::FighterInfo& fighter = *room.add_fighter_infos();
    // The size already counts the fighter just added, so the ids run from "1" to "5".
    fighter.set_id(std::to_string(room.fighter_infos_size()));
    fighter.set_user_data(member);
  }
  // Reads the same room again as another local player. ReadPlayerList has to replace the old list:
  // if it appended, the second reading would give ten coats.
  const auto coatsSeenBy = [&](uint32_t seat) {
    PvpDefine::ls_info->seat = seat;
    SceneOfTest().ReadPlayerList(&room);
    std::vector<int32_t> coats;
    for (const auto& member : PvpDefine::ls_info->playerList) coats.push_back(member->skinId);
    return coats;
  };
  // The first of a hero keeps his coat, and so does the only 101401. Each later twin gets hero *
  // 100 + place + 1, with places from 1: the second gets 10350100 + 2 + 1 = 10350103. The third
  // loses the coat 10350102 he brought and gets 10350104.
  EXPECT_EQ(coatsSeenBy(1), (std::vector<int32_t>{0, 10350103, 10350104, 0, 10350106}));
  EXPECT_EQ(coatsSeenBy(2), coatsSeenBy(1)) << "one who is told apart by his coat is so on all devices";
}

// The list goes by place and not by uid, so the same id twice makes two members and neither is
// dropped.
TEST(LockstepRoom, MayNameAFighterTwice) {
  const RoomBench bench;
  fight::FieldInfo room;
  for (int i = 0; i < 2; ++i) room.add_fighter_infos()->set_id("7");
  SceneOfTest().ReadPlayerList(&room);
  ASSERT_EQ(PvpDefine::ls_info->playerList.size(), 2u);
  EXPECT_EQ(PvpDefine::ls_info->playerList[1]->playerUid, 7u);
}

// Both heroes do what their players say, and only once it has come back from the relay.
TEST(LockstepRoom, BringsTheCommandsOfAll) {
  RoomBench bench;
  // A few steps show that both logins, Begin and the start are over; before that the heroes are
  // null. The other tests with a running fight open in the same way.
  ASSERT_TRUE(bench.Until([&] { return bench.clock->m_logicFrame > 5; }));
  const Fp2 left = bench.heroes[0]->PositionFp(), right = bench.heroes[1]->PositionFp();
  bench.queue->AddCmdToList(static_cast<int32_t>(InputCmd::Move), {Fp::One, 0}, 0);
  // Has to be asked before the next Until, whose pumping lets the command come back.
  EXPECT_EQ(bench.heroes[0]->Input->GetMoveDirSimple(), Fp2());
  // Far more than a full stick to the left. The receiver has to limit it, as the check after the
  // walk shows.
  bench.mate->Command(static_cast<int32_t>(InputCmd::Move), -1'000'000);
  ASSERT_TRUE(bench.Until([&] {
    return bench.heroes[0]->PositionFp().x > left.x + Fp::One && bench.heroes[1]->PositionFp().x < right.x - Fp::One;
  }));
  EXPECT_EQ(bench.heroes[1]->Input->GetMoveDirSimple(), Fp2(-1, 0)) << "nobody is faster than the stick goes";

  constexpr int32_t nothing = -7;
  bench.mate->Command(nothing, 0, 1);
  // The target travels as the direction: the id of the first hero, times 1000.
  bench.mate->Command(static_cast<int32_t>(CustomPVPCmd::OpenBox), bench.heroes[0]->UniqueId * 1000);
  // Nothing tells that a command was ignored, so 20 more steps, about 300 ms, give both commands
  // time to arrive before the checks.
  const uint32_t now = bench.clock->m_logicFrame;
  ASSERT_TRUE(bench.Until([&] { return bench.clock->m_logicFrame > now + 20; }));
  EXPECT_FALSE(bench.heroes[0]->Attr->IsHPZero()) << "a hero is no box";
  EXPECT_FALSE(bench.heroes[1]->Input->GetCmdStatus(static_cast<InputCmd>(nothing)))
      << "heroes would keep as many as a peer invents";

  // The word of one member is enough to end the fight for the local client, and it counts as a
  // normal end.
  bench.mate->Command(PvpDefine::EndCommandID, 0);
  ASSERT_TRUE(bench.Until([&] { return bench.clock->m_isGameOver; }));
  EXPECT_EQ(bench.clock->m_endFlag, LockStepManager::EndFlag::Normal);
}

// That takes a while, and a peer can tell the state thousands of times.
TEST(LockstepRoom, BeginsAStageAnewOnceAFrame) {
  RoomBench bench;
  ASSERT_TRUE(bench.Until([&] { return bench.clock->m_logicFrame > 5; }));
  std::string told;
  BattleBase::Cur->BattleJs->JsFrameSyncRecv = [&](int32_t sender, int32_t, const Bytes& state) {
    told += Format("{0}:{1} ", sender, state.size());
  };
  ::FightFrameDrive drive;
  // Nine states in a single frame, three from each sender. 77 has no place in the room.
  for (const uint64_t uid : {1, 2, 77}) {
    auto& entry = *drive.add_player_frame_ins();
    entry.set_fight_uid(uid);
    for (size_t i = 1; i <= 3; ++i) {
      auto& one = *entry.mutable_ins()->add_ins();
      one.set_cmd(static_cast<int32_t>(CustomPVPCmd::ExLogicData));
      one.set_extype(::FightExDataType_TsBossReconRestoreRooms);
      // The length, 1 to 3, shows which of a sender's three states came through.
      one.set_exdata(std::string(i, 'x'));
    }
  }
  // Goes past the relay, so that the frame arrives exactly as built. The hook sees the sender by
  // place: uid 2 got index 1 in Begin, and its last state has 3 bytes, hence "1:3 ".
  bench.clock->ProcessFrameDrive(drive);
  EXPECT_EQ(told, "1:3 ") << "the last one of those who take part";
}

// Two messages tell the state of a fight, and a slow device sends them in different frames.
TEST(LockstepRoom, WaitsForTheWholeState) {
  RoomBench bench;
  ASSERT_TRUE(bench.Until([&] { return bench.clock->m_logicFrame > 5; }));
  // Set by hand, as if this device had just come back into the fight.
  bench.clock->m_WaitFightReconnect = true;
  // Each call is one frame with one message from the mate, and tells whether the client still
  // waits after it.
  const auto waitsAfter = [&](int32_t type) {
    ::FightFrameDrive drive;
    auto& entry = *drive.add_player_frame_ins();
    entry.set_fight_uid(2);
    auto& one = *entry.mutable_ins()->add_ins();
    one.set_cmd(static_cast<int32_t>(CustomPVPCmd::ExLogicData));
    one.set_extype(type);
    bench.clock->ProcessFrameDrive(drive);
    return bench.clock->m_WaitFightReconnect;
  };
  // The order decides: a sync counts only after the rooms were restored. The first sync therefore
  // changes nothing, and the same message ends the wait two frames later.
  EXPECT_TRUE(waitsAfter(::FightExDataType_TsDungeonSync)) << "its beginning was missed";
  EXPECT_TRUE(waitsAfter(::FightExDataType_TsBossReconRestoreRooms));
  EXPECT_FALSE(waitsAfter(::FightExDataType_TsDungeonSync));
}

// The next stage may have a scene of its own. Whoever leaves while it waits for the others, leaves the fight.
TEST(LockstepRoom, IsLeftWhileTheStageChanges) {
  RoomBench bench;
  ASSERT_TRUE(bench.Until([&] { return bench.clock->m_logicFrame > 5; }));
  SceneOfTest scene;
  bench.clock->EnterChangeScene();
  // Between EnterChangeScene and ChangeSceneBegin, leaving a scene belongs to the change and the
  // room is kept. After ChangeSceneBegin the same call gives up the fight.
  scene.LeaveOnline();
  EXPECT_TRUE(bench.clock->IsActive());
  bench.clock->ChangeSceneBegin();
  scene.LeaveOnline();
  EXPECT_FALSE(bench.clock->IsActive() || PvpDefine::IsOnlineMode());
  EXPECT_FALSE(bench.clock->m_changeScene) << "the next fight would wait for it";
}

// The relay hangs up on who has quit, and wouldn't let him in again.
TEST(LockstepRoom, IsQuitForGood) {
  RoomBench bench;
  ASSERT_TRUE(bench.Until([&] { return bench.clock->m_logicFrame > 5; }));
  bench.mate->SendQuitLockstep();
  const uint32_t now = bench.clock->m_logicFrame;
  // Until goes on updating the mate meanwhile, so a loss reported to it within these 30 steps
  // would be counted.
  ASSERT_TRUE(bench.Until([&] { return bench.clock->m_logicFrame > now + 30; }));
  EXPECT_EQ(bench.mate->losses, 0);
}

TEST(LockstepRoom, EndsAlsoWhileTheStageChanges) {
  RoomBench bench;
  ASSERT_TRUE(bench.Until([&] { return bench.clock->m_logicFrame > 5; }));
  SceneOfTest scene;
  // The scene was never entered, so its state is set by hand.
  scene.m_roomState = PvpRoomState::Run;
  bench.clock->EnterChangeScene();
  bench.server.StopFightField("room");
  ASSERT_TRUE(bench.Until([&] { return bench.clock->m_isGameOver; }));
  // Has to pass the end on although the change of scene is still open, and leaves no flag behind.
  scene.EndWhenDue();
  EXPECT_EQ(bench.clock->m_endFlag, LockStepManager::EndFlag::None) << "scripts know it now";
}

// Who has carried the room was lost with it, and is back already.
TEST(LockstepRoom, IsLostWhenItsRelayKnowsItNoLonger) {
  RoomBench bench;
  ASSERT_TRUE(bench.Until([&] { return bench.clock->m_logicFrame > 5; }));
  // Calls what the relay's error would call. Unlike after the end command, the flag must not say
  // Normal.
  bench.clock->m_lockStep->m_errorCallback(fight::E_FieldNotExist);
  EXPECT_TRUE(bench.clock->m_isGameOver);
  EXPECT_EQ(bench.clock->m_endFlag, LockStepManager::EndFlag::None) << "players learn why, as after any loss";
}

// Other relays than ours don't write it into the frames. The notice overtakes those that wait for this device, and counts
// after them, as it does for everybody else.
TEST(LockstepRoom, BelievesANoticeThatSomebodyHasLeft) {
  RoomBench bench;
  ASSERT_TRUE(bench.Until([&] { return bench.clock->m_logicFrame > 5; }));
  PvpDefine::PvpBossLogic = bench.clock;  // a mode for teams
  const uint32_t coming = bench.clock->m_driveFrame + 40;
  // Pretends that frames up to `coming` wait for this device. With m_driveFrame at 10, `coming` is
  // 50: the hero may last be seen standing after step 51, and the clock must have reached 50 when
  // he is seen fallen.
  bench.clock->m_lockStep->GetLsData().SetMaxServerFrame(coming);
  bench.clock->OnFighterStatusChange("2", fight::EOS_Offline);
  // Coming back at once doesn't undo it: the hero still has to fall.
  bench.clock->OnFighterStatusChange("2", fight::EOS_Online);
  uint32_t last = 0;  // step after which the hero was seen standing
  // Doesn't stop the test if it fails, so that the global set above is reset in any case.
  EXPECT_TRUE(bench.Until([&] {
    const bool stands = !bench.heroes[1]->Attr->IsHPZero();
    if (stands) last = bench.clock->m_logicFrame;
    return !stands;
  }));
  EXPECT_LE(last, coming + 1);
  EXPECT_GE(bench.clock->m_logicFrame, coming);  // a busy machine takes several steps at once
  PvpDefine::PvpBossLogic = nullptr;
}

// Otherwise its player would act on what has long been, and hear nothing any more.
TEST(LockstepRoom, CatchesUpAlsoAfterAnotherLoss) {
  RoomBench bench;
  ASSERT_TRUE(bench.Until([&] { return bench.clock->m_logicFrame > 5; }));
  const auto begin = bench.clock->m_lockStep->m_beginCallback;
  // The first call makes the client catch up. The second comes with false before that is done and
  // must not switch it off; it has to end by itself.
  begin(true, 5);
  begin(false, 5);
  EXPECT_TRUE(bench.clock->m_reconnect);
  EXPECT_TRUE(bench.Until([&] { return !bench.clock->m_reconnect; }));
}

TEST(LockstepRoom, NoticesAStateThatDiffers) {
  RoomBench bench;
  // Step 30 must lie behind this client, so that it has a state of its own to compare.
  ASSERT_TRUE(bench.Until([&] { return bench.clock->m_logicFrame > 31; }));
  const std::string other = "1";
  // The mate computes no fight, so any text will do that differs from the real hash.
  bench.mate->SendHashCheck(30, {reinterpret_cast<const uint8_t*>(other.data()), other.size()});
  ASSERT_TRUE(bench.Until([&] { return bench.clock->m_hashErrorState != 0 && !bench.mate->hashErrors.empty(); }));
  EXPECT_EQ(bench.mate->hashErrors, std::vector<uint32_t>{30});
  ASSERT_TRUE(bench.Until([&] { return PvpDefine::ls_info->playerList[0]->hashError; })) << "it says so to the others";
}

// A host whose program was killed can open the room again while a guest still looks for the old match.
TEST(LockstepRoom, IsLeftWhenAnotherMatchHasBegunThere) {
  SetLogSink([](LogLevel, std::string_view, std::string_view) {});
  struct Proc : LockStepProc {
    using LockStepProc::OnLogin;
  };
  const auto proc = MakeRef<Proc>();
  int failures = 0;
  proc->m_ReconnectFailed = [&] { ++failures; };
  fight::FieldInfo match;
  // The seed tells matches apart. The first login is remembered, the second with seed 5 is the
  // same match, and 6 means another one, which counts as a failed return.
  for (const auto& [seed, expected] : {std::pair(5, 0), std::pair(5, 0), std::pair(6, 1)}) {
    match.set_random_seed(seed);
    proc->OnLogin(match);
    EXPECT_EQ(failures, expected);
  }
  SetLogSink({});
}

}  // namespace
}  // namespace zarn
