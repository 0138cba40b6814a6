/*
 * Counts what a player deals, suffers and casts, and keeps the score and level of the action
 * points. The combat events add to public counters; what the player does to others counts only
 * while BattleStatistic is counting and the target has no "Stuff" tag. Action points take a
 * separate path: DeltaActionPoint changes the score and UpdateActionLevel derives the level from
 * it, using thresholds from a setting asset that is fetched on first use.
 */
#include "app/battle/core/battle_player_statistics.h"

#include <algorithm>

#include "app/battle/action/action_point_setting.h"
#include "app/battle/action/items/hit_data.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/core/battle_statistic.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill_chain.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// Shuts out both None and Count, so a value that passes can index ElementDamage.
bool IsElement(EAttrElementType element) { return element > EAttrElementType::None && element < EAttrElementType::Count; }

bool IsStuff(const ActorBase& actor) { return actor.TagMgr->HasTag("Stuff"); }

}  // namespace

// The tag names are turned into bits once here, so that each added buff costs only a mask test.
BattlePlayerStatistics::BattlePlayerStatistics(Ptr<PlayerObj> owner)
    : Owner(owner), m_ControlBuffTagMask(Buff::TagMaskByTagName("stun,slow,ice")) {}

// Resets the combat counters only. The action points, ContinuousPerfectKillCountMax and ComboMax
// keep their values.
void BattlePlayerStatistics::Clear() {
  FSP_TRACK(262);
  TotalDamage = TotalTakenDamage = PvpLiveTime = 0;
  BuffWithControlTagAddTimes = ElementWeakKills = 0;
  HitTimes = BehitTimes = BehitDownTimes = HPReduceTimes = 0;
  PvpBossKill = PvpTreasureBoxCount = 0;
  SkillGroupHitCount.clear();
  SkillCastTimes = {};
  ElementDamage = {};
}

void BattlePlayerStatistics::OnHPReduce() {
  FSP_TRACK(263);
  ++HPReduceTimes;
}

void BattlePlayerStatistics::OnHitOther(Ptr<ActorHitResult> hitResult) {
  FSP_TRACK(264);
  if (!BattleStatistic::IsCounting() || IsStuff(*hitResult->Target)) return;
  ++HitTimes;
  TotalDamage += hitResult->DamageTotal();
  const EAttrElementType element = hitResult->DamageElement();
  if (IsElement(element)) {
    const auto index = static_cast<size_t>(element);
    ElementDamage[index] += hitResult->DamageDetail->ElementDamage;
    const Ptr<PlayerObj> target = hitResult->Target->AsPlayer();
    // A weak kill needs a dead player as target whose buff attributes mark the element of this
    // very hit as a weakness.
    if (hitResult->IsDead && target && target->BuffMgr->BuffAttr.ElementWeakness[index]) ++ElementWeakKills;
  }
  ++SkillGroupHitCount[hitResult->SkillGroup()];
}

void BattlePlayerStatistics::OnBehit(Ptr<ActorHitResult> hitResult) {
  FSP_TRACK(265);
  // Damage taken is added whether or not BattleStatistic is counting, unlike damage dealt.
  TotalTakenDamage += hitResult->DamageTotal();
  // A hit without hit data, or with SkipAddBehitTimes set for the victim, still adds its damage
  // but not to the number of hits taken.
  if (hitResult->HitData && !hitResult->HitData->Victim->SkipAddBehitTimes) ++BehitTimes;
  const ActionType reaction = hitResult->DestActionType;
  if (reaction == ActionType::PassiveFly || reaction == ActionType::PassiveLie) ++BehitDownTimes;
}

void BattlePlayerStatistics::OnSkillStart(Ptr<PlayerSkillChain> chain) {
  FSP_TRACK(266);
  // `at` throws for a skill type outside the array instead of writing past its end.
  if (chain && BattleStatistic::IsCounting()) ++SkillCastTimes.at(static_cast<size_t>(chain->SkillType));
}

void BattlePlayerStatistics::BuffDamageOther(Ptr<ActorBase> target, Fp damage, EAttrElementType element) {
  FSP_TRACK(267, damage);
  if (!BattleStatistic::IsCounting() || IsStuff(*target)) return;
  TotalDamage += damage;
  // Damage without an element goes into the total alone.
  if (IsElement(element)) ElementDamage[static_cast<size_t>(element)] += damage;
}

