/*
 * Enters the merged walls of a stage into the fixed-point world as Solid colliders and then
 * disables their engine counterparts. The lookups lead from a fixed-point wall back to its engine
 * box or its name.
 */
#include "math/physics/merged_wall_colliders.h"

#include <algorithm>

#include "math/physics/physics_utility.h"

namespace zarn {
namespace {

// The position in `colliders` selects the entry. A collider that is not found gives the list's
// size as index, which fails the second check; a shorter entry list fails the first.
template <class T> T EntryOf(const std::vector<T>& entries, const auto& colliders, const auto& collider) {
  const auto index = static_cast<size_t>(std::ranges::find(colliders, collider) - colliders.begin());
  return index < entries.size() && index < colliders.size() ? entries[index] : T();
}

}  // namespace

void MergedWallColliders::Initialize(Fp x, Fp y) {
  for (const auto& wall : b2Colliders) {
    PhysicsUtility::AddStageCollider(*wall, {x, y}, wall->size(), 0, LayerHelper::ObjectLayer::Solid);
  }
  for (const auto& collider : colliders) collider->SetEnabled(false);
}

Ptr<BoxCollider2D> MergedWallColliders::GetBoxCollider2D(Ptr<CorvexPhysics::Hybrid::B2Collider2D> collider) const {
  return EntryOf(colliders, b2Colliders, collider);
}

std::string MergedWallColliders::FindName(Ptr<CorvexPhysics::Hybrid::B2Collider2D> collider) const {
  return EntryOf(wallNames, b2Colliders, collider);
}

}  // namespace zarn
