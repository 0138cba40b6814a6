/*
 * Checks where a RectTransform stands and how large it is, as seen from its parent, the world and
 * the screen, and what a canvas hands down to the items on it. Objects are built from template
 * text on a UIBench with a screen of 1000 × 500, so the middle of the canvas is at (500, 250) and
 * each expected number can be worked out by hand. Writes to a rect show at once, while a new
 * screen, sorting or camera is read back after a Step. Notes and errors gather in the bench until
 * a test takes them.
 */
#include <gmock/gmock.h>

#include <cmath>

#include "engine/ui/canvas_group.h"
#include "engine/ui/canvas_scaler.h"
#include "engine/ui/witnesses.h"
#include "engine/ui_bench.h"

namespace zarn {
namespace {

// The parent keeps the default anchors, so its middle is that of the canvas, and in its own space
// it reaches from (-200, -100) to (200, 100).
class Rects : public testing::Test {
 protected:
  // A box of 400 × 200 with its pivot in the middle.
  Rects() { parent = bench.MakeUI(R"({name: "Parent", transform: {$type: "RectTransform", sizeDelta: [400, 200]}})"); }

  // The text is spliced in among the fields of the RectTransform, so it must be a list with commas
  // and no braces of its own.
  Ptr<RectTransform> MakeChild(const std::string& transform) {
    return RectOf(*bench.MakeUI("{name: 'Child', transform: {$type: 'RectTransform', " + transform + "}}", parent));
  }

