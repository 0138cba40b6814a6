/*
 * Creates what an action sends out or leaves behind: bullets, force fields, buffs and auras. Each
 * kind has its own pass over its list, which picks items by time or by event and hands them to the
 * manager that keeps the result. Bullets and auras can fall due several times within one step, so
 * they go through an EmissionSchedule and put each moment into the call context before they act.
 */
#include "app/battle/action/action_logic_runner.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/buff/force_field.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill.h"
#include "app/battle/player/target_scan.h"

// Items that act on others or last longer than themselves: bullets, force fields, buffs, auras.
namespace zarn {

void ActionLogicRunner::RunBullets(GameActionLogic& logic, Event event) {
  if (IsSkipped(Module::Bullet)) return;
  for (const Ref<AddRoleData>& item : logic.AddRoles) {
    // An event emits once for each matching item and uses no schedule.
    if (event != Event::None) {
      if (IsAt(event, *item->TimeConfig) && Check(item->ConditionGroup).Passed) EmitBullets(item);
      continue;
    }
    // Only items that start by time belong to the regular step; the others wait for their event.
    // The condition is asked once for the step, not for each moment in it.
    if (item->TimeConfig->StartType != ActionLogicTimeType::ByTime || !Check(item->ConditionGroup).Passed) continue;
    EmissionSchedule schedule(*item->TimeConfig, m_currentTimeSt);
    for (ActionLogicTimeIntervalAndIndexPair moment; schedule.Next(moment);) {
      // Has to be set before the emission, so that what is evaluated there sees the moment it
      // belongs to.
      m_LogicCallContext.Time = moment;
      EmitBullets(item);
    }
  }
}

void ActionLogicRunner::EmitBullets(const Ref<AddRoleData>& item) {
  // Evaluated once for the whole burst. A count of 3 gives Duplicate the values 0, 1 and 2; zero
  // or less emits nothing.
  const int32_t count = item->DuplicateEx.Evaluate();
  for (int32_t i = 0; i < count; ++i) {
    m_LogicCallContext.Duplicate = i;
    // Lives until the end of the loop's body, so each bullet is created inside a scope of its own.
    const ActionContextScope context;  // a bullet begins with an action of its own
    BattleBase::Cur->BulletMgr->CreateBulletFromConf(ActorBase(), item);
  }
}

void ActionLogicRunner::RunForceFields(GameActionLogic& logic, bool isEvent) {
  if (IsSkipped(Module::MiscLogics)) return;
  for (const Ref<ActionForceField>& item : logic.ForceFields) {
    // Conditions are asked on the event path only.
    if (!IsInRange(*item) || (isEvent && !Check(item->ConditionGroup).Passed)) continue;
    BattleBase::Cur->ForcefieldMgr->CreateForceField(item, ActorBase(), nullptr);
  }
}

void ActionLogicRunner::RunBuffAdditions(GameActionLogic& logic) {
  const Ptr<zarn::ActorBase> actor = ActorBase();
  if (!actor->BuffMgr) return;
  for (const Ref<ActionAddBuff>& item : logic.AddBuff) {
    if (!IsDue(*item) || !Check(item->ConditionGroup).Passed) continue;
    const Ptr<PlayerObj> player = actor->AsPlayer();
    // An actor that isn't a player has no skill to name, so the buff starts with null for both.
    const Ptr<PlayerSkill> skill = player ? player->LastSkill() : nullptr;
    BuffStartParam start(item->Buff);
    start.Caster = actor;
    start.Ssss = SkillStartSrcState::CreateFromPlayer(player, skill ? skill->SkillActivate : nullptr);
    actor->BuffMgr->AddBuff(start);
  }
}

void ActionLogicRunner::RunBuffRemovals(GameActionLogic& logic, Event event) {
  const Ptr<zarn::ActorBase> actor = ActorBase();
  if (!actor->BuffMgr) return;
  for (const Ref<ActionRemoveBuff>& item : logic.RemoveBuff) {
    // Removal goes by name and asks no conditions.
    if (IsDueAt(event, *item)) actor->BuffMgr->Remove(item->BuffName);
  }
}

void ActionLogicRunner::RunAuras(GameActionLogic& logic) {
  if (IsSkipped(Module::MiscLogics)) return;
  for (const Ref<ActionAuroraWithTickRange>& item : logic.Aurora) {
    if (!Check(item->ConditionGroup).Passed) continue;
    EmissionSchedule schedule(*item->TimeConfig, m_currentTimeSt);
    for (ActionLogicTimeIntervalAndIndexPair moment; schedule.Next(moment);) {
      m_LogicCallContext.Time = moment;
      const ActionAurora& aura = item->Aurora;
      // Built anew for each moment, because the range is turned into global coordinates in place.
      // Reusing it would transform it twice.
      TargetScanParam scan;
      scan.Scanner = ActorBase();
      scan.FactionFilter = aura.FactionFilter;
      scan.ScanRange = aura.ScanRange;
      scan.InvincipalBreak = aura.InvincipalBreak;
      scan.OtherParams.CollisionCheck = aura.CollisionCheck;
      scan.OtherParams.TargetAreaCheck = aura.TargetAreaCheck;
      BattleTargetScanUtil::TransformScanRangeToGlobal(ActorBase(), scan.ScanRange);
      BuffStartParam buff(aura.Buff);
      // The caster is the actor that gives off the aura, not the one that receives the buff.
      buff.Caster = ActorBase();
      BattleUtils::EmitAurora(&scan, buff);
    }
  }
}

}  // namespace zarn
