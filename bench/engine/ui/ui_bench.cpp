/*
 * Times whole main loop frames of a UI with up to ten thousand rectangles: when a layout changes,
 * when nothing changes, when the mouse moves and when one item is switched on or off. Each
 * function first sets up the scene and UI frames, then hangs tables under a canvas and puts only
 * the steps it wants to measure into the timed lambda. The size comparison sets one big table
 * against ten small ones, while the other functions print a time for each frame.
 */
#include <vector>

#include "engine/scene/scene.h"
#include "engine/scene/scene_frame.h"
#include "engine/ui/canvas_item.h"
#include "engine/ui/layout/layout_element.h"
#include "engine/ui/layout/line_layout_group.h"
#include "engine/ui/ui_frame.h"
#include "ratio.h"

namespace zarn {
namespace {

// A column of rows with nine cells each.
class Table {
 public:
  // A row takes ten rectangles, the line itself and its nine cells, so 10,000 makes 1,000 rows
  // with 9,000 cells. The column comes on top, and a remainder below ten is dropped.
  Table(Ptr<Transform> canvas, int rects) {
    column = Make(canvas);
    column->gameObject().AddComponent<VerticalLayoutGroup>()->SetChildControlHeight(true);
    for (int row = 0; row < rects / 10; ++row) {
      const Ptr<RectTransform> line = Make(column);
      line->gameObject().AddComponent<HorizontalLayoutGroup>()->SetChildControlWidth(true);
      for (int cell = 0; cell < 9; ++cell) {
        const Ptr<RectTransform> place = Make(line);
        place->gameObject().AddComponent<CanvasItem>();
        place->gameObject().AddComponent<LayoutElement>()->SetPreferredWidth(10);
      }
    }
    // Runs one frame before the constructor returns, so that what a new table causes in it stays
    // out of later timings.
    MainLoop::Step(0.01);
  }

  // Every rectangle gets another size.
  void Change() {
    // The size grows on each call and never returns to an earlier value, so no call finds the
    // layout already done.
    column->SetSizeDelta(column->sizeDelta() + Vector2(1, 1));
    MainLoop::Step(0.01);
  }

 private:
  static Ptr<RectTransform> Make(Ptr<Transform> parent) {
    return GameObject::Create("Rect", parent)->AddComponent<RectTransform>();
  }

  Ptr<RectTransform> column;
};

Ptr<Transform> MakeCanvas() {
  const Ptr<GameObject> canvas = GameObject::Create("Canvas");
  canvas->AddComponent<RectTransform>();
  canvas->AddComponent<Canvas>();
  return &canvas->transform();
}

// Ten small tables, so that neither side has its memory nearer at hand.
void CompareSizes() {
  // Declared before the tables and therefore destroyed after them.
  const SceneFrame scenes;
  const UIFrame ui;
  Table large(MakeCanvas(), 10'000);
  std::vector<Table> small;
  // Together these hold as many rectangles as the large table, but changing them all takes ten
  // frames instead of one.
  for (int i = 0; i < 10; ++i) small.emplace_back(MakeCanvas(), 1000);
  const auto changeSmall = [&] {
    for (Table& table : small) table.Change();
  };
  CompareRuns(
      "layout of 10,000 rects / 10 times of 1,000", [&] { large.Change(); }, changeSmall, 1.2);
}

void CompareUnchanged() {
  constexpr int frames = 1000;
  const auto run = [] {
    for (int i = 0; i < frames; ++i) MainLoop::Step(0.01);
  };
  const SceneFrame scenes;
  const UIFrame ui;
  const Ptr<Transform> canvas = MakeCanvas();
  // Timed before the table exists, so the gap between the two numbers is what the resting
  // rectangles cost.
  const double empty = Seconds(run);
  const Table table(canvas, 10'000);
  const double full = Seconds(run);
  std::printf("an unchanged frame: %.2f µs without, %.2f µs with 10,000 rects\n", empty * 1e6 / frames, full * 1e6 / frames);
}

void CompareHits() {
  const SceneFrame scenes;
  const UIFrame ui;
  Table table(MakeCanvas(), 10'000);
  const double time = Seconds([] {
    for (int i = 0; i < 100; ++i) {
      // The pointer goes from x = 0 to 99, so each frame sees it at a new place.
      EventSystem::Current()->MovePointer(EventSystem::mousePointer, {static_cast<float>(i), 360});
      MainLoop::Step(0.01);
    }
  });
  // Seconds for 100 frames, times 1000 and divided by 100: 0.05 s is 0.5 ms a frame.
  std::printf("a frame with a moving mouse over 10,000 rects: %.2f ms\n", time * 10);
}

void CompareToggling() {
  const SceneFrame scenes;
  const UIFrame ui;
  const Ptr<Transform> canvas = MakeCanvas();
  Table table(canvas, 10'000);
  const Ptr<CanvasItem> item = canvas->GetComponentInChildren<CanvasItem>();
  const double time = Seconds([&] {
    for (int i = 0; i < 100; ++i) {
      // A hundred flips are fifty each way, so the mean covers both and the item ends as it began.
      item->SetEnabled(!item->enabled());
      MainLoop::Step(0.01);
    }
  });
  std::printf("a frame in which one of 10,000 rects appears or goes: %.2f ms\n", time * 10);
}

}  // namespace
}  // namespace zarn

int main() {
  zarn::CompareSizes();
  zarn::CompareUnchanged();
  zarn::CompareHits();
  zarn::CompareToggling();
}
