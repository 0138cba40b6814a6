#pragma once

#include "engine/scene/component.h"
#include "engine/scene/transform.h"
#include "engine/scene/vectors.h"

namespace zarn {

namespace Corvex::Dynamics {
class Body;
}

// A box that queries find while it is enabled on an active object. It turns, moves and grows with its object:
// queries see each change at once. Every collider is such a box.
class Collider2D : public Component {
 public:
  ~Collider2D() override;

  // Of its centre, and its size, before the object's own scale.
  SAVED PROPERTY Vector2 offset() const { return ownOffset; }
  void SetOffset(Vector2 offset);
  SAVED PROPERTY Vector2 size() const { return ownSize; }
  void SetSize(Vector2 size);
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

  struct Follower final : Transform::MoveListener {
    explicit Follower(Collider2D& collider) : collider(collider) {}
    void OnMoved() override { collider.MarkChanged(); }
    Collider2D& collider;
  };
  void MarkChanged();

  static inline uint32_t created = 0;

  const uint32_t number = ++created;  // decides between what is equal otherwise
  Corvex::Dynamics::Body* body = nullptr;  // since it was first enabled
  bool isFound = false;                    // by queries
  Follower follower{*this};
  bool isChanged = false;  // since its body was placed
  Vector2 ownOffset, ownSize{1, 1};
};

class BoxCollider2D final : public Collider2D {};

}  // namespace zarn