  UIBench bench{1000, 500};
  Ptr<GameObject> parent;
};

TEST_F(Rects, StandWithinTheirParent) {
  const struct {
    const char* transform;
    // Measured from the child's own pivot, so anchoredPosition does not show in it. In the third
    // case the width is 400 - 20 = 380, and with the pivot in the middle it begins at -190.
    Rect rect;
    // Measured from the parent's pivot. In the second case the anchor is the corner (-200, -100),
    // and adding (5, 6) gives (-195, -94). In the last the pivot picks the point between the
    // anchors: -200 + 0.25 × 400 = -100, and 100 - 8 = 92.
    Vector2 localPosition;
  } cases[] = {
      {"anchoredPosition: [10, 20], sizeDelta: [40, 30]", {-20, -15, 40, 30}, {10, 20}},
      {"anchorMin: [0, 0], anchorMax: [0, 0], pivot: [0, 0], anchoredPosition: [5, 6], sizeDelta: [40, 30]",
       {0, 0, 40, 30},
       {-195, -94}},
      {"anchorMin: [0, 0], anchorMax: [1, 1], sizeDelta: [-20, -10]", {-190, -95, 380, 190}, {0, 0}},
      {"anchorMin: [0, 0.5], anchorMax: [0.5, 1], pivot: [1, 0], sizeDelta: [0, 0]", {-200, 0, 200, 100}, {0, 0}},
      {"anchorMin: [0, 1], anchorMax: [1, 1], pivot: [0.25, 1], anchoredPosition: [0, -8], sizeDelta: [0, 30]",
       {-100, -30, 400, 30},
       {-100, 92}},
  };
  for (const auto& [transform, rect, position] : cases) {
    SCOPED_TRACE(transform);
    auto child = MakeChild(transform);
    EXPECT_EQ(child->rect(), rect);
    EXPECT_EQ(child->localPosition().XY(), position);
    // The same place, when it is written as a position.
    const Vector2 anchored = child->anchoredPosition();
    // Moves the child away first, or writing the position it already has would prove nothing.
    child->SetLocalPosition({0, 0});
    child->SetLocalPosition(position);
    EXPECT_EQ(child->anchoredPosition(), anchored);
  }
}

TEST_F(Rects, KnowTheirTopmostCanvasWhereverTheyGo) {
  const Ptr<Canvas> top = bench.canvas->GetComponent<Canvas>();
  // Made without a parent, so its canvas is a root of its own beside the bench's.
  const Ptr<GameObject> other =
      bench.Make("{name: 'Other', transform: {$type: 'RectTransform'}, components: [{$type: 'Canvas'}]}");
  const Ptr<Canvas> inner = parent->AddComponent<Canvas>();
  EXPECT_EQ(inner->rootCanvas(), top);
  // An inactive object must still learn of its new root when it is moved.
  parent->SetActive(false);
  parent->transform().SetParent(&other->transform());  // while it sleeps
  EXPECT_EQ(inner->rootCanvas(), other->GetComponent<Canvas>());
  parent->transform().SetParent(nullptr);
  EXPECT_TRUE(inner->isRootCanvas());
  const Ptr<GameObject> late = bench.Make("{name: 'Late', transform: {$type: 'RectTransform'}}");
  // A parent without a canvas changes nothing: the inner canvas stays its own root until one is
  // added above it.
  parent->transform().SetParent(&late->transform());
  EXPECT_TRUE(inner->isRootCanvas());
  EXPECT_EQ(inner->rootCanvas(), inner);
  const Ptr<Canvas> above = late->AddComponent<Canvas>();
  EXPECT_EQ(inner->rootCanvas(), above);
}

TEST_F(Rects, OffsetsMoveOneEdgeEach) {
  auto child = MakeChild("anchorMin: [0, 0], anchorMax: [1, 1], pivot: [0.3, 0.6], sizeDelta: [0, 0]");
  // An offset is the distance of a corner from its anchor, so moving one corner has to change both
  // sizeDelta and anchoredPosition, by shares that depend on the pivot. The uneven pivot would
  // reveal a wrong share.
  child->SetOffsetMin({10, 20});
  EXPECT_EQ(child->offsetMin(), Vector2(10, 20));
  EXPECT_EQ(child->offsetMax(), Vector2(0, 0));
  child->SetOffsetMax({-30, -40});
  EXPECT_EQ(child->offsetMin(), Vector2(10, 20));
  EXPECT_EQ(child->offsetMax(), Vector2(-30, -40));
  // 400 - 10 - 30 = 360 and 200 - 20 - 40 = 140.
  EXPECT_EQ(child->rect().size(), Vector2(360, 140));
  EXPECT_EQ(child->GetWorldCorners()[0], parent->transform().TransformPoint({-190, -80}));
  // Axis 0 is the width. The anchors span 400, so a width of 100 needs a sizeDelta of 100 - 400 =
  // -300; the height keeps its -60.
  child->SetSize(0, 100);
  EXPECT_EQ(child->rect().size(), Vector2(100, 140));
  EXPECT_EQ(child->sizeDelta(), Vector2(-300, -60));
}

TEST_F(Rects, KeepTheirPlaceInTheWorldWhenTheyMoveToAnotherParent) {
  auto child = MakeChild("anchoredPosition: [10, 20], sizeDelta: [40, 30]");
  auto other = bench.MakeUI("{transform: {$type: 'RectTransform', anchoredPosition: [50, 60], localScale: [2, 2, 2]}}");
  const Vector3 place = child->position();
  child->SetParent(&other->transform());
  EXPECT_EQ(child->position(), place);
  // The world place stays, so the local one must make up for the new parent's position and scale:
  // (10 - 50) / 2 = -20 and (20 - 60) / 2 = -20.
  EXPECT_EQ(child->anchoredPosition(), Vector2(-20, -20));
  // With false the local values are kept instead, and the child moves in the world.
  child->SetParent(&parent->transform(), false);
  EXPECT_EQ(child->localPosition(), Vector3(-20, -20));
}

TEST_F(Rects, CopiesStandLikeTheirOriginal) {
  const char* tree =
      R"({name: "Top", transform: {$type: "RectTransform", anchorMin: [0, 0], anchorMax: [1, 1], sizeDelta: [-10, -10], pivot: [0, 1]},
    children: [{transform: {$type: "RectTransform", anchorMin: [0.5, 0], anchorMax: [1, 0.5], sizeDelta: [0, 0]},
      children: [{name: "Leaf", transform: {$type: "RectTransform", anchorMin: [1, 1], anchorMax: [1, 1], sizeDelta: [8, 8]}}]}]})";
  auto original = bench.MakeUI(tree, parent);
  EXPECT_EQ(RectOf(*original)->rect(), Rect(0, -190, 390, 190));
  auto leafOf = [](const Ptr<GameObject>& top) { return RectOf(*top->transform().GetChild(0)->GetChild(0)); };
  // Top reaches from (-200, -90) to (190, 100) within the parent. Its child takes the right half
  // of the width and the lower half of the height, so its upper right corner, where the leaf is
  // anchored, is at (190, -90 + 95) = (190, 5).
  EXPECT_EQ(leafOf(original)->position(), Vector3(500 + 190, 250 + 5));
  auto copy = NamedObject::Instantiate(original, &parent->transform());
  EXPECT_EQ(leafOf(copy)->position(), leafOf(original)->position());
  // In a scene there is nothing above that would tell them their place.
  std::vector<Own<GameObject>> objects;
  // The box has the parent's size but stands at the origin, so the same leaf is found without the
  // canvas's (500, 250).
  objects.push_back(bench.ReadText("{name: 'Box', transform: {$type: 'RectTransform', sizeDelta: [400, 200]}, children: [" +
                                   std::string(tree) + "]}"));
  Scene::Replace("Menu", std::move(objects));
  EXPECT_EQ(leafOf(GameObject::Find("Top"))->position(), Vector3(190, 5));
}

