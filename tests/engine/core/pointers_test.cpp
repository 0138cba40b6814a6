/*
 * Checks pointers that read as null once their target's life has ended, and the delegates and
 * events that work with such objects. Clearing the Own ends the life; a Ref still keeps the
 * storage, a Ptr does not give access any more.
 */
#include "engine/core/pointers.h"

#include <gtest/gtest.h>

#include <random>
#include <vector>

#include "engine/core/event.h"

using namespace zarn;

namespace {

struct Node : Object {
  Ptr<Node> other;
  Ref<Node> kept;
  int value = 7;
  int Twice(int x) { return 2 * x + value; }
};

TEST(Pointers, ReadNullOnceTheTargetsLifeHasEnded) {
  Own<Node> owner = MakeOwn<Node>();
  Ptr<Node> weak = owner;
  Ref<Node> held = owner;
  EXPECT_EQ(weak, owner);
  owner = nullptr;
  EXPECT_FALSE(weak);
  EXPECT_FALSE(held);
  EXPECT_EQ(weak, nullptr);
  EXPECT_EQ(held->value, 7) << "a running task may finish on the storage";
  EXPECT_THROW(weak->value = 1, NullReferenceError);
  EXPECT_THROW(Ref<Node>()->value = 1, NullReferenceError);
}

TEST(Pointers, WorkForObjectsOnTheStackInListsAndInOthers) {
  Ptr<Node> weak;
  {
    std::vector<Node> list(3);
    // No Own is involved here: the destructor of the list element is what turns weak to null.
    weak = &list[1];
    EXPECT_EQ(weak->value, 7);
    Node copy = list[1];
    EXPECT_NE(weak, &copy);
  }
  EXPECT_FALSE(weak);
}

TEST(Pointers, StayRightThroughRandomCreationLinkingAndDestruction) {
  std::mt19937 random(1);
  std::vector<Own<Node>> nodes(200);
  std::vector<Node*> born(nodes.size());
  std::vector<std::pair<Ptr<Node>, size_t>> links;
  // Goes up with each birth or death in a slot. A link is alive exactly while the number still
  // equals the one noted in linkedLife at the same index.
  std::vector<int> lives(nodes.size());
  std::vector<int> linkedLife;
  for (int step = 0; step < 100'000; ++step) {
    const size_t i = random() % nodes.size();
    switch (random() % 3) {
      case 0:
        // Replacing a living node is a death and a birth in one, and a single step is enough to
        // make older links count as dead.
        nodes[i] = MakeOwn<Node>();
        ++lives[i];
        break;
      case 1:
        if (nodes[i]) ++lives[i];
        nodes[i] = nullptr;
        break;
      default:
        // Leaves only the switch, so the check of a random link below still runs.
        if (!nodes[i]) break;
        if (links.size() > 500) {
          links.clear();
          linkedLife.clear();
        }
        links.emplace_back(nodes[i], i);
        linkedLife.push_back(lives[i]);
        // Only towards the end of the list: a circle would keep itself alive.
        if (i + 1 < nodes.size()) nodes[i]->kept = nodes[i + 1 + random() % (nodes.size() - i - 1)];
    }
    if (links.empty()) continue;
    const size_t k = random() % links.size();
    const bool alive = lives[links[k].second] == linkedLife[k];
    ASSERT_EQ(static_cast<bool>(links[k].first), alive);
    if (alive) ASSERT_EQ(links[k].first->value, 7);
  }
  for (auto& node : nodes)
    if (node) node->kept = nullptr;
}

TEST(Delegates, AreEqualWhenMadeFromTheSameOwnerAndMethod) {
  Node a, b;
  using Call = Delegate<int(int)>;
  EXPECT_EQ(Call(&a, &Node::Twice), Call(&a, &Node::Twice));
  EXPECT_FALSE(Call(&a, &Node::Twice) == Call(&b, &Node::Twice));
  Call lambda = [](int x) { return x; };
  EXPECT_EQ(lambda, Call(lambda));
  EXPECT_EQ(Call(&a, &Node::Twice)(4), 15);
}

TEST(Events, WalkASnapshotAndSkipTheDead) {
  Event<int> event;
  std::vector<int> log;
  Own<Node> owner = MakeOwn<Node>();
  Event<int>::Listener second, first = [&](int x) {
    log.push_back(x);
    event.Remove(first);
    // Takes out one of the two entries of second. This round still logs 10 twice, because Raise
    // walks the list as it was at the start; the next logs 20 once.
    event.Remove(second);
  };
  second = [&](int x) { log.push_back(10 * x); };
  event.Add(first);
  event.Add(second);
  event.Add(second);
  // Bound to owner, so it is skipped once owner is gone, and -1 never reaches the log.
  event.Add({owner.Get(), [&](int) { log.push_back(-1); }});
  owner = nullptr;
  event.Raise(1);
  EXPECT_EQ(log, (std::vector{1, 10, 10}));
  event.Raise(2);
  EXPECT_EQ(log, (std::vector{1, 10, 10, 20}));
}

}  // namespace
