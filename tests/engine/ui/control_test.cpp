#include <gmock/gmock.h>

#include "engine/core/format.h"
#include "engine/core/type.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/input_field.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/controls/slider.h"
#include "engine/ui/controls/toggle.h"
#include "engine/ui/witnesses.h"
#include "engine/ui_bench.h"

namespace zarn {
namespace {

class Controls : public testing::Test {
 protected:
  // A box of 100 × 40 that pointers hit, with one component.
  Ptr<GameObject> Make(const std::string& name, Vector2 place, const std::string& component) {
    return bench.MakeUI("{name: '" + name + "', transform: {$type: 'RectTransform', anchoredPosition: [" +
                        std::to_string(place.x) + ", " + std::to_string(place.y) + "], sizeDelta: [100, 40]}, " +
                        "components: [{$type: 'CanvasItem'}, " + component + "]}");
  }
  EventSystem& Events() { return bench.Events(); }

  UIBench bench;
};

TEST_F(Controls, ButtonsClick) {
  auto object = Make("Button", {},
                     "{$type: 'Button', wiredClick: [{target: '@Button', method: 'SetIsOn', argument: true}]},"
                     "{$type: 'Toggle', interactable: false}");  // the click is for the button alone
  auto button = object->GetComponent<Button>();
  int clicks = 0;
  button->onClick.Add([&] { ++clicks; });
  bench.Tap(object);
  EXPECT_EQ(clicks, 1);
  EXPECT_EQ(Events().selected(), object);
  EXPECT_TRUE(object->GetComponent<Toggle>()->isOn());
  Events().Submit();
  bench.Step();
  EXPECT_EQ(clicks, 2);

  Events().PressPointer(EventSystem::mousePointer, UIBench::MiddleOf(object), PointerButton::Right);
  Events().ReleasePointer(EventSystem::mousePointer, UIBench::MiddleOf(object), PointerButton::Right);
  bench.Step();
  button->SetInteractable(false);
  EXPECT_EQ(Events().selected(), nullptr);
  bench.Tap(object);
  button->SetInteractable(true);
  bench.canvas->AddComponent<CanvasGroup>()->SetInteractable(false);
  bench.Tap(object);
  EXPECT_EQ(clicks, 2);
  bench.canvas->GetComponent<CanvasGroup>()->SetInteractable(true);
  bench.Tap(object);
  EXPECT_EQ(clicks, 3);
}

TEST_F(Controls, ShowTheirStateInColours) {
  auto object = Make("Button", {},
                     "{$type: 'Button', colors: {pressedColor: [1, 0, 0, 1], selectedColor: [0, 1, 0, 1], disabledColor: "
                     "[0, 0, 1, 1], fadeDuration: 0.04}}");
  auto button = object->GetComponent<Button>();
  auto item = object->GetComponent<CanvasItem>();
  using State = Selectable::State;
  bench.Press(UIBench::MiddleOf(object));
  bench.Step();
  EXPECT_EQ(button->state(), State::Pressed);
  EXPECT_NEAR(item->fadeColor().g, 0.5f, 0.01f);
  bench.Step(2);
  EXPECT_EQ(item->fadeColor(), Color(1, 0, 0));
  bench.Release(UIBench::MiddleOf(object));
  bench.Step(3);
  EXPECT_EQ(button->state(), State::Selected);
  EXPECT_EQ(item->fadeColor(), Color(0, 1, 0));
  bench.canvas->AddComponent<CanvasGroup>()->SetInteractable(false);
  bench.Step(3);
  EXPECT_EQ(button->state(), State::Disabled);
  EXPECT_EQ(item->fadeColor(), Color(0, 0, 1));
  object->SetActive(false);
  EXPECT_EQ(item->fadeColor(), Color(1, 1, 1));
}

TEST_F(Controls, KeysLeadAlongTheirLinks) {
  auto first = Make("First", {-200, 0}, "{$type: 'Button'}")->GetComponent<Selectable>();
  auto second = Make("Second", {0, 0}, "{$type: 'Button', navigation: {mode: 'Explicit', selectOnLeft: '@Second'}}")
                    ->GetComponent<Selectable>();
  second->navigation.selectOnLeft = first;
  first->navigation.selectOnRight = second;
  second->Select();
  Events().Navigate(MoveDirection::Up);
  Events().Navigate(MoveDirection::Left);
  bench.Step();
  EXPECT_EQ(Events().selected(), &first->gameObject());
  // Links count in the explicit mode only.
  Events().Navigate(MoveDirection::Right);
  bench.Step();
  EXPECT_EQ(Events().selected(), &first->gameObject());
  // Who navigates for itself keeps presses from selecting.
  second->navigation.mode = Navigation::Mode::None;
  bench.Tap(UIBench::MiddleOf(&second->gameObject()));
  EXPECT_EQ(Events().selected(), nullptr);
}

TEST_F(Controls, TogglesOfAGroupTakeTurns) {
  auto group = Make("Group", {0, 200}, "{$type: 'ToggleGroup'}")->GetComponent<ToggleGroup>();
  std::vector<Ptr<Toggle>> toggles;
  for (int i = 0; i < 3; ++i) {
    auto toggle =
        Make(std::to_string(i), {static_cast<float>(i) * 150 - 150, 0}, "{$type: 'Toggle'}")->GetComponent<Toggle>();
    toggle->SetGroup(group);
    toggle->onValueChanged.Add([i](bool on) { Bench::Note(std::to_string(i) + (on ? "on" : "off")); });
    toggles.push_back(toggle);
  }
  bench.Tap(UIBench::MiddleOf(&toggles[2]->gameObject()));
  bench.Tap(UIBench::MiddleOf(&toggles[0]->gameObject()));
  EXPECT_EQ(bench.TakeNotes(), "2on 2off 0on");
  bench.Tap(UIBench::MiddleOf(&toggles[0]->gameObject()));
  EXPECT_EQ(group->activeToggle(), toggles[0]);
  toggles[1]->SetIsOnWithoutNotify(true);
  EXPECT_EQ(bench.TakeNotes(), "");
  EXPECT_EQ(group->activeToggle(), toggles[1]);
  // A disabled one keeps its state, and is none of the group's.
  toggles[1]->SetEnabled(false);
  bench.Tap(UIBench::MiddleOf(&toggles[1]->gameObject()));
  EXPECT_TRUE(toggles[1]->isOn());
  EXPECT_FALSE(group->anyTogglesOn());
  toggles[2]->SetIsOn(true);
  group->SetAllTogglesOff();
  EXPECT_EQ(bench.TakeNotes(), "2on 2off");
}

TEST_F(Controls, SlidersFollowTheFinger) {
  // A line of 200 from 540 to 740 on the screen, with a handle of 20.
  auto object = bench.MakeUI(R"({name: "Slider", transform: {$type: "RectTransform", sizeDelta: [200, 20]},
    components: [{$type: "CanvasItem"}, {$type: "Slider", maxValue: 10, handleRect: "@Handle", fillRect: "@Fill"}],
    children: [{name: "Fill", transform: {$type: "RectTransform", sizeDelta: [0, 0]}},
               {name: "Handle", transform: {$type: "RectTransform", sizeDelta: [20, 0]}, components: [{$type: "CanvasItem"}]}]})");
  auto slider = object->GetComponent<Slider>();
  auto handle = RectOf(*GameObject::Find("Handle")), fill = RectOf(*GameObject::Find("Fill"));
  slider->onValueChanged.Add([](float value) { Bench::Note(Format("{0:0.#}", value)); });
  bench.Press({590, 360});
  bench.Step();
  EXPECT_EQ(slider->value(), 2.5f);
  EXPECT_EQ(fill->rect().size(), Vector2(50, 20));
  EXPECT_EQ(UIBench::MiddleOf(&handle->gameObject()), Vector2(590, 360));
  bench.Move({591, 360});
  bench.Move({1000, 0});
  bench.Release({1000, 0});
  bench.Step();
  EXPECT_EQ(slider->value(), 10);
  // Taken beside its middle, the handle doesn't jump.
  bench.Press({735, 360});
  bench.Step();
  EXPECT_EQ(slider->value(), 10);
  bench.Move({635, 360});
  bench.Step();
  EXPECT_EQ(slider->value(), 5);
  bench.Release({635, 360});
  bench.TakeNotes();

