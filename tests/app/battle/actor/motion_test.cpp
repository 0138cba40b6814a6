/*
 * Drives motions frame by frame on an actor made of five managers and checks how far each kind
 * carries it. A test fills the shared AddMotionData, Start makes a motion from it, and Tick lets
 * time pass and applies the resulting move to the actor. ExpectMoves does this for a list of
 * frames and checks when the motion ends. Settings in the shared data stay until a test changes
 * them, so a second Start in the same test inherits what the first one set.
 */
#include <gtest/gtest.h>

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/items/motion_items.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/motion/actor_motion.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/player/actor_target_mgr.h"
#include "engine/bench.h"

namespace zarn {
namespace {

struct Way {
  double x, y;
};

class MotionTest : public testing::Test {
 protected:
  MotionTest() {
    actor.ActionMgr = MakeOwn<ActionMgr>(&actor);
    actor.Attr = MakeOwn<ActorAttrMgr>(&actor);
    actor.ActorPosition = MakeOwn<ActorPosition>(&actor);
    actor.MotionMgr = MakeOwn<ActorMotionMgr>(&actor);
    actor.TargetMgr = MakeOwn<ActorTargetMgr>(&actor);
    // Motions last one second unless a test says otherwise. The frame lengths below are to be read
    // as parts of it.
    data->DurationEx = 1;
  }
  // The pools belong to the factory and not to the actor, so they outlive a test. Without this,
  // the next test could be handed motions that ended in this one.
  ~MotionTest() override { ActorMotionFactory::ClearPools(); }

  Ptr<ActorMotion> Start(AddMotionType type) {
    data->MotionType = type;
    return actor.MotionMgr->CreateMotion(data);
  }

  // Without gravity and walls
  Fp2 Tick(Fp seconds) {
    // Both arguments are points in time, and their difference is the length of the frame. The same
    // pair can therefore come again in each frame while the motions go on.
    actor.MotionMgr->Update(1, Fp(1) + seconds);
    // Taking the sum out leaves zero behind, so the next Tick reports its own move alone. The move
    // is then applied by hand, as followers and parabolas depend on where the actor stands.
    const Fp2 move = std::exchange(actor.ActorPosition->m_deltaMoveAccumulatedInCurFrame, {});
    actor.SetPositionFp(actor.PositionFp() + move);
    return move;
  }
  // Frames of this length make these moves, and the motion ends with the last of them.
  void ExpectMoves(Fp seconds, const std::vector<Way>& moves) {
    for (size_t i = 0; i < moves.size(); ++i) {
      // Being alive is checked before each frame and being gone after the last. A closing {0, 0}
      // in a list thus stands for a frame in which the motion moved nothing but still had to end.
      EXPECT_EQ(actor.MotionMgr->MotionList.Count(), 1) << "ended before frame " << i;
      const Fp2 move = Tick(seconds);
      EXPECT_NEAR(static_cast<double>(move.x), moves[i].x, 0.001) << "frame " << i;
      EXPECT_NEAR(static_cast<double>(move.y), moves[i].y, 0.001) << "frame " << i;
    }
    EXPECT_TRUE(actor.MotionMgr->MotionList.empty());
  }

