#pragma once

#include <string>

#include "app/battle/level_script/bll_script_manager.h"
#include "app/battle/map/interactable_obj.h"
#include "app/battle/map/regions.h"
#include "engine/core/event.h"
#include "engine/core/flags.h"
#include "math/physics/physics_utility.h"

namespace zarn {

enum class TriggerRegionActorFactionFlags : int32_t { None = 0, Player = 1, Monster = 4, Neutral = 8, AnyTeamPlayer = 16 };
FLAGS(TriggerRegionActorFactionFlags)
enum class ActorOnGroundStatusType : int32_t { DontCare = 0, OnGround = 1 };

// Watches who enters and who leaves, and tells the level's script. `Player` alone means the local one, or the whole team
// where several play together; `AnyTeamPlayer` each of them; everything else all actors of these factions.
class TriggerRegion : public LogicRegion, public IAnimatedRegion {
 public:
  UNSAVED bool IsTriggering = false;  // somebody is inside
  TriggerRegionActorFactionFlags DetectTargetFlags = TriggerRegionActorFactionFlags::Player;
  ActorOnGroundStatusType OnGroundStatusType = ActorOnGroundStatusType::DontCare;
  List<std::string> MonsterTags;         // one of them is needed
  bool DisableOnTrigger = false;         // once is enough
  bool HoldWhenChildBllRunning = false;  // it looks again when the list that it started is over
  BLLEventCall EnterCallBack, ExitCallBack, InteractCallBack;
  float InteractInterval = 0.5f;
  BLLEventCall ActiveCallBack;
  bool CheckWithCollider = false, IsBehitBoxCheck = false;
  std::string PushToAnimatorParameter;   // 1 while somebody is inside
  Ptr<Animator> TargetAnimator;
  UNSAVED int32_t TriggerEnterCount = 0, TriggerExitCount = 0;
  UNSAVED int32_t pvpID = 0;
  UNSAVED PVPTRType pvpType = PVPTRType::NONE;
  Event<bool> OnStateChangedCallBack;    // entered, or left

  PROPERTY MapElementType Type() const override { return MapElementType::TriggerRegion; }
  void SetType(MapElementType) override {}
  void LogiclUpdate();  // who is inside
  void ManualUpdate();  // the same in the arena
  void SetPvpData(int32_t id, PVPTRType type);
  virtual bool OnInteractObj(Ptr<InteractableObj> used, Ptr<PlayerObj> player);  // always false
  void ForceTriggerEnterOnce(Ptr<PlayerObj> player);
  void PvpScriptCall(const std::string& func, Ptr<PlayerObj> player, Ptr<Object> caller, const std::string& params);
  PROPERTY bool IsPvpTriggerRegion() const { return pvpType != PVPTRType::NONE; }
  PROPERTY bool IsPvpGrass() const { return pvpType == PVPTRType::GRASS; }
  PROPERTY bool IsPvpCs() const { return pvpType == PVPTRType::CS; }
  HIDDEN bool& LogicActive() override { return LogicActiveState; }

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  void Update() override;
  void TellThatItIsActive();

  void WatchLocalPlayer();
  void WatchEach(bool (TriggerRegion::*isMeant)(PlayerObj& player) const);
  void WatchWholeTeam();
  bool IsOfTeam(PlayerObj& player) const;
  bool IsOfFlags(PlayerObj& player) const;
  bool IsInside(PlayerObj& player) const;
  void ForgetInvalidOnes();
  void NotifyEnter(Ptr<PlayerObj> player);
  void NotifyExit(Ptr<PlayerObj> player);
  void Run(const BLLEventCall& call, Ptr<PlayerObj> player);
  void ShowState(bool isEntered);
  void Leave();
  std::string TipOfInteraction() const;
  void SetUpInteraction();

  UNSAVED List<Ptr<PlayerObj>> m_PlList;  // who is inside
  Ptr<Collider2D> m_ColliderCached;
  Ptr<BLLInstructionComp> m_curRunningChildBll;
  RectFp m_watched;       // where, in this step
  bool m_isNew = false;      // until the first frame
  bool m_isLeaving = false;  // until its list is over
};

// Leads elsewhere. The scripts know where to.
class Teleporter : public InteractableObj {
 public:
  std::string Scene, Stage, Target;
};

}  // namespace zarn
