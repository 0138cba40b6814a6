/*
 * Draws the cameras in the order given, then what lies over the screen, and submits once at the
 * end. For each camera, culling comes first, then setup, clear and draw. The clear has to follow
 * the setup, because it acts on the target bound there.
 */
#include "engine/gfx/pipeline.h"

#include <algorithm>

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

bool Pipeline::HasOverlay() {
  return std::ranges::any_of(Renderer::Enabled(), [](const Ptr<Renderer>& renderer) { return renderer->IsOverlay(); });
}

void Pipeline::DrawOverlay(RenderContext& context, bool isAlone) {
  const CullResults overlay = context.Cull({});
  if (overlay.renderers.empty() && !isAlone) return;
  context.SetupOverlay();
  // Colour is cleared just when no camera has drawn; otherwise the overlay would wipe out their
  // picture. That is also why an empty overlay still runs when alone.
  context.GetDevice().Clear(true, isAlone, Color::Clear());
  context.Draw(overlay, everything);
}

void PlainPipeline::Render(RenderContext& context, std::span<const Ptr<Camera>> cameras) {
  for (const Ptr<Camera>& camera : cameras) DrawCamera(context, camera);
  DrawOverlay(context, cameras.empty());
  context.Submit();
}

}  // namespace zarn
