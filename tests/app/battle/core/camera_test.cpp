/*
 * Checks the camera from its single parameters up to a director that follows a hero through a
 * battle. The first tests feed targets, blend points and bounds to the parameter manager by hand
 * and pass it the time themselves. The later ones build a battle, make the hero's model the follow
 * target and let whole frames run, then compare the director's final position or visible range
 * with the hero. Positions are compared with tolerances where movement is smoothed.
 */
#include "engine/gfx/camera.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/bench.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/camera/camera_follow.h"
#include "app/battle/camera/camera_param_mgr.h"
#include "app/battle/core/battle_scene.h"

namespace zarn {
namespace {

// The parameter manager is one shared instance, so it is set up and taken down around each test. A
// BattleBench is a local of its test and therefore gone before the manager is.
class Cameras : public testing::Test {
 protected:
  Cameras() { CameraParamMgr::Init(); }
  ~Cameras() override { CameraParamMgr::Uninit(); }
  CameraParamMgr& Parameters() { return *CameraParamMgr::Instance(); }

  // The object is switched off before it gets its component. That lets a test set fields such as
  // Priority first and then switch it on, or hand the component over without switching it on at
  // all.
  template <class T> Ptr<T> Add(float x = 0, float y = 0) {
    const Ptr<GameObject> object = GameObject::Create("Part");
    object->transform().SetPosition({x, y, 0});
    object->SetActive(false);
    return object->AddComponent<T>();
  }
};

TEST_F(Cameras, TakeTheLastControlThatIsNotBelowZero) {
  CameraExParam all, first, second;
  first.ZAbsolute = {true, -10, 5};
  // The third number is the one that decides. 0 replaces the earlier 5, since the later control
  // wins and not the higher one, but the -1 further down is passed over and -20 stays.
  second.ZAbsolute = {true, -20, 0};
  all.Update(&first);
  all.Update(&second);
  EXPECT_EQ(all.ZAbsolute.Value, -20);
  second.ZAbsolute = {true, -30, -1};
  all.Update(&second);
  EXPECT_EQ(all.ZAbsolute.Value, -20);
}

TEST_F(Cameras, AreDrawnByPointsOfTheHighestPriority) {
  BlendInfoV3 blend;
  // Points pile up in the same blend, so each result includes those added before. EnableY is off,
  // which keeps the y of 3 from the position passed to Blend.
  const auto add = [&](float x, int32_t priority, float weight) {
    const auto point = Add<CameraBlendPoint>(x);
    point->Priority = priority;
    point->BlendWeight = weight;
    point->EnableY = false;
    blend.UpdateInfo(*point);
    return blend.Blend({0, 3, 0});
  };
  // A priority below zero has no effect, and the given position comes back as it was.
  EXPECT_EQ(add(100, -1, 1), Vector3(0, 3, 0));
  EXPECT_EQ(add(0, 0, 1), Vector3(0, 3, 0));
  // Two points of equal priority and weight share the result: (0 + 10) / 2 = 5.
  EXPECT_EQ(add(10, 0, 1), Vector3(5, 3, 0));
  // The higher priority drops both earlier points. With a weight of 0.5 the point is mixed with
  // the given position, not with the earlier result: 20 * 0.5 + 0 * 0.5 = 10.
  EXPECT_EQ(add(20, 1, 0.5f), Vector3(10, 3, 0));
}

TEST_F(Cameras, ChooseTheirBounds) {
  CameraParamMgr& parameters = Parameters();
  const auto target = Add<CameraFollowTarget>();
  target->gameObject().SetActive(true);
  Ptr<Transform> stage = &Add<CameraFocusPoint>()->transform();
  // Bounds are approached smoothly, so the movement is finished by force before they are read. The
  // left edge is enough to tell the rectangles apart.
  const auto boundsAt = [&](float x) {
    target->transform().SetPosition({x, 0, 0});
    parameters.Update(0);
    parameters.FinishSmoothBounds();
    return parameters.Bounds->Rect.x;
  };
  parameters.SetLogicBounds({0, -5, 10, 10}, stage, false, 0.5f, 0);
  parameters.SetLogicBounds({10, -5, 10, 10}, stage, false, 0.5f, 0);
  EXPECT_EQ(boundsAt(15), 10);
  EXPECT_EQ(boundsAt(5), 0);       // those before
  // 25 lies in neither 0 to 10 nor 10 to 20, so no logic bounds apply.
  EXPECT_EQ(boundsAt(25), -50000);
  parameters.ForceSetBounds({1, 1, 1, 1});
  // Forced bounds hold although the target at 15 is outside of them.
  EXPECT_EQ(boundsAt(15), 1);
  // With true as the third argument the rectangle counts at once, even though the target at 0 is
  // not between 20 and 30.
  parameters.SetLogicBounds({20, -5, 10, 10}, stage, true, 0.5f, 0);
  EXPECT_EQ(boundsAt(0), 20);
  // Logic bounds depend on the transform they were set with. Once its object is destroyed they no
  // longer count, and the result is that of a target without bounds.
  NamedObject::DestroyImmediate(&stage->gameObject());
  parameters.SetDirty(true, false, false, false);
  EXPECT_EQ(boundsAt(0), -50000);
}

TEST_F(Cameras, EaseFromOneTargetToTheNext) {
  CameraParamMgr& parameters = Parameters();
  const auto first = Add<CameraFollowTarget>(0), second = Add<CameraFollowTarget>(10);
  first->gameObject().SetActive(true);
  // This makes the first target the current one before the second is switched on, so that there is
  // something to ease from.
  EXPECT_EQ(parameters.GetFollowTargetPos(0.1f).x, 0);
  second->Priority = 1;
  second->EaseInTime = 1;
  second->EaseInCurve = AnimationCurve::Linear(0, 0, 1, 1);
  second->gameObject().SetActive(true);
  // A quarter of the way along a linear curve of length 1, from 0 to 10, is 2.5. The next call
  // goes past the end, to 1.25, and must stop at 10.
  EXPECT_FLOAT_EQ(parameters.GetFollowTargetPos(0.25f).x, 2.5f);
  EXPECT_FLOAT_EQ(parameters.GetFollowTargetPos(1).x, 10);
}

TEST_F(Cameras, EaseAwayFromATarget) {
  CameraParamMgr& parameters = Parameters();
  const auto first = Add<CameraFollowTarget>(0), second = Add<CameraFollowTarget>(10);
  first->EaseInTime = first->EaseOutTime = 1;
  first->EaseOutCurve = AnimationCurve::Linear(0, 1, 1, 0);
  first->gameObject().SetActive(true);
  parameters.GetFollowTargetPos(0.1f);
  second->Priority = 1;
  second->gameObject().SetActive(true);
  // The second target sets no ease-in here, so the falling curve of the one being left decides:
  // 0.75 of the position 0 and 0.25 of the position 10 make 2.5.
  EXPECT_FLOAT_EQ(parameters.GetFollowTargetPos(0.25f).x, 2.5f);
  EXPECT_FLOAT_EQ(parameters.GetFollowTargetPos(1).x, 10);
}

TEST_F(Cameras, AreDrawnAtOnceWhereARegionHasNoWayIn) {
  BattleBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0);
  bench.battle->CameraDirector()->ForceSetSinglePlayerFollowTarget(&hero->ActorModel->transform());
  const auto point = Add<CameraRegionBlendPoint>(hero->Position().x + 2, hero->Position().y);
  // The hero stands 2 to the left of the point, less than the 4 of both sides that are set. The
  // weight must be whole after one forced update, with no frame in between.
  point->AdvanceConfig = point->DependOnXDistance = true;
  point->SidePart2 = 4;
  point->SideOther = 4;
  point->gameObject().SetActive(true);
  point->ForceUpdate();
  EXPECT_EQ(point->BlendWeight, 1);
}

TEST_F(Cameras, ShakeForAsLongAsTold) {
  PerlinNoiseShaker shaker;
  shaker.Shake(1, 2, {1, 1});
  Vector3 offset;
  shaker.Update(offset, 1);
  // The power falls evenly with time: after 1 of 2 half is left, after 2 nothing.
  EXPECT_FLOAT_EQ(shaker.power, 0.5f);
  shaker.Update(offset, 1);
  EXPECT_FLOAT_EQ(shaker.power, 0);
  // A shake of no length must end up at 0 at once instead of dividing by its duration.
  shaker.Shake(1, 0);
  EXPECT_FLOAT_EQ(shaker.power, 0);
}

TEST_F(Cameras, FollowTheHeroOfABattle) {
  BattleBench bench;
  const Ptr<CameraDirector> director = bench.battle->CameraDirector();
  ASSERT_TRUE(director);
  director->ResetDefaultZLevel();
  // Without a lead the camera should stand right at the hero, which makes 0 the expected x.
  director->CurZLevel.XLead = 0;
  const Ptr<PlayerObj> hero = bench.Hero(0);
  director->ForceSetSinglePlayerFollowTarget(&hero->ActorModel->transform());
  director->TeleportToTarget();
  bench.Frame(3);
  EXPECT_NEAR(director->FinalPos().x, 0, 0.01f);
  EXPECT_NEAR(director->FinalPos().z, -25, 0.01f);
  const Vector3 onScreen = director->MainCamera()->WorldToViewportPoint({0, 1, 0});
  EXPECT_NEAR(onScreen.x, 0.5f, 0.01f);
  EXPECT_TRUE(onScreen.y > 0.1f && onScreen.y < 0.9f) << onScreen.y;

  float lag = 0;
  for (int i = 0; i < 60; ++i) {
    hero->SetPositionFp(hero->PositionFp() + Fp2(Fp::Point1, 0));
    bench.Frame();
    lag = std::max(lag, hero->Position().x - director->FinalPos().x);
  }
  // The hero walks 6 in 60 frames. The camera must fall behind by more than the distance at which
  // it starts to move, but not much beyond the largest one allowed.
  EXPECT_GT(lag, director->CurZLevel.XDiffStartMove);
  EXPECT_LT(lag, director->CurZLevel.XDiffMax + 1);
  // Once the hero stands still the camera catches up only to within the starting distance, hence
  // this tolerance.
  bench.Frame(120);
  EXPECT_NEAR(director->FinalPos().x, hero->Position().x, director->CurZLevel.XDiffStartMove + 0.05f);
}

TEST_F(Cameras, LookAheadOfWhoeverRuns) {
  BattleBench bench;
  const Ptr<CameraDirector> director = bench.battle->CameraDirector();
  director->ResetDefaultZLevel();
  director->CurZLevel.XLead = 4;
  const Ptr<PlayerObj> hero = bench.Hero(0);
  director->ForceSetSinglePlayerFollowTarget(&hero->ActorModel->transform());
  // Walks 0.1 a frame to one side and returns how far the camera is ahead, positive to the right.
  // Seven frames back are just 0.7, too little to swing the camera round.
  const auto run = [&](int side, int frames) {
    hero->SetDirFp(side);
    for (int i = 0; i < frames; ++i) {
      hero->SetPositionFp(hero->PositionFp() + Fp2(Fp::Point1 * side, 0));
      bench.Frame();
    }
    return director->FinalPos().x - hero->Position().x;
  };
  director->TeleportToTarget();
  EXPECT_GT(run(1, 60), 1);
  EXPECT_GT(run(-1, 7), 1) << "a step back isn't a way back";
  EXPECT_LT(run(-1, 60), -1);
  hero->SetDirFp(1);
  // The hero only turns and doesn't walk: facing the other way is enough, given time.
  bench.Frame(150);
  EXPECT_GT(director->FinalPos().x - hero->Position().x, 1);
}

TEST_F(Cameras, StayWithinTheBounds) {
  BattleBench bench;
  const Ptr<CameraDirector> director = bench.battle->CameraDirector();
  const Ptr<PlayerObj> hero = bench.Hero(0);
  director->ForceSetSinglePlayerFollowTarget(&hero->ActorModel->transform());
  bench.battle->SetCamAndPlayerBoundsRegion(RectFp(0, -2, 40, 30), true, {});
  director->TeleportToTarget();
  director->TeleportToTarget();
  const Rect view = director->GetCurrentViewportRange();
  // A view centred on the hero at 0 would reach below 0, so the left edge of the bounds has to
  // push it to the right.
  EXPECT_NEAR(view.x, 0, 0.01f);
  EXPECT_GE(view.y, -2.01f);
}

TEST_F(Cameras, CutRaysWhereTheyLeaveTheView) {
  BattleBench bench;
  bench.battle->CameraDirector()->TeleportToTarget();
  const Rect view = bench.battle->CameraDirector()->GetCurrentViewportRange();
  const Vector2 center{view.x + view.width / 2, view.y + view.height / 2};
  const auto cut = [&](Vector2 way) { return BattleUtils::InScreenRayIntersectCameraRegion(center, center + way, 1); };
  // A ray that ends inside the view isn't cut. The longer ones are cut 1 before the edge, which is
  // the margin passed as the last argument.
  EXPECT_FALSE(cut({1, 0}).first);
  EXPECT_TRUE(cut({100, 0}).first);
  EXPECT_NEAR(cut({100, 0}).second.x, view.x + view.width - 1, 0.01f);
  EXPECT_NEAR(cut({0, -100}).second.y, view.y + 1, 0.01f);
}

}  // namespace
}  // namespace zarn
