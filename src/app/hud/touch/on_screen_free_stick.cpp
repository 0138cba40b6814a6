/*
 * Turns one finger's touches into Move and Dash commands for the CommandManager and draws the
 * base, the knob and the switches. The first finger owns the stick until ForceReset, which also
 * runs on disabling; others are ignored meanwhile. Output sends and remembers the direction, and
 * Show reads that memory as well as the owner, so Show comes last in each handler.
 */
#include "app/hud/touch/on_screen_free_stick.h"

#include <algorithm>

#include "app/ui/widgets/ui_children_switcher.h"
#include "engine/core/frame_time.h"
#include "engine/ui/events/event_system.h"
#include "host/commands/command_manager.h"

namespace zarn {

void OnScreenFreeStick::Awake() {
  if (m_FreePositioner) m_DragRef = m_OriDragRefStart = m_FreePositioner->anchoredPosition();
}

void OnScreenFreeStick::OnEnable() {
  if (const auto events = EventSystem::Current()) events->AskForFingers(&gameObject());
}

void OnScreenFreeStick::Update() { m_lastTapEllaps += FrameTime::deltaTime; }

void OnScreenFreeStick::OnInputSettingsChanged(bool fixStickOrigin, bool doubleTapDash) {
  // Takes the present place of the base as its resting place, to which ForceReset returns it.
  Awake();
  FixStickOrigin = fixStickOrigin;
  DoubleTapDash = doubleTapDash;
}

Vector2 OnScreenFreeStick::PointOf(const PointerEvent& event) const {
  const Ptr<RectTransform> own = RectOf(*this);
  return own ? own->ScreenToLocal(event.position, event.pressCamera()).value_or(Vector2()) : Vector2();
}

Vector2 OnScreenFreeStick::Masked(Vector2 offset) const { return {EnableAxisX ? offset.x : 0, EnableAxisY ? offset.y : 0}; }

void OnScreenFreeStick::OnPointerDown(PointerEvent& event) {
  if (m_pressingTouchID != nobody || !m_FreePositioner) return;
  m_pressingTouchID = event.id;
  const Vector2 base = m_FreePositioner->anchoredPosition(), offset = PointOf(event) - base;
  // The reference is in local coordinates for a fixed stick and in screen coordinates for a free
  // one; OnDrag must subtract it from a point of the same kind.
  m_DragRef = FixStickOrigin ? base : event.position;
  if (offset.Magnitude() >= DragValidOffsetThreshold) Output(offset);
  Show(offset);
  const float side = offset.x >= 0 ? 1 : -1;
  const auto commands = CommandManager::Instance();
  // The time runs from press to press, and side is 1 or -1, with straight up or down counted as
  // right. The starting 999 seconds and side 0 keep a first tap from dashing.
  if (commands && DoubleTapDash && m_lastTapEllaps < DoubleTapToDash && side == m_lastTapDir) {
    commands->NotifyPressChange(InputCmd::Dash, true, offset);
  }
  m_lastTapEllaps = 0;
  m_lastTapDir = side;
}

void OnScreenFreeStick::OnDrag(PointerEvent& event) {
  if (event.id != m_pressingTouchID) return;
  Vector2 offset;
  if (FixStickOrigin) {
    offset = PointOf(event) - m_DragRef;
  } else {
    const auto follow = [this](float middle, float finger) {
      // The middle is dragged along on each axis: at 100, with the finger at 170 and a limit of
      // 40, it moves to 130. Turning back to 110 then gives -20 at once, without crossing the old
      // middle.
      return std::clamp(middle, finger - DragOffsetLimit, finger + DragOffsetLimit);
    };
    m_DragRef = {follow(m_DragRef.x, event.position.x), follow(m_DragRef.y, event.position.y)};
    offset = event.position - m_DragRef;
  }
  // Below the threshold no new Move is sent and the last one stands, though the knob still
  // follows.
  if (offset.Magnitude() >= DragValidOffsetThreshold) Output(offset);
  Show(offset);
}

void OnScreenFreeStick::OnPointerUp(PointerEvent& event) {
  if (event.id == m_pressingTouchID) ForceReset();
}

void OnScreenFreeStick::ForceReset() {
  if (m_FreePositioner) m_FreePositioner->SetAnchoredPosition(m_OriDragRefStart);
  m_pressingTouchID = nobody;
  // A zero direction goes out before Move is released, and it clears the remembered side that Show
  // reads next.
  Output({});
  if (const auto commands = CommandManager::Instance()) commands->ResolveInput(InputCmd::Move, false, {});
  Show({});
}

void OnScreenFreeStick::Output(Vector2 offset) {
  const Vector2 output = Masked(offset);
  m_LastOutputNormalized = output.Normalized();
  if (const auto commands = CommandManager::Instance()) commands->ResolveInput(InputCmd::Move, true, output);
}

void OnScreenFreeStick::Show(Vector2 offset) {
  const Vector2 knob = Masked(offset);
  const float length = knob.Magnitude();
  // Shortened to the limit with its direction kept: (60, 80) is 100 long and becomes (42, 56) at
  // 70.
  if (HandlePos) HandlePos->SetAnchoredPosition(length > UIHandleOffsetLimit ? knob * (UIHandleOffsetLimit / length) : knob);
  if (SwitchPressing) SwitchPressing->SetState(m_pressingTouchID != nobody ? 1 : 0);
  const float side = m_LastOutputNormalized.x;
  if (SwitchOutput) SwitchOutput->SetState(side == 0 ? 0 : side > 0 ? 1 : 2);
}

}  // namespace zarn
