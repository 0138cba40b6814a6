#include "app/battle/actor/view/actor_effect_mgr.h"

#include "framework/not_built.h"

namespace zarn {
namespace {

// While none runs, there is nothing to stop, turn or update.
bool HasEffects(const ActorEffectMgr& effects) {
  return !effects.m_actionEffectList.empty() || !effects.m_hitEffectList.empty();
}

}  // namespace

// Effects are played by their service. As long as there is none, nothing starts.

ActorEffectMgr::ActorEffectMgr(Ptr<ActorBase> owner) : Owner(owner) {}
void ActorEffectMgr::RefreshOwnerSettings() {}
Ptr<VFXEffectHub> ActorEffectMgr::StartEffect(const std::string&, Vector2, Vector2, float, int32_t, float, bool,
                                              ActorHitEffectCheck) {
  return nullptr;
}
Ptr<VFXEffectHub> ActorEffectMgr::StartEffect(const std::string&, Fp2, Fp2, Fp, int32_t, Fp, bool,
                                              ActorHitEffectCheck) {
  return nullptr;
}
Ptr<VFXEffectHub> ActorEffectMgr::StartEffectSimple(const std::string&, Vector2, ActorHitEffectCheck) {
  return nullptr;
}
Ptr<VFXEffectHub> ActorEffectMgr::StartEffectSimple(const std::string&, Fp2, ActorHitEffectCheck) {
  return nullptr;
}
Ptr<VFXEffectHub> ActorEffectMgr::StartEffectChangeZ(const std::string&, Fp2, Fp2, Fp, int32_t, Fp, Fp) {
  return nullptr;
}
Ptr<VFXEffectHub> ActorEffectMgr::StartActionEffect(Ref<EffectObjectData>) {
  return nullptr;
}
Ptr<VFXEffectHub> ActorEffectMgr::StartHitEffect(Ref<EffectObjectData>, Vector2, ActionLogicHitEffectDirType, Fp,
                                                 Ptr<ActorBase>) {
  return nullptr;
}
bool ActorEffectMgr::TryEffectReplace(std::string&, Ptr<ActorBase>) { return false; }
Ptr<VFXEffectHub> ActorEffectMgr::FindEffectByName(const std::string&) const {
  return nullptr;
}
const List<Ptr<VFXEffectHub>>& ActorEffectMgr::FindEffectsByName(const std::string&) {
  static const List<Ptr<VFXEffectHub>> none;
  return none;
}
void ActorEffectMgr::StopEffect(const std::string&, bool) {
  if (HasEffects(*this)) ThrowNotBuilt("ActorEffectMgr.StopEffect");
}
void ActorEffectMgr::StopAll(bool) {
  if (HasEffects(*this)) NOT_BUILT("ActorEffectMgr.StopAll");
}
void ActorEffectMgr::ExternalStopActionEffect() {
  if (HasEffects(*this)) ThrowNotBuilt("ActorEffectMgr.ExternalStopActionEffect");
}
void ActorEffectMgr::OnNewActionUpdated(const std::string&, const std::string&) {
  if (!m_actionEffectList.empty()) NOT_BUILT("ActorEffectMgr.OnNewActionUpdated");
}
void ActorEffectMgr::DoUpdate(DeltaTimeAndScale) {
  if (HasEffects(*this)) NOT_BUILT("ActorEffectMgr.DoUpdate");
}
void ActorEffectMgr::SetRotation(Fp, Fp) {
  if (HasEffects(*this)) ThrowNotBuilt("ActorEffectMgr.SetRotation");
}
void ActorEffectMgr::RestartEffectTrails() {
  if (HasEffects(*this)) ThrowNotBuilt("ActorEffectMgr.RestartEffectTrails");
}
void ActorEffectMgr::EffectUnbind(const std::string&) {
  if (HasEffects(*this)) ThrowNotBuilt("ActorEffectMgr.EffectUnbind");
}
void ActorEffectMgr::RestartActiveParticles() {
  if (HasEffects(*this)) ThrowNotBuilt("ActorEffectMgr.RestartActiveParticles");
}
void ActorEffectMgr::ForceStopDelayedDeactivateEffect() {
  if (HasEffects(*this)) ThrowNotBuilt("ActorEffectMgr.ForceStopDelayedDeactivateEffect");
}

}  // namespace zarn
