/*
 * Tests box colliders in two ways. Triggers are compared on each Simulate(), which tells both
 * objects when an overlap begins or ends; a Witness turns these calls into notes. Queries such as
 * Raycast() and OverlapBox() need no step and see the scene as it is at the moment of asking.
 * Objects are made by Add() and AddTrigger(), and the bench gives each test a world of its own.
 */
#include "engine/physics2d/physics2d.h"

#include <gmock/gmock.h>

#include "engine/bench.h"

namespace zarn {
namespace {

using testing::ElementsAre;

// Notes what its object's triggers tell.
class Witness : public Component {
 public:
  // The listener comes first: "+ab" is a hearing that b came in, "+ba" the same overlap as b hears
  // it.
  void OnTriggerEnter2D(Collider2D& other) override { Bench::Note("+" + name() + other.name()); }
  void OnTriggerExit2D(Collider2D& other) override { Bench::Note("-" + name() + other.name()); }
};

class Physics2DTest : public testing::Test {
 protected:
  static constexpr int HitBox = 14, BehitBox = 15, Solid = 10;

  static Ptr<BoxCollider2D> Add(std::string name, float x, float y, Vector2 size = {1, 1}, int layer = Solid) {
    const Ptr<GameObject> object = GameObject::Create(std::move(name));
    object->layer = layer;
    object->transform().SetPosition({x, y});
    const Ptr<BoxCollider2D> box = object->AddComponent<BoxCollider2D>();
    box->SetSize(size);
    return box;
  }
  static Ptr<BoxCollider2D> AddTrigger(std::string name, float x, int layer) {
    const Ptr<BoxCollider2D> box = Add(std::move(name), x, 0, {1, 1}, layer);
    box->isTrigger = true;
    box->gameObject().AddComponent<Witness>();
    return box;
  }
  // Takes the notes with it, so each call answers only for what happened since the one before.
  static std::string Simulate() {
    Physics2D::Simulate(0.02f);
    return Bench::TakeNotes();
  }
  static void MoveTo(const Ptr<BoxCollider2D>& box, float x, float y = 0) { box->transform().SetPosition({x, y}); }

  Bench bench;
};

class Triggers : public Physics2DTest {
 protected:
  // Which layers meet is kept for the whole program, not for a world. The destructor takes it
  // back, even after a failed test, so that other tests find the pair apart.
  Triggers() { Physics2D::SetLayersMeet(HitBox, BehitBox); }
  ~Triggers() { Physics2D::SetLayersMeet(HitBox, BehitBox, false); }
};

TEST_F(Triggers, HearOnceOfEachOverlap) {
  AddTrigger("a", 0, HitBox);
  const auto b = AddTrigger("b", 5, BehitBox);
  EXPECT_EQ(Simulate(), "");
  // The boxes are 1 wide, so at a distance of 0.5 they overlap. Staying inside says nothing more.
  MoveTo(b, 0.5f);
  EXPECT_EQ(Simulate(), "+ab +ba");
  EXPECT_EQ(Simulate(), "");
  MoveTo(b, 5);
  EXPECT_EQ(Simulate(), "-ab -ba");
}

TEST_F(Triggers, HearOnlyOfLayersThatMeet) {
  AddTrigger("a", 0, HitBox);
  AddTrigger("b", 0, HitBox);
  const auto c = AddTrigger("c", 0, Solid);
  EXPECT_EQ(Simulate(), "");
  // A change of layer counts from the next step without any move. a and b, both on HitBox, still
  // do not hear of each other.
  c->gameObject().layer = BehitBox;
  EXPECT_EQ(Simulate(), "+ac +bc +ca +cb");
  c->gameObject().layer = Solid;
  EXPECT_EQ(Simulate(), "-ac -bc -ca -cb");
}

TEST_F(Triggers, EnterAnewWhenSwitchedOffAndOnBetweenTwoSteps) {
  const auto a = AddTrigger("a", 0, HitBox);
  AddTrigger("b", 0, BehitBox);
  EXPECT_EQ(Simulate(), "+ab +ba");
  // No step sees the object switched off, and still the old overlap ends and a new one begins, the
  // exits first.
  a->gameObject().SetActive(false);
  a->gameObject().SetActive(true);
  EXPECT_EQ(Simulate(), "-ab -ba +ab +ba");
  a->SetEnabled(false);
  EXPECT_EQ(Simulate(), "-ab -ba");
}

TEST_F(Triggers, NeedOneTriggerOfTwo) {
  const auto a = AddTrigger("a", 0, HitBox);
  const auto b = AddTrigger("b", 0, BehitBox);
  // b alone is a trigger now, and both sides still hear of the overlap.
  a->isTrigger = false;
  EXPECT_EQ(Simulate(), "+ab +ba");
  a->SetEnabled(false);
  // Ends the old overlap and takes its notes, so that the last step can only tell of two boxes
  // that are both solid.
  Simulate();
  b->isTrigger = false;
  a->SetEnabled(true);
  EXPECT_EQ(Simulate(), "");
}

TEST_F(Triggers, DestroyedOnesAreNotMentioned) {
  const auto a = AddTrigger("a", 0, HitBox);
  AddTrigger("b", 0, BehitBox);
  AddTrigger("c", 0, BehitBox);
  Simulate();
  // Unlike switching off, destroying ends an overlap in silence: b and c get no exit.
  NamedObject::DestroyImmediate(&a->gameObject());
  EXPECT_EQ(Simulate(), "");
}

class Queries : public Physics2DTest {};

TEST_F(Queries, FindCopiesOfATemplate) {
  const auto authored = Bench::ReadText(R"({name: "Box", layer: 10, components: [
      {$type: "BoxCollider2D", size: [2, 4], offset: [1, 0]}]})");
  const Ptr<GameObject> first = NamedObject::Instantiate(authored);
  const Ptr<GameObject> second = NamedObject::Instantiate(first);
  second->transform().SetPosition({10, 0});
  // The template lies at the same place as its first copy, but it is not in the world, so the ray
  // meets the copy.
  EXPECT_EQ(&Physics2D::Raycast({1, 9}, {0, -1}, 99).collider->gameObject(), first);
  const RaycastHit2D hit = Physics2D::Raycast({11, 9}, {0, -1}, 99);
  ASSERT_TRUE(hit);
  EXPECT_EQ(&hit.collider->gameObject(), second);
  // The second box has its centre at x = 11 and its top at y = 2, so the ray from y = 9 goes 7.
  EXPECT_FLOAT_EQ(hit.distance, 7);
}

