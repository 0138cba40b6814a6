#pragma once

#include "engine/core/ordered_map.h"
#include "engine/scene/component.h"
#include "fixed/world/physics.h"

namespace zarn::CorvexPhysics {
class ScriptPhysics;
}

namespace zarn::CorvexPhysics::Hybrid {

// Lets an object of the scene take part in the fixed-point world of online battles, as a box. Nothing else
// adds colliders to that world.
class B2Collider2D : public Component {
 public:
  // With all categories, unless some are told. What needs a world does nothing outside.
  HIDDEN void AddToWorld(B2Physics2D& world, Fp2 position, Fp2 size, Fp rotateDegree, Corvex::Dynamics::BodyType bodyType,
                         PhysicsCategoryTags belongsTo = Everything, PhysicsCategoryTags collidesWith = Everything);
  void AddToWorld(const ScriptPhysics& world, Fp2 position, Fp2 size, Fp rotateDegree, PhysicsCategoryTags belongsTo,
                  PhysicsCategoryTags collidesWith, int32_t bodyType);
  void RemoveFromWorld() { collider2D.RemoveFromWorld(); }
  PROPERTY bool isInWorld() const { return collider2D.isInWorld(); }
  PROPERTY uint32_t WorldIdentify() const { return collider2D.WorldIdentify(); }

  PROPERTY Fp2 offset() const { return _offset; }
  void SetOffset(Fp2 newOffset) { _offset = newOffset; }  // counts when it is added
  // As last given.
  PROPERTY PhysicsCategoryTags belongsTo() const { return _belongsTo; }
  void SetBelongsTo(PhysicsCategoryTags categories) { collider2D.SetBelongsTo(_belongsTo = categories); }
  PROPERTY PhysicsCategoryTags collidesWith() const { return _collidesWith; }
  void SetCollidesWith(PhysicsCategoryTags categories) { collider2D.SetCollidesWith(_collidesWith = categories); }

  HIDDEN Fp2 WorldSize() const { return collider2D.size(); }
  PROPERTY Corvex::AABB bounds() const { return collider2D.bounds(); }
  bool GetEnabled() const { return isInWorld() && collider2D.GetEnabled(); }
  void SetEnabled(bool isOn);  // the box in that world, not the component
  Corvex::B2Transform GetB2Transform() const;
  void SetB2Transform(Fp2 position, Fp rotateDegree);
  void SetLinearVelocity(Fp2 velocity);
  bool OverlapPoint(Fp3 point) const { return isInWorld() && collider2D.OverlapPoint(point); }

  HIDDEN virtual void OnTriggerB2Enter2D(B2Collider2D&) {}
  HIDDEN virtual void OnTriggerB2Stay2D(B2Collider2D&) {}
  HIDDEN virtual void OnTriggerB2Exit2D(B2Collider2D&) {}

  // What is destroyed stays until the end of the picture. The steps of a battle know no pictures, so its boxes leave the
  // world at once.
  HIDDEN static void DestroyWithBoxes(Ptr<GameObject> object);
  HIDDEN static Ptr<B2Collider2D> Of(
      const CorvexPhysics::BoxCollider2D* collider);  // null for none, and once it is destroyed
  PROPERTY static OrderedMap<uint32_t, Ptr<B2Collider2D>> AllB2Collider2DInWorld();  // by identity

  Fp2 _offset;

 protected:
  struct Collider : CorvexPhysics::BoxCollider2D {
    explicit Collider(B2Collider2D& owner) : owner(owner) {}
    B2Collider2D& owner;
  };
  Collider collider2D{*this};

 private:
  PhysicsCategoryTags _belongsTo, _collidesWith;
};

class B2BoxCollider2D : public B2Collider2D {
 public:
  Fp2 _size;

  PROPERTY Fp2 size() const { return _size; }
  void SetSize(Fp2 newSize);

  using B2Collider2D::AddToWorld;
  HIDDEN void AddToWorld(B2Physics2D& world, Fp2 position, Fp rotateDegree, Corvex::Dynamics::BodyType bodyType) {
    AddToWorld(world, position, _size, rotateDegree, bodyType);
  }
  void AddToWorld(const ScriptPhysics& world, Fp2 position, Fp rotateDegree, int32_t bodyType) {
    AddToWorld(world, position, _size, rotateDegree, bodyType);
  }
  void AddToWorld(const ScriptPhysics& world, Fp2 position, Fp2 size, Fp rotateDegree, int32_t bodyType) {
    AddToWorld(world, position, size, rotateDegree, Everything, Everything, bodyType);
  }
  void AddToWorld(const ScriptPhysics& world, Fp2 position, Fp2 size, Fp rotateDegree, int32_t belongsTo,
                  int32_t collidesWith, int32_t bodyType) {
    AddToWorld(world, position, size, rotateDegree, PhysicsCategoryTags(belongsTo), PhysicsCategoryTags(collidesWith),
               bodyType);
  }
};

// Tells the components what their colliders touch.
class ContactEventBroadcaster : public CorvexPhysics::ContactEventBroadcaster {
 public:
  using CorvexPhysics::ContactEventBroadcaster::ContactEventBroadcaster;

 protected:
  void Deliver(ContactEventType type, CorvexPhysics::BoxCollider2D& self, CorvexPhysics::BoxCollider2D& other) override;
};

}  // namespace zarn::CorvexPhysics::Hybrid
