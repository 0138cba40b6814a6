/*
 * Tests whether an actor meets the conditions set for something in an action, such as a sound:
 * recent hits, ground contact, grabs, buffs, tags, free space, battle mode and more. A group runs
 * its conditions in list order, inverts those marked for it, counts the passes and combines them
 * into one result. A condition answers by writing to the result it is given, and the actor it is
 * asked about is never null, because the group checks that first. Some conditions need a current
 * battle, while others pass without one.
 */
#include "app/battle/action/conditions.h"

#include <algorithm>

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/expression/expression.h"
#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_context.h"
#include "app/battle/core/battle_define.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_grab.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/battle/player/trigger/player_trigger_node.h"
#include "config/xlsx_fixed_point/skill_damage.h"
#include "fixed/fp_math.h"
#include "framework/native/criteria.h"
#include "math/physics/physics_utility.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

// Both ends belong to the range: 1 to 3 holds 1 and 3. A range whose Min is above its Max holds
// nothing.
bool Contains(const ValueRange& range, Fp value) { return range.Min <= value && value <= range.Max; }

}  // namespace

// ---- Groups

void ActionLogicCondition::ActorCheck(ActionLogicRunner&, ActorBase&, ActionLogicConditionCheckResult&) {}
Ref<ActionLogicCondition> ActionLogicCondition::Clone() const { return CopyItem(*this); }

void ActionLogicConditionGroup::ActorCheck(Ptr<ActionLogicRunner> runner, Ptr<ActorBase> actor,
                                           ActionLogicConditionCheckResult& result) {
  FSP_TRACK(2524, actor);
  // A missing actor or an empty group passes, even under AnyTrue.
  result = {.Passed = true};
  if (!actor || Conditions.empty()) return;
  // All tests share one result: one that says nothing repeats what the one before it said.
  ActionLogicConditionCheckResult shared;
  int32_t passed = 0;
  // There is no early exit, so each condition runs even when the outcome is already settled.
  // Script calls are therefore made regardless, and a later condition can still set
  // InputDirOverride.
  for (const Ref<ActionLogicCondition>& condition : Conditions) {
    if (!condition) continue;
    condition->ActorCheck(*runner, *actor, shared);
    // The inversion changes the shared result itself, so a following condition that writes nothing
    // starts from the inverted value.
    if (condition->Invert) shared.Passed = !shared.Passed;
    if (shared.Passed) ++passed;
  }
  result.InputDirOverride = shared.InputDirOverride;
  // With three conditions of which two pass, AllTrue fails and AnyTrue passes. With another
  // Combine value the true set at the top stands.
  if (Combine == ActionLogicConditionCombine::AllTrue) result.Passed = passed >= Conditions.Count();
  if (Combine == ActionLogicConditionCombine::AnyTrue) result.Passed = passed > 0;
}

// The conditions are cloned instead of shared, and null entries are left out of the copy.
Ref<ActionLogicConditionGroup> ActionLogicConditionGroup::Clone() const {
  FSP_TRACK(2523);
  auto copy = MakeRef<ActionLogicConditionGroup>();
  copy->Combine = Combine;
  for (const Ref<ActionLogicCondition>& condition : Conditions) {
    if (condition) copy->Conditions.push_back(condition->Clone());
  }
  return copy;
}

// ---- What the actor does

void ActionLogicCondition_Hit::ActorCheck(ActionLogicRunner&, ActorBase& actor, ActionLogicConditionCheckResult& result) {
  FSP_TRACK(2522, Ptr<ActorBase>(&actor));
  // Any recent hit will do for the other check types; only SameActionAsSkillDamage goes on to the
  // stricter tests.
  result.Passed = actor.TargetMgr->GetLastHitEllaps() <= HitSuccTimeEllaps;
  if (!result.Passed || HitSuccCheckType != ActionHitSwitchCheckType::SameActionAsSkillDamage) return;
  const Ptr<PlayerObj> player = actor.AsPlayer();
  // The player must also have a hit recorded for its current action within the same time window,
  // and below, the damage entry of that hit must name the action now playing. Actors that are not
  // players fail.
  result.Passed = player && player->LastHitResultInCurAction &&
                  player->Time - player->LastHitResultInCurActionTimeStamp <= HitSuccTimeEllaps;
  if (!result.Passed) return;
  const Ref<SkillDamageFixedPointWrap> damage = player->LastHitResultInCurAction->SkillDamageConf;
  result.Passed = damage && damage->Action() == player->ActionMgr->CurrentActionName();
}

