#pragma once

#include <vector>

#include "app/render/pipeline/zarn_render_context.h"
#include "engine/gfx/render_context.h"

namespace zarn {

// Draws the shadows of the lights that a camera sees, before its light maps.
class Shadow {
 public:
  static constexpr int MaxShadowedLightCount = 4;  // for each camera; further lights have no shadow
  static inline bool Enable = true;

  HIDDEN void DrawShadow(RenderContext& context);

 private:
  bool RenderShadow(const ShadowedLight& light);

  CommandBuffer _cmd{"Shadow"};
  std::vector<Ptr<Renderer>> _needRender;
};

}  // namespace zarn
