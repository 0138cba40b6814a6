#include "app/battle/actor/motion/actor_motion.h"

#include "app/battle/action/action_logic_runner.h"
#include "app/battle/action/items/motion_items.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/motion/curve_motions.h"
#include "app/battle/actor/motion/simple_motions.h"
#include "app/battle/actor/motion/target_motions.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/not_built.h"
#include "fixed/fp_math.h"

namespace zarn {
namespace {

Ref<ActorMotion> Make(AddMotionType type) {
  switch (type) {
    case AddMotionType::None: return {};
    case AddMotionType::Immediate: return MakeRef<ActorMotion_Immediate>();
    case AddMotionType::Linear: return MakeRef<ActorMotion_Linear>();
    case AddMotionType::Ease: return MakeRef<ActorMotion_Ease>();
    case AddMotionType::Shake: return MakeRef<ActorMotion_Shake>();
    case AddMotionType::ParabFix: return MakeRef<ActorMotion_ParabFix>();
    case AddMotionType::ParabFree: return MakeRef<ActorMotion_ParabFree>();
    case AddMotionType::ParabTarget: return MakeRef<ActorMotion_ParabTarget>();
    case AddMotionType::TeleportToTarget: return MakeRef<ActorMotion_TeleportToTarget>();
    case AddMotionType::FollowTarget: return MakeRef<ActorMotion_FollowTarget>();
    case AddMotionType::TrackTarget: return MakeRef<ActorMotion_TrackTarget>();
    case AddMotionType::TrackWithMomentum: return MakeRef<ActorMotion_TrackWithMomentum>();
    case AddMotionType::Curve: return MakeRef<ActorMotion_Curve>();
    case AddMotionType::CircleCurve: return MakeRef<ActorMotion_CircleCurve>();
    case AddMotionType::CircleCurveWithChangingRiadius: return MakeRef<ActorMotion_CircleCurveWithChangingRadius>();
    case AddMotionType::SetPos: return MakeRef<ActorMotion_SetPos>();
    case AddMotionType::Crawl: return MakeRef<ActorMotion_Crawl>();
    case AddMotionType::FollowTargetSimple: return MakeRef<ActorMotion_FollowTargetSimple>();
  }
  return {};
}

}  // namespace

void ActorMotion::InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) {
  Owner = owner;
  Time = 0;
  Ended = false;
  IsActiveAction = motionData.IsActiveAction;
  CanInterrupt = motionData.CanInterrupt;
  InheriteRemainingSpeedWhenMotionEnds = motionData.InheriteRemainingSpeedWhenMotionEnds;
  Tag = motionData.Tag;
}

void ActorMotion::TickFrame(Fp, Fp2&) {}

void ActorMotion::OnRecycle() { Owner = nullptr; }

ActorMotion::Step ActorMotion::Advance(Fp deltaTime, Fp duration) {
  const Fp before = Time;
  Time += deltaTime;
  Ended = Time >= duration;
  if (duration <= Fp::Zero) return {0, 1};
  return {before / duration, MathFp::min(Time / duration, 1)};
}

Fp2 ActorMotion::GetTargetPosByOffset(Ptr<ActorBase> targ, ActorBindPos bindPos, Fp2 offsetByCasterDir,
                                      Fp2 offsetByTargetDir) {
  const auto turned = [](Fp2 offset, Fp dir) { return Fp2(offset.x * dir, offset.y); };
  return targ->GetGlobalPosByBindPosType(bindPos) + turned(offsetByCasterDir, Owner->Owner->DirFp()) +
         turned(offsetByTargetDir, targ->DirFp());
}

void ActorMotion::refreshOriginPos(MotionCurveOrigin origin, ActorBindPos bindPos, Fp2& refOriginPos) {
  if (origin == MotionCurveOrigin::GlobalOrigin) refOriginPos = {};
  if (origin != MotionCurveOrigin::FollowCaster) return;
  if (const Ptr<ActorBase> caster = Owner->Owner->Caster()) refOriginPos = caster->GetGlobalPosByBindPosType(bindPos);
}

