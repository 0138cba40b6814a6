/*
 * Leads through the pages of a guide and keeps their bubbles on the screen. SwitchPage shows one
 * child, binds its button to OnButtonNextPage, fills in the text, sets the bubble's height and
 * lets the page's tip fit the width. The button comes back to SwitchPage until the last page,
 * which raises OnFinish and switches the whole object off.
 */
#include "app/ui/guide/guide_ui.h"

#include "app/ui/binding/ui_extensions.h"
#include "app/ui/window/ui_manager.h"
#include "engine/ui/graphics/image.h"
#include "framework/locale/localization_manager.h"

namespace zarn {

using Moxa::UI::UIExtensions;
using Moxa::UI::UIManager;
using Moxa::UI::UIWindowBase;

void GuideUIDescPages::SwitchPage(int32_t pageIndex) {
  if (pageIndex < 0 || pageIndex >= transform().childCount()) return;
  m_pageIndex = pageIndex;
  for (int i = 0; i < transform().childCount(); ++i) transform().GetChild(i)->gameObject().SetActive(i == pageIndex);
  const Ptr<Transform> page = transform().GetChild(pageIndex);
  UIExtensions::BindButtonEvent(page, {this, &GuideUIDescPages::OnButtonNextPage});
  const auto text = TransQuery::Query<MeshText>(page, "TextBubble");
  // A page without a text or a bubble is shown all the same; only the steps that need them are
  // left out.
  if (!text) return;
  const auto texts = Localization::LocalizationManager::Instance();
  // Pages count from 0: the prefix "Intro_" gives "Intro_0" for the first one. Without a
  // localization manager the key itself is shown.
  const std::string key = LocalizationPrefix + std::to_string(pageIndex);
  UIExtensions::TextAuto(text, texts ? texts->GetString(key) : key);
  const auto bubble = TransQuery::Query<RectTransform>(page, "Bubble");
  if (!bubble) return;
  // Comes after the text is set, because the height is measured from it.
  bubble->SetSize(1, Layout::Preferred(text->rectTransform(), 1));
  const auto tip = page->GetComponent<GuideUIWidgetTip>();
  if (tip && tip->FitBubbleWithinScreen) tip->AutoFitBubbleInScreen();
}

void GuideUIDescPages::OnButtonNextPage() {
  if (m_pageIndex + 1 < transform().childCount()) return SwitchPage(m_pageIndex + 1);
  // Must come before switching off, since OnDisable clears the listeners.
  OnFinish.Raise();
  gameObject().SetActive(false);
}

void GuideUIWidgetTip::ensureComponents() {
  const auto find = [this]<class T>(Ptr<T>& part, const char* name) {
    // Parts that are already set stay; only empty ones are looked up by name.
    if (!part) part = TransQuery::Query<T>(&transform(), name);
  };
  find(Mask, "MaskImage");
  find(Box, "Box");
  find(Line, "Line image");
  find(Bubble, "Bubble");
}

// Prefers the canvas of the windows, then the topmost parent if that is a rectangle, and last the
// window around this.
Ptr<RectTransform> GuideUIWidgetTip::FindScreen() const {
  const auto windows = UIManager::Instance();
  if (const Ptr<Canvas> canvas = windows ? windows->CanvasRoot() : nullptr) return RectOf(*canvas);
  Ptr<Transform> top = &transform();
  while (top->parent()) top = top->parent();
  if (const auto rect = Cast<RectTransform>(top)) return rect;
  const auto window = GetComponentInParent<UIWindowBase>();
  return window ? RectOf(*window) : nullptr;
}

// What sticks out of the bubble on either side belongs to its background.
void GuideUIWidgetTip::AutoFitBubbleInScreen() {
  ensureComponents();
  const Ptr<RectTransform> screen = Bubble ? FindScreen() : nullptr;
  const Ptr<Transform> background = Bubble ? Bubble->Find("BG") : nullptr;
  const auto edge = Cast<RectTransform>(background);
  if (!screen || !edge) return;
  const List<Vector3> corners = screen->GetWorldCorners();
  // Brings the screen's edges into the bubble's own space, where they can be compared with its
  // rectangle.
  const float screenLeft = Bubble->InverseTransformPoint(corners[0]).x,
              screenRight = Bubble->InverseTransformPoint(corners[2]).x;
  const Rect rect = Bubble->rect();
  // For a bubble from 0 to 300, a screen from -50 to 250 and a background that sticks out by 10 on
  // both sides, left stays 0 and right becomes 240, so the width is 240.
  const float left = std::max(rect.x, screenLeft - edge->offsetMin().x);
  const float right = std::min(rect.xMax(), screenRight - edge->offsetMax().x);
  // A bubble that lies wholly beside the screen gets the width 0 instead of a negative one.
  const float width = std::max(right - left, 0.0f);
  const Vector3 place = Bubble->localPosition();
  Bubble->SetLocalPosition({place.x + left + width / 2, place.y + rect.y + rect.height / 2, 0});
  Bubble->SetSize(0, width);
}

Ref<GuideUIEditorConfig> GuideUIEditorConfig::GetConfigAsset() {
  throw NotImplementedError("GuideUIEditorConfig.GetConfigAsset");
}

}  // namespace zarn
