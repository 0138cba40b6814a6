/*
 * Checks what a battle does in a frame and that it survives changes made in the middle of one:
 * failing processes, new actors, an exit, another battle or another stage. Tests get into a
 * running frame through a process, through an actor's change of action or through the bench's
 * onDeath, and then look at the state after that frame or some more. Others cover the clocks, the
 * results of a stage, the fresh start of a team fight and two users of the local player.
 * BattleBase::Cur tells which battle is current, and several tests wait for it to change.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/bench.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_cleaner.h"
#include "app/battle/core/battle_process_base.h"
#include "app/battle/core/battle_statistic.h"
#include "app/battle/core/battle_time_control.h"
#include "app/battle/core/combo_panel.h"
#include "app/battle/map/map_mgr.h"
#include "app/battle/map/scene_destruct_actor_mgr.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_combo.h"
#include "app/battle/player/player_instruction_match.h"
#include "app/root/scene_manager.h"
#include "math/online_battle.h"
#include "math/support/online_rooms.h"

namespace zarn {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Brings a test's code into the frame. It calls itself finished after its second update, so the
// act runs twice unless it throws.
class Process : public BattleProcessBase {
 public:
  explicit Process(std::function<void()> act) : act(std::move(act)) {}
  void Start(const std::string&) override {}
  // The count goes up before the act runs, so an update that throws is counted as well.
  void Update(DeltaTimeAndScale) override { ++updates, act(); }
  bool IsFinished() override { return updates == 2; }
  void Terminate() override { ++ends; }

  std::function<void()> act;
  int updates = 0, ends = 0;
};

TEST(BattleFrame, ReportsWholeMillisecondsAndKeepsTheRest) {
  BattleBench bench;
  std::vector<int> reports;
  bench.battle->BattleJs->JsBattleTickFrame = [&](int32_t milliseconds) { reports.push_back(milliseconds); };
  // Steps of 0.4 ms add up to 0.4, 0.8 and 1.2, which reports 1 and keeps 0.2, then to 0.6 and
  // 1.0, which reports 1 again. Frames without a whole millisecond report nothing.
  for (int i = 0; i < 5; ++i) bench.battle->Update(Fp(4) / 10000);
  EXPECT_THAT(reports, ElementsAre(1, 1));
}

TEST(BattleFrame, CountsFightTimeAndCallsTimeOutUntilThereIsAResult) {
  BattleBench bench;
  int timeOuts = 0;
  std::vector<int> seconds;
  bench.battle->BattleJs->JsBattleTimeOut = [&] { ++timeOuts; };
  bench.battle->BattleJs->JsBattleSecond = [&](int32_t second) { seconds.push_back(second); };
  bench.battle->PhaseTimeOut = 1;
  bench.battle->ExtraTimeForCountDown = 1;
  bench.battle->Update(5);
  EXPECT_EQ(bench.battle->FightTimeFp, Fp::Zero);  // it hasn't begun
  bench.battle->BattleStart();
  // Fight time becomes 0.75, 1.5, 2.25 and 3. The limit is 1 + 1 = 2, so the last two updates call
  // the time-out, and the countdown stops at 0 instead of going below.
  for (int i = 0; i < 4; ++i) bench.battle->Update(Fp(3) / 4);
  EXPECT_EQ(timeOuts, 2);
  EXPECT_THAT(seconds, ElementsAre(1, 2, 3));
  EXPECT_EQ(bench.battle->TimeCountDown(), 0);
  bench.battle->TriggerBattleWin();
  // The time is still over, but with a result there are no more calls.
  bench.battle->Update(1);
  EXPECT_EQ(timeOuts, 2);
}

TEST(BattleFrame, StandsStillAtTimeScaleZero) {
  BattleBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0);
  bench.battle->BattleStart();
  bench.battle->SetTimeScale(0);
  const Fp before = hero->Time;
  // Frames do run here. It is the scale that keeps both the hero's clock and the battle's from
  // moving.
  bench.Frame(3);
  EXPECT_EQ(hero->Time, before);
  EXPECT_EQ(bench.battle->BattleTimeFp, Fp::Zero);
  bench.battle->SetTimeScale(1);
  bench.Frame();
  EXPECT_GT(hero->Time, before);
}

TEST(BattleFrame, OutlivesProcessesThatFail) {
  BattleBench bench;
  const auto good = MakeRef<Process>([] {}), bad = MakeRef<Process>([] { throw Error("broken process"); });
  bench.battle->RegisterBattleProcessAndStart(good, "");
  bench.battle->RegisterBattleProcessAndStart(bad, "");
  // One frame more than the good process needs, to show that a finished one is neither updated nor
  // terminated again. The bad one is ended after its first update and must not stop the other.
  bench.Frame(3);
  EXPECT_EQ(good->updates, 2);
  EXPECT_EQ(good->ends, 1);
  EXPECT_EQ(bad->updates, 1);
  EXPECT_EQ(bad->ends, 1);
  EXPECT_THAT(bench.TakeErrors(), HasSubstr("broken process"));
}

TEST(BattleFrame, UpdatesMonstersThatJoinInTheMiddleOfIt) {
  BattleBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0);
  Ptr<PlayerObj> late;
  // The process changes the hero's action during the frame, and that event creates the monster
  // while the frame is still under way. The check for "late" keeps later changes from creating
  // more.
  hero->ActionChangeEvent.Add([&](Ptr<GameActionLogic>, Ptr<GameActionLogic>) {
    if (!late) late = bench.battle->CreateNpc(900001, "Monster", 4, Fp::Point05);
  });
  bench.battle->RegisterBattleProcessAndStart(MakeRef<Process>([&] { hero->ActionMgr->ChangeAction("attack1"); }), "");
  bench.Frame();
  ASSERT_TRUE(late);
  // Taken after the frame in which the monster joined, so this looks at the next one, when it has
  // to be updated like everybody else.
  const Fp age = late->Time;
  bench.Frame();
  EXPECT_GT(late->Time, age);
}

// Whether it is the first or the last one who is updated, or somebody after the moves of all.
TEST(BattleFrame, MovesThoseWhomOthersMove) {
  BattleBench bench;
  const Ptr<PlayerObj> first = bench.Hero(0),
                       last = bench.battle->CreatePlayerReplica(103501, "mate", 7, Fp::Point05, false);
  // The event handlers are added after these frames, so a change to "stand" in this time moves
  // nobody.
  bench.Frame(60);
  // When one of them returns to "stand", the other is moved by 1. They are updated one after the
  // other, so one of the moves reaches somebody whose turn has already passed, and it must not get
  // lost.
  const auto passOn = [](const Ptr<PlayerObj>& from, const Ptr<PlayerObj>& to) {
    from->ActionChangeEvent.Add([to](Ptr<GameActionLogic>, Ptr<GameActionLogic> next) {
      if (next->Name == "stand") to->ActorPosition->AddMove({1, 0});
    });
  };
  passOn(first, last);
  passOn(last, first);
  for (const auto& actor : {first, last}) actor->ActionMgr->ChangeAction("attack1");
  bench.Frame(60);
  EXPECT_EQ(first->PositionFp().x, 1);
  EXPECT_EQ(last->PositionFp().x, 8);
  bench.battle->RegisterBattleProcessAndStart(MakeRef<Process>([&] { first->ActorPosition->AddMove({2, 0}); }), "");
  bench.Frame(4);
  // The process acts in two updates: 1 + 2 + 2 = 5.
  EXPECT_EQ(first->PositionFp().x, 5) << "twice";
}

TEST(BattleFrame, MayEndTheBattle) {
  BattleBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0);
  bench.Monster(Fp(12) / 10);
  bench.battle->BattleStart();
  // Exit is called from within the blow, while the frame is still busy with both fighters.
  bench.onDeath = [&] { bench.battle->Exit(); };
  bench.Until([&] { return !BattleBase::Cur; }, [&] { bench.Attack(hero); });
  EXPECT_FALSE(bench.battle->PlayerObjMgr);
  // The bench still holds the battle that has ended, and more frames of it must do no harm.
  bench.Frame(3);
}

// As scripts do that let the player try again.
TEST(BattleFrame, MayBeginAnotherBattle) {
  BattleBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0);
  bench.Monster(Fp(12) / 10);
  bench.battle->BattleStart();
  const Ref<BattleBase> next = MakeRef<BattleBase>();
  bench.onDeath = [&] {
    // A reference, not a copy: it shows the battle's own list of actors. Neither the exit nor the
    // start of the next battle may empty it before the frame is over, so it must still hold the
    // hero and the monster.
    const auto& walked = bench.battle->CollectActorRefsInBattle();
    bench.battle->Exit();
    next->Init(MakeRef<BattleContextBase>());
    next->EnterStage(next->BattleContextBase, nullptr);
    EXPECT_EQ(walked.Count(), 2);
  };
  // Keeps the old battle reachable once bench.battle points to the next one.
  const Ref<BattleBase> first = bench.battle;
  bench.Until([&] { return BattleBase::Cur == next; }, [&] { bench.Attack(hero); });
  EXPECT_FALSE(first->PlayerObjMgr);
  // From here on the bench creates its hero in the new battle and runs that one's frames.
  bench.battle = next;
  const Ptr<PlayerObj> again = bench.Hero(0);
  bench.Frame(3);
  EXPECT_GT(again->Time, Fp::Zero);
  EXPECT_TRUE(next->CameraDirector());
}

// As when a death leads back to the lobby at once.
TEST(BattleFrame, MayChangeTheScene) {
  BattleBench bench;
  BattleCleaner::Init();
  const Ptr<PlayerObj> hero = bench.Hero(0);
  bench.Monster(Fp(12) / 10);
  bench.battle->BattleStart();
  bench.onDeath = [&] {
    const auto& walked = bench.battle->CollectActorRefsInBattle();
    bench.battle->Exit();
    // Raised by hand in the middle of the frame, right after the exit, as the unloading of the
    // fight's scene would do.
    Moxa::Scene::SceneManager::PostSceneUnload.Raise("SceneFight");
    EXPECT_EQ(walked.Count(), 2) << "the frame isn't over";
  };
  bench.Until([&] { return !BattleBase::Cur; }, [&] { bench.Attack(hero); });
}

TEST(BattleFrame, MayEnterAnotherStage) {
  BattleBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0);
  bench.Monster(Fp(12) / 10);
  bench.battle->BattleStart();
  bool hasFinished = false;
  // The callback runs when the stage has been entered, and this is what ends the wait below.
  bench.onDeath = [&] { bench.battle->EnterStage(bench.battle->BattleContextBase, [&] { hasFinished = true; }); };
  // Has to be read before the fight, because the monster's death replaces the model.
  const Ptr<StageMapModel> before = bench.battle->CurStageModel();
  bench.Until([&] { return hasFinished; }, [&] { bench.Attack(hero); });
  EXPECT_NE(bench.battle->CurStageModel(), before);
  EXPECT_TRUE(bench.battle->CurStageModel()->Active());
  bench.Frame(3);
  // The hero is carried over into the new stage and keeps his object.
  EXPECT_TRUE(hero->gameObject());
}

TEST(BattleResults, AreReportedOncePerStage) {
  BattleBench bench;
  bench.TakeLog();
  bench.battle->TriggerBattleWin();
  // The stage has its result already, so this second call must report nothing.
  bench.battle->TriggerBattleWin();
  EXPECT_EQ(bench.TakeLog(), "script: win\n");
  EXPECT_EQ(bench.battle->BattleState, BattleState::End);
  bench.battle->EnterStage(bench.battle->BattleContextBase, nullptr);
  // Entering a stage writes lines of its own, which are dropped here. The new stage can then
  // report a result again.
  bench.TakeLog();
  bench.battle->TriggerBattleJump();
  EXPECT_EQ(bench.TakeLog(), "script: jump\n");
}

TEST(TeamFights, StartAnewWithTheSeedOfTheirRoom) {
  BattleBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0), monster = bench.Monster(3);
  bench.battle->BattleStart();
  bench.Frame(3);
  BattleUtils::TeamBattleFullResetBattle();  // nothing without a room
  EXPECT_NE(bench.battle->BattleTimeFp, Fp::Zero);

  OnlineBattle online;
  PvpDefine::ls_info->randomSeed = 1;
  // These lines spoil one thing after another, so that the reset has something to undo:
  // statistics, the stopped fight time, the faction and the MP.
  ++bench.battle->Statistics->Data->EnemyDieCountInStage;
  bench.battle->StopFightTimeIncrease = true;
  hero->ChangeFaction(0);  // by a level's script
  hero->Attr->SetMP(0, 2);
  BattleUtils::TeamBattleFullResetBattle();
  EXPECT_EQ(hero->Attr->GetMP(2), hero->Attr->GetMPMax(2)) << "ready for its skills, as at first";
  EXPECT_EQ(hero->ActiveState, ActorActivity::Active);
  EXPECT_EQ(bench.battle->Statistics->Data->EnemyDieCountInStage, 0);
  EXPECT_FALSE(bench.battle->StopFightTimeIncrease);
  EXPECT_EQ(bench.battle->BattleTimeFp, Fp::Zero);
  // The reset removes the monster, so the pointer to it has become empty, while the hero stays and
  // starts with a clock at zero.
  EXPECT_FALSE(monster);
  EXPECT_EQ(hero->Time, Fp::Zero);
  // The state must follow from the room's seed of 1 and not from what happened earlier in this
  // battle.
  EXPECT_EQ(online.m_random.state, 270369u);
  const int crates = bench.battle->SceneDestructActorMgr->ActorList.Count();  // of the stage; they come first
  // Ids are given out from the start again: without crates the first monster gets 2001, and each
  // crate moves that up by one.
  EXPECT_EQ(bench.Monster(3)->UniqueId, 2001 + crates);
  for (const uint32_t seed : {250u, 4294967246u}) {  // the second one leaves -50
    PvpDefine::ls_info->randomSeed = seed;
    // The seed is read anew for each call, with no reset in between. The second is 2^32 - 50,
    // which is -50 as a signed number, and must give the lower end 0 instead of something below
    // the range.
    EXPECT_EQ(BattleUtils::RandomRangeIntForMonsterSpawn(0, 4), seed == 250 ? 2 : 0);
  }
  // The room's data is global and would otherwise reach the tests that follow.
  PvpDefine::ls_info->Clear();
}

// Where boxes stand in the physics decides which of several walls is found.
TEST(TeamFights, StartAnewWithBoxesWhereHeroesHaveComeTo) {
  BattleBench bench;
  // Comes before the hero, so that his boxes are made with this setting. It isn't tied to the
  // bench, so the test sets it to 0 at its end.
  PhysicsUtility::InitPhysics(2);
  const Ptr<PlayerObj> hero = bench.Hero(0);
  OnlineBattle online;
  // No frame runs after this, so it is up to the reset to bring the box to 7. The hero himself
  // keeps his place.
  hero->SetPositionFp({7, 0});
  BattleUtils::TeamBattleFullResetBattle();
  EXPECT_EQ(hero->BehitBoxMgr->GetFirstBehitBox()->GetB2Transform().Position.x, Fp(7));
  PhysicsUtility::InitPhysics(0);
}

TEST(ComboPanel, FollowsTheLocalPlayer) {
  BattleBench bench;
  const auto panel = GameObject::Create("Panel")->AddComponent<BattleUIComboPanel>();
  panel->TextCombo = GameObject::Create("Combo", &panel->transform())->AddComponent<Text>();
  bench.Frame();
  // Without a hero there is no combo to show, and the text stays empty instead of "0".
  EXPECT_EQ(panel->TextCombo->text(), "");
  const Ptr<PlayerObj> hero = bench.Hero(0);
  bench.Frame(2);
  EXPECT_EQ(panel->TextCombo->text(), "0");
  hero->Combo->SetCombo(12);
  bench.Frame();
  EXPECT_EQ(panel->TextCombo->text(), "12");
}

TEST(Battles, ForgetTheCommandsWhenInputIsLocked) {
  BattleBench bench;
  IInput& input = *bench.Hero(0)->Input;
  input.ForceSetMoveDir({1, 0});
  // The call with None comes first to show that it is the lock that wipes the direction and not
  // the call itself.
  bench.battle->OnActorLockFlagChange(Moxa::Input::LockFlag::None);
  EXPECT_EQ(input.GetMoveDirSimple(), Fp2(1, 0));
  bench.battle->OnActorLockFlagChange(Moxa::Input::LockFlag::Dialog);
  EXPECT_EQ(input.GetMoveDirSimple(), Fp2());
}

}  // namespace
}  // namespace zarn