  slider->SetDirection(Slider::Direction::RightToLeft);
  EXPECT_EQ(fill->rect().size(), Vector2(100, 20));
  slider->SetWholeNumbers(true);
  Events().SetSelected(object);
  Events().Navigate(MoveDirection::Left);
  Events().Navigate(MoveDirection::Up);
  bench.Step();
  EXPECT_EQ(slider->value(), 6);
  slider->SetValueWithoutNotify(3.4f);
  EXPECT_EQ(slider->value(), 3);
  slider->SetMaxValue(2);
  EXPECT_EQ(bench.TakeNotes(), "6 2");
}

TEST_F(Controls, FieldsTakeTypedText) {
  auto object = Make("Field", {}, "{$type: 'InputField', placeholder: '@Field'}");
  auto field = object->GetComponent<InputField>();
  field->placeholder = bench.MakeUI("{name: 'Placeholder'}");
  field->onValueChanged.Add([](const std::string& text) { Bench::Note(text); });
  field->onEndEdit.Add([](const std::string& text) { Bench::Note("end:" + text); });
  Events().EnterText("nobody");
  bench.Tap(object);
  EXPECT_TRUE(field->isFocused());
  Events().EnterText(
      "a\xE4\xBD\xA0"
      "b");
  Events().Navigate(MoveDirection::Left);
  Events().EnterText("\b!");
  bench.Step();
  EXPECT_EQ(field->text(), "a!b");
  EXPECT_EQ(bench.TakeNotes(),
            "a a\xE4\xBD\xA0 a\xE4\xBD\xA0"
            "b ab a!b");
  EXPECT_FALSE(field->placeholder->activeSelf());
  Events().EnterText("\n");
  bench.Step();
  EXPECT_FALSE(field->isFocused());
  EXPECT_EQ(bench.TakeNotes(), "end:a!b");
}

// As codes are, in groups
TEST_F(Controls, FieldsLetListenersCorrectWhatIsTyped) {
  auto object = Make("Field", {}, "{$type: 'InputField'}");
  auto field = object->GetComponent<InputField>();
  field->onValueChanged.Add([&](const std::string& text) {
    std::string grouped;
    for (const char sign : text) {
      if (sign == '-') continue;
      if (grouped.size() % 3 == 2) grouped += '-';
      grouped += sign;
    }
    if (grouped == text) return;
    field->SetText(grouped);
    field->SetCaretPosition(static_cast<int>(grouped.size()));
  });
  EventSystem::Execute(object, UIEventKind::Submit, *MakeRef<UIEvent>());  // as keys do that lead through a window
  for (const char* sign : {"1", "2", "3", "4", "5"}) Events().EnterText(sign);
  bench.Step();
  EXPECT_EQ(field->text(), "12-34-5");
}

TEST_F(Controls, FieldsFollowTheKeyboardOnTheScreen) {
  bool isVisible = false;
  ScreenKeyboard::show = [&](bool visible) { isVisible = visible; };
  auto object = Make("Field", {}, "{$type: 'InputField', text: 'old'}");
  auto field = object->GetComponent<InputField>();
  field->onKeyboardStatusChanged.Add([](KeyboardStatus status) { Bench::Note(EnumName(status)); });
  bench.Tap(object);
  EXPECT_TRUE(isVisible);
  Events().EnterText("er");
  bench.Step();
  EXPECT_EQ(field->text(), "older");
  ScreenKeyboard::Closed.Raise(KeyboardStatus::Canceled);
  EXPECT_EQ(field->text(), "old");
  EXPECT_FALSE(isVisible);
  bench.Tap(object);
  bench.Tap({10, 10});
  EXPECT_EQ(bench.TakeNotes(), "Visible Canceled Visible LostFocus");
  ScreenKeyboard::show = nullptr;
}

// A list of 1000 units behind a window of 200.
class ScrollViews : public testing::Test {
 protected:
  ScrollViews() {
    object = bench.MakeUI(R"({name: "View", transform: {$type: "RectTransform", sizeDelta: [100, 200]},
      components: [{$type: "CanvasItem"}, {$type: "ScrollView", horizontal: false, content: "@Content", verticalScrollbar: "@Bar"}],
      children: [
        {name: "Content", transform: {$type: "RectTransform", anchorMin: [0, 1], anchorMax: [1, 1], pivot: [0.5, 1], sizeDelta: [0, 1000]},
         components: [{$type: "CanvasItem"}]},
        {name: "Bar", transform: {$type: "RectTransform", anchoredPosition: [300, 0], sizeDelta: [10, 200]},
         components: [{$type: "CanvasItem"}, {$type: "Scrollbar", direction: "BottomToTop", handleRect: "@Handle"}],
         children: [{name: "Handle", transform: {$type: "RectTransform", sizeDelta: [0, 0]}}]}]})");
    view = object->GetComponent<ScrollView>();
    content = RectOf(*GameObject::Find("Content"));
    view->onValueChanged.Add([this](Vector2) { ++changes; });
    bench.Step();
    changes = 0;
  }

