#pragma once

#include <optional>

#include "fixed/world/body.h"

namespace zarn {

struct BoxSweepHit {
  Fp Lambda;          // the part of the way that is free
  Fp2 Point, Normal;  // on the surface of the body, and away from it
};

// Moves a box along a direction of length 1 against a body, and finds the exact contact: what battles on several
// machines ask for instead is `Corvex::CastBox`. When it touches the body from the start, by more than a corner,
// the way ends there, and the normal shows where to leave.
std::optional<BoxSweepHit> SweepBox(const Corvex::PolygonShape& box, const Corvex::B2Transform& start, Fp2 direction,
                                    Fp distance, const Corvex::Body& body);

}  // namespace zarn
