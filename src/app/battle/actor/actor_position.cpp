#include "app/battle/actor/actor_position.h"

#include "app/battle/not_built.h"

namespace zarn {

void ActorPosition::MoveRequest::SetInit(Fp2, Fp, Fp, int32_t) { ThrowNotBuilt("ActorPosition.MoveRequest.SetInit"); }
bool ActorPosition::MoveRequest::Arrived() const {
  NOT_BUILT("ActorPosition.MoveRequest.Arrived");
  return {};
}
void ActorPosition::MoveRequest::RemoveDeltaByNormal(Fp2) {
  ThrowNotBuilt("ActorPosition.MoveRequest.RemoveDeltaByNormal");
}
ActorPosition::ActorPosition(Ptr<ActorBase> owner) : Owner(owner) {}
void ActorPosition::ClearAll() { NOT_BUILT("ActorPosition.ClearAll"); }
void ActorPosition::ClearInterframeStatusCached() { NOT_BUILT("ActorPosition.ClearInterframeStatusCached"); }
void ActorPosition::FrameStart(Fp) { NOT_BUILT("ActorPosition.FrameStart"); }
void ActorPosition::Update(Fp) { NOT_BUILT("ActorPosition.Update"); }
void ActorPosition::FrameEnd(Fp) { NOT_BUILT("ActorPosition.FrameEnd"); }
void ActorPosition::AddMove(Fp2) { ThrowNotBuilt("ActorPosition.AddMove"); }
void ActorPosition::AddVelocity(Fp2) { ThrowNotBuilt("ActorPosition.AddVelocity"); }
void ActorPosition::ForceSetCurrentPhysicsVelocity(Fp2) {
  ThrowNotBuilt("ActorPosition.ForceSetCurrentPhysicsVelocity");
}
void ActorPosition::TeleportForce(Fp2) { ThrowNotBuilt("ActorPosition.TeleportForce"); }
void ActorPosition::ApplyRemainingMoveAccumulated(bool) {
  ThrowNotBuilt("ActorPosition.ApplyRemainingMoveAccumulated");
}
RaycastHit2DWarp ActorPosition::CheckCollideWithNoMove(Fp2, Fp, int32_t, bool) {
  NOT_BUILT("ActorPosition.CheckCollideWithNoMove");
  return {};
}
Fp ActorPosition::LastOnGroundTimeEllaps() const {
  NOT_BUILT("ActorPosition.LastOnGroundTimeEllaps");
  return {};
}
Fp ActorPosition::LastOffGroundTimeEllaps() const {
  NOT_BUILT("ActorPosition.LastOffGroundTimeEllaps");
  return {};
}
Fp2 ActorPosition::Position() const {
  NOT_BUILT("ActorPosition.Position");
  return {};
}

}  // namespace zarn