  // How far the list was pushed up.
  float Place() const { return content->anchoredPosition().y; }

  UIBench bench;
  Ptr<GameObject> object;
  Ptr<ScrollView> view;
  Ptr<RectTransform> content;
  int changes = 0;
  const Vector2 middle{640, 360};
};

TEST_F(ScrollViews, FollowTheFingerThenGlideAndStand) {
  EXPECT_EQ(view->normalizedPosition(), Vector2(0, 1));
  bench.Drag(middle, middle + Vector2(30, 80), 4);
  EXPECT_EQ(content->anchoredPosition(), Vector2(0, 60));  // the first 20 began the drag
  EXPECT_GT(view->velocity.y, 0);
  bench.Release(middle + Vector2(30, 80));
  bench.Step();
  const float afterRelease = Place();
  EXPECT_GT(afterRelease, 60);
  bench.Step(500);
  EXPECT_GT(Place(), afterRelease);
  EXPECT_EQ(view->velocity, Vector2());
  const int before = changes;
  bench.Step(10);
  EXPECT_EQ(changes, before);
  // A finger stops it.
  view->velocity = {0, 100};
  bench.Press(middle);
  bench.Step();
  EXPECT_EQ(view->velocity, Vector2());
}

TEST_F(ScrollViews, EndWhereTheContentEnds) {
  using Type = ScrollView::MovementType;
  for (Type type : {Type::Elastic, Type::Clamped, Type::Unrestricted}) {
    SCOPED_TRACE(EnumName(type));
    view->movementType = type;
    view->inertia = false;
    bench.Drag(middle, middle - Vector2(0, 120), 2);
    if (type == Type::Elastic) {
      EXPECT_LT(Place(), 0);
      EXPECT_GT(Place(), -60);
    } else {
      EXPECT_NEAR(Place(), type == Type::Clamped ? 0 : -60, 0.001f);
    }
    bench.Release(middle - Vector2(0, 120));
    bench.Step(60);
    EXPECT_NEAR(Place(), type == Type::Unrestricted ? -60 : 0, 0.001f);
  }
}

