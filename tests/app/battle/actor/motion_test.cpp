#include <gtest/gtest.h>

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/items/motion_items.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/motion/actor_motion.h"
#include "app/battle/player/actor_target_mgr.h"

namespace zarn {
namespace {

class MotionTest : public testing::Test {
 protected:
  MotionTest() {
    actor.ActionMgr = MakeOwn<ActionMgr>(&actor);
    actor.Attr = MakeOwn<ActorAttrMgr>(&actor);
    actor.ActorPosition = MakeOwn<ActorPosition>(&actor);
    actor.MotionMgr = MakeOwn<ActorMotionMgr>(&actor);
    actor.TargetMgr = MakeOwn<ActorTargetMgr>(&actor);
    data->DurationEx = 1;
    data->DeltaX = 4;
    data->DeltaY = 2;
  }

  void Start(AddMotionType type) {
    data->MotionType = type;
    ASSERT_TRUE(actor.MotionMgr->CreateMotion(data));
  }

  // Without gravity and walls. More than a second: what has ended moves nobody.
  void Run(int frames = 60) {
    for (int i = 0; i < frames; ++i) {
      actor.MotionMgr->Update(Fp(i) / 50, Fp(i + 1) / 50);
      Fp2& asked = actor.ActorPosition->m_deltaMoveAccumulatedInCurFrame;
      actor.SetPositionFp(actor.PositionFp() + std::exchange(asked, {}));
    }
  }

  void ExpectAt(double x, double y) {
    EXPECT_NEAR(static_cast<double>(actor.PositionFp().x), x, 0.01);
    EXPECT_NEAR(static_cast<double>(actor.PositionFp().y), y, 0.01);
  }

  ActorBase actor;
  Ref<AddMotionData> data = MakeRef<AddMotionData>();
};

TEST_F(MotionTest, MotionsEndWhereTheyAreTold) {
  for (const AddMotionType type :
       {AddMotionType::Immediate, AddMotionType::Linear, AddMotionType::Ease, AddMotionType::ParabFix}) {
    for (const int dir : {1, -1}) {
      actor.SetPositionFp({});
      actor.SetDirFp(dir);
      Start(type);
      Run();
      ExpectAt(4 * dir, 2);
      EXPECT_TRUE(actor.MotionMgr->IsAllMotionEnded()) << static_cast<int>(type);
    }
  }
}

TEST_F(MotionTest, ShakesEndWhereTheyBegan) {
  Start(AddMotionType::Shake);
  Run();
  ExpectAt(0, 0);
}

TEST_F(MotionTest, ParabolasPassTheirMiddle) {
  data->MidOffsetY = 3;
  Start(AddMotionType::ParabFix);
  Run(25);
  ExpectAt(2, 4);
}

TEST_F(MotionTest, FollowersReachTheirTarget) {
  ActorBase target;
  target.SetPositionFp({7, 1});
  actor.TargetMgr->m_DefaultTarget.Target = &target;
  data->TrackInitSpeedEx = 20;
  for (const AddMotionType type :
       {AddMotionType::FollowTargetSimple, AddMotionType::TeleportToTarget, AddMotionType::TrackTarget}) {
    actor.SetPositionFp({});
    Start(type);
    Run();
    ExpectAt(7, 1);
  }
}

TEST_F(MotionTest, ANewActionEndsWhatMayBeInterrupted) {
  Start(AddMotionType::Linear);
  data->CanInterrupt = false;
  data->Tag = "kept";
  Start(AddMotionType::Linear);
  actor.MotionMgr->OnActionChanged();
  ASSERT_EQ(actor.MotionMgr->MotionList.Count(), 1);
  EXPECT_EQ(actor.MotionMgr->FindByTag("kept").Count(), 1);
  actor.MotionMgr->StopByTag("kept");
  EXPECT_TRUE(actor.MotionMgr->IsAllMotionEnded());
}

}  // namespace
}  // namespace zarn
