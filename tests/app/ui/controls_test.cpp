/*
 * Puts the interface widgets through what a user does to them: tapping, holding, dragging,
 * pinching, moving by direction and hiding them halfway. Each test builds its widget from a short
 * description, where "@Name" points to another object in it, then advances the bench by frames.
 * Events are written down as notes, and taking the notes empties them, so an empty text proves
 * that nothing was raised since. Prompts also need a window system and a global setting, which
 * their own fixture looks after.
 */
#include "app/render/pipeline/render_manager.h"
#include "app/ui/groups/input_action.h"
#include "app/ui/groups/input_group.h"
#include "app/ui/widgets/buttons.h"
#include "app/ui/widgets/cursor_effect.h"
#include "app/ui/widgets/flexible_viewport.h"
#include "app/ui/widgets/pinch_handlers.h"
#include "app/ui/widgets/prompter.h"
#include "app/ui/widgets/switchers.h"
#include "app/ui/widgets/toggle_groups.h"
#include "app/ui/widgets/toggle_slider.h"
#include "app/ui/widgets/tween_group.h"
#include "app/ui/widgets/ui_children_switcher.h"
#include "app/ui/widgets/ui_drag.h"
#include "app/ui/widgets/ui_hollow_mask.h"
#include "app/ui/window_bench.h"
#include "engine/anim/animation_frame.h"
#include "engine/input/touches.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/mesh_text.h"
#include "engine/ui_bench.h"
#include "framework/native/criteria.h"

namespace zarn {
namespace {

using namespace Moxa::UI;

// Settings are put in right behind the type, so they must begin with a comma. The closing brace is
// added here, which lets a caller end its settings with the start of a further component and leave
// that one open. The Image gives pointers something to hit.
Ptr<GameObject> MakeControl(UIBench& bench, const std::string& type, const std::string& settings = "",
                            const std::string& children = "") {
  return bench.MakeUI(R"({name: "Control", transform: {$type: "RectTransform"}, components: [{$type: "Image"}, {$type: ")" +
                      type + "\"" + settings + "}], children: [" + children + "]}");
}

TEST(Buttons, RepeatWhileHeld) {
  UIBench bench;
  const auto button = MakeControl(bench, "RepeatButton", ", RepeatInterval: 0.05")->GetComponent<RepeatButton>();
  int clicks = 0;
  button->onClick.Add([&] { ++clicks; });
  const Vector2 place = UIBench::MiddleOf(&button->gameObject());
  bench.Press(place);
  bench.Step(11);
  // The exact number depends on how frames and intervals fall together, so a lower bound is
  // checked and the real count kept for what follows.
  EXPECT_GE(clicks, 3);
  const int held = clicks;
  bench.Release(place);
  bench.Step(10);
  EXPECT_EQ(clicks, held + 1) << "an ordinary click at the end";
  bench.Press(place);
  bench.Step();
  // Hidden while pressed, the button must forget the press. Shown again, it may not go on
  // repeating, although the pointer was never released.
  button->gameObject().SetActive(false);
  button->gameObject().SetActive(true);
  bench.Step(11);
  EXPECT_EQ(clicks, held + 1) << "hidden meanwhile, it was let go";
}

TEST(Buttons, TellLongPresses) {
  UIBench bench;
  const auto button =
      MakeControl(bench, "ButtonWithImagesChildren", ", m_handleLongPress: true")->GetComponent<ButtonWithImagesChildren>();
  button->onClick.Add([] { Bench::Note("click"); });
  button->onLongPress.Add([] { Bench::Note("long"); });
  const Vector2 place = UIBench::MiddleOf(&button->gameObject());
  bench.Press(place);
  // Long enough for a long press, which is raised while the pointer is still down. The release
  // that follows must not count as a click too.
  bench.Step(40);
  bench.Release(place);
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(), "long") << "the click that follows is no other wish";
  bench.Tap(place);
  EXPECT_EQ(bench.TakeNotes(), "click");
  bench.Press(place);
  bench.Step(5);
  // Leaving the button before the time is up cancels the long press, however long the pointer
  // stays down elsewhere.
  bench.Move({5, 5});
  bench.Step(40);
  EXPECT_EQ(bench.TakeNotes(), "") << "the pointer has left";
}

