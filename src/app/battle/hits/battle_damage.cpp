/*
 * Takes one hit of one actor on another from first checks to result. ActorHitActor fills a single
 * record, which the checks, listeners, scripts, buffs and damage calculation read and change in
 * turn. It passes three stages: PreCalc, where the target can still refuse, CalcDone and PostHit.
 * The order matters, because each step relies on what earlier ones left in the record.
 */
#include "app/battle/hits/battle_damage.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/conditions.h"
#include "app/battle/action/items/hit_data.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_damage_modify.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/buff/hit_data_simulate.h"
#include "app/battle/core/battle_parse_result_cache.h"
#include "app/battle/hits/hit_refusal.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_replace_mgr.h"
#include "app/battle/player/scene/scene_destructable_actor.h"
#include "config/xlsx_fixed_point/skill_damage.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

using Stage = PlayerHitResultCalcStage;

// Gives the record back, however the hit ends.
class HitRecord {
 public:
  // Reset clears what an earlier hit may have left in a reused record.
  HitRecord() : record(ActorHitResult::New()) { record->Reset(); }
  ~HitRecord() { record->Recycle(); }
  HitRecord(const HitRecord&) = delete;
  HitRecord& operator=(const HitRecord&) = delete;

  ActorHitResult& operator*() const { return *record; }
  ActorHitResult* operator->() const { return record.operator->(); }

 private:
  const Ref<ActorHitResult> record;
};

// A player counts as itself, a bullet as its root caster if that is a player. Otherwise the result
// is null, and ActorHitActor then skips the listeners of all stages, including the target's chance
// to refuse.
Ptr<PlayerObj> PlayerBehind(ActorBase& attacker) {
  if (const Ptr<PlayerObj> player = attacker.AsPlayer()) return player;
  const Ptr<ActorBase> caster = attacker.AsBullet() ? attacker.RootCaster() : nullptr;
  return caster ? caster->AsPlayer() : nullptr;
}

Ref<ActionHitData> Replaced(const Ref<ActionHitData>& hitData, Ptr<PlayerObj> player) {
  if (!player || hitData->Id.empty() || !player->AttackBoxMgr || !player->ReplaceMgr) return hitData;
  // A copy, because TryReplace changes the id in place and the hit data's own Id has to stay as it
  // is.
  std::string id = hitData->Id;
  if (!player->ReplaceMgr->HitDataReplace.TryReplace(id)) return hitData;
  const Ref<ActionHitData> other = HitDataSimulateConfigMgr::Instance()->Find(id);
  return other ? other : hitData;
}

// Looks at the first number alone: {0, 5} gives false.
bool IsFirstAboveZero(const List<Fp>& values) { return !values.empty() && values[0] > Fp::Zero; }

// ByDamage follows byDamage, ForceTrue gives true, and any other mode gives false.
bool IsTold(ActionProcessEventByHit mode, bool byDamage) {
  return mode == ActionProcessEventByHit::ByDamage ? byDamage : mode == ActionProcessEventByHit::ForceTrue;
}

// Reads HitData, IncomingDamageScale and SkillDamageConf through calcCanNotifyEvent, so these have
// to be set before.
void ChooseEvents(ActorHitResult& hit) {
  if (Cast<SceneDestructableActor>(hit.Target)) {
    hit.NotifyActionHitEvents = true;
    hit.NotifyBuffHitEvents = false;
    return;
  }
  const bool byDamage = BattleDamage::calcCanNotifyEvent(hit);
  hit.NotifyActionHitEvents = IsTold(hit.HitData->ActionEventProcess, byDamage);
  hit.NotifyBuffHitEvents = IsTold(hit.HitData->BuffEventProcess, byDamage);
}

// False when the target refuses the hit.
bool TellTarget(ActorHitResult& hit, Stage stage) { return !hit.Target->OnBattleDamageBeHitCalcStage(&hit, stage); }

void TellBullet(ActorHitResult& hit, Stage stage) {
  if (hit.Attacker && hit.Attacker->AsBullet()) hit.Attacker->OnBattleDamageHitCalcStage(&hit, stage);
}

// Nothing is calculated then, but the target may show that it was struck.
void TellOfWithstanding(ActorHitResult& hit) {
  const Ptr<ActionMgr> actions = hit.Target->ActionMgr;
  if (!actions) return;
  actions->ActionRunner.ProcActionSwitchByDamageCalcStage(actions->CurrentAction, Stage::None, actions->Time, &hit);
}

