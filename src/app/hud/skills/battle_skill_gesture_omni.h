/*
 * Declares the gesture area with its tuning values and state. The pointer handlers and Update
 * share the press, drag and hold fields of one instance, while the table from gestures to commands
 * is static and changes for every area at once.
 */
#pragma once

#include <unordered_map>

#include "app/battle/fwd.h"
#include "engine/ui/events/event_handlers.h"
#include "host/commands/input_cmd.h"

namespace zarn {

// An area where taps and swipes are commands. One command at a time is held.
class BattleSkillGestureOmni : public Component,
                               public IPointerDownHandler,
                               public IPointerUpHandler,
                               public IBeginDragHandler,
                               public IDragHandler,
                               public IEndDragHandler {
 public:
  enum class GestureName : int32_t { Tap = 0, SlideDown = 1, SlideUp = 2, SlideHorizontal = 3 };

  float DragSuccDistance = 80;  // that makes a swipe
  float HoldTimeToTap = 0.2f;   // seconds after which a finger that stays is a tap

  void Init(Ptr<PlayerObj> player);
  // For all of them
  static void SetGestureRemap(InputCmd command, GestureName gesture) { s_GestureKeyMap[gesture] = command; }
  // With an empty table no gesture sends a command until SetGestureRemap adds one.
  static void ClearGestureRemap() { s_GestureKeyMap.clear(); }

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;
  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;

  // Also releases a held command, which would otherwise stay pressed once the area is disabled.
  HIDDEN void OnDisable() override { Reset(); }

 private:
  void Update() override;
  void EmitSwipe();
  void Emit(GestureName gesture, Vector2 direction);
  void Release();
  void Reset();

  static inline std::unordered_map<GestureName, InputCmd> s_GestureKeyMap{{GestureName::Tap, InputCmd::Attack},
                                                                          {GestureName::SlideDown, InputCmd::Skill},
                                                                          {GestureName::SlideUp, InputCmd::Jump},
                                                                          {GestureName::SlideHorizontal, InputCmd::Dash}};

  Ptr<PlayerObj> m_player;
  // The second flag limits a press to one command: OnPointerDown clears it and Emit sets it.
  bool m_isPressing = false, m_hasEmitInputCmdCurDrag = false;
  // Sum of the deltas since the drag began, so moving back and forth cancels out.
  Vector2 m_dragAccumulated;
  float m_holdTime = 0;
  // None means that nothing is held and Release has nothing to send.
  InputCmd m_inputCmd = InputCmd::None;
  // Sent with the press and repeated with the release.
  Vector2 m_currentInputCmdDirRecord;
};

}  // namespace zarn