TEST(Switchers, GoAroundTheirOptions) {
  UIBench bench;
  const auto switcher =
      MakeControl(bench, "Switcher", R"(, m_text: "@Text", m_next: "@Next", Options: ["A", "B", "C"], Value: 2)",
                  R"({name: "Text", transform: {$type: "RectTransform"}, components: [{$type: "MeshText"}]},
                                       {name: "Next", transform: {$type: "RectTransform"}, components: [{$type: "Image"}, {$type: "Button"}]})")
          ->GetComponent<Switcher>();
  // One frame lets the switcher start, so that its text shows option 2 and the arrow is connected.
  bench.Step();
  switcher->onValueChanged.Add([](int32_t value) { Bench::Note(std::to_string(value)); });
  EXPECT_EQ(switcher->m_text->text(), "C");
  // Behind the last option comes the first: 2 goes to 0, and the text from "C" to "A".
  bench.Tap(&switcher->m_next->gameObject());
  EXPECT_EQ(switcher->m_text->text(), "A");
  // One back from 0 goes around to 2. Setting the 2 that is already there raises nothing, and the
  // next call changes the value silently, so the notes are "0 2" and the value is 1.
  switcher->Switch(-1);
  switcher->SetValue(2);
  switcher->SetValueNoSeedCallBack(1);
  EXPECT_EQ(bench.TakeNotes(), "0 2");
  // This switcher lies sideways, so up does nothing, while right goes from 1 to 2. Submitting
  // counts as one step forward and goes around to 0.
  switcher->OnMove(*MakeRef<MoveEvent>(MoveDirection::Up));
  EXPECT_EQ(bench.TakeNotes(), "") << "across its axis";
  switcher->OnMove(*MakeRef<MoveEvent>(MoveDirection::Right));
  EXPECT_EQ(bench.TakeNotes(), "2");
  EventSystem::Execute(&switcher->gameObject(), UIEventKind::Submit, *MakeRef<UIEvent>());
  EXPECT_EQ(bench.TakeNotes(), "0");
  switcher->SetOptions({"X"});
  EXPECT_EQ(switcher->m_text->text(), "X");
  // The switcher passes its state on to its arrows. Neither the step nor the clearing that follows
  // may raise a change.
  switcher->SetInteractable(false);
  EXPECT_FALSE(switcher->m_next->interactable());
  switcher->Switch(1);
  switcher->ClearOptions();
  EXPECT_EQ(switcher->m_text->text(), "");
  EXPECT_EQ(bench.TakeNotes(), "");
}

TEST(Switchers, HearTheKeysOfTheirArrows) {
  UIBench bench;
  bench.canvas->AddComponent<InputGroupRoot>();
  // The settings close the selector and open an InputGroup, which MakeControl then closes. The
  // selector thus sits in a group of its own, below the root on the canvas.
  const auto steps =
      MakeControl(
          bench, "StepSelector", R"(, m_previous: "@Less", m_maxValue: 9, curValue: 5}, {$type: "InputGroup")",
          R"({name: "Less", transform: {$type: "RectTransform"}, components: [{$type: "Button"}, {$type: "ButtonAction"}]})")
          ->GetComponent<StepSelector>();
  bench.Step();
  // Raises the action and not the button's click, as a key would. The arrow for less has to answer
  // with one step down, from 5 to 4.
  steps->m_previous->GetComponent<ButtonAction>()->OnClick.Raise();
  EXPECT_EQ(steps->curValue(), 4);
}

TEST(Switchers, StepBetweenBounds) {
  UIBench bench;
  const auto steps = MakeControl(bench, "StepSelector")->GetComponent<StepSelector>();
  // The step is 5 and the upper bound 10, so the values go 0, 5, 10 and stay there. With isLoop
  // the step beyond 10 leads back to 0.
  steps->SetData(5, 0, 10);
  const auto after = [&](int32_t offset) {
    steps->Switch(offset);
    return steps->curValue();
  };
  EXPECT_EQ(after(1), 5);
  EXPECT_EQ(after(1), 10);
  EXPECT_EQ(after(1), 10);
  steps->isLoop = true;
  EXPECT_EQ(after(1), 0);
  // A listener that returns false forbids the change, so the value remains 0 where it would have
  // become 5.
  steps->AddListener([] { return false; });
  EXPECT_EQ(after(1), 0);
}

