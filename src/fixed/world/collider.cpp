/*
 * Ties a game box to its body in a physics world, turning full sizes and degrees into half extents
 * and radians. The body pointer doubles as the sign of membership: setters for tags and size
 * tolerate its absence, while the rest go through InWorld and throw.
 */
#include "fixed/world/collider.h"

#include <stdexcept>

#include "fixed/world/physics.h"

namespace zarn::CorvexPhysics {

BoxCollider2D::~BoxCollider2D() {
  if (body) physics->Forget(*this);
}

void BoxCollider2D::AddToWorld(B2Physics2D& newPhysics, Fp2 position, Fp2 size, Fp rotateDegree,
                               PhysicsCategoryTags belongsTo, PhysicsCategoryTags collidesWith,
                               Corvex::Dynamics::BodyType bodyType) {
  // A second body would leave the first without an owner, so a collider has to be removed before
  // it is added again.
  if (body) throw std::logic_error("The collider is in a world already.");
  const Fp2 extents = size * Fp::Point5;
  // The offset is added unturned. A size of (2, 1) becomes extents of (1, 0.5).
  body = newPhysics.Add(*this, {position + offset,
                                rotateDegree * Fp::PiOver180,
                                bodyType,
                                Corvex::PolygonShape(extents.x, extents.y),
                                {belongsTo, collidesWith}});
  physics = &newPhysics;
  ownSize = size;
}

void BoxCollider2D::RemoveFromWorld() {
  if (body) physics->Remove(WorldIdentify());
}

Corvex::Body& BoxCollider2D::InWorld() const {
  if (body) return *body;
  throw std::logic_error("The (BoxCollider2D) should AddToWorld before calling any physics function!");
}

void BoxCollider2D::SetBelongsTo(PhysicsCategoryTags tags) {
  // The filter is set as a whole, so the other half is read back. Outside a world the tags are
  // dropped, not stored.
  if (body) body->SetFilter({tags, body->Filter().MaskBits});
}

void BoxCollider2D::SetCollidesWith(PhysicsCategoryTags tags) {
  if (body) body->SetFilter({body->Filter().CategoryBits, tags});
}

void BoxCollider2D::SetSize(Fp2 size) {
  // The size is kept even outside a world, but the next AddToWorld replaces it with its own
  // argument.
  ownSize = size;
  const Fp2 extents = size * Fp::Point5;
  if (body) body->SetShape({extents.x, extents.y});
}

Corvex::AABB BoxCollider2D::bounds() const { return InWorld().Shape().ComputeAABB(InWorld().GetB2Transform()); }

void BoxCollider2D::SetB2Transform(Fp2 position, Fp rotateDegree) {
  InWorld().SetB2Transform(position, rotateDegree * Fp::PiOver180);
}

bool BoxCollider2D::OverlapPoint(Fp3 point) const {
  return InWorld().Shape().TestPoint(InWorld().GetB2Transform(), {point.x, point.y});
}

}  // namespace zarn::CorvexPhysics
