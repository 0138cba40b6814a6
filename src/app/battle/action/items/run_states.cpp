/*
 * Applies the items that change an actor's state: protection and hit boxes, tags, targets,
 * countdowns, muted skills, grabs and matches of input. Items with a range write into the action
 * manager's attributes, where other code can read them during the step, while those with a moment
 * call the actor's own managers. Grabs, mutes and input matches need a player and do nothing for
 * other actors.
 */
#include "app/battle/action/action_logic_runner.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/actor/actor_action_collider.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_grab.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/battle/player/target_scan.h"

// Items that change what their actor is and has at the moment.
namespace zarn {

// Items in range overwrite what earlier ones wrote, so the last in the list wins. Nothing is reset
// here when no item is in range: these attributes have to be cleared before the step.
void ActionLogicRunner::RunStates(GameActionLogic& logic) {
  const Ptr<zarn::ActorBase> actor = ActorBase();
  ActionMgrAttr& state = Owner->Attr;
  for (const Ref<ActionInvinciple>& item : logic.Invincibility) {
    if (IsInRange(*item) && Check(item->ConditionGroup).Passed) {
      state.Invincipal = item->InvincipalLvlEx.Evaluate();
    }
  }
  for (const Ref<ActionArmor>& item : logic.Armors) {
    if (IsInRange(*item)) state.Armor = Fp(static_cast<int32_t>(item->Armor));
  }
  for (const Ref<ActionBehitBox>& item : logic.BehitBoxs) {
    // An index outside the fixed set of slots is ignored, though the item's condition is still
    // asked.
    const bool isSlot = item->Index >= 0 && item->Index < ActorDefine::ActorMaxBehitBox;
    if (IsInRange(*item) && Check(item->ConditionGroup).Passed && isSlot) {
      state.OverrideBehitBoxs[static_cast<size_t>(item->Index)] = item;
    }
  }
  for (const Ref<ActionCollideBox>& item : logic.CollideBoxs) {
    if (IsDue(*item)) actor->ColliderBoxMgr->AddBoxByConf(item);
  }
  for (const Ref<ActionChangeSelfCollideBox>& item : logic.SelfCollideBox) {
    if (IsInRange(*item)) state.OverrideSelfColBox = item->Size;
  }
  // Tags change before targets are set, so a target scan in the same step runs with the new tags
  // in place.
  for (const Ref<ActionChangeActorTag>& item : logic.ChangeActorTag) {
    if (IsDue(*item)) RunTagChange(*item);
  }
  for (const Ref<ActionSetTarget>& item : logic.SetTarget) {
    if (IsDue(*item)) RunSetTarget(*item);
  }
}

void ActionLogicRunner::RunTagChange(const ActionChangeActorTag& item) {
  ActorTagMgr& tags = *ActorBase()->TagMgr;
  switch (item.Op) {
    case ActionChangeActorTagOption::Set: tags.SetTag(item.NewTag); break;
    case ActionChangeActorTagOption::Append: tags.AppendTag(item.NewTag); break;
    case ActionChangeActorTagOption::Remove: tags.RemoveTag(item.NewTag); break;
  }
}

void ActionLogicRunner::RunSetTarget(const ActionSetTarget& item) {
  const Ptr<zarn::ActorBase> actor = ActorBase();
  if (!actor->TargetMgr) return;
  // Writes null as well, which clears the target under this key.
  const auto set = [&](Ptr<zarn::ActorBase> target) { actor->TargetMgr->SetTargetWithKey(item.TargetKey, target); };
  // Keeps the old target when there is no new one.
  const auto setIfAny = [&](Ptr<zarn::ActorBase> target) {
    if (target) set(target);
  };
  // Gives null for a missing actor and for one without targets, so that callers can chain it.
  const auto targetOf = [](const Ptr<zarn::ActorBase>& other) -> Ptr<zarn::ActorBase> {
    return other && other->TargetMgr ? other->TargetMgr->GetDefaultTarget() : nullptr;
  };
  switch (item.TargetType) {
    case ActionSetTargetType::Dont: break;
    // Clearing needs the plain set; setIfAny would ignore the null.
    case ActionSetTargetType::Clear: set(nullptr); break;
    case ActionSetTargetType::SetToCaster: setIfAny(actor->Caster()); break;
    case ActionSetTargetType::SetToAttacker: setIfAny(actor->TargetMgr->GetLastAttacker()); break;
    case ActionSetTargetType::SetToHitted: setIfAny(actor->TargetMgr->GetLastHit()); break;
    case ActionSetTargetType::Scan: setIfAny(ScanTarget(item)); break;
    case ActionSetTargetType::SetToCasterTarget: {
      // The direct caster's target comes first and the root caster's stands in for it. If neither
      // has one, the target is cleared, unlike in the cases above that keep the old one.
      const Ptr<zarn::ActorBase> ofCaster = targetOf(actor->Caster());
      set(ofCaster ? ofCaster : targetOf(actor->RootCaster()));
      break;
    }
    case ActionSetTargetType::SetToRootCaster: set(actor->RootCaster()); break;
  }
}

// Returns null when nobody fits, which leaves the current target as it is. No faction filter is
// set here, so the scan's default holds.
Ptr<zarn::ActorBase> ActionLogicRunner::ScanTarget(const ActionSetTarget& item) {
  TargetScanParam scan;
  scan.Scanner = ActorBase();
  scan.ScanRange.SetMinMax(item.Box->Min.x, item.Box->Min.y, item.Box->Max.x, item.Box->Max.y);
  // The box is given relative to the actor and has to be global before it is compared with others.
  BattleTargetScanUtil::TransformScanRangeToGlobal(ActorBase(), scan.ScanRange);
  scan.Sort = item.Sort;
  scan.OtherParams.CollisionCheck = item.CollisionCheck;
  scan.InvincipalBreak = item.InvincipalBreak;
  const List<Ref<zarn::ActorBase>>& actors = BattleBase::Cur->PlayerObjMgr->ActorList;
  // The scan takes a list of plain pointers, so the battle's list of references is copied for each
  // call.
  return BattleTargetScanUtil::ScanOneTarget(scan, List<Ptr<zarn::ActorBase>>(actors.begin(), actors.end()));
}

void ActionLogicRunner::RunCountDowns(GameActionLogic& logic) {
  const Ptr<zarn::ActorBase> actor = ActorBase();
  const Ptr<PlayerObj> player = actor->AsPlayer();
  for (const Ref<ActionCountDownData>& item : logic.CDList) {
    if (!IsDue(*item)) continue;
    ActorCountDown& countDown = *actor->ActionCountDown;
    // A player's countdown is tied to the last skill as well; others know only the ID and the
    // duration.
    if (player) countDown.SetCountDownWithLastSkill(item->ID, item->Duration, player, player->LastSkill());
    else countDown.SetCountDown(item->ID, item->Duration);
  }
}

void ActionLogicRunner::RunSkillMutes(GameActionLogic& logic, Event event) {
  if (logic.MuteSkills.empty()) return;
  const Ptr<PlayerObj> player = ActorBase()->AsPlayer();
  if (!player) return;
  for (const Ref<ActionSkillMute>& item : logic.MuteSkills) {
    if (!IsDueAt(event, *item) || !Check(item->ConditionGroup).Passed) continue;
    // The position in MuteTime is the skill group, and a negative time leaves that group alone.
    // With {-1, 2, 0}, group 0 keeps what it had, group 1 gets 2 and group 2 gets 0.
    for (size_t group = 0; group < item->MuteTime.size(); ++group) {
      if (item->MuteTime[group] >= Fp::Zero) {
        player->SkillMgr->SetMute(static_cast<int32_t>(group), item->MuteTime[group]);
      }
    }
  }
}

void ActionLogicRunner::RunGrabs(GameActionLogic& logic) {
  const Ptr<PlayerObj> player = ActorBase()->AsPlayer();
  if (!player || IsSkipped(Module::MiscLogics)) return;
  // Cleared first, so a grab ends once no range covers the step. If several do, the last one
  // counts.
  Owner->Attr.CurGrab = nullptr;
  for (const Ref<ActionGrabStart>& item : logic.GrabStart) {
    if (IsInRange(*item)) player->Grab->TryGrabStart(item);
  }
  for (const Ref<ActionGrabTimeRange>& item : logic.GrabTimeRange) {
    if (IsInRange(*item)) Owner->Attr.CurGrab = item;
  }
}

// A player enters its first action before it can grab.
void ActionLogicRunner::PrewarmGrabs(GameActionLogic& logic) {
  const Ptr<PlayerObj> player = ActorBase()->AsPlayer();
  // Grab is checked here because RunGrabs uses it without asking.
  if (!player || !player->Grab || IsSkipped(Module::MiscLogics)) return;
  RunGrabs(logic);
  // Comes after RunGrabs, which has just chosen CurGrab for this step.
  player->Grab->UpdateGrab(Owner->Attr.CurGrab, Owner->CurrentAction, m_currentTimeSt.StartTime, m_currentTimeSt.EndTime,
                           true, false);
}

void ActionLogicRunner::RunInstructionMatches(GameActionLogic& logic) {
  if (logic.InstructionMatchs.empty() || !ActorBase()->AsPlayer()) return;
  for (const Ref<ActionInstructionMatch>& item : logic.InstructionMatchs) {
    // The condition comes before the range, so it is asked in every step, also outside the range.
    if (Check(item->ConditionGroup).Passed && IsInRange(*item)) Owner->Attr.CurInstructionMatch = item;
  }
}

}  // namespace zarn