// Held, it repeats: first after a while, then quickly. Its way back doesn't count.
TEST(Switchers, MoveASliderWithAStick) {
  UIBench bench;
  bench.canvas->AddComponent<InputGroupRoot>();
  const auto control =
      MakeControl(
          bench, "SliderSwitcherMobile",
          R"(, m_slider: "@Volume", m_axisAction: "@Stick", firstSlideInterval: 0.5, slideInterval: 0.1)",
          R"({name: "Volume", transform: {$type: "RectTransform"}, components: [{$type: "Slider", maxValue: 100, wholeNumbers: true, value: 50}]},
                                      {name: "Stick", components: [{$type: "InputGroup"}, {$type: "Axis2DAction"}]})")
          ->GetComponent<SliderSwitcherMobile>();
  bench.Step();
  // The stick's action sleeps until the control is activated, so that it doesn't move the slider
  // while something else is in use.
  EXPECT_FALSE(control->m_axisAction->gameObject().activeSelf());
  EventSystem::Execute(&control->gameObject(), UIEventKind::Submit, *MakeRef<UIEvent>());
  EXPECT_TRUE(control->Activate() && control->m_axisAction->gameObject().activeSelf());
  // Puts the stick in a place, lets that much time pass and reads the slider. The stick stays
  // where it is until the next call, so the times of following calls add up.
  const auto valueAfter = [&](float stick, float seconds) {
    control->m_axisAction->OnChange.Raise(Vector2(stick, 0));
    bench.Step(static_cast<int>(seconds / FrameTime::fixedDeltaTime));
    return control->m_slider->value();
  };
  // So small a push is taken for none.
  EXPECT_EQ(valueAfter(0.05f, 0.2f), 50);
  // The first step comes at once, 50 to 51. The next would be due after 0.5 seconds, and 0.4 have
  // passed.
  EXPECT_EQ(valueAfter(0.8f, 0.4f), 51);
  // The stick is still held, now for 0.75 seconds in all. Steps are due at 0.5, 0.6 and 0.7, which
  // makes 54. A push that merely grows doesn't start anew.
  EXPECT_EQ(valueAfter(0.9f, 0.35f), 54);
  EXPECT_EQ(valueAfter(0.5f, 0), 54);
  EXPECT_EQ(valueAfter(0, 1), 54);
  // After resting in the middle, a push the other way again has its first step at once.
  EXPECT_EQ(valueAfter(-1, 0.1f), 53);
}

TEST(Switchers, ChooseAmongToggles) {
  UIBench bench;
  // Each toggle joins the group by the name of the object that holds it, so that name has to
  // remain "Control".
  const auto tab = [](const std::string& name) {
    return "{name: \"" + name +
           R"(", transform: {$type: "RectTransform"}, components: [{$type: "Toggle", isOn: false, group: "@Control"}]})";
  };
  const auto control = bench
                           .MakeUI(R"({name: "Control", transform: {$type: "RectTransform"}, components: [
    {$type: "ToggleGroup", allowSwitchOff: true}, {$type: "ToggleGroupSwitcher", m_toggleGroupRoot: "@Control"}], children: [)" +
                                   tab("A") + "," + tab("B") + "," + tab("C") + "]}")
                           ->GetComponent<ToggleGroupSwitcher>();
  bench.Step();
  const auto chosenAfter = [&](MoveDirection direction) {
    control->OnMove(*MakeRef<MoveEvent>(direction));
    // The names of all toggles that are on are put together, so two at the same time would be
    // noticed as well.
    std::string chosen;
    for (const auto& toggle : control->GetComponentsInChildren<Toggle>()) {
      if (toggle->isOn()) chosen += toggle->gameObject().name();
    }
    return chosen;
  };
  EXPECT_EQ(chosenAfter(MoveDirection::Up), "");
  EXPECT_EQ(chosenAfter(MoveDirection::Left), "A") << "the first when there was none";
  // Left of the first is the last. Reversed, left means forward, and from C that leads around to
  // A.
  EXPECT_EQ(chosenAfter(MoveDirection::Left), "C");
  control->m_reverse = true;
  EXPECT_EQ(chosenAfter(MoveDirection::Left), "A");
}