// Armored and blocked hits count as landed; NotHit and Invincipal don't.
bool HasLanded(const ActorHitResult& hit) {
  return hit.BeHitType == BattleActorBehitType::NormalHit || hit.BeHitType == BattleActorBehitType::Armored ||
         hit.BeHitType == BattleActorBehitType::Block;
}

}  // namespace

// Returns true when the hit landed, also if it was blocked. Attacker, target and hit data may be
// null, which refuses the hit; both boxes and both skill rows may be null without that.
bool BattleDamage::ActorHitActor(Ptr<ActorBase> attacker, Ptr<ActorBase> target, Ref<ActionHitData> hitData,
                                 Ptr<HitBox> attackBox, Ptr<BehitBox> behitBox,
                                 Ref<SkillActivateFixedPointWrap> skillActivate, Ref<SkillDamageFixedPointWrap> skillDamage,
                                 Fp damageScale) {
  FSP_TRACK(55, damageScale);
  if (!attacker || !target || !hitData) return RefuseHit(attacker, target, HitRefusal::AttackIsOver);
  if (attacker->Faction == target->Faction) return RefuseHit(attacker, target, HitRefusal::SameFaction);
  const Ref<ActorBase> attackerHeld(attacker), targetHeld(target);  // a script may end either
  const Ptr<PlayerObj> player = PlayerBehind(*attacker);
  // Done before the record is filled, so that all later steps see the replacement and none the
  // original.
  hitData = Replaced(hitData, player);

  const HitRecord hit;
  hit->Attacker = attacker;
  hit->Target = target;
  hit->HitData = hitData;
  hit->AttackBox = attackBox;
  hit->BehitBox = behitBox;
  hit->SkillDamageConf = skillDamage;
  hit->IncomingDamageScale = damageScale;
  hit->SkipAddBehitTimes = hitData->Victim->SkipAddBehitTimes;
  // A bullet passes on the Ssss it already holds; for a direct attack it is made now from the
  // player and skillActivate.
  if (attacker->AsBullet()) hit->Ssss = attacker->AsBullet()->Ssss;
  else if (player) hit->Ssss = SkillStartSrcState::CreateFromPlayer(player, skillActivate);
  ChooseEvents(*hit);
  if (!PrecalcCanHit(*hit)) return false;
  calcAttackFace(*hit);

  if (player) {
    // The one stage at which the target's answer counts; at CalcDone and PostHit the result is
    // ignored. Returning here leaves no script called and no buff added by this function.
    if (!TellTarget(*hit, Stage::PreCalc)) return RefuseHit(attacker, target, HitRefusal::TakenByAction);
    TellBullet(*hit, Stage::PreCalc);
    player->OnBattleDamageHitCalcStage(&*hit, Stage::PreCalc);
  }
  attackerHitScriptCall(*hit, Stage::PreCalc);
  // These buffs are added before the calculation and, unlike the PostProc ones, without regard to
  // NotifyBuffHitEvents.
  addVictimBuffsAtStage(*hit, ActionHitAddBuffStage::PreProc);

  calcPlayerHitResult(*hit, player);
  if (player) {
    TellTarget(*hit, Stage::CalcDone);
    player->OnBattleDamageHitCalcStage(&*hit, Stage::CalcDone);
    TellBullet(*hit, Stage::CalcDone);
  }
  // Comes before the scripts of CalcDone, so that they get the record with the modifiers already
  // applied.
  if (skillDamage && !skillDamage->DamageModConf().empty()) {
    ActorDamageModifyCalc::CalcDamageModifyResult(&*hit, skillDamage->DamageModConf());
  }
  attackerHitScriptCall(*hit, Stage::CalcDone);
  // Hits refused earlier aren't counted, but one that ends as NotHit is.
  if (attackBox) ++attackBox->EffectiveHitCount;

  PlayerHitPlayer_ProcResult(*hit);
  if (player) {
    TellTarget(*hit, Stage::PostHit);
    TellBullet(*hit, Stage::PostHit);
    player->OnBattleDamageHitCalcStage(&*hit, Stage::PostHit);
  }
  if (hit->NotifyBuffHitEvents) addVictimBuffsAtStage(*hit, ActionHitAddBuffStage::PostProc);
  return HasLanded(*hit);
}

