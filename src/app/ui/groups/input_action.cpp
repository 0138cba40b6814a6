/*
 * Keeps the state of buttons, axes and sticks and turns what the players do into events. The input
 * group calls OnButton, OnAxis or OnAxis2D, which first ask IsAvailable and IsAllowed, then update
 * the state and raise events; updateStatusOnly holds back all of these but OnChangeInputGroup.
 * ButtonAction::Update adds what depends on time, the hold and its progress, counted from the
 * press time that OnButton stored. The setters here report real changes to the group through
 * NotifyDirty.
 */
#include "app/ui/groups/input_action.h"

#include <cmath>

#include "app/input/game_input_manager.h"
#include "app/ui/groups/input_group.h"
#include "app/ui/groups/stick_repeat.h"
#include "engine/core/frame_time.h"
#include "engine/core/type.h"
#include "framework/debug/log_tool.h"

namespace zarn {

using Moxa::Debug::LogTool;

template <class T> void InputAction::Change(T& field, const T& value) {
  if (field == value) return;
  field = value;
  NotifyDirty();
}

// Doesn't go through Change, because OnInteractableChange has to run between the store and the
// report: a button drops its press there.
void InputAction::SetInteractable(bool interactable) {
  if (m_interactable == interactable) return;
  m_interactable = interactable;
  OnInteractableChange();
  NotifyDirty();
}
void InputAction::SetVisualize(bool visualize) { Change(m_visualize, visualize); }
void InputAction::SetInputTag(const std::string& tag) { Change(m_inputTag, tag); }
void InputAction::SetInputName(const std::string& name) { Change(m_inputName, name); }
void InputAction::SetSortOrder(int32_t order) { Change(m_sortOrder, order); }
void InputAction::SetHighLight(bool highLight) { Change(m_HighLight, highLight); }

Ptr<zarn::InputGroup> InputAction::InputGroup() {
  // Searches again on each call until a group is found; from then on the stored one answers, even
  // if the object moves elsewhere.
  if (!m_inputGroup) m_inputGroup = GetComponentInParent<zarn::InputGroup>(true);
  return m_inputGroup;
}

void InputAction::NotifyDirty() {
  if (const auto group = InputGroup()) group->SetActionDirty();
}

void InputAction::AddToGroup() {
  if (const auto group = InputGroup()) return group->AddInputAction(this);
  LogTool::LogError("Input",
                    "No InputGroup found for " + std::string(TypeOf(*this)->Name()) + " from GameObject " + name() + "!");
}

bool InputAction::IsAvailable() const { return m_interactable && isActiveAndEnabled(); }

bool InputAction::IsAllowed() {
  if (IsActuated()) return true;  // what is held can always be let go
  const auto group = InputGroup();
  return !group || group->IsActionAllowed(this);
}

void InputAction::OnToggle() {
  ResetStatus();
  NotifyDirty();
}

void InputAction::OnDestroy() {
  // Takes the stored group and not InputGroup(), so that an action being destroyed starts no
  // search.
  if (m_inputGroup) m_inputGroup->RemoveInputAction(this);
}

void ButtonAction::SetHoldInputTag(const std::string& tag) {
  if (m_holdInputTag == tag) return;
  m_holdInputTag = tag;
  NotifyDirty();
}

void ButtonAction::OnButton(bool isPressed, bool updateStatusOnly) {
  if (!IsAvailable() || !IsAllowed()) return;
  if (isPressed) {
    if (!updateStatusOnly) OnPress.Raise();
    m_isPressed = true;
    m_lastPressTime = FrameTime::unscaledTime;
    return;
  }
  if (!updateStatusOnly) OnRelease.Raise();
  if (m_isPressed) {
    // With a delay of 0.3, a press at 10.0 let go at 10.2 is a click, at 10.5 it is not. A hold
    // that was triggered doesn't rule out the click.
    const bool isClick = m_maxClickDelay <= 0 || m_maxClickDelay >= FrameTime::unscaledTime - m_lastPressTime;
    if (isClick && !updateStatusOnly) OnClick.Raise();
    m_isPressed = false;
  }
  m_holdTriggered = false;
  if (!updateStatusOnly) OnHoldProgress.Raise(0);
  m_HoldProgress = 0;
}

void ButtonAction::ResetStatus() {
  m_isPressed = m_holdTriggered = false;
  m_lastPressTime = 0;
  m_HoldProgress = 0;
}

void ButtonAction::Update() {
  if (m_holdTime < 0 || !m_isPressed || m_holdTriggered) return;
  const double elapsed = FrameTime::unscaledTime - m_lastPressTime;
  const bool isHeld = elapsed >= m_holdTime && elapsed > 0;  // at the earliest in the frame after the press
  // Also keeps the division below from a hold time of 0.
  if (!isHeld && (elapsed < m_progressDelay || m_holdTime == 0)) return;
  const auto input = GameInputManager::Instance();
  // The reset raises nothing and forgets the press, so letting go later gives OnRelease but no
  // OnClick.
  if (input && input->UIActionLock()) return ResetStatus();
  if (isHeld) {
    m_holdTriggered = true;
    OnHold.Raise();
    OnHoldProgress.Raise(0);
    m_HoldProgress = 0;
  } else {
    // Counts from the press, not from the end of the delay: after 1 of 2 seconds it is 0.5.
    const float progress = static_cast<float>(elapsed / m_holdTime);
    OnHoldProgress.Raise(progress);
    m_HoldProgress = progress;
  }
}

void AxisAction::OnAxis(float value, bool updateStatusOnly) {
  if (!IsAvailable() || !IsAllowed()) return;
  // 0.49 becomes 0, 0.5 becomes 1 and -0.7 becomes -1.
  if (m_digital) value = std::abs(value) < 0.5f ? 0.0f : std::copysign(1.0f, value);
  if (value == m_value) return;
  // Stored with updateStatusOnly too, so a value that stays the same afterwards raises no
  // OnChange.
  m_value = value;
  if (!updateStatusOnly) OnChange.Raise(value);
}

void Axis2DAction::OnAxis2D(Vector2 value, bool updateStatusOnly) {
  if (!IsAvailable() || !IsAllowed()) return;
  if (m_digital) value = Digitized(value);
  // (0.8, -0.3) becomes (0.8, 0). If both are equally strong, y stays: (0.5, 0.5) becomes (0,
  // 0.5).
  if (m_forceOneDir) (std::abs(value.x) > std::abs(value.y) ? value.y : value.x) = 0;
  if (value.x == m_value.x && value.y == m_value.y) return;
  m_value = value;
  if (!updateStatusOnly) OnChange.Raise(value);
  OnChangeInputGroup.Raise(value);
}

}  // namespace zarn
