/*
 * Checks UI parts that depend on something outside themselves: a bridge that puts an object's
 * display into a window, a camera fitted to the screen's shape, and layout helpers that follow
 * their parent, mask or neighbours. The first tests use the Windows fixture, and the others build
 * a small tree on a UIBench. Expected numbers come from the sizes in the templates and the time
 * stepped. Where a component needs a reference before it wakes, its object is made inactive and
 * switched on afterwards.
 */
#include "app/render/pipeline/render_manager.h"
#include "app/ui/layout/auto_scroller.h"
#include "app/ui/layout/background_ui_adapter.h"
#include "app/ui/widgets/dynamic_prefab.h"
#include "app/ui/widgets/scroll_rect_mask_switcher.h"
#include "app/ui/world/camera_fit.h"
#include "app/ui/world/ui_bridge.h"
#include "engine/ui_bench.h"
#include "window_bench.h"

namespace zarn {
namespace {

using namespace Moxa::UI;

TEST_F(Windows, CarryWhatStandsOverObjectsOfTheWorld) {
  // The window brings a UIBridges node with the layer "1" and a mask, which is where a bridge
  // looks for its place.
  Add("Hud", "", "",
      R"({"name": "UIBridges", "transform": {"$type": "RectTransform"}, "children": [{"name": "1"}, {"name": "UIAreaMask"}]})");
  Open();
  const auto board = Bench::Make(R"({name: "Board", transform: {$type: "RectTransform"}})");
  const auto hero = Bench::Make(
      R"({name: "Hero", transform: {localPosition: [0, 1, 0]}, components: [{$type: "UIBridge", m_targetWindowName: "Hud"}]})");
  const auto bridge = hero->GetComponent<UIBridge>();
  bridge->m_prefab = board;
  bridge->InitInstance();
  // Without the window there is nowhere to put the instance. The call must do nothing, and a later
  // one must still succeed.
  EXPECT_FALSE(bridge->GetInstance()) << "the window is closed";
  const auto window = Acquire("Hud");
  bridge->InitInstance("1");
  // A second call must reuse the instance, so the layer keeps a single child.
  bridge->InitInstance("1");
  const Ptr<GameObject> shown = bridge->GetInstance();
  ASSERT_TRUE(shown);
  const Ptr<Transform> layers = window->transform().Find("UIBridges");
  EXPECT_EQ(shown->transform().parent()->name(), "1");
  EXPECT_EQ(shown->transform().parent()->childCount(), 1);
  // The mask has to stay the last child, after the layers that hold instances.
  EXPECT_EQ(layers->GetChild(layers->childCount() - 1)->name(), "UIAreaMask");
  bridge->SetEnabled(false);
  EXPECT_FALSE(shown->activeSelf());
  bridge->SetEnabled(true);
  // Without a layer name the instance hangs directly on the window, no longer below UIBridges.
  bridge->ChangeTargetWindow("Hud", "", false);
  EXPECT_EQ(shown->transform().parent()->name(), "Hud");
  NamedObject::DestroyImmediate(hero);
  // The instance lives in the window's tree, not the hero's, so the bridge has to destroy it when
  // its own object goes.
  EXPECT_FALSE(shown);
}

TEST_F(Windows, PlayNoEffectWithoutEffects) {
  Open();
  windows->ToggleTouchEffect(true);
  // The template in Open gives the manager no effects, so asking for them must leave the flag off.
  EXPECT_FALSE(windows->m_showTouchEffect);
  EXPECT_FALSE(windows->PlayFullScreenEffect("ui/any"));
}

TEST(CameraFit, ShowsTheWholeWidthOnNarrowScreens) {
  struct {
    int width, height;
    // Tangent 0.57735 is the half angle of a 60° view. 1600 × 1200 is narrower than 16:9, so it
    // grows by (16/9) / (4/3) to 0.7698, and each side gains 10 × (0.7698 - 0.57735) = 1.9245 in
    // height. 1600 × 800 keeps the angle and gains 10 × 0.57735 × (2 - 16/9) = 1.2830 in width.
    float tangent, deltaWidth, deltaHeight;  // of the half angle, and what is seen more at a distance of 10
  } const cases[] = {{1600, 1200, 0.7698f, 0, 1.9245f}, {1600, 800, 0.57735f, 1.2830f, 0}};
  for (const auto& fit : cases) {
    UIBench bench(fit.width, fit.height);
    const auto eye = Bench::Make(
        R"({name: "Eye", transform: {localPosition: [0, 0, -10]}, components: [{$type: "Camera"}, {$type: "CameraFitter", m_mainCamera: "@Eye", m_cameraPosition: "@Eye"}]})");
    bench.Step();
    // fieldOfView is the full angle in degrees, so π / 360 gives half of it in radians.
    EXPECT_NEAR(std::tan(eye->GetComponent<Camera>()->fieldOfView * 3.14159265f / 360), fit.tangent, 1e-3f);
    EXPECT_NEAR(eye->GetComponent<CameraFitter>()->DeltaWidth(), fit.deltaWidth, 1e-3f);
    EXPECT_NEAR(eye->GetComponent<CameraFitter>()->DeltaHeight(), fit.deltaHeight, 1e-3f);
    // Set before the anchor is made, since the anchor takes its camera from here.
    RenderManager::BattleCamera = eye->GetComponent<Camera>();
    const auto anchor = Bench::Make(R"({components: [{$type: "CameraSpaceAnchor", m_horizontalAnchor: "Right"}]})");
    bench.Step();
    // The anchor starts at x = 0 and moves right by half of DeltaWidth: 0.6415 on the wide screen,
    // and not at all on the narrow one.
    EXPECT_NEAR(anchor->transform().position().x, fit.deltaWidth / 2, 1e-3f);
    // The camera goes with the bench at the end of each round, so the global pointer must not
    // outlast it.
    RenderManager::BattleCamera = nullptr;
  }
}

TEST(Backgrounds, CoverTheirParents) {
  UIBench bench;
  const auto parent = bench.MakeUI(R"({transform: {$type: "RectTransform", sizeDelta: [300, 300]}, children: [
    {name: "Back", transform: {$type: "RectTransform", sizeDelta: [200, 100]}, components: [{$type: "BackgroundUIAdapter", aspectRatio: 2}]}]})");
  const auto back = parent->transform().Find("Back");
  // To cover 300 × 300, a picture of 200 × 100 needs 1.5 in width but 3 in height, and the larger
  // factor wins.
  EXPECT_NEAR(back->localScale().x, 3, 1e-4f);
  RectOf(*parent)->SetSizeDelta({900, 300});
  bench.Step();
  // Now the width decides: 900 / 200 = 4.5 against 300 / 100 = 3.
  EXPECT_NEAR(back->localScale().x, 4.5f, 1e-4f);
  bench.canvas->AddComponent<BackgroundUIAdapter>();
  bench.Step();
  EXPECT_FALSE(bench.canvas->GetComponent<BackgroundUIAdapter>()->enabled())
      << "nothing can cover the screen's own rectangle";
}

