/*
 * Checks which contact events a step sends, in which order, and what a receiver may do to the
 * world meanwhile. The bench logs an event as its type, the receiver's identity and the partner's,
 * and the tests compare that log. Both sides of a contact are told, so events come as mirrored
 * pairs. Identities count from 1 in the order in which colliders join. The last test looks at the
 * queue of pairs alone.
 */
#include "fixed/world/physics_bench.h"

namespace zarn::CorvexPhysics {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class ContactEvents : public PhysicsBench {};

TEST_F(ContactEvents, TellBothSidesFromTheFirstTouchToTheLast) {
  Add(0, 0);
  BoxCollider2D& second = Add(5, 0);
  EXPECT_THAT(Step(), IsEmpty());
  // Half a unit apart, two boxes of 1 × 1 overlap. The first step that finds this sends Enter and
  // Stay together, the next one only Stay.
  second.SetB2Transform({Fp::Point5, 0}, 0);
  EXPECT_THAT(Step(), ElementsAre(Event(Enter, 1, 2), Event(Enter, 2, 1), Event(Stay, 1, 2), Event(Stay, 2, 1)));
  EXPECT_THAT(Step(), ElementsAre(Event(Stay, 1, 2), Event(Stay, 2, 1)));
  second.SetB2Transform({5, 0}, 0);
  EXPECT_THAT(Step(), ElementsAre(Event(Exit, 1, 2), Event(Exit, 2, 1)));
  EXPECT_THAT(Step(), IsEmpty());
}

TEST_F(ContactEvents, AStepWithoutTimeFindsThemToo) {
  Add(0, 0);
  Add(0, 0);
  physics.Simulate(0);
  EXPECT_EQ(events.size(), 4u);
}

TEST_F(ContactEvents, ComeInTheOrderOfIdentitiesWhateverTouchedFirst) {
  for (int i = 0; i < 4; ++i) Add(10 * i, 0);
  boxes[3].SetB2Transform({0, 0}, 0);   // 1 and 4
  boxes[2].SetB2Transform({10, 0}, 0);  // 2 and 3
  const auto stepped = Step();
  // Compares the Enters only, which come before the Stays. They are sorted by the receiver's
  // identity, so the two sides of the contact between 1 and 4 end up first and last.
  EXPECT_THAT(std::vector(stepped.begin(), stepped.begin() + 4),
              ElementsAre(Event(Enter, 1, 4), Event(Enter, 2, 3), Event(Enter, 3, 2), Event(Enter, 4, 1)));
}

TEST_F(ContactEvents, BeginAnewWithTheIdentities) {
  BoxCollider2D& first = Add(0, 0);
  Add(0, 0);
  Add(0, 0).SetEnabled(false);
  Add(0, 0);
  first.RemoveFromWorld();
  Step();
  events.clear();
  // Ends the contacts under the old identities and then counts again from 1: 2 becomes 1, the
  // disabled 3 becomes 2 and 4 becomes 3.
  physics.AddAllAnew();
  EXPECT_THAT(events, ElementsAre(Event(Exit, 2, 4), Event(Exit, 4, 2)));
  EXPECT_THAT(Step(), ElementsAre(Event(Enter, 1, 3), Event(Enter, 3, 1), Event(Stay, 1, 3), Event(Stay, 3, 1)));
  EXPECT_EQ(Add(50, 0).WorldIdentify(), 4u);
}

TEST_F(ContactEvents, ReachPartnersBeforeARemovedColliderHasLeft) {
  BoxCollider2D& first = Add(0, 0);
  Add(0, 0);
  Step();
  // Runs inside RemoveFromWorld, where the leaving box must still have its place: centre 0 and
  // width 1 put its right edge at 0.5.
  onEvent = [&](ContactEventType, BoxCollider2D& self, BoxCollider2D& other) {
    EXPECT_TRUE(self.isInWorld() && other.isInWorld());
    EXPECT_EQ(first.bounds().UpperBound.x, Fp::Point5);
  };
  events.clear();
  first.RemoveFromWorld();
  EXPECT_THAT(events, ElementsAre(Event(Exit, 1, 2), Event(Exit, 2, 1)));
  EXPECT_FALSE(first.isInWorld());
  EXPECT_THAT(Step(), IsEmpty());
}

TEST_F(ContactEvents, AReceiverMayRemoveAnybody) {
  Add(0, 0);
  Add(0, 0);
  Add(0, 0);
  onEvent = [&](ContactEventType type, BoxCollider2D& self, BoxCollider2D& other) {
    // Removing a collider can itself send Exit, so the receiver acts on Enter alone.
    if (type != Enter) return;
    other.RemoveFromWorld();
    self.RemoveFromWorld();
  };
  Step();
  for (const BoxCollider2D& box : boxes) EXPECT_FALSE(box.isInWorld());
  EXPECT_THAT(Step(), IsEmpty());
}

TEST_F(ContactEvents, AReceiverMayDisposeTheWorld) {
  BoxCollider2D& box = Add(0, 0);
  Add(0, 0);
  onEvent = [&](auto&&...) { physics.Dispose(); };
  // A contact of two has four events in its first step. Disposing the world during the first one
  // drops the other three.
  EXPECT_THAT(Step(), ElementsAre(Event(Enter, 1, 2)));
  EXPECT_FALSE(box.isInWorld());
}

TEST_F(ContactEvents, OfAColliderThatIsGoneAreSkipped) {
  Add(0, 0);
  Add(0, 0);
  Add(0, 0);
  Step();
  // Destroys the third box without taking it out of the world first. The next step names only the
  // two that are left.
  boxes.pop_back();
  EXPECT_THAT(Step(), ElementsAre(Event(Stay, 1, 2), Event(Stay, 2, 1)));
}

TEST_F(ContactEvents, BeginAnewAfterTheWorldWasDisposed) {
  BoxCollider2D& first = Add(0, 0);
  BoxCollider2D& second = Add(0, 0);
  Step();
  physics.Initialize();
  EXPECT_FALSE(first.isInWorld());
  // Identities follow the order of joining, so the box that was second before is now 1. The old
  // contact is forgotten and begins with Enter.
  Place(second, 0, 0);
  Place(first, 0, 0);
  EXPECT_EQ(second.WorldIdentify(), 1u);
  EXPECT_THAT(Step(), ElementsAre(Event(Enter, 1, 2), Event(Enter, 2, 1), Event(Stay, 1, 2), Event(Stay, 2, 1)));
}

TEST_F(ContactEvents, ABoxSwitchedOffEndsItsContacts) {
  BoxCollider2D& first = Add(0, 0);
  Add(0, 0);
  Step();
  // A disabled box keeps its identity; its contact ends with the next step and starts anew once it
  // is enabled.
  first.SetEnabled(false);
  EXPECT_THAT(Step(), ElementsAre(Event(Exit, 1, 2), Event(Exit, 2, 1)));
  first.SetEnabled(true);
  EXPECT_EQ(Step().size(), 4u);
}

TEST_F(ContactEvents, AreForTwoThatLookForEachOther) {
  struct Case {
    uint32_t belongsTo, collidesWith, otherBelongsTo, otherCollidesWith;
    BodyType type, otherType;
    bool meets;
  };
  using enum BodyType;
  // Both sides must look for a tag of the other, and one body must be dynamic. With {1, 1, 2, 1}
  // the first looks for 1 but the other belongs to 2, so they don't meet.
  for (const Case& c : std::initializer_list<Case>{
           {1, 2, 2, 1, KinematicBody, DynamicBody, true},
           {1, 2, 2, 1, StaticBody, DynamicBody, true},
           {1, 2, 2, 1, StaticBody, KinematicBody, false},
           {1, 2, 2, 1, KinematicBody, KinematicBody, false},
           {1, 2, 2, 2, DynamicBody, DynamicBody, false},
           {1, 1, 2, 1, DynamicBody, DynamicBody, false},
           {1, 0, 1, 1, DynamicBody, DynamicBody, false},
           {1u << 31, 1, 1, 1u << 31, DynamicBody, DynamicBody, true},
       }) {
    physics.Initialize();
    BoxCollider2D a, b;
    a.AddToWorld(physics, {}, {1, 1}, 0, c.belongsTo, c.collidesWith, c.type);
    b.AddToWorld(physics, {}, {1, 1}, 0, c.otherBelongsTo, c.otherCollidesWith, c.otherType);
    EXPECT_EQ(!Step().empty(), c.meets) << c.belongsTo << " " << c.otherBelongsTo;
    // The same tags, given later.
    a.SetBelongsTo(0);
    // Without tags the first box fits nobody. This step ends the contact, so a later meeting comes
    // from the tag given back.
    Step();
    a.SetBelongsTo(c.belongsTo);
    EXPECT_EQ(!Step().empty(), c.meets);
  }
}

TEST_F(ContactEvents, NobodyEntersWhileTheWorldIsStepping) {
  struct Intruder : IContactEventsBroadcaster {
    void Add(ContactEventType, uint32_t, uint32_t) override {
      // Add is called in the middle of a step, when joining must throw and leave the box outside.
      EXPECT_THROW(box.AddToWorld(physics, {}, {1, 1}, 0, 1, 1, BodyType::DynamicBody), std::logic_error);
      ++calls;
    }
    void BroadcastContactEvents() override {}
    void Dispose() override {}
    explicit Intruder(B2Physics2D& physics) : physics(physics) {}
    B2Physics2D& physics;
    BoxCollider2D box;
    int calls = 0;
  };
  const auto intruder = std::make_shared<Intruder>(physics);
  physics.contactEventsBroadcaster = intruder;
  Add(0, 0);
  Add(0, 0);
  physics.Simulate(0);
  EXPECT_EQ(intruder->calls, 4);
  EXPECT_FALSE(intruder->box.isInWorld());
}

TEST(PriorityQueue, HoldsEachPairOnce) {
  PriorityQueue queue;
  queue.Push({3, 1});
  queue.Push({2, 2});
  queue.Push({3, 1});
  queue.Push({1, 4});
  EXPECT_EQ(queue.Count(), 3);
  // Neither number alone decides the order, as {2, 2} comes before both {3, 1} and {1, 4}. A
  // smaller pair pushed later overtakes those that wait.
  EXPECT_EQ(queue.Pop(), (PriorityQueue::SortingPair{2, 2}));
  queue.Push({1, 1});
  EXPECT_EQ(queue.Pop(), (PriorityQueue::SortingPair{1, 1}));
  EXPECT_EQ(queue.Pop(), (PriorityQueue::SortingPair{3, 1}));
  EXPECT_EQ(queue.Pop(), (PriorityQueue::SortingPair{1, 4}));
  EXPECT_THROW(queue.Pop(), std::logic_error);
}

}  // namespace
}  // namespace zarn::CorvexPhysics