TEST_F(Queries, SeeChangesAtOnce) {
  const auto box = Add("box", 0, 0);
  const auto isAt = [](float x) { return Physics2D::OverlapPoint({x, 0}) != nullptr; };
  EXPECT_TRUE(isAt(0));
  MoveTo(box, 5);
  EXPECT_TRUE(isAt(5) && !isAt(0));
  // The centre goes to 5 + 3 = 8, and with a width of 3 the box reaches to 9.5. The scale of -2
  // mirrors the offset and doubles the width: the centre is 5 - 6 = -1, and the box goes from -4
  // to 2. The parent then shifts all this by 10.
  box->SetOffset({3, 0});
  EXPECT_TRUE(isAt(8) && !isAt(5));
  box->SetSize({3, 1});
  EXPECT_TRUE(isAt(9.4f));
  box->transform().SetLocalScale({-2, 1, 1});
  EXPECT_TRUE(isAt(-3.9f) && !isAt(8));
  const Ptr<GameObject> parent = GameObject::Create("parent");
  box->transform().SetParent(&parent->transform(), false);
  parent->transform().SetPosition({10, 0});
  EXPECT_TRUE(isAt(9) && !isAt(-1));
  parent->SetActive(false);
  EXPECT_FALSE(isAt(9));
}

TEST_F(Queries, TurnWithTheObject) {
  const auto box = Add("box", 0, 0, {4, 1});
  // A quarter turn stands the box upright, so its half length of 2 points up. Half a turn around y
  // only mirrors it, and the width stays 4.
  box->transform().SetEulerAngles({0, 0, 90});
  EXPECT_TRUE(Physics2D::OverlapPoint({0, 1.9f}));
  EXPECT_FALSE(Physics2D::OverlapPoint({1.9f, 0}));
  EXPECT_NEAR(box->bounds().size().y, 4, 1e-4f);
  box->transform().SetEulerAngles({0, 180, 0});
  EXPECT_EQ(box->bounds().size().x, 4);
}

TEST_F(Queries, AnswerTheNearestFirstAndTheOldestOfEqualOnes) {
  // "far" is made first on purpose, so that order of age and order of distance differ. "other" is
  // nearest of all but on layer 3, which the mask leaves out.
  Add("far", 6, 0);
  Add("near", 3, 0);
  Add("twin", 3, 0);
  Add("other", 2, 0, {1, 1}, 3);
  std::vector<RaycastHit2D> hits(9);
  const auto names = [&](int count) {
    std::vector<std::string> result;
    for (int i = 0; i < count; ++i) result.push_back(hits[i].collider->name());
    return result;
  };
  const int mask = 1 << Solid;
  EXPECT_THAT(names(Physics2D::RaycastNonAlloc({0, 0}, {1, 0}, hits, 9, mask)), ElementsAre("near", "twin", "far"));
  EXPECT_THAT(names(Physics2D::BoxCastNonAlloc({0, 0}, {1, 1}, 0, {1, 0}, hits, 9, mask)),
              ElementsAre("near", "twin", "far"));
  EXPECT_EQ(Physics2D::Raycast({0, 0}, {1, 0}, 9).collider->name(), "other");
  EXPECT_EQ(Physics2D::BoxCast({0, 0}, {1, 1}, 0, {1, 0}, 9, mask).collider->name(), "near");
  // An overlap has no distance to sort by. The box covers all three, and the oldest is the answer.
  EXPECT_EQ(Physics2D::OverlapBox({3, 0}, {9, 1}, 0, mask)->name(), "far");
  // With room for one, the nearest has to be kept, not the first one found.
  hits.resize(1);
  EXPECT_THAT(names(Physics2D::RaycastNonAlloc({0, 0}, {1, 0}, hits, 9, mask)), ElementsAre("near"));
}

