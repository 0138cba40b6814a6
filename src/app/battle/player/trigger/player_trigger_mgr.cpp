#include "app/battle/player/trigger/player_trigger_mgr.h"

#include "app/battle/not_built.h"

namespace zarn {

Ref<PlayerTriggerNode> PlayerTriggerMgr::NewTriggerNode(int32_t, int32_t) {
  NOT_BUILT("PlayerTriggerMgr.NewTriggerNode");
  return {};
}
bool PlayerTriggerMgr::AddTriggerNode(const Ref<PlayerTriggerNode>&) {
  NOT_BUILT("PlayerTriggerMgr.AddTriggerNode");
  return {};
}
void PlayerTriggerMgr::TriggerNodeStartOnInstantAdded(const Ref<PlayerTriggerNode>&) {
  NOT_BUILT("PlayerTriggerMgr.TriggerNodeStartOnInstantAdded");
}
void PlayerTriggerMgr::ClearTriggerList() { NOT_BUILT("PlayerTriggerMgr.ClearTriggerList"); }
void PlayerTriggerMgr::RemoveTriggerNodeByTag(const std::string&) {
  NOT_BUILT("PlayerTriggerMgr.RemoveTriggerNodeByTag");
}
void PlayerTriggerMgr::RemoveTriggerNodeByIdx(int32_t) { NOT_BUILT("PlayerTriggerMgr.RemoveTriggerNodeByIdx"); }
Ref<PlayerTriggerNode> PlayerTriggerMgr::FindTrigger(int32_t, bool) const {
  NOT_BUILT("PlayerTriggerMgr.FindTrigger");
  return {};
}
Ref<PlayerTriggerNode> PlayerTriggerMgr::FindTriggerByIdxRange(int32_t, int32_t, bool, bool) const {
  NOT_BUILT("PlayerTriggerMgr.FindTriggerByIdxRange");
  return {};
}
PlayerTriggerMgr::TriggerList PlayerTriggerMgr::FindTriggersBySource(PlayerTriggerNodeSource, bool) const {
  NOT_BUILT("PlayerTriggerMgr.FindTriggersBySource");
  return {};
}
PlayerTriggerMgr::TriggerList PlayerTriggerMgr::FindTriggersBySerie(int32_t, bool) const {
  NOT_BUILT("PlayerTriggerMgr.FindTriggersBySerie");
  return {};
}
PlayerTriggerMgr::TriggerList PlayerTriggerMgr::FindTriggersByTriggerGroup(EPlayerTriggerGroup, bool) const {
  NOT_BUILT("PlayerTriggerMgr.FindTriggersByTriggerGroup");
  return {};
}
int32_t PlayerTriggerMgr::GetTriggerCountBySerie(int32_t, bool) const {
  NOT_BUILT("PlayerTriggerMgr.GetTriggerCountBySerie");
  return {};
}
Fp PlayerTriggerMgr::GetTriggerLevel(int32_t, bool) const {
  NOT_BUILT("PlayerTriggerMgr.GetTriggerLevel");
  return {};
}
PlayerTriggerMgr::TriggerList PlayerTriggerMgr::GetAllTriggers(bool) const {
  NOT_BUILT("PlayerTriggerMgr.GetAllTriggers");
  return {};
}
void PlayerTriggerMgr::DoUpdate(Fp) { NOT_BUILT("PlayerTriggerMgr.DoUpdate"); }
void PlayerTriggerMgr::NotifyHitCalcStage(Ptr<ActorHitResult>, PlayerHitResultCalcStage) {
  NOT_BUILT("PlayerTriggerMgr.NotifyHitCalcStage");
}
void PlayerTriggerMgr::NotifyBeHitCalcStage(Ptr<ActorHitResult>, PlayerHitResultCalcStage) {
  NOT_BUILT("PlayerTriggerMgr.NotifyBeHitCalcStage");
}
void PlayerTriggerMgr::ForceTriggerSkillHit(Ptr<ActorHitResult>, PlayerBattleTriggerType, const std::string&) {
  NOT_BUILT("PlayerTriggerMgr.ForceTriggerSkillHit");
}
void PlayerTriggerMgr::NotifyKill(Ptr<PlayerObj>) { NOT_BUILT("PlayerTriggerMgr.NotifyKill"); }
void PlayerTriggerMgr::NotifySelfDie() { NOT_BUILT("PlayerTriggerMgr.NotifySelfDie"); }
void PlayerTriggerMgr::NotifyOtherDie(Ptr<PlayerObj>) { NOT_BUILT("PlayerTriggerMgr.NotifyOtherDie"); }
void PlayerTriggerMgr::NotifyHpChange(Fp) { NOT_BUILT("PlayerTriggerMgr.NotifyHpChange"); }
bool PlayerTriggerMgr::NotifyEvent(PlayerBattleTriggerType, const std::string&, const Any&, Ptr<PlayerObj>) {
  NOT_BUILT("PlayerTriggerMgr.NotifyEvent");
  return {};
}
bool PlayerTriggerMgr::TriggerAct(const std::string&) {
  NOT_BUILT("PlayerTriggerMgr.TriggerAct");
  return {};
}
bool PlayerTriggerMgr::TriggerSkillStart(const std::string&) {
  NOT_BUILT("PlayerTriggerMgr.TriggerSkillStart");
  return {};
}
bool PlayerTriggerMgr::TriggerSkillExit(const std::string&) {
  NOT_BUILT("PlayerTriggerMgr.TriggerSkillExit");
  return {};
}
bool PlayerTriggerMgr::TriggerTargetPassiveHitWall(Ptr<PlayerObj>) {
  NOT_BUILT("PlayerTriggerMgr.TriggerTargetPassiveHitWall");
  return {};
}
bool PlayerTriggerMgr::TriggerTargetPassiveHitGround(Ptr<PlayerObj>) {
  NOT_BUILT("PlayerTriggerMgr.TriggerTargetPassiveHitGround");
  return {};
}
void PlayerTriggerMgr::TriggerTrigger(const Ref<PlayerTriggerNode>&, const Any&) {
  NOT_BUILT("PlayerTriggerMgr.TriggerTrigger");
}
std::array<PlayerTriggerMgr::TriggerList*, PlayerTriggerMgr::listCount> PlayerTriggerMgr::Lists() {
  NOT_BUILT("PlayerTriggerMgr.Lists");
  return {};
}
std::array<const PlayerTriggerMgr::TriggerList*, PlayerTriggerMgr::listCount> PlayerTriggerMgr::Lists() const {
  NOT_BUILT("PlayerTriggerMgr.Lists");
  return {};
}
PlayerTriggerMgr::TriggerList& PlayerTriggerMgr::ListFor(PlayerBattleTriggerType) { ThrowNotBuilt("PlayerTriggerMgr.ListFor"); }
void PlayerTriggerMgr::Tick(PlayerTriggerNode&, Fp) { NOT_BUILT("PlayerTriggerMgr.Tick"); }
void PlayerTriggerMgr::procTrigger(const Ref<PlayerTriggerNode>&, const Any&, Ptr<PlayerObj>) {
  NOT_BUILT("PlayerTriggerMgr.procTrigger");
}
bool PlayerTriggerMgr::AddBuffs(const Ref<PlayerTriggerNode>&, Ptr<PlayerObj>) {
  NOT_BUILT("PlayerTriggerMgr.AddBuffs");
  return {};
}
bool PlayerTriggerMgr::CallFunction(const Ref<PlayerTriggerNode>&, const Any&) {
  NOT_BUILT("PlayerTriggerMgr.CallFunction");
  return {};
}
OrderedMap<std::string, TriggerFunc>& TriggerFuncsJs::AllFuncs() { ThrowNotBuilt("TriggerFuncsJs.AllFuncs"); }
bool PlayerTriggerScriptMgr::CallWithParams(Ptr<PlayerObj>, Ptr<PlayerTriggerNode>, const std::string&, const Any&) {
  NOT_BUILT("PlayerTriggerScriptMgr.CallWithParams");
  return {};
}
bool PlayerTriggerScriptMgr::ExternCall(const std::string&, Ptr<PlayerObj>, Ptr<PlayerTriggerNode>, const Any&) {
  NOT_BUILT("PlayerTriggerScriptMgr.ExternCall");
  return {};
}

}  // namespace zarn
