/*
 * Checks the arithmetic of layout helpers and the way guides and partitioned buttons react to a
 * pointer. The tests build small trees from text, step the bench where layouts must settle or time
 * must pass, and then read positions, sizes or notes. The expected numbers follow from the sizes
 * in that text, so a change there means working them out again.
 */
#include "app/ui/guide/guide_ui.h"
#include "app/ui/layout/aspect_fitters.h"
#include "app/ui/layout/auto_scroller.h"
#include "app/ui/layout/child_layouts.h"
#include "app/ui/layout/device_adapters.h"
#include "app/ui/widgets/window_buttons.h"
#include "engine/physics2d/collider2d.h"
#include "engine/ui/layout/grid_layout_group.h"
#include "engine/ui_bench.h"

namespace zarn {
namespace {

TEST(AutoScrollers, GoToTheEndWaitAndBeginAnew) {
  UIBench bench;
  const auto made = bench.MakeUI(
      R"({transform: {$type: "RectTransform", sizeDelta: [100, 30]}, components: [{$type: "RectMask"}], name: "Mask", children: [
    {name: "Text", transform: {$type: "RectTransform", sizeDelta: [150, 30]}, components: [{$type: "AutoScroller", m_rectMask: "@Mask", m_scrollType: "Horizontal",
     m_startScrollDelay: 1, m_scrollSpeed: 50, m_scrollInterval: 2, m_scrollIntervalWaitStart: 1}]}]})");
  const Ptr<RectTransform> text = RectOf(*made->transform().Find("Text"));
  const auto after = [&](float seconds) {
    bench.Step(static_cast<int>(std::lround(seconds / FrameTime::fixedDeltaTime)));
    return text->anchoredPosition().x;
  };
  // The text is 50 wider than the mask, so centred it ranges from 25 to -25. It waits 1 s, runs 50
  // units at 50 a second until 2 s, rests until 4 s, then jumps back and waits until 5 s. The
  // checks fall at 0.9, 1.6, 2.5, 3.5 and 5 s; at 1.6 s it is near 25 - 30 = -5, within the 7
  // allowed around 0.
  EXPECT_NEAR(after(0.9f), 25, 0.5f) << "its left edge stands at that of the mask";
  EXPECT_NEAR(after(0.7f), 0, 7);
  EXPECT_NEAR(after(0.9f), -25, 0.5f);
  EXPECT_NEAR(after(1), -25, 0.5f);
  EXPECT_NEAR(after(1.5f), 25, 0.5f);
  text->SetSize(0, 80);
  EXPECT_NEAR(after(0.1f), 0, 0.5f) << "it fits, and stands where its author put it";
}

// Each kind's own arithmetic, on one parent.
TEST(Fitters, KeepRatiosAndFillParents) {
  // In a parent of 300 × 100, a child of 100 × 50 fits 3 times across and 2 times down; the
  // smaller factor, 2, wins unless the upper limit of 1.5 cuts it. The aspect of 2 gives 200 ×
  // 100, because a width of 300 would need a height of 150.
  const struct {
    std::string component;
    Vector2 size, expectedSize;
    float scale;
  } cases[] = {
      {R"({$type: "UIFillParentByScale", BaseOnWidth: true, BaseOnHeight: true})", {100, 50}, {100, 50}, 2},
      {R"({$type: "UIFillParentByScale", BaseOnWidth: true, BaseOnHeight: true, MinMax: [-1, 1.5]})",
       {100, 50},
       {100, 50},
       1.5f},
      {R"({$type: "UILockAspect", SelfAspect: 2, BaseOnWidth: true, BaseOnHeight: true})", {300, 100}, {200, 100}, 1},
      {R"({$type: "DpiAdapter", m_isScaleAdapter: true, m_scaleFollowStyleSheet: false})", {50, 50}, {50, 50}, 1},
  };
  for (const auto& c : cases) {
    UIBench bench;
    const auto parent = bench.MakeUI(R"({transform: {$type: "RectTransform", sizeDelta: [300, 100]}})");
    const auto child = bench.MakeUI("{transform: {$type: \"RectTransform\", sizeDelta: [" + std::to_string(c.size.x) + ", " +
                                        std::to_string(c.size.y) + "]}, components: [" + c.component + "]}",
                                    parent);
    bench.Step(2);
    EXPECT_EQ(RectOf(*child)->rect().size(), c.expectedSize) << c.component;
    EXPECT_FLOAT_EQ(child->transform().localScale().x, c.scale) << c.component;
  }
}