TEST(CursorEffects, ShowHowLongTheyAreHeld) {
  UIBench bench;
  const auto effect =
      bench
          .MakeUI(R"({transform: {$type: "RectTransform"}, components: [{$type: "CursorEffect", HoldSlider: "@Bar"}],
    children: [{name: "Bar", transform: {$type: "RectTransform"}, components: [{$type: "Slider"}]}]})")
          ->GetComponent<CursorEffect>();
  // The camera of the fight stands at x = 500. A slider placed by it is found near there, so the
  // check against 400 tells that it has followed the fight.
  const auto camera = GameObject::Create("Fight")->AddComponent<Camera>();
  camera->orthographic = true;
  camera->transform().SetPosition({500, 0, -10});
  RenderManager::BattleCamera = camera;
  const auto isSeenAfter = [&](float seconds) {
    bench.Step(static_cast<int>(seconds / FrameTime::fixedDeltaTime));
    return effect->HoldSlider->gameObject().activeSelf();
  };
  // The slider waits 0.5 seconds: hidden at 0.4, seen at 0.6. At 1.2 it is gone, so the wait is
  // part of the 1 second and doesn't come on top of it.
  effect->Play(1, true, 0.5f);
  EXPECT_FALSE(isSeenAfter(0.4f));
  EXPECT_TRUE(isSeenAfter(0.2f));
  EXPECT_GT(effect->HoldSlider->transform().position().x, 400) << "it lies in the fight";
  EXPECT_FALSE(isSeenAfter(0.6f));
}

TEST(PageIndicators, ShowADotForEachPage) {
  UIBench bench;
  const auto pages =
      bench
          .MakeUI(
              R"({transform: {$type: "RectTransform"}, components: [{$type: "PageIndicator", m_normal: "@Dot", m_highlight: "@Here"}],
    children: [{name: "Dot"}, {name: "Here"}]})")
          ->GetComponent<PageIndicator>();
  pages->SetPageCount(2);
  EXPECT_FALSE(pages->gameObject().activeSelf()) << "so few need none";
  pages->SetPageCount(4);
  pages->SetHighlightIndex(2);
  EXPECT_TRUE(pages->gameObject().activeSelf());
  // The highlight takes the place of a dot and isn't added to them: three dots and the highlight
  // make four, with the highlight at index 2.
  EXPECT_EQ(pages->transform().childCount(), 4);
  EXPECT_EQ(pages->transform().GetChild(2)->name(), "Here");
}

TEST(Toggles, SwitchAsTabs) {
  UIBench bench;
  // Begins with a comma because an inactive child without a toggle comes before the tabs. That
  // child must not be counted.
  const std::string tab = R"(, {transform: {$type: "RectTransform"}, components: [{$type: "Image"}, {$type: "Toggle"}]})";
  const auto group =
      bench
          .MakeUI(
              R"({transform: {$type: "RectTransform"}, components: [{$type: "UIToggleGroup"}], children: [{active: false})" +
              tab + tab + tab + "]}")
          ->GetComponent<UIToggleGroup>();
  group->OnChange.Add([&] { Bench::Note("to " + std::to_string(group->CurSelectionIndex())); });
  EXPECT_EQ(group->Count(), 3);
  EXPECT_EQ(group->CurSelectionIndex(), -1);
  group->SetSelectionIndex(1, false);
  // Choosing the same tab again is silent unless it is forced by the last argument. An index
  // beyond the tabs is ignored even then, which leaves two notes.
  group->SetSelectionIndex(1, false);
  group->SetSelectionIndex(1, true);
  group->SetSelectionIndex(7, true);
  EXPECT_EQ(bench.TakeNotes(), "to 1 to 1");
  // The chosen tab can't be switched off by itself. It goes off when another goes on, and that
  // raises one change, not one for each of the two.
  group->Get(1)->SetIsOn(false);
  EXPECT_TRUE(group->Get(1)->isOn()) << "one is always on";
  group->Get(2)->SetIsOn(true);
  EXPECT_FALSE(group->Get(1)->isOn());
  EXPECT_EQ(bench.TakeNotes(), "to 2");
  // Setting up again must not add the listeners a second time, or the next choice would be noted
  // twice.
  group->InitToggles();
  group->SetSelectionIndex(0, false);
  EXPECT_EQ(bench.TakeNotes(), "to 0") << "once, though it was set up twice";
}

