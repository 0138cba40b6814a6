#include "engine/gfx/graphics.h"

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

Graphics::Graphics(std::shared_ptr<Device> givenDevice)
    : device(std::move(givenDevice)), context(std::make_unique<RenderContext>(*device, MakeScreen())),
      hook(MainLoop::AddHook(FramePhase::Render, 0, [this] { if (isSeen) RenderFrame(); })) {
  current = this;
}

Graphics::~Graphics() { current = nullptr; }

void Graphics::RenderFrame() {
  const Ref<RenderTexture>& screen = context->GetScreen();
  if (screen->width() != Screen::width() || screen->height() != Screen::height()) {
    context->SetScreen(MakeScreen());
  }
  const std::vector<Ptr<Camera>> cameras = Camera::allCameras();
  const Ref<Pipeline> used = PipelineAsset::CurrentPipeline() ? PipelineAsset::CurrentPipeline() : plain;
  used->Render(*context, cameras);
  for (const Ptr<Camera>& camera : cameras) {
    if (camera) camera->Notify(&Component::OnCameraRendered);
  }
  Renderer::EndFrame();
  Presented.Raise();
}

}  // namespace zarn
