/*
 * Carries an actor from one action into the next. ChangeActionByParams first lets ReplaceAction
 * swap the name, then looks for the action, and EnterAction leaves the old one, prewarms the new
 * one and tells the actor. Each attempt is recorded in m_actionChangeLimit, which bounds how many
 * can follow each other in a frame. ActionContextScope makes the owner the current actor while
 * items run, and puts the former one back afterwards.
 */
#include "app/battle/action/action_logic_group.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/action_type_procs.h"
#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_replace_mgr.h"
#include "app/battle/player/player_skill_mgr.h"
#include "engine/core/format.h"
#include "fixed/fp_math.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

constexpr int32_t MostChangesInFrame = 11;
constexpr const char* KnockdownAction = "knockdown";

// Why an action doesn't begin, in the log of who was to do it.
bool Refuse(const Ptr<ActorBase>& actor, const std::string& action, const char* why) {
  // Always false, so that callers can log and refuse in one return statement.
  if (ActorLog* log = ActorLog::Of(actor)) log->Log("Action", Format("{0} doesn't begin: {1}", action, why));
  return false;
}

bool IsCountingDown(const ActorBase& actor, const std::string& actionName) {
  return actor.ActionCountDown && actor.ActionCountDown->GetCountDown(actionName) > Fp::Zero;
}

// What the caster has learnt may give its bullets other actions.
void ReplaceActionOfBullet(BulletObj& bullet, std::string& name) {
  const Ptr<ActorBase> caster = bullet.RootCaster();
  if (!caster || !caster->ReplaceMgr || caster->ReplaceMgr->BulletActionReplace.Count() == 0) return;
  // The key is the pair of action group and name, so the same name can be replaced differently in
  // another group.
  PlayerBulletActionReplace action{.ActionGroup = bullet.ActionGroupID(), .ActionName = name};
  if (caster->ReplaceMgr->BulletActionReplace.TryReplace(action)) name = action.ActionName;
}

}  // namespace

void ActionMgr::Animate() const {
  const Ptr<ActorVisualBase> renderer = Owner->Renderer();
  if (!CurrentAction || !renderer) return;
  // Works on a copy of the name, because the action is shared and the replacement holds for this
  // actor alone.
  std::string animation = CurrentAction->Animate;
  if (Owner->ReplaceMgr) Owner->ReplaceMgr->AnimateReplace.TryReplace(animation);
  renderer->SetCurrentAnimation(animation);
}

bool ActionMgr::ChangeAction(const std::string& name) { return !name.empty() && ChangeActionByParams({.Name = name}); }

bool ActionMgr::ChangeToSkillByActionName(const std::string& name, int32_t skGroupReq, int32_t skcheck) {
  FSP_TRACK(2552, skGroupReq, skcheck);
  const Ptr<PlayerObj> player = Owner->AsPlayer();
  // Only a player goes through its skill manager. For other actors skGroupReq and skcheck have no
  // effect.
  return player ? player->SkillMgr->ChangeSkillByActionName(name, skGroupReq, skcheck) : ChangeAction(name);
}

// Asks without changing anything, and takes the name as given, before replacements. Near death the
// answer is no for every name, although ChangeActionByParams still lets some actions in.
bool ActionMgr::CheckCanChangeToAction(const std::string& name) const {
  FSP_TRACK(2551);
  return !Owner->nearDeath && !IsCountingDown(*Owner, name);
}

// The params are a copy, so the replaced name is the one that all later steps see, including
// LastActionChangeParams. Reaching the destroy action only notifies the actor and returns false,
// because no action is entered.
bool ActionMgr::ChangeActionByParams(ActionChangeParams params) {
  FSP_TRACK(2550, params.StartVelocity, params.StartingTime);
  if (!ReplaceAction(params.Name)) return false;
  if (params.Name == ActorDefine::DefaultDestroyActionName) {
    Owner->OnActionChangeToDestroy();
    return false;
  }
  const Ptr<GameActionLogic> action = FindActionToEnter(params.Name);
  if (!action) return false;
  if (!Owner->nearDeath) return EnterAction(action, params);

  // Near death, stand and run become knockdown by way of a whole new change, which takes another
  // place in the limit for the frame.
  if (params.Name == "stand" || params.Name == "run") return ChangeAction(KnockdownAction);
  if (!ActorDefine::IsAttackState(action->ActionType) && !ActorDefine::IsIdleState(action->ActionType)) {
    return EnterAction(action, params);
  }
  // Other attack and idle actions are refused, and knockdown is entered in their place. It is
  // looked up with FindAction, so a countdown on it can't hold it back.
  Refuse(Owner, params.Name, "the actor is near death");
  const Ptr<GameActionLogic> knockdown = FindAction(KnockdownAction);
  return knockdown && EnterAction(knockdown, params);
}