TEST(Toggles, SwitchStatesOfChildren) {
  UIBench bench;
  const auto look = bench.MakeUI(
      R"({transform: {$type: "RectTransform"}, children: [{name: "Icon", transform: {$type: "RectTransform"}, components: [{$type: "Image"}]}]})");
  const auto switcher = look->AddComponent<UIChildrenSwitcher>();
  switcher->StateCount = 3;
  switcher->MyStateType.Types = {"off", "on", "bad"};
  using enum UIChildrenSwitcher::SwitchType;
  // Each row names a child, what to change in it and one value for each state, in the order of the
  // types above. The row for "None" has no child to act on and too few values, and must not keep
  // the other rows from working.
  switcher->StateList = {
      {"Icon", active, {"0", "", "1"}, nullptr},       {"None", active, {"1", "1"}, nullptr},
      {"Icon", alpha, {"0.5", "1", "much"}, nullptr},  {"Icon", color, {"#FF0000", "#00FF0080", "#0000FF"}, nullptr},
      {"Icon", pos, {"1,2,3", "4,5,6", "7"}, nullptr}, {"Icon", width, {"10", "20", "30"}, nullptr}};
  const auto icon = look->transform().GetChild(0);
  // The name "on" stands for index 1, so the second value of each row applies: the place 4, 5, 6
  // and a width of 20.
  switcher->SetState("on");
  EXPECT_TRUE(icon->gameObject().activeSelf());
  EXPECT_EQ(icon->localPosition(), Vector3(4, 5, 6));
  EXPECT_EQ(RectOf(*icon)->rect().width, 20);
  EXPECT_EQ(UIChildrenSwitcher::Color2String(icon->GetComponent<Graphic>()->color()), "#00FF0080");
  // In state 2 neither "much" nor "7" can be read as what its row needs. The width, which comes
  // after them, must still be set.
  switcher->SetState(2);
  EXPECT_EQ(RectOf(*icon)->rect().width, 30) << "a value that is no number leaves the others alone";
  switcher->SetState(0);
  EXPECT_FALSE(icon->gameObject().activeSelf());
  // There are three states, so 3 is out of range and "none" is no name of one. Both are ignored,
  // and the last state stays 0.
  switcher->SetState(3);
  switcher->SetState("none");
  EXPECT_EQ(switcher->LastState(), 0);
  EXPECT_EQ(switcher->ActiveTargetIndex("Ico"), 2);
}

TEST(Toggles, SlideOneByOne) {
  UIBench bench;
  const auto make = [&] {
    return bench
        .MakeUI(
            R"({transform: {$type: "RectTransform"}, components: [{$type: "ToggleSlider", toggle: "@Track", handle: "@Handle", speed: 10}],
      children: [{name: "Track", transform: {$type: "RectTransform"}}, {name: "Handle", transform: {$type: "RectTransform", sizeDelta: [20, 20]}}]})")
        ->GetComponent<ToggleSlider>();
  };
  // Two sliders move at the same time, to show that neither advances the other.
  const auto one = make(), other = make();
  one->OnValueChangedCallback = [](bool on) { Bench::Note(on ? "on" : "off"); };
  const auto handle = RectOf(*one->handle);
  // Half of what the track has left beside the handle: with a width of 100 that is (100 - 20) / 2
  // = 40, to the left when off and to the right when on.
  EXPECT_EQ(handle->localPosition().x, -40);
  one->Switching();
  other->Switching();
  bench.Step(3);
  // After half of the six steps the change isn't reported yet. The callback comes when the handle
  // arrives, not when it sets out.
  EXPECT_EQ(bench.TakeNotes(), "") << "two at the same time don't make each other faster";
  bench.Step(3);
  EXPECT_EQ(bench.TakeNotes(), "on");
  EXPECT_EQ(handle->localPosition().x, 40);
  one->Switching();
  bench.Step(3);
  // Hidden halfway to off, the slider goes back to where it was and remains on, without a note.
  // The next switch then needs the full way again.
  one->gameObject().SetActive(false);
  one->gameObject().SetActive(true);
  EXPECT_EQ(handle->localPosition().x, 40) << "hidden on its way, it has stayed";
  one->Switching();
  bench.Step(3);
  EXPECT_EQ(bench.TakeNotes(), "");
  bench.Step(3);
  EXPECT_EQ(bench.TakeNotes(), "off");
}