TEST_F(Rects, TellSizesFromTopToBottom) {
  RectOf(*parent)->gameObject().AddComponent<SizeWitness>();
  const char* child =
      R"({name: "%", transform: {$type: "RectTransform", anchorMin: [0, 0], anchorMax: [1, 1], sizeDelta: [0, 0]},
      components: [{$type: "SizeWitness"}], children: [
        {name: "Fixed", transform: {$type: "RectTransform"}, components: [{$type: "SizeWitness"}]},
        {name: "Grandchild", transform: {$type: "RectTransform", anchorMax: [1, 0.5], sizeDelta: [0, 0]},
         components: [{$type: "SizeWitness"}, {$type: "SizeWitness", enabled: false}]}]})";
  bench.MakeUI(child, parent);
  // Drops the notes from building the tree, so that the next ones come from the resize alone.
  bench.TakeNotes();
  RectOf(*parent)->SetSizeDelta({200, 200});
  // Parents are told before their children. Fixed has no stretched anchors and keeps its size, so
  // it notes nothing, and neither does the disabled witness. Grandchild is anchored from 0.5 to 1
  // across, half of 200, and from 0.5 to 0.5 upward, which leaves no height.
  EXPECT_EQ(bench.TakeNotes(), "Parent:200x200 %:200x200 Grandchild:100x0");
  // Neither a move nor a write of the same size counts as a change of size.
  RectOf(*parent)->SetAnchoredPosition({7, 7});
  RectOf(*parent)->SetSizeDelta({200, 200});
  EXPECT_EQ(bench.TakeNotes(), "");
}

TEST_F(Rects, MayBeWrittenByWhoIsTold) {
  auto witness = parent->AddComponent<SizeWitness>();
  // Settles after one more round: the width of 100 asks for a height of 50, and the second call
  // then writes the 50 that is already there.
  witness->reaction = [&] { RectOf(*parent)->SetSize(1, RectOf(*parent)->rect().width / 2); };
  RectOf(*parent)->SetSize(0, 100);
  EXPECT_EQ(bench.TakeNotes(), "Parent:100x200 Parent:100x50");
  // Never settles, as each call asks for a wider rect. The bench must get an error that names the
  // object instead of an endless recursion.
  witness->reaction = [&] { RectOf(*parent)->SetSize(0, RectOf(*parent)->rect().width + 1); };
  RectOf(*parent)->SetSize(0, 10);
  EXPECT_THAT(bench.TakeErrors(), testing::HasSubstr("/Canvas/Parent changes again"));
}

