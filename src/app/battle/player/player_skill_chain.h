/*
 * Keeps the state of one group of skills: which skill runs, which one would come next and how long
 * the group stays blocked. The manager calls Init first, then in a frame DoUpdate before
 * DoUpdateAndCheckInputSucc. Mute is counted apart from Status, so a chain can be muted in
 * whatever state it is.
 */
#pragma once

#include <string>

#include "app/battle/player/player_skill.h"
#include "engine/scene/vectors.h"

namespace zarn {

// The skills of one group: one command starts them, one after another.
class PlayerSkillChain : public Object {
 public:
  // Chains in idle and active may start skills by command; cd waits for CoolDownRemain; inactive
  // is what Init gives a chain without skills.
  enum class ChainStatus : int32_t { idle = 0, active = 2, cd = 4, inactive = 5 };

  Ptr<PlayerSkillMgr> Owner;
  List<Ref<PlayerSkill>> SkillList;
  ChainStatus Status = ChainStatus::idle;
  int32_t SkillType = 0;  // a PlayerSkillGroup
  // A time-out empties Cur, while LastSkill keeps the skill and its clock until the next start or
  // Reset.
  PlayerSkillChainCurSkill Cur, LastSkill;
  Ref<PlayerSkill> NextSkillPredict;
  // Time runs the first down in status cd alone; the total keeps the value last set.
  Fp CoolDownRemain, CoolDownTotal;
  int32_t MuteBy = 0;  // the group whose skill did it
  Fp MuteRemain, LastMuteMax;
  int32_t CastTimes = 0;
  InputCmd m_Input = InputCmd::None;

  void Init(Ptr<PlayerSkillMgr> owner, const List<Ref<PlayerSkill>>& skills, int32_t group);
  void DoUpdate(Fp dt);
  bool DoUpdateAndCheckInputSucc(Fp dt);  // true when a skill has started
  bool FindAndStartSkillFromMidByOrder(int32_t startOrder);
  bool StartSkill(Ptr<PlayerSkill> skNew, int32_t skcheck);  // checks of ActionSwitchSkillCheck

  void SetCoolDown(Fp f, bool autoProcStateChange);
  void ChangeCoolDownBy(Fp f);
  void SetStatus(ChainStatus st) { Status = st; }
  void SetMute(int32_t muteBy, Fp muteTime);
  void ClearMute() { SetMute(0, {}); }
  void Reset();
  void ClearCurSkill();

  Ref<PlayerSkill> FindByActionName(const std::string& name) const;
  Ref<PlayerSkill> FindByPreSkillOrder(int32_t order) const;
  Ref<PlayerSkill> FindAStartingSkillForPredict() const;
  Ref<PlayerSkill> PredictNextSkillByInputDir(Vector2 inputDir, int32_t reqTriggerId, bool ignoreOrder) const;
  void CheckTipMpNotEnough();
  PROPERTY Ref<PlayerSkill> FirstSkill() const { return (*this)[0]; }
  PROPERTY int32_t Count() const { return SkillList.Count(); }
  PROPERTY InputCmd Input() const { return m_Input; }
  Ref<PlayerSkill> operator[](int32_t index) const;  // none outside
  std::string ToString() const;
  void DebugDump(std::string&) {}

 private:
  Ptr<PlayerObj> Player() const;
  template <class Test> Ref<PlayerSkill> FindSkill(const Test& test) const;
  Ref<PlayerSkill> FindCandidate(int32_t lowestOrder) const;
  bool IsPressedInTime(const PlayerSkill& skill, const InputCmdState& state) const;
  bool StartSkillImpl(const Ref<PlayerSkill>& skill, Fp2 dir);
  void PredictNext();
};

}  // namespace zarn