TEST(CountDowns, ShowWholeSeconds) {
  UIBench bench;
  const auto text = MakeControl(bench, "CountDownTimer", R"(, text: "@Text")",
                                R"({name: "Text", transform: {$type: "RectTransform"}, components: [{$type: "MeshText"}]})");
  const auto timer = text->GetComponent<CountDownTimer>();
  // Hours, minutes and seconds. Whole days drop out of the display, so 25 hours show as 01, and
  // the count starts one second lower: 2 becomes 01.
  timer->SetCountDown(25, 1, 2);
  EXPECT_EQ(timer->text->text(), "01:01:01");
  // The fraction is cut off before that second is taken: 2.9 becomes 2 and shows 1.
  timer->SetCountDown(2.9f, false);
  EXPECT_EQ(timer->text->text(), "00:00:01");
  bench.Step(52);
  EXPECT_EQ(timer->text->text(), "00:00:00");
  timer->SetCountDown(9, false);
  // A new count takes the place of the one that runs. If the 9 went on in the background, the text
  // would have left 8 by now.
  timer->SetCountDown(0, true);
  bench.Step(52);
  EXPECT_EQ(timer->text->text(), "00:00:08") << "the one before has ended";
}

TEST(TweenGroups, PlayTheirMembersInTurn) {
  UIBench bench;
  // Has to live as long as the test, because it moves the tweens on with the frames.
  AnimationFrame tweens;
  const std::string member =
      R"({components: [{$type: "TweenAnimation", autoPlay: false, to: [1, 0, 0], duration: 0.1, ease: "Linear", id: ")";
  const auto group =
      bench
          .MakeUI(
              R"({transform: {$type: "RectTransform"}, components: [{$type: "TweenGroup", m_groups: [{id: "A", childDelay: 0.2}]}],
    children: [)" +
              member + "A\"}]}, " + member + "B\"}]}, " + member + "A\"}]}]}")
          ->GetComponent<TweenGroup>();
  // One digit for each child: 1 when it has practically reached its end, 0 before that.
  const auto places = [&] {
    std::string text;
    for (int i = 0; i < 3; ++i) text += group->transform().GetChild(i)->localPosition().x > 0.99f ? "1" : "0";
    return text;
  };
  bench.Step(10);
  EXPECT_EQ(places(), "000");
  // Without names the groups that are set up play. The first and third child belong to A, and the
  // third starts 0.2 seconds after the first, so "100" comes before "101". B is in no group and
  // stays.
  group->Play({});
  bench.Step(10);
  EXPECT_EQ(places(), "100");
  bench.Step(20);
  EXPECT_EQ(places(), "101");
  // Playing again first puts the members back to their start; otherwise they would still read as
  // arrived.
  group->Play({"A"});
  bench.Step(2);
  EXPECT_EQ(places(), "000") << "it can be played again";
  EXPECT_EQ(group->GetGroupDelay("B"), -1);
  // B has no entry, so its delay is -1 and Play passes it by. PlayNew brings its own delay and so
  // can play it all the same.
  group->PlayNew("B", 0.1f, 0);
  bench.Step(16);
  EXPECT_EQ(places(), "110");
}

TEST(Cards, ChangePlacesUnderTheFinger) {
  UIBench bench(1000, 1000);
  AnimationFrame tweens;
  std::string cards;
  for (int x : {0, 200}) {
    cards += R"({transform: {$type: "RectTransform", anchoredPosition: [)" + std::to_string(x) +
             R"(, 0]}, components: [{$type: "Image"}, {$type: "UIDrag"}]},)";
  }
  // Takes off the comma behind the last card.
  cards.pop_back();
  const auto row = bench.MakeUI(R"({transform: {$type: "RectTransform"}, children: [)" + cards + "]}");
  // Fetched once, before the cards change places, so the indices go on meaning the same cards.
  std::vector<Ptr<UIDrag>> drags = row->GetComponentsInChildren<UIDrag>();
  for (const auto& drag : drags) {
    drag->target = RectOf(*drag);
    // Called by hand, now that the target is set. The controller is added after all cards are
    // ready.
    drag->Awake();
  }
  const auto controller = row->AddComponent<DragController>();
  controller->Init();
  controller->SetDragState(true);
  // The row's middle is at 500 on the canvas, so the cards lie at 500 and 700. The finger carries
  // the first onto the second and stays down: the other has already moved to 0, and the carried
  // one has 200 as its new home.
  bench.Drag({500, 500}, {700, 500});
  bench.Step(10);
  EXPECT_EQ(drags[0]->OriPos().x, 200);
  EXPECT_EQ(drags[1]->target->anchoredPosition().x, 0);
  // Once let go, the card settles at its new home. The order among the siblings has to follow, not
  // just the places.
  bench.Release({700, 500});
  bench.Step(10);
  EXPECT_EQ(drags[0]->target->anchoredPosition().x, 200);
  EXPECT_EQ(drags[1]->target->siblingIndex(), 0);
}

