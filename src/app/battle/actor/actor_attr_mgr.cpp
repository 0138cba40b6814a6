#include "app/battle/actor/actor_attr_mgr.h"

#include "app/battle/not_built.h"

namespace zarn {

ActorAttrMgr::ActorAttrMgr(Ptr<ActorBase> owner) : Owner(owner) {}
void ActorAttrMgr::InitAttr(Ptr<ActorCreateAttr>) { ThrowNotBuilt("ActorAttrMgr.InitAttr"); }
void ActorAttrMgr::InitResistance(Ptr<ActorCreateAttr>) { ThrowNotBuilt("ActorAttrMgr.InitResistance"); }
void ActorAttrMgr::UpdateCachedAttr() { NOT_BUILT("ActorAttrMgr.UpdateCachedAttr"); }
void ActorAttrMgr::RefreshWithBuffAttr(Ptr<PlayerBuffAttr>) { NOT_BUILT("ActorAttrMgr.RefreshWithBuffAttr"); }
void ActorAttrMgr::FullReset() { ThrowNotBuilt("ActorAttrMgr.FullReset"); }
void ActorAttrMgr::Update(Fp) { NOT_BUILT("ActorAttrMgr.Update"); }
void ActorAttrMgr::DebugDump(std::string&) { NOT_BUILT("ActorAttrMgr.DebugDump"); }
void ActorAttrMgr::SetHP(Fp) { ThrowNotBuilt("ActorAttrMgr.SetHP"); }
void ActorAttrMgr::SetHPToMax() { ThrowNotBuilt("ActorAttrMgr.SetHPToMax"); }
void ActorAttrMgr::ChangeHPBy(Fp) { ThrowNotBuilt("ActorAttrMgr.ChangeHPBy"); }
void ActorAttrMgr::updateHprCache() { NOT_BUILT("ActorAttrMgr.updateHprCache"); }
void ActorAttrMgr::refitHpOnMaxHpChanged(Fp, Fp, Fp) { ThrowNotBuilt("ActorAttrMgr.refitHpOnMaxHpChanged"); }
void ActorAttrMgr::SetDeadHP(Fp) { ThrowNotBuilt("ActorAttrMgr.SetDeadHP"); }
void ActorAttrMgr::ChangeHealableHpBy(Fp, bool) { ThrowNotBuilt("ActorAttrMgr.ChangeHealableHpBy"); }
void ActorAttrMgr::healableHpUpdate(Fp) { ThrowNotBuilt("ActorAttrMgr.healableHpUpdate"); }
Fp ActorAttrMgr::ShieldR() const {
  NOT_BUILT("ActorAttrMgr.ShieldR");
  return {};
}
void ActorAttrMgr::SetShield(Fp) { ThrowNotBuilt("ActorAttrMgr.SetShield"); }
void ActorAttrMgr::SetShieldToMax() { ThrowNotBuilt("ActorAttrMgr.SetShieldToMax"); }
void ActorAttrMgr::ChangeShieldBy(Fp, Fp&) { ThrowNotBuilt("ActorAttrMgr.ChangeShieldBy"); }
void ActorAttrMgr::refitShieldOnMaxShieldChanged(Fp, Fp, Fp) {
  ThrowNotBuilt("ActorAttrMgr.refitShieldOnMaxShieldChanged");
}
void ActorAttrMgr::procShieldBreak() { ThrowNotBuilt("ActorAttrMgr.procShieldBreak"); }
int32_t ActorAttrMgr::San() const {
  NOT_BUILT("ActorAttrMgr.San");
  return {};
}
int32_t ActorAttrMgr::MinSan() const {
  NOT_BUILT("ActorAttrMgr.MinSan");
  return {};
}
int32_t ActorAttrMgr::MaxSan() const {
  NOT_BUILT("ActorAttrMgr.MaxSan");
  return {};
}
Fp ActorAttrMgr::SanR() const {
  NOT_BUILT("ActorAttrMgr.SanR");
  return {};
}
void ActorAttrMgr::SetSan(Fp) { ThrowNotBuilt("ActorAttrMgr.SetSan"); }
void ActorAttrMgr::ChangeSanBy(Fp) { ThrowNotBuilt("ActorAttrMgr.ChangeSanBy"); }
int32_t ActorAttrMgr::MaxHealthFlask() const {
  NOT_BUILT("ActorAttrMgr.MaxHealthFlask");
  return {};
}
int32_t ActorAttrMgr::HealthFlaskRemainCount() const {
  NOT_BUILT("ActorAttrMgr.HealthFlaskRemainCount");
  return {};
}
void ActorAttrMgr::SetHealthFlaskUseCount(int32_t) { ThrowNotBuilt("ActorAttrMgr.SetHealthFlaskUseCount"); }
void ActorAttrMgr::SetExtraHealthFlaskCount(int32_t) { ThrowNotBuilt("ActorAttrMgr.SetExtraHealthFlaskCount"); }
int32_t ActorAttrMgr::RebornMax() const {
  NOT_BUILT("ActorAttrMgr.RebornMax");
  return {};
}
int32_t ActorAttrMgr::RebornRemain() const {
  NOT_BUILT("ActorAttrMgr.RebornRemain");
  return {};
}
Fp ActorAttrMgr::RebornHpRate() const {
  NOT_BUILT("ActorAttrMgr.RebornHpRate");
  return {};
}
void ActorAttrMgr::SetRebornUseCount(int32_t) { ThrowNotBuilt("ActorAttrMgr.SetRebornUseCount"); }
void ActorAttrMgr::SetExtraRebornCount(int32_t) { ThrowNotBuilt("ActorAttrMgr.SetExtraRebornCount"); }
Fp ActorAttrMgr::GetMP(int32_t) const {
  NOT_BUILT("ActorAttrMgr.GetMP");
  return {};
}
Fp ActorAttrMgr::GetMPMax(int32_t) const {
  NOT_BUILT("ActorAttrMgr.GetMPMax");
  return {};
}
void ActorAttrMgr::SetMP(Fp, int32_t) { ThrowNotBuilt("ActorAttrMgr.SetMP"); }
void ActorAttrMgr::ChangeMPBy(Fp, int32_t) { ThrowNotBuilt("ActorAttrMgr.ChangeMPBy"); }
void ActorAttrMgr::ChangeMPWithLowerBound(Fp, int32_t, Fp) { ThrowNotBuilt("ActorAttrMgr.ChangeMPWithLowerBound"); }
bool ActorAttrMgr::IsSpMax() const {
  NOT_BUILT("ActorAttrMgr.IsSpMax");
  return {};
}
Fp ActorAttrMgr::GetMpRecover(int32_t) const {
  NOT_BUILT("ActorAttrMgr.GetMpRecover");
  return {};
}
void ActorAttrMgr::regenMP(Fp) { ThrowNotBuilt("ActorAttrMgr.regenMP"); }
bool ActorAttrMgr::GetResistance(ActorAttrResistance) const {
  NOT_BUILT("ActorAttrMgr.GetResistance");
  return {};
}
void ActorAttrMgr::SetResistance(ActorAttrResistance, bool) { ThrowNotBuilt("ActorAttrMgr.SetResistance"); }
void ActorAttrMgr::SetResistanceBatchByNames(std::span<bool>, const std::string&, bool) {
  ThrowNotBuilt("ActorAttrMgr.SetResistanceBatchByNames");
}
void ActorAttrMgr::ResetToOriResistance() { NOT_BUILT("ActorAttrMgr.ResetToOriResistance"); }
Fp ActorAttrMgr::GetDamageToFaction(int32_t) const {
  NOT_BUILT("ActorAttrMgr.GetDamageToFaction");
  return {};
}

}  // namespace zarn
