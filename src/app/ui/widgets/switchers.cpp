/*
 * Controls that step through texts, numbers, slider values and toggles by button, direction or
 * stick. SwitchControl turns a move along its axis into Switch with -1 or 1, which Switcher
 * applies to a list of texts and StepSelector to a number range; both show the outcome through
 * ShowPages, which also feeds the PageIndicator. The slider controls pass moves on to a slider,
 * and the mobile one repeats them while its stick is held. ToggleGroupSwitcher moves the selection
 * inside a toggle group.
 */
#include "app/ui/widgets/switchers.h"

#include <algorithm>
#include <cmath>

#include "app/audio/sonavox_audio_assist.h"
#include "app/input/game_input_manager.h"
#include "app/ui/binding/ui_extensions.h"
#include "app/ui/groups/input_action.h"
#include "engine/core/frame_time.h"
#include "engine/ui/events/event_system.h"
#include "engine/ui/graphics/mesh_text.h"

namespace zarn::Moxa::UI {
namespace {

bool IsSideways(MoveDirection direction) { return direction == MoveDirection::Left || direction == MoveDirection::Right; }
// None would come out as 1, so callers rule it out first.
int32_t OffsetOf(MoveDirection direction) {
  return direction == MoveDirection::Left || direction == MoveDirection::Up ? -1 : 1;
}
// Takes 64 bits so that a sum can be clamped before it is narrowed. If high is below low, a value
// not under low comes out as high; Switcher::Refresh therefore raises its upper bound to 0 for an
// empty list.
int32_t Within(int64_t value, int32_t low, int32_t high) {
  return value < low ? low : static_cast<int32_t>(std::min<int64_t>(value, high));
}

constexpr float stickRest = 0.1f;  // a stick that is out by less rests

}  // namespace

void PageIndicator::SetPageCount(int32_t count) {
  if (std::exchange(m_pageCount, std::max(count, 0)) != m_pageCount) Refresh();
}

void PageIndicator::SetEnableMinCount(int32_t count) {
  if (std::exchange(m_enableMinCount, std::max(count, 0)) != m_enableMinCount) Refresh();
}

void PageIndicator::SetHighlightIndex(int32_t index) {
  if (std::exchange(m_highlightIndex, Within(index, 0, m_pageCount)) != m_highlightIndex) Refresh();
}

void PageIndicator::Refresh() {
  if (!gameObject().inLoadedScene()) return;  // a template that is being read
  // With too few pages the object is switched off and its children stay as they are; the stored
  // count and index are used once it is shown again.
  const bool isShown = m_pageCount >= m_enableMinCount;
  gameObject().SetActive(isShown);
  if (!isShown) return;
  UIExtensions::ReserveChildren(&transform(), m_normal, m_pageCount);
  // The count may have shrunk since the index was set.
  m_highlightIndex = Within(m_highlightIndex, 0, m_pageCount);
  if (m_highlight) m_highlight->transform().SetSiblingIndex(m_highlightIndex);
}

// Both controls

void SwitchControl::Start() {
  const auto bind = [](const Ptr<Button>& button, const Delegate<void()>& step) {
    if (!button) return;
    button->onClick.Add(step);
    // A ButtonAction on the button triggers the same step as a click, so both kinds of input
    // behave alike.
    if (const auto action = button->GetComponent<ButtonAction>()) action->OnClick.Add(step);
  };
  bind(m_previous, {this, &SwitchControl::OnPrevious});
  bind(m_next, {this, &SwitchControl::OnNext});
  Refresh();
}

// The control shows as pressed and is selected, as if it had been tapped itself.
void SwitchControl::Press(int32_t offset) {
  const auto event = MakeRef<PointerEvent>();
  EventSystem::Execute(&gameObject(), UIEventKind::Down, *event);
  EventSystem::Execute(&gameObject(), UIEventKind::Up, *event);
  Switch(offset);
}

void SwitchControl::OnMove(MoveEvent& event) {
  if (event.direction == MoveDirection::None) return;
  // A neighbour in that direction takes precedence over switching. Such moves go to Selectable, as
  // do moves across the axis and those made while the control can't work.
  const bool isAlong = IsSideways(event.direction) == (m_axis == SwitchAxis::Horizontal);
  if (CanWork() && isAlong && !FindNeighbour(event.direction)) Switch(OffsetOf(event.direction));
  else Selectable::OnMove(event);
}

void SwitchControl::DoStateTransition(State state, bool instant) {
  Selectable::DoStateTransition(state, instant);
  // The arrow buttons are selectables of their own and wouldn't follow the control's disabled
  // state by themselves.
  if (m_previous) m_previous->SetInteractable(state != State::Disabled);
  if (m_next) m_next->SetInteractable(state != State::Disabled);
}

void SwitchControl::ShowPages(const std::string& text, int32_t count, int32_t index) {
  if (m_text) m_text->SetText(text);
  if (!m_indicator) return;
  // The count goes first because the index is clamped to it: going from 3 pages to 5 with index 4
  // would otherwise stop at 3.
  m_indicator->SetPageCount(count);
  m_indicator->SetHighlightIndex(index);
}

void SwitchControl::PlaySwitchSound() const {
  if (const auto audio = GetComponent<Sonavox::SonavoxAudioAssist>()) audio->PlaySound("Switch");
}

// Texts

void Switcher::Start() {
  SwitchControl::Start();
  UIExtensions::BindSubmitEvent(&transform(), {this, [this](Ptr<UIEvent>) { Switch(1); }});
}

void Switcher::SetOptions(List<std::string> options) {
  m_options = std::move(options);
  Refresh();
}

void Switcher::AddOptions(const List<std::string>& options) {
  m_options.insert(m_options.end(), options.begin(), options.end());
  Refresh();
}

void Switcher::ClearOptions() {
  m_options.clear();
  m_value = 0;
  Refresh();
}

void Switcher::Set(int32_t value, bool notify) {
  // An empty list has no valid index, and an unchanged value causes neither a redraw nor an event.
  if (value == m_value || m_options.empty()) return;
  m_value = Within(value, 0, m_options.Count() - 1);
  Refresh();
  if (notify) onValueChanged.Raise(m_value);
}

void Switcher::Refresh() {
  // Only what is shown is clamped, m_value is left alone: with m_value 4 and three options, option
  // 2 appears.
  const int32_t shown = Within(m_value, 0, std::max(m_options.Count() - 1, 0));
  ShowPages(m_options.empty() ? "" : m_options[shown], m_options.Count(), shown);
}

void Switcher::Switch(int32_t offset) {
  if (!CanWork()) return;
  PlaySwitchSound();
  const int64_t count = m_options.Count();
  // The remainder keeps the sign of its left side, so count is added and a second remainder taken.
  // From 0 with four options, -1 gives -1, then 3, the last one.
  if (count > 0) Set(static_cast<int32_t>(((m_value + static_cast<int64_t>(offset)) % count + count) % count), true);
}

// Numbers

void StepSelector::SetData(int32_t step, int32_t min, int32_t max) {
  m_step = step;
  // The value starts at the minimum, and no event is raised for it.
  m_minValue = m_curValue = min;
  m_maxValue = max;
  Refresh();
}

void StepSelector::ClearData() {
  m_curValue = 0;
  Refresh();
}

void StepSelector::Set(int32_t value, bool notify) {
  // Unlike Switcher::Set this redraws and notifies even if the value stays the same.
  m_curValue = Within(value, m_minValue, m_maxValue);
  Refresh();
  if (notify) onValueChanged.Raise(m_curValue);
}

void StepSelector::Refresh() {
  // A range from 0 to 10 with step 5 has 10 / 5 + 1 = 3 pages, and value 10 is page 2. Step 0
  // counts as a single page, which avoids dividing by zero.
  const int32_t pages = m_step != 0 ? (m_maxValue - m_minValue) / m_step + 1 : 1;
  ShowPages(std::to_string(m_curValue), pages, m_step != 0 ? (m_curValue - m_minValue) / m_step : 0);
}

void StepSelector::Switch(int32_t offset) {
  // Condition can veto a step before the sound is played or the value touched.
  if (!CanWork() || (Condition && !Condition())) return;
  PlaySwitchSound();
  // Computed in 64 bits, so a step near the limits of int32_t can't overflow. From 9 in a range of
  // 1 to 10 with step 4 the result 13 is outside: a looping selector goes to 1, others stay at 9.
  const int64_t wanted = m_curValue + static_cast<int64_t>(offset) * m_step;
  if (wanted >= m_minValue && wanted <= m_maxValue) Set(static_cast<int32_t>(wanted), true);
  else if (isLoop) Set(wanted < m_minValue ? m_maxValue : m_minValue, true);
}

void StepSelector::OnDisable() {
  // The condition lasts only until the control is disabled; whoever needs it has to set it again
  // afterwards.
  Condition = nullptr;
  SwitchControl::OnDisable();
}

// Sliders

void SliderSwitcher::OnMove(MoveEvent& event) {
  // Navigation sees the move first, then the slider gets the same event.
  Selectable::OnMove(event);
  MoveSlider(event);
}

void SliderSwitcher::MoveSlider(MoveEvent& event) {
  if (m_slider) m_slider->OnMove(event);
}

void SliderSwitcherMobile::Awake() {
  Selectable::Awake();
  if (m_cancelAction) m_cancelAction->OnClick.Add({this, &SliderSwitcherMobile::Cancel});
  if (m_axisAction) m_axisAction->OnChange.Add({this, &SliderSwitcherMobile::OnAxis});
  SetActivate(false);
}

void SliderSwitcherMobile::OnDestroy() {
  if (m_cancelAction) m_cancelAction->OnClick.Remove({this, &SliderSwitcherMobile::Cancel});
  if (m_axisAction) m_axisAction->OnChange.Remove({this, &SliderSwitcherMobile::OnAxis});
}

void SliderSwitcherMobile::OnEnable() {
  Selectable::OnEnable();
  prevMoveVal = 0;
  isFirstSlide = true;
}

void SliderSwitcherMobile::SetActivate(bool active) {
  activate = active;
  if (!active) prevMoveVal = 0;  // the stick isn't heard any more, so its way back would be missed
  if (m_cancelAction) m_cancelAction->gameObject().SetActive(active);
  if (m_axisAction) m_axisAction->gameObject().SetActive(active);
  if (m_selectFrame) m_selectFrame->SetActive(active);
}

void SliderSwitcherMobile::OnSubmit(UIEvent&) {
  // Submitting switches between adjusting and leaving the slider alone; the cancel action only
  // ends adjusting.
  SetActivate(!activate);
  elapseTime = 0;
}

void SliderSwitcherMobile::OnAxis(Vector2 value) {
  const float now = value.x, before = prevMoveVal, far = std::abs(now);
  // A stick held still needs nothing here, since Update does the repeating from prevMoveVal.
  if (now == before) return;
  if (now == 0) {
    isSliding = false;
    prevMoveVal = 0;
    return;
  }
  const bool isSameWay = before != 0 && (now > 0) == (before > 0);
  if (isSameWay && far < std::abs(before)) {  // it returns
    isSliding = false;
    // The reference follows only after a retreat of more than 0.1: from 0.9, a reading of 0.85
    // leaves it at 0.9, while 0.75 replaces it. Small trembling thus doesn't shift it.
    if (std::abs(before) - far > stickRest) prevMoveVal = now;
    return;
  }
  prevMoveVal = now;
  // Pushing further the same way during a slide only updates the reference. A fresh push or a
  // change of direction, such as 0.5 to -0.5, moves the slider at once and starts the longer or
  // shorter first wait anew.
  if (far <= stickRest || (isSameWay && isSliding)) return;
  elapseTime = 0;
  isFirstSlide = true;
  MoveSlider(now);
}

void SliderSwitcherMobile::MoveSlider(float value) {
  isSliding = true;
  if (!m_slider || value == 0) return;
  m_slider->OnMove(*MakeRef<MoveEvent>(value > 0 ? MoveDirection::Right : MoveDirection::Left));
}

void SliderSwitcherMobile::Update() {
  if (prevMoveVal == 0) return;
  elapseTime += FrameTime::unscaledDeltaTime;  // menus also lie over fights that wait
  const float interval = isFirstSlide ? firstSlideInterval : slideInterval;
  // At most one step a frame. The interval is subtracted instead of clearing the time, so with 0.2
  // a total of 0.25 carries 0.05 over to the next step.
  if (!(elapseTime > interval)) return;
  MoveSlider(prevMoveVal);
  isFirstSlide = false;
  elapseTime -= interval;
}

// Toggles

void ToggleGroupSwitcher::OnMove(MoveEvent& event) {
  const bool isAlong =
      event.direction != MoveDirection::None && IsSideways(event.direction) == (m_toggleAxis == Axis::Horizontal);
  if (!CanWork() || !m_toggleGroupRoot || !isAlong) return Selectable::OnMove(event);
  std::vector<Ptr<Toggle>> toggles = m_toggleGroupRoot->GetComponentsInChildren<Toggle>();
  // Toggles below the root that belong to another group or aren't active don't count as stops.
  std::erase_if(toggles, [this](const Ptr<Toggle>& toggle) {
    return !toggle->isActiveAndEnabled() || toggle->group() != m_toggleGroupRoot;
  });
  if (toggles.empty()) return;
  const auto count = static_cast<int32_t>(toggles.size());
  const auto on = std::find_if(toggles.begin(), toggles.end(), [](const Ptr<Toggle>& toggle) { return toggle->isOn(); });
  // If no toggle is on, the first one is chosen, whatever the direction.
  int32_t next = 0;
  if (on != toggles.end()) {
    const int32_t offset = OffsetOf(event.direction) * (m_reverse ? -1 : 1);
    // Adding count keeps the left side from going negative: from the first of three, -1 gives (3 +
    // 0 - 1) % 3 = 2, the last.
    next = (count + static_cast<int32_t>(on - toggles.begin()) + offset) % count;
  }
  toggles[static_cast<size_t>(next)]->SetIsOn(true);
  const auto input = GameInputManager::Instance();
  const auto audio = input ? input->GetComponent<Sonavox::SonavoxAudioAssist>() : nullptr;
  if (audio) audio->PlaySound("NavigationSelect");
}

void ToggleChangeHandler::Awake() {
  if (!UIToggle) UIToggle = GetComponent<Toggle>();
  if (UIToggle) UIToggle->onValueChanged.Add({this, &ToggleChangeHandler::OnChanged});
}

void ToggleChangeHandler::OnDestroy() {
  if (UIToggle) UIToggle->onValueChanged.Remove({this, &ToggleChangeHandler::OnChanged});
}

void ToggleChangeHandler::OnChanged(bool on) {
  // The listener stays attached while the component is disabled, so the state is checked on each
  // change.
  if (!enabled()) return;
  if (on) RaiseWired(wiredSelect, OnSelectEvent);
  else RaiseWired(wiredDeselect, OnDeselectEvent);
  RaiseWired(wiredSelectionChanged, OnSelectionChanged, on);
}

}  // namespace zarn::Moxa::UI
