/*
 * Ties components of the scene to boxes in the fixed-point world and brings contacts back to them.
 * AddToWorld puts the collider that the component holds into the world, and Of leads from such a
 * collider back to its owner, which Deliver needs for both partners of a contact. The methods here
 * that check isInWorld may be called before the box is added or after it is removed.
 */
#include "math/physics/b2_collider2d.h"

#include "engine/scene/game_object.h"
#include "math/physics/physics_utility.h"

namespace zarn::CorvexPhysics::Hybrid {

void B2Collider2D::AddToWorld(B2Physics2D& world, Fp2 position, Fp2 size, Fp rotateDegree,
                              Corvex::Dynamics::BodyType bodyType, PhysicsCategoryTags belongsTo,
                              PhysicsCategoryTags collidesWith) {
  // A reference into the world, so the broadcaster is made only if the world has none yet, and it
  // is there before the box is added.
  auto& broadcaster = world.contactEventsBroadcaster;
  if (!broadcaster) broadcaster = std::make_shared<ContactEventBroadcaster>(world);
  collider2D.offset = _offset;
  _belongsTo = belongsTo;
  _collidesWith = collidesWith;
  collider2D.AddToWorld(world, position, size, rotateDegree, belongsTo, collidesWith, bodyType);
}

void B2Collider2D::AddToWorld(const ScriptPhysics&, Fp2 position, Fp2 size, Fp rotateDegree, PhysicsCategoryTags belongsTo,
                              PhysicsCategoryTags collidesWith, int32_t bodyType) {
  // The world passed in is not used; the box goes into the shared one of PhysicsUtility.
  AddToWorld(PhysicsUtility::B2Physics2D, position, size, rotateDegree, static_cast<Corvex::Dynamics::BodyType>(bodyType),
             belongsTo, collidesWith);
}

void B2Collider2D::SetEnabled(bool isOn) {
  if (isInWorld()) collider2D.SetEnabled(isOn);
}

Corvex::B2Transform B2Collider2D::GetB2Transform() const {
  return isInWorld() ? collider2D.GetB2Transform() : Corvex::B2Transform{{}, {Fp(), Fp()}};
}

void B2Collider2D::SetB2Transform(Fp2 position, Fp rotateDegree) {
  if (isInWorld()) collider2D.SetB2Transform(position, rotateDegree);
}

void B2Collider2D::SetLinearVelocity(Fp2 velocity) {
  if (isInWorld()) collider2D.SetLinearVelocity(velocity);
}

void B2Collider2D::DestroyWithBoxes(Ptr<GameObject> object) {
  if (!object) return;
  for (const Ptr<B2Collider2D>& box : object->GetComponentsInChildren<B2Collider2D>(true)) box->RemoveFromWorld();
  NamedObject::Destroy(object);
}

Ptr<B2Collider2D> B2Collider2D::Of(const CorvexPhysics::BoxCollider2D* collider) {
  // The cast holds only as long as each collider in the world is a Collider with an owner; with
  // another kind of box its result would be undefined.
  return collider == nullptr ? nullptr : &static_cast<const Collider*>(collider)->owner;
}

OrderedMap<uint32_t, Ptr<B2Collider2D>> B2Collider2D::AllB2Collider2DInWorld() {
  OrderedMap<uint32_t, Ptr<B2Collider2D>> all;
  const B2Physics2D& world = PhysicsUtility::B2Physics2D;
  // Filled anew at each call, so boxes added later are missing from a map already taken.
  for (const uint32_t identity : world.Identities()) all[identity] = Of(world.Find(identity));
  return all;
}

void B2BoxCollider2D::SetSize(Fp2 newSize) {
  _size = newSize;
  collider2D.SetSize(newSize);
}

void ContactEventBroadcaster::Deliver(ContactEventType type, CorvexPhysics::BoxCollider2D& self,
                                      CorvexPhysics::BoxCollider2D& other) {
  const Ptr<B2Collider2D> receiver = B2Collider2D::Of(&self), partner = B2Collider2D::Of(&other);
  // Only the owner of self is told by this call, and a contact is dropped if either owner is gone.
  if (!receiver || !partner) return;
  receiver->Guarded([&] {
    switch (type) {
      case ContactEventType::Enter: return receiver->OnTriggerB2Enter2D(*partner);
      case ContactEventType::Stay: return receiver->OnTriggerB2Stay2D(*partner);
      case ContactEventType::Exit: return receiver->OnTriggerB2Exit2D(*partner);
    }
  });
}

}  // namespace zarn::CorvexPhysics::Hybrid
