/*
 * Checks a hierarchy of transforms: world values derived from local ones, changes of parent,
 * sibling order, change counts and the swap of one transform for another. Each test builds a few
 * objects, writes local or world values and reads the other side back. Computed results go through
 * IsNear, since rotation and scaling leave rounding errors, while plain copies are compared
 * exactly. The notes a bench collects show which component messages a step caused, and in which
 * order.
 */
#include "engine/bench.h"
#include "engine/scene/components.h"

namespace zarn {

// GoogleTest finds this through the namespace of its argument, so it stands outside the unnamed
// namespace; failed comparisons then show coordinates.
void PrintTo(const Vector3& v, std::ostream* out) { *out << "(" << v.x << ", " << v.y << ", " << v.z << ")"; }

namespace {

// The tolerance is absolute. Angles are compared as plain numbers, so 0 and 360 degrees count as
// far apart.
bool IsNear(Vector3 a, Vector3 b) { return (a - b).Magnitude() < 1e-4f; }

class Transforms : public testing::Test {
 protected:
  Transform& Make(const char* name, Transform* parent = nullptr) { return GameObject::Create(name, parent)->transform(); }

  Bench bench;
};

TEST_F(Transforms, WorldValuesFollowEverythingAbove) {
  Transform& top = Make("Top");
  Transform& middle = Make("Middle", &top);
  Transform& low = Make("Low", &middle);
  low.SetLocalPosition({1, 0});
  // Reading once before the ancestors change shows that a value worked out earlier isn't handed
  // out again afterwards.
  EXPECT_EQ(low.position(), Vector3(1, 0));
  top.SetLocalPosition({10, 0});
  middle.SetLocalEulerAngles({0, 0, 90});
  top.SetLocalScale({2, 2, 2});
  // From (1, 0), the turn of middle gives (0, 1), the scale of top (0, 2) and its position (10,
  // 2).
  EXPECT_PRED2(IsNear, low.position(), Vector3(10, 2));
  EXPECT_PRED2(IsNear, low.eulerAngles(), Vector3(0, 0, 90));
  EXPECT_PRED2(IsNear, low.lossyScale(), Vector3(2, 2, 2));
  // The same way back: (10, 4) less (10, 0) is (0, 4), halved (0, 2), turned back (2, 0), less
  // low's own (1, 0).
  EXPECT_PRED2(IsNear, low.InverseTransformPoint({10, 4}), Vector3(1, 0));
  low.SetPosition({0, 0});
  // A world position is turned into a local one: (-10, 0) halved is (-5, 0), and turned back by 90
  // degrees (0, 5).
  EXPECT_PRED2(IsNear, low.localPosition(), Vector3(0, 5));
}

TEST_F(Transforms, MirroredOnesTurnTheirChildrenTheOtherWay) {
  Transform& facing = Make("Facing");
  Transform& arm = Make("Arm", &facing);
  arm.SetLocalEulerAngles({0, 0, 30});
  facing.SetLocalScale({-1, 1, 1});
  // A mirror on one axis reverses the sense of rotation: 30 degrees become -30, which reads as
  // 330.
  EXPECT_PRED2(IsNear, arm.eulerAngles(), Vector3(0, 0, 330));
  EXPECT_PRED2(IsNear, arm.lossyScale(), Vector3(-1, 1, 1));
  arm.SetEulerAngles({0, 0, 45});
  EXPECT_PRED2(IsNear, arm.localEulerAngles(), Vector3(0, 0, 315));
}

TEST_F(Transforms, AnglesComeBackAsTheyWereGiven) {
  // At 90 and 270 degrees around x, the y and z turns share one axis and can't be told apart; the
  // expected answer puts the whole turn into y and leaves z at 0.
  for (Vector3 angles : {Vector3(0, 0, 270), Vector3(0, 0, 359), Vector3(10, 20, 30), Vector3(300, 200, 100),
                         Vector3(90, 40, 0), Vector3(270, 40, 0)}) {
    EXPECT_PRED2(IsNear, Quaternion::Euler(angles).EulerAngles(), angles);
  }
  Transform& turned = Make("Turned");
  turned.SetEulerAngles({0, 0, -90});
  EXPECT_PRED2(IsNear, turned.localEulerAngles(), Vector3(0, 0, 270));
  turned.LookAt({5, 0, 0});
  EXPECT_PRED2(IsNear, turned.TransformVector({0, 0, 1}), Vector3(1, 0, 0));
}

TEST_F(Transforms, ANewParentKeepsTheWorldOrTheLocalPlace) {
  Transform& parent = Make("Parent");
  parent.SetLocalPosition({5, 5});
  parent.SetLocalEulerAngles({0, 0, 90});
  // The mirrored, turned and scaled parent makes the child's local values differ from its world
  // values in every respect.
  parent.SetLocalScale({-2, 2, 1});
  Transform& child = Make("Child");
  child.SetLocalPosition({1, 2});
  child.SetLocalEulerAngles({0, 0, 20});
  child.SetParent(&parent);
  EXPECT_PRED2(IsNear, child.position(), Vector3(1, 2));
  EXPECT_PRED2(IsNear, child.eulerAngles(), Vector3(0, 0, 20));
  // Without a parent, local and world values are the same, so this shows what survived the round
  // trip.
  child.SetParent(nullptr);
  EXPECT_PRED2(IsNear, child.localPosition(), Vector3(1, 2));
  EXPECT_PRED2(IsNear, child.localScale(), Vector3(1, 1, 1));
  child.SetParent(&parent, false);
  EXPECT_PRED2(IsNear, child.localPosition(), Vector3(1, 2));
  // Now the local values stay: (1, 2) scaled is (-2, 4), turned (-4, -2), moved by (5, 5) it is
  // (1, 3).
  EXPECT_PRED2(IsNear, child.position(), Vector3(1, 3));
}

TEST_F(Transforms, CountTheirMoves) {
  Transform& parent = Make("Parent");
  Transform& child = Make("Child", &parent);
  uint32_t seen = child.ChangeCount();
  EXPECT_EQ(child.ChangeCount(), seen);
  // Takes the new count as the next starting point, so that each step is judged alone. Only a
  // difference is required, not by how much.
  auto moves = [&](const char* what) {
    EXPECT_NE(child.ChangeCount(), seen) << what;
    seen = child.ChangeCount();
  };
  parent.SetLocalPosition({1, 0});
  moves("parent moved");
  parent.SetLocalPosition({2, 0});
  // Reading the parent may settle its pending change; the child must notice the move all the same.
  parent.position();
  moves("somebody else looked at the parent before");
  child.SetLocalScale({2, 2, 2});
  moves("scaled");
  child.SetParent(nullptr, false);
  moves("another parent");
  parent.SetLocalPosition({3, 0});
  EXPECT_EQ(child.ChangeCount(), seen) << "no longer its parent";
}

TEST_F(Transforms, ChildrenHaveAnOrder) {
  Transform& parent = Make("Parent");
  for (const char* name : {"a", "b", "c", "d"}) Make(name, &parent);
  auto order = [&] {
    std::string names;
    for (int i = 0; i < parent.childCount(); ++i) names += parent.GetChild(i)->name();
    return names;
  };
  parent.Find("d")->SetAsFirstSibling();
  EXPECT_EQ(order(), "dabc");
  parent.Find("d")->SetSiblingIndex(2);
  // The index counts after the object has been taken out: "abc" without d, then d at 2.
  EXPECT_EQ(order(), "abdc");
  parent.Find("a")->SetAsLastSibling();
  EXPECT_EQ(order(), "bdca");
  EXPECT_EQ(parent.Find("c")->siblingIndex(), 2);
  EXPECT_THROW(parent.GetChild(4), IndexError);
  EXPECT_THROW(parent.GetChild(-1), IndexError);
}

TEST_F(Transforms, CantStandBelowThemselves) {
  Transform& top = Make("Top");
  Transform& low = Make("Low", &Make("Middle", &top));
  // Either call would close a loop in which no transform has a root.
  EXPECT_THROW(top.SetParent(&low), ArgumentError);
  EXPECT_THROW(top.SetParent(&top), ArgumentError);
  EXPECT_TRUE(low.IsChildOf(&top));
  EXPECT_EQ(low.root(), &top);
}

TEST_F(Transforms, ParkedObjectsKeepTheirComponentsButSleep) {
  auto witness = GameObject::Create("A")->AddComponent<Witness>();
  auto parking = GameObject::Create("Parking");
  parking->SetActive(false);
  // Drops the notes from creation, so that the next ones belong to the move alone.
  bench.TakeNotes();
  witness->transform().SetParent(&parking->transform());
  EXPECT_EQ(bench.TakeNotes(), "A.OnDisable A.OnParentChanged");
  witness->transform().SetParent(nullptr);
  EXPECT_EQ(bench.TakeNotes(), "A.OnEnable A.OnParentChanged");
}

// Computes its position from that of its parent's twin.
class Pinned : public Transform {
 public:
  // Count how often the base class calls the two hooks below.
  int parents = 0, writes = 0;

