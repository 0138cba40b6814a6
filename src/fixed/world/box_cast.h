#pragma once

#include "fixed/world/body.h"
#include "fixed/world/shape_cast.h"

namespace zarn::Corvex {

// Moves a box along a direction of length 1 against a body. When it touches the body from the start, by more
// than a corner, the way ends there, and the normal shows where to leave.
std::optional<Collision::ShapeCastOutput> CastBox(const PolygonShape& box, const B2Transform& start, Fp2 direction,
                                                  Fp distance, const Body& body);

}  // namespace zarn::Corvex
