#pragma once

#include "fixed/world/polygon_shape.h"

namespace zarn::Corvex {
namespace Collision {

struct ShapeCastOutput {
  Fp Lambda;         // the part of the way that is free
  Fp2 Point, Normal;  // on the surface of A, and away from it
};

// Moves B against A. None when they don't meet on the way. If they do so from the start, there is no normal.
std::optional<ShapeCastOutput> ShapeCast(const PolygonShape& a, const B2Transform& transformA, const PolygonShape& b,
                                         const B2Transform& transformB, Fp2 translationB);

}  // namespace Collision
using Collision::ShapeCast;
}  // namespace zarn::Corvex
