#pragma once

#include <string>

#include "app/battle/action/action_logic_runner.h"
#include "app/battle/action/action_mgr_attr.h"
#include "engine/core/list.h"
#include "fixed/delta_time_and_scale.h"

namespace zarn {

// Which action an actor is in, and how it comes into the next one.
class ActionMgr : public Object {
 public:
  Ptr<ActorBase> Owner;
  Own<ActionLogicGroup> m_ActionGroup;  // a copy of the actor's own, with the same actions
  ActionChangeParams LastActionChangeParams;
  Ptr<GameActionLogic> CurrentAction, LastAction;
  Ptr<ActionTypeSpecificProc_Base> ActionTypeSpecific;
  ActionLogicRunner ActionRunner;
  ActionMgrAttr Attr;
  std::string FromAction;
  Fp Time;  // in the action
  int32_t ActionChangeAutoId = 0;
  std::string DefaultStandAction = "stand";
  std::string DefaultRunStartAction = "runStart", DefaultRunAction = "run", DefaultRunBreakAction = "runBrake";
  std::string DefaultRunTurnAction;
  std::string DefaultDropAction = "drop", DefaultDropEndAction = "dropend", DefaultDropEndHighAction = "dropend3";
  std::string DefaultSquatAction = "squat", DefaultSquatToStandAction = "squat_to_stand";
  List<std::string> m_actionChangeLimit;  // tried in this frame
  List<Ptr<GameActionLogic>> m_HitBackActions;
  bool m_HitBackActionsCacheInited = false, m_ActionChangedFresh = false;
  ActorMovementInterruptable MovementInterruptable = ActorMovementInterruptable::None;
  ActionMgrSkipLogicModule SkipActionLogics = ActionMgrSkipLogicModule::None;
  bool SkipPlatformContinuityCheck = false;
  Fp m_lastEffectRotateDir;

  explicit ActionMgr(Ptr<ActorBase> owner);
  ~ActionMgr() override;
  void ResetOnInit();
  void InitActionGroup(Ptr<ActionLogicGroup> actionGroup);
  void Release();
  PROPERTY Ptr<ActionLogicGroup> ActionGroup() const;

  // False when the change is refused; the actor then stays in its action.
  bool ChangeAction(const std::string& name);
  bool ChangeActionByParams(ActionChangeParams actionParams);
  bool ChangeToSkillByActionName(const std::string& name, int32_t skGroupReq, int32_t skcheck);
  bool CheckCanChangeToAction(const std::string& name) const;
  bool ForceExecuteActionPrewarm(const std::string& actionName);
  void CopyStateFrom(Ptr<ActionMgr> src);

  void Update(DeltaTimeAndScale dt);
  HIDDEN void Animate() const;  // its view begins with what the current action looks like
  void EffectRotateUpdate();
  bool OnBattleDamageHitCalcStage(Ptr<ActorHitResult> hitRes, PlayerHitResultCalcStage calcStage);
  void NotifyActorCollision(RaycastHit2DWarp rcHit);
  void ExternalStopAudioAndEffect(bool last);

  PROPERTY std::string CurrentActionName() const;
  PROPERTY ActionType CurrentActionType() const;
  PROPERTY Fp CurrentActionDuration() const;
  PROPERTY std::string CurrentDeadAction() const;
  Fp GetActionDuration(const std::string& actionName) const;
  Fp GetActionSpontaneousDuration(const std::string& actionName) const;
  Fp GetCurveValue(const std::string& name, Fp nullDefault) const;
  Fp GetCurveValue(const std::string& name, Fp time, Fp nullDefault) const;
  Ptr<GameActionLogic> GetRandomHitBackAction();

  bool SetActorDirByInputDir(Ptr<IInput> input);
  bool SetActorDirByInputDirReverse(Ptr<IInput> input);
  bool DeltaMoveByInput(Fp2 inputDir, Fp2 moveSpeed, Fp deltaTime);
  void SetTime(float time);
  void DebugDump(std::string&) {}

 private:
  Ptr<GameActionLogic> m_interrupted;  // while it is

  void ResetDefaultActions();  // those that a new group brings back

  bool ReplaceAction(std::string& name);  // false when the action can't be tried at all
  Ptr<GameActionLogic> FindActionToEnter(const std::string& name) const;
  Ptr<GameActionLogic> FindAction(const std::string& name) const;  // logged when there is none
  bool EnterAction(Ptr<GameActionLogic> action, const ActionChangeParams& params);

  bool EndAction(Fp dt, Fp startTime);
  void KeepOnPlatform(Fp2 from);
  void PlayAudio(float from, float to);
  void StopAudio(Ptr<GameActionLogic> action);
};

}  // namespace zarn