  ActorBase actor, target;
  Ref<AddMotionData> data = MakeRef<AddMotionData>();
};

// The direction of -1 mirrors the distance of 2 into -2.
TEST_F(MotionTest, ImmediateMotionsMoveOnceAndEndInTheNextFrame) {
  data->DeltaX = 2;
  actor.SetDirFp(-1);
  Start(AddMotionType::Immediate);
  ExpectMoves(Fp::Point1, {{-2, 0}, {0, 0}});
}

TEST_F(MotionTest, LinearMotionsEndExactly) {
  data->DeltaX = 3;
  Start(AddMotionType::Linear);
  ExpectMoves(Fp::Point4, {{1.2, 0}, {1.2, 0}, {0.6, 0}});
  data->DurationEx = 0;
  Start(AddMotionType::Linear);
  ExpectMoves(Fp::Point4, {{3, 0}});
}

// The curves are quadratic. EaseIn stands at 8 * t * t, which is 0.5, 2, 4.5 and 8 after each
// quarter, and the moves are the differences. All three sum up to 8 and take one more frame to
// end.
TEST_F(MotionTest, EasedMotions) {
  data->DeltaX = 8;
  const std::pair<MotionEaseMode, std::vector<Way>> cases[] = {
      {MotionEaseMode::EaseIn, {{0.5, 0}, {1.5, 0}, {2.5, 0}, {3.5, 0}, {0, 0}}},
      {MotionEaseMode::EaseOut, {{3.5, 0}, {2.5, 0}, {1.5, 0}, {0.5, 0}, {0, 0}}},
      {MotionEaseMode::EaseInOut, {{1, 0}, {3, 0}, {3, 0}, {1, 0}, {0, 0}}},
  };
  for (const auto& [mode, moves] : cases) {
    data->EaseMode = mode;
    Start(AddMotionType::Ease);
    ExpectMoves(Fp(1) / 4, moves);
  }
}

// The first move goes from the middle to one side, and the others cross over by twice the
// distance. After seven of them the actor stands at 0.1, and the eighth frame ends the motion
// without bringing it back.
TEST_F(MotionTest, ShakesStayOnTheirLastSide) {
  data->DeltaX = Fp::Point1;
  data->DurationEx = Fp(1) / 4;
  Start(AddMotionType::Shake);
  ExpectMoves(Fp(1) / 32, {{0.1, 0}, {-0.2, 0}, {0.2, 0}, {-0.2, 0}, {0.2, 0}, {-0.2, 0}, {0.2, 0}, {0, 0}});
}

// With a global origin the distances are a place and not a way: from (1, 1) the actor comes to
// (10, 5) and not to (11, 6).
TEST_F(MotionTest, PlacesAreReachedAtOnce) {
  data->DeltaX = 10;
  data->DeltaY = 5;
  data->CurveOrigin = MotionCurveOrigin::GlobalOrigin;
  data->CurveDir = MotionCurveDirection::Global;
  actor.SetPositionFp({1, 1});
  Start(AddMotionType::SetPos);
  Tick(Fp::Point1);
  EXPECT_EQ(actor.PositionFp(), Fp2(10, 5));
}

TEST_F(MotionTest, ParabolasPassTheirMiddle) {
  data->DeltaX = 4;
  data->MidOffsetY = 2;
  Start(AddMotionType::ParabFix);
  // The height is 8 * t * (1 - t): 1.5, 2, 1.5 and 0 after each quarter, with MidOffsetY reached
  // halfway.
  ExpectMoves(Fp(1) / 4, {{1, 1.5}, {1, 0.5}, {1, -0.5}, {1, -1.5}});

  data->MaxDistEx = 10;
  data->MinDistEx = Fp::Point1;
  actor.TargetMgr->m_DefaultTarget.Target = &target;
  // The way to the target is kept between both limits. 20 is cut to 10, and a target behind the
  // actor at -3 still gives the least distance of 0.1 forwards.
  for (const auto& [x, end] : {std::pair(20, 10.0), {-3, 0.1}}) {  // never backwards
    actor.SetPositionFp({});
    target.SetPositionFp({x, 0});
    Start(AddMotionType::ParabTarget);
    Tick(1);
    EXPECT_NEAR(static_cast<double>(actor.PositionFp().x), end, 0.001);
  }
}

TEST_F(MotionTest, FreeFlightsSlowDown) {
  data->StartSpeedX = data->StartSpeedY = 5;
  data->Gravity = -10;
  data->DurationEx = Fp(3) / 4;
  Start(AddMotionType::ParabFree);
  ExpectMoves(Fp(1) / 4, {{1.25, 1.25}, {1.25, 0.625}, {1.25, 0}});
}

TEST_F(MotionTest, FollowersReachTheirTarget) {
  target.SetPositionFp({7, 1});
  actor.TargetMgr->m_DefaultTarget.Target = &target;
  data->TrackInitSpeedEx = 20;
  for (const AddMotionType type :
       {AddMotionType::FollowTargetSimple, AddMotionType::TeleportToTarget, AddMotionType::TrackTarget}) {
    actor.SetPositionFp({});
    Start(type);
    // These are 1.2 seconds, more than the duration of one second, so each kind has had the time
    // to end.
    for (int i = 0; i < 60; ++i) Tick(Fp::Point02);
    EXPECT_NEAR(static_cast<double>(actor.PositionFp().x), 7, 0.01) << static_cast<int>(type);
    EXPECT_NEAR(static_cast<double>(actor.PositionFp().y), 1, 0.01) << static_cast<int>(type);
    EXPECT_TRUE(actor.MotionMgr->MotionList.empty());
  }
}

// With the X axis alone, half a second at speed 1 gives 0.5 sideways and nothing upwards, although
// the target stands at a height of 5.
TEST_F(MotionTest, TrackersMayKeepToOneAxisOrGiveUp) {
  data->TrackAxis = MotionEnableAxis::X;
  data->TrackInitSpeedEx = data->MaxSpeedEx = 1;
  target.SetPositionFp({7, 5});
  actor.TargetMgr->m_DefaultTarget.Target = &target;
  Start(AddMotionType::TrackTarget);
  EXPECT_EQ(Tick(Fp::Point5), Fp2(Fp::Point5, 0));
  actor.TargetMgr->m_DefaultTarget.Target = nullptr;
  EXPECT_EQ(Tick(Fp::Point1).y, Fp::Zero);  // towards where it last was
  data->NoTargetEndAction = true;
  // The first tracker still runs after 0.6 seconds. Left alone, it would be counted beside the new
  // one in ExpectMoves.
  actor.MotionMgr->Clear();
  Start(AddMotionType::TrackTarget);
  ExpectMoves(Fp::Point1, {{0, 0}});
}

TEST_F(MotionTest, CirclesAndCurves) {
  data->DeltaX = 2;
  data->DeltaY = 1;
  data->TimePerLoopEx = 4;
  data->DurationEx = 5;
  data->CurveDir = MotionCurveDirection::Global;
  Start(AddMotionType::CircleCurve);
  // A quarter of the ellipse passes in each frame: from the middle to (0, 1), then (-2, 0), (0,
  // -1) and (2, 0). The frame that reaches the duration ends the motion and doesn't go on to the
  // next point.
  ExpectMoves(1, {{0, 1}, {-2, -1}, {2, -1}, {2, 1}, {0, 0}});

  // Two rounds in two seconds take one second each. The second Tick reaches the start of the
  // second round, so the actor falls back. Only the two places are compared, as the circle left
  // the actor away from zero.
  data->DurationEx = 2;
  data->CurveLoopEx = 2;
  AnimationCurveFp line(AnimationCurveFp::KeyList{});
  line.AddKey(0, 0);
  line.AddKey(1, 4);
  data->CurveXFp = line;
  data->CurveYFp.reset();
  Start(AddMotionType::Curve);
  Tick(Fp::Point5);
  const Fp halfway = actor.PositionFp().x;
  Tick(Fp::Point5);  // it begins anew
  EXPECT_LT(actor.PositionFp().x, halfway);
}

TEST_F(MotionTest, ACurveThatIsntDrawnLeavesItsAxisAlone) {
  Bench bench;  // which allows no errors
  data->CurveX = AnimationCurve::Linear(0, 0, 1, 4);
  data->CurveDir = MotionCurveDirection::Global;
  data->ConvertCurves();
  Start(AddMotionType::Curve);
  ExpectMoves(Fp::Point5, {{2, 0}, {0, 0}});
}

// The data is changed after the first Start, yet the first motion stays active. Its 4 is halved by
// the ratio, the other 4 isn't, which makes 6. DeltaMoveActive reports the active part before
// scaling.
TEST_F(MotionTest, BuffsScaleOnlyTheActorsOwnMoves) {
  actor.BuffMgr = MakeOwn<BuffMgr>(&actor);
  actor.BuffMgr->BuffAttr.ActiveDeltaMoveRatio = {Fp::Point5, 1};
  data->DeltaX = 4;
  Start(AddMotionType::Immediate);
  data->IsActiveAction = false;
  Start(AddMotionType::Immediate);
  const auto result = actor.MotionMgr->Update(0, Fp::Point1);
  EXPECT_EQ(result.DeltaMoveActive, Fp2(4, 0));
  EXPECT_EQ(actor.ActorPosition->UnAppliedAccumulatedMoveInCurFrame(), Fp2(6, 0));
}

// A distance of 1 in half a second is a speed of 2, handed on by the update in which the motion
// ends. A motion can also be stopped for its speed before its first frame, but only once: the
// second call finds it no longer running.
TEST_F(MotionTest, TheLastSpeedMayLast) {
  data->DeltaX = 1;
  data->DurationEx = Fp::Point5;
  data->InheriteRemainingSpeedWhenMotionEnds = true;
  Start(AddMotionType::Linear);
  Tick(Fp(1) / 4);
  EXPECT_EQ(actor.MotionMgr->Update(0, Fp(1) / 4).InheritVelocity, Fp2(2, 0));

  const Ptr<ActorMotion> motion = Start(AddMotionType::Linear);
  Fp2 speed;
  EXPECT_TRUE(actor.MotionMgr->StopMotionAndConvertToPhysicalVelocity(motion, speed));
  EXPECT_NEAR(static_cast<double>(speed.x), 2, 0.001);
  EXPECT_FALSE(actor.MotionMgr->StopMotionAndConvertToPhysicalVelocity(motion, speed));
}

// Only the first motion may be interrupted, so the change of action leaves one. Its object then
// comes back from the pool for a new motion, which means that a Ptr kept beyond the end of a
// motion may later point to another one. The data still carries the tag, hence two are found. An
// actor with a fixed position gets no motion at all.
TEST_F(MotionTest, ANewActionEndsWhatMayBeInterrupted) {
  const Ptr<ActorMotion> first = Start(AddMotionType::Linear);
  data->CanInterrupt = false;
  data->Tag = "kept";
  Start(AddMotionType::Linear);
  actor.MotionMgr->OnActionChanged();
  ASSERT_EQ(actor.MotionMgr->MotionList.Count(), 1);
  EXPECT_EQ(Start(AddMotionType::Linear), first);  // idle ones are used again
  EXPECT_EQ(actor.MotionMgr->FindByTag("kept").Count(), 2);
  actor.MotionMgr->StopByTag("kept");
  EXPECT_TRUE(actor.MotionMgr->MotionList.empty());
  actor.Attr->SetResistance(ActorAttrResistance::FixPosition, true);
  EXPECT_FALSE(Start(AddMotionType::Linear));
}

}  // namespace
}  // namespace zarn
