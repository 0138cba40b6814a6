/*
 * Serves as the input of an actor without buttons: a direction that is set by force is kept and
 * handed back on request. Queries about commands give empty results, so callers must be ready for
 * a null state.
 */
#pragma once

#include "app/battle/player/i_input.h"

namespace zarn {

// Of actors that act on their own: only a direction.
class MonsterInput : public IInput {
 public:
  Fp2 m_MoveDir;

  PROPERTY int32_t PlayerId() const override { return 0; }
  void Release() override {}
  void ForceSetMoveDir(Fp2 dir) override { m_MoveDir = dir; }
  // Writes the direction even when it is zero; the result tells whether there is one.
  bool GetMoveDir(Fp2& dir) const override {
    dir = m_MoveDir;
    return IsAny(dir);
  }
  Fp2 GetMoveDirSimple() const override { return m_MoveDir; }
  Ptr<InputCmdState> GetCmdStatus(InputCmd) override { return {}; }
  // Zero entries, and the span is left as it was.
  HIDDEN int32_t GetCmdHistory(Fp, std::span<InputCmdHistory>) const override { return 0; }
  InputCmdHistory GetLastestCmdHistory(bool, Fp) const override { return {}; }
  Ptr<InputCmdState> GetCmdStatusBySkillSlotStatus(PlayerSkillGroup, ESkillPotentialSlot) override { return {}; }
  Fp GetTimeEllaps(Fp) const override { return {}; }
  void Clear() override { ClearSafe(); }
  void ClearSafe() override { m_MoveDir = {}; }

  void OnInputCommand(InputCmd, Fp2) {}
  void Update(Fp) {}
  HIDDEN int32_t GetAllCmdStatus(Fp, std::span<InputCmdState>) const { return 0; }
};

}  // namespace zarn
