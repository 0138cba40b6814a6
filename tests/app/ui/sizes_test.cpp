/*
 * Checks how layout components compute sizes, scales and positions, mostly from tables of settings
 * and expected results. Each case builds a small tree from JSON, lets frames pass where the layout
 * needs them, and reads the rectangles back. Some components must act without a frame, as soon as
 * they are created or their rectangle changes, and those tests leave the frames out.
 */
#include "app/ui/layout/dynamic_sizes.h"
#include "app/ui/layout/flow_layout_group.h"
#include "app/ui/layout/layout_limits.h"
#include "app/ui/layout/ui_size_fitter.h"
#include "engine/ui/layout/grid_layout_group.h"
#include "engine/ui/layout/layout_element.h"
#include "engine/ui_bench.h"

namespace zarn {
namespace {

using namespace Moxa::UI;

TEST(FlowLayout, BreaksLinesLikeText) {
  // Three children of 100 by 20 go into 300 by 200. Two and a gap take 210, and a third would need
  // 320, so it starts a new line. UpperRight therefore begins at 300 - 210 = 90. The centred case
  // has 260 left inside its padding, so it begins at 20 + (260 - 210) / 2 = 45. LowerLeft fills
  // from the bottom up and puts the first child to the right of the second. In the vertical case
  // the last child ends exactly at 200, which still fits.
  const struct {
    std::string settings;
    std::string places;  // of the upper left corners
  } cases[] = {
      {R"(SpacingX: 10, SpacingY: 5)", "0,0 110,0 0,25"},
      {R"(SpacingX: 10, childAlignment: "UpperRight")", "90,0 200,0 200,20"},
      {R"(SpacingX: 10, childAlignment: "UpperCenter", padding: {left: 20, right: 20, top: 7})", "45,7 155,7 100,27"},
      {R"(SpacingX: 10, childAlignment: "LowerLeft")", "110,180 0,180 0,160"},
      {R"(SpacingX: 10, childAlignment: "MiddleLeft")", "0,80 110,80 0,100"},
      {R"(SpacingX: 10, ExpandHorizontalSpacing: true)", "0,0 200,0 0,20"},
      {R"(StartAxis: "Vertical", SpacingX: 10, SpacingY: 70)", "0,0 0,90 0,180"},
  };
  for (const auto& c : cases) {
    UIBench bench(1000, 1000);
    std::string children;
    for (int i = 0; i < 3; ++i) {
      children +=
          R"({transform: {$type: "RectTransform"}, components: [{$type: "LayoutElement", preferredWidth: 100, preferredHeight: 20}]},)";
    }
    children.pop_back();
    const auto flow = bench.MakeUI(R"({transform: {$type: "RectTransform", sizeDelta: [300, 200], pivot: [0, 1]},
                                       components: [{$type: "FlowLayoutGroup", )" +
                                   c.settings + "}], children: [" + children + "]}");
    bench.Step();
    std::string places;
    for (int i = 0; i < 3; ++i) {
      const auto child = RectOf(*flow->transform().GetChild(i));
      // The pivot of the parent is its upper left corner, so this is the child's corner measured
      // from there. The y is negated below to count downwards.
      const Vector2 corner = child->localPosition().XY() + Vector2(child->rect().min().x, child->rect().max().y);
      places += (i > 0 ? " " : "") + std::to_string(static_cast<int>(corner.x)) + "," +
                std::to_string(static_cast<int>(-corner.y));
    }
    EXPECT_EQ(places, c.places) << c.settings;
  }
}

TEST(Sizes, FollowContentWithinBounds) {
  // The first child reaches 90 + 60 = 150 across and 250 + 50 = 300 down, which gives 150 + 20 =
  // 170 and 300. Hidden children and those that ignore the layout don't count. Where the limits
  // contradict each other, the minimum wins, and an axis that isn't fitted stays at 100.
  const struct {
    std::string settings;
    Vector2 size;
  } cases[] = {
      {R"(m_fitHorizontal: true, WidthCalc: "ExtendBox", WidthAdd: 20)", {170, 100}},
      {R"(m_fitVertival: true, HeightCalc: "ChildrenExtends")", {100, 300}},
      {R"(m_fitHorizontal: true, m_maxWidth: 100, m_minWidth: 200)", {200, 100}},
      {R"(m_fitHorizontal: true, m_fitVertival: true)", {70, 60}},
  };
  for (const auto& c : cases) {
    UIBench bench;
    const auto box = bench.MakeUI(R"({transform: {$type: "RectTransform"}, components: [
      {$type: "LayoutElement", preferredWidth: 70, preferredHeight: 60}, {$type: "UISizeFitter", )" +
                                  c.settings + R"(}], children: [
        {transform: {$type: "RectTransform", sizeDelta: [120, 100], anchoredPosition: [90, -250]}},
        {active: false, transform: {$type: "RectTransform", sizeDelta: [900, 900]}},
        {transform: {$type: "RectTransform", sizeDelta: [900, 900]}, components: [{$type: "LayoutElement", ignoreLayout: true}]}]})");
    bench.Step(2);
    EXPECT_EQ(RectOf(*box)->rect().size(), c.size) << c.settings;
  }
}

TEST(Sizes, AreLimited) {
  UIBench bench;
  const auto box = bench.MakeUI(R"({transform: {$type: "RectTransform"}, components: [
    {$type: "LayoutElement", preferredWidth: 500, preferredHeight: 60}, {$type: "LayoutLimit", maxWidth: 300, controlHeight: false},
    {$type: "LayoutPreferred", height: true}]})");
  bench.Step();
  EXPECT_EQ(RectOf(*box)->rect().size(), Vector2(300, 100));
  // LayoutPreferred raises the minimum to the preferred size only for the height, where it is on.
  EXPECT_EQ(Layout::Min(*RectOf(*box), 0), 0);
  EXPECT_EQ(Layout::Min(*RectOf(*box), 1), 60);
}

