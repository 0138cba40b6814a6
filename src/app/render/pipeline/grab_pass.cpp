/*
 * Announces to the render context that a picture must be grabbed for the renderer beside it, and
 * tells in which queue. The renderer is kept once it is found, while the queue is read from the
 * material at each call.
 */
#include "app/render/pipeline/grab_pass.h"

#include "app/render/pipeline/zarn_render_asset.h"
#include "app/render/pipeline/zarn_render_context.h"
#include "engine/scene/game_object.h"
#include "engine/ui/canvas.h"

namespace zarn {

const Ptr<Renderer>& GrabPass::FindRenderer() {
  if (!m_cachedRenderer) m_cachedRenderer = GetComponent<Renderer>();
  return m_cachedRenderer;
}

int32_t GrabPass::renderQueue() {
  const Ptr<Renderer>& renderer = FindRenderer();
  const Ref<Material> material = renderer && renderer->enabled() ? renderer->sharedMaterial() : nullptr;
  return material ? material->renderQueue() : -1;
}

int32_t GrabPass::sortingLayer() {
  if (!hasSortingLayer) {
    // Set before the search, so that a search without result isn't repeated either and the answer
    // stays -1. Canvases that change later aren't noticed.
    hasSortingLayer = true;
    const std::vector<Ptr<Canvas>> above = GetComponentsInParent<Canvas>(true);
    if (above.size() > 1) m_cachedSortingLayer = above[1]->sortingLayerValue();
  }
  return m_cachedSortingLayer;
}

void GrabPass::OnWillRender() {
  const Ptr<Renderer>& renderer = FindRenderer();
  const Ptr<ZarnRenderAsset> asset = ZarnRenderAsset::Current();
  if (!renderer || !asset) return;
  // What can't grab isn't drawn at all.
  renderer->renderingLayerMask = asset->settings->UseGrabPass ? 1 : 0;
  if (asset->settings->UseGrabPass) ZarnRenderContext::Current()->AppendGrabpass(this);
}

}  // namespace zarn
