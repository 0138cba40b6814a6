/*
 * Plays one random game in two worlds side by side and demands equal answers after each action,
 * then a fixed sum at the end. A seeded generator chooses between adding, removing, switching,
 * moving and resizing colliders, stepping and asking. Query results and contact events go into one
 * digest in the order they occur. The two games differ only in how much else they allocate.
 */
#include "fixed/world/physics_bench.h"

namespace zarn::CorvexPhysics {
namespace {

// Everything that a world answers, as one number.
class Digest {
 public:
  // The product makes the order of values count. Adding 1 keeps zeros from vanishing: a first
  // value of 0 turns the sum from 0 into 1.
  void Take(int64_t value) { sum = (sum ^ static_cast<uint64_t>(value)) * 0x100000001B3u + 1; }
  void Take(Fp2 v) { Take(v.x.value), Take(v.y.value); }
  void Take(const B2RaycastHit2D& hit) {
    Take(hit.worldIdentify), Take(hit.distance.value), Take(hit.fraction.value), Take(hit.normal), Take(hit.point);
  }
  uint64_t Sum() const { return sum; }

 private:
  uint64_t sum = 0;
};

// Plays a game that its seed decides. `padding` moves everything that it allocates to other addresses.
class Player {
 public:
  explicit Player(size_t padding) : padding(padding) {
    physics.contactEventsBroadcaster = std::make_shared<Listener>(*this);
    physics.Initialize();
  }

  uint64_t Play() {
    const uint32_t action = Draw(100);
    // Below 20 colliders it only adds, so the draws by size below never divide by zero. At 120 the
    // actions 0 to 2 remove a collider instead.
    if (colliders.size() < 20 || (action < 3 && colliders.size() < 120)) {
      Add();
    } else if (action < 5) {
      std::swap(colliders[Draw(colliders.size())], colliders.back());
      colliders.back()->RemoveFromWorld();
      colliders.pop_back();
    } else if (action < 8) {
      BoxCollider2D& box = *colliders[Draw(colliders.size())];
      box.SetEnabled(!box.GetEnabled());
    } else if (action < 60) {
      BoxCollider2D& box = *colliders[Draw(colliders.size())];
      if (Draw(4) == 0) box.SetSize(Size());
      // Drawn in a statement of its own, since C++ leaves the order of evaluating arguments open
      // and each draw moves the generator on.
      const Fp2 position = Position();
      box.SetB2Transform(position, Angle());
    } else if (action < 70) {
      physics.Simulate(0);
    } else {
      Query(action);
    }
    return digest.Sum();
  }

 private:
  struct Listener : ContactEventBroadcaster {
    explicit Listener(Player& player) : ContactEventBroadcaster(player.physics), player(player) {}
    void Deliver(ContactEventType type, BoxCollider2D& self, BoxCollider2D& other) override {
      player.digest.Take(static_cast<int>(type));
      player.digest.Take(self.WorldIdentify());
      player.digest.Take(other.WorldIdentify());
    }
    Player& player;
  };

  uint32_t Draw(size_t count) { return static_cast<uint32_t>(random() % count); }
  Fp2 Position() { return {Fp::RawFp(Draw(UINT32_MAX) * 20ll), Fp::RawFp(Draw(UINT32_MAX) * 20ll)}; }
  Fp2 Size() { return {Fp::RawFp(Draw(UINT32_MAX) * 4ll), Fp::RawFp(Draw(UINT32_MAX) * 4ll)}; }
  // Three draws of four give a box that isn't turned, the others whole degrees from 0 to 359.
  Fp Angle() { return Draw(4) ? 0 : static_cast<int>(Draw(360)); }

  void Add() {
    // With a padding of 3, blocks of 16, 48 and 80 bytes precede each collider. They are kept, so
    // their memory isn't used again.
    for (size_t i = 0; i < padding; ++i) ballast.push_back(std::make_unique<char[]>(16 + i * 32));
    colliders.push_back(std::make_unique<BoxCollider2D>());
    const auto type = static_cast<BodyType>(Draw(3));
    const uint32_t belongsTo = 1 + Draw(7), collidesWith = 1 + Draw(7);
    const Fp2 position = Position(), size = Size();
    colliders.back()->AddToWorld(physics, position, size, Angle(), belongsTo, collidesWith, type);
  }

  void Query(uint32_t kind) {
    const Fp distance = 8;
    const Fp2 from = Position(), size = Size();
    const Fp angle = Angle();
    const Fp2 direction = Draw(2) ? Fp2(0, -1) : Fp2(Fp::Sin(angle), Fp::Cos(angle));
    B2RaycastHit2D hits[6];
    uint32_t found[6];
    switch (kind % 5) {
      case 0: digest.Take(physics.Raycast(from, direction, distance, 3)); break;
      case 1: digest.Take(physics.BoxCast(from, size, angle, direction, distance, 3)); break;
      case 2: digest.Take(physics.OverlapBox(from, size, angle, 3) + physics.OverlapPoint(from, 7)); break;
      case 3:
        digest.Take(physics.RaycastNonAlloc(from, direction, hits, distance, 7));
        for (const B2RaycastHit2D& hit : hits) digest.Take(hit);
        break;
      case 4:
        digest.Take(physics.OverlapBoxNonAlloc(from, size, angle, found, 7));
        // Takes all six entries, whatever the count was. The array starts without values, so the
        // query has to clear the ones it doesn't fill.
        for (const uint32_t identity : found) digest.Take(identity);
        break;
    }
  }

  const size_t padding;
  std::mt19937 random{11};
  Digest digest;
  B2Physics2D physics;
  std::vector<std::unique_ptr<BoxCollider2D>> colliders;
  std::vector<std::unique_ptr<char[]>> ballast;
};

TEST(Determinism, EqualCallsGetEqualAnswersAtAnyAddress) {
  Player first(0), second(3);
  uint64_t answers = 0;
  for (int i = 0; i < 100'000; ++i) ASSERT_EQ(answers = first.Play(), second.Play()) << i;
  // On any machine. A change here means that clients of both versions can't play together.
  EXPECT_EQ(answers, 4776256758872561663u);
}

}  // namespace
}  // namespace zarn::CorvexPhysics
