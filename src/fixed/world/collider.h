#pragma once

#include "fixed/category_tags.h"
#include "fixed/world/body.h"

namespace zarn {
namespace CorvexPhysics {

class B2Physics2D;

// A box of the game. It takes part in a world between AddToWorld and RemoveFromWorld, or until the world is
// disposed. What needs a world throws std::logic_error outside.
class BoxCollider2D {
 public:
  BoxCollider2D() = default;
  BoxCollider2D(const BoxCollider2D&) = delete;
  ~BoxCollider2D();  // leaves the world; its partners hear nothing of it

  Fp2 offset;  // of the centre from the position at which it is added

  // Gets a new identity each time. Two colliders meet when each belongs to what the other collides with and
  // one of them is dynamic.
  void AddToWorld(B2Physics2D& physics, Fp2 position, Fp2 size, Fp rotateDegree, PhysicsCategoryTags belongsTo,
                  PhysicsCategoryTags collidesWith, Corvex::Dynamics::BodyType bodyType);
  // Partners hear of it before this returns, and still find the collider in the world.
  void RemoveFromWorld();
  bool isInWorld() const { return body != nullptr; }
  uint32_t WorldIdentify() const { return body ? body->UserData : 0; }

  void SetBelongsTo(PhysicsCategoryTags tags);
  void SetCollidesWith(PhysicsCategoryTags tags);
  Fp2 size() const { return ownSize; }
  void SetSize(Fp2 size);  // queries see it after the next move

  Corvex::AABB bounds() const;
  const Corvex::B2Transform& GetB2Transform() const { return InWorld().GetB2Transform(); }
  void SetB2Transform(Fp2 position, Fp rotateDegree);  // of the centre, without the offset
  bool GetEnabled() const { return InWorld().IsEnabled(); }
  void SetEnabled(bool enabled) { InWorld().SetEnabled(enabled); }
  void SetLinearVelocity(Fp2 velocity) { InWorld().LinearVelocity = velocity; }
  bool OverlapPoint(Fp3 point) const;

 private:
  friend class B2Physics2D;

  Corvex::Body& InWorld() const;

  Fp2 ownSize;
  B2Physics2D* physics = nullptr;
  Corvex::Body* body = nullptr;
};

}  // namespace CorvexPhysics
}  // namespace zarn
