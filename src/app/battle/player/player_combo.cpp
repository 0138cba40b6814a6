/*
 * Counts hits and kills in a row for a player, together with counters that scripts add under a
 * key. Each hit or kill that counts raises its number, updates the best value in the owner's
 * statistics and advances the script counters. A hit combo ends by itself when Update finds too
 * much time since the last hit.
 */
#include "app/battle/player/player_combo.h"

#include <algorithm>

#include "app/battle/action/items/hit_data.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/core/battle_player_statistics.h"
#include "app/battle/core/battle_statistic.h"
#include "app/battle/player/player_obj.h"
#include "fixed/fp_extra.h"
#include "framework/debug/log_tool.h"

namespace zarn {
namespace {

void LogCounter(const char* text, int32_t key) {
  Moxa::Debug::LogTool::LogError("BattleCounter", text + std::to_string(key));
}

}  // namespace

// ---- Counters of scripts

ExtraCounters::ExtraCounters() = default;
ExtraCounters::~ExtraCounters() = default;

void ExtraCounters::AddCounter(int32_t key, int32_t count, int32_t maxcount) {
  // An existing counter is kept with its progress; the second request is only logged.
  if (CheckHaveExtraCounter(key)) return LogCounter("Already Have Counter :", key);
  ExtraCounter[key] = MakeRef<BattleCounter>(count, maxcount);
}

void ExtraCounters::RemoveCounter(int32_t key) {
  if (ExtraCounter.erase(key) == 0) LogCounter("No Counter :", key);
}

int32_t ExtraCounters::GetExtraCounterMaxCount(int32_t key) const {
  if (const Ref<BattleCounter>* counter = ExtraCounter.Find(key)) return (*counter)->maxCount;
  LogCounter("No Counter :", key);
  // Marks a missing key; the lookup adds no counter.
  return -1;
}

int32_t ExtraCounters::GetExtraCounterCurCount(int32_t key) const {
  if (const Ref<BattleCounter>* counter = ExtraCounter.Find(key)) return (*counter)->curCount;
  LogCounter("No Counter :", key);
  return -1;
}

void ExtraCounters::UpdateCounters() {
  for (auto& [key, counter] : ExtraCounter) counter->UpdateCounter();
}

void ExtraCounters::ResetCounters() {
  for (auto& [key, counter] : ExtraCounter) counter->Reset();
}

// ---- Hits

void PlayerCombo::ResetOnInit() {
  TotalComboDam = ComboNum = 0;
  // No combo has ended yet. Unlike Reset, this also removes the script counters themselves.
  LastComboBeforeReset = -1;
  ExtraCounter.clear();
  m_EllapseSinceLastCombo = {};
}

void PlayerCombo::ProcPlayerCombo(Ptr<ActorHitResult> hitResult) {
  const Ref<ActionHitData> hit = hitResult->HitData;
  // Hits without data, or on a victim marked NoCombo, neither count nor prolong the combo.
  if (!hit || (hit->Victim && hit->Victim->NoCombo)) return;
  ++ComboNum;
  m_EllapseSinceLastCombo = {};
  // Rounded hit by hit: two hits of 10.4 add 20, not 21.
  TotalComboDam += MathFpExtra::RoundToInt(hitResult->DamageTotal());
  m_Owner->Statistics->ComboMax = std::max(m_Owner->Statistics->ComboMax, ComboNum);
  UpdateCounters();
}

void PlayerCombo::Update(Fp dt) {
  if (ComboNum < 1) return;
  m_EllapseSinceLastCombo += dt;
  // A combo lasts through the exact limit and ends only beyond it.
  if (m_EllapseSinceLastCombo > ActorDefine::ActorComboClearTime) Reset(true);
}

void PlayerCombo::Reset(bool modifyResetFlag) {
  // Resetting with no combo running keeps the number of the one before.
  if (modifyResetFlag && ComboNum > 0) LastComboBeforeReset = ComboNum;
  TotalComboDam = ComboNum = 0;
  ResetCounters();
}

// ---- Kills

void PlayerComboKill::ProcPlayerKill(Ptr<PlayerObj> target) {
  // Victims with either tag don't count and don't restart the timer.
  if (!target || target->TagMgr->HasAnyTags("Stuff", "NoComboKill")) return;
  m_EllapseSinceLastCombo = 0;
  ++ComboKillNum;
  // A reference, so the assignment below writes straight into the statistics.
  int32_t& best = m_Owner->Statistics->ContinuousPerfectKillCountMax;
  best = std::max(best, ComboKillNum);
  UpdateCounters();
}

void PlayerComboKill::ProcPvpPlayerKill(Ptr<PlayerObj> target) {
  // Counted apart from ComboKillNum: neither the statistics nor the script counters change.
  if (target) ++PvpComboKillNum;
}

void PlayerComboKill::ProcPvpPlayerDown(Ptr<PlayerObj> target) {
  if (target) ++PvpComboDownNum;
}

void PlayerComboKill::Reset() {
  // The two PvP numbers aren't touched here and go on counting.
  ComboKillNum = 0;
  ResetCounters();
}

}  // namespace zarn