// Decides whether a hit set to ByDamage raises events. A passive action is enough, even at a
// damage scale of zero. Otherwise the scale mustn't be zero, the victim's multiplier has to be
// above zero, and the skill row, if there is one, needs a first point or ratio above zero: points
// {0} with ratios {0.5} pass.
bool BattleDamage::calcCanNotifyEvent(const ActorHitResult& hit) {
  FSP_TRACK(449);
  if (hit.HitData->HasPassiveAction()) return true;
  if (hit.IncomingDamageScale == Fp::Zero || hit.HitData->Victim->DamageMultiply <= Fp::Zero) return false;
  if (!hit.SkillDamageConf) return true;
  return IsFirstAboveZero(hit.SkillDamageConf->DamagePoint()) || IsFirstAboveZero(hit.SkillDamageConf->DamageRatio());
}

bool BattleDamage::PrecalcCanHit(ActorHitResult& hit) {
  FSP_TRACK(450);
  const auto refuse = [&](HitRefusal why) { return RefuseHit(hit.Attacker, hit.Target, why); };
  if (!hit.Target->IsAttackable()) return refuse(HitRefusal::NotAttackable);
  // Equal levels break through: a break of 1 against level 1 goes on, while 0 against 1 is
  // refused. The type is set first because the target's action switch receives the record.
  if (hit.HitData->InvincipalBreak < hit.Target->GetInvincipalLevel()) {
    hit.BeHitType = BattleActorBehitType::Invincipal;
    TellOfWithstanding(hit);
    return refuse(HitRefusal::Invincible);
  }
  return !hit.Attacker->Attr->GetResistance(ActorAttrResistance::NoAttack) || refuse(HitRefusal::AttackerMayNot);
}

void BattleDamage::PlayerHitPlayer_ProcResult(ActorHitResult& hit) {
  FSP_TRACK(451);
  // The type is tested this late because listeners, modifiers and scripts have had the record
  // since the calculation began.
  if (hit.BeHitType == BattleActorBehitType::NotHit) {
    RefuseHit(hit.Attacker, hit.Target, HitRefusal::NothingByScript);
    return;
  }
  procActorHitActorResult(hit);
  postProcActorHitActorResult(hit);
}

void BattleDamage::attackerHitScriptCall(ActorHitResult& hit, Stage stage) {
  FSP_TRACK(56, static_cast<int32_t>(stage));
  if (!hit.Attacker) return;
  // This reference keeps the list alive during the loop, even if a called script changes the
  // record.
  const Ref<ActionHitData> hitData = hit.HitData;
  for (const ActorHitDataScriptCall& call : hitData->AttackerCalls) {
    // Conditions may draw chances: each is asked at each stage.
    const bool isMet = IsMet(call.ConditionGroup, *hit.Attacker);
    if (call.CalcStage != stage || !isMet || call.FuncCall.Function.empty()) continue;
    hit.Attacker->ScriptMgr->CallWithParams(call.FuncCall.Function, call.FuncCall.Params, Ref<Object>(&hit));
  }
}

void BattleDamage::addVictimBuffsAtStage(ActorHitResult& hit, ActionHitAddBuffStage stage) {
  FSP_TRACK(57, static_cast<int32_t>(stage));
  const Ptr<PlayerObj> target = hit.Target->AsPlayer();
  if (!target) return;
  const Ref<ActionHitData> hitData = hit.HitData;
  for (const Ref<BuffAddConfigForVictim>& entry : hitData->Victim->BuffList) {
    // The stage is tested first, so conditions of entries for another stage aren't asked, unlike
    // in attackerHitScriptCall.
    if (entry->AddOnStage != stage || !IsMet(entry->ConditionGroup, *hit.Attacker) || !target->BuffMgr) continue;
    BuffStartParam start(*entry);
    if (!entry->ParamSet.empty()) start.ParamSet = BattleParseResultCache::ParseParamSet(entry->ParamSet);
    // The attacker itself is the caster, so for a bullet it is the bullet and not the player
    // behind it.
    start.Caster = hit.Attacker;
    start.Ssss = hit.Ssss;
    target->BuffMgr->AddBuff(start);
  }
}

bool BattleDamage::Resists(const ActorHitResult& hit, ActorAttrResistance what) {
  return hit.Target->Attr->GetResistance(what);
}

// No group means no condition, so the answer is true. An actor without an ActionMgr is still
// checked, with a null runner.
bool BattleDamage::IsMet(const Ref<ActionLogicConditionGroup>& conditions, ActorBase& actor) {
  if (!conditions) return true;
  const ActionContextScope context(&actor);  // hits are resolved when nobody's logic runs, or another one's
  ActionLogicConditionCheckResult result;
  conditions->ActorCheck(actor.ActionMgr ? Ptr<ActionLogicRunner>(&actor.ActionMgr->ActionRunner) : nullptr, &actor, result);
  return result.Passed;
}

}  // namespace zarn
