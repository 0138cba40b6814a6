#pragma once

#include <memory>

#include "engine/core/event.h"
#include "engine/core/main_loop.h"
#include "engine/gfx/pipeline.h"

namespace zarn {

// The drawing part of the main loop: every frame, the current pipeline draws the enabled cameras into a picture of
// the size of the screen. A window may show it.
class Graphics {
 public:
  explicit Graphics(std::shared_ptr<Device> device);
  ~Graphics();
  Graphics(const Graphics&) = delete;
  Graphics& operator=(const Graphics&) = delete;

  static Graphics* Current();  // null in a program that doesn't draw

  Device& GetDevice() { return *device; }
  RenderContext& Context() { return *context; }
  const Ref<RenderTexture>& Picture() const { return context->GetScreen(); }  // what was drawn last

  // The same, or its lower left part of that size, as a texture that stays as it is; opaque.
  Ref<Texture2D> CopyPicture(int width = INT32_MAX, int height = INT32_MAX);

  const Device::Load& FrameLoad() const { return frameLoad; }  // what the last picture has taken

  bool isSeen = true;  // otherwise the main loop leaves the drawing out
  void RenderFrame();
  Event<> Presented;  // after each frame

 private:
  const std::shared_ptr<Device> device;
  std::unique_ptr<RenderContext> context;
  const Ref<Pipeline> plain = MakeRef<PlainPipeline>();
  Device::Load frameLoad;
  MainLoop::Hook hook;
};

}  // namespace zarn
