#include "app/battle/actor/view/actor_effect_mgr.h"

#include "app/battle/not_built.h"

namespace zarn {

ActorEffectMgr::ActorEffectMgr(Ptr<ActorBase> owner) : Owner(owner) {}
void ActorEffectMgr::RefreshOwnerSettings() {}
Ptr<VFXEffectHub> ActorEffectMgr::StartEffect(const std::string&, Vector2, Vector2, float, int32_t, float, bool,
                                              ActorHitEffectCheck) {
  ThrowNotBuilt("ActorEffectMgr.StartEffect");
}
Ptr<VFXEffectHub> ActorEffectMgr::StartEffect(const std::string&, Fp2, Fp2, Fp, int32_t, Fp, bool,
                                              ActorHitEffectCheck) {
  ThrowNotBuilt("ActorEffectMgr.StartEffect");
}
Ptr<VFXEffectHub> ActorEffectMgr::StartEffectSimple(const std::string&, Vector2, ActorHitEffectCheck) {
  ThrowNotBuilt("ActorEffectMgr.StartEffectSimple");
}
Ptr<VFXEffectHub> ActorEffectMgr::StartEffectSimple(const std::string&, Fp2, ActorHitEffectCheck) {
  ThrowNotBuilt("ActorEffectMgr.StartEffectSimple");
}
Ptr<VFXEffectHub> ActorEffectMgr::StartEffectChangeZ(const std::string&, Fp2, Fp2, Fp, int32_t, Fp, Fp) {
  ThrowNotBuilt("ActorEffectMgr.StartEffectChangeZ");
}
Ptr<VFXEffectHub> ActorEffectMgr::StartActionEffect(Ref<EffectObjectData>) {
  ThrowNotBuilt("ActorEffectMgr.StartActionEffect");
}
Ptr<VFXEffectHub> ActorEffectMgr::StartHitEffect(Ref<EffectObjectData>, Vector2, ActionLogicHitEffectDirType, Fp,
                                                 Ptr<ActorBase>) {
  ThrowNotBuilt("ActorEffectMgr.StartHitEffect");
}
bool ActorEffectMgr::TryEffectReplace(std::string&, Ptr<ActorBase>) {
  NOT_BUILT("ActorEffectMgr.TryEffectReplace");
  return {};
}
Ptr<VFXEffectHub> ActorEffectMgr::FindEffectByName(const std::string&) const {
  NOT_BUILT("ActorEffectMgr.FindEffectByName");
  return {};
}
const List<Ptr<VFXEffectHub>>& ActorEffectMgr::FindEffectsByName(const std::string&) {
  ThrowNotBuilt("ActorEffectMgr.FindEffectsByName");
}
void ActorEffectMgr::StopEffect(const std::string&, bool) { ThrowNotBuilt("ActorEffectMgr.StopEffect"); }
void ActorEffectMgr::StopAll(bool) {
  if (!m_actionEffectList.empty() || !m_hitEffectList.empty()) NOT_BUILT("ActorEffectMgr.StopAll");
}
void ActorEffectMgr::ExternalStopActionEffect() { ThrowNotBuilt("ActorEffectMgr.ExternalStopActionEffect"); }
void ActorEffectMgr::OnNewActionUpdated(const std::string&, const std::string&) {
  if (!m_actionEffectList.empty()) NOT_BUILT("ActorEffectMgr.OnNewActionUpdated");
}
void ActorEffectMgr::DoUpdate(DeltaTimeAndScale) {
  if (!m_actionEffectList.empty() || !m_hitEffectList.empty()) NOT_BUILT("ActorEffectMgr.DoUpdate");
}
void ActorEffectMgr::SetRotation(Fp, Fp) { ThrowNotBuilt("ActorEffectMgr.SetRotation"); }
void ActorEffectMgr::RestartEffectTrails() { ThrowNotBuilt("ActorEffectMgr.RestartEffectTrails"); }
void ActorEffectMgr::EffectUnbind(const std::string&) { ThrowNotBuilt("ActorEffectMgr.EffectUnbind"); }
void ActorEffectMgr::RestartActiveParticles() { ThrowNotBuilt("ActorEffectMgr.RestartActiveParticles"); }
void ActorEffectMgr::ForceStopDelayedDeactivateEffect() {
  ThrowNotBuilt("ActorEffectMgr.ForceStopDelayedDeactivateEffect");
}

}  // namespace zarn
