#pragma once

#include <string>

#include "app/battle/level_script/bll_script_manager.h"
#include "app/battle/map/regions.h"
#include "engine/core/flags.h"
#include "math/physics/physics_utility.h"

namespace zarn {

enum class TriggerRegionActorFactionFlags : int32_t { None = 0, Player = 1, Monster = 4, Neutral = 8, AnyTeamPlayer = 16 };
FLAGS(TriggerRegionActorFactionFlags)
enum class ActorOnGroundStatusType : int32_t { DontCare = 0, OnGround = 1 };

// Tells the level's script who enters and who leaves.
class TriggerRegion : public LogicRegion {
 public:
  UNSAVED bool IsTriggering = false;  // somebody is inside
  TriggerRegionActorFactionFlags DetectTargetFlags = TriggerRegionActorFactionFlags::Player;
  ActorOnGroundStatusType OnGroundStatusType = ActorOnGroundStatusType::DontCare;
  List<std::string> MonsterTags;
  bool DisableOnTrigger = false;
  bool HoldWhenChildBllRunning = false;
  BLLEventCall EnterCallBack, ExitCallBack, InteractCallBack;
  float InteractInterval = 0.5f;
  BLLEventCall ActiveCallBack;
  bool CheckWithCollider = false, IsBehitBoxCheck = false;
  std::string PushToAnimatorParameter;
  Ptr<Animator> TargetAnimator;
  UNSAVED int32_t TriggerEnterCount = 0, TriggerExitCount = 0;
  UNSAVED int32_t pvpID = 0;
  UNSAVED PVPTRType pvpType = PVPTRType::NONE;
  UNSAVED Delegate<void(bool)> OnStateChangedCallBack;

  PROPERTY MapElementType Type() const override { return MapElementType::TriggerRegion; }
  void SetType(MapElementType) override {}
  void LogiclUpdate();  // who is inside
  void ManualUpdate();  // the same in the arena
  void SetPvpData(int32_t id, PVPTRType type);
  virtual bool OnInteractObj(Ptr<InteractableObj> used, Ptr<PlayerObj> player);  // always false
  void ForceTriggerEnterOnce(Ptr<PlayerObj> player);
  PROPERTY bool IsPvpTriggerRegion() const { return pvpType != PVPTRType::NONE; }
};

}  // namespace zarn