bool ActionMgr::ReplaceAction(std::string& name) {
  if (!m_ActionGroup || m_ActionGroup->Actions().empty()) return Refuse(Owner, name, "there are no actions");
  // Actions that lead to each other in circles end here.
  if (m_actionChangeLimit.Count() >= MostChangesInFrame) return Refuse(Owner, name, "too many changes in one frame");
  // Recorded before any replacement, so the list holds the names that were asked for.
  m_actionChangeLimit.push_back(name);
  if (Owner->ReplaceMgr && !Owner->nearDeath) Owner->ReplaceMgr->ActionReplace.TryReplace(name);
  if (const Ptr<BulletObj> bullet = Owner->AsBullet()) ReplaceActionOfBullet(*bullet, name);
  return true;
}

Ptr<GameActionLogic> ActionMgr::FindActionToEnter(const std::string& name) const {
  if (!IsCountingDown(*Owner, name)) return FindAction(name);
  Refuse(Owner, name, "it cools down");
  return nullptr;
}

Ptr<GameActionLogic> ActionMgr::FindAction(const std::string& name) const {
  const Ptr<GameActionLogic> action = m_ActionGroup ? m_ActionGroup->FindAction(name) : nullptr;
  if (ActorLog* log = action ? nullptr : ActorLog::Of(Owner)) {
    log->Log({}, "Cant find new action: " + name + ", cur action is: " + CurrentActionName());
  }
  return action;
}

// Items and hooks may change the action again meanwhile: what follows them speaks of the action that is then
// the current one.
bool ActionMgr::EnterAction(Ptr<GameActionLogic> action, const ActionChangeParams& params) {
  // Both fixes are left out only when PreDir and PreRunAnim are set and the actor goes to its
  // default stand action.
  if (!(Owner->PreDir && Owner->PreRunAnim && params.Name == DefaultStandAction)) {
    Owner->FixPreDir();
    Owner->FixPreAnim();
  }
  const Ptr<GameActionLogic> left = CurrentAction;
  LastAction = left;
  FromAction = CurrentActionName();
  LastActionChangeParams = params;
  bool isPrewarmed = false;
  {
    const ActionContextScope context(Owner);
    if (left) {
      // What it does then may change the action. That doesn't interrupt it once more.
      const bool isInterrupted = Time < left->TotalDuration && std::exchange(m_interrupted, left) != left;
      if (isInterrupted) ActionRunner.ActionInterrupted(left);
      m_interrupted = nullptr;
      Owner->OnActionExit(left);
      CurrentAction = nullptr;
    }
    Attr.ResetAtChangeAction();
    CurrentAction = action;
    // Entering an action of the same name again lets its sound play on.
    if (left && left->Name != action->Name) StopAudio(left);
    ActionTypeSpecific = ActionTypeSpecificProcListHolder::Get(action->ActionType);
    Time = params.StartingTime;
    // Counts entries, not different actions, so coming into the same action again also gives a new
    // id.
    ++ActionChangeAutoId;
    Animate();
    EffectRotateUpdate();
    Owner->SetRendererRotation(action->AnimationRotate);
    isPrewarmed = ActionRunner.PrewarmByTime_BeforeActionChange(action, Time);
  }
  // The items may already have brought in another action. The velocity and the hooks below belong
  // to the one asked for and mustn't be put on top of it.
  if (!isPrewarmed) return false;

  // Animate has only chosen the animation; an action that starts partway in has to move it to the
  // same time.
  if (Time > Fp::Zero) {
    if (const Ptr<ActorVisualBase> renderer = Owner->Renderer()) {
      renderer->SetAnimationTime(PvpDefine::GetFloatSafe(Time));
    }
  }
  // Added to the velocity the actor has, not set in its place.
  Owner->ActorPosition->AddVelocity(params.StartVelocity);
  ActionTypeSpecific->OnActionStarted(this);
  Owner->OnActionChanged(LastAction, CurrentAction);
  ActionRunner.PrewarmByTime_AfterActionChange(CurrentAction, Time);
  m_ActionChangedFresh = true;
  return true;
}

bool ActionMgr::ForceExecuteActionPrewarm(const std::string& actionName) {
  FSP_TRACK(2549);
  std::string name = actionName;
  if (!ReplaceAction(name)) return false;
  const Ptr<GameActionLogic> action = FindActionToEnter(name);
  if (!action) return false;
  const ActionContextScope context(Owner);
  return ActionRunner.ForceExecutePrewarmWithNoActionChange(action);
}

void ActionMgr::CopyStateFrom(Ptr<ActionMgr> src) {
  FSP_TRACK(2548);
  static constexpr Fp MostDelay = Fp::Point05;
  const std::string name = src->CurrentActionName();
  const Fp time = src->ActionRunner.CurrentTime(), ownTime = ActionRunner.CurrentTime();
  if (name != CurrentActionName()) {
    // Clears the countdown first, since FindActionToEnter would otherwise refuse the action that
    // the source is already in.
    Owner->ActionCountDown->SetCountDown(name, Fp::Zero);
    ChangeActionByParams({.Name = name, .StartingTime = time});
  } else if (MathFp::abs(time - ownTime) > MostDelay) {
    // Small differences are left alone. With this runner at 1.00, a source at 1.04 changes
    // nothing, while one at 1.10 plays the items between 1.00 and 1.10 in a single update.
    ActionRunner.ActionUpdate(CurrentAction, ownTime, time);
  }
}

}  // namespace zarn