 private:
  void OnParentSet() override { ++parents; }
  void OnPositionWritten() override { ++writes; }
};

TEST_F(Transforms, OfAnotherKindTakeThePlaceOfTheFirst) {
  auto object = GameObject::Create("A");
  object->transform().SetLocalPosition({1, 2});
  Transform& child = Make("Child", &object->transform());
  EXPECT_EQ(child.position(), Vector3(1, 2));
  // Adding another kind of transform ends the old one, so a plain reference taken before would
  // dangle; the Ptr turns empty instead.
  const Ptr<Transform> before = &object->transform();
  auto pinned = object->AddComponent<Pinned>();
  EXPECT_FALSE(before);
  EXPECT_EQ(&object->transform(), pinned.Get());
  EXPECT_EQ(pinned->localPosition(), Vector3(1, 2));
  EXPECT_EQ(object->GetComponents<Transform>().size(), 1u);
  pinned->SetPosition({3, 3});
  EXPECT_EQ(child.position(), Vector3(3, 3));
  EXPECT_EQ(pinned->writes, 1);
  pinned->SetParent(&Make("Parent"), false);
  // Keeping the local place writes no position, even though the world place may change.
  EXPECT_EQ(pinned->writes, 1);
  // Taking the place of the first transform counts as well as the SetParent above.
  EXPECT_EQ(pinned->parents, 2);
  // An object can't be left without its transform.
  EXPECT_THROW(GameObject::DestroyImmediate(pinned), InvalidOperationError);
}

}  // namespace
}  // namespace zarn
