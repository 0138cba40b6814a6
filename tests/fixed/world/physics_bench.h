/*
 * Gives tests a world to fill, a log of the contact events it sends and a hook that acts while one
 * is delivered. The constructor installs the recorder before it initializes the world. Add or
 * Place then puts boxes in, and Step empties the log, advances the world and hands the log over.
 */
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <deque>
#include <functional>
#include <random>

#include "fixed/world/physics.h"

namespace zarn::CorvexPhysics {

using Corvex::Dynamics::BodyType;

inline void PrintTo(const B2RaycastHit2D& hit, std::ostream* out) {
  *out << "collider " << hit.worldIdentify << " at " << static_cast<double>(hit.distance) << ", normal "
       << static_cast<double>(hit.normal.x) << " " << static_cast<double>(hit.normal.y) << ", point "
       << static_cast<double>(hit.point.x) << " " << static_cast<double>(hit.point.y);
}

// A world, its colliders and a log of the events.
class PhysicsBench : public testing::Test {
 protected:
  using Event = std::tuple<ContactEventType, uint32_t, uint32_t>;
  static constexpr ContactEventType Enter = ContactEventType::Enter, Stay = ContactEventType::Stay,
                                    Exit = ContactEventType::Exit;

  struct Recorder : ContactEventBroadcaster {
    explicit Recorder(PhysicsBench& bench) : ContactEventBroadcaster(bench.physics), bench(bench) {}
    void Deliver(ContactEventType type, BoxCollider2D& self, BoxCollider2D& other) override {
      // Logged before the hook runs, so the identities are read before the hook can remove either
      // collider.
      bench.events.emplace_back(type, self.WorldIdentify(), other.WorldIdentify());
      if (bench.onEvent) bench.onEvent(type, self, other);
    }
    PhysicsBench& bench;
  };

  PhysicsBench() {
    physics.contactEventsBroadcaster = std::make_shared<Recorder>(*this);
    physics.Initialize();
  }

  BoxCollider2D& Add(double x, double y, double width = 1, double height = 1, BodyType type = BodyType::DynamicBody) {
    BoxCollider2D& box = boxes.emplace_back();
    Place(box, x, y, width, height, type);
    return box;
  }
  void Place(BoxCollider2D& box, double x, double y, double width = 1, double height = 1,
             BodyType type = BodyType::DynamicBody) {
    box.AddToWorld(physics, {Fp(x), Fp(y)}, {Fp(width), Fp(height)}, 0, Everything, Everything, type);
  }
  // What a step reports.
  std::vector<Event> Step() {
    // Drops what was sent between steps, such as the Exits of a removed collider.
    events.clear();
    physics.Simulate(Fp::Point01);
    return std::exchange(events, {});
  }

  B2Physics2D physics;
  // A deque leaves its elements where they are when one is added or removed at the end, so
  // references from Add stay valid.
  std::deque<BoxCollider2D> boxes;
  std::vector<Event> events;
  std::function<void(ContactEventType, BoxCollider2D&, BoxCollider2D&)> onEvent;
};

}  // namespace zarn::CorvexPhysics
