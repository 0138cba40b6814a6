/*
 * Collects contact events as pairs of identities and hands them out later in a repeatable order.
 * The listener queues each contact in both directions, and the broadcaster empties one queue per
 * type, looking the colliders up only at delivery.
 */
#include "fixed/world/contact_events.h"

#include <algorithm>
#include <stdexcept>

#include "fixed/world/physics.h"

namespace zarn::CorvexPhysics {

void PriorityQueue::Push(SortingPair pair) {
  // Sorting waits for the next Count or Pop, so a run of pushes costs one sort. Duplicates stay
  // until then.
  pairs.push_back(pair);
  isSorted = false;
}

PriorityQueue::SortingPair PriorityQueue::Pop() {
  if (pairs.empty()) throw std::logic_error("Cannot pop from an empty PriorityQueue.");
  Sort();
  const SortingPair smallest = pairs.back();
  pairs.pop_back();
  return smallest;
}

int PriorityQueue::Count() {
  Sort();
  return static_cast<int>(pairs.size());
}

void PriorityQueue::Sort() {
  if (isSorted) return;
  // Reverse iterators put the largest first, so Pop takes the smallest cheaply from the back. Sums
  // decide before first identities: (1, 4), (2, 3), (7, 1) come out in this order. Equal pairs end
  // up side by side, as unique needs.
  std::sort(pairs.rbegin(), pairs.rend());
  pairs.erase(std::unique(pairs.begin(), pairs.end()), pairs.end());
  isSorted = true;
}

void ContactEventBroadcaster::Add(ContactEventType type, uint32_t colliderA, uint32_t colliderB) {
  queues[static_cast<int>(type)].Push({colliderA, colliderB});
}

void ContactEventBroadcaster::BroadcastContactEvents() {
  for (const auto type : {ContactEventType::Enter, ContactEventType::Stay, ContactEventType::Exit}) {
    PriorityQueue& queue = queues[static_cast<int>(type)];
    // A receiver may remove a collider, which comes here again: nothing is held across the call.
    while (queue.Count() > 0) {
      const auto [first, second] = queue.Pop();
      // Either one may have left the world since the event was queued; such a pair is dropped.
      BoxCollider2D *self = physics.Find(first), *other = physics.Find(second);
      if (self && other) Deliver(type, *self, *other);
    }
  }
}

void ContactEventBroadcaster::Dispose() {
  for (PriorityQueue& queue : queues) queue.Clear();
}

void B2ContactListener::Emit(ContactEventType type, const Corvex::Dynamics::Contact& contact) {
  IContactEventsBroadcaster* const broadcaster = physics.contactEventsBroadcaster.get();
  if (!broadcaster) return;
  const uint32_t a = contact.BodyA.UserData, b = contact.BodyB.UserData;
  broadcaster->Add(type, a, b);
  broadcaster->Add(type, b, a);
}

}  // namespace zarn::CorvexPhysics
