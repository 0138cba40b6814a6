#pragma once

#include "engine/gfx/color.h"

namespace zarn {

// What distance does to the colours of the scene, for shaders that care: `_FogColor`, and `_FogRange` with density,
// start and end.
class Fog {
 public:
  static inline Color color{0.5f, 0.5f, 0.5f};
  static inline float density = 0.01f;
  static inline float linearStartDistance = 0;
  static inline float linearEndDistance = 300;
};

}  // namespace zarn
