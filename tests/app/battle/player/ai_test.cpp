/*
 * Runs small behaviour trees on a monster and reads from a shared string what they did. The
 * fixture puts the trees into the resource manager under the names that StartAI asks for, then
 * starts the battle; each node adds its word to done when it runs. Tests clear the string, let
 * time pass or report a hit, and compare the words.
 */
#include "app/battle/actor/actor_resource_manager.h"
#include "app/battle/bench.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/player/behit_splitter.h"
#include "app/battle/player/player_ai.h"
#include "engine/graph/behaviour_tree.h"

namespace zarn {
namespace {

std::string done;  // by the trees: a word for each update

class Word : public Treelet::Node {
 public:
  explicit Word(std::string word) : word(std::move(word)) {}
  Treelet::Status Perform(const Ptr<Object>&, Treelet::Blackboard&) override {
    done += word + " ";
    return Treelet::Status::Success;
  }

  const std::string word;
};

// Rests during ordinary updates, so it leaves a word only when a hit is reported. It then blocks
// further reactions for one second.
class Reaction : public BehitSplitter {
 public:
  Treelet::Status Perform(const Ptr<Object>&, Treelet::Blackboard&) override { return Treelet::Status::Resting; }
  void ExecuteBeHit(PlayerAI_Treelet& runner, Treelet::Blackboard&, Ptr<ActorHitResult>) override {
    done += "ouch ";
    runner.SetBehitProcCD(1);
  }
};

class PlayerAITest : public testing::Test {
 protected:
  PlayerAITest() {
    // There is a "rage_mad" but no "walk_mad", so both the switch by suffix and the fallback to
    // the plain name can be seen.
    for (const char* name : {"walk", "rage", "rage_mad"}) {
      const auto tree = MakeRef<Treelet::BehaviourTree>();
      tree->nodes = {MakeRef<Word>(name), MakeRef<Reaction>()};
      tree->OnLoaded();
      ActorResourceManager::Instance()->RecycleBevTree(tree, name);
    }
    bench.battle->BattleStart();
    bench.Frame(5);
    done.clear();
  }
  // What it does within a tenth of a second.
  std::string Act() {
    // Six frames are enough for one update of the tree, hence a single word in the results.
    done.clear();
    bench.Frame(6);
    return done;
  }

  BattleBench bench;
  Ptr<PlayerObj> monster = bench.Monster(5);
};

TEST_F(PlayerAITest, ABuffChoosesAnotherTreeWhereThereIsOne) {
  monster->StartAI("walk", true, true);
  EXPECT_EQ(Act(), "walk ");
  const Ptr<PlayerAIBase> runner = monster->AI;
  monster->SetAISurfixByBuff("_mad");
  monster->StartAI("walk", true, false);
  EXPECT_EQ(runner->AIName(), "walk") << "it runs already";
  monster->StartAI("rage", true, false);
  EXPECT_EQ(Act(), "rage_mad ");
  // Rage was started with false as the last argument, so walk is still the default.
  monster->StartDefaultAI();
  EXPECT_EQ(Act(), "walk ") << "there is no mad one";
  runner->Pausing = true;
  monster->StopAI(false);
  EXPECT_EQ(Act(), "");
  monster->StartAI("walk", true, false);
  EXPECT_EQ(Act(), "walk ") << "who was stopped for a while goes on with the same";
  // Stopping with true gives up the runner itself, while false above kept it for the next start.
  monster->StopAI(true);
  EXPECT_FALSE(monster->AI);
  EXPECT_EQ(Act(), "");
  monster->StartAI("rage", false, false);
  EXPECT_EQ(Act(), "rage ");
  monster->StartAI("rgae", false, false);
  // The text is compared in full, so the earlier search for a mad walk must not have logged
  // anything.
  EXPECT_EQ(bench.TakeErrors(), "there is no behaviour tree rgae\n");
}

TEST_F(PlayerAITest, ReactsToAHitNowAndThen) {
  monster->StartAI("walk", false, false);
  const Ref<ActorHitResult> hit = ActorHitResult::New();
  // Updates the AI directly instead of running frames, then clears what the tree did meanwhile, so
  // the result holds only the reaction to the hit.
  const auto hitAfter = [&](Fp seconds) {
    if (seconds > Fp::Zero) monster->AI->DoUpdate(seconds);
    done.clear();
    monster->AI->OnBeHit(hit);
    return done;
  };
  // A miss doesn't start the pause either, or the hit right after it would go unanswered.
  EXPECT_EQ(hitAfter(0), "") << "it has missed";
  hit->BeHitType = BattleActorBehitType::NormalHit;
  EXPECT_EQ(hitAfter(0), "ouch ");
  EXPECT_EQ(hitAfter(Fp::Point5), "");
  bench.battle->HoldLogic = BattleHoldLogicLevel::HoldLogic;
  EXPECT_EQ(hitAfter(5), "") << "its time stands still";
  bench.battle->HoldLogic = BattleHoldLogicLevel::None;
  // The held 5 seconds don't count: 0.5 before and 0.5 now make up the full second.
  EXPECT_EQ(hitAfter(Fp::Point5), "ouch ");
  hit->Recycle();
}

}  // namespace
}  // namespace zarn
