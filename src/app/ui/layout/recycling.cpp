/*
 * Keeps track of which child shows which item, and turns distances in a list into scroll
 * positions. SetCount, Forget and ShowFrom only note changes; Apply carries them out later, all
 * together. Vertical positions run from 1 at the top to 0, so they are turned around here.
 */
#include "app/ui/layout/recycling.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/wait.h"

namespace zarn::Moxa::UI {

void RecycledViews::SetCount(size_t count) {
  if (slots.size() == count) return;
  slots.assign(count, {});
  first = -1;
  hasNews = true;
}

void RecycledViews::Forget() {
  first = -1;
  // No slot matches its item now, so the next ShowFrom marks even unchanged ones for filling.
  for (Slot& slot : slots) slot.item = -1;
}

void RecycledViews::Apply(const Children& children, const OnPopulateChild& fill) {
  // Cleared before the work, so that changes noted during the callback lead to another pass.
  if (!std::exchange(hasNews, false)) return;
  for (bool shown : {true, false}) {
    for (size_t i = 0; i < slots.size() && i < children.size(); ++i) {
      if (slots[i].isShown == shown && children[i]) children[i]->gameObject().SetActive(shown);
    }
  }
  for (size_t i = 0; i < slots.size() && i < children.size(); ++i) {
    // Marked as filled before the call: an item whose callback throws isn't tried again until its
    // slot gets another item or is forgotten.
    if (std::exchange(slots[i].isFilled, true) || slots[i].item < 0 || !children[i]) continue;
    try {
      fill(&children[i]->gameObject(), slots[i].item);
    } catch (...) {
      hasNews = true;  // the others have their turn in the next frame
      throw;
    }
  }
}

Ptr<ScrollView> ListScroll::Enter(const Component& list, Ptr<ScrollView> scroll, const std::string& className) {
  if (!scroll) scroll = list.GetComponentInParent<ScrollView>(true);
  if (!scroll) Log(LogLevel::Error, "Layout", className + " should be used with ScrollRect.");
  const Transform& node = list.transform();
  for (int i = 0; i < node.childCount(); ++i) node.GetChild(i)->gameObject().SetActive(false);
  return scroll;
}

Ptr<RectTransform> ListScroll::ViewOf(const Ptr<ScrollView>& scroll) {
  if (!scroll) return nullptr;
  return scroll->viewport ? scroll->viewport : RectOf(*scroll);
}

float ListScroll::Hidden(const RectTransform& list, const Ptr<ScrollView>& scroll, int axis) {
  const Ptr<RectTransform> view = ViewOf(scroll);
  return view ? std::max(Along(list.rect().size() - view->rect().size(), axis), 0.0f) : 0;
}

void ListScroll::BringIntoView(const Ptr<ScrollView>& scroll, int axis, float itemEnd, float listEnd) {
  const Ptr<RectTransform> view = ViewOf(scroll);
  const float viewSize = view ? Along(view->rect().size(), axis) : listEnd;
  // Also ends here without a scroll view, as viewSize is then listEnd, and keeps the division
  // below from dividing by 0.
  if (viewSize >= listEnd) return;
  // An item ending at 700 in a list of 1000 with a view of 400 gives 300 / 600, so 0.5.
  const float part = std::max(0.0f, std::min((itemEnd - viewSize) / (listEnd - viewSize), 1.0f));
  scroll->SetNormalizedPosition(axis == 0 ? Vector2(part, 0) : Vector2(0, 1 - part));
}

Routine ListScroll::JumpLater(std::function<bool()> isReady, std::function<void()> jump, std::function<void()> report) {
  while (!isReady()) co_await WaitNextFrame();
  jump();
  co_await WaitNextFrame();
  report();
}

}  // namespace zarn::Moxa::UI
