/*
 * Declares two buttons that give a held pointer a meaning beyond the plain click. Both keep a
 * pressing flag and a time, which the pointer handlers set and Update compares with the clock.
 * Disabling clears the flags, so a press doesn't go on when the button returns.
 */
#pragma once

#include "engine/ui/controls/button.h"

namespace zarn::Moxa::UI {

// Clicks again and again while it is held.
class RepeatButton : public Button {
 public:
  float RepeatInterval = 0.05f;  // seconds
  PROPERTY bool IsPressing() const { return m_isPressing; }

  HIDDEN void OnPointerDown(PointerEvent& event) override;
  HIDDEN void OnPointerUp(PointerEvent& event) override;
  HIDDEN void OnDisable() override;

 private:
  void Update() override;

  bool m_isPressing = false;
  // The press sets it too, so the first repeat waits a full interval.
  double m_lastTriggerTime = 0;
};

// Tints everything in it, and can tell a long press.
class ButtonWithImagesChildren : public Button {
 public:
  bool m_playDefaultUiClickSound = true;
  bool m_handleLongPress = false;
  float m_longPressTimeThreshold = 0.6f;  // seconds
  Event<> onLongPress;
  PROPERTY bool PlayDefaultUIClickSound() const { return m_playDefaultUiClickSound; }
  void HandleLongPress(bool handle) { m_handleLongPress = handle; }

  HIDDEN void OnPointerDown(PointerEvent& event) override;
  HIDDEN void OnPointerUp(PointerEvent& event) override;
  HIDDEN void OnPointerExit(PointerEvent& event) override;
  HIDDEN void OnPointerClick(PointerEvent& event) override;
  HIDDEN void OnDisable() override;

 protected:
  void DoStateTransition(State state, bool instant) override;

 private:
  void Update() override;

  // The second outlives the first, to stop the click after a long press.
  bool m_isPressStarted = false, m_isLongPress = false;
  double m_pointDownTime = 0;
};

}  // namespace zarn::Moxa::UI
