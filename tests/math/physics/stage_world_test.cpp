/*
 * Checks how a stage becomes a physics world and what happens in it afterwards. InitPhysics has to
 * come first; then Enter or InitPhysicsWorldByModel places the stage's colliders, while TestBox
 * enters by initAndRefresh. Point queries with layer masks show what was placed, moved or hidden.
 * Contacts are reported by Simulate, or at once when a box is removed, and arrive as notes. The
 * fixture gathers warnings, so tests can also compare what loading reports.
 */
#include <gtest/gtest.h>

#include "math/physics/actor_box2d.h"
#include "math/physics/merged_wall_colliders.h"
#include "math/physics/script_physics.h"
#include "math/physics/stage_bench.h"

namespace zarn {
namespace {

Fp2 At(double x, double y) { return {Fp(x), Fp(y)}; }

class StageWorldTest : public StageBench {
 protected:
  StageWorldTest() {
    sinkBefore = SetLogSink([this](LogLevel level, std::string_view, std::string_view message) {
      if (level >= LogLevel::Warning) (warnings += message) += "\n";
    });
  }
  // The sink writes to warnings, which is gone by the time the base destructor ends physics. The
  // old sink therefore has to be back before that.
  ~StageWorldTest() { SetLogSink(sinkBefore); }

  static Fp2 CentreOf(const GameObject& box) { return box.GetComponent<B2BoxCollider2D>()->GetB2Transform().Position; }

