#pragma once

#include <utility>

#include "app/battle/player/i_input.h"
#include "engine/core/event.h"
#include "engine/core/list.h"

namespace zarn {

// A key that stands for several others, each a while after it.
class PlayerInputSpecialKeyReplace : public Object {
 public:
  InputCmd SpecialCmd = InputCmd::None;
  List<InputCmdAndDelay> DestCmds;
  Fp Timeout = 1;
};

class PlayerInput : public IInput {
 public:
  static constexpr int32_t MaxReplacements = 8;  // in one answer

  Event<InputCmd, bool, Fp2> InputPressStateChanged;
  Event<InputCmd, Fp2> InputDirChanged;
  HIDDEN List<std::pair<InputCmd, InputCmdBlockSource>> m_BlockCmdMap;
  Delegate<void(InputCmd, Fp2, bool)> process;
  List<Ref<InputCmdState>> m_cmdState;  // of each command that had an event
  List<InputCmdHistory> m_histList;     // the oldest first
  int32_t m_maxHist = 64;
  Fp2 m_MoveDirForced;            // 0: none
  Fp2 m_MoveDirCachedWhenBlocked;  // the last one received, blocked or not
  Ptr<PlayerObj> m_Owner;
  int32_t m_PlayerId = 0;
  List<Ref<PlayerInputSpecialKeyReplace>> SpecialKeyReplaces;

  PlayerInput(Ptr<PlayerObj> owner, int32_t playerId);
  ~PlayerInput() override { PlayerInput::Release(); }

  virtual void Init();  // listens to the devices
  void Release() override;
  PROPERTY int32_t PlayerId() const override { return m_PlayerId; }
  void ForceSetMoveDir(Fp2 dir) override { m_MoveDirForced = dir; }
  bool GetMoveDir(Fp2& dir) const override;
  Fp2 GetMoveDirSimple() const override;
  Ptr<InputCmdState> GetCmdStatus(InputCmd cmd) override;
  HIDDEN int32_t GetCmdHistory(Fp stickyTime, std::span<InputCmdHistory> history) const override;
  InputCmdHistory GetLastestCmdHistory(bool pressed, Fp stickyTime) const override;
  Ptr<InputCmdState> GetCmdStatusBySkillSlotStatus(PlayerSkillGroup group, ESkillPotentialSlot slot) override;
  Fp GetTimeEllaps(Fp stamp) const override;
  void Clear() override;
  void ClearSafe() override;

  void OnInputCmdChange(int32_t playerId, InputCmd cmd, bool pressed, Fp2 dir);
  void OnInputDirChange(int32_t playerId, InputCmd cmd, Fp2 dir);

  Ptr<InputCmdState> operator[](InputCmd cmd) const;
  Fp2 GetMoveDirFromPureInputCache() const;  // whatever is forced or held
  void SetCommandProcessor(Delegate<void(InputCmd, Fp2, bool)> processor) { process = processor; }

  void AddInputCmdBlock(InputCmd cmd, InputCmdBlockSource source);
  void RemoveInputCmdBlock(InputCmd cmd, InputCmdBlockSource source);
  bool IsInputCmdBlock(InputCmd cmd) const;
  void AddEveryInputCmdBlock(InputCmdBlockSource source);
  void RemoveAllInputCmdBlock(InputCmdBlockSource source);
  void ClearSpecialKeyReplaces() { SpecialKeyReplaces.clear(); }

 private:
  InputCmdState& StateOf(InputCmd cmd);  // makes one
  bool MergeReplacements(InputCmd cmd);
  void UseCachedMoveDir();

  InputCmdState m_TempMergeCmdState;  // the last answer in which special keys played a part
};

// Of a player who sits elsewhere: the lockstep driver brings the commands.
class ReplicaInput : public PlayerInput {
 public:
  explicit ReplicaInput(Ptr<PlayerObj> owner) : PlayerInput(owner, -1) {}
  void Init() override {}
  void Release() override {}
};

}  // namespace zarn
