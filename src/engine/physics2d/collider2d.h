#pragma once

#include "engine/scene/component.h"
#include "engine/scene/vectors.h"

namespace zarn {

namespace Corvex::Dynamics {
class Body;
}

// A box that queries find while it is enabled on an active object. It turns, moves and grows with its object:
// queries see each change at once. Every collider is such a box.
class Collider2D : public Component {
 public:
  Vector2 offset;  // of its centre, and its size, before the object's own scale
  Vector2 size{1, 1};
  bool isTrigger = false;

  // These answer for disabled ones too.
  PROPERTY Bounds bounds() const;
  bool OverlapPoint(Vector2 point) const;  // edges belong to it
  Vector2 ClosestPoint(Vector2 point) const;  // the point itself when it lies inside
  bool IsTouching(Ptr<Collider2D> other) const;

  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  friend class Space;

  struct Placement {
    uint32_t transformChanges = 0;
    Rect box;  // offset and size
    bool operator==(const Placement&) const = default;
  };

  static inline uint32_t created = 0;

  const uint32_t number = ++created;  // decides between what is equal otherwise
  Corvex::Dynamics::Body* body = nullptr;  // while queries find it
  Placement placement;  // of the body
};

class BoxCollider2D final : public Collider2D {};

}  // namespace zarn