void ActionLogicCondition_GroundCheck::ActorCheck(ActionLogicRunner&, ActorBase& actor,
                                                  ActionLogicConditionCheckResult& result) {
  FSP_TRACK(2521, Ptr<ActorBase>(&actor));
  const Fp2 velocity = actor.ActorPosition->CurPhysicsVelocity();
  // Rising faster than the threshold counts as being in the air even while the actor still touches
  // the ground, so a take-off can be seen before contact is lost.
  const bool isInAir = actor.ActorPosition->IsOffGround || velocity.y > ActorDefine::ActorOffGroundVelocityYThreshold;
  switch (OffGroundCheck) {
    case ActionOffGroundCheckType::None: result.Passed = true; break;
    case ActionOffGroundCheckType::OffGround: result.Passed = isInAir; break;
    case ActionOffGroundCheckType::OnGround: result.Passed = !isInAir; break;
    case ActionOffGroundCheckType::OnGroundAndStop:
      // The larger component decides, so speed along either axis is enough to fail the test for
      // having stopped.
      result.Passed = !isInAir && MathFp::maxabscomponent(velocity) <= BattleDefine::ValidMinSpeedToChangeDir;
      break;
  }
}

void ActionLogicCondition_GrabCheck::ActorCheck(ActionLogicRunner&, ActorBase& actor,
                                                ActionLogicConditionCheckResult& result) {
  FSP_TRACK(2520, Ptr<ActorBase>(&actor));
  const Ptr<PlayerObj> player = actor.AsPlayer();
  const Ptr<PlayerGrab> grab = player ? Ptr<PlayerGrab>(player->Grab) : nullptr;
  const bool isGrabbing = grab && grab->IsGrabbing();
  switch (GrabCheckType) {
    case ActionGrabCheckType::None: result.Passed = true; break;
    // Actors that are not players pass both HaveGrab and HaveNoGrab. GrabResisted is different: it
    // needs a player with a Grab.
    case ActionGrabCheckType::HaveGrab: result.Passed = !player || isGrabbing; break;
    case ActionGrabCheckType::HaveNoGrab: result.Passed = !player || !isGrabbing; break;
    case ActionGrabCheckType::GrabResisted:
      // A resisted grab counts for one unit of the player's time: resisted at 10, it still passes
      // at 11 but not at 11.5. Grabbing something ends it sooner.
      result.Passed = grab && !isGrabbing && grab->LastGrabResisted && player->Time - grab->LastGrabResistedTime <= Fp::One;
      break;
  }
}

void ActionLogicCondition_Script::ActorCheck(ActionLogicRunner&, ActorBase& actor, ActionLogicConditionCheckResult& result) {
  FSP_TRACK(2519, Ptr<ActorBase>(&actor));
  // Any value other than zero passes, so a script can return a count as well as a yes or no.
  result.Passed = actor.ScriptMgr->CallWithParams(Call.Function, Call.Params) != 0;
}

void ActionLogicCondition_FromAction::ActorCheck(ActionLogicRunner&, ActorBase& actor,
                                                 ActionLogicConditionCheckResult& result) {
  FSP_TRACK(2518, Ptr<ActorBase>(&actor));
  result.Passed = actor.ActionMgr->FromAction == FromAction;
}

void ActionLogicCondition_CasterIsAttackState::ActorCheck(ActionLogicRunner&, ActorBase& actor,
                                                          ActionLogicConditionCheckResult& result) {
  FSP_TRACK(2517, Ptr<ActorBase>(&actor));
  // The state is that of the root caster, not of the actor being asked about, and the caster must
  // have an ActionMgr. CheckSt can combine several states, of which one match is enough; with none
  // set the test fails.
  const ActionType type = actor.RootCaster()->ActionMgr->CurrentActionType();
  result.Passed = (Has(CheckSt, CheckCasterState::Attack) && ActorDefine::IsAttackState(type)) ||
                  (Has(CheckSt, CheckCasterState::Stand) && ActorDefine::IsStandState(type)) ||
                  (Has(CheckSt, CheckCasterState::Move) && ActorDefine::IsMoveState(type)) ||
                  (Has(CheckSt, CheckCasterState::Passive) && ActorDefine::IsPassiveState(type));
}

// ---- What the actor has

