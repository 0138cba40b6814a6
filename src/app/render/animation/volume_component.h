/*
 * Defines numbers that are clamped when they are set, a plain colour holder and the base class of
 * the components that carry them. The bounds are public but are applied in SetValue alone, so
 * changing them leaves the held number as it is until the next call.
 */
#pragma once

#include <algorithm>
#include <limits>

#include "engine/assets/basic_assets.h"
#include "engine/gfx/color.h"

namespace zarn {

// A number that keeps within its bounds.
struct FloatParameter {
  float min = -std::numeric_limits<float>::infinity();
  float max = std::numeric_limits<float>::infinity();

  SAVED PROPERTY float value() const { return held; }
  // std::clamp needs ordered bounds, so min wins when it is above max: with min 2 and max 1 a
  // value of 5 becomes 2.
  void SetValue(float value) { held = std::clamp(value, min, std::max(min, max)); }

 private:
  float held = 0;
};
struct ClampedFloatParameter : FloatParameter {
  ClampedFloatParameter() = default;
  ClampedFloatParameter(float value, float least, float most) {
    min = least;
    max = most;
    // Comes after the bounds, which would otherwise still be infinite: 3 with bounds 0 and 1 is
    // held as 1.
    SetValue(value);
  }
};
struct MinFloatParameter : FloatParameter {
  MinFloatParameter() = default;
  MinFloatParameter(float value, float least) {
    min = least;
    SetValue(value);
  }
};
struct MaxFloatParameter : FloatParameter {
  MaxFloatParameter() = default;
  MaxFloatParameter(float value, float most) {
    max = most;
    SetValue(value);
  }
};
struct ColorParameter {
  Color value;
};

// A part of a post-processing volume: its fields are such parameters.
class VolumeComponent : public DataAsset {};

}  // namespace zarn
