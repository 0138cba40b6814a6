/*
 * Blurs the colour target in place and stands in a shared list while it is enabled. The camera
 * renderer takes it from that list, draws the layers below, calls Render, and must bind the main
 * target again afterwards.
 */
#include "app/render/pipeline/scene_blur.h"

#include "app/render/pipeline/command_buffer_extensions.h"
#include "app/render/pipeline/zarn_render_context.h"
#include "app/render/pipeline/zarn_render_pipeline.h"

namespace zarn {

void SceneBlur::OnEnable() { ZarnRenderContext::Current()->PendingSceneBlur.push_back(this); }
void SceneBlur::OnDisable() { std::erase(ZarnRenderContext::Current()->PendingSceneBlur, this); }

void SceneBlur::Render(CommandBuffer& buffer, RenderContext& context) {
  const Ptr<ZarnRenderPipeline> pipeline = ZarnRenderPipeline::Current();
  if (!BlurStack || !pipeline) return;
  BlurStack->SetBuffer(buffer);
  if (!BlurStack->Render(pipeline->ColorTarget(), pipeline->ColorTarget(), pipeline->PixelWidth, pipeline->PixelHeight,
                         TextureFormat::RG11B10Float)) {
    return;
  }
  // The blur's own passes may have left another viewport.
  buffer.SetViewport(pipeline->CurrentViewPort);
  CommandBufferExtensions::Execute(buffer, context);
}

}  // namespace zarn