TEST(DynamicPrefabs, StandWhileTheyAreSwitchedOn) {
  UIBench bench;
  const auto original = bench.MakeUI(R"({name: "Original", transform: {$type: "RectTransform"}})");
  const auto holder = bench.MakeUI(
      R"({active: false, transform: {$type: "RectTransform", sizeDelta: [70, 30]}, components: [{$type: "DynamicPrefab"}]})");
  // Has to be set while the holder is inactive, because the copy is made when it is switched on.
  holder->GetComponent<DynamicPrefab>()->m_prefab = original;
  // The second round shows that switching off leaves nothing behind that would double the copy or
  // keep it from being made again.
  for (int i = 0; i < 2; ++i) {
    holder->SetActive(true);
    ASSERT_EQ(holder->transform().childCount(), 1);
    // The original sets no size, so the 70 × 30 comes from the holder, which the copy fills.
    EXPECT_EQ(RectOf(*holder->transform().GetChild(0))->rect().size(), Vector2(70, 30));
    holder->SetActive(false);
    EXPECT_EQ(holder->transform().childCount(), 0);
  }
}

TEST(ScrollMasks, FadeOnlyWhereThereIsMore) {
  UIBench bench;
  const auto view = bench.MakeUI(R"({name: "View", transform: {$type: "RectTransform", sizeDelta: [100, 100]}, components: [
      {$type: "SoftMask"}, {$type: "ScrollView", content: "@Content", viewport: "@View", horizontal: false}], children: [
    {name: "Content", transform: {$type: "RectTransform", sizeDelta: [100, 300], pivot: [0.5, 1], anchorMin: [0.5, 1], anchorMax: [0.5, 1]}}]})");
  const auto mask = view->GetComponent<SoftMask>();
  const Ref<Texture> edge = Texture2D::WhiteTexture();
  mask->texture = edge;
  view->AddComponent<ScrollRectMaskSwitcher>();  // without a view it does nothing
  // Made inactive, so the target is there when the switcher first wakes and takes note of the
  // mask's texture.
  const auto switcher = bench.MakeUI(R"({active: false, components: [{$type: "ScrollRectMaskSwitcher"}]})");
  switcher->GetComponent<ScrollRectMaskSwitcher>()->m_target = view->GetComponent<ScrollView>();
  switcher->SetActive(true);
  bench.Step();
  EXPECT_TRUE(mask->texture);
  // A normalized height of 0 is the lower end of the content, where nothing more follows. The
  // texture goes there and has to come back once the view leaves the end.
  view->GetComponent<ScrollView>()->SetNormalizedPosition({0, 0});
  bench.Step();
  EXPECT_FALSE(mask->texture);
  view->GetComponent<ScrollView>()->SetNormalizedPosition({0, 0.5f});
  bench.Step();
  EXPECT_TRUE(mask->texture);
}

