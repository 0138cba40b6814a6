/*
 * Plays a whole small fight, from the building of the battle to its exit, and compares everything
 * reported on the way with one expected text. Listeners and script hooks write to the bench's log
 * while the bench exists and to a string of the fixture before and after that. The order of the
 * lines is part of the check, and so are the number and length of the frames.
 */
#include "app/battle/action/action_logic_group.h"
#include "app/battle/actor/actor_resource_manager.h"
#include "app/battle/bench.h"

namespace zarn {
namespace {

// Everything that a battle reports, in order. Frames are only counted.
class ReportedFight : public testing::Test {
 protected:
  ReportedFight() {
    BattleListener::BattleStateChange.Add(changeState);
    BattleListener::StageChange.Add(changeStage);
    BattleListener::PlayerDie.Add(die);
    bench = std::make_unique<BattleBench>();
    BattleJsObject& script = *bench->battle->BattleJs;
    script.JsBattlePlayerBornOK = [this](Ptr<PlayerObj> player) { Log("script: born " + std::to_string(player->BaseID())); };
    script.JsBattleTickFrame = [this](int32_t milliseconds) { frameLengths.push_back(milliseconds); };
    script.JsBattleExit = [this] { outside += "script: exit\n"; };
  }
  // The listeners are static and outlive the fixture, so its delegates must be taken out before
  // the members they write to are destroyed.
  ~ReportedFight() override {
    BattleListener::BattleStateChange.Remove(changeState);
    BattleListener::StageChange.Remove(changeStage);
    BattleListener::PlayerDie.Remove(die);
  }

  void Log(const std::string& line) {
    if (bench) bench->Log(line);
    else (outside += line) += "\n";
  }

  // The delegates are members so that Remove gets the same ones as Add did.
  const Delegate<void(BattleState, BattleState)> changeState = [this](BattleState from, BattleState to) {
    Log(Format("state {0} to {1}", from, to));
  };
  const Delegate<void()> changeStage = [this] { Log("stage has changed"); };
  const Delegate<void(Ptr<PlayerObj>, Ptr<PlayerObj>)> die = [this](Ptr<PlayerObj> dead, Ptr<PlayerObj> killer) {
    Log(Format("{0} killed by {1}", dead->BaseID(), killer->BaseID()));
  };
  std::string outside;  // while there is no bench
  std::vector<int32_t> frameLengths;
  // Declared last and so destroyed first: the exit hook still writes to "outside" when a test
  // leaves the bench alive.
  std::unique_ptr<BattleBench> bench;
};

TEST_F(ReportedFight, TwoBlowsKillAMonsterInFrame32) {
  Ptr<ActionLogicGroup> actions;
  ASSERT_TRUE(ActorResourceManager::TryGetActionLogicGroup("SampleHero", actions));
  const Ptr<GameActionLogic> blow = actions->FindAction("attack1");
  // The timing is set here so that the frame count rests on known numbers: 0.4 for a blow, with
  // hits from 0.1 to 0.3 and no freeze.
  blow->TotalDuration = Fp(4) / 10;
  blow->HitDataList[0]->TickRange->Start = Fp(1) / 10;
  blow->HitDataList[0]->TickRange->End = Fp(3) / 10;
  blow->HitDataList[0]->HitFreezeN = {};

  const Ptr<PlayerObj> hero = bench->Hero(0), monster = bench->Monster(Fp(12) / 10);
  bench->battle->BattleStart();
  // The win is triggered in the middle of the deadly blow. That is why the end of the battle
  // stands in the log before the kill and before that blow's own loss of HP.
  bench->onDeath = [&] { bench->battle->TriggerBattleWin(); };
  const int frames = bench->Until([&] { return monster->Attr->IsHPZero(); }, [&] { bench->Attack(hero); });
  EXPECT_EQ(bench->TakeLog(),
            "script: init\n"
            "script: leave for Stage01/101001\n"
            "stage finished\n"
            "script: enter Stage01/101001\n"
            "script: born 103501\n"
            "script: spawn 103501\n"
            "script: born 900001\n"
            "script: spawn 900001\n"
            "state NotStart to Run\n"
            "hero: attack1\n"
            "monster: -20 HP\n"
            "monster: hurt\n"
            "monster: stand\n"
            "hero: stand\n"
            "hero: attack1\n"
            "script: dead 900001\n"
            "state Run to End\n"
            "script: win\n"
            "900001 killed by 103501\n"
            "monster: -20 HP\n"
            "monster: dead\n");
  // 32 frames of 17 ms are 0.544 s: a whole blow of 0.4, the 0.1 until the second one hits, and
  // less than three frames besides.
  EXPECT_EQ(frames, 32);
  EXPECT_EQ(frameLengths, std::vector<int32_t>(frames, 17));
  bench = nullptr;
  // The first two lines date from the building of the bench. The pointer is still null until
  // make_unique has returned, so Log sent them here.
  EXPECT_EQ(outside, "state NotStart to NotStart\nstage has changed\nscript: exit\n");
}

}  // namespace
}  // namespace zarn
