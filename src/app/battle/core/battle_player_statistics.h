/*
 * Holds the record of one player: combat counters, damage by element, and the state of the action
 * points. Combat code reports through the On and Buff methods, and the counters are public, so
 * others can read them and even set some directly. The action level is derived from the score, so
 * a change of the score should go through DeltaActionPoint, which keeps the two in step.
 */
#pragma once

#include <array>
#include <string>

#include "app/battle/values.h"
#include "engine/core/list.h"
#include "engine/core/ordered_map.h"

namespace zarn {

// What one player has done, and what has been done to it.
class BattlePlayerStatistics : public Object {
 public:
  // The enum's Count sizes the array, so that a group's value serves as its index.
  static constexpr size_t SkillGroups = static_cast<size_t>(PlayerSkillGroup::Count);
  static constexpr size_t Elements = static_cast<size_t>(EAttrElementType::Count);

  Ptr<PlayerObj> Owner;
  int32_t HitTimes = 0;        // on others
  int32_t BehitTimes = 0, BehitDownTimes = 0;
  int32_t HPReduceTimes = 0;   // updates in which hit points were lost
  Fp TotalDamage, TotalTakenDamage;
  std::array<int32_t, SkillGroups> SkillCastTimes{};
  int32_t BuffWithControlTagAddTimes = 0;
  Fp PvpLiveTime;
  int32_t PvpBossKill = 0, PvpTreasureBoxCount = 0;
  // Keyed by the group number that the hit result reports; an entry appears with the first hit of
  // its group.
  OrderedMap<int32_t, int32_t> SkillGroupHitCount;
  std::array<Fp, Elements> ElementDamage{};
  int32_t ElementWeakKills = 0;
  // Bits of the tags stun, slow and ice, set by the constructor. It is not a counter, so Clear
  // leaves it alone.
  uint64_t m_ControlBuffTagMask = 0;
  int32_t ContinuousPerfectKillCountMax = 0, ComboMax = 0;  // set by those that count them

  // Points for attacks that differ from each other
  Ref<ActionPointCalculationSetting> m_actionPointSetting;
  List<std::string> m_actionQueue;
  std::string m_onGoingAction;
  // DeltaActionPoint keeps this between 0 and the last threshold of the setting.
  float m_actionPoint = 0;
  // The level is an index into the thresholds. The last level is the one before the latest
  // UpdateActionLevel, even if nothing changed, so the two are often equal.
  int32_t m_actionPointLevel = 0, m_lastActionPointLevel = 0;
  bool m_actionPointActivated = false;
  float m_actionPointCalculationTimeScale = 1;
  float m_actionPointCoolDownTimer = 0;
  float m_perfectDashInEffectCoolDownTimer = 0, m_emptyAttackInEffectCoolDownTimer = 0;
  float m_stopScoreDecreaseTimer = 0, m_pausingActionInEffectTimer = 0;
  float m_beHitActionPointCostProtectTimer = 0;

  explicit BattlePlayerStatistics(Ptr<PlayerObj> owner);

  void Clear();
  void OnHPReduce();
  void OnHitOther(Ptr<ActorHitResult> hitResult);
  void OnBehit(Ptr<ActorHitResult> hitResult);
  void OnSkillStart(Ptr<PlayerSkillChain> chain);
  void BuffDamageOther(Ptr<ActorBase> target, Fp damage, EAttrElementType element);
  void BuffAddToOther(Ptr<Buff> buff, Ptr<ActorBase> target);
  void NotifyKillOther(Ptr<ActorBase>) {}
  void DebugDump(std::string&) {}
  PROPERTY Fp TotalElementDamage() const;

  void ActivateActionPointCalculation();
  void DeactivateActionPointCalculation();
  void UpdateActionLevel();
  void DeltaActionPoint(float delta);
  void UpdateActionPointCalculation(Fp) {}
  void OnBeHitCostActionPoint() {}
  void OnPerfectDash();
  void OnEmptyAttack();
  void UpdateCurrentAction(const std::string& action) { m_onGoingAction = action; }
  void EnqueueNewAttackedAction(const std::string&, bool) {}
  int32_t TryFindRepeatedActionChain(int32_t baseLength, const List<std::string>& actions);
  PROPERTY float ActionPoint() const { return m_actionPoint; }
  PROPERTY int32_t ActionPointLevel() const { return m_actionPointLevel; }
  // Not const, because reading it may fetch the setting asset first.
  PROPERTY float LevelActionPointNormalized();
  PROPERTY float ActionPointCostPerSecond();

 private:
  ActionPointCalculationSetting& Setting();
};

}  // namespace zarn
