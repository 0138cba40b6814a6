/*
 * Checks three components that fit UI to the room there is: one keeps a panel inside the screen's
 * margins, one scales down what is too large, and one places a hint beside a target. Each test
 * sets up rectangles on a screen of known size and compares exact offsets, scales or positions.
 * The results mostly appear as soon as a property or the target is set, without a frame in
 * between.
 */
#include "app/ui/layout/screen_fitters.h"

#include "app/render/pipeline/render_manager.h"
#include "engine/ui_bench.h"

namespace zarn {
namespace {

using namespace Moxa::UI;

TEST(ScreenFitters, KeepClearOfWhatTheScreenLacks) {
  UIBench bench(2400, 1000);
  const auto render = GameObject::Create("Render")->AddComponent<RenderManager>();
  const auto layout = MakeRef<DeviceLayout>();
  layout->marginLeft = 60;
  layout->marginTop = 20;
  layout->marginBottom = 10;
  const auto panel = bench.MakeUI(R"({transform: {$type: "RectTransform", anchorMin: [0, 0], anchorMax: [1, 1]}})");
  const auto fitter = panel->AddComponent<UISafeAreaFitter>();
  const auto rect = RectOf(*panel);
  EXPECT_EQ(rect->sizeDelta(), Vector2(0, 0)) << "nothing is known of the device";
  render->SetDeviceLayout(layout);
  // The panel is stretched over the screen, so its offsets are the margins themselves: left and
  // bottom are positive in offsetMin, right and top negative in offsetMax.
  EXPECT_EQ(rect->offsetMin(), Vector2(60, 10));
  EXPECT_EQ(rect->offsetMax(), Vector2(0, -20));
  fitter->SetEnabled(false);
  fitter->symmetricX = true;
  fitter->m_fitTop = false;
  render->SetDeviceLayout(nullptr);
  EXPECT_EQ(rect->offsetMin(), Vector2(60, 10)) << "it is off";
  render->SetDeviceLayout(layout);
  // Enabling applies the settings changed meanwhile: the left margin of 60 is used on the right
  // too, and the top one is ignored.
  fitter->SetEnabled(true);
  EXPECT_EQ(rect->offsetMin(), Vector2(60, 10));
  EXPECT_EQ(rect->offsetMax(), Vector2(-60, 0));
}

TEST(ScreenFitters, ShrinkWhatIsTooLarge) {
  UIBench bench(1000, 1000);
  // Each axis that is on gets screen size over own size, at most 1: 1000 / 1250 is 0.8. With
  // keepAspectRatio the smaller factor serves both axes, and if neither axis is on, both are still
  // measured, giving 0.5 for a height of 2000. A width of 0 must not be divided by.
  const struct {
    bool horizontal, vertical, keepAspectRatio;
    Vector2 size;
    float x, y;
  } cases[] = {
      {true, true, true, {1250, 500}, 0.8f, 0.8f}, {true, true, false, {1250, 500}, 0.8f, 1},
      {true, false, false, {1250, 2000}, 0.8f, 1}, {true, false, true, {1250, 2000}, 0.8f, 0.8f},
      {false, true, false, {1250, 2000}, 1, 0.5f}, {false, false, true, {1250, 2000}, 0.5f, 0.5f},
      {true, true, true, {100, 100}, 1, 1},        {true, true, true, {0, 100}, 1, 1},
  };
  for (const auto& c : cases) {
    const auto object = bench.MakeUI(R"({transform: {$type: "RectTransform"}, components: [{$type: "AutoScaleFitter"}]})");
    const auto fitter = object->GetComponent<AutoScaleFitter>();
    fitter->horizontal = c.horizontal;
    fitter->vertical = c.vertical;
    fitter->keepAspectRatio = c.keepAspectRatio;
    RectOf(*object)->SetSizeDelta(c.size);
    EXPECT_EQ(object->transform().localScale().XY(), Vector2(c.x, c.y)) << c.size.x << " " << c.horizontal << c.vertical;
  }
  const auto authored = bench.MakeUI(
      R"({transform: {$type: "RectTransform", sizeDelta: [1250, 500]}, components: [{$type: "AutoScaleFitter"}]})");
  bench.Step();
  EXPECT_EQ(authored->transform().localScale().x, 0.8f) << "its size is that of its template";
  bench.SetScreen(500, 1000);
  bench.Step();
  // The factor comes from the unscaled width, 500 / 1250, and doesn't build on the earlier 0.8.
  EXPECT_EQ(authored->transform().localScale().x, 0.4f);
}

TEST(ScreenFitters, PutHintsBesideTheirTarget) {
  UIBench bench(1000, 1000);
  const auto rect = [&](Vector2 place, Vector2 size) {
    const auto made = RectOf(*bench.MakeUI(R"({transform: {$type: "RectTransform"}})"));
    made->SetSizeDelta(size);
    made->SetPosition(place);
    return made;
  };
  const auto box = rect({500, 500}, {1000, 1000}), target = rect({500, 500}, {100, 100}), hint = rect({0, 0}, {200, 60});
  hint->SetPivot({0, 1});
  const auto align = hint->gameObject().AddComponent<AlignTargetInBox>();
  align->Box = box;
  using enum AlignPosition;
  // Offsets are added towards the right and up on whichever side the hint is. For
  // AlignTopStickLeft the middle is 450 - 100 + 10 = 360 across and 550 - 30 + 3 = 523 up.
  // AlignCenter adds the second offset both ways.
  const struct {
    AlignPosition type;
    Vector2 middle;  // of the hint; its offsets are 3 along the edge and 10 away from it
  } cases[] = {{AlignTopStickLeft, {360, 523}},     {AlignTopStickRight, {660, 523}},    {AlignBottomStickLeft, {360, 483}},
               {AlignBottomStickRight, {660, 483}}, {AlignLeftStickTop, {553, 590}},     {AlignLeftStickBottom, {553, 430}},
               {AlignRightStickTop, {453, 590}},    {AlignRightStickBottom, {453, 430}}, {AlignCenter, {510, 510}}};
  for (const auto& c : cases) {
    align->Positions = {{c.type, 3, 10}};
    align->SetTarget(target);
    EXPECT_EQ(UIBench::MiddleOf(&hint->gameObject()), c.middle) << static_cast<int>(c.type);
  }
  target->SetPosition({950, 500});
  // Positions are tried in order. On the right the hint would span 1000 to 1200, outside the box,
  // so it goes to 700 to 900 on the left.
  align->Positions = {{AlignTopStickRight, 0, 0}, {AlignTopStickLeft, 0, 0}};
  align->SetTarget(target);
  EXPECT_EQ(UIBench::MiddleOf(&hint->gameObject()), Vector2(800, 520)) << "there was no room on the right";
  hint->SetSizeDelta({2000, 60});
  align->SetTarget(target);
  // The hint keeps its last place; with its pivot on the left edge, that is 700.
  EXPECT_EQ(hint->position().x, 700) << "it fits nowhere";
}

}  // namespace
}  // namespace zarn