TEST(HollowMasks, LetPointersThroughTheirHole) {
  UIBench bench(1000, 1000);
  const auto below = MakeControl(bench, "Button")->GetComponent<Button>();
  below->onClick.Add([] { Bench::Note("click"); });
  const auto mask =
      bench
          .MakeUI(R"({transform: {$type: "RectTransform", sizeDelta: [1000, 1000]}, components: [{$type: "UIHollowMask"}]})")
          ->GetComponent<UIHollowMask>();
  // The mask lies over the whole canvas and stops the tap. With the button as its target, the same
  // tap must get through.
  bench.Tap(Vector2(500, 500));
  EXPECT_EQ(bench.TakeNotes(), "");
  mask->SetTarget(RectOf(*below));
  bench.Tap(Vector2(500, 500));
  EXPECT_EQ(bench.TakeNotes(), "click");
  Mesh mesh;
  MeshBuilder builder(mesh);
  mask->PopulateMesh(builder);
  // Four corners outside and four around the hole.
  EXPECT_EQ(mesh.vertexCount(), 8);
}

TEST(Viewports, GrowForContentThatHardlyFits) {
  // The viewport is 500 high and may grow by 60. Content of 500 or 520 fits into 560, so it grows.
  // With 600 it would have to scroll anyway, and 480 fits already, so both stay at 500.
  for (const auto& [content, size] : {std::pair(500, 560), {520, 560}, {600, 500}, {480, 500}}) {
    UIBench bench;
    const auto view = bench.MakeUI(R"({transform: {$type: "RectTransform", sizeDelta: [500, 500]}, components: [
      {$type: "ScrollView", content: "@Content", viewport: "@View"}], children: [{name: "View", transform: {$type: "RectTransform", sizeDelta: [500, 500]},
        children: [{name: "Content", transform: {$type: "RectTransform", sizeDelta: [500, )" +
                                   std::to_string(content) + R"(]}}]}]})");
    const auto scroll = view->GetComponent<ScrollView>();
    // Inactive while the component is added, so that it first wakes when all its fields are set.
    scroll->content->gameObject().SetActive(false);
    const auto flexible = scroll->content->gameObject().AddComponent<FlexibleViewport>();
    flexible->m_scrollRect = scroll;
    flexible->VerticalFlexible = true;
    flexible->MaxVerticalOffset = 60;
    scroll->content->gameObject().SetActive(true);
    bench.Step(2);
    EXPECT_EQ(scroll->viewport->rect().height, size) << content;
    // Switched off, it has to give the viewport its own height back.
    flexible->SetEnabled(false);
    EXPECT_EQ(scroll->viewport->rect().height, 500);
  }
}

TEST(Pinching, GoesOnWithTheFingerThatIsLeft) {
  UIBench bench(1000, 1000);
  using Plexin::Touches;
  const auto map = bench.MakeUI(R"({transform: {$type: "RectTransform"}})");
  const auto handler = map->AddComponent<ScaleAndDragHandler>();
  handler->TargetMoveRect = handler->TargetScaleRect = RectOf(*map);
  // The fingers are 200 apart and then 400, so the scale becomes 400 / 200 = 2. Their middle stays
  // at 500.
  Touches::Press(1, {400, 500});
  Touches::Press(2, {600, 500});
  bench.Step();
  Touches::Move(1, {300, 500});
  Touches::Move(2, {700, 500});
  bench.Step();
  EXPECT_FLOAT_EQ(map->transform().localScale().x, 2);
  const Vector3 place = map->transform().position();
  // The middle of the two fingers is gone and the one that is left stands at 700. The next
  // movement has to be measured from there, or the map would jump by the difference.
  Touches::Release(1);
  bench.Step(2);
  EXPECT_EQ(map->transform().position(), place) << "it doesn't jump";
  // From 700, 500 to 710, 520: with one finger the map moves by just as much, 10 and 20.
  Touches::Move(2, {710, 520});
  bench.Step();
  EXPECT_EQ(map->transform().position(), place + Vector3(10, 20, 0));
  handler->RestrictBoundsType = ScaleAndDragHandler::RestrictType::RestrictMovement;
  // The movement below would carry the map far to the right and down, so it is held at the bounds,
  // 5 and -5.
  handler->SetRestrictCorners({5, 5}, {-5, -5});
  Touches::Move(2, {900, 100});
  bench.Step();
  EXPECT_EQ(map->transform().localPosition(), Vector3(5, -5, 0));
  // Touches belong to no bench, so the second finger would still be down in the next test.
  Touches::Clear();
}

TEST(Pinching, ZoomsByItselfWithinItsLimits) {
  UIBench bench(1000, 1000);
  const auto handler = bench.MakeUI(R"({transform: {$type: "RectTransform"}})")->AddComponent<ScaleEventHandler>();
  handler->Target = &handler->transform();
  handler->MaxScale = 3;
  handler->OnScaleEnd.Add([] { Bench::Note("end"); });
  // Ten times the size is asked for within 0.1 seconds, but MaxScale stops it at 3. The end must
  // be reported nonetheless, and once.
  handler->SimulateScale({500, 500, 0}, 10, 0.1f);
  bench.Step(10);
  EXPECT_FLOAT_EQ(handler->transform().localScale().x, 3);
  EXPECT_EQ(bench.TakeNotes(), "end");
}

// The setting for mobile is global. It is turned off for each of these tests and on again
// afterwards, even when a test has changed it or failed.
class Prompts : public Windows {
 protected:
  Prompts() { Moxa::Criteria::UseMobileUI = false; }
  ~Prompts() override { Moxa::Criteria::UseMobileUI = true; }

  Ptr<Prompter> MakePrompter(const std::string& content) {
    const auto prompter =
        Bench::Make(R"({transform: {$type: "RectTransform"}, components: [{$type: "Prompter"}]})")->GetComponent<Prompter>();
    prompter->InitPrompter(1, content);
    // The content is captured by value, since the prompter outlives the argument. The note keeps
    // this first content, even if the prompter is given another later.
    prompter->onExit.Add([content] { Bench::Note("left " + content); });
    return prompter;
  }
};

TEST_F(Prompts, AreOpenOneAtATime) {
  Open();
  windows->OnShowPrompt.Add([](int32_t, const std::string& content, Ptr<Transform>) { Bench::Note("show " + content); });
  windows->OnClosePrompt.Add([](int32_t) { Bench::Note("close"); });
  const auto a = MakePrompter("a"), b = MakePrompter("b");
  const auto event = MakeRef<PointerEvent>();
  a->OnPointerEnter(*event);
  // Entering b first closes what is open and tells a that it was left, and then shows b. That
  // order keeps two prompts from being open together.
  b->OnPointerEnter(*event);
  EXPECT_EQ(Bench::TakeNotes(), "show a close left a show b");
  // New content for the open prompt is shown at once, without closing it first.
  b->InitPrompter(1, "c");
  EXPECT_EQ(Bench::TakeNotes(), "show c");
  // The one that closes here now shows "c", but its note still reads "left b", because that was
  // captured when it was made.
  a->ManuallyShowPrompt();
  b->ManuallyShowPrompt();
  EXPECT_EQ(Bench::TakeNotes(), "close left b show a close left a show c");
  // Destroying the prompter whose prompt is open closes the prompt and leaves no current one
  // behind.
  NamedObject::DestroyImmediate(&b->gameObject());
  EXPECT_EQ(Bench::TakeNotes(), "close left b");
  EXPECT_FALSE(Prompter::Curprompter());
  Moxa::Criteria::UseMobileUI = true;
  a->ManuallyShowPrompt();
  // Hiding the owner is enough to close its prompt, also with the mobile interface.
  a->gameObject().SetActive(false);
  EXPECT_EQ(Bench::TakeNotes(), "show a close") << "it doesn't outlive its owner";
}

}  // namespace
}  // namespace zarn
