#pragma once

#include <optional>

#include "fixed/world/body.h"

namespace zarn::Corvex {

struct BoxCastHit {
  int Iterations;  // of the search
  Fp Distance, Fraction;
  Fp2 Normal, Point;  // on the surface of the body, and away from it
};

// Moves a box along a direction of length 1 against a body. What it touches from the start is hit at distance 0.
std::optional<BoxCastHit> CastBox(const PolygonShape& box, const B2Transform& start, Fp2 direction, Fp distance,
                                  const Body& body);

}  // namespace zarn::Corvex