void BattlePlayerStatistics::BuffAddToOther(Ptr<Buff> buff, Ptr<ActorBase> target) {
  FSP_TRACK(268);
  if (!BattleStatistic::IsCounting() || IsStuff(*target)) return;
  // One shared bit is enough, and a buff that both stuns and slows still counts once.
  if ((buff->TagMask & m_ControlBuffTagMask) != 0) ++BuffWithControlTagAddTimes;
}

Fp BattlePlayerStatistics::TotalElementDamage() const {
  Fp total;
  for (size_t i = 1; i < ElementDamage.size(); ++i) total += ElementDamage[i];
  return total;
}

ActionPointCalculationSetting& BattlePlayerStatistics::Setting() {
  if (!m_actionPointSetting)
    m_actionPointSetting = Ref<ActionPointCalculationSetting>(ActionPointCalculationSetting::GetAsset());
  return *m_actionPointSetting;
}

void BattlePlayerStatistics::ActivateActionPointCalculation() {
  FSP_TRACK(269);
  m_actionPointActivated = true;
  m_actionPointCoolDownTimer = 0;
}

void BattlePlayerStatistics::DeactivateActionPointCalculation() {
  FSP_TRACK(270);
  m_onGoingAction.clear();
  m_actionPointActivated = false;
  m_stopScoreDecreaseTimer = m_actionPointCoolDownTimer = 0;
  m_actionPoint = 0;
  // Has to follow the reset of the score, from which it derives the level. As the level cannot
  // rise at a score of 0, the timer cleared above stays 0.
  UpdateActionLevel();
}

void BattlePlayerStatistics::UpdateActionLevel() {
  FSP_TRACK(271);
  const List<int32_t>& starts = Setting().actionPointLevelThresholds;
  // The first threshold is never compared and the others must be exceeded, not just reached. With
  // 0, 100, 200 a score of 100 is level 0 and 101 is level 1. One call may climb or drop several
  // levels.
  int32_t level = 0;
  while (level + 1 < starts.Count() && m_actionPoint > static_cast<float>(starts[level + 1])) ++level;
  // The old level must be saved before it is overwritten, since the test below compares the two
  // and acts only on a rise.
  m_lastActionPointLevel = m_actionPointLevel;
  m_actionPointLevel = level;
  if (level > m_lastActionPointLevel) m_stopScoreDecreaseTimer = 1;
}

void BattlePlayerStatistics::DeltaActionPoint(float delta) {
  FSP_TRACK(272);
  const List<int32_t>& starts = Setting().actionPointLevelThresholds;
  // The last threshold is the cap, so the list must not be empty. With 0, 100, 200 the score stops
  // at 200, which does not exceed the last entry, and the level stays at 1.
  m_actionPoint = std::min(std::max(m_actionPoint + delta, 0.0f), static_cast<float>(starts.back()));
  UpdateActionLevel();
}

void BattlePlayerStatistics::OnPerfectDash() {
  FSP_TRACK(273);
  if (m_perfectDashInEffectCoolDownTimer > 0) return;
  m_actionPointCoolDownTimer = 0;
  m_pausingActionInEffectTimer = 0.5f;
  m_perfectDashInEffectCoolDownTimer = Setting().perfectDashCoolDownTime;
}

void BattlePlayerStatistics::OnEmptyAttack() {
  FSP_TRACK(274);
  if (m_emptyAttackInEffectCoolDownTimer > 0) return;
  m_emptyAttackInEffectCoolDownTimer = 1;
  m_pausingActionInEffectTimer = 0.5f;
}

int32_t BattlePlayerStatistics::TryFindRepeatedActionChain(int32_t baseLength, const List<std::string>&) {
  FSP_TRACK(275, baseLength);
  return Setting().maxActionChainLength;
}

float BattlePlayerStatistics::LevelActionPointNormalized() {
  return Setting().GetActionPointNormalizedProgress(m_actionPoint, m_actionPointLevel);
}

float BattlePlayerStatistics::ActionPointCostPerSecond() {
  return Setting().GetActionPointDecreasePerSecondForLevel(m_actionPointLevel);
}

}  // namespace zarn