const ActorMotionMgr::FrameUpdateResult& ActorMotionMgr::Update(Fp startTime, Fp endTime) {
  m_FrameUpdateRes.Clear();
  const Fp deltaTime = endTime - startTime;
  if (deltaTime <= Fp::Zero) return m_FrameUpdateRes;
  const List<Ref<ActorMotion>> present = MotionList;  // a motion may change the action, which ends others
  for (size_t i = present.size(); i-- > 0;) {
    const Ref<ActorMotion>& motion = present[i];
    if (!MotionList.Contains(motion)) continue;
    ++m_FrameUpdateRes.MotionCount;
    Fp2 move;
    motion->TickFrame(deltaTime, move);
    (motion->IsActiveAction ? m_FrameUpdateRes.DeltaMoveActive : m_FrameUpdateRes.DeltaMovePassive) += move;
    if (!motion->Ended) continue;
    ++m_FrameUpdateRes.JustEndedCount;
    if (motion->InheriteRemainingSpeedWhenMotionEnds) m_FrameUpdateRes.InheritVelocity += move / Fp2(deltaTime);
    if (MotionList.Remove(motion)) ActorMotionFactory::ReleaseMotion(motion);
  }
  m_FrameUpdateRes.MotionRemainCount = MotionList.Count();
  const Fp2 activeRatio = Owner->BuffMgr ? Owner->BuffMgr->BuffAttr.ActiveDeltaMoveRatio : Fp2::one;
  for (const Fp2 move : {m_FrameUpdateRes.DeltaMovePassive, m_FrameUpdateRes.DeltaMoveActive * activeRatio}) {
    if (move != Fp2::zero) Owner->ActorPosition->AddMove(move);
  }
  return m_FrameUpdateRes;
}

Ptr<ActorMotion> ActorMotionMgr::CreateMotion(Ptr<AddMotionData> motionData) {
  if (Owner->Attr->GetResistance(ActorAttrResistance::FixPosition)) return {};
  const ActionContextScope context(Owner);
  const Ref<ActorMotion> motion = ActorMotionFactory::CreateMotion(motionData, this);
  if (motion) MotionList.push_back(motion);
  return motion;
}

void ActorMotionMgr::OnActionChanged() {
  Drop([](const ActorMotion& motion) { return motion.CanInterrupt; });
}

void ActorMotionMgr::Clear() {
  Drop([](const ActorMotion&) { return true; });
  m_FrameUpdateRes.Clear();
  MotionEndFlag = false;
}

void ActorMotionMgr::StopByTag(const std::string& tag) {
  Drop([&](const ActorMotion& motion) { return motion.Tag == tag; });
}

template <class F> void ActorMotionMgr::Drop(F&& isMeant) {
  for (size_t i = MotionList.size(); i-- > 0;) {
    const Ref<ActorMotion> motion = MotionList[i];
    if (!isMeant(*motion)) continue;
    MotionList.RemoveAt(i);
    ActorMotionFactory::ReleaseMotion(motion);
  }
}

const List<Ptr<ActorMotion>>& ActorMotionMgr::FindByTag(const std::string& tag) {
  found.clear();
  for (const Ref<ActorMotion>& motion : MotionList) {
    if (motion->Tag == tag) found.push_back(motion);
  }
  return found;
}

// Measures the speed by a last small step.
bool ActorMotionMgr::StopMotionAndConvertToPhysicalVelocity(Ptr<ActorMotion> motion, Fp2& remainVel) {
  if (!motion || !MotionList.Contains(motion)) return false;
  Fp2 move;
  motion->TickFrame(Fp::Point01, move);
  remainVel = move / Fp2(Fp::Point01);
  const Ref<ActorMotion> held(motion);
  if (MotionList.Remove(held)) ActorMotionFactory::ReleaseMotion(held);
  return true;
}

bool ActorMotionMgr::IsAllMotionEnded() const { return MotionList.empty(); }

Ref<ActorMotion> ActorMotionFactory::CreateMotion(Ptr<AddMotionData> motionData, Ptr<ActorMotionMgr> owner) {
  const Ref<ActorMotion> motion = Make(motionData->MotionType);
  if (motion) motion->InitWithParams(owner, *motionData);
  return motion;
}

void ActorMotionFactory::ReleaseMotion(Ref<ActorMotion> motion) { motion->OnRecycle(); }

void ActorMotionFactory::ClearPools() {}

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
