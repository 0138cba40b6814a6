#include "app/battle/actor/motion/actor_motion.h"

#include "app/battle/not_built.h"

namespace zarn {

void ActorMotion::InitWithParams(Ptr<ActorMotionMgr>, const AddMotionData&) {
  ThrowNotBuilt("ActorMotion.InitWithParams");
}
void ActorMotion::TickFrame(Fp, Fp2&) { NOT_BUILT("ActorMotion.TickFrame"); }
void ActorMotion::OnRecycle() { NOT_BUILT("ActorMotion.OnRecycle"); }
Fp2 ActorMotion::GetTargetPosByOffset(Ptr<ActorBase>, ActorBindPos, Fp2, Fp2) {
  NOT_BUILT("ActorMotion.GetTargetPosByOffset");
  return {};
}
void ActorMotion::refreshOriginPos(MotionCurveOrigin, ActorBindPos, Fp2&) {
  NOT_BUILT("ActorMotion.refreshOriginPos");
}

const ActorMotionMgr::FrameUpdateResult& ActorMotionMgr::Update(Fp, Fp) { ThrowNotBuilt("ActorMotionMgr.Update"); }
Ptr<ActorMotion> ActorMotionMgr::CreateMotion(Ptr<AddMotionData>) { ThrowNotBuilt("ActorMotionMgr.CreateMotion"); }
void ActorMotionMgr::OnActionChanged() { NOT_BUILT("ActorMotionMgr.OnActionChanged"); }
void ActorMotionMgr::Clear() { NOT_BUILT("ActorMotionMgr.Clear"); }
void ActorMotionMgr::StopByTag(const std::string&) { ThrowNotBuilt("ActorMotionMgr.StopByTag"); }
const List<Ptr<ActorMotion>>& ActorMotionMgr::FindByTag(const std::string&) {
  ThrowNotBuilt("ActorMotionMgr.FindByTag");
}
bool ActorMotionMgr::StopMotionAndConvertToPhysicalVelocity(Ptr<ActorMotion>, Fp2&) {
  ThrowNotBuilt("ActorMotionMgr.StopMotionAndConvertToPhysicalVelocity");
}
bool ActorMotionMgr::IsAllMotionEnded() const {
  NOT_BUILT("ActorMotionMgr.IsAllMotionEnded");
  return {};
}

Ref<ActorMotion> ActorMotionFactory::CreateMotion(Ptr<AddMotionData>, Ptr<ActorMotionMgr>) {
  ThrowNotBuilt("ActorMotionFactory.CreateMotion");
}
void ActorMotionFactory::ReleaseMotion(Ref<ActorMotion>) { NOT_BUILT("ActorMotionFactory.ReleaseMotion"); }
void ActorMotionFactory::ClearPools() { NOT_BUILT("ActorMotionFactory.ClearPools"); }

Ptr<MotionDataPresetAsset> MotionDataPresetAsset::GetAsset() {
  NOT_BUILT("MotionDataPresetAsset.GetAsset");
  return {};
}

Ptr<MotionDataPresetConfig> MotionDataPresetConfig::Instance() { ThrowNotBuilt("MotionDataPresetConfig.Instance"); }
void MotionDataPresetConfig::ClearCache() { NOT_BUILT("MotionDataPresetConfig.ClearCache"); }
Ptr<AddMotionData> MotionDataPresetConfig::Find(const std::string&) const {
  NOT_BUILT("MotionDataPresetConfig.Find");
  return {};
}
void MotionDataPresetConfig::ReloadConf() { ThrowNotBuilt("MotionDataPresetConfig.ReloadConf"); }

}  // namespace zarn
