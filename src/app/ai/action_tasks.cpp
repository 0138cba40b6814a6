/*
 * Holds behaviour tree tasks that act on the tree's actor. The switches test whether a new action
 * is allowed, turn the actor, change the action and then wait in OnUpdate until it is over. They
 * share the actor's ActionCountDown, keyed by action name, with the tasks that set and check
 * cooldowns. The deeds do their work in one call of Do and return whether it succeeded, and the
 * script tasks take their outcome from what the script answers.
 */
#include "app/ai/action_tasks.h"

#include "app/ai/ai_utils.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attack_box_manager.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_ai.h"
#include "app/battle/player/player_obj.h"
#include "engine/script/script_env.h"
#include "host/script/js_manager.h"
#include "math/physics/physics_utility.h"
#include "math/physics/raycast_hit2d_warp.h"
#include "math/trace/fsp_debuger.h"

namespace zarn::GamePlay::AINodes {

// ---- Changes of actions

void AISwitch::Refuse(const PlayerObj& owner, const std::string& action, const char* reason) {
  if (owner.Logger) Log(owner, "切换到" + action + reason);
  EndAction(false);
}

void AISwitch::ChangeTo(const Ptr<PlayerObj>& owner, const std::string& action, const char* logged) {
  if (owner->Logger) Log(*owner, logged + action);
  const std::string name = action;  // the change may end the tree
  // Read before the change for the same reason: after ChangeAction only locals are used, not the
  // parameters of this task.
  const Fp cooldown = CDDuration.Get();
  owner->ActionMgr->ChangeAction(name);
  // Starts only after a change was made, so a refused switch costs no cooldown. A duration of 0
  // leaves a running one as it is.
  if (cooldown > Fp::Zero) owner->ActionCountDown->SetCountDown(name, cooldown);
}

void AISwitch::FaceTarget(const Ptr<PlayerObj>& owner) {
  const Ptr<ActorBase> target = owner->TargetMgr ? owner->TargetMgr->GetDefaultTarget() : nullptr;
  if (!target) return;
  const Fp way = target->PositionFp().x - owner->PositionFp().x;
  // With the target at x = 3 and the owner at x = 5, way is -2 and the owner turns to the negative
  // side. At equal x it keeps its direction.
  if (way != Fp::Zero) owner->SetDirFp(MathFp::sign(way));
}

void AISwitch::EndWhenDone(bool isDone) {
  const Ptr<PlayerObj> owner = Owner();
  if (!owner) EndAction(false);
  else if (isDone || ActorDefine::IsPassiveState(owner->ActionMgr->CurrentActionType())) EndAction();
}

void AITimedSwitch::Begin(const Ptr<PlayerObj>& owner, const std::string& action) {
  const ActionType type = owner->ActionMgr->CurrentActionType();
  const bool isForced = Force.Get() != 0;
  // Stun comes before any look at isForced, so Force can't break it. Force lifts only the next two
  // checks, and the cooldown below holds for forced switches too.
  if (owner->BuffMgr && owner->BuffMgr->BuffAttr.Stun) return Refuse(*owner, action, "失败,眩晕中");
  if (!isForced && ActorDefine::IsPassiveState(type)) return Refuse(*owner, action, "失败,被动");
  if (!isForced && type == ActionType::Drop) return Refuse(*owner, action, "失败,Drop");
  if (owner->ActionCountDown->GetCountDown(action) > Fp::Zero) return Refuse(*owner, action, "失败,CD");
  if (!NoTurnToTarget.Get()) FaceTarget(owner);
  ChangeTo(owner, action, "ChangeAction ");
}

void AITimedSwitch::OnUpdate() {
  FSP_TRACK(477);
  const Ptr<PlayerObj> owner = Owner();
  const Fp most = TimeOut.Get();
  // A TimeOut above 0 is the only measure: at 2, the task goes on to 2 seconds even if the actor
  // is idle after 1. At 0 it waits for the idle state. A lost owner gives false here, and
  // EndWhenDone then fails the task.
  EndWhenDone(most > Fp::Zero ? elapsedTime >= most
                              : owner && ActorDefine::IsIdleState(owner->ActionMgr->CurrentActionType()));
}

void Action::OnExecute() {
  FSP_TRACK(478);
  const Ptr<PlayerObj> owner = Owner();
  // The roll comes before anything is touched, so giving up leaves action, direction and cooldown
  // as they were.
  if (!owner || AIUtils::Probability(StopProb.Get())) return EndAction(false);
  Begin(owner, NextAction.Get());
}

void DefaultAttackActionBasedOnId::OnExecute() {
  FSP_TRACK(479);
  const Ptr<PlayerObj> owner = Owner();
  if (!owner || AIUtils::Probability(StopProb.Get())) return EndAction(false);
  const Ptr<ActorIdAttackActionNamesAsset> asset = ActorIdAttackActionNamesAsset::GetAsset();
  const List<std::string>* names = asset ? asset->GetAttackActionNames(owner->BaseID()) : nullptr;
  // A missing asset, an unknown actor and an empty list all end as failure, which also keeps the
  // index below from reading an empty list.
  if (names == nullptr || names->empty()) {
    Log(*owner, "切换到攻击动作失败,没有找到攻击动作");
    return EndAction(false);
  }
  const int32_t index = RandomSelect.Get() ? BattleUtils::RandomRangeInt(0, names->Count()) : 0;
  // The pick is final: if this attack is still on cooldown, Begin refuses and the task fails
  // without trying another name.
  Begin(owner, (*names)[static_cast<size_t>(index)]);
}

void TeleportAction::OnExecute() {
  FSP_TRACK(480);
  const Ptr<PlayerObj> owner = Owner();
  const Ptr<ActorBase> found = owner && owner->TargetMgr ? owner->TargetMgr->GetDefaultTarget() : nullptr;
  const Ptr<PlayerObj> target = found ? found->AsPlayer() : nullptr;
  // Only a target that is itself a PlayerObj will do. Any other fails the task, just as having no
  // target does.
  if (!target || AIUtils::Probability(StopProb.Get())) return EndAction(false);
  const std::string& action = NextAction.Get();
  if (owner->BuffMgr && owner->BuffMgr->BuffAttr.Stun) return Refuse(*owner, action, "失败,眩晕");
  if (Force.Get() == 0 && ActorDefine::IsPassiveState(owner->ActionMgr->CurrentActionType())) {
    return Refuse(*owner, action, "失败,被动");
  }
  // The cooldown is asked for only if this task would set one. With CDDuration at 0, one that
  // another task started under this name doesn't stop the teleport.
  if (CDDuration.Get() > Fp::Zero && owner->ActionCountDown->GetCountDown(action) > Fp::Zero) return EndAction(false);
  Teleport(*owner, *target);
  // Turning has to follow the move, since the actor may now stand on the other side of its target.
  FaceTarget(owner);
  ChangeTo(owner, action, "ChangeAction");
}

void TeleportAction::Teleport(PlayerObj& owner, const ActorBase& target) const {
  Fp2 place = target.PositionFp();
  if (UseGroundSnap.Get()) place = BattleUtils::SnapToGroundSimple(place, GroundSnapHeight.Get());
  // With UseCasterRefOffset, an owner at x = 0, a target at x = 10 and an offset of 2, side is 1
  // and the goal is x = 12, beyond the target. An owner at x = 20 gives -1 and x = 8. Without it,
  // the target's direction decides.
  const Fp side = UseCasterRefOffset.Get() ? MathFp::sign(place.x - owner.PositionFp().x) : target.DirFp();
  const Fp2 offset = {TargetOffset.Get().x * side, TargetOffset.Get().y};
  const Fp length = MathFp::length(offset);
  // An offset this short has no usable direction, and dividing by its length could mean dividing
  // by zero. The owner goes straight to the place, with no test for walls.
  if (length < Fp::Point01) return owner.SetPositionFp(place);
  constexpr Fp margin = ActorDefine::ActorCharactorControllerGenericMargin;
  const Fp2 direction = {offset.x / length, offset.y / length};
  // The box is cast around its middle while a position marks its lower edge, hence half the height
  // on top.
  const Fp2 centre = {place.x, place.y + owner.SceneCollideSize.y * Fp::Point5};
  using Layer = LayerHelper::LayerMaskEx;
  const RaycastHit2DWarp wall =
      PhysicsUtility::BoxCast(centre, owner.SceneCollideSize, 0, direction, length + margin, Layer::Solid | Layer::AirWall);
  // The cast reaches one margin past the goal, so a wall just behind it is noticed too. With a
  // length of 3 and a wall at 2, the owner stops one margin short of 2. With no wall it goes the
  // full 3.
  const Fp way = wall ? wall.distance - margin : length;
  owner.SetPositionFp({place.x + direction.x * way, place.y + direction.y * way});
}

void TeleportAction::OnUpdate() {
  FSP_TRACK(481);
  const Ptr<PlayerObj> owner = Owner();
  EndWhenDone(owner && ActorDefine::IsIdleState(owner->ActionMgr->CurrentActionType()));
}

// ---- Done at once

bool AddBuff::Do(const Ptr<PlayerObj>& owner) {
  FSP_TRACK(482, owner->UniqueId);
  owner->BuffMgr->AddBuff(Idx.Get(), Duration.Get(), Str.Get(), Stack.Get(), owner);
  return true;
}

bool RemoveBuff::Do(const Ptr<PlayerObj>& owner) {
  FSP_TRACK(483, owner->UniqueId);
  const std::string& id = Idx.Get();
  const Ptr<Buff> buff = owner->BuffMgr->Find(id);
  // A buff that isn't there counts as removed, so the task succeeds.
  if (!buff) return true;
  // Five layers less a Stack of 2 leave 3, which are passed on. If none would be left, as with the
  // default of 9999 on a smaller stack, the buff goes entirely.
  const int32_t rest = buff->Stack() - Stack.Get();
  if (rest > 0) owner->BuffMgr->ChangeBuffStack(id, rest);
  else owner->BuffMgr->Remove(id);
  return true;
}

bool SetCD::Do(const Ptr<PlayerObj>& owner) {
  FSP_TRACK(484, owner->UniqueId);
  owner->ActionCountDown->SetCountDown(CDName.Get(), Duration.Get());
  return true;
}

bool SetAndCheckCD::Do(const Ptr<PlayerObj>& owner) {
  FSP_TRACK(485, owner->UniqueId);
  // Test and start belong together: a failed test returns before the cooldown is set, so asking
  // repeatedly doesn't prolong it.
  if (!owner->TargetMgr || owner->ActionCountDown->GetCountDown(CDName.Get()) > Fp::Zero) return false;
  owner->ActionCountDown->SetCountDown(CDName.Get(), Duration.Get());
  return true;
}

bool AIChangeFace::Do(const Ptr<PlayerObj>& owner) {
  FSP_TRACK(486, owner->UniqueId);
  Fp direction;
  // direction gets a value to rely on only when this returns true, so a failure leaves the actor
  // facing as before.
  if (!ActorUtil::ChangeFaceModeToDir(owner, Mode.Get(), Invert.Get(), direction)) {
    Log(*owner, "转向失败");
    return false;
  }
  owner->SetDirFp(direction);
  return true;
}

void DoActorScript::OnExecute() {
  FSP_TRACK(487);
  const Ptr<PlayerObj> owner = Owner();
  if (!Cast<PlayerAIBase>(agent)) return EndAction(false);
  // An answer of 0 from the actor's function fails the task, and any other number lets it succeed.
  EndAction(!owner || owner->ScriptMgr->CallWithParams(Function.Get(), FuncParams.Get()) != 0);
}

void DoBattleScript::OnExecute() {
  FSP_TRACK(488);
  if (!Cast<PlayerAIBase>(agent)) return EndAction(false);
  // FuncParams is pasted in as script source, so it must already be a valid list of arguments.
  // Function Foo with the parameters 1, 'a' ends the call in Foo(1, 'a');
  const std::string call = "require('GamePlay/Battle/BattleJsExternCall')." + Function.Get() + "(" + FuncParams.Get() + ");";
  const Any result = JsManager::Instance()->Env()->Eval<Any>(call, "BllDoScript");
  // Only a real false fails the task. A function that returns nothing, or a number such as 0,
  // counts as success.
  EndAction(result.GetKind() != Any::Kind::Bool || result.ToBool());
}

bool LogText::Do(const Ptr<PlayerObj>&) {
  FSP_TRACK(489);
  return true;
}

}  // namespace zarn::GamePlay::AINodes
