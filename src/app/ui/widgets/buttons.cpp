/*
 * Drives both buttons from state that pointer events set and Update reads. The repeat button
 * clicks whenever its interval has passed since the last click. The other times one press and,
 * once that counts as long, raises its event and holds back the click that follows.
 */
#include "app/ui/widgets/buttons.h"

#include "engine/core/frame_time.h"

namespace zarn::Moxa::UI {

void RepeatButton::OnPointerDown(PointerEvent&) {
  m_isPressing = true;
  m_lastTriggerTime = FrameTime::RealTime();
}

void RepeatButton::OnPointerUp(PointerEvent&) {
  m_isPressing = false;
  m_lastTriggerTime = FrameTime::RealTime();
}

void RepeatButton::OnDisable() {
  m_isPressing = false;
  Button::OnDisable();
}

void RepeatButton::Update() {
  if (!m_isPressing || !(FrameTime::RealTime() > m_lastTriggerTime + RepeatInterval)) return;
  RaiseWired(wiredClick, onClick);
  // Counting anew from now gives at most one click per update, with no burst after a slow frame.
  m_lastTriggerTime = FrameTime::RealTime();
}

void ButtonWithImagesChildren::DoStateTransition(State state, bool instant) {
  // Indexed by State, so the order must match that enum.
  const Color byState[] = {colors.normalColor, colors.highlightedColor, colors.pressedColor, colors.selectedColor,
                           colors.disabledColor};
  for (const Ptr<CanvasItem>& item : GetComponentsInChildren<CanvasItem>()) {
    item->CrossFadeColor(byState[static_cast<size_t>(state)], instant ? 0 : colors.fadeDuration);
  }
}

void ButtonWithImagesChildren::OnPointerDown(PointerEvent& event) {
  Button::OnPointerDown(event);
  if (!m_handleLongPress) return;
  m_pointDownTime = FrameTime::unscaledTime;
  m_isPressStarted = true;
  m_isLongPress = false;
}

void ButtonWithImagesChildren::OnPointerUp(PointerEvent& event) {
  Button::OnPointerUp(event);
  m_isPressStarted = false;
}

void ButtonWithImagesChildren::OnPointerExit(PointerEvent& event) {
  Button::OnPointerExit(event);
  m_isPressStarted = false;
}

void ButtonWithImagesChildren::OnPointerClick(PointerEvent& event) {
  // m_isLongPress outlives the release, so it is still set when the click arrives.
  if (!(m_handleLongPress && m_isLongPress)) Button::OnPointerClick(event);
}

void ButtonWithImagesChildren::OnDisable() {
  m_isPressStarted = m_isLongPress = false;
  Button::OnDisable();
}

void ButtonWithImagesChildren::Update() {
  if (!m_isPressStarted || !(FrameTime::unscaledTime > m_pointDownTime + m_longPressTimeThreshold)) return;
  m_isPressStarted = false;
  m_isLongPress = true;
  onLongPress.Raise();
}

}  // namespace zarn::Moxa::UI