TEST_F(ScrollViews, TellTheirPlaceLateInTheFrame) {
  view->SetNormalizedPosition({0, 0.25f});
  EXPECT_EQ(Place(), 600);
  EXPECT_EQ(changes, 0);
  bench.Step();
  EXPECT_EQ(changes, 1);
  bench.Step();
  EXPECT_EQ(changes, 1);
  auto bar = GameObject::Find("Bar")->GetComponent<Scrollbar>();
  EXPECT_EQ(bar->size(), 0.2f);
  EXPECT_EQ(bar->value(), 0.25f);
  bar->SetValue(1);
  EXPECT_EQ(Place(), 0);
  view->movementType = ScrollView::MovementType::Clamped;
  bench.Events().ScrollPointer(EventSystem::mousePointer, middle, {0, -2});
  bench.Step();
  EXPECT_EQ(Place(), 40);
  // What fits stays where it is.
  content->SetSize(1, 150);
  bench.Step();
  EXPECT_EQ(Place(), 0);
  EXPECT_EQ(view->normalizedPosition(), Vector2(0, 0));
  view->SetNormalizedPosition({0, 1});
  EXPECT_EQ(Place(), 0);
  EXPECT_EQ(bar->size(), 1);
}

TEST_F(ScrollViews, SurviveTheLossOfTheirContent) {
  bench.Drag(middle, middle + Vector2(0, 80), 2);
  NamedObject::DestroyImmediate(&content->gameObject());
  bench.Move(middle);
  bench.Step();
  bench.Release(middle);
  bench.Step(2);
  EXPECT_EQ(view->normalizedPosition(), Vector2());
  view->SetNormalizedPosition({1, 1});
}

}  // namespace
}  // namespace zarn