  std::string warnings;
  LogSink sinkBefore;
};

TEST_F(StageWorldTest, PlacesWhatHasALayerForIt) {
  // The scale of -1 makes the width -2. The sign is reported and dropped, so the box reaches from
  // 0 to 2 and holds the point at 1.9.
  AddBox("turned", {1, 0}, {2, 1}, 10, -1);
  AddBox("passable", {5, 0}, {1, 1}, 11);
  AddBox("ground", {9, 0}, {1, 1}, 19);
  AddBox("other", {9, 0}, {1, 1}, 12);
  NamedObject::DestroyImmediate(AddBox("half", {9, 0}, {1, 1})->GetComponent<TransformFixed>());
  AddBox("off", {13, 0}, {1, 1})->SetActive(false);
  Enter(2);
  // The inactive box was added last but is reported before the others are placed. Layer 19 is left
  // out without a word, layer 12 with a warning.
  EXPECT_EQ(warnings,
            "InitPhysics type = 2\n"
            "------------节点未激活---------------off\n"
            "turned 负数? -2\n"
            "unknown collider layer : 12\n"
            "No Fp Component half\n");
  EXPECT_TRUE(PhysicsUtility::OverlapPoint(At(1.9, 0), Solid)) << "its size is positive";
  EXPECT_TRUE(PhysicsUtility::OverlapPoint(At(5, 0), LayerHelper::LayerMaskEx::Passable));
  // A mask of -1 has each bit set, so it is not the mask that hides the three boxes at this point:
  // none of them is in the world.
  EXPECT_FALSE(PhysicsUtility::OverlapPoint(At(9, 0), -1));
  EXPECT_FALSE(PhysicsUtility::OverlapPoint(At(13, 0), -1));
  PhysicsUtility::ClearPhysicsWorld();
  EXPECT_FALSE(PhysicsUtility::OverlapPoint(At(1, 0), -1));
}

TEST_F(StageWorldTest, GivesEveryColliderTheSameIdentityAgain) {
  for (const char* name : {"a", "b", "c"}) AddBox(name, {0, 0}, {1, 1});
  const auto identities = [&] {
    Enter(2);
    std::string text;
    for (const auto& box : stage->GetComponentsInChildren<B2BoxCollider2D>()) {
      text += box->name() + std::to_string(box->WorldIdentify());
    }
    return text;
  };
  EXPECT_EQ(identities(), "a1b2c3");
  // Numbering starts again at 1 with each loading; a count that ran on would give a4b5c6 here.
  EXPECT_EQ(identities(), "a1b2c3");
}

TEST_F(StageWorldTest, OneWallStandsForManyColliders) {
  const auto merged = GameObject::Create("merged", &stage->transform());
  const auto walls = merged->AddComponent<MergedWallColliders>();
  const auto box = merged->AddComponent<B2BoxCollider2D>();
  box->_size = At(10, 1);
  const auto collider = merged->AddComponent<BoxCollider2D>();
  // The three lists belong together by index: name, fixed-point collider and engine collider of
  // one wall.
  walls->wallNames = {"north"};
  walls->b2Colliders = {box};
  walls->colliders = {collider};
  const auto group = GameObject::Create("WallColliders", &stage->transform());
  AddBox("part", {0, 5}, {1, 1})->transform().SetParent(&group->transform());

  PhysicsUtility::InitPhysics(2);
  // The stage is placed at x = 20, which would put the part at (20, 5), but pieces in the group
  // are not placed. The merged wall, 10 wide, reaches from 15 to 25.
  PhysicsUtility::InitPhysicsWorldByModel(*stage, At(20, 0));
  EXPECT_FALSE(PhysicsUtility::OverlapPoint(At(20, 5), -1));
  EXPECT_EQ(PhysicsUtility::OverlapPoint(At(24, 0), Solid), box);
  EXPECT_FALSE(collider->enabled());
  EXPECT_EQ(walls->GetBoxCollider2D(box), collider);
  EXPECT_EQ(walls->FindName(box), "north");
  EXPECT_EQ(walls->FindName(nullptr), "");

  PhysicsUtility::ClearPhysicsWorld();
  EXPECT_FALSE(PhysicsUtility::OverlapPoint(At(24, 0), Solid)) << "walls go with their stage";
  PhysicsUtility::InitPhysicsWorldByModel(*stage, At(40, 0));
  EXPECT_EQ(PhysicsUtility::OverlapPoint(At(44, 0), Solid), box) << "and come back with it";
}

class Region : public Component, public IAnimatedRegion {
 public:
  // Returns a reference, so the animation can write isActive itself.
  bool& LogicActive() override { return isActive; }
  bool isActive = true;
};

TEST_F(StageWorldTest, AnimatedPiecesMoveWithTheBattle) {
  OnlineBattle battle;
  const auto animate = [](GameObject& piece) {
    const auto animator = piece.AddComponent<ColliderAnimatorFpComponent>();
    auto& clip = animator->clipNameKeyAnimationDataMap["go"];
    clip.AddPositionCurveXKey(0, 3);
    clip.AddPositionCurveXKey(1, 3);
    // The curve is 0 throughout, so the piece is switched off while the clip plays.
    clip.SetupActiveCurve(AnimationCurveFp({{0, 0}, {1, 0}}));
    animator->cachedTransformChanges = {At(1, 7), 90, true};
    return animator;
  };
  const auto lift = AddBox("lift", {1, 7}, {2, 1});
  lift->GetComponent<B2BoxCollider2D>()->SetOffset(At(0, 0.5));
  const auto region = GameObject::Create("region", &stage->transform());
  region->AddComponent<Region>();
  region->AddComponent<TransformFixed>()->globalPos = {0, 0, 5};
  const auto animators = {animate(*lift), animate(*region)};
  Enter(2);
  PhysicsUtility::UpdatePhysicsWorld({});
  // The quarter turn takes the offset (0, 0.5) to (-0.5, 0). The box then stands around (0.5, 7),
  // 1 wide and 2 high, and ends at y = 8.
  EXPECT_TRUE(PhysicsUtility::OverlapPoint(At(0.1, 7.9), Solid)) << "it stands upright, beside its place";
  EXPECT_TRUE(region->GetComponent<Region>()->isActive);

  const auto show = [&](bool isShown) {
    lift->GetComponent<B2BoxCollider2D>()->SetEnabled(isShown);
    region->GetComponent<Region>()->isActive = isShown;
  };
  show(false);
  // The cached changes say active, yet the update must not switch on what the level has switched
  // off.
  PhysicsUtility::UpdatePhysicsWorld({});
  EXPECT_FALSE(lift->GetComponent<B2BoxCollider2D>()->GetEnabled()) << "the level has hidden it";
  EXPECT_FALSE(region->GetComponent<Region>()->isActive);
  // Switched on again, so that only the clip can be the reason for the inactive state below.
  show(true);

  for (const auto& animator : animators) animator->Play("", "go");
  PhysicsUtility::UpdatePhysicsWorld({});
  EXPECT_LT(MathFp::distance(CentreOf(*lift), At(2.5, 7)), Fp::Point0001) << "its offset turns with it";
  EXPECT_FALSE(lift->GetComponent<B2BoxCollider2D>()->GetEnabled());
  EXPECT_FALSE(region->GetComponent<Region>()->isActive);
  // x comes from the clip, y from the cached changes, and z keeps its own value.
  EXPECT_EQ(region->GetComponent<TransformFixed>()->globalPos, Fp3(3, 7, 5));
}

TEST_F(StageWorldTest, AirWallsStandBesideThePlayableArea) {
  PhysicsUtility::InitPhysics(2);
  const auto walls = GameObject::Create()->AddComponent<AirWall>();
  walls->Left = GameObject::Create()->AddComponent<BoxCollider2D>();
  walls->Right = GameObject::Create()->AddComponent<BoxCollider2D>();
  PhysicsUtility::InitPhysicsAirWall(walls);
  const int32_t airWall = LayerHelper::LayerMaskEx::AirWall;
  EXPECT_FALSE(PhysicsUtility::OverlapPoint({}, airWall));
  PhysicsUtility::RefreshPhysicsAirWall({0, 0, 30, 10});
  // The area runs from 0 to 30, and walls 20 wide have their centres 10 outside it. The objects
  // were made without the B2BoxCollider2D that CentreOf reads; PhysicsUtility has added it.
  EXPECT_EQ(CentreOf(walls->Left->gameObject()), At(-10, 5));
  EXPECT_EQ(CentreOf(walls->Right->gameObject()), At(40, 5));
  EXPECT_TRUE(PhysicsUtility::OverlapPoint(At(30.01, 0), airWall));
  EXPECT_FALSE(PhysicsUtility::OverlapPoint(At(29.99, 0), airWall));
  PhysicsUtility::SetPhysicsAirWallActive(false);
  EXPECT_FALSE(PhysicsUtility::OverlapPoint(At(30.01, 0), airWall));
}

class TestBox : public ActorBox2D {
 public:
  static Ptr<TestBox> Make(std::string name, int layer, Corvex::Dynamics::BodyType type, double x = 0) {
    const auto object = GameObject::Create(std::move(name));
    object->layer = layer;
    object->AddComponent<BoxCollider2D>();
    const auto box = object->AddComponent<TestBox>();
    // Enters the world only if a physics type that has one was started before.
    box->initAndRefresh(At(x, 0), At(1, 1), 0, layer, static_cast<int32_t>(type), 1);
    return box;
  }
  void OnTriggerB2Enter2D(B2Collider2D& other) override {
    Bench::Note("+" + name() + other.name());
    // Leaves from inside the callback, while the world is still reporting contacts.
    if (removesItself) RemoveFromWorld();
  }
  void OnTriggerB2Exit2D(B2Collider2D& other) override { Bench::Note("-" + name() + other.name()); }

