/*
 * Draws a frame from a hook in the main loop and gives access to the resulting picture.
 * RenderFrame fits the screen texture to the current size, lets the pipeline draw the cameras,
 * notifies them, ends the frame and raises Presented last, so listeners find the finished picture
 * and its load. CopyPicture reads that same screen texture back from the device.
 */
#include "engine/gfx/graphics.h"

#include <algorithm>

#include "engine/gfx/pipeline_asset.h"
#include "engine/gfx/screen.h"

namespace zarn {

namespace {

Graphics* current = nullptr;

Ref<RenderTexture> MakeScreen() {
  Ref<RenderTexture> screen = MakeRef<RenderTexture>(Screen::width(), Screen::height(), 24);
  screen->SetName("Screen");
  return screen;
}

}  // namespace

Graphics* Graphics::Current() { return current; }

// The context is built from the member, as givenDevice is empty after the move. The hook is
// declared last in the class, so it is destroyed before the context and device it uses.
Graphics::Graphics(std::shared_ptr<Device> givenDevice)
    : device(std::move(givenDevice)),
      context(std::make_unique<RenderContext>(*device, MakeScreen())),
      hook(MainLoop::AddHook(FramePhase::Render, 0, [this] {
        if (isSeen) RenderFrame();
      })) {
  current = this;
}

Graphics::~Graphics() { current = nullptr; }

Ref<Texture2D> Graphics::CopyPicture(int width, int height) {
  const std::vector<Color32> pixels = device->ReadPixels(Picture());
  const int rowLength = Picture()->width();
  // The default INT32_MAX is cut down to the whole picture, and 0 or less becomes 1.
  width = std::clamp(width, 1, rowLength);
  height = std::clamp(height, 1, Picture()->height());
  Ref<Texture2D> copy = MakeRef<Texture2D>(width, height);
  if (pixels.empty()) return copy;  // nothing is drawn here
  uint8_t* to = copy->Data().data();
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      // Rows are stepped by the full picture's width: if that is 100, pixel (2, 3) is at 302.
      const Color32 pixel = pixels[static_cast<size_t>(y * rowLength + x)];
      for (const uint8_t channel : {pixel.r, pixel.g, pixel.b, uint8_t{255}}) *to++ = channel;
    }
  }
  copy->MarkChanged();
  return copy;
}

void Graphics::RenderFrame() {
  const Ref<RenderTexture>& screen = context->GetScreen();
  if (screen->width() != Screen::width() || screen->height() != Screen::height()) {
    context->SetScreen(MakeScreen());
  }
  const std::vector<Ptr<Camera>> cameras = Camera::allCameras();
  const Ref<Pipeline> used = PipelineAsset::CurrentPipeline() ? PipelineAsset::CurrentPipeline() : plain;
  used->Render(*context, cameras);
  for (const Ptr<Camera>& camera : cameras) {
    // The pointers were taken before rendering, so each is tested again.
    if (camera) camera->Notify(&Component::OnCameraRendered);
  }
  context->EndFrame();
  // Leaves fresh counters behind, so that the next frame counts only its own work.
  frameLoad = std::exchange(device->load, {});
  Renderer::EndFrame();
  Presented.Raise();
}

}  // namespace zarn
