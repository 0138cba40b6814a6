/*
 * Gathers hover, press, selection and interactability into one state and fades the graphic to the
 * colour for it. The handlers change a flag and call ShowState, which asks state() and normally
 * starts a transition only when the outcome differs from the one shown last. OnEnable forces a
 * transition, and OnDisable clears the flags and goes back to Normal.
 */
#include "engine/ui/controls/selectable.h"

#include "engine/ui/events/event_system.h"

namespace zarn {

void Selectable::SetInteractable(bool interactable) {
  if (interactable == isInteractable) return;
  isInteractable = interactable;
  const Ptr<EventSystem> events = EventSystem::Current();
  if (!interactable && events && events->selected() == &gameObject()) events->SetSelected(nullptr);
  ShowState(false);
}

bool Selectable::IsInteractable() const { return isInteractable && CanvasGroup::IsInteractable(*this); }

Selectable::State Selectable::state() const {
  // The order is the precedence: a control that is selected, hovered and pressed shows as Pressed,
  // and one that can't be used as Disabled, whatever the flags say.
  if (!IsInteractable()) return State::Disabled;
  if (isPressed) return State::Pressed;
  if (isSelected) return State::Selected;
  return isHovered ? State::Highlighted : State::Normal;
}

void Selectable::ShowState(bool instant) {
  const State now = state();
  // An instant call passes even if the state is the same, which OnEnable needs: OnDisable has
  // painted Normal without changing `shown`.
  if (!isActiveAndEnabled() || (now == shown && !instant)) return;
  shown = now;
  DoStateTransition(now, instant);
}

void Selectable::DoStateTransition(State state, bool instant) {
  if (!targetGraphic) return;
  // Must stand in the order of State, whose value is the index.
  const Color byState[] = {colors.normalColor, colors.highlightedColor, colors.pressedColor, colors.selectedColor,
                           colors.disabledColor};
  const Color color = byState[static_cast<size_t>(state)] * colors.colorMultiplier;
  targetGraphic->CrossFadeColor(color, instant ? 0 : colors.fadeDuration);
}

void Selectable::Awake() {
  if (!targetGraphic) targetGraphic = GetComponent<CanvasItem>();
}

void Selectable::OnEnable() {
  const Ptr<EventSystem> events = EventSystem::Current();
  // Asked anew, because OnDisable cleared the flag whether or not the object is still selected.
  isSelected = events && events->selected() == &gameObject();
  ShowState(true);
}

void Selectable::OnDisable() {
  isHovered = isPressed = isSelected = false;
  DoStateTransition(State::Normal, true);
}

void Selectable::OnPointerEnter(PointerEvent&) {
  isHovered = true;
  ShowState(false);
}
void Selectable::OnPointerExit(PointerEvent&) {
  isHovered = false;
  ShowState(false);
}

void Selectable::OnPointerDown(PointerEvent& event) {
  if (event.button != PointerButton::Left) return;
  if (IsInteractable() && navigation.mode != Navigation::Mode::None) {
    if (const Ptr<EventSystem> events = EventSystem::Current()) events->Select(&gameObject(), &event);
  }
  // Kept even while the control is disabled; state() hides it until the control can be used.
  isPressed = true;
  ShowState(false);
}
void Selectable::OnPointerUp(PointerEvent& event) {
  if (event.button != PointerButton::Left) return;
  isPressed = false;
  ShowState(false);
}

void Selectable::OnSelect(UIEvent&) {
  isSelected = true;
  ShowState(false);
}
void Selectable::OnDeselect(UIEvent&) {
  isSelected = false;
  ShowState(false);
}

Ptr<Selectable> Selectable::FindNeighbour(MoveDirection direction) const {
  if (navigation.mode != Navigation::Mode::Explicit) return nullptr;
  switch (direction) {
    case MoveDirection::Left: return navigation.selectOnLeft;
    case MoveDirection::Up: return navigation.selectOnUp;
    case MoveDirection::Right: return navigation.selectOnRight;
    case MoveDirection::Down: return navigation.selectOnDown;
    case MoveDirection::None: break;
  }
  return nullptr;
}

void Selectable::OnMove(MoveEvent& event) {
  const Ptr<Selectable> next = FindNeighbour(event.direction);
  if (next && next->isActiveAndEnabled()) next->Select();
}

void Selectable::Select() {
  if (const Ptr<EventSystem> events = EventSystem::Current()) events->SetSelected(&gameObject());
}

}  // namespace zarn