  bool removesItself = false;
};

TEST_F(StageWorldTest, AttacksAndTargetsHearOfEachOther) {
  using enum Corvex::Dynamics::BodyType;
  PhysicsUtility::InitPhysics(2);
  const auto attack = TestBox::Make("a", 14, KinematicBody);
  TestBox::Make("b", 14, KinematicBody);
  const auto target = TestBox::Make("t", 15, DynamicBody);
  const auto simulate = [] {
    PhysicsUtility::Simulate(0);
    return Bench::TakeNotes();
  };
  // Both sides are told, with the listener's name first. The attacks a and b lie on each other as
  // well, but share layer 14 and get no notes.
  EXPECT_EQ(simulate(), "+at +ta +bt +tb");
  // At x = 5 and 1 wide the attack no longer reaches the target at 0. Below, 10 wide, it spans 0
  // to 10 and touches it again.
  attack->UpdatePosAndSize(At(5, 0), At(1, 1), 0);
  EXPECT_EQ(simulate(), "-at -ta");
  attack->UpdatePosAndSize(At(5, 0), At(10, 1), 0);
  EXPECT_EQ(simulate(), "+at +ta") << "it has grown";
  attack->SetBox2DActive(false);
  EXPECT_EQ(simulate(), "-at -ta");
  target->RemoveFromWorld();
  // No Simulate runs in between: RemoveFromWorld reports the ends itself.
  EXPECT_EQ(Bench::TakeNotes(), "-bt -tb") << "before it has left";

  target->removesItself = true;
  target->initAndRefresh({}, At(1, 1), 0, 15, 2, 1);
  // The attack a is switched off, so only b takes part. Both beginnings are told, and the removal
  // inside t's callback adds both ends in the same step.
  EXPECT_EQ(simulate(), "+bt +tb -bt -tb");
  EXPECT_FALSE(target->isInWorld());

  Fp2 centre, size;
  attack->GetCenterAndSize(centre, size);
  EXPECT_TRUE(centre == At(5, 0) && size == At(10, 1));
  PhysicsUtility::UninitPhysics();
  PhysicsUtility::InitPhysics(0);
  EXPECT_FALSE(attack->isInWorld());
  // A refused call must leave the stored centre and size as they were, which the last check shows:
  // still (5, 0) and 10 by 1, not the values given here.
  attack->initAndRefresh({}, At(1, 1), 0, 14, 1, 1);
  EXPECT_FALSE(attack->isInWorld()) << "offline there is no such world";
  attack->GetCenterAndSize(centre, size);
  EXPECT_TRUE(centre == At(5, 0) && size == At(10, 1));
}

TEST_F(StageWorldTest, ScriptsAskTheWorldItself) {
  using CorvexPhysics::PhysicsCategoryTags;
  PhysicsUtility::InitPhysics(2);
  const auto near = TestBox::Make("near", 14, Corvex::Dynamics::BodyType::StaticBody, 4);
  const auto far = TestBox::Make("far", 15, Corvex::Dynamics::BodyType::StaticBody, 8);
  const Any world = GetMember(&TypeOf<PhysicsUtility>(), "B2Physics2D");
  const auto colliderOf = [](const Any& hit) { return GetMember(hit, "collider").ToObject(); };
  EXPECT_EQ(GetMember(world, "BodyCount").ToInt(), 2);
  // The mask holds only layer 15, so the ray passes near at x = 4 and finds far at x = 8.
  EXPECT_EQ(colliderOf(CallMember(world, "Raycast", {Fp2(), Fp2(1, 0), Fp(20), 1 << 15})), far.Get());
  const Any hit = CallMember(GetMember(world, "Multithreading"), "BoxCast", {Fp2(), Fp2(1, 1), Fp(), Fp2(1, 0), Fp(20), -1});
  EXPECT_EQ(colliderOf(hit), near.Get());

  PhysicsCategoryTags hitBoxes;
  hitBoxes.SetCategory14(true);
  EXPECT_EQ(hitBoxes, 1u << 14);
  const CorvexPhysics::ScriptPhysics& typed = PhysicsUtility::ScriptWorld();
  List<CorvexPhysics::ScriptHit> hits(3);
  // The ray is cast as category 14 against everything. The box near is of category 14 itself and
  // does not answer, so one of three slots is filled and the others stay empty.
  EXPECT_EQ(typed.RaycastNonAlloc({}, Fp2(1, 0), hits, 20, hitBoxes, CorvexPhysics::Everything), 1)
      << "only targets collide with them";
  EXPECT_EQ(hits[0].collider, far);
  EXPECT_FALSE(hits[1].collider);
  EXPECT_EQ(typed.OverlapPoint(At(4, 0), -1), near);
  const auto all = CorvexPhysics::Hybrid::B2Collider2D::AllB2Collider2DInWorld();
  ASSERT_EQ(all.size(), 2u);
  EXPECT_EQ(*all.Find(far->WorldIdentify()), far);
}

TEST_F(StageWorldTest, DestroyedBoxesAreNoAnswer) {
  PhysicsUtility::InitPhysics(2);
  const auto held = Ref<TestBox>(TestBox::Make("a", 14, Corvex::Dynamics::BodyType::StaticBody));
  EXPECT_TRUE(PhysicsUtility::OverlapPoint({}, -1));
  // The box is destroyed while still in the world, without RemoveFromWorld before it; the query
  // must then no longer return it.
  NamedObject::DestroyImmediate(&held->gameObject());
  EXPECT_FALSE(PhysicsUtility::OverlapPoint({}, -1));
  // Only the end is compared, because the line logged by InitPhysics has been gathered too.
  EXPECT_TRUE(warnings.ends_with("run here?\n"));
}

TEST_F(StageWorldTest, LayersByName) {
  using Layers = LayerHelper::Layers;
  EXPECT_EQ(Layers::GetObjectLayer("Solid"), LayerHelper::ObjectLayer::Solid);
  // Case counts, and a name that is not known gives Default.
  EXPECT_EQ(Layers::GetObjectLayer("solid"), LayerHelper::ObjectLayer::Default);
  LayerHelper::ESortingLayer layer;
  EXPECT_TRUE(Layers::TryParseSortingLayer("CanvasLayer_19", layer));
  EXPECT_EQ(static_cast<int>(layer), 1177534047);
  EXPECT_FALSE(Layers::TryParseSortingLayer("x", layer));
  // The failed parse has overwritten the value left by the successful one.
  EXPECT_EQ(static_cast<int>(layer), 0);
}

}  // namespace
}  // namespace zarn
