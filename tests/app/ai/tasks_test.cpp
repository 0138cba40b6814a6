/*
 * Runs single behaviour tree nodes on a monster and checks how each ends and what it leaves
 * behind. Nodes are written as text and handed to Try, which answers with a word, or to Think
 * where the test has to step the frames itself. Within a test the same monster goes from node to
 * node, so its position, cooldowns, buffs and target carry over, and the order of the steps is
 * part of what is expected.
 */
#include "app/ai/thinker.h"

namespace zarn {
namespace {

// One node, the word Try must give for it, and how many frames it may take at most.
struct Case {
  const char* node;
  const char* end;
  int frames = 1;
};

class Tasks : public Thinker {
 protected:
  void Check(std::initializer_list<Case> cases) {
    // The cases run in order on one monster, so a case may rely on what an earlier one did. The
    // node's text is printed on failure, as the cases share this one line.
    for (const Case& one : cases) EXPECT_EQ(Try(one.node, one.frames), one.end) << one.node;
  }
};

// Order matters here. CheckCD for 'spit' says yes until SetCD starts the cooldown, after which
// SetAndCheckCD refuses 'spit' but accepts the unused 'roar'. Likewise 'slow' is absent, added,
// found, removed and absent again.
TEST_F(Tasks, AnswerAndActAtOnce) {
  // Only 'shy' is set, so 'bold' serves as the missing tag, also for the inverted check.
  monster->TagMgr->SetTag("shy");
  // The hero stands 3 away, which fits the range 2.9 to 3.1. EnsureTarget with a limit of 2 across
  // then drops him, and a scan of 1 around the monster finds nobody, so the nodes after it run
  // without a target. A wait of 0.3 is still going after 12 frames and over within 40. Weights 0
  // and 1 can only pick the second child; with both at 0 nothing can be picked and the selector
  // fails.
  Check({
      {"{$type: 'CheckCD', CDName: 'spit'}", "yes"},
      {"{$type: 'SetCD', CDName: 'spit', Duration: 5}", "yes"},
      {"{$type: 'CheckCD', CDName: 'spit'}", "no"},
      {"{$type: 'SetAndCheckCD', CDName: 'spit', Duration: 5}", "no"},
      {"{$type: 'SetAndCheckCD', CDName: 'roar', Duration: 5}", "yes"},
      {"{$type: 'CheckTag', Tag: 'shy'}", "yes"},
      {"{$type: 'CheckTag', Tag: 'bold'}", "no"},
      {"{$type: 'CheckTag', Tag: 'bold', invert: true}", "yes"},
      {"{$type: 'CheckBuff', BuffIdx: 'slow'}", "no"},
      {"{$type: 'CheckBuffStack', BuffIdx: 'slow'}", "yes"},
      {"{$type: 'AddBuff', Idx: 'slow', Duration: 9, Str: 1, Stack: 1}", "yes"},
      {"{$type: 'CheckBuff', BuffIdx: 'slow'}", "yes"},
      {"{$type: 'RemoveBuff', Idx: 'slow'}", "yes"},
      {"{$type: 'CheckBuff', BuffIdx: 'slow'}", "no"},
      {"{$type: 'AICheckIdleState'}", "yes"},
      {"{$type: 'AICheckActiveState', isActive: true}", "yes"},
      {"{$type: 'AICheckActiveState', isActive: false}", "no"},
      {"{$type: 'AICheckAction'}", "yes"},
      {"{$type: 'AICheckAction', Actions: []}", "no"},
      {"{$type: 'AICheckAction', Actions: ['bite', 'stand']}", "yes"},
      {"{$type: 'AICheckTargetAction', Actions: ['stand']}", "yes"},
      {"{$type: 'AICheckTargetAction', Actions: ['run']}", "no"},
      {"{$type: 'AICheckBehit', behitState: 'none'}", "yes"},
      {"{$type: 'AICheckBehit', behitState: 'hitany'}", "no"},
      {"{$type: 'Sequence', out: [{$type: 'SetText', valueA: {var: 'BeHit'}, valueB: 'HitBack'}, {$type: 'AICheckBehit', "
       "behitState: 'hitback'}]}",
       "yes"},
      {"{$type: 'AICheckPlayerValue', ValueType: 'HPR', Range2: [1, 1]}", "yes"},
      {"{$type: 'AICheckPlayerValue', ValueType: 'TargetDistX', Range2: [2.9, 3.1]}", "yes"},
      {"{$type: 'AICheckTargetValue', ValueType: 'TargetDistX'}", "no"},
      {"{$type: 'AICheckTargetValue', ValueType: 'TargetDistX', invert: true}", "no"},
      {"{$type: 'AICheckActorExpression', Expression: 5}", "yes"},
      {"{$type: 'AICheckActorExpression', Expression: 5, Range2: [6, 7]}", "no"},
      {"{$type: 'AICheckGroundExist', Dir: 'Right', Distance: 1}", "yes"},
      {"{$type: 'AICheckGroundExist', Dir: 'Right', Distance: 1, Consistant: true}", "yes"},
      {"{$type: 'AICheckCollisionHorizontal', Dir: 'Right', Distance: [0, 1]}", "no"},
      {"{$type: 'AICheckCeilingHeight', ScanCollision: 'Solid'}", "no"},
      {"{$type: 'AICheckHaveTarget'}", "yes"},
      {"{$type: 'AICheckTargetNumber'}", "yes"},
      {"{$type: 'AICheckTargetNumber', NoLessThan: 2}", "no"},
      {"{$type: 'AICheckTargetNumber', MatchMonsterId: 900001}", "no"},
      {"{$type: 'AICheckBulletNumber'}", "yes"},
      {"{$type: 'AICheckBulletNumber', CountRange: [1, 9]}", "no"},
      {"{$type: 'EnsureTarget'}", "yes"},
      {"{$type: 'EnsureTarget', LoseTarget: [2, 3], ScanRange: {RangeX: [-1, 1], RangeY: [-1, 1]}}", "no"},
      {"{$type: 'AICheckHaveTarget'}", "no"},
      {"{$type: 'AIChangeFace', Mode: 'Target'}", "no"},
      {"{$type: 'AIChangeFace', Mode: 'GlobalRight', Invert: true}", "yes"},
      {"{$type: 'LogText'}", "yes"},
      {"{$type: 'AIZarnSubBTree'}", "skipped"},
      {"{$type: 'WaitRandom', waitTime: [0.3, 0.3]}", "still", 12},
      {"{$type: 'WaitRandom', waitTime: [0.3, 0.3]}", "yes", 40},
      {"{$type: 'RandomSelectorWithWeight', Weights: [0, 1], out: [{$type: 'CheckTag', Tag: 'bold'}, {$type: 'LogText'}]}",
       "yes"},
      {"{$type: 'RandomSelectorWithWeight', Weights: [0, 0], out: [{$type: 'LogText'}, {$type: 'LogText'}]}", "no"},
      {"{$type: 'RandomSelectorWithWeightExpression', Weights: [1], out: [{$type: 'LogText'}]}", "yes"},
  });
  // GlobalRight inverted means left, or -1. Turning to the target had failed just before, as the
  // target was gone by then.
  EXPECT_EQ(monster->DirFp(), -1);
}

TEST_F(Tasks, LoseWhoIsTooFarAbove) {
  // LoseTarget holds the limit across, then the limit upwards.
  const char* const node = "{$type: 'EnsureTarget', LoseTarget: [20, 2], ScanRange: {RangeX: [-1, 1], RangeY: [-1, 1]}}";
  const Ptr<ActorBase> target = monster->TargetMgr->GetDefaultTarget();
  EXPECT_EQ(Try(node), "yes");
  // 1 across is well within 20, but 5 up exceeds 2, so the target is lost. The scan reaches only 1
  // up and can't find it again.
  target->SetPositionFp(monster->PositionFp() + Fp2{1, 5});
  EXPECT_EQ(Try(node), "no");
}

TEST_F(Tasks, Walk) {
  // Each walk starts where the last one stopped: from 3 to about 1 from the hero, then back out to
  // about 5. The tolerances leave room for where the monster comes to a halt.
  EXPECT_EQ(Try("{$type: 'MoveToTargetSimple', Distance2: [1, 1]}", 200), "yes");
  EXPECT_NEAR(X(monster), 1.3, 0.4);
  EXPECT_EQ(Try("{$type: 'MoveToTargetSimple', Distance2: [5, 5]}", 300), "yes") << "keeps its distance";
  EXPECT_NEAR(X(monster), 4.7, 0.4);
  EXPECT_EQ(Try("{$type: 'MoveDeltaXSimple', DeltaX: -2}", 200), "yes");
  EXPECT_NEAR(X(monster), 3.1, 0.6);
  // A TimeOut of 0 does not end the walk at once; the monster still gets there.
  EXPECT_EQ(Try("{$type: 'MoveToPointSimple', DestX: 6, TimeOut: 0}", 300), "yes");
  EXPECT_NEAR(X(monster), 6.1, 0.4);
  // The point is too far to reach within a TimeOut of 1, so the node gives up by itself, well
  // before the 300 frames are over.
  EXPECT_EQ(Try("{$type: 'MoveToPointSimple', DestX: 99, TimeOut: 1}", 300), "no");
  EXPECT_EQ(Try("{$type: 'MoveRandom'}", 300), "yes");
  EXPECT_EQ(Try("{$type: 'MoveRandomOnCurPlatform', Radius: 2, TimeOut: 5}", 400), "yes");
}

TEST_F(Tasks, Fly) {
  EXPECT_EQ(Try("{$type: 'MoveFlyingDirect', Delta: [0.2, 0.2]}", 12), "yes") << "it is there already";
  EXPECT_EQ(Try("{$type: 'MoveFlyingRandom', DistanceX: [0, 0], DistanceY: [0, 0]}", 12), "yes");
  const Fp2 place = monster->PositionFp();
  // Try can't be used, as the monster has to be put back after every frame. Without repeat the
  // tree stops after one run and its root status can still be read.
  const auto tree = Think("{$type: 'MoveFlyingRandom', DistanceX: [2, 2], DistanceY: [0, 0]}", false);
  for (int i = 0; i < 300 && tree->isRunning(); ++i) {
    bench.Frame();
    monster->SetPositionFp(place);  // as if a wall were in the way
  }
  EXPECT_EQ(tree->rootStatus(), Treelet::Status::Failure);
  // The goal is 1 beside the hero and 3 above, while the monster hovers near 3, so the way leads
  // left and up. The tree repeats and thus still steers after ten frames.
  Think("{$type: 'MoveFlyingToTarget', DistanceX: [1, 1], DistanceY: [3, 3]}");
  bench.Frame(10);
  const Fp2 way = monster->Input->GetMoveDirSimple();
  EXPECT_LT(way.x, Fp::Zero);
  EXPECT_GT(way.y, Fp::Zero);
}

TEST_F(Tasks, ChangeActions) {
  // With a StopProb of 1 the node ends before the action starts.
  EXPECT_EQ(Try("{$type: 'Action', NextAction: 'bite', StopProb: 1}"), "no");
  Think("{$type: 'Action', NextAction: 'bite', CDDuration: 5}");
  bench.Frame(8);
  EXPECT_EQ(ActionOf(monster), "bite");
  EXPECT_EQ(monster->DirFp(), -1);
  // The tree goes on repeating, but the cooldown of 5 keeps it from biting again, so the monster
  // can return to "stand".
  bench.Until([&] { return ActionOf(monster) == "stand"; });
  // The cooldown belongs to the monster, not to the tree: this new tree names no CDDuration and is
  // refused all the same.
  EXPECT_EQ(Try("{$type: 'Action', NextAction: 'bite'}"), "no") << "it cools down";
  // Without this the running cooldown would stand in the way of the next 'bite'.
  monster->ActionCountDown->Clear();
  Think("{$type: 'TeleportAction', NextAction: 'bite', TargetOffset: [1.5, 0]}");
  bench.Frame(8);
  // The offset is measured from the hero, and either side of him will do.
  EXPECT_NEAR(std::abs(X(monster) - X(hero)), 1.5, 0.1);
  EXPECT_EQ(ActionOf(monster), "bite");
}

}  // namespace
}  // namespace zarn
