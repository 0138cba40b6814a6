/*
 * Keeps the tallies of a stage in one record, Data: deaths, and losses of hit points by group and
 * by tag. Deaths and losses pass through IsCounting first, while DoUpdate notes the player's hit
 * points in any state of the battle. BattleCounter is a separate running count that remembers its
 * highest value.
 */
#include "app/battle/core/battle_statistic.h"

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/player_obj.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

bool BattleStatistic::IsCounting() { return !BattleBase::Cur || BattleBase::Cur->BattleState == BattleState::Run; }

void BattleStatistic::Release() {
  FSP_TRACK(282);
  ClearOnStageChange();
  Owner = nullptr;
}

void BattleStatistic::ClearOnStageChange() {
  FSP_TRACK(283);
  *Data = {};  // whoever holds the record sees it
}

void BattleStatistic::OnPlayerKill(Ptr<PlayerObj> killer, Ptr<PlayerObj> dead) {
  FSP_TRACK(284);
  if (!dead || !IsCounting()) return;
  if (dead->Faction != static_cast<int32_t>(ActorFaction::Player)) {
    ++(dead->TagMgr->HasTag("Stuff") ? Data->StuffDieCountInStage : Data->EnemyDieCountInStage);
    ++Data->KillMonsterCountById[dead->BaseID()];
  }
  // Tags are counted for the dead of every faction, while the counts above leave out the Player
  // faction.
  for (const std::string& tag : dead->TagMgr->m_Tags) ++Data->KillMonsterCountByTag[tag];
  if (!killer) return;
  for (const std::string& tag : killer->TagMgr->m_Tags) ++Data->MonsterDieCountByAttackerTag[tag];
}

void BattleStatistic::OnActorDamage(Ptr<PlayerObj> actor, const ActorHpLoss& loss) {
  FSP_TRACK(285, loss.HPDelta);
  if (!actor || !IsCounting() || loss.HPDelta >= Fp::Zero) return;
  // HPDelta is negative for a loss: -30 with a MaxHp of 120 adds 0.25.
  const Fp part = -loss.HPDelta / actor->Attr->MaxHp();
  // Group 0 gets no entry, but the tags below still count.
  if (actor->GroupID != 0) Data->DamageHPROnMonsterGroupInStage[actor->GroupID] += part;
  for (const std::string& tag : actor->TagMgr->m_Tags) Data->DamageHPROnMonsterWithTagInStage[tag] += part;
}

void BattleStatistic::DoUpdate(Fp deltaTime) {
  FSP_TRACK(286, deltaTime);
  // Without a player the last known value stays.
  if (BattleBase::Cur && BattleBase::Cur->PlayerSelf) m_LastPlayerHP = BattleBase::Cur->PlayerSelf->Attr->HP();
}

void BattleCounter::UpdateCounter() {
  FSP_TRACK(287);
  // From 5 and 5 the next call makes both 6; after Reset only curCount starts again from 0.
  if (++curCount > maxCount) maxCount = curCount;
}

void BattleCounter::Reset() {
  FSP_TRACK(288);
  curCount = 0;
}

void BattleCounter::ResetAll() {
  FSP_TRACK(289);
  curCount = maxCount = 0;
}

}  // namespace zarn
