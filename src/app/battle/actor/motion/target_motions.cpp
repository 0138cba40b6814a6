#include "app/battle/actor/motion/target_motions.h"

#include "app/battle/not_built.h"

namespace zarn {

void ParabolaMotion::TickFrame(Fp, Fp2&) { NOT_BUILT("ParabolaMotion.TickFrame"); }
Fp2 ParabolaMotion::getPosByTimeR(Fp) const {
  NOT_BUILT("ParabolaMotion.getPosByTimeR");
  return {};
}

void ActorMotion_ParabFix::InitWithParams(Ptr<ActorMotionMgr>, const AddMotionData&) {
  ThrowNotBuilt("ActorMotion_ParabFix.InitWithParams");
}

void ActorMotion_ParabTarget::InitWithParams(Ptr<ActorMotionMgr>, const AddMotionData&) {
  ThrowNotBuilt("ActorMotion_ParabTarget.InitWithParams");
}

void ActorMotion_ParabFree::InitWithParams(Ptr<ActorMotionMgr>, const AddMotionData&) {
  ThrowNotBuilt("ActorMotion_ParabFree.InitWithParams");
}
void ActorMotion_ParabFree::TickFrame(Fp, Fp2&) { NOT_BUILT("ActorMotion_ParabFree.TickFrame"); }
void ActorMotion_ParabFree::_UpdateSpeed(Fp) { ThrowNotBuilt("ActorMotion_ParabFree._UpdateSpeed"); }

void ActorMotion_TeleportToTarget::InitWithParams(Ptr<ActorMotionMgr>, const AddMotionData&) {
  ThrowNotBuilt("ActorMotion_TeleportToTarget.InitWithParams");
}
void ActorMotion_TeleportToTarget::TickFrame(Fp, Fp2&) { NOT_BUILT("ActorMotion_TeleportToTarget.TickFrame"); }

void ActorMotion_FollowTarget::InitWithParams(Ptr<ActorMotionMgr>, const AddMotionData&) {
  ThrowNotBuilt("ActorMotion_FollowTarget.InitWithParams");
}
void ActorMotion_FollowTarget::TickFrame(Fp, Fp2&) { NOT_BUILT("ActorMotion_FollowTarget.TickFrame"); }
void ActorMotion_FollowTarget::OnRecycle() { NOT_BUILT("ActorMotion_FollowTarget.OnRecycle"); }

void ActorMotion_FollowTargetSimple::InitWithParams(Ptr<ActorMotionMgr>, const AddMotionData&) {
  ThrowNotBuilt("ActorMotion_FollowTargetSimple.InitWithParams");
}
void ActorMotion_FollowTargetSimple::TickFrame(Fp, Fp2&) { NOT_BUILT("ActorMotion_FollowTargetSimple.TickFrame"); }
void ActorMotion_FollowTargetSimple::OnRecycle() { NOT_BUILT("ActorMotion_FollowTargetSimple.OnRecycle"); }

void TrackingMotion::OnRecycle() { NOT_BUILT("TrackingMotion.OnRecycle"); }
bool TrackingMotion::refreshTargPos() {
  NOT_BUILT("TrackingMotion.refreshTargPos");
  return {};
}

void ActorMotion_TrackTarget::InitWithParams(Ptr<ActorMotionMgr>, const AddMotionData&) {
  ThrowNotBuilt("ActorMotion_TrackTarget.InitWithParams");
}
void ActorMotion_TrackTarget::TickFrame(Fp, Fp2&) { NOT_BUILT("ActorMotion_TrackTarget.TickFrame"); }

void ActorMotion_TrackWithMomentum::InitWithParams(Ptr<ActorMotionMgr>, const AddMotionData&) {
  ThrowNotBuilt("ActorMotion_TrackWithMomentum.InitWithParams");
}
void ActorMotion_TrackWithMomentum::TickFrame(Fp, Fp2&) { NOT_BUILT("ActorMotion_TrackWithMomentum.TickFrame"); }

}  // namespace zarn
