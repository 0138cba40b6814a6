/*
 * Checks how layout groups place and size their children, how wishes are weighed, and when layouts
 * are worked out again. Boxes are made from templates, a frame or an immediate rebuild settles
 * them, and Places turns the result into a string that can be compared at a glance. The later
 * tests change things in the middle of a rebuild, by resizing, rebuilding or destroying from
 * within a reaction. The numbers follow from the size of the box, so a case can be recalculated by
 * hand.
 */
#include <gmock/gmock.h>

#include "engine/core/format.h"
#include "engine/ui/layout/grid_layout_group.h"
#include "engine/ui/layout/layout_element.h"
#include "engine/ui/layout/line_layout_group.h"
#include "engine/ui/witnesses.h"
#include "engine/ui_bench.h"

namespace zarn {
namespace {

class Layouts : public testing::Test {
 protected:
  // Makes a box of a size with one component and so many children, each with a Wish.
  Ptr<RectTransform> Make(const std::string& size, const std::string& components, const std::vector<std::string>& wishes) {
    std::string children;
    for (const std::string& wish : wishes) {
      // An empty wish leaves the component with its defaults. The size of 50 × 20 is what counts
      // where the group doesn't control its children.
      children += "{transform: {$type: 'RectTransform', sizeDelta: [50, 20]}, components: [{$type: 'Wish', " + wish + "}]},";
    }
    return RectOf(*bench.MakeUI("{transform: {$type: 'RectTransform', sizeDelta: " + size + "}, components: [" + components +
                                "], children: [" + children + "]}"));
  }

  // Each child as "left,top,widthxheight", from the upper left of the box.
  static std::string Places(const Ptr<RectTransform>& box) {
    std::string places;
    for (int i = 0; i < box->childCount(); ++i) {
      const Ptr<RectTransform> child = Cast<RectTransform>(box->GetChild(i));
      // Corner 1 is the upper left one. Scale is not taken into account, and children that are
      // inactive or ignored are listed too.
      const Vector3 corner = child->GetLocalCorners()[1] + child->localPosition();
      const Rect rect = child->rect();
      // Heights are measured downwards from the top edge, the other way round than in the
      // rectangles.
      places += (i > 0 ? " " : "") + Format("{0:0.#},{1:0.#},{2:0.#}x{3:0.#}", corner.x - box->rect().x,
                                            box->rect().yMax() - corner.y, rect.width, rect.height);
    }
    return places;
  }

