/*
 * Checks lists that show many items with few children, the views that scroll, snap and nest around
 * them, and lists that copy templates. A recycling list keeps its children and, when the content
 * is scrolled, moves those that left the view to the items coming in and fills them through
 * onPopulateChild. In these tests item i is shown by child i modulo the number of children.
 * Content hangs from its upper left corner, so a positive y scrolls down the list.
 */
#include "app/ui/layout/grid_layout_group_cycle.h"
#include "app/ui/layout/line_layout_group_cycle.h"
#include "app/ui/layout/template_lists.h"
#include "app/ui/widgets/scroll_rect_snap.h"
#include "engine/anim/animation_frame.h"
#include "engine/ui_bench.h"

namespace zarn {
namespace {

using namespace Moxa::UI;

// A list of the given kind in a view of 100 × 100, with children of 100 × 20 that note what they are filled with.
template <class T> class ListBench : public UIBench {
 public:
  // Both texts are pasted into the middle of JSON objects, settings into the list's and view into
  // the scroll view's, so one that isn't empty must begin with a comma, as in ", spacing: 5".
  explicit ListBench(int children, const std::string& settings = "", const std::string& view = "") {
    std::string items;
    for (int i = 0; i < children; ++i) {
      items += R"({name: ")" + std::to_string(i) + R"(", transform: {$type: "RectTransform", sizeDelta: [100, 20]}},)";
    }
    if (!items.empty()) items.pop_back();
    const std::string type = std::is_same_v<T, GridLayoutGroupCycle>         ? "GridLayoutGroupCycle"
                             : std::is_same_v<T, HorizontalLayoutGroupCycle> ? "HorizontalLayoutGroupCycle"
                                                                             : "VerticalLayoutGroupCycle";
    scroll =
        MakeUI(
            R"({transform: {$type: "RectTransform"}, components: [{$type: "ScrollView", content: "@Content", inertia: false)" +
            view +
            R"(}, {$type: "ScrollRectSnap", autoSnap: false}], children: [{name: "Content",
                       transform: {$type: "RectTransform", pivot: [0, 1], anchorMin: [0, 1], anchorMax: [0, 1]},
                       components: [{$type: "ContentSizeFitter", horizontalFit: true, verticalFit: true}, {$type: ")" +
            type + "\"" + settings + "}], children: [" + items + "]}]}")
            ->template GetComponent<ScrollView>();
    list = scroll->content->template GetComponent<T>();
    list->onPopulateChild = [](Ptr<GameObject> child, int32_t item) { Note(child->name() + ":" + std::to_string(item)); };
    Step();
  }

  // Of the active children, in their order: how far each is from the upper left of the list.
  std::string Places(int axis = 1) {
    // The order is that of the siblings, not of the places: once children are reused, a later item
    // can come first, as in "140 160 40".
    std::string places;
    for (int i = 0; i < list->transform().childCount(); ++i) {
      const auto child = RectOf(*list->transform().GetChild(i));
      if (!child->gameObject().activeSelf()) continue;
      // localPosition is that of the pivot; the rect's left and top edges lead from there to the
      // upper left corner. As y points up, it is negated to count downwards.
      const Vector2 corner = child->localPosition().XY() + Vector2(child->rect().min().x, child->rect().max().y);
      places += (places.empty() ? "" : " ") + std::to_string(static_cast<int>(axis == 0 ? corner.x : -corner.y));
    }
    return places;
  }
  void ScrollTo(Vector2 place) {
    scroll->SetNormalizedPosition(place);
    Step();
  }

  AnimationFrame tweens;
  Ptr<ScrollView> scroll;
  Ptr<T> list;
};

TEST(RecyclingLists, ShowLongColumnsWithFewChildren) {
  ListBench<VerticalLayoutGroupCycle> bench(7);
  EXPECT_EQ(bench.Places(), "") << "there is nothing to show";
  bench.list->SetSize(10'000);
  EXPECT_EQ(bench.TakeNotes(), "0:0 1:1 2:2 3:3 4:4 5:5 6:6");
  EXPECT_EQ(bench.Places(), "0 20 40 60 80 100 120");
  EXPECT_EQ(bench.scroll->content->rect().height, 200'000);
  bench.Step();
  // 45 hides items 0 and 1, which end at 20 and 40, and brings item 7 into view at 140. The two
  // freed children go to 7 and 8, at 140 and 160.
  bench.scroll->content->SetAnchoredPosition({0, 45});
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(), "0:7 1:8") << "only what came into view";
  EXPECT_EQ(bench.Places(), "140 160 40 60 80 100 120");
  bench.scroll->content->SetAnchoredPosition({0, 50});
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(), "");
  // A rect has its y at the lower edge: 10,000 × 20 = 200,000 below the top. An index outside the
  // list gives no rect instead of an error.
  EXPECT_EQ(bench.list->GetCellRect(9999), Rect(0, -200'000, 100, 20));
  EXPECT_FALSE(bench.list->GetCellRect(10'000));
  EXPECT_FALSE(bench.list->GetCellRect(-1));
}

TEST(RecyclingLists, ShrinkWhileTheyAreScrolled) {
  ListBench<VerticalLayoutGroupCycle> bench(7);
  bench.list->SetSize(100);
  bench.Step();
  bench.ScrollTo({0, 0});
  bench.TakeNotes();
  bench.list->SetSize(3);
  bench.Step(3);
  EXPECT_EQ(bench.Places(), "0 20 40");
  bench.list->SetSize(0);
  bench.Step(2);
  EXPECT_EQ(bench.Places(), "");
  EXPECT_EQ(bench.list->preferredHeight(), 0);
  // An empty list has no item to clamp the index to, so it throws; JumpToItems shows -5 and 103
  // being clamped.
  EXPECT_THROW(bench.list->JumpToItem(0), ArgumentError);
}

TEST(RecyclingLists, MayChangeWhileTheyAreFilled) {
  ListBench<VerticalLayoutGroupCycle> bench(7);
  bench.list->onPopulateChild = [&](Ptr<GameObject>, int32_t item) {
    // Shrinks the list from inside its own filling; the check for 50 keeps this from happening
    // again at size 7. Item 4 would throw if the filling went on with the old size.
    if (item == 3 && bench.list->size() == 50) bench.list->SetSize(2);
    if (item == 4) throw InvalidOperationError("no such row");
  };
  bench.list->SetSize(50);
  bench.Step(2);
  EXPECT_EQ(bench.Places(), "0 20");
  // Size 7 does reach item 4, and the error comes through to the caller. Items 5 and 6 are filled
  // in the next step, and 4 isn't tried again.
  EXPECT_THROW(bench.list->SetSize(7), InvalidOperationError);
  bench.list->onPopulateChild = [&](Ptr<GameObject>, int32_t item) { bench.Note(std::to_string(item)); };
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(), "5 6") << "one that fails doesn't keep the others from being filled";
}

TEST(RecyclingLists, TakeTheSizesThatTheyAreTold) {
  ListBench<VerticalLayoutGroupCycle> bench(6, ", spacing: 5");
  bench.list->AddOnGetCellSizeSimple(
      [](int32_t item, int32_t axis) { return axis == 1 ? static_cast<float>(10 * item) : 0; });
  bench.list->onGetCellSize = [](int32_t, int32_t, bool, bool) { return List<float>{7, 7, 0, 1}; };
  bench.list->SetSize(6);
  // The simple callback wins over onGetCellSize, whose 7 shows up nowhere. Item 0 gets 10 × 0 = 0,
  // which counts as no answer, so it takes the template's 20. With 5 between items the places are
  // 20 + 5 = 25, 25 + 10 + 5 = 40, 40 + 20 + 5 = 65 and so on.
  EXPECT_EQ(bench.Places(), "0 25 40 65 100 145") << "the first one has no answer and is as large as the template";
  bench.list->SetReversed(true);
  bench.Step(2);
  EXPECT_EQ(bench.list->GetCellRect(5)->max().y, 0) << "the last one comes first";
  // Heights of 20 + 10 + 20 + 30 + 40 + 50 = 170 and five gaps of 5 put its foot at 195.
  EXPECT_EQ(bench.list->GetCellRect(0)->min().y, -195);
}

TEST(RecyclingLists, MayBeAskedAndChangedWhileTheyAreMeasured) {
  ListBench<VerticalLayoutGroupCycle> bench(3);
  bench.list->SetSize(5000);
  bench.list->onGetCellSize = [&](int32_t, int32_t, bool, bool) {
    if (bench.list->size() == 4) EXPECT_FALSE(bench.list->GetCellRect(4999)) << "that was the old list";
    bench.list->Setsize(6000);
    return List<float>{30, 30, 0, 1};
  };
  bench.list->SetSize(4);
  EXPECT_FALSE(bench.list->GetCellRect(4));
  bench.Step(2);
  EXPECT_EQ(bench.list->GetCellRect(5999)->min().y, -180'000);
}

TEST(RecyclingLists, JumpToItems) {
  const auto place = [](auto& bench, int32_t item) {
    int32_t end = -1;
    bench.list->onJumpItemEnd = [&end](int32_t index) { end = index; };
    bench.list->JumpToItem(item);
    bench.Step(3);
    return std::pair(end, bench.scroll->content->anchoredPosition());
  };
  ListBench<VerticalLayoutGroupCycle> column(7);
  column.list->SetSize(100);
  // The item comes to rest at the lower edge of the view: its foot is at 51 × 20 = 1020, and less
  // the 100 of the view that is 920.
  EXPECT_EQ(place(column, 50), std::pair(50, Vector2(0, 51 * 20 - 100)));
  EXPECT_EQ(place(column, -5), std::pair(0, Vector2(0, 0)));
  EXPECT_EQ(place(column, 103), std::pair(99, Vector2(0, 1900)));
  column.list->SetSize(4);
  EXPECT_EQ(place(column, 3).first, 3) << "it reports though all is in view";
}

TEST(RecyclingLists, JumpSideways) {
  ListBench<HorizontalLayoutGroupCycle> row(3);
  row.list->SetSize(100);
  row.Step();
  row.list->JumpToItem(50);
  row.Step(3);
  EXPECT_NEAR(row.scroll->content->anchoredPosition().x, -5000, 0.01f);
  // Item 50 is shown by child 50 % 3 = 2, the last sibling, so its left edge at 50 × 100 closes
  // the string.
  EXPECT_TRUE(row.Places(0).ends_with(" 5000")) << row.Places(0);
}

TEST(RecyclingLists, MoveLinesOfGrids) {
  ListBench<GridLayoutGroupCycle> bench(
      10, R"(, cellSize: [20, 20], constraint: "FixedColumnCount", constraintCount: 5, size: 25)", ", horizontal: false");
  bench.Step(2);
  EXPECT_EQ(bench.TakeNotes(), "0:0 1:1 2:2 3:3 4:4 5:5 6:6 7:7 8:8 9:9");
  EXPECT_EQ(bench.Places(0), "0 20 40 60 80 0 20 40 60 80");
  bench.list->SetSize(50);
  bench.Step();
  bench.TakeNotes();
  bench.scroll->content->SetAnchoredPosition({0, 25});
  bench.Step();
  // Whole lines move: the first, from 0 to 20, has left the view at 25, so its five children
  // become items 10 to 14 in the third line, at 40.
  EXPECT_EQ(bench.TakeNotes(), "0:10 1:11 2:12 3:13 4:14");
  EXPECT_EQ(bench.Places(), "40 40 40 40 40 20 20 20 20 20");
  bench.list->SetStartCorner(GridLayoutGroup::Corner::LowerRight);
  bench.Step(2);
  // From the lower right, item 0 takes the last column, at 4 × 20 = 80, and the last of ten lines,
  // whose foot is at 200.
  EXPECT_EQ(bench.list->GetCellRect(0), Rect(80, -200, 20, 20));
}

TEST(SnappingViews, RestWithAnItemInTheMiddle) {
  ListBench<VerticalLayoutGroupCycle> bench(7);
  const auto snap = bench.scroll->GetComponent<ScrollRectSnap>();
  snap->onBeginSnap.Add([&](Vector2 way) { bench.Note("by " + std::to_string(static_cast<int>(way.y))); });
  snap->onEndSnap.Add([&](Ptr<Transform> item) { bench.Note(item ? "at " + item->name() : "nowhere"); });
  bench.list->SetSize(100);
  bench.Step(3);
  bench.TakeNotes();
  snap->SnapTo(50, 0.0f);
  // The middle of item 50 is at 50 × 20 + 10 = 1010, and less half the view that is 960. With a
  // duration of 0 it is there without a step.
  EXPECT_EQ(bench.scroll->content->anchoredPosition().y, 960);
  bench.Step();
  bench.TakeNotes();
  snap->autoSnap = true;
  bench.Step(5);
  bench.scroll->content->SetAnchoredPosition({0, 966});
  bench.Step(20);
  EXPECT_EQ(bench.scroll->content->anchoredPosition().y, 960);
  // The five steps at rest left no notes; the push of 6 starts the one snap, back to item 50 in
  // child 50 % 7 = 1.
  EXPECT_EQ(bench.TakeNotes(), "by -6 at 1");
  snap->SnapTo(1000);
  bench.Step(20);
  EXPECT_EQ(bench.TakeNotes(), "by 0 at 1") << "there is no such item";
  snap->ResetToEnd();
  EXPECT_EQ(bench.scroll->content->anchoredPosition().y, 1900);
  snap->ResetToStart();
  EXPECT_EQ(bench.scroll->content->anchoredPosition().y, 0);
}

TEST(SnappingViews, GoOnAfterTheirWindowWasClosedMeanwhile) {
  ListBench<VerticalLayoutGroupCycle> bench(7);
  const auto snap = bench.scroll->GetComponent<ScrollRectSnap>();
  bench.list->SetSize(100);
  bench.Step(2);
  snap->autoSnap = true;
  snap->SnapTo(50);
  bench.Step();
  // The view is closed one step into the snap. If the broken-off snap still counted as running,
  // the shift to 966 wouldn't be corrected after the view opens again.
  bench.scroll->gameObject().SetActive(false);
  bench.Step(3);
  bench.scroll->gameObject().SetActive(true);
  bench.scroll->content->SetAnchoredPosition({0, 966});
  bench.Step(20);
  EXPECT_EQ(bench.scroll->content->anchoredPosition().y, 960);
}

TEST(NestedViews, LeaveDragsToThoseAround) {
  UIBench bench(1000, 1000);
  const auto outer = bench.MakeUI(R"({transform: {$type: "RectTransform", sizeDelta: [200, 200]}, components: [
    {$type: "CanvasItem"}, {$type: "ScrollView", content: "@Page", vertical: false, movementType: "Unrestricted"}], children: [
      {name: "Page", transform: {$type: "RectTransform", sizeDelta: [200, 200]}, components: [
        {$type: "CanvasItem"}, {$type: "ScrollRectEx", content: "@Rows", horizontal: false, movementType: "Unrestricted"}], children: [
          {name: "Rows", transform: {$type: "RectTransform", sizeDelta: [200, 900]}}]}]})");
  const auto page = outer->GetComponent<ScrollView>()->content;
  const auto rows = page->GetComponent<ScrollRectEx>()->content;
  // 60 across against 20 along y: the outer view, which scrolls sideways, takes the whole drag,
  // and the inner rows don't move at all.
  bench.Drag({500, 500}, {560, 520});
  bench.Release({560, 520});
  bench.Step();
  EXPECT_GT(page->anchoredPosition().x, 30);
  EXPECT_EQ(rows->anchoredPosition().y, 0);
  const float x = page->anchoredPosition().x;
  outer->GetComponent<ScrollView>()->StopMovement();
  bench.Drag({500, 500}, {505, 560});
  EXPECT_GT(rows->anchoredPosition().y, 30);
  EXPECT_NEAR(page->anchoredPosition().x, x, 20);
}

TEST(TemplateLists, KeepWhatTheyHide) {
  UIBench bench;
  const auto list =
      bench
          .MakeUI(R"({transform: {$type: "RectTransform"}, components: [{$type: "UIList", TailObject: "@Tail"}],
    children: [{name: "Row"}, {name: "Tail"}]})")
          ->GetComponent<UIList>();
  const auto names = [&] {
    std::string names;
    for (int i = 0; i < list->transform().childCount(); ++i) {
      const auto child = list->transform().GetChild(i);
      if (child->gameObject().activeSelf()) names += child->name() + " ";
    }
    return names;
  };
  EXPECT_EQ(names(), "Tail ");
  list->Duplicate(3);
  EXPECT_EQ(names(), "Row000 Row001 Row002 Tail ");
  // Kept to show that a copy is hidden and reused, not destroyed: IndexOf doesn't find it while it
  // is hidden, and the next Duplicate(3) brings back this very object.
  const auto last = list->Last();
  list->Duplicate(1);
  EXPECT_EQ(names(), "Row000 Tail ");
  EXPECT_EQ(list->IndexOf(last), -1);
  list->Duplicate(3);
  EXPECT_EQ(list->Last(), last);
  EXPECT_EQ(list->IndexOf(&last->transform()), 2);
  EXPECT_EQ(list->DuplicateAppendOne()->name(), "Row003");
  list->Duplicate(-1);
  list->DestroyAllHiddenChild();
  bench.Step();
  // A negative count leaves no copy shown, so all of them were hidden and then destroyed. The
  // template Row is inactive too but stays, and with Tail that makes 2.
  EXPECT_EQ(list->transform().childCount(), 2);
}

TEST(TemplateLists, ShowChildrenByName) {
  UIBench bench;
  const auto list =
      bench
          .MakeUI(
              R"({transform: {$type: "RectTransform"}, components: [{$type: "UIDynamicList"}], children: [{name: "A"}, {name: "C"}]})")
          ->GetComponent<UIDynamicList>();
  const auto other = bench.MakeUI(R"({name: "B"})");
  list->ListTemplate.push_back(other);
  const auto first = list->GetTransform("A", 0);
  // "X" has no template and is passed over, so A, B and A stand at 0, 1 and 2. The first A is the
  // child that was there already, and C is hidden, not removed.
  list->SetChildren({"A", "X", "B", "A"});
  EXPECT_EQ(list->transform().GetChild(0), first);
  EXPECT_EQ(list->transform().GetChild(1)->name(), "B");
  EXPECT_EQ(list->GetTransform("A", 1)->siblingIndex(), 2);
  EXPECT_FALSE(list->GetTransform("C", 0)->gameObject().activeSelf());
  EXPECT_FALSE(list->SetSize(2));
  // The size counts hidden children too: A, B, A and C make 4, and two more of B make 6. The
  // unknown name below adds nothing.
  EXPECT_TRUE(list->SetSize(6, "B"));
  EXPECT_FALSE(list->SetSize(9, "X"));
  EXPECT_EQ(list->transform().childCount(), 6);

  const auto hidden = bench.MakeUI(
      R"({active: false, transform: {$type: "RectTransform"}, components: [{$type: "UIDynamicList"}], children: [{name: "A"}]})");
  hidden->GetComponent<UIDynamicList>()->SetChildren({"A", "A"});
  EXPECT_EQ(hidden->transform().childCount(), 2) << "before anybody sees it";
}

}  // namespace
}  // namespace zarn
