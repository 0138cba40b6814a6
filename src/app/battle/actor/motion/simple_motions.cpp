#include "app/battle/actor/motion/simple_motions.h"

#include "app/battle/not_built.h"

namespace zarn {

void ActorMotion_Immediate::InitWithParams(Ptr<ActorMotionMgr>, const AddMotionData&) {
  ThrowNotBuilt("ActorMotion_Immediate.InitWithParams");
}
void ActorMotion_Immediate::TickFrame(Fp, Fp2&) { NOT_BUILT("ActorMotion_Immediate.TickFrame"); }

void ActorMotion_SetPos::InitWithParams(Ptr<ActorMotionMgr>, const AddMotionData&) {
  ThrowNotBuilt("ActorMotion_SetPos.InitWithParams");
}
void ActorMotion_SetPos::TickFrame(Fp, Fp2&) { NOT_BUILT("ActorMotion_SetPos.TickFrame"); }

void ActorMotion_Linear::InitWithParams(Ptr<ActorMotionMgr>, const AddMotionData&) {
  ThrowNotBuilt("ActorMotion_Linear.InitWithParams");
}
void ActorMotion_Linear::TickFrame(Fp, Fp2&) { NOT_BUILT("ActorMotion_Linear.TickFrame"); }

void ActorMotion_Ease::InitWithParams(Ptr<ActorMotionMgr>, const AddMotionData&) {
  ThrowNotBuilt("ActorMotion_Ease.InitWithParams");
}
void ActorMotion_Ease::TickFrame(Fp, Fp2&) { NOT_BUILT("ActorMotion_Ease.TickFrame"); }

void ActorMotion_Shake::InitWithParams(Ptr<ActorMotionMgr>, const AddMotionData&) {
  ThrowNotBuilt("ActorMotion_Shake.InitWithParams");
}
void ActorMotion_Shake::TickFrame(Fp, Fp2&) { NOT_BUILT("ActorMotion_Shake.TickFrame"); }

}  // namespace zarn
