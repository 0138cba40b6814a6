#include "app/battle/actor/motion/curve_motions.h"

#include "app/battle/not_built.h"

namespace zarn {

void ActorMotion_Curve::InitWithParams(Ptr<ActorMotionMgr>, const AddMotionData&) {
  ThrowNotBuilt("ActorMotion_Curve.InitWithParams");
}
void ActorMotion_Curve::TickFrame(Fp, Fp2&) { NOT_BUILT("ActorMotion_Curve.TickFrame"); }
void ActorMotion_Curve::OnRecycle() { NOT_BUILT("ActorMotion_Curve.OnRecycle"); }

void ActorMotion_CircleCurve::InitWithParams(Ptr<ActorMotionMgr>, const AddMotionData&) {
  ThrowNotBuilt("ActorMotion_CircleCurve.InitWithParams");
}
void ActorMotion_CircleCurve::TickFrame(Fp, Fp2&) { NOT_BUILT("ActorMotion_CircleCurve.TickFrame"); }
Fp2 ActorMotion_CircleCurve::deltaByTime(Fp) const {
  NOT_BUILT("ActorMotion_CircleCurve.deltaByTime");
  return {};
}

void ActorMotion_CircleCurveWithChangingRadius::InitWithParams(Ptr<ActorMotionMgr>, const AddMotionData&) {
  ThrowNotBuilt("ActorMotion_CircleCurveWithChangingRadius.InitWithParams");
}
void ActorMotion_CircleCurveWithChangingRadius::TickFrame(Fp, Fp2&) {
  NOT_BUILT("ActorMotion_CircleCurveWithChangingRadius.TickFrame");
}
void ActorMotion_CircleCurveWithChangingRadius::OnRecycle() {
  NOT_BUILT("ActorMotion_CircleCurveWithChangingRadius.OnRecycle");
}
Fp2 ActorMotion_CircleCurveWithChangingRadius::deltaByTime(Fp) const {
  NOT_BUILT("ActorMotion_CircleCurveWithChangingRadius.deltaByTime");
  return {};
}

void ActorMotion_Crawl::InitWithParams(Ptr<ActorMotionMgr>, const AddMotionData&) {
  ThrowNotBuilt("ActorMotion_Crawl.InitWithParams");
}
void ActorMotion_Crawl::TickFrame(Fp, Fp2&) { NOT_BUILT("ActorMotion_Crawl.TickFrame"); }

}  // namespace zarn
