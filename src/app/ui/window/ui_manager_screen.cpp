/*
 * Gives each canvas on stage its sorting layer and fits the windows to the screen.
 * UpdateCanvasSortingLayer numbers the canvases in the order SplittableCanvases collects them and
 * must run again whenever that order changes, as SortWindow does. UpdateWindowMargin compares the
 * root's rect with the last one it handled and, on a change, renews the margins of the active
 * windows and raises an event.
 */
#include "app/render/postprocess/ui_post_process.h"
#include "app/ui/window/ui_manager.h"
#include "engine/core/nearly_equal.h"
#include "engine/ui/canvas_scaler.h"
#include "framework/debug/log_tool.h"
#include "framework/extension/rect_ui_extension.h"
#include "framework/native/criteria.h"

// How windows lie over each other, and how they fit the screen.
namespace zarn::Moxa::UI {

using Debug::LogTool;

// A window's own canvas, and those in it that want a layer of their own.
std::vector<Ptr<Canvas>> UIManager::SplittableCanvases() const {
  std::vector<Ptr<Canvas>> canvases;
  const auto add = [&](const Ptr<Canvas>& canvas) {
    if (canvas) canvases.push_back(canvas);
  };
  for (const Ptr<UIWindowBase>& window : ActiveWindows()) {
    add(window->GetComponent<Canvas>());
    for (const auto& splitter : window->GetComponentsInChildren<UICanvasLayerSplitter>(true)) {
      // A splitter on the window's own object is passed over, since that canvas was added just
      // before and would otherwise take two layers.
      if (&splitter->gameObject() != &window->gameObject()) add(splitter->GetComponent<Canvas>());
    }
  }
  return canvases;
}

// Each gets a layer of its own, the lowest first.
void UIManager::UpdateCanvasSortingLayer() {
  const std::vector<Ptr<Canvas>> canvases = SplittableCanvases();
  // Also guards the index further down, where a size of 0 minus 1 would wrap round.
  if (canvases.empty()) return;
  if (canvases.size() > MAX_CANVAS_LAYERS)
    LogTool::LogWarning("UI", "More canvases are open than there are layers for them.");
  for (size_t i = 0; i < canvases.size(); ++i) {
    const Ptr<Canvas>& canvas = canvases[i];
    // Canvases beyond the last layer share it: with a maximum of 3, five canvases get the layers
    // 0, 1, 2, 2, 2.
    const SortingLayerContext& context = m_canvasLayerContexts[std::min<size_t>(i, MAX_CANVAS_LAYERS - 1)];
    if (!canvas->overrideSorting()) canvas->SetOverrideSorting(true);
    if (!LogTool::Assert(context.sortingLayer != 0, "Invalid sorting layer for {0}", canvas, canvas)) continue;
    if (canvas->sortingLayerID() != context.sortingLayerId) canvas->SetSortingLayerID(context.sortingLayerId);
  }
  // The highest layer in use bounds the camera's range, and the cursor and touch canvases are
  // raised to it.
  const SortingLayerContext& top = m_canvasLayerContexts[std::min<size_t>(canvases.size(), MAX_CANVAS_LAYERS) - 1];
  if (m_customCamera)
    m_customCamera->Parameter->SetSortingLayerRange(m_canvasLayerContexts[0].sortingLayer, top.sortingLayer);
  const auto raise = [&](const Ptr<RectTransform>& place) {
    if (const Ptr<Canvas> canvas = place ? place->GetComponent<Canvas>() : nullptr)
      canvas->SetSortingLayerID(top.sortingLayerId);
  };
  if (m_cursorEffect) raise(m_cursorCanvas);
  if (m_touchEffect) raise(m_touchCanvas);
}

void UIManager::ResetResolution() {
  m_canvasScaler->SetReferenceResolution(Criteria::UseMobileUI ? ResolutionMobile : ResolutionPC);
  // Forced, because the margins depend on UseMobileUI too and may need to change while the rect
  // stays the same.
  UpdateWindowMargin(true);
}

Vector2 UIManager::GetReferenceResolution() const { return m_canvasScaler->referenceResolution(); }
Vector2 UIManager::GetCanvasResolution() const { return m_canvasRootRectTransform->rect().size(); }
float UIManager::GetCanvasVerticalScale() const { return GetCanvasResolution().y / GetReferenceResolution().y; }

void UIManager::UpdateWindowMargin(bool force) {
  if (!force && !Criteria::UseMobileUI) return;
  const Rect rect = m_canvasRootRectTransform->rect();
  // A root without height gives the ratio 0 instead of a division by zero.
  const float ratio = rect.height > 0 ? rect.width / rect.height : 0;
  if (!force && AreNearlyEqual(ratio, m_lastScreenRatio) && rect == lastRect) return;
  for (const Ptr<UIWindowBase>& window : ActiveWindows()) ApplyMargin(window);
  m_lastScreenRatio = ratio;
  lastRect = rect;
  OnCanvasRootRectTransformChanged.Raise();
}

void UIManager::ApplyMargin(const Ptr<UIWindowBase>& window) const {
  const Ptr<RectTransform> rect = window ? RectOf(*window) : nullptr;
  if (!rect) return;
  // Outside the mobile interface a default Margin is applied, which replaces one set earlier for
  // mobile.
  const Margin margin = Criteria::UseMobileUI ? FindWindowMargin(window->Adaption(), GetCanvasResolution()) : Margin();
  RectUIExtension::SetMargin(*rect, margin.left, margin.right, margin.top, margin.bottom);
}

}  // namespace zarn::Moxa::UI
