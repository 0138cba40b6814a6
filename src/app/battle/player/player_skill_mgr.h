/*
 * Declares the holder of a player's skills: one chain per skill group in an array indexed by the
 * group's number, with lookups that find a skill by action name, id, or actor and order. DoUpdate
 * advances it with a fixed-point step, and the Notify methods tell it of action changes and hits.
 * Chains are held by Ref and handed out as Ptr, and a slot can be empty, so a chain fetched by
 * group needs a null test. The last skill and its chain are kept beside the array.
 */
#pragma once

#include <array>
#include <string>

#include "app/battle/player/player_skill.h"

namespace zarn {

// All skills of a player, and what happens when one starts.
class PlayerSkillMgr : public Object {
 public:
  // A group whose value is not below the enumerator Count has no slot in the array.
  static constexpr int32_t ChainCount = static_cast<int32_t>(PlayerSkillGroup::Count);

  Ptr<PlayerObj> Owner;
  int32_t SkillCastSessionIdIncremented = 0;  // all hits of one cast have the same
  Ref<PlayerSkill> LastSkill;
  Ptr<PlayerSkillChain> LastSkillChain;
  std::array<Ref<PlayerSkillChain>, ChainCount> m_SkChains;  // by group; some may be missing
  // A plain flag, so several marks set before it is read amount to one request.
  bool ShouldRebuildSkillChains = false;
  PlayerSkillGroup m_MpLowTipGroup = PlayerSkillGroup::None;
  // The tip's timing is in float, like the step of UpdateMpTip, whereas DoUpdate takes an Fp step.
  float MpLowTipDelayMax = 0.1f, m_MpLowTipDelayRemain = 0;

  explicit PlayerSkillMgr(Ptr<PlayerObj> owner);
  ~PlayerSkillMgr() override;

  void InitSkills();
  void InitOneCommonSkillChain(int32_t group);
  void InitTeacherSkillChain(int32_t actorId, int32_t skillId, int32_t group, float attrLv, float teacherDamMul);
  // Takes the level and damage factor as Fp, so a caller that already has fixed-point values need
  // not pass them through float.
  void InitTeacherSkillChainFp(int32_t actorId, int32_t skillId, int32_t group, Fp attrLv, Fp teacherDamMul);
  void InitSummonSkillChain(bool, int32_t, const std::string&) {}
  void MarkSkillChainNeedRebuild() { ShouldRebuildSkillChains = true; }
  void Clear();
  void Release();

  // Counts slots, not the chains present. A loop up to it must skip groups that yield null, as
  // PlayerSkillUtility::FindSkillByPotential does.
  PROPERTY int32_t Count() const { return ChainCount; }
  Ptr<PlayerSkillChain> operator[](int32_t group) const;  // none outside

  void DoUpdate(Fp dt);
  void NotifyActionChanged(Ptr<GameActionLogic> actionOld, Ptr<GameActionLogic> actionCur);
  void NotifyBehit(Ptr<ActorHitResult> hitResult);
  bool SkillChangePreCall(Ptr<PlayerSkill> skill, Ptr<PlayerSkillChain> chain);  // false: a script forbids it
  void SkillStartImplement(const Ref<PlayerSkill>& skill, Fp2 dir, Ptr<PlayerSkillChain> chain);
  void MpLowTip(int32_t group);
  void NotifySkillCDZero(Ptr<PlayerSkillChain>) {}
  void NotifySkillTimeOutReset(Ptr<PlayerSkillChain>, Ptr<PlayerSkill>) {}

  bool ChangeSkillByActionName(const std::string& actionName, int32_t skGroupReq, int32_t skcheck);
  bool FindSkillAndChainByActionName(const std::string& actionName, Ptr<PlayerSkillChain>& chain,
                                     Ref<PlayerSkill>& skill) const;
  Ref<PlayerSkill> FindSkillByActionName(const std::string& actionName) const;
  Ref<PlayerSkill> FindSkillBySkillAttr(int32_t actorId, int32_t order) const;
  Ref<PlayerSkill> FindSkillBySkillId(int32_t skillId) const;
  void SetChainCD(int32_t group, Fp cd, Fp cdmax);
  void SetMute(int32_t group, Fp mute);
  void ResetChain(int32_t group, Fp cd);
  void ForceChangeLastSkill(Ptr<PlayerSkillChain> chain, const Ref<PlayerSkill>& skill);
  void DebugDump(std::string&) {}

 private:
  // These two templates have no body here, so they can be instantiated just where their
  // definitions are visible.
  template <class Act> void ForEachChain(const Act& act);
  template <class Test> Ref<PlayerSkill> FindSkill(const Test& test) const;
  PlayerSkillChain& ChainOf(int32_t group);  // makes one
  List<Ref<SkillActivateFixedPointWrap>> RowsOfHero() const;
  // The rows are passed in, so one list from RowsOfHero can serve several groups.
  void InitCommonChain(int32_t group, const List<Ref<SkillActivateFixedPointWrap>>& rowsOfHero);
  bool MeetsRequirements(SkillActivateFixedPointWrap& row) const;
  void PostProcess(const Ref<PlayerSkill>& skillOld, const Ref<PlayerSkill>& skillNew, Ptr<PlayerSkillChain> chain);
  void ApplySkill(PlayerSkill& skill);
  void TellTriggers(const Ref<PlayerSkill>& skillOld, const Ref<PlayerSkill>& skillNew);
  void UpdateMpTip(float dt);
};

}  // namespace zarn
