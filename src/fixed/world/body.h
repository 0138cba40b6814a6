#pragma once

#include "fixed/world/dynamic_tree.h"
#include "fixed/world/polygon_shape.h"

namespace zarn::Corvex {
namespace Dynamics {

class World;
struct Contact;

// Two bodies form a contact only when one of them is dynamic.
enum class BodyType { StaticBody = 0, KinematicBody = 1, DynamicBody = 2 };

// Two boxes meet when each one's mask has a bit of the other's category. Within a group its sign decides alone.
struct Filter {
  uint32_t CategoryBits = 1;
  uint32_t MaskBits = UINT32_MAX;
  int16_t GroupIndex = 0;

  bool ShouldCollide(const Filter& other) const {
    if (GroupIndex != 0 && GroupIndex == other.GroupIndex) return GroupIndex > 0;
    return (MaskBits & other.CategoryBits) && (CategoryBits & other.MaskBits);
  }
  friend bool operator==(const Filter&, const Filter&) = default;
};

struct BodyDef {
  Fp2 Position;
  Fp Angle;  // radians
  Dynamics::BodyType BodyType = BodyType::StaticBody;
  PolygonShape Shape;
  Dynamics::Filter Filter;
  uint32_t UserData = 0;
  bool IsSensor = false;  // overlaps others without points of contact
};

// A box of a world. It moves when somebody moves it, never by itself.
class Body {
 public:
  Body(World& world, const BodyDef& definition);
  BodyDef Definition() const { return {transform.Position, angle, BodyType, shape, filter, UserData, IsSensor}; }

  const uint32_t UserData;
  const Dynamics::BodyType BodyType;
  const bool IsSensor;

  Fp2 LinearVelocity;  // kept for its owner: nothing moves by it

  const B2Transform& GetB2Transform() const { return transform; }
  void SetB2Transform(Fp2 position, Fp angle);  // nothing while the world is locked

  const PolygonShape& Shape() const { return shape; }
  void SetShape(const PolygonShape& newShape) { shape = newShape; }  // found there from its next move on

  const Dynamics::Filter& Filter() const { return filter; }
  void SetFilter(const Dynamics::Filter& newFilter);

  // A disabled body has no contacts, and no query finds it.
  bool IsEnabled() const { return proxy != DynamicTree::NullNode; }
  void SetEnabled(bool enabled);

 private:
  friend class World;
  friend class ContactManager;

  World& world;
  B2Transform transform;
  Fp angle;  // that the rotation was made from
  PolygonShape shape;
  Dynamics::Filter filter;
  int proxy = DynamicTree::NullNode;
  std::vector<Contact*> contacts;
};

}  // namespace Dynamics
using Dynamics::Body;
}  // namespace zarn::Corvex
