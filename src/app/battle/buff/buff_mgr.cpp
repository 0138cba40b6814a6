#include "app/battle/buff/buff_mgr.h"

#include "app/battle/not_built.h"

namespace zarn {

BuffMgr::BuffMgr(Ptr<ActorBase>) {}
BuffMgr::~BuffMgr() {}
void BuffMgr::CreateBuffPool() { NOT_BUILT("BuffMgr.CreateBuffPool"); }
void BuffMgr::ReleaseFinal() { NOT_BUILT("BuffMgr.ReleaseFinal"); }
Ptr<Buff> BuffMgr::AddBuff(const BuffStartParam&) {
  NOT_BUILT("BuffMgr.AddBuff");
  return {};
}
Ptr<Buff> BuffMgr::AddBuff(const std::string&, Fp, Fp, int32_t, Ptr<ActorBase>,
    const Ref<SkillActivateFixedPointWrap>&, int32_t, const Any&) {
  NOT_BUILT("BuffMgr.AddBuff");
  return {};
}
void BuffMgr::ChangeBuffStack(const std::string&, int32_t) { NOT_BUILT("BuffMgr.ChangeBuffStack"); }
void BuffMgr::FastForwardAndTerminate(Ptr<Buff>, Fp) { NOT_BUILT("BuffMgr.FastForwardAndTerminate"); }
void BuffMgr::Update(DeltaTimeAndScale) { NOT_BUILT("BuffMgr.Update"); }
void BuffMgr::Remove(const std::string&) { NOT_BUILT("BuffMgr.Remove"); }
void BuffMgr::RemoveByTagMask(uint64_t) { NOT_BUILT("BuffMgr.RemoveByTagMask"); }
void BuffMgr::RemoveBySource(const std::string&) { NOT_BUILT("BuffMgr.RemoveBySource"); }
void BuffMgr::RemoveAll() { NOT_BUILT("BuffMgr.RemoveAll"); }
void BuffMgr::RemoveAllQuiet() { NOT_BUILT("BuffMgr.RemoveAllQuiet"); }
Ptr<Buff> BuffMgr::At(int32_t) const {
  NOT_BUILT("BuffMgr.At");
  return {};
}
Ptr<Buff> BuffMgr::Find(const std::string&) const {
  NOT_BUILT("BuffMgr.Find");
  return {};
}
Ptr<Buff> BuffMgr::FindByTagMask(uint64_t) const {
  NOT_BUILT("BuffMgr.FindByTagMask");
  return {};
}
List<Ptr<Buff>> BuffMgr::FindAllByTagMask(uint64_t) const {
  NOT_BUILT("BuffMgr.FindAllByTagMask");
  return {};
}
ActorDieEffectAndPrior BuffMgr::GetDieEffect() const {
  NOT_BUILT("BuffMgr.GetDieEffect");
  return {};
}
bool BuffMgr::CheckBuffTagMaskBannedByResistance(uint64_t) const {
  NOT_BUILT("BuffMgr.CheckBuffTagMaskBannedByResistance");
  return {};
}
void BuffMgr::GetBuffResistValues(uint64_t, Fp&, Fp&, Fp&) const { NOT_BUILT("BuffMgr.GetBuffResistValues"); }
void BuffMgr::GetBuffResistValuesForAttacker(uint64_t, Fp&) const {
  NOT_BUILT("BuffMgr.GetBuffResistValuesForAttacker");
}
void BuffMgr::OnActionChanged(Ptr<GameActionLogic>, Ptr<GameActionLogic>) { NOT_BUILT("BuffMgr.OnActionChanged"); }
void BuffMgr::OnHPZero() { NOT_BUILT("BuffMgr.OnHPZero"); }
void BuffMgr::NotifyBehitCalcStage(Ptr<ActorHitResult>, PlayerHitResultCalcStage) {
  NOT_BUILT("BuffMgr.NotifyBehitCalcStage");
}
void BuffMgr::NotifyHitCalcStage(Ptr<ActorHitResult>, PlayerHitResultCalcStage) {
  NOT_BUILT("BuffMgr.NotifyHitCalcStage");
}
void BuffMgr::NotifyHpChange(Fp) { NOT_BUILT("BuffMgr.NotifyHpChange"); }
void BuffMgr::NotifyKill(Ptr<PlayerObj>) { NOT_BUILT("BuffMgr.NotifyKill"); }
void BuffMgr::NotifyShieldBreak() { NOT_BUILT("BuffMgr.NotifyShieldBreak"); }
void BuffMgr::NotifyFinishStage() { NOT_BUILT("BuffMgr.NotifyFinishStage"); }
void BuffMgr::BuffChangeHP(Ptr<BuffLogic>, Fp, EAttrElementType, Ptr<ActorBase>, bool) {
  NOT_BUILT("BuffMgr.BuffChangeHP");
}
void BuffMgr::BuffChangeHPForPvP(Fp, EAttrElementType, Ptr<ActorBase>) { NOT_BUILT("BuffMgr.BuffChangeHPForPvP"); }
void BuffMgr::ShowHPChangeOnNumberUI(float, EAttrElementType, bool) { NOT_BUILT("BuffMgr.ShowHPChangeOnNumberUI"); }
bool BuffMgr::IsRefused(const BuffConfig&, const BuffStartParam&) const {
  NOT_BUILT("BuffMgr.IsRefused");
  return {};
}
bool BuffMgr::ResistsByChance(const BuffConfig&, BuffStartParam&) const {
  NOT_BUILT("BuffMgr.ResistsByChance");
  return {};
}
void BuffMgr::TakeUp(Buff&, BuffStartParam) { NOT_BUILT("BuffMgr.TakeUp"); }
Ref<Buff> BuffMgr::StartNew(const Ref<BuffConfig>&, const BuffStartParam&) {
  NOT_BUILT("BuffMgr.StartNew");
  return {};
}
void BuffMgr::RemoveBanned() { NOT_BUILT("BuffMgr.RemoveBanned"); }
bool BuffMgr::RunQueue() {
  NOT_BUILT("BuffMgr.RunQueue");
  return {};
}
bool BuffMgr::AdvanceBuffs(Fp) {
  NOT_BUILT("BuffMgr.AdvanceBuffs");
  return {};
}
bool BuffMgr::EndBuffs(bool&) {
  NOT_BUILT("BuffMgr.EndBuffs");
  return {};
}
void BuffMgr::DropDestroyed() { NOT_BUILT("BuffMgr.DropDestroyed"); }
void BuffMgr::removeBuffImpl(const Ref<Buff>&) { NOT_BUILT("BuffMgr.removeBuffImpl"); }
void BuffMgr::refreshAttr() { NOT_BUILT("BuffMgr.refreshAttr"); }
void BuffMgr::buffChangedPostRefresh() { NOT_BUILT("BuffMgr.buffChangedPostRefresh"); }
void BuffMgr::refreshUIDisplay() { NOT_BUILT("BuffMgr.refreshUIDisplay"); }
void BuffMgr::refreshOutputStatusPerFrame() { NOT_BUILT("BuffMgr.refreshOutputStatusPerFrame"); }
void BuffMgr::RefreshAfterRemoval() { NOT_BUILT("BuffMgr.RefreshAfterRemoval"); }
void BuffMgr::LogLine(const std::string&) const { NOT_BUILT("BuffMgr.LogLine"); }

}  // namespace zarn
