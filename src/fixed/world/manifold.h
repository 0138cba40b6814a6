#pragma once

#include "fixed/world/polygon_shape.h"

namespace zarn::Corvex {
namespace Collision::Collider {

// Where two boxes that touch or overlap meet.
struct WorldManifold {
  Fp2 Normal;     // from A to B
  Fp2 Points[2];
  int PointCount = 0;  // 0 when they are apart
};

WorldManifold CollidePolygons(const PolygonShape& a, const B2Transform& transformA, const PolygonShape& b,
                              const B2Transform& transformB);

// Whether they have a manifold: a common edge will do, a common corner won't.
bool Touches(const PolygonShape& a, const B2Transform& transformA, const PolygonShape& b,
             const B2Transform& transformB);

// Whether they have anything in common, or nearly so.
bool TestOverlap(const PolygonShape& a, const B2Transform& transformA, const PolygonShape& b,
                 const B2Transform& transformB);

}  // namespace Collision::Collider
using Collision::Collider::CollidePolygons;
using Collision::Collider::TestOverlap;
using Collision::Collider::Touches;
using Collision::Collider::WorldManifold;
}  // namespace zarn::Corvex
