/*
 * Builds two scroll views whose lists reuse twelve row objects, one for 10,000 items and one for
 * 100, and compares how long both take to open and to scroll. The longer may take at most 1.3
 * times as long, so the cost must hardly depend on the length.
 */
#include "app/ui/layout/line_layout_group_cycle.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_frame.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/layout/layout_element.h"
#include "engine/ui/ui_frame.h"
#include "ratio.h"

namespace zarn {
namespace {

using namespace Moxa::UI;

Ptr<RectTransform> MakeRect(const Ptr<Transform>& parent, Vector2 size) {
  const auto rect = GameObject::Create("Rect", parent)->AddComponent<RectTransform>();
  rect->SetSizeDelta(size);
  return rect;
}

// Twelve rows show a list of any length.
class Rows {
 public:
  int filled = 0;

  explicit Rows(uint32_t count) : count(count) {
    const auto canvas = GameObject::Create("Canvas");
    canvas->AddComponent<RectTransform>();
    canvas->AddComponent<Canvas>();
    const auto view = MakeRect(&canvas->transform(), {300, 200});
    scroll = view->gameObject().AddComponent<ScrollView>();
    scroll->inertia = false;
    const auto content = MakeRect(view, {300, 200});
    content->SetPivot({0, 1});
    scroll->content = content;
    for (int i = 0; i < 12; ++i) MakeRect(content, {300, 20})->gameObject().AddComponent<Image>();
    content->gameObject().AddComponent<ContentSizeFitter>()->SetVerticalFit(true);
    list = content->gameObject().AddComponent<VerticalLayoutGroupCycle>();
    // The callback holds this, so a Rows must not be copied or moved once it is built.
    list->onPopulateChild = [this](Ptr<GameObject> child, int32_t item) {
      ++filled;
      child->GetComponent<Image>()->SetColor({static_cast<float>(item % 2), 1, 1, 1});
    };
    MainLoop::Step(0.01);
  }

  void Open() {
    for (int i = 0; i < 50; ++i) {
      // Emptied first, so that each turn fills the list from nothing instead of setting the size
      // it has.
      list->SetSize(0);
      list->SetSize(count);
      MainLoop::Step(0.01);
    }
  }

  void Scroll() {
    for (int i = 0; i < 200; ++i) {
      // Goes from 0 to 1780 and begins again. A hundred rows of 20 in a view of 200 can scroll by
      // 1800, so the short list never runs past its end.
      scroll->content->SetAnchoredPosition({0, static_cast<float>(i % 90) * 20});
      MainLoop::Step(0.01);
    }
  }

 private:
  uint32_t count;
  Ptr<ScrollView> scroll;
  Ptr<VerticalLayoutGroupCycle> list;
};

void CompareLengths() {
  const SceneFrame scenes;
  const UIFrame ui;
  // Both live in one scene, so a step of the main loop meets both lists, whichever is measured.
  Rows large(10'000), small(100);
  CompareRuns(
      "open 10,000 rows / 100", [&] { large.Open(); }, [&] { small.Open(); }, 1.3);
  CompareRuns(
      "scroll 10,000 rows / 100", [&] { large.Scroll(); }, [&] { small.Scroll(); }, 1.3);
  // Lists that fill nothing would be fast at any length, so this counts as a failure.
  if (large.filled == 0) {
    std::printf("no row was filled\n");
    CheckAim(false);
  }
  Scene::Clear();
}

}  // namespace
}  // namespace zarn

int main() { zarn::CompareLengths(); }