TEST(ChildLayouts, ShareTheRoom) {
  UIBench bench;
  const std::string child = R"({transform: {$type: "RectTransform", sizeDelta: [80, 20]}})";
  const auto row = bench.MakeUI(
      R"({transform: {$type: "RectTransform", sizeDelta: [300, 40]}, components: [{$type: "FlexibleVerticalLayout", m_maxSpacing: 50}], children: [)" +
      child + "," + child + "," + child + "]}");
  bench.Step();
  const auto places = [&] {
    std::string all;
    for (int i = 0; i < row->transform().childCount(); ++i)
      all += std::to_string(std::lround(RectOf(*row->transform().GetChild(i))->anchoredPosition().x)) + " ";
    return all;
  };
  // The children are spread along x. Three take 240 of the 300, and the 60 left over are shared
  // out as 20 for each, below the allowed 50. Four need 320, so the spacing stops at 0 instead of
  // turning negative, and the row runs over by 20.
  EXPECT_EQ(places(), "0 100 200 ");
  bench.MakeUI(child, row);
  bench.Step();
  EXPECT_EQ(places(), "0 80 160 240 ");

  const auto union_ = bench.MakeUI(R"({transform: {$type: "RectTransform"}, components: [{$type: "FitChildren"}], children: [
    {transform: {$type: "RectTransform", sizeDelta: [100, 20], anchoredPosition: [500, 0]}}, {transform: {$type: "RectTransform", sizeDelta: [60, 40]}}]})");
  // The greatest width and the greatest height are taken, 100 and 40; the offset of 500 doesn't
  // count.
  EXPECT_EQ(union_->GetComponent<FitChildren>()->GetRect().size(), Vector2(100, 40));

  const auto grid = bench.MakeUI(
      R"({transform: {$type: "RectTransform"}, components: [{$type: "GridLayoutGroup"}, {$type: "GridCellAdapter", HorizontalAdapt: true, MinWidth: 120}],
    children: [{transform: {$type: "RectTransform"}, components: [{$type: "LayoutElement", preferredWidth: 140}]}]})");
  bench.Step(3);
  // The child's preferred width of 140 is above MinWidth, so it is taken as it is.
  EXPECT_EQ(grid->GetComponent<GridLayoutGroup>()->cellSize(), Vector2(140, 100));
}

TEST(Guides, LeadThroughTheirPages) {
  UIBench bench;
  const std::string page =
      R"({transform: {$type: "RectTransform", sizeDelta: [200, 100]}, components: [{$type: "CanvasItem"}, {$type: "Image"}]})";
  const auto made =
      bench.MakeUI(R"({transform: {$type: "RectTransform"}, components: [{$type: "GuideUIDescPages"}], children: [)" + page +
                   "," + page + "]}");
  const auto pages = made->GetComponent<GuideUIDescPages>();
  pages->OnFinish.Add([] { Bench::Note("finished"); });
  pages->SwitchPage(0);
  // There is no page 7, so page 0 stays the one shown, as the first turn of the loop checks. The
  // tap on page 1, the last, finishes the guide and hides it.
  pages->SwitchPage(7);
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(Bench::TakeNotes(), "");
    EXPECT_TRUE(made->transform().GetChild(i)->gameObject().activeSelf());
    EXPECT_FALSE(made->transform().GetChild(1 - i)->gameObject().activeSelf());
    bench.Tap(made);
  }
  EXPECT_EQ(Bench::TakeNotes(), "finished");
  EXPECT_FALSE(made->activeSelf());
}

class NotingPart : public Component,
                   public IPointerDownHandler,
                   public IBeginDragHandler,
                   public IDragHandler,
                   public IEndDragHandler {
 public:
  void OnPointerDown(PointerEvent&) override { Bench::Note(name() + ":down"); }
  void OnBeginDrag(PointerEvent&) override { Bench::Note(name() + ":begin"); }
  // Leaves no note, so the result doesn't depend on how many moves a drag is made of.
  void OnDrag(PointerEvent&) override {}
  void OnEndDrag(PointerEvent&) override { Bench::Note(name() + ":end"); }
};

TEST(PartitionButtons, PassEventsToTheirParts) {
  UIBench bench;
  const auto made = bench.MakeUI(
      R"({transform: {$type: "RectTransform", sizeDelta: [200, 100]}, components: [{$type: "Image"}, {$type: "PartitionButton",
      m_bindings: [{Collider: "@Left", Target: "@Left"}, {Collider: "@Right", Target: "@Right"}]}], children: [
    {name: "Left", transform: {$type: "RectTransform", anchoredPosition: [-50, 0]}, components: [{$type: "BoxCollider2D", size: [100, 100]}]},
    {name: "Right", transform: {$type: "RectTransform", anchoredPosition: [50, 0]}, components: [{$type: "BoxCollider2D", size: [120, 100]}]}]})");
  for (const char* name : {"Left", "Right"}) made->transform().Find(name)->gameObject().AddComponent<NotingPart>();
  const Vector2 middle = bench.MiddleOf(made);
  // From the middle, the colliders cover -100 to 0 and -10 to 110, so -60 lies in Left alone and
  // 60 in Right alone. The press and the begin go to the part under the start, the end to the part
  // under the pointer at the release.
  bench.Drag(middle + Vector2(-60, 0), middle + Vector2(60, 0), 1);
  bench.Release(middle + Vector2(60, 0));
  bench.Step();
  EXPECT_EQ(Bench::TakeNotes(), "Left:down Left:begin Right:end");
}

}  // namespace
}  // namespace zarn
