/*
 * Gives the "selkabullet" kind its answers to hits: further executions, marks, rewards for the
 * hero, and a shadow that takes the bullet's place. Executions go through the same helpers and the
 * same mark as the hero's own, so flags set on a mark by one side are seen by the other. What a
 * hit earns depends on the triggers of the hero behind the bullet. Landing decides where a copy
 * appears and whether it starts with a ground or an air action.
 */
#include "app/battle/action/items/effect_items.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/scripts/actors/guests/selka_tools.h"
#include "app/scripts/runtime/copies.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/motions.h"

namespace zarn {
namespace {

// The effect is started on the bullet first, then its two ends are tied to the centres of bullet
// and caster. Without a caster, or if the effect does not start, there is no link.
void LinkToCaster(ActorCall& c) {
  const Ptr<ActorBase> caster = c.actor->Caster();
  const Ptr<ActorEffectMgr> effects = c.actor->EffectMgr();
  if (!caster || !effects) return;
  const Ref<EffectObjectData> chain = MakeRef<EffectObjectData>();
  chain->NameEx = ActionLogicParamString("Role/Hzm/hz_chain_01");
  chain->BindPos = ActorBindPos::Origin;
  chain->BindDirType = ActorEffectDirType::LockDirRight;
  chain->CheckExistingByName = true;
  chain->Layer = LayerHelper::ESortingLayer::MidEffectFront;
  if (const Ptr<VFXEffectHub> effect = effects->StartActionEffect(chain)) {
    ActorFuncUtils::BindVFXLink_ChainStyle(effect, c.actor, ActorBindPos::Center, {}, caster, ActorBindPos::Center, {});
  }
}

// ---- Executions

// False ends the bullet's attack: somebody else was hit.
bool HitForExecution(ActorCall& c) {
  const Ptr<PlayerObj> hero = AsPlayer(c.actor->Caster());
  if (HasAll(hero, {6524, 6528})) {
    // Having hit nobody counts as a failure just for a hero with these two triggers; otherwise the
    // bullet goes on.
    if (!c.foe) return false;
    if (const Ref<Buff> mark(FindBuff(c.foe, executionMark)); mark) {
      const Fp damage = ExecutionDamage(hero);
      // UseUp leaves a mark in place for 0.2, so a hit can still find one already paid out. It
      // then brings neither another strike nor the extra damage below.
      if (mark->ParamSet && mark->ParamSet->GetI("used") == 1) return true;
      // Struck directly, not through CreateExcutionBullet: the bonus for a cut is not added and
      // the hero's stored "excutionDamScale" is unchanged.
      Execute(hero, c.foe, c.foe->DirFp(), damage);
      UseUp(mark);
    }
  }
  // The second test lets in the copy made by CallSelka, which carries that buff, whatever triggers
  // it has.
  const bool isStronger = HasAll(hero, {6529, 6528}) || FindBuff(hero, "shadow_player_5051");
  // The strength is 3% of the enemy's maximum: 10000 HP give 300.
  if (isStronger && c.foe) AddBuff(c.foe, {"selka_excution_exdam", Fp::Point1, c.foe->Attr->MaxHp() * Fp::Point03, hero});
  return true;
}

// The first slash marks, the next one strikes.
void Slash(ActorCall& c) {
  if (!c.foe || !HasAll(c.root, {6525, 6529})) return;
  if (FindBuff(c.foe, executionMark)) {
    ActorJs_selka::CreateExcutionBullet(c.root, c.foe);
    return;
  }
  // This buff outlasts the mark, 10 against 3. A mark that runs out unused at 3 is therefore not
  // renewed by slashes until 10.
  if (FindBuff(c.foe, "selka_slash_created")) return;
  AddBuff(c.foe, {executionMark, 3, 1, c.root});
  AddBuff(c.foe, {"selka_slash_created", 10, 1, c.root});
}

// ---- Rewards for hits

void RewardShadow(ActorCall& c) {
  if (!c.foe || !HasAll(c.root, {6511, 6501})) return;
  ActorFuncUtils::CreateSPBall(c.root, c.foe->PositionFp(), Fp::Point01);
  if (!HasAll(c.root, {6510, 6529})) return;
  // Reached with both pairs of triggers held. The gain is 0.05 with 6522 and 0.01 without.
  GainMp(c.root, Trigger(c.root, 6522) ? Fp::Point01 + Fp::Point01 + Fp::Point03 : Fp::Point01);
}

// The two rewards are independent: MP for 6526, and a buff on the enemy that also needs the hero
// to be in the fourth combo action at the moment of the hit.
void RewardCombo(ActorCall& c) {
  if (!c.foe) return;
  if (Trigger(c.root, 6526)) GainMp(c.root, Graded(c.root, Fp::Point05, Fp::Point1, Fp::Point1 + Fp::Point05));
  if (HasAll(c.root, {6509, 6528}) && c.root->ActionMgr->CurrentActionName() == "attack_combo_4i") {
    AddBuff(c.foe, {"2303", Fp::Point5, 1, c.root});
  }
}

// ---- A shadow of the hero strikes from where the bullet has hit

void CallShadow(ActorCall& c) {
  // A bullet calls one shadow at most. Its "mark" is set after the copy has been made, so a failed
  // copy leaves a later hit free to try again.
  if (!c.root || !c.hit || !HasTag(c.target, "Monster", "Boss") || ParamsOf(c.actor).GetI("mark") == 1) return;
  const Landing landing(c.actor, "attack_combo_2i", "attackAir_combo_2i");
  CopyLook look{.at = landing.place,
                .dir = -c.root->DirFp(),
                .action = landing.action,
                .lastSkill = true,
                .noSkills = true,
                .order = 99};
  const Ptr<PlayerObj> shadow = CopyHero(c.root, look);
  if (!shadow) return;
  AddBuff(shadow, {"shadow_player_1037", Fp::One + Fp::Point1, 1, c.root});
  StartMotion(shadow, {AddMotionType::Linear, {-1, 0}, Fp::Point1});
  CopyTriggers(c.root, shadow);  // only now: none of them answers its strike
  if (const Ptr<Buff> bonus = FindBuff(c.root, "1311")) {
    const Fp strength = bonus->Strength();
    // Both buffs take the strength of the hero's 1311; a 1314 of the hero's own is not looked at.
    for (const char* id : {"1311", "1314"}) AddBuff(shadow, {id, 999, strength, c.root});
  }
  ParamsOf(c.actor).Set("mark", 1);
  c.actor->OnActionChangeToDestroy();
}

}  // namespace

Landing::Landing(const Ptr<ActorBase>& bullet, const char* onGround, const char* inAir)
    : place(bullet->PositionFp()), action(inAir) {
  // Up to and including 1.5 above the ground the place is lowered onto it. At y 4.2 and height 1.2
  // the copy stands at 3.0 with the ground action; at height 1.6 it stays in the air.
  const Fp height = Height(bullet);
  if (height <= Fp::One + Fp::Point5) {
    place.y -= height;
    action = onGround;
  }
}

void AddGuestsSelkaBullet(ScriptKinds& k) {
  ScriptKind& kind = k["selkabullet"];
  kind = {.trace = {.map = 3149}};
  ActorFuncs& f = kind.functions;
  f["LinkBulletFX"] = LinkToCaster;
  f("ExcutionHit", "buff selka_excution_count, bullet 10370101") = HitForExecution;
  f("SelkaSlashHit", "buff selka_excution_ok, buff selka_slash_created") = Slash;
  f("SelkaShadowHit",
    "buff 11221, bullet 1006, effect Common/buff_657, effect Common/buff_657_1, effect Common/buff_657_2") = RewardShadow;
  f("SelkaComboMaxHit", "buff skill_times, bullet 10370101") = [](ActorCall& c) { StrikeWithLantern(c.root, c.foe); };
  f["SlashScale"] = [](ActorCall& c) {
    const Ptr<Buff> count = FindBuff(c.actor->Caster(), "skill_times4");
    // Growth stops at a stack of 5: 1 gives 1, 3 gives 1.4, and 5 or more give 1.8.
    if (count) c.actor->SetScale(Fp::One + Fp::Point2 * std::min(count->Stack() - 1, 4));
  };
  f["DownJScale"] = [](ActorCall& c) {
    if (HasAll(AsPlayer(c.actor->Caster()), {6513, 6526, 6509})) c.actor->SetScale(Fp::One + Fp::Point5);
  };
  f("SelkaHitCauseExcution", "buff selka_excution_ok") = [](ActorCall& c) {
    if (HasAll(c.root, {6508, 6518})) AddBuff(c.target, {executionMark, 3, 1, c.root});
  };
  f("SelkaComboHit", "buff 11221, bullet 1006, effect Common/buff_643, effect Common/buff_643_1, effect Common/buff_643_2") =
      RewardCombo;
  f["CreateRoleAndAction_selka"] = CallShadow;
}

}  // namespace zarn
