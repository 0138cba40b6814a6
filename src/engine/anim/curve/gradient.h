#pragma once

#include "engine/core/list.h"
#include "engine/core/marks.h"
#include "engine/gfx/color.h"

namespace zarn {

struct GradientColorKey {
  Color color;
  float time = 0;
};

struct GradientAlphaKey {
  float alpha = 1;
  float time = 0;
};

enum class GradientMode : uint8_t { Blend, Fixed };  // Fixed: each key reaches back to the one before

// A colour over a time from 0 to 1. Its transparency has keys of its own; what has none is white and opaque.
struct Gradient {
  List<GradientColorKey> colorKeys;  // by time
  List<GradientAlphaKey> alphaKeys;
  GradientMode mode = GradientMode::Blend;

  Color Evaluate(float time) const;
};

}  // namespace zarn
