/*
 * Gives the interpolator tests small targets with known start values.
 */
#pragma once

#include "app/render/animation/volume_component.h"

namespace zarn {

class AnimatedProbeBase : public DataAsset {
 public:
  float inherited = 0;
};

class AnimatedProbe : public AnimatedProbeBase {
 public:
  float speed = 0;
  // An int, for the case where a float is expected.
  int count = 3;
  // Its name differs from that of the field behind it.
  PROPERTY float Height() const { return height; }
  void SetHeight(float value) { height = value; }

 private:
  float height = 0;
};

class VolumeProbe : public VolumeComponent {
 public:
  ClampedFloatParameter intensity{0.5f, 0, 1};
  ColorParameter tint;
};

}  // namespace zarn
