/*
 * Checks how an animated piece finds its clip and reports its changes. The fixture fills two clips
 * and a cached transform. Play joins object and clip name with an underscore to look one up,
 * ManualUpdate moves it on, and CurTransformChanges gives the cached values with those of the
 * curves laid over them. Without an OnlineBattle in scope Play has no effect, so the tests that
 * play create one first.
 */
#include "math/curves/collider_animator_fp.h"

#include <gtest/gtest.h>

#include "math/online_battle.h"

namespace zarn {
namespace {

DeltaTimeAndScale Seconds(double seconds) {
  DeltaTimeAndScale time;
  time.SetRealTimeAndScale(Fp(seconds), 1);
  return time;
}

class ColliderAnimatorTest : public testing::Test {
 protected:
  ColliderAnimatorTest() {
    auto& lift = animator->clipNameKeyAnimationDataMap["lift_up"];
    lift.AddPositionCurveYKey(0, 5);
    lift.AddPositionCurveYKey(2, 5);
    // A second key at the same time is not taken. Were the 5 replaced by 9, y would no longer be 5
    // at 1.6 s in the last test.
    lift.AddPositionCurveYKey(2, 9);  // there is one
    auto& door = animator->clipNameKeyAnimationDataMap["open"];
    door.SetupActiveCurve(AnimationCurveFp({{0, 0}, {1, 0}}));
    door.AddPositionCurveYKey(0, 3);
    animator->cachedTransformChanges = {{1, 1}, 45, true};
  }

  // Must stay above animator, whose initialiser already creates a game object; members are built
  // in the order of their declaration.
  Bench bench;
  Ptr<ColliderAnimatorFpComponent> animator = GameObject::Create("piece")->AddComponent<ColliderAnimatorFpComponent>();
};

TEST_F(ColliderAnimatorTest, StandsStillOffline) {
  animator->Play("lift", "up");
  EXPECT_EQ(animator->GetObjKeyCurAnimClipDuration("lift"), 0);
  EXPECT_EQ(animator->CurTransformChanges().translation, Fp2(1, 1));
}

TEST_F(ColliderAnimatorTest, EndsOneStepAfterTheClip) {
  OnlineBattle battle;
  animator->Play("lift", "up");
  EXPECT_EQ(animator->CurTransformChanges().translation, Fp2(1, 5)) << "shown at once; without a curve nothing changes";
  EXPECT_EQ(animator->CurTransformChanges().rotationDegree, 45);
  animator->ManualUpdate(Seconds(2));
  EXPECT_EQ(animator->GetObjKeyCurAnimClipDuration("lift"), 2);
  animator->ManualUpdate(Seconds(0.01));
  EXPECT_EQ(animator->GetObjKeyCurAnimClipDuration("lift"), 0);

  animator->Play("lift", "up");
  EXPECT_EQ(animator->GetObjKeyCurAnimClipDuration("lift"), 0) << "it was the last one";
  animator->Play("lift", "up", 0, false);
  EXPECT_EQ(animator->GetObjKeyCurAnimClipDuration("lift"), 2);
}

TEST_F(ColliderAnimatorTest, ThePartThatStartedLastDecides) {
  OnlineBattle battle;
  animator->defaultEntryObjNameClipNameList = {{"", "open"}, {"lift", "up"}};
  animator->autoPlayDefaultEntryClip = true;
  // So the door starts last although it is listed first, and its y of 3 and its inactive state win
  // over the lift's.
  animator->ManualStart();  // from the last entry to the first
  EXPECT_EQ(animator->CurTransformChanges().translation.y, 3);
  EXPECT_FALSE(animator->CurTransformChanges().isActive);
  animator->ManualUpdate(Seconds(1.5));  // the door's clip ends with this
  animator->ManualUpdate(Seconds(0.1));
  EXPECT_EQ(animator->CurTransformChanges().translation.y, 5);
}

}  // namespace
}  // namespace zarn
