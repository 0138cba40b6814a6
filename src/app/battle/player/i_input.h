#pragma once

#include <span>

#include "app/battle/values.h"

namespace zarn {

// One command of one actor. Times are on the actor's clock.
class InputCmdState : public Object {
 public:
  InputCmd Cmd = InputCmd::None;
  bool Pressing = false;
  Fp2 CurDir;                // of the last event
  Fp2 LastStartPressingDir;  // of the last press
  Fp LastPressTimeStamp, LastUnpressTimeStamp;
  VBtnSpecFlags VBtnFlags = VBtnSpecFlags::None;
  ESkillPotentialSlot Slot = ESkillPotentialSlot::None;
  uint32_t SlotPotentialId = 0;
  PlayerSkillGroup SlotSkillGroup = PlayerSkillGroup::None;

  void Clear();  // all but the command; as if nothing had ever happened
  void CopyFrom(const InputCmdState& other) { *this = other; }
};

// Where an actor's commands come from. States are read at once: the next query may overwrite them. None means
// that there was no event.
class IInput : public Object {
 public:
  PROPERTY virtual int32_t PlayerId() const = 0;
  virtual void Release() = 0;
  virtual void ForceSetMoveDir(Fp2 dir) = 0;
  virtual bool GetMoveDir(Fp2& dir) const = 0;  // false when there is none
  virtual Fp2 GetMoveDirSimple() const = 0;
  virtual Ptr<InputCmdState> GetCmdStatus(InputCmd cmd) = 0;
  // The newest first; the result is how many there are.
  HIDDEN virtual int32_t GetCmdHistory(Fp stickyTime, std::span<InputCmdHistory> history) const = 0;
  virtual InputCmdHistory GetLastestCmdHistory(bool pressed, Fp stickyTime) const = 0;
  virtual Ptr<InputCmdState> GetCmdStatusBySkillSlotStatus(PlayerSkillGroup group, ESkillPotentialSlot slot) = 0;
  virtual Fp GetTimeEllaps(Fp stamp) const = 0;
  virtual void Clear() = 0;  // not in online games, where all clients must keep the same
  virtual void ClearSafe() = 0;

 protected:
  static bool IsAny(Fp2 dir) { return !(dir == Fp2()); }
};

}  // namespace zarn
