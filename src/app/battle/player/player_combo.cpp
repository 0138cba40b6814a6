#include "app/battle/player/player_combo.h"

#include "app/battle/not_built.h"

namespace zarn {

ExtraCounters::ExtraCounters() {}
ExtraCounters::~ExtraCounters() {}
void ExtraCounters::AddCounter(int32_t, int32_t, int32_t) { NOT_BUILT("ExtraCounters.AddCounter"); }
void ExtraCounters::RemoveCounter(int32_t) { NOT_BUILT("ExtraCounters.RemoveCounter"); }
int32_t ExtraCounters::GetExtraCounterMaxCount(int32_t) const {
  NOT_BUILT("ExtraCounters.GetExtraCounterMaxCount");
  return {};
}
int32_t ExtraCounters::GetExtraCounterCurCount(int32_t) const {
  NOT_BUILT("ExtraCounters.GetExtraCounterCurCount");
  return {};
}
void ExtraCounters::UpdateCounters() { NOT_BUILT("ExtraCounters.UpdateCounters"); }
void ExtraCounters::ResetCounters() { NOT_BUILT("ExtraCounters.ResetCounters"); }
void PlayerCombo::ResetOnInit() { NOT_BUILT("PlayerCombo.ResetOnInit"); }
void PlayerCombo::ProcPlayerCombo(Ptr<ActorHitResult>) { NOT_BUILT("PlayerCombo.ProcPlayerCombo"); }
void PlayerCombo::Update(Fp) { NOT_BUILT("PlayerCombo.Update"); }
void PlayerCombo::Reset(bool) { NOT_BUILT("PlayerCombo.Reset"); }
void PlayerComboKill::ProcPlayerKill(Ptr<PlayerObj>) { NOT_BUILT("PlayerComboKill.ProcPlayerKill"); }
void PlayerComboKill::ProcPvpPlayerKill(Ptr<PlayerObj>) { NOT_BUILT("PlayerComboKill.ProcPvpPlayerKill"); }
void PlayerComboKill::ProcPvpPlayerDown(Ptr<PlayerObj>) { NOT_BUILT("PlayerComboKill.ProcPvpPlayerDown"); }
void PlayerComboKill::Reset() { NOT_BUILT("PlayerComboKill.Reset"); }

}  // namespace zarn