void ActionLogicCondition_Trigger::ActorCheck(ActionLogicRunner&, ActorBase& actor,
                                              ActionLogicConditionCheckResult& result) {
  FSP_TRACK(2516, Ptr<ActorBase>(&actor));
  // This is the answer for each early return below: no player, no TriggerMgr, or no trigger found
  // in the id range.
  result.Passed = false;
  const Ptr<ActorBase> owner = IncludeRootCaster ? actor.RootCaster() : Ptr<ActorBase>(&actor);
  const Ptr<PlayerObj> player = owner ? owner->AsPlayer() : nullptr;
  if (!player || !player->TriggerMgr) return;
  const Ref<PlayerTriggerNode> trigger = player->TriggerMgr->FindTriggerByIdxRange(TriggerIdMin, TriggerIdMax, true, false);
  if (!trigger) return;
  switch (CDCheck) {
    case ActorTriggerCDCondition::DontCare: result.Passed = true; break;
    // CD0 and CDing split at zero, so exactly one of them holds for a trigger that was found.
    case ActorTriggerCDCondition::CD0: result.Passed = trigger->CDRemain <= Fp::Zero; break;
    case ActorTriggerCDCondition::CDing: result.Passed = trigger->CDRemain > Fp::Zero; break;
  }
}

void ActionLogicCondition_Buff::ActorCheck(ActionLogicRunner&, ActorBase& actor, ActionLogicConditionCheckResult& result) {
  FSP_TRACK(2515, Ptr<ActorBase>(&actor));
  const Ptr<ActorBase> owner = IncludeRootCaster ? actor.RootCaster() : Ptr<ActorBase>(&actor);
  // A missing owner, BuffMgr or buff fails the test, so with Invert set the condition asks that
  // the buff be absent or out of range. Strength and stack must both fit: a stack range of 2 to 3
  // refuses 1 and 4.
  const Ptr<zarn::Buff> buff = owner && owner->BuffMgr ? owner->BuffMgr->Find(BuffId) : nullptr;
  result.Passed = buff && Contains(Str, buff->Strength()) && Contains(Stack, buff->Stack());
}

void ActionLogicCondition_MP::ActorCheck(ActionLogicRunner&, ActorBase& actor, ActionLogicConditionCheckResult& result) {
  FSP_TRACK(2514, Ptr<ActorBase>(&actor));
  // Both limits are inclusive, so equal values for Min and Max ask for exactly that amount in the
  // slot.
  result.Passed = Contains({Min, Max}, actor.Attr->GetMP(Slot));
}

void ActionLogicCondition_ActionCD::ActorCheck(ActionLogicRunner&, ActorBase& actor,
                                               ActionLogicConditionCheckResult& result) {
  FSP_TRACK(2513, Ptr<ActorBase>(&actor));
  // The count-down is looked up by action name; a range from 0 to 0 asks for a count-down of
  // exactly zero.
  result.Passed = Contains({Min, Max}, actor.ActionCountDown->GetCountDown(ActionName));
}

void ActionLogicCondition_BulletCount::ActorCheck(ActionLogicRunner&, ActorBase& actor,
                                                  ActionLogicConditionCheckResult& result) {
  FSP_TRACK(2512, Ptr<ActorBase>(&actor));
  // Needs a current battle. Bullets are picked by caster, action group and tag, then narrowed by
  // the name of their current action, where an empty list accepts every name. Min 0 with Max 0
  // asks that there be no such bullet.
  int32_t count = 0;
  for (const Ptr<BulletObj>& bullet :
       BattleBase::Cur->BulletMgr->GetBulletsByCasterAndActionGroupAndTag(&actor, BulletActionGroup, BulletTag)) {
    if (ActionNames.empty() || ActionNames.Contains(bullet->ActionMgr->CurrentActionName())) ++count;
  }
  result.Passed = Min <= count && count <= Max;
}

void ActionLogicCondition_ActorTag::ActorCheck(ActionLogicRunner&, ActorBase& actor,
                                               ActionLogicConditionCheckResult& result) {
  FSP_TRACK(2511, Ptr<ActorBase>(&actor));
  const auto isOn = [&](const std::string& tag) { return actor.TagMgr->HasTag(tag); };
  const bool wantsAny = Match == TagMatch::AnyTags;
  // With no tags listed, AnyTags fails and the other mode passes, which is how std::any_of and
  // std::all_of answer for an empty range.
  result.Passed = wantsAny ? std::any_of(Tags.begin(), Tags.end(), isOn) : std::all_of(Tags.begin(), Tags.end(), isOn);
}

