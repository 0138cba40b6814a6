/*
 * Runs a stack's effects on the picture, or on a given texture, and shows the result in the raw
 * image on the same object. Enabling puts the component on the context's list of pending ones.
 * Each Render first brings the target texture to the right size, then lets the stack draw into it.
 * Disabling drops the texture, hides the image and leaves the list.
 */
#include "app/render/postprocess/ui_post_process.h"

#include <algorithm>

#include "app/render/pipeline/zarn_render_context.h"
#include "app/render/pipeline/zarn_render_pipeline.h"
#include "app/render/postprocess/post_process_stack.h"
#include "engine/scene/game_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphics/image.h"

namespace zarn {

// The stack only lends its list of effects: no camera is drawn with it.
void UIPostProcess::Awake() {
  if (m_stack) m_stack->SetEnabled(false);
}

void UIPostProcess::OnEnable() {
  m_dstImage = GetComponent<RawImage>();
  if (m_dstImage) m_canvas = m_dstImage->canvas();
  // The check keeps several of these on one canvas from adding the marker twice.
  if (m_canvas && !m_canvas->GetComponent<UICanvasLayerSplitter>())
    m_canvas->gameObject().AddComponent<UICanvasLayerSplitter>();
  ZarnRenderContext::Current()->PendingUIPostProcess.push_back(this);
}

void UIPostProcess::OnDisable() {
  if (m_rt) {
    m_rt = nullptr;
    if (m_dstImage) {
      m_dstImage->SetTexture(nullptr);
      m_dstImage->SetEnabled(false);
    }
  }
  Unregister();
}

// Does nothing if it is no longer listed, as when OnDisable follows a single drawing.
void UIPostProcess::Unregister() { std::erase(ZarnRenderContext::Current()->PendingUIPostProcess, this); }

void UIPostProcess::PrepareRT() {
  const Ptr<ZarnRenderPipeline> pipeline = ZarnRenderPipeline::Current();
  if (!m_canvas || !m_stack || (!m_sourceTexture && !pipeline)) return;
  const int width = m_sourceTexture ? m_sourceTexture->width() : pipeline->PixelWidth;
  const int height = m_sourceTexture ? m_sourceTexture->height() : pipeline->PixelHeight;
  // Shifting a 32-bit number by more than 31 is undefined.
  const int level = std::clamp(m_downsampleLevel, 0, 31);
  constexpr int smallest = 32;
  // Each level halves the size: 1920 by 1080 at level 2 becomes 480 by 270, and at level 6 both
  // sides stop at 32 instead of 30 and 16.
  _rtWidth = std::max(width >> level, smallest);
  _rtHeight = std::max(height >> level, smallest);
  // A target of the right size is kept, so most calls allocate nothing.
  if (m_rt && m_rt->width() == _rtWidth && m_rt->height() == _rtHeight) return;
  m_rt = MakeRef<RenderTexture>(_rtWidth, _rtHeight, 0, m_stack->format.value_or(TextureFormat::RGBA32));
  m_rt->SetName("UIPostProcess");
  if (!m_dstImage) return;
  m_dstImage->SetTexture(m_rt);
  m_dstImage->SetEnabled(true);
}

void UIPostProcess::Render(CommandBuffer& buffer) {
  const Ptr<ZarnRenderPipeline> pipeline = ZarnRenderPipeline::Current();
  PrepareRT();
  if (!m_rt || !pipeline) return;
  const RenderTarget target(m_rt);
  if (m_sourceTexture) m_stack->Render(buffer, RenderTarget(m_sourceTexture), target, _rtWidth, _rtHeight);
  else m_stack->Render(buffer, pipeline->ColorTarget(), target, _rtWidth, _rtHeight);
  // The image keeps its texture, so it goes on showing this one result.
  if (m_onlyOnce) Unregister();
}

}  // namespace zarn
