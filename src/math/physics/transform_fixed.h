#pragma once

#include "engine/scene/component.h"
#include "fixed/fp_vector.h"

namespace zarn {

// Base of what stands beside a stage element and holds its values in fixed point, for online battles.
class BaseFixed : public Component {};

class TransformFixed : public BaseFixed {
 public:
  Fp3 localPos, localRot, localScale;  // rotations in degrees
  Fp3 globalPos, globalRot, globalScale;
};

}  // namespace zarn