void ActionLogicCondition_ActorTime::ActorCheck(ActionLogicRunner&, ActorBase& actor,
                                                ActionLogicConditionCheckResult& result) {
  FSP_TRACK(2510, Ptr<ActorBase>(&actor));
  // This is the actor's own clock, not the time within its current action that ActionMgr keeps.
  result.Passed = Contains(TimeRange, actor.Time);
}

void ActionLogicCondition_ActorAttr::ActorCheck(ActionLogicRunner&, ActorBase& actor,
                                                ActionLogicConditionCheckResult& result) {
  FSP_TRACK(2509, Ptr<ActorBase>(&actor));
  // Passes when there is no battle, without looking at the attribute.
  result.Passed = !BattleBase::Cur || Contains(Range, actor.Attr->FinalAttr[AttrType]);
}

// From just above the feet to the head of the box that the actor stands in by default.
void ActionLogicCondition_CheckCollisionSpace::ActorCheck(ActionLogicRunner&, ActorBase& actor,
                                                          ActionLogicConditionCheckResult& result) {
  FSP_TRACK(2508, Ptr<ActorBase>(&actor));
  static constexpr Fp Gap = ActorDefine::ActorCharactorControllerGenericMargin;
  const Fp2 size = actor.DefaultSceneCollideSize, feet = actor.PositionFp();
  // Raising the centre by half the gap and shortening the box by the whole gap lifts only the
  // bottom edge. With feet at 0, a height of 2 and a gap of 0.1, the centre is 1.05 and the height
  // 1.9, so the box spans 0.1 to 2 and the floor underfoot does not count as an obstacle.
  const Fp2 center{feet.x, feet.y + size.y / 2 + Gap / 2};
  // Passes when nothing solid overlaps. As the default size is used, an actor whose action has set
  // a smaller box can ask whether the full one would fit.
  result.Passed = !PhysicsUtility::OverlapBox(center, {size.x, size.y - Gap}, Fp::Zero,
                                              ActorDefine::CollisionFilterToLayerMask(CollisionFilter::Solid));
}

void ActionLogicCondition_Expression::ActorCheck(ActionLogicRunner&, ActorBase& actor,
                                                 ActionLogicConditionCheckResult& result) {
  FSP_TRACK(2507, Ptr<ActorBase>(&actor));
  result.Passed = Expression.Evaluate().ToBool();
}

// ---- The battle and the device

void ActionLogicCondition_Mode::ActorCheck(ActionLogicRunner&, ActorBase& actor, ActionLogicConditionCheckResult& result) {
  FSP_TRACK(2506, Ptr<ActorBase>(&actor));
  // Mode can hold both flags, and then the condition passes in either kind of battle. Whatever is
  // not PVP counts as PVE.
  result.Passed = Has(Mode, PvpDefine::IsPVPGameMode() ? BattleMode::PVP : BattleMode::PVE);
}

void ActionLogicCondition_LowPerformance::ActorCheck(ActionLogicRunner&, ActorBase& actor,
                                                     ActionLogicConditionCheckResult& result) {
  FSP_TRACK(2505, Ptr<ActorBase>(&actor));
  // Passes while the current level is at or below RefLevel: with a reference of 2, levels 1 and 2
  // pass and 3 does not.
  result.Passed = static_cast<int32_t>(RefLevel) >= BattleDefine::GetPerformanceOccasionLevel();
}

void ActionLogicCondition_SystemLimit::ActorCheck(ActionLogicRunner&, ActorBase& actor,
                                                  ActionLogicConditionCheckResult& result) {
  FSP_TRACK(2504, Ptr<ActorBase>(&actor));
  // Only the switch for the platform in use is read, so setting both passes everywhere and setting
  // neither passes nowhere.
  result.Passed = Moxa::Criteria::MobileOptimize ? Mobile : Pc;
}

void ActionLogicCondition_CheckBattleRunning::ActorCheck(ActionLogicRunner&, ActorBase& actor,
                                                         ActionLogicConditionCheckResult& result) {
  FSP_TRACK(2503, Ptr<ActorBase>(&actor));
  // Needs a current battle, since its state is read without a test for null.
  result.Passed = BattleBase::Cur->BattleState == BattleState::Run;
}

void ActionLogicCondition_IsDynamicMap::ActorCheck(ActionLogicRunner&, ActorBase& actor,
                                                   ActionLogicConditionCheckResult& result) {
  FSP_TRACK(2502, Ptr<ActorBase>(&actor));
  // Without a battle this passes, as though the map were dynamic.
  result.Passed = !BattleBase::Cur || BattleBase::Cur->BattleContextBase->UseDynamicMap;
}

}  // namespace zarn
