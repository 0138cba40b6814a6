#pragma once

#include <span>

#include "engine/gfx/render_context.h"

namespace zarn {

// Draws a frame: all cameras, in their order.
class Pipeline : public Object {
 public:
  virtual void Render(RenderContext& context, std::span<const Ptr<Camera>> cameras) = 0;

 protected:
  static bool HasOverlay();
  // What lies over the screen; `isAlone` when no camera has drawn below it.
  static void DrawOverlay(RenderContext& context, bool isAlone);
};

// Every camera draws what it sees by sorting layer; what lies over the screen comes last.
class PlainPipeline final : public Pipeline {
 public:
  void Render(RenderContext& context, std::span<const Ptr<Camera>> cameras) override;
};

}  // namespace zarn
