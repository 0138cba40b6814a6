#pragma once

#include <span>
#include <unordered_map>

#include "fixed/world/collider.h"
#include "fixed/world/contact_events.h"
#include "fixed/world/world.h"

namespace zarn {
namespace CorvexPhysics {

struct B2RaycastHit2D {
  uint32_t worldIdentify = 0;  // of the collider; 0 when nothing was hit
  Fp distance;
  Fp2 normal, point;
  Fp fraction;         // of the whole way
  int iterations = 0;  // that a box cast took

  explicit operator bool() const { return worldIdentify != 0; }
};

// The collision world of a battle. It holds colliders between Initialize and Dispose; outside, queries find
// nothing.
//
// Queries take the categories to look for and those that a collider must collide with. They name colliders by
// identity. Angles are in degrees, directions have length 1, and what only touches counts as hit.
class B2Physics2D {
 public:
  B2Physics2D() = default;
  B2Physics2D(const B2Physics2D&) = delete;
  ~B2Physics2D() { Dispose(); }

  std::shared_ptr<IContactEventsBroadcaster> contactEventsBroadcaster;

  void Initialize();
  void Dispose();  // takes all colliders out and forgets their events
  bool Initialized() const { return world != nullptr; }
  // Identities begin anew, in the order that they had, as if all colliders had just come into an empty world. Contacts end,
  // and begin again with the next step.
  void AddAllAnew();
  // Finds out what touches what by now, and delivers the events. False without a world.
  bool Simulate(Fp step);

  // Null when there is none, or no longer.
  BoxCollider2D* Find(uint32_t worldIdentify) const;
  std::vector<uint32_t> Identities() const;  // in the order in which the colliders were added

  // The nearest. A ray never hits what it starts in.
  B2RaycastHit2D Raycast(Fp2 origin, Fp2 direction, Fp distance, PhysicsCategoryTags collidesWith,
                         PhysicsCategoryTags belongsTo = Everything) const;
  // As many as there is room for, in the order in which the search meets them. Clears the rest.
  int RaycastNonAlloc(Fp2 origin, Fp2 direction, std::span<B2RaycastHit2D> results, Fp distance,
                      PhysicsCategoryTags collidesWith, PhysicsCategoryTags belongsTo = Everything) const;

  // The nearest; of equal ones the collider that was added last. A box hits what it starts in at distance 0.
  B2RaycastHit2D BoxCast(Fp2 origin, Fp2 size, Fp angle, Fp2 direction, Fp distance, PhysicsCategoryTags collidesWith,
                         PhysicsCategoryTags belongsTo = Everything) const;
  // In the order in which the colliders were added; the first ones when there are too many.
  int BoxCastNonAlloc(Fp2 origin, Fp2 size, Fp angle, Fp2 direction, std::span<B2RaycastHit2D> results, Fp distance,
                      PhysicsCategoryTags collidesWith, PhysicsCategoryTags belongsTo = Everything) const;

  // Any one of them; 0 for none.
  uint32_t OverlapPoint(Fp2 point, PhysicsCategoryTags collidesWith, PhysicsCategoryTags belongsTo = Everything) const;
  uint32_t OverlapBox(Fp2 point, Fp2 size, Fp angle, PhysicsCategoryTags collidesWith,
                      PhysicsCategoryTags belongsTo = Everything) const;
  int OverlapBoxNonAlloc(Fp2 point, Fp2 size, Fp angle, std::span<uint32_t> results, PhysicsCategoryTags collidesWith,
                         PhysicsCategoryTags belongsTo = Everything) const;

 private:
  friend class BoxCollider2D;

  Corvex::Body* Add(BoxCollider2D& collider, Corvex::Dynamics::BodyDef definition);
  void Remove(uint32_t worldIdentify);
  void Forget(BoxCollider2D& collider);

  std::unique_ptr<Corvex::World> world;
  B2ContactListener listener{*this};
  std::unordered_map<uint32_t, BoxCollider2D*> colliders;
  uint32_t lastIdentity = 0;
};

}  // namespace CorvexPhysics
}  // namespace zarn