TEST_F(Rects, RefuseWhatIsNoNumber) {
  auto child = MakeChild("anchoredPosition: [10, 20], sizeDelta: [40, 30]");
  // One bad component refuses the whole vector, so the valid 1 is not taken either.
  child->SetSizeDelta({NAN, 1});
  child->SetSize(0, INFINITY);
  child->SetAnchoredPosition({0, -INFINITY});
  child->SetOffsetMax({NAN, NAN});
  child->SetLocalPosition({NAN, 0});
  EXPECT_EQ(child->rect(), Rect(-20, -15, 40, 30));
  EXPECT_EQ(child->localPosition(), Vector3(10, 20));
}

TEST_F(Rects, FindPointsOfTheScreen) {
  auto child = MakeChild("anchoredPosition: [10, 20], sizeDelta: [40, 30], localEulerAngles: [0, 0, 90]");
  // The parent's middle is that of the screen.
  EXPECT_EQ(child->ScreenToLocal({510, 280}, nullptr), Vector2(10, 0));
  // The point is (0, 19) from the pivot. Turned back by 90 degrees that is (19, 0), within half
  // the width of 20. The next point becomes (0, -19), beyond half the height of 15.
  EXPECT_TRUE(child->ContainsScreenPoint({510, 289}, nullptr));
  EXPECT_FALSE(child->ContainsScreenPoint({529, 270}, nullptr));
  // Now the rect is seen edge-on, and the line through the screen point runs along its plane
  // without meeting it at one point. Its width of 40 lies along z.
  child->SetLocalEulerAngles({0, 90, 0});
  EXPECT_EQ(child->ScreenToLocal({510, 280}, nullptr), std::nullopt);
  EXPECT_EQ(child->GetBoundsIn(parent->transform()), Bounds({10, 20}, {0, 30, 40}));
}

class Canvases : public testing::Test {
 protected:
  UIBench bench{1000, 500};
  Ptr<Canvas> canvas = bench.canvas->GetComponent<Canvas>();
  Ptr<RectTransform> rect = RectOf(*bench.canvas);
};

TEST_F(Canvases, FillTheScreen) {
  EXPECT_EQ(rect->rect(), Rect(-500, -250, 1000, 500));
  EXPECT_EQ(rect->position(), Vector3(500, 250));
  canvas->SetScaleFactor(2);
  // The scale divides the size in canvas units, while the corners still reach the edges of the
  // screen.
  EXPECT_EQ(rect->rect().size(), Vector2(500, 250));
  EXPECT_EQ(rect->GetWorldCorners()[2], Vector3(1000, 500));
  EXPECT_THROW(canvas->SetScaleFactor(0), ArgumentError);
}

TEST_F(Canvases, HaveTheSizeThatTheyWereDesignedFor) {
  bench.canvas->AddComponent<CanvasScaler>()->SetReferenceResolution({2000, 1000});
  EXPECT_EQ(rect->rect().size(), Vector2(2000, 1000));
  bench.SetScreen(400, 300);
  bench.Step();
  // The smaller of the two ratios becomes the scale, so the designed area always fits. Here 400 /
  // 2000 = 0.2 beats 300 / 1000 = 0.3, and 300 / 0.2 gives a height of 1500. On the next screen
  // 100 / 1000 = 0.1 wins, and the width becomes 4000.
  EXPECT_EQ(rect->rect().size(), Vector2(2000, 1500));
  EXPECT_EQ(rect->GetWorldCorners()[2], Vector3(400, 300));
  bench.SetScreen(400, 100);
  bench.Step();
  EXPECT_EQ(rect->rect().size(), Vector2(4000, 1000));
}

TEST_F(Canvases, StandBeforeTheirCamera) {
  auto camera =
      bench.Make("{transform: {localPosition: [3, 4, 5], localEulerAngles: [0, 90, 0]}, components: [{$type: 'Camera'}]}")
          ->GetComponent<Camera>();
  canvas->SetWorldCamera(camera);
  canvas->SetMode(CanvasMode::Camera);
  // With either projection the corners must land on those of the screen, at a depth of 100 before
  // the camera.
  for (bool orthographic : {false, true}) {
    camera->orthographic = orthographic;
    bench.Step();
    EXPECT_EQ(rect->rect().size(), Vector2(1000, 500));
    const List<Vector3> corners = rect->GetWorldCorners();
    EXPECT_LT((camera->WorldToScreenPoint(corners[0]).XY() - Vector2(0, 0)).Magnitude(), 0.01f);
    EXPECT_LT((camera->WorldToScreenPoint(corners[2]).XY() - Vector2(1000, 500)).Magnitude(), 0.01f);
    EXPECT_NEAR(camera->WorldToScreenPoint(corners[2]).z, 100, 0.01f);
  }
}

