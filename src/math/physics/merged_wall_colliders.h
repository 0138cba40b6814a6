#pragma once

#include <string>
#include <vector>

#include "engine/physics2d/collider2d.h"
#include "math/physics/b2_collider2d.h"

namespace zarn {

// The walls of a stage, merged into a few boxes. Entries with the same index belong together.
class MergedWallColliders : public Component {
 public:
  std::vector<std::string> wallNames;
  std::vector<Ptr<CorvexPhysics::Hybrid::B2BoxCollider2D>> b2Colliders;
  std::vector<Ptr<BoxCollider2D>> colliders;

  // Puts the walls into the fixed-point world, which then alone has them.
  void Initialize(Fp x, Fp y);
  // Null and the empty text for a collider that is none of the walls.
  Ptr<BoxCollider2D> GetBoxCollider2D(Ptr<CorvexPhysics::Hybrid::B2Collider2D> collider) const;
  std::string FindName(Ptr<CorvexPhysics::Hybrid::B2Collider2D> collider) const;
};

}  // namespace zarn
