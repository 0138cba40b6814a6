/*
 * Checks the short scenes in which heroes walk into a room or out of it. Each test starts a
 * process in the battle, lets frames pass and looks at where the heroes stand. A finished process
 * leaves the battle's list, so an empty list is the sign that a scene is over.
 */
#include "app/lockstep/modes/battle_processes.h"

#include "app/battle/bench.h"
#include "app/battle/player/player_input.h"

namespace zarn {
namespace {

// The room begins at x = -6, and its way out is at x = 20.
class BattleProcesses : public testing::Test {
 protected:
  // Returns the process, so that a test can still ask it after the battle has taken it over.
  template <class Process> Ref<Process> Begin(const Ref<Process>& process) {
    battle.battle->RegisterBattleProcessAndStart(process, "");
    return process;
  }
  void FinishAll() {
    battle.Until([&] { return battle.battle->ProcessList.empty(); });
  }

  // Has to stay before `hero`, which is made from it when the fixture is initialised.
  BattleBench battle;
  const Ptr<PlayerObj> hero = battle.Hero(0);
};

TEST_F(BattleProcesses, HeroesWalkIntoTheRoom) {
  const auto entry = MakeRef<GamePlay::BattleProcess_CoopBreedEnterFight>();
  entry->RunDistance = 4;
  Begin(entry);
  // Set back at once by the distance to run: -6 - 4 = -10.
  EXPECT_EQ(hero->PositionFp().x, -10);
  // Attacks are blocked during the walk, and the block has to be lifted at its end, or the hero
  // could no longer fight.
  const Ptr<PlayerInput> input = Cast<PlayerInput>(hero->Input);
  EXPECT_TRUE(input->IsInputCmdBlock(InputCmd::Attack));
  battle.Frame(12);
  EXPECT_EQ(hero->PositionFp().x, -10) << "nobody is seen yet";
  FinishAll();
  EXPECT_NEAR(static_cast<double>(hero->PositionFp().x), -6, 0.2);
  EXPECT_FALSE(input->IsInputCmdBlock(InputCmd::Attack));
  battle.Frame(30);
  // The walk has to stop as an action too, not just in its position.
  EXPECT_EQ(hero->ActionMgr->CurrentActionName(), "stand");
}

TEST_F(BattleProcesses, NobodyWaitsForTheFallen) {
  hero->Attr->SetHP(0);
  Begin(MakeRef<GamePlay::BattleProcess_TeamBossEnterFight>());
  // A dead hero can't arrive anywhere; waiting for him would keep the process in the list for
  // good.
  battle.Frame(30);
  EXPECT_TRUE(battle.battle->ProcessList.empty());
}

TEST_F(BattleProcesses, HeroesStopOneBehindTheOther) {
  // Set before the second hero is made, so the battle is one of two local players when the scene
  // starts.
  battle.battle->IsLocalCoopMode = true;
  battle.battle->PlayerSelf = nullptr;
  const Ptr<PlayerObj> second = battle.Hero(0);
  Begin(MakeRef<GamePlay::BattleProcess_CoopBreedEnterFight>());
  FinishAll();
  EXPECT_NEAR(static_cast<double>(hero->PositionFp().x), -6, 0.2);
  // One unit behind the first, so they don't end up in the same place.
  EXPECT_NEAR(static_cast<double>(second->PositionFp().x), -7, 0.2);
}

TEST_F(BattleProcesses, TheFirstAtTheWayOutEndsTheRoom) {
  const auto exit = Begin(MakeRef<GamePlay::BattleProcess_TeamBreedExitStageToRight>());
  // Time alone doesn't end it: the hero still stands at 0. At 18, two units before the way out,
  // one frame is enough.
  battle.Frame(60);
  EXPECT_FALSE(exit->IsFinished());
  hero->SetPositionFp({18, Fp::Point05});
  battle.Frame();
  EXPECT_TRUE(battle.battle->ProcessList.empty());
}

}  // namespace
}  // namespace zarn
