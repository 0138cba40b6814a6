#pragma once

#include <array>
#include <string>

#include "app/battle/actor/actor_define.h"
#include "app/battle/values.h"
#include "math/physics/raycast_hit2d_warp.h"

namespace zarn {

// What the items of an action have set: some for the frame, some for the action.
class ActionMgrAttr : public Object {
 public:
  Ptr<ActionStartSpeed> StartSpeed;
  Ptr<ActionOverridePhysics> OverridePhysics;
  std::array<Ptr<ActionBehitBox>, ActorDefine::ActorMaxBehitBox> OverrideBehitBoxs;
  int32_t Invincipal = 0;
  Fp Armor;
  float ModelAlpha = 0;  // until the first frame
  Ptr<ActionPlatformMoveLimitConf> PlatformMoveLimitConf;
  Ptr<ActionGrabTimeRange> CurGrab;
  Ptr<ActionInstructionMatch> CurInstructionMatch;
  float ForceModelFrame = 0, ForceModelFrameTimeRemain = 0;  // the animation stands at this time
  RaycastHit2DWarp LastRaycastHitInAction;
  Fp LastRaycastHitInActionTime;  // -1 when there was none
  bool DisableMoveInput = false;
  Fp2 OverrideSelfColBox;

  void ResetAtChangeAction();
  void ResetInFrame();
  void ResetOnInit();
  void SetPlatformMoveConf(Ptr<ActorBase> actor, Ptr<ActionPlatformMoveLimitConf> newConf);
  void SetForceModelFrame(float forceFrame, float forceFrameDur);
  void DebugDump(std::string&) {}
};

}  // namespace zarn
