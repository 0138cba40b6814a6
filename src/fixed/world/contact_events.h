#pragma once

#include <cstdint>
#include <vector>

#include "fixed/world/contact_manager.h"

namespace zarn {
namespace CorvexPhysics {

class B2Physics2D;
class BoxCollider2D;

enum class ContactEventType { Enter = 0, Stay = 1, Exit = 2 };

// Takes the contact events of a step, each in both directions, and delivers them later.
class IContactEventsBroadcaster {
 public:
  virtual ~IContactEventsBroadcaster() = default;
  virtual void Add(ContactEventType type, uint32_t colliderA, uint32_t colliderB) = 0;
  virtual void BroadcastContactEvents() = 0;
  virtual void Dispose() = 0;  // drops what waits
};

// Pairs of identities, each once. They come out in an order that depends on nothing else.
class PriorityQueue {
 public:
  struct SortingPair {
    uint32_t ColliderIndex1, ColliderIndex2;

    friend bool operator==(SortingPair, SortingPair) = default;
    friend bool operator<(SortingPair a, SortingPair b) {
      const uint32_t sumA = a.ColliderIndex1 + a.ColliderIndex2, sumB = b.ColliderIndex1 + b.ColliderIndex2;
      return sumA != sumB ? sumA < sumB : a.ColliderIndex1 < b.ColliderIndex1;
    }
  };

  void Push(SortingPair pair);
  SortingPair Pop();  // the smallest; std::logic_error when there is none
  int Count();
  void Clear() { pairs.clear(); }

 private:
  void Sort();

  std::vector<SortingPair> pairs;  // the smallest last, once sorted
  bool isSorted = true;
};

// Delivers the events of a world: first all Enter, then Stay, then Exit. Receivers may add, move and remove
// colliders, or dispose the world.
class ContactEventBroadcaster : public IContactEventsBroadcaster {
 public:
  explicit ContactEventBroadcaster(B2Physics2D& physics) : physics(physics) {}

  void Add(ContactEventType type, uint32_t colliderA, uint32_t colliderB) override;
  void BroadcastContactEvents() override;
  void Dispose() override;

 protected:
  // Only while both are in the world.
  virtual void Deliver(ContactEventType type, BoxCollider2D& self, BoxCollider2D& other) = 0;

 private:
  B2Physics2D& physics;
  PriorityQueue queues[3];  // by type
};

// Turns what the contacts of a world do into events between identities.
class B2ContactListener : public Corvex::Dynamics::IContactListener {
 public:
  explicit B2ContactListener(B2Physics2D& physics) : physics(physics) {}

  void BeginContact(const Corvex::Dynamics::Contact& contact) override { Emit(ContactEventType::Enter, contact); }
  void EndContact(const Corvex::Dynamics::Contact& contact) override { Emit(ContactEventType::Exit, contact); }
  void PreSolve(const Corvex::Dynamics::Contact& contact, const Corvex::Manifold&) override {
    Emit(ContactEventType::Stay, contact);
  }

 private:
  void Emit(ContactEventType type, const Corvex::Dynamics::Contact& contact);

  B2Physics2D& physics;
};

}  // namespace CorvexPhysics
}  // namespace zarn
