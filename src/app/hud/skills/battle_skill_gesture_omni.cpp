/*
 * Turns one finger's press, drag and lift into commands for CommandManager. Down and drag events
 * gather time and distance, Update decides on a held tap or a swipe, and OnPointerUp adds the
 * quick tap. Emit presses the mapped command and Release lifts it, which Reset does when the
 * finger goes up.
 */
#include "app/hud/skills/battle_skill_gesture_omni.h"

#include <cmath>

#include "engine/core/frame_time.h"
#include "host/commands/command_manager.h"

namespace zarn {

void BattleSkillGestureOmni::Init(Ptr<PlayerObj> player) {
  Release();
  m_player = player;
}

void BattleSkillGestureOmni::OnPointerDown(PointerEvent&) {
  m_holdTime = 0;
  m_isPressing = true;
  m_hasEmitInputCmdCurDrag = false;
}

void BattleSkillGestureOmni::OnBeginDrag(PointerEvent&) {
  m_holdTime = 0;
  m_dragAccumulated = {};
}

void BattleSkillGestureOmni::OnDrag(PointerEvent& event) { m_dragAccumulated = m_dragAccumulated + event.delta; }

// What a swipe has pressed stays so until the finger lifts.
void BattleSkillGestureOmni::OnEndDrag(PointerEvent&) {
  m_isPressing = false;
  m_holdTime = 0;
}

void BattleSkillGestureOmni::OnPointerUp(PointerEvent&) {
  // A lift before HoldTimeToTap presses the tap here, and Reset releases it in the same call.
  if (!m_hasEmitInputCmdCurDrag && m_inputCmd == InputCmd::None) Emit(GestureName::Tap, {});
  Reset();
}

void BattleSkillGestureOmni::Update() {
  if (!m_isPressing) return;
  m_holdTime += FrameTime::deltaTime;
  // The tap is tested first. Once it is out, the flag set by Emit keeps further dragging in this
  // press from becoming a swipe.
  if (m_holdTime >= HoldTimeToTap && m_inputCmd == InputCmd::None) Emit(GestureName::Tap, {});
  if (!m_hasEmitInputCmdCurDrag && m_dragAccumulated.SqrMagnitude() >= DragSuccDistance * DragSuccDistance) EmitSwipe();
}

void BattleSkillGestureOmni::EmitSwipe() {
  const Vector2 way = m_dragAccumulated.Normalized();
  // A drag of (30, -80) is about 85 long, more than 80, and normalizes to (0.35, -0.94), so
  // SlideDown goes out with (0, -0.94). Equal sides count as vertical.
  if (std::abs(way.x) > std::abs(way.y)) return Emit(GestureName::SlideHorizontal, way);
  Emit(way.y > 0 ? GestureName::SlideUp : GestureName::SlideDown, {0, way.y});
}

void BattleSkillGestureOmni::Emit(GestureName gesture, Vector2 direction) {
  const auto command = s_GestureKeyMap.find(gesture);
  const auto commands = CommandManager::Instance();
  if (command == s_GestureKeyMap.end() || !commands) return;
  Release();
  m_inputCmd = command->second;
  m_currentInputCmdDirRecord = direction;
  commands->ResolveInput(m_inputCmd, true, direction);
  m_hasEmitInputCmdCurDrag = true;
}

void BattleSkillGestureOmni::Release() {
  // The field is cleared before the call, so a second Release sends nothing.
  const InputCmd held = std::exchange(m_inputCmd, InputCmd::None);
  const auto commands = held != InputCmd::None ? CommandManager::Instance() : nullptr;
  if (commands) commands->ResolveInput(held, false, m_currentInputCmdDirRecord);
}

void BattleSkillGestureOmni::Reset() {
  m_isPressing = false;
  m_holdTime = 0;
  m_dragAccumulated = {};
  Release();
}

}  // namespace zarn
