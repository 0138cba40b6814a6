/*
 * Resets and sets the values that the items of an action leave on the actor, grouped by how long
 * they last. ResetInFrame clears those that items have to set again in each frame,
 * ResetAtChangeAction those that end with the action, and ResetOnInit takes in the frame values
 * and some of the others. A new field has to join the reset that fits its lifetime, or it outlives
 * the item that set it.
 */
#include "app/battle/action/action_mgr_attr.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_position.h"

namespace zarn {
namespace {

void ResetWhatFramesSet(ActionMgrAttr& attr) {
  attr.Invincipal = 0;
  attr.Armor = Fp::Zero;
  attr.ModelAlpha = 1;
  attr.OverrideBehitBoxs = {};
  attr.CurGrab = nullptr;
  attr.CurInstructionMatch = nullptr;
  attr.DisableMoveInput = false;
}

}  // namespace

void ActionMgrAttr::ResetAtChangeAction() {
  FSP_TRACK(2557);
  StartSpeed = nullptr;
  PlatformMoveLimitConf = nullptr;
  ForceModelFrameTimeRemain = 0;
  LastRaycastHitInAction.Reset();
  // Zero would be a valid time in the action, so -1 stands for no hit.
  LastRaycastHitInActionTime = -1;
}

void ActionMgrAttr::ResetInFrame() {
  FSP_TRACK(2556);
  ResetWhatFramesSet(*this);
  OverrideSelfColBox = Fp2::zero;
}

void ActionMgrAttr::ResetOnInit() {
  FSP_TRACK(2555);
  ResetWhatFramesSet(*this);
  StartSpeed = nullptr;
  OverridePhysics = nullptr;
  PlatformMoveLimitConf = nullptr;
  ForceModelFrame = ForceModelFrameTimeRemain = 0;
}

void ActionMgrAttr::SetPlatformMoveConf(Ptr<ActorBase> actor, Ptr<ActionPlatformMoveLimitConf> newConf) {
  FSP_TRACK(2554, actor->LimitAudioEvent, actor->PlayerIDForFS64, actor->GrassID, actor->UniqueId);
  // An actor that is off the ground, or that skips the continuity check, gets no limit. The null
  // also takes away one set earlier in the action.
  const bool isFree = actor->ActorPosition->IsOffGround || actor->ActionMgr->SkipPlatformContinuityCheck;
  PlatformMoveLimitConf = isFree ? nullptr : newConf;
}

void ActionMgrAttr::SetForceModelFrame(float forceFrame, float forceFrameDur) {
  FSP_TRACK(2553, forceFrame, forceFrameDur);
  ForceModelFrame = forceFrame;
  ForceModelFrameTimeRemain = forceFrameDur;
}

}  // namespace zarn
