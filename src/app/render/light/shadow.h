#pragma once

#include <vector>

#include "engine/gfx/render_context.h"

namespace zarn {

class ZarnShadowedLight;

struct HIDDEN ShadowedLight {
  Ptr<ZarnShadowedLight> Light;
  Ptr<zarn::Renderer> Renderer;
};

// Draws the shadows of the lights that a camera sees, before its light maps.
class Shadow {
 public:
  static constexpr int MaxShadowedLightCount = 4;  // for each camera; further lights have no shadow
  static inline bool Enable = true;

  // Lights that a camera is about to draw.
  HIDDEN static List<ShadowedLight>& Pending();
  HIDDEN void DrawShadow(const List<ShadowedLight>& lights, RenderContext& context);

 private:
  bool RenderShadow(const ShadowedLight& light);

  CommandBuffer _cmd{"Shadow"};
  std::vector<Ptr<Renderer>> _needRender;
};

}  // namespace zarn