TEST(Sizes, ScaleBetweenDesigns) {
  UIBench bench;
  const auto box = bench.MakeUI(R"({transform: {$type: "RectTransform"}, components: [{$type: "UISetScale",
    m_designScale: [{x: 1920, y: 1080, scale: [1.5, 1.5, 1.5]}, {x: 1280, y: 720, scale: [1, 1, 1]}], m_applyToList: ["@Child"]}],
    children: [{name: "Child"}]})");
  // Between two designs the scale follows the size: 1600 is halfway from 1280 to 1920, so it is
  // halfway from 1 to 1.5. Beyond the smallest and largest designs it stays at theirs.
  for (const auto& [size, scale] : {std::pair(Vector2(1600, 900), 1.25f), {{1000, 600}, 1}, {{2560, 1440}, 1.5f}}) {
    RectOf(*box)->SetSizeDelta(size);
    EXPECT_FLOAT_EQ(box->transform().GetChild(0)->localScale().x, scale) << size.x;
  }
}

TEST(Sizes, AreThereFromTheStart) {
  UIBench bench;
  const auto box = bench.MakeUI(
      R"({transform: {$type: "RectTransform", anchorMin: [0, 0], anchorMax: [1, 1], sizeDelta: [0, 0]}, components: [
    {$type: "UISetScale", m_designScale: [{x: 640, y: 360, scale: [2, 2, 2]}, {x: 1280, y: 720, scale: [3, 3, 3]}], m_applyToList: ["@Child"]},
    {$type: "UISetChildPositionByRatio", m_childrenPositionRatio: [[0.25, 0.5]]}], children: [{name: "Child"}]})");
  const Ptr<Transform> child = box->transform().GetChild(0);
  // No frame has passed, so both components must have worked on creation. The child's place is the
  // ratio times the size of the box: 0.25 * 1280 and 0.5 * 720.
  EXPECT_FLOAT_EQ(child->localScale().x, 3);
  EXPECT_EQ(child->localPosition(), Vector3(320, 360, 0));
}

TEST(Sizes, GrowCellsOnceForAllChanges) {
  UIBench bench;
  const auto grid = bench.MakeUI(
      R"({name: "Grid", transform: {$type: "RectTransform"}, components: [{$type: "GridLayoutGroup", cellSize: [50, 50]},
    {$type: "DynamicGrid", grid: "@Grid", init: [60, 0]}], children: [{transform: {$type: "RectTransform"}, components: [
      {$type: "DynamicContainer", widthMonitoreds: ["@Text"]}], children: [
        {name: "Text", transform: {$type: "RectTransform"}, components: [{$type: "LayoutElement", preferredWidth: 100}]}]}]})");
  bench.Step(4);
  EXPECT_EQ(grid->GetComponent<GridLayoutGroup>()->cellSize().x, 140);
  // The text now wants far less room than before, yet the cells must keep the width they reached.
  grid->GetComponentInChildren<LayoutElement>()->SetPreferredWidth(20);
  bench.Step(4);
  EXPECT_EQ(grid->GetComponent<GridLayoutGroup>()->cellSize().x, 140) << "they never shrink";
}

TEST(Sizes, WrapChildrenWithoutMovingThem) {
  UIBench bench(1000, 1000);
  const auto box = bench.MakeUI(R"({transform: {$type: "RectTransform"}, children: [
    {transform: {$type: "RectTransform", anchoredPosition: [100, 0]}}, {transform: {$type: "RectTransform", anchoredPosition: [300, 50]}}]})");
  const auto before = box->transform().GetChild(1)->position();
  box->AddComponent<ContentSizeWrapper>();
  // The children span 50 to 350 across and -50 to 100 up, measured from the old middle at 500,
  // 500. The box takes that size, its middle moves by 200 and 25, and the children are shifted
  // back to where they were on the screen.
  EXPECT_EQ(RectOf(*box)->rect().size(), Vector2(300, 150));
  EXPECT_EQ(UIBench::MiddleOf(box), Vector2(700, 525));
  EXPECT_EQ(box->transform().GetChild(1)->position(), before);
}

}  // namespace
}  // namespace zarn
