/*
 * Runs the fixed-point tree and the one of Box2D through the same 20'000 random insertions, moves
 * and removals. After each it compares the proxies that a query reports, in their order, and the
 * height of the trees. Both get the same small whole corners, scaled for their own number type.
 */
#include "fixed/world/dynamic_tree.h"

#include <box2d/b2_dynamic_tree.h>
#include <gmock/gmock.h>

#include <cmath>
#include <random>

#include "fixed/world/world.h"

namespace zarn::Corvex::Collision {
namespace {

// Corners in units so large that Box2D's own margin around boxes vanishes in its rounding, and everything
// else is exact.
struct Corners {
  int left, bottom, right, top;

  AABB Fixed() const { return {{Scale(left), Scale(bottom)}, {Scale(right), Scale(top)}}; }
  b2AABB Float() const {
    b2AABB box;
    box.lowerBound.Set(std::ldexp(left, 24), std::ldexp(bottom, 24));
    box.upperBound.Set(std::ldexp(right, 24), std::ldexp(top, 24));
    return box;
  }
  // Widened before the shift, because the largest corner, 1000 + 90 = 1090, shifted by 30 doesn't
  // fit into 32 bits.
  static Fp Scale(int value) { return Fp::RawFp(int64_t{value} << 30); }
};

struct Collected {
  bool QueryCallback(int proxy) {
    proxies.push_back(proxy);
    return true;
  }
  std::vector<int> proxies;
};

// The order of answers is part of what callers see, so the tree must be the published one to the last rotation.
TEST(DynamicTree, AnswersInTheOrderOfBox2D) {
  std::mt19937 random(3);
  const auto draw = [&](int from, int count) { return from + static_cast<int>(random() % count); };
  const auto drawBox = [&] {
    // Starts at 1, because a corner at 0 stays 0 when scaled, and a margin beside it wouldn't be
    // rounded away.
    const int left = draw(1, 1000), bottom = draw(1, 1000);
    return Corners{left, bottom, left + draw(1, 90), bottom + draw(1, 90)};
  };
  Dynamics::World world;
  Body* const body = world.CreateBody({});
  DynamicTree tree;
  b2DynamicTree published;
  std::vector<int> proxies;
  for (int i = 0; i < 20'000; ++i) {
    const Corners box = drawBox();
    const int action = draw(0, 10);
    // Keeps between 2 and 300 proxies; at 300 the actions 0 and 1 remove one.
    if (proxies.size() < 3 || (action < 2 && proxies.size() < 300)) {
      proxies.push_back(tree.CreateProxy(box.Fixed(), *body));
      // Numbers of destroyed proxies must be handed out again in the same order too.
      ASSERT_EQ(proxies.back(), published.CreateProxy(box.Float(), nullptr));
    } else if (action < 3) {
      std::swap(proxies[draw(0, proxies.size())], proxies.back());
      tree.DestroyProxy(proxies.back());
      published.DestroyProxy(proxies.back());
      proxies.pop_back();
    } else {
      const int proxy = proxies[draw(0, proxies.size())];
      tree.MoveProxy(proxy, box.Fixed());
      published.MoveProxy(proxy, box.Float(), b2Vec2_zero);
    }
    const Corners area{draw(1, 500), draw(1, 500), draw(501, 500), draw(501, 500)};
    Collected found, expected;
    tree.Query(area.Fixed(), [&](int proxy) { return found.QueryCallback(proxy); });
    published.Query(&expected, area.Float());
    ASSERT_EQ(found.proxies, expected.proxies) << i;
    ASSERT_EQ(tree.Height(), published.GetHeight());
  }
}

}  // namespace
}  // namespace zarn::Corvex::Collision
