#include "engine/gfx/pipeline.h"

namespace zarn {

namespace {

const DrawSettings everything{.tags = {"OutLine", "SRPUnlit"}};

void DrawCamera(RenderContext& context, Ptr<Camera> camera) {
  const std::optional<CullParameters> parameters = context.GetCullParameters(camera);
  if (!parameters) return;
  const CullResults seen = context.Cull(*parameters);
  if (!camera) return;  // its own code ran meanwhile
  context.SetupCamera(camera);
  if (camera->clearFlags != CameraClearFlags::Nothing) {
    context.GetDevice().Clear(true, camera->clearFlags == CameraClearFlags::Color, camera->backgroundColor);
  }
  DrawSettings settings = everything;
  settings.camera = camera;
  context.Draw(seen, settings);
}

}  // namespace

void PlainPipeline::Render(RenderContext& context, std::span<const Ptr<Camera>> cameras) {
  for (const Ptr<Camera>& camera : cameras) DrawCamera(context, camera);
  const CullResults overlay = context.Cull({});
  if (!overlay.renderers.empty() || cameras.empty()) {
    context.SetupOverlay();
    context.GetDevice().Clear(true, cameras.empty(), Color::Clear());
    context.Draw(overlay, everything);
  }
  context.Submit();
}

}  // namespace zarn