  UIBench bench;
};

// The room is 300 × 100. In the first case 200 are left over and each child gets 100 of them, so
// the second begins at 150. In the second, 50 + 5 + 50 leave 195 on the left and 80 above. In the
// third, the padding leaves 297, so x = 3 + (297 - 50) / 2 = 126.5, and the second child begins at
// 4 + 20 + 5 = 29.
TEST_F(Layouts, PlaceChildrenInLines) {
  const struct {
    const char* group;
    std::vector<std::string> wishes;
    const char* places;
  } cases[] = {
      // Own sizes, spread over the room that is left.
      {"{$type: 'HorizontalLayoutGroup'}", {"", ""}, "0,0,50x20 150,0,50x20"},
      {"{$type: 'HorizontalLayoutGroup', childForceExpandWidth: false, childForceExpandHeight: false, spacing: 5, "
       "childAlignment: 'LowerRight'}",
       {"", ""},
       "195,80,50x20 250,80,50x20"},
      {"{$type: 'VerticalLayoutGroup', childForceExpandHeight: false, spacing: 5, padding: {left: 3, top: 4}, "
       "childAlignment: 'UpperCenter'}",
       {"", ""},
       "126.5,4,50x20 126.5,29,50x20"},
      // Wishes: minimum 10 + 20, preferred 100 + 100, and twice the share for the second.
      {"{$type: 'HorizontalLayoutGroup', childControlWidth: true, childForceExpandWidth: false, childForceExpandHeight: "
       "false}",
       {"min: [10, 0], preferred: [100, 0], flexible: [1, 0]", "min: [20, 0], preferred: [100, 0], flexible: [3, 0]"},
       "0,0,125x20 125,0,175x20"},
      {"{$type: 'HorizontalLayoutGroup', childControlWidth: true, childForceExpandWidth: false, childForceExpandHeight: "
       "false}",
       {"min: [100, 0], preferred: [300, 0]", "min: [100, 0], preferred: [300, 0]"},
       "0,0,150x20 150,0,150x20"},
      {"{$type: 'HorizontalLayoutGroup', childControlWidth: true}",
       {"min: [200, 0]", "min: [200, 0]"},
       "0,0,200x20 200,0,200x20"},
      // Across the line: as preferred, or all of it.
      {"{$type: 'VerticalLayoutGroup', childControlWidth: true, childControlHeight: true, childForceExpandWidth: false, "
       "childForceExpandHeight: false, childAlignment: 'UpperRight'}",
       {"preferred: [80, 30]", "preferred: [80, 30], flexible: [1, 0]", "preferred: [400, 10]"},
       "220,0,80x30 0,30,300x30 0,60,300x10"},
  };
  // With wishes, 300 - 200 = 100 are shared 1 to 3, giving 125 and 175. Where 600 are preferred
  // and 200 are the minimum, 300 is a quarter of the way, so each gets 100 + 200 / 4 = 150.
  // Minimums of 200 each are kept though they overflow the box. Across the line a child gets its
  // preferred size but no more than the box has: 80 stays 80, and 400 becomes 300. One that is
  // flexible takes the whole width.
  for (const auto& [group, wishes, places] : cases) {
    SCOPED_TRACE(group);
    auto box = Make("[300, 100]", group, wishes);
    bench.Step();
    EXPECT_EQ(Places(box), places);
  }
}

TEST_F(Layouts, CountTheScaleOfChildrenWhereToldTo) {
  auto box =
      Make("[300, 100]", "{$type: 'HorizontalLayoutGroup', childScaleWidth: true, childForceExpandWidth: false}", {"", ""});
  box->GetChild(0)->SetLocalScale({2, 2, 2});
  Layout::RebuildImmediate(*box);
  // Positions are those of the centres. The first child takes 50 * 2 = 100, so its centre is at
  // 50, and the second begins at 100 with its centre at 125.
  EXPECT_EQ(box->GetChild(0)->localPosition().x - box->rect().x, 50);
  EXPECT_EQ(box->GetChild(1)->localPosition().x - box->rect().x, 125);
}

// Three columns fit into 150, as 3 * 40 + 2 * 10 = 140, and three rows into 100. A start at the
// lower right means that corner of the block of cells, not of the box. With two fixed columns the
// wish is 1 + 40 + 10 + 40 + 2 = 93 wide and 3 + 3 * 30 + 2 * 5 + 4 = 107 high. A single row is 5
// * 40 + 4 * 10 = 240 wide, so centring it in 150 begins at -45.
TEST_F(Layouts, PlaceChildrenInGrids) {
  const std::string grid = "{$type: 'GridLayoutGroup', cellSize: [40, 30], spacing: [10, 5], ";
  const std::vector<std::string> five(5, "");
  const struct {
    std::string settings;
    const char* places;
    Vector2 preferred;
  } cases[] = {
      {"}", "0,0,40x30 50,0,40x30 100,0,40x30 0,35,40x30 50,35,40x30", {90, 65}},
      {"startAxis: 'Vertical'}", "0,0,40x30 0,35,40x30 0,70,40x30 50,0,40x30 50,35,40x30", {90, 65}},
      {"startCorner: 'LowerRight'}", "100,35,40x30 50,35,40x30 0,35,40x30 100,0,40x30 50,0,40x30", {90, 65}},
      {"constraint: 'FixedColumnCount', constraintCount: 2, padding: {left: 1, right: 2, top: 3, bottom: 4}}",
       "1,3,40x30 51,3,40x30 1,38,40x30 51,38,40x30 1,73,40x30",
       {93, 107}},
      {"constraint: 'FixedRowCount', constraintCount: 1, childAlignment: 'MiddleCenter'}",
       "-45,35,40x30 5,35,40x30 55,35,40x30 105,35,40x30 155,35,40x30",
       {240, 30}},
  };
  for (const auto& [settings, places, preferred] : cases) {
    SCOPED_TRACE(settings);
    auto box = Make("[150, 100]", grid + settings, five);
    bench.Step();
    EXPECT_EQ(Places(box), places);
    // Without a constraint the preferred width is that of two columns, 40 + 10 + 40, even where
    // three are placed.
    EXPECT_EQ(Vector2(Layout::Preferred(*box, 0), Layout::Preferred(*box, 1)), preferred);
  }
}

TEST_F(Layouts, LeaveSomeChildrenAlone) {
  auto box = Make("[300, 100]", "{$type: 'HorizontalLayoutGroup', childForceExpandWidth: false}", {"", "", "", ""});
  box->GetChild(1)->gameObject().AddComponent<LayoutElement>()->SetIgnoreLayout(true);
  bench.Step();
  const std::string before = Places(box);
  // The ignored child keeps its own place in the middle of the box, and the next one closes up to
  // 50 as if it weren't there.
  EXPECT_THAT(before, testing::StartsWith("0,0,50x20 125,40,50x20 50,0"));
  box->GetChild(0)->gameObject().SetActive(false);
  bench.Step();
  // The others move up when the first is switched off.
  EXPECT_THAT(Places(box), testing::HasSubstr(" 0,0,50x20 50,0,50x20"));
  NamedObject::Destroy(&box->GetChild(2)->gameObject());
  // Destroy doesn't take effect at once, unlike DestroyImmediate, so a second frame is given.
  bench.Step(2);
  EXPECT_THAT(Places(box), testing::EndsWith("125,40,50x20 0,0,50x20"));
}

TEST_F(Layouts, WeighTheOpinionsOfElements) {
  auto measure = [&](const std::string& components) {
    // The box itself is 1 × 1 and has no children, so the numbers come from its components alone.
    auto box = Make("[1, 1]", components, {});
    const LayoutExtent extent = Layout::Measure(*box, 0);
    return Format("{0:0.#} {1:0.#} {2:0.#}", extent.min, extent.preferred, extent.flexible);
  };
  EXPECT_EQ(measure(""), "0 0 0");
  // What is preferred is raised to the minimum, here from 3 to 5.
  EXPECT_EQ(measure("{$type: 'Wish', min: [5, 0], preferred: [3, 0]}"), "5 5 0");
  // Of equals, the larger wish counts.
  EXPECT_EQ(measure("{$type: 'Wish', preferred: [3, 0]}, {$type: 'Wish', preferred: [8, 0]}"), "0 8 0");
  // The higher priority wins even with the smaller wish. It says nothing about flexible, so there
  // the other one is heard.
  EXPECT_EQ(measure("{$type: 'Wish', preferred: [3, 0], priority: 1}, {$type: 'Wish', preferred: [8, 0], flexible: [2, 0]}"),
            "0 3 2");
  EXPECT_EQ(measure("{$type: 'Wish', preferred: [3, 0]}, {$type: 'Wish', preferred: [8, 0], enabled: false}"), "0 3 0");
  // The LayoutElement outranks the Wish, so the minimum is 6 and not 9. Its preferred width isn't
  // set, which leaves the 1 of the Wish, raised to 6.
  EXPECT_EQ(measure("{$type: 'LayoutElement', minWidth: 6}, {$type: 'Wish', min: [9, 0], preferred: [1, 0]}"), "6 6 0");
  EXPECT_EQ(measure("{$type: 'PreferredIsMinimum'}, {$type: 'Wish', preferred: [7, 0]}"), "7 7 0");
}

TEST_F(Layouts, FitBoxesToTheirContent) {
  auto box = Make("[10, 10]", "{$type: 'VerticalLayoutGroup', spacing: 4}, {$type: 'ContentSizeFitter', verticalFit: true}",
                  {"", "", ""});
  bench.Step();
  // Three rows of 20 and two gaps of 4 make 68. The width stays, as only the vertical fit is on.
  EXPECT_EQ(box->rect().size(), Vector2(10, 68));
  bench.MakeUI("{transform: {$type: 'RectTransform', sizeDelta: [50, 100]}}", &box->gameObject());
  bench.Step();
  // The new child adds 100 and one more gap of 4, and begins at 3 * 24 = 72.
  EXPECT_EQ(box->rect().size(), Vector2(10, 172));
  EXPECT_THAT(Places(box), testing::EndsWith("0,72,50x100"));
}

TEST_F(Layouts, SettleFromTheInsideOut) {
  // A column as high as its rows, in a row that is as wide as its columns.
  auto outer = RectOf(*bench.MakeUI(R"({transform: {$type: "RectTransform", sizeDelta: [300, 100]},
    components: [{$type: "HorizontalLayoutGroup", childControlWidth: true, childControlHeight: true,
                  childForceExpandWidth: false, childForceExpandHeight: false}],
    children: [
      {transform: {$type: "RectTransform"},
       components: [{$type: "VerticalLayoutGroup", childForceExpandWidth: false, childForceExpandHeight: false}],
       children: [{name: "Text", transform: {$type: "RectTransform", sizeDelta: [30, 10]}},
                  {transform: {$type: "RectTransform", sizeDelta: [40, 10]}}]},
      {transform: {$type: "RectTransform"}, components: [{$type: "LayoutElement", preferredWidth: 5, preferredHeight: 5}]}]})"));
  bench.Step();
  // The column is as wide as its widest row, 40, and as high as both, 20. One frame must be
  // enough, so the inner sizes have to be known before the outer group places anything.
  EXPECT_EQ(Places(outer), "0,0,40x20 40,0,5x5");
}

TEST_F(Layouts, NobodyIsForgottenAndNobodyLoops) {
  auto box = Make("[10, 10]", "{$type: 'Restless'}", {});
  auto restless = box->GetComponent<Restless>();
  // Marked just once by the test, it still gets a turn in each frame, and exactly one, so
  // something that never settles can't hold up a frame.
  Layout::MarkForRebuild(*box);
  for (int frame = 1; frame <= 3; ++frame) {
    bench.Step();
    EXPECT_EQ(restless->turns, frame);
  }
  // One that depends on another's size settles in the same frame, whoever was marked first.
  auto outer = RectOf(*bench.MakeUI(R"({transform: {$type: "RectTransform", sizeDelta: [300, 100]},
    components: [{$type: "HorizontalLayoutGroup", childControlWidth: true}],
    children: [{transform: {$type: "RectTransform"}, children: [
      {transform: {$type: "RectTransform", anchorMin: [0, 0], anchorMax: [1, 1], sizeDelta: [0, 0]},
       components: [{$type: "HorizontalLayoutGroup", childControlWidth: true}],
       children: [{name: "Inner", transform: {$type: "RectTransform"}}]}]}]})"));
  bench.Step();
  auto inner = RectOf(*GameObject::Find("Inner"));
  // The inner group gets its size by stretching with its parent, not from a group directly above
  // it. The outer width must therefore pass through the anchors first.
  EXPECT_EQ(inner->rect().width, 300);
  outer->SetSize(0, 200);
  bench.Step();
  EXPECT_EQ(inner->rect().width, 200);
}

TEST_F(Layouts, SeeChangesOfWhatTheyHavePlacedAlready) {
  bench.MakeUI(R"({transform: {$type: "RectTransform", sizeDelta: [100, 100]},
    components: [{$type: "VerticalLayoutGroup", childControlHeight: true}],
    children: [
      {name: "First", transform: {$type: "RectTransform"}, components: [{$type: "HorizontalLayoutGroup", childControlWidth: true}],
       children: [{name: "Cell", transform: {$type: "RectTransform"}}]},
      {name: "Second", transform: {$type: "RectTransform"}, components: [{$type: "SizeWitness"}]}]})");
  auto first = RectOf(*GameObject::Find("First")), cell = RectOf(*GameObject::Find("Cell"));
  // By the time the second child gets its size, the first has been laid out already. Its new width
  // of 70 has to reach the cell inside it all the same.
  GameObject::Find("Second")->GetComponent<SizeWitness>()->reaction = [&] { first->SetSize(0, 70); };
  bench.Step(2);
  EXPECT_EQ(cell->rect().width, 70);
}

TEST_F(Layouts, MayBeRebuiltInTheMiddleOfARebuild) {
  auto other = Make("[100, 100]", "{$type: 'HorizontalLayoutGroup', childControlWidth: true}", {"", ""});
  auto box = Make("[300, 100]", "{$type: 'VerticalLayoutGroup', childControlWidth: true}", {"", "", ""});
  auto witness = box->GetChild(0)->gameObject().AddComponent<SizeWitness>();
  witness->reaction = [&] {
    other->SetSize(0, 60);
    // This starts a whole rebuild while that of the other box is under way, and neither may mix up
    // the children of the other.
    Layout::RebuildImmediate(*other);
    EXPECT_EQ(Places(other), "0,0,30x20 30,0,30x20");
  };
  bench.Step();
  // Three rows of 20 leave 40 of the 100, so each one gets a third of the height, 33.3.
  EXPECT_EQ(Places(box), "0,0,300x20 0,33.3,300x20 0,66.7,300x20");
  // Or lose one of those that it places.
  witness->reaction = [&] { NamedObject::DestroyImmediate(&box->GetChild(1)->gameObject()); };
  // The new width resizes the first child and so sets off the reaction. Two children remain, each
  // with half of the height, which also shows that it ran once: a second run would have removed
  // another.
  box->SetSize(0, 200);
  bench.Step(2);
  EXPECT_EQ(Places(box), "0,0,200x20 0,50,200x20");
}

TEST_F(Layouts, UnchangedOnesAreLeftAlone) {
  auto box = Make("[300, 100]", "{$type: 'HorizontalLayoutGroup', childControlWidth: true}", {"", ""});
  auto wish = box->GetComponentInChildren<Wish>();
  bench.Step(2);
  const int before = wish->calculations;
  bench.Step(5);
  // Five idle frames must not ask for the wish again.
  EXPECT_EQ(wish->calculations, before);
  // Half-way through, the children are gone.
  Layout::MarkForRebuild(*box);
  // The box is gone while it still waits for its rebuild, and the next frame has to cope with
  // that.
  NamedObject::DestroyImmediate(&box->gameObject());
  bench.Step();
}

}  // namespace
}  // namespace zarn
