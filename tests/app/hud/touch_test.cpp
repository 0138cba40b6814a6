/*
 * Presses, drags and lifts fingers on a UI bench and reads what sticks, pads and buttons make of
 * them. Sticks and pads give a direction as long as they are held, while command buttons collect
 * presses and releases in a list that the tests empty as they read it. A dispatcher leads fingers
 * to the controls and remembers them when controls are hidden or swapped. Input takes effect with
 * the bench's next step, so the tests step before they look.
 */
#include "app/battle/bench.h"
#include "app/hud/touch/button_styles.h"
#include "app/hud/touch/direction_controls.h"
#include "app/hud/touch/touch_dispatcher.h"
#include "app/hud/touch/touch_input_customize.h"
#include "app/hud/touch/virtual_button_omni.h"
#include "engine/ui_bench.h"

namespace zarn {
namespace {

TEST(Sticks, GiveDirectionsBeyondTheirDeadZone) {
  // 50 units from the middle are a full push: (30, 40) gives (0.6, 0.8), and (60, 80) gives no
  // more. The dead zone works on the axes one by one, so (45, 5) keeps its 0.9 and loses its 0.1.
  // Without analog, an axis beyond the dead zone counts as 1.
  const struct {
    std::string settings;
    Vector2 finger, value;
  } cases[] = {
      {"", {30, 40}, {0.6f, 0.8f}},
      {"", {60, 80}, {0.6f, 0.8f}},
      {"deadZone: [0.55, 0.55]", {15, 20}, {0, 0}},
      {"deadZone: [0.55, 0.55]", {45, 5}, {0.9f, 0}},
      {"deadZone: [0.55, 0.55], analog: false", {30, 40}, {1, 1}},
      {"enableAxisY: false", {30, 40}, {0.6f, 0}},
  };
  for (const auto& c : cases) {
    UIBench bench;
    const auto made = bench.MakeUI(
        R"({transform: {$type: "RectTransform", sizeDelta: [200, 200]}, components: [{$type: "CanvasItem"}, {$type: "Image"},
        {$type: "VirtualStick", pointer: "@Knob", )" +
        c.settings + R"(}], children: [{name: "Knob", transform: {$type: "RectTransform"}}]})");
    const auto stick = made->GetComponent<VirtualStick>();
    const Vector2 middle = bench.MiddleOf(made);
    bench.Press(middle + c.finger);
    bench.Step();
    EXPECT_EQ(stick->Value(), c.value) << c.settings;
    // A direction from elsewhere is refused while a finger holds the stick and accepted once it
    // has lifted.
    EXPECT_FALSE(stick->TrySyncDirection({1, 0}));
    bench.Release(middle);
    bench.Step();
    EXPECT_EQ(stick->Value(), Vector2());
    EXPECT_TRUE(stick->TrySyncDirection({1, 0}));
    EXPECT_EQ(stick->Value(), Vector2(1, 0));
  }
}

TEST(DPads, TakeDiagonalsOrNot) {
  UIBench bench;
  const auto made = bench.MakeUI(
      R"({transform: {$type: "RectTransform", sizeDelta: [200, 200]}, components: [{$type: "Image"}, {$type: "VirtualDPad", deadZone: [0.625, 0.625]}]})");
  const auto pad = made->GetComponent<VirtualDPad>();
  const Vector2 middle = bench.MiddleOf(made);
  bench.Press(middle + Vector2(40, 10));
  bench.Step();
  EXPECT_EQ(pad->Value(), Vector2(1, 0));
  bench.Move(middle + Vector2(40, -40));
  bench.Step();
  EXPECT_EQ(pad->Value(), Vector2(1, -1));
  // The finger still rests on a diagonal, which four ways can't express, so the value falls to
  // zero without another step.
  pad->SetMode(VirtualDPad::OutputMode::FourWay);
  EXPECT_EQ(pad->Value(), Vector2());
}

// Two buttons, and a stick that may give way to a d-pad.
class Surfaces : public testing::Test {
 protected:
  // A covers -250 to -150 and B -145 to -45, which leaves a gap of 5 between them. Stick and Pad
  // lie on the same spot, and one of them is hidden, so that they can be swapped under a finger.
  Surfaces() {
    const auto control = [](const char* name, int x, const char* component) {
      return std::string("{name: \"") + name + R"(", transform: {$type: "RectTransform", anchoredPosition: [)" +
             std::to_string(x) + R"(, 0]}, components: [{$type: "BoxCollider2D", size: [100, 100]}, )" + component + "]}";
    };
    made = bench.MakeUI(
        R"({transform: {$type: "RectTransform", sizeDelta: [800, 400]}, components: [{$type: "Image"}, {$type: "TouchDispatcher"}], children: [)" +
        control("A", -200, R"({$type: "VirtualButtonCommand", command: "Attack"})") + "," +
        control("B", -95, R"({$type: "VirtualButtonCommand", command: "Jump"})") + "," +
        control("Stick", 200, R"({$type: "VirtualStick"})") + "," + control("Pad", 200, R"({$type: "VirtualDPad"})") + "]}");
    Show("Pad", false);
    bench.Step();
  }
  Vector2 At(float x, float y = 0) { return bench.MiddleOf(made) + Vector2(x, y); }
  void Show(const char* name, bool isShown) { made->transform().Find(name)->gameObject().SetActive(isShown); }
  Vector2 Direction(const char* name) { return made->transform().Find(name)->GetComponent<IDirectionProvider>()->Value(); }
  Ptr<VirtualButtonCommand> Button(const char* name) {
    return made->transform().Find(name)->GetComponent<VirtualButtonCommand>();
  }
  // Reading empties the list, so the text holds what has come since the last call.
  std::string Taken(const char* name) {
    std::string all;
    for (const auto& action : std::exchange(Button(name)->ActionList(), {})) all += action.isPressed ? "down " : "up ";
    return all;
  }

  UIBench bench;
  Ptr<GameObject> made;
};

TEST_F(Surfaces, LeadFingersToButtons) {
  // A button takes presses slightly beyond its edge: 3 units outside A still count, 10 do not. In
  // the gap the nearer button wins: -147 is 3 from A and 2 from B, while -148.5 is 1.5 from A and
  // 3.5 from B.
  const struct {
    float x;
    const char *a, *b;
  } presses[] = {
      {-200, "down up ", ""}, {-253, "down up ", ""}, {-260, "", ""}, {-147, "", "down up "}, {-148.5f, "down up ", ""}};
  for (const auto& press : presses) {
    bench.Tap(At(press.x));
    EXPECT_EQ(Taken("A"), press.a) << press.x;
    EXPECT_EQ(Taken("B"), press.b) << press.x;
  }
}

TEST_F(Surfaces, HoldButtonsUntilTheLastFingerLifts) {
  bench.Press(At(-200), 0);
  bench.Press(At(-190), 1);
  bench.Step();
  bench.Release(At(-200), 0);
  bench.Step();
  EXPECT_EQ(Taken("A"), "down ");
  bench.Release(At(-190), 1);
  bench.Step();
  EXPECT_EQ(Taken("A"), "up ");

  // A finger slides on to the next button, but never from the stick to one.
  bench.Drag(At(-200), At(-95));
  // Sliding on to B doesn't let go of A. Both stay down until the finger lifts.
  EXPECT_EQ(Taken("A") + Taken("B"), "down down ");
  bench.Release(At(-95));
  bench.Step();
  EXPECT_EQ(Taken("A") + Taken("B"), "up up ");
  bench.Drag(At(200), At(-95));
  EXPECT_LT(made->transform().Find("Stick")->GetComponent<VirtualStick>()->Value().x, 0);
  EXPECT_EQ(Taken("B"), "");
}

TEST_F(Surfaces, ReleaseWhatIsHiddenUnderAFinger) {
  bench.Press(At(-200));
  bench.Step();
  // The release has to come at once with the hiding, as no step follows before the list is read.
  Button("A")->gameObject().SetActive(false);
  EXPECT_EQ(Taken("A"), "down up ");
  Button("A")->gameObject().SetActive(true);
  bench.Release(At(-200));
  bench.Step();
  bench.Tap(At(-200));
  EXPECT_EQ(Taken("A"), "down up ") << "the finger before is forgotten";
}

// Wherever it has got to, the finger still holds what it went down on.
TEST_F(Surfaces, GoOnUnderAFingerWithWhatTakesTheirPlace) {
  // The finger ends 240 units left of the stick, far outside it and the pad, so a search by
  // position would find neither of them.
  bench.Drag(At(200), At(-40));
  const auto replace = [&](const char* old, const char* next) {
    Show(old, false);
    Show(next, true);
    made->GetComponent<TouchDispatcher>()->TakeFingers();
    bench.Step();
    EXPECT_EQ(Direction(next), Vector2(-1, 0)) << next;
  };
  replace("Stick", "Pad");
  replace("Pad", "Stick");
  EXPECT_FALSE(made->transform().Find("Stick")->GetComponent<VirtualStick>()->TrySyncDirection({}));
  bench.Release(At(-40));
  bench.Step();
  EXPECT_EQ(Direction("Stick"), Vector2());
}

TEST_F(Surfaces, TakeFingersThatWereThereBefore) {
  bench.MakeUI(
      R"({transform: {$type: "RectTransform", anchoredPosition: [-95, 0]}, components: [{$type: "Image"}, {$type: "Button"}]})");
  // Finger 0 holds the stick and finger 1 the plain button lying over B. Finger 2 comes down while
  // the panel is hidden. When the panel returns, the stick gets back finger 0 and A takes finger
  // 2, but finger 1 stays with its button.
  bench.Drag(At(200), At(350), 4, 0);
  bench.Press(At(-95), 1);
  bench.Step();
  made->SetActive(false);
  bench.Press(At(-200), 2);
  bench.Step();
  EXPECT_EQ(Direction("Stick"), Vector2());
  made->SetActive(true);
  bench.Step();
  EXPECT_EQ(Direction("Stick"), Vector2(1, 0));
  EXPECT_EQ(Taken("A"), "down ");
  EXPECT_EQ(Taken("B"), "") << "that finger holds something else";
  bench.Release(At(-200), 2);
  bench.Step();
  EXPECT_EQ(Taken("A"), "up ");
}

TEST(ButtonLooks, ShowProgressAndDirections) {
  UIBench bench;
  const auto made = bench.MakeUI(
      R"({transform: {$type: "RectTransform"}, components: [{$type: "VirtualButtonStyleHexagon", ProgressRoot: "@Root", Progress1: "@One",
      Progress2: "@Two", ProgressMask1: "@One", ProgressMask2: "@Two", arrow: "@Arrow", arrowMask: "@Mask"}], children: [
    {name: "Root", transform: {$type: "RectTransform", sizeDelta: [100, 20]}, children: [
      {name: "One", transform: {$type: "RectTransform"}, components: [{$type: "Image"}, {$type: "RectMask"}]},
      {name: "Two", transform: {$type: "RectTransform"}, components: [{$type: "Image"}, {$type: "RectMask"}]}]},
    {name: "Mask", transform: {$type: "RectTransform"}, children: [{name: "Arrow", transform: {$type: "RectTransform"}, components: [{$type: "Image"}]}]}]})");
  const auto look = made->GetComponent<VirtualButtonStyleHexagon>();
  const auto root = made->transform().Find("Root");
  const auto shown = [&](const List<float>& progress) {
    look->UpdateProgress(progress);
    if (!root->gameObject().activeSelf()) return std::string("none");
    return Format("{0} {1} {2}", root->GetChild(0)->GetComponent<Image>()->fillAmount(),
                  root->GetChild(0)->GetComponent<RectMask>()->insets.z, root->GetChild(1)->gameObject().activeSelf());
  };
  // No progress and full progress both hide the bars. The text gives the first bar's filling, its
  // mask's inset and whether the second bar is on; the inset goes from 0 to 52 when the second one
  // needs room.
  EXPECT_EQ(shown({}), "none");
  EXPECT_EQ(shown({1, 1}), "none");
  EXPECT_EQ(shown({0.5f}), "0.5 0 False");
  EXPECT_EQ(shown({1, 0.25f}), "1 52 True");
  // Angles start at straight down, with right at 90 and up at 180. Straight directions keep their
  // quarter turns. The two slanted ones are set to 120 and 300, although their own angles would be
  // about 162 and 315.
  const struct {
    Vector2 direction;
    float angle;
  } directions[] = {{{0.3f, 0.9f}, 120}, {{0, -1}, 0}, {{0, 1}, 180}, {{1, 0}, 90}, {{-0.5f, -0.5f}, 300}};
  for (const auto& c : directions) {
    look->UpdateDirection(c.direction, true);
    EXPECT_NEAR(made->transform().Find("Mask")->localEulerAngles().z, c.angle, 0.01f);
  }
}

TEST(Layouts, KeepControlsWithinTheirArea) {
  // The area reaches 200 to either side and 150 up and down. A control 100 wide at x = 180 ends at
  // 230 and has to go back by 30. The last one sticks out on two sides, by 50 at the left and 40
  // at the top, and is moved on both axes.
  const Bounds area({0, 0, 0}, {400, 300, 0});
  const struct {
    Vector3 center, size, way;
  } cases[] = {{{0, 0, 0}, {100, 100, 0}, {0, 0, 0}},
               {{180, 0, 0}, {100, 100, 0}, {-30, 0, 0}},
               {{-200, 140, 0}, {100, 100, 0}, {50, -40, 0}}};
  for (const auto& c : cases) EXPECT_EQ(TouchInputCustomize::RestrictBounds({c.center, c.size}, area), c.way);
}

}  // namespace
}  // namespace zarn
