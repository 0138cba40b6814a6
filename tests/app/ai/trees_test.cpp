/*
 * Checks how whole trees behave when something cuts into them: a hit, a change of AI during that
 * hit, a tree nested in another, and the release of the AI. Hits are passed to OnBeHit directly,
 * without a fight, and the tests then read the state of the nodes, which are numbered parent
 * first: 0 is the root, 1 its first child.
 */
#include "app/ai/passive_spliter.h"
#include "app/ai/sub_tree.h"
#include "app/ai/target_tasks.h"
#include "app/ai/thinker.h"

namespace zarn {
namespace {

using Trees = Thinker;

// The action type decides which way a passive spliter takes; the kind of hit is the same
// throughout.
Ref<ActorHitResult> HitInto(ActionType action) {
  const Ref<ActorHitResult> hit = ActorHitResult::New();
  hit->BeHitType = BattleActorBehitType::NormalHit;
  hit->DestActionType = action;
  return hit;
}

TEST_F(Trees, ReactToAHitAtOnce) {
  // The first way is the normal course, a long wait; the second is the reaction to a Passive hit.
  const Ref<Treelet::BehaviourTree> tree = Think(
      "{$type: 'AIPlayerPassiveSpliter', out: [{$type: 'WaitRandom', waitTime: [9, 9]}, {$type: 'WaitRandom', waitTime: "
      "[0.5, 0.5]}]}");
  bench.Frame(8);
  const auto router = Cast<GamePlay::AINodes::AIPlayerPassiveSpliter>(tree->nodes[0]);
  monster->AI->OnBeHit(HitInto(ActionType::PassiveFly));
  EXPECT_EQ(router->m_runningPassivePort, -1) << "no way leads on from there";
  // No frame passes between the hit and the checks: the reaction starts inside OnBeHit, and the
  // normal course is put to rest there.
  monster->AI->OnBeHit(HitInto(ActionType::Passive));
  EXPECT_EQ(router->m_runningPassivePort, 1);
  EXPECT_EQ(tree->nodes[1]->status, Treelet::Status::Resting);
  // 20 frames fall short of the wait of 0.5, and 60 in all exceed it. Then the port is -1 again
  // and the normal course resumes.
  bench.Frame(20);
  EXPECT_EQ(router->m_runningPassivePort, 1) << "it goes on over the next updates";
  bench.Frame(40);
  EXPECT_EQ(router->m_runningPassivePort, -1);
  EXPECT_EQ(tree->nodes[1]->status, Treelet::Status::Running);
}

TEST_F(Trees, ChangeInsideAHit) {
  // Stored beforehand, since AIChangeAI finds the new tree by its name.
  ActorResourceManager::Instance()->RecycleBevTree(Read("{$type: 'SetCD', CDName: 'new', Duration: 9}"), "other");
  // AIChangeAI replaces the tree while its own Sequence is still running. The SetCD behind it
  // would start 'old' if that Sequence went on.
  const Ref<Treelet::BehaviourTree> tree = Think(
      "{$type: 'AIPlayerPassiveSpliter', out: [{$type: 'LogText'}, {$type: 'Sequence', out: ["
      "{$type: 'AIChangeAI', newAIName: 'other'}, {$type: 'SetCD', CDName: 'old', Duration: 9}]}]}");
  bench.Frame(8);
  monster->AI->OnBeHit(HitInto(ActionType::Passive));
  bench.Frame(8);
  EXPECT_EQ(monster->AI->AIName(), "other");
  EXPECT_FALSE(tree->isRunning());
  EXPECT_GT(monster->ActionCountDown->GetCountDown("new"), Fp::Zero);
  EXPECT_EQ(monster->ActionCountDown->GetCountDown("old"), Fp::Zero) << "nothing of the old tree acts any more";
}

TEST_F(Trees, KnowTheirReactionInsideOfOthers) {
  const Ref<Treelet::BehaviourTree> tree = Think("{$type: 'AIZarnSubBTree'}", false);
  // Given before the first frame; a sub tree node with no graph would merely be skipped.
  Cast<GamePlay::AINodes::AIZarnSubBTree>(tree->nodes[0])
      ->SetSubGraph(Read("{$type: 'AICheckBehit', behitState: 'hitfly'}"));
  // Set on the outer tree only, so the inner check succeeds only if it sees the outer value.
  // "HitFly" and 'hitfly' match despite the capitals.
  tree->blackboard.Set("BeHit", "HitFly");
  bench.Frame(8);
  EXPECT_EQ(tree->rootStatus(), Treelet::Status::Success);
}

TEST_F(Trees, RememberNothingInTheNextBody) {
  // The sum is written back into valueA, which grows from 1 with each repeat of the tree.
  const Ref<Treelet::BehaviourTree> tree = Think(
      "{$type: 'Sequence', out: [{$type: 'EnsureTarget', TargetTimeout: 0}, {$type: 'SetFp', valueA: 1, Operation: 'Add', "
      "valueB: '1'}]}");
  bench.Frame(20);
  // Release must undo what the run left in the nodes: the time of the last scan, the grown sum and
  // the reaction on the blackboard.
  monster->AI->Release();
  const auto target = Cast<GamePlay::AINodes::EnsureTarget>(tree->nodes[1]);
  const auto sum = Cast<Treelet::Tasks::Actions::SetFp>(tree->nodes[2]);
  EXPECT_EQ(target->m_lastTime, Fp::Zero);
  EXPECT_EQ(sum->valueA.Get(), 1);
  EXPECT_FALSE(tree->blackboard.Has("BeHit"));
}

}  // namespace
}  // namespace zarn
