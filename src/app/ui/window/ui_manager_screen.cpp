#include "app/input/nearly_equal.h"
#include "app/ui/window/ui_manager.h"
#include "engine/ui/canvas_scaler.h"
#include "framework/debug/log_tool.h"
#include "framework/extension/rect_ui_extension.h"
#include "framework/native/criteria.h"

// How windows lie over each other, and how they fit the screen.
namespace zarn::Moxa::UI {

using Debug::LogTool;

// The canvases of all open windows, the lowest first, each get a layer of their own.
void UIManager::UpdateCanvasSortingLayer() {
  size_t used = 0;
  for (const Ptr<UIWindowBase>& window : ActiveWindows()) {
    const Ptr<Canvas> canvas = window->GetComponent<Canvas>();
    if (!canvas) continue;
    if (used == MAX_CANVAS_LAYERS) LogTool::LogWarning("UI", "More canvases are open than there are layers for them.");
    const SortingLayerContext& context = m_canvasLayerContexts[std::min<size_t>(used++, MAX_CANVAS_LAYERS - 1)];
    if (!canvas->overrideSorting()) canvas->SetOverrideSorting(true);
    if (!LogTool::Assert(context.sortingLayer != 0, "Invalid sorting layer for {0}", canvas)) continue;
    if (canvas->sortingLayerID() != context.sortingLayerId) canvas->SetSortingLayerID(context.sortingLayerId);
  }
}

void UIManager::ResetResolution() {
  m_canvasScaler->SetReferenceResolution(Criteria::UseMobileUI ? ResolutionMobile : ResolutionPC);
  UpdateWindowMargin(true);
}

Vector2 UIManager::GetReferenceResolution() const { return m_canvasScaler->referenceResolution(); }
Vector2 UIManager::GetCanvasResolution() const { return m_canvasRootRectTransform->rect().size(); }
float UIManager::GetCanvasVerticalScale() const { return GetCanvasResolution().y / GetReferenceResolution().y; }

void UIManager::UpdateWindowMargin(bool force) {
  if (!force && !Criteria::UseMobileUI) return;
  const Rect rect = m_canvasRootRectTransform->rect();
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
  const Margin margin = Criteria::UseMobileUI ? FindWindowMargin(window->Adaption(), GetCanvasResolution()) : Margin();
  RectUIExtension::SetMargin(*rect, margin.left, margin.right, margin.top, margin.bottom);
}

}  // namespace zarn::Moxa::UI