TEST_F(Queries, HitsTellWhere) {
  Add("wall", 5, 0, {2, 4});
  // The direction has a length of 2, but distance is still in units: 4 to the wall's left side,
  // which is half of 8.
  const RaycastHit2D ray = Physics2D::Raycast({0, 1}, {2, 0}, 8);
  EXPECT_EQ(ray.point, Vector2(4, 1));
  EXPECT_EQ(ray.normal, Vector2(-1, 0));
  EXPECT_FLOAT_EQ(ray.distance, 4);
  EXPECT_FLOAT_EQ(ray.fraction, 0.5f);
  // The box's front is 0.5 ahead of its centre, so it stops after 3.5 of 7.
  const RaycastHit2D box = Physics2D::BoxCast({0, 1}, {1, 1}, 0, {1, 0}, 7);
  EXPECT_FLOAT_EQ(box.distance, 3.5f);
  EXPECT_FLOAT_EQ(box.fraction, 0.5f);
  EXPECT_EQ(box.normal, Vector2(-1, 0));
  EXPECT_EQ(Physics2D::Raycast({0, 1}, {1, 0}, std::numeric_limits<float>::infinity()).collider->name(), "wall");
}

TEST_F(Queries, WhatStartsInsideHitsAtOnceAgainstItsWay) {
  Add("floor", 0, 0, {20, 2});
  // Both starts are inside the floor, whose top is at y = 1. The way up, out of it, is a hit as
  // well.
  for (const Vector2 direction : {Vector2(0, -1), Vector2(1, 0), Vector2(0, 1)}) {
    const RaycastHit2D ray = Physics2D::Raycast({0, 0.5f}, direction, 3);
    const RaycastHit2D box = Physics2D::BoxCast({0, 1.5f}, {1, 2}, 0, direction, 3);
    for (const RaycastHit2D& hit : {ray, box}) {
      ASSERT_TRUE(hit);
      EXPECT_EQ(hit.distance, 0);
      EXPECT_EQ(hit.normal, -direction);
    }
  }
  // A box that stands on it meets the ground, whatever its way.
  EXPECT_EQ(Physics2D::BoxCast({0, 2}, {1, 2}, 0, {1, 0}, 3).normal, Vector2(0, 1));
}

TEST_F(Queries, CirclesReachTheNearestPoint) {
  Add("box", 0, 0, {2, 2});
  Ptr<Collider2D> found[1];
  // The nearest point is the corner (1, 1), √2 ≈ 1.414 away, just between the two radii. The last
  // circle lies wholly inside and touches no edge, but counts.
  EXPECT_EQ(Physics2D::OverlapCircleNonAlloc({2, 2}, 1.42f, found), 1);
  EXPECT_EQ(Physics2D::OverlapCircleNonAlloc({2, 2}, 1.41f, found), 0);
  EXPECT_EQ(Physics2D::OverlapCircleNonAlloc({0.5f, 0}, 0.1f, found), 1);
}

TEST_F(Queries, AColliderAnswersForItselfWhenSwitchedOff) {
  const auto a = Add("a", 0, 0, {2, 2}), b = Add("b", 1.5f, 0);
  // Queries of the world would no longer find it, but its own methods still work from its shape
  // and place.
  a->gameObject().SetActive(false);
  EXPECT_EQ(a->bounds().max().XY(), Vector2(1, 1));
  EXPECT_TRUE(a->OverlapPoint({1, 1}));
  EXPECT_EQ(a->ClosestPoint({3, 0.5f}), Vector2(1, 0.5f));
  // b begins at x = 1, just where a ends: sharing an edge is touching. Moved to 2, it begins at
  // 1.5.
  EXPECT_TRUE(a->IsTouching(b));
  MoveTo(b, 2);
  EXPECT_FALSE(a->IsTouching(b));
}

}  // namespace
}  // namespace zarn