TEST(ScrollMasks, LeaveContentAloneThatFits) {
  UIBench bench;
  const auto view = bench.MakeUI(R"({name: "View", transform: {$type: "RectTransform", sizeDelta: [100, 100]}, components: [
      {$type: "SoftMask"}, {$type: "ScrollView", content: "@Content", viewport: "@View"}, {$type: "ScrollRectMaskSwitcher", m_target: "@View"}], children: [
    {name: "Content", transform: {$type: "RectTransform", sizeDelta: [100, 80]}}]})");
  view->GetComponent<SoftMask>()->texture = Texture2D::WhiteTexture();
  bench.Step();
  // 80 units of content fit into a view of 100, so there is nothing to scroll to and no edge to
  // fade.
  EXPECT_FALSE(view->GetComponent<SoftMask>()->texture);
}

TEST(AutoScrollers, SlideAndWaitForEachOther) {
  UIBench bench;
  // Builds a line of the given width in a mask of 100 and returns the line's rectangle. It is
  // centred, so a line that is too long moves between (width - 100) / 2 and the negative of that.
  const auto makeLine = [&](const Ptr<GameObject>& parent, int width) {
    const auto mask = bench.MakeUI(
        R"({name: "Mask", transform: {$type: "RectTransform", sizeDelta: [100, 20]}, components: [{$type: "RectMask"}], children: [
        {name: "Line", transform: {$type: "RectTransform", sizeDelta: [)" +
            std::to_string(width) + R"(, 20]}, components: [{$type: "AutoScroller",
          m_rectMask: "@Mask", m_scrollType: "Horizontal", m_scrollSpeed: 50, m_startScrollDelay: 1, m_scrollInterval: 2, m_scrollIntervalWaitStart: 1}]}]})",
        parent);
    return RectOf(*mask->transform().GetChild(0));
  };
  const auto pass = [](double seconds) {
    // The margin of 0.01 keeps rounding in `left` from adding a step, which would move a scrolling
    // line by 5 units.
    for (double left = seconds; left > 0.01; left -= 0.1) MainLoop::Step(0.1);
  };
  const auto alone = makeLine(nullptr, 150);
  pass(0.3);
  EXPECT_NEAR(alone->anchoredPosition().x, 25, 1e-3f) << "its left edge lies at the mask's";
  pass(2.3);
  // After the delay of 1 s, 50 units at a speed of 50 take until 2 s. At 2.6 s the line is in its
  // pause of 2 s at the end.
  EXPECT_NEAR(alone->anchoredPosition().x, -25, 1e-3f);
  pass(2);
  // The pause ends at 4 s and the line jumps back. At 4.6 s it still waits at the start for 1 s.
  EXPECT_NEAR(alone->anchoredPosition().x, 25, 1e-3f);

  const auto group = bench.MakeUI(R"({components: [{$type: "AutoScrollerGroup"}]})");
  const auto quick = makeLine(group, 110), slow = makeLine(group, 250);
  makeLine(group, 50);  // it fits, and keeps nobody waiting
  // The slow line moves 150 units in 3 s and arrives at 4 s. The quick one needs only 0.2 s and
  // rests at -5 meanwhile.
  pass(4.6);
  EXPECT_NEAR(quick->anchoredPosition().x, -5, 1e-3f) << "it waits at its end";
  pass(2.2);
  // The pause after the slow line's arrival ends at 6 s. At 6.8 s both are back at their starts,
  // (110 - 100) / 2 = 5 and (250 - 100) / 2 = 75, and wait there until 7 s.
  EXPECT_NEAR(quick->anchoredPosition().x, 5, 1e-3f);
  EXPECT_NEAR(slow->anchoredPosition().x, 75, 1e-3f);
}

}  // namespace
}  // namespace zarn