TEST_F(Canvases, GiveTheirPlaceToWhatStandsOnThem) {
  auto item = [&](const char* name, Ptr<GameObject> parent) {
    return bench
        .MakeUI(
            "{name: '" + std::string(name) + "', transform: {$type: 'RectTransform'}, components: [{$type: 'CanvasItem'}]}",
            parent)
        ->GetComponent<CanvasItem>();
  };
  auto group = bench.MakeUI("{transform: {$type: 'RectTransform'}, components: [{$type: 'CanvasGroup', alpha: 0.5}]}");
  auto nested = bench.MakeUI(
      "{transform: {$type: 'RectTransform'}, components: [{$type: 'Canvas', sortingOrder: 7}, {$type: 'CanvasGroup', alpha: "
      "0.5}]}",
      group);
  auto low = item("Low", group), high = item("High", nested);
  auto last = item("Last", nullptr);
  canvas->SetSortingOrder(3);
  bench.Step();
  // Last is a later sibling of the group, so it comes after everything inside the group, a nested
  // canvas included.
  EXPECT_LT(low->hierarchyOrder, last->hierarchyOrder);
  EXPECT_LT(high->hierarchyOrder, last->hierarchyOrder);
  // The nested canvas has an order of 7, but without overrideSorting the root's 3 counts.
  EXPECT_EQ(high->sortingOrder, 3);
  EXPECT_EQ(low->inheritedAlpha(), 0.5f);
  // Alpha multiplies along the way up, also across the nested canvas: 0.5 × 0.5.
  EXPECT_EQ(high->inheritedAlpha(), 0.25f);
  EXPECT_EQ(high->canvas(), nested->GetComponent<Canvas>());

  nested->GetComponent<Canvas>()->SetOverrideSorting(true);
  last->transform().SetAsFirstSibling();
  bench.Step();
  EXPECT_EQ(high->sortingOrder, 7);
  EXPECT_LT(last->hierarchyOrder, low->hierarchyOrder);

  canvas->SetEnabled(false);
  bench.Step();
  // The nested canvas is still enabled itself; disabling the one above it is enough to hide its
  // items.
  EXPECT_FALSE(high->isShown());
  canvas->SetEnabled(true);
  high->transform().SetParent(nullptr);
  bench.Step();
  EXPECT_TRUE(low->isShown());
  // Without any canvas above it an item is not shown.
  EXPECT_FALSE(high->isShown());
}

TEST_F(Canvases, FadeWhatStandsOnThem) {
  auto item =
      bench.MakeUI("{transform: {$type: 'RectTransform'}, components: [{$type: 'CanvasItem'}]}")->GetComponent<CanvasItem>();
  item->CrossFadeColor({0, 0, 0, 1}, FrameTime::fixedDeltaTime * 4);
  // Two of the four steps are done, so the colour is halfway from white to black.
  bench.Step(2);
  EXPECT_NEAR(item->fadeColor().r, 0.5f, 1e-5f);
  // The new fade replaces the running one: red stays where it was, even after the time the first
  // fade had left.
  item->CrossFadeAlpha(0, 0);
  EXPECT_NEAR(item->fadeColor().r, 0.5f, 1e-5f);
  bench.Step(4);
  EXPECT_NEAR(item->fadeColor().r, 0.5f, 1e-5f);
  item->CrossFadeAlpha(1, 1);
  // The fade is still running when its item goes. The steps that follow must get by without it.
  NamedObject::Destroy(&item->gameObject());
  bench.Step(2);
}

}  // namespace
}  // namespace zarn
