/*
 * Handles the light buffs: waves that gather layers and go off with a hit, marks that burst when
 * struck, flashes, and the cooldown shown for a shield. Passives are looked up anew at each call
 * and supply chances, damage and times. Buff 35501 shows who carries a mark, and buff 35561 holds
 * back further flashes on the same actor. Flags and counters go into parameter sets, where later
 * steps can read them.
 */
#include "app/battle/actor/actor_define.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {
namespace {

// The bonus of a light wave that gathers layers.
void RestWave(BuffCall& c) {
  // The changes to the cooldown multiply in turn: a base of 10 with .2 sooner and .5 later gives
  // 10 * .8 * 1.5 = 12.
  const TriggerRef wave = Trigger(c.player, 3521);
  if (!wave || !c.root) return;
  const TriggerRef sooner = Trigger(c.player, 3534), later = Trigger(c.player, 3535), more = Trigger(c.player, 3536);
  const int full = wave.n(2) + (more ? more.n(0) : 0);
  Fp cd = wave.v(1);
  if (sooner && FindBuff(c.actor, "35261_dam")) cd = cd * (Fp::One - sooner.v(0));
  if (later) cd = cd * (Fp::One + later.v(1));
  // At the full stack 999 replaces the cooldown, so that the passive rests while there is no room
  // for another layer.
  wave->SetCD(0, c.Stack() == full ? 999 : cd);
  ParamsOf(c.actor).Set("gbMaxStack", full);
}

// Only a hit by an attack with real damage and a combo count of at least 1 sends the wave. The
// early returns leave the buff in place, so it waits for a hit that counts.
void SendWave(BuffCall& c) {
  const Ptr<BulletObj> bullet = c.target ? c.target->AsBullet() : nullptr;
  // Bullets with at most 1 health are no worthy targets and don't use up the wave.
  if (!c.player || !c.target || (bullet && bullet->Attr->MaxHp() <= Fp::One) || !ByAttack(c.hit)) return;
  const Fp damage = c.hit->DamageTotal();
  if (damage <= Fp::Zero || c.hit->ComboNum < 1) return;
  if (const TriggerRef mark = Trigger(c.player, 3537)) AddBuff(c.target, {"35371", mark.v(3), 1, c.actor});
  const Fp full = Trigger(c.player, 3529) ? 1 : 0;
  // The wave takes its damage from the hit: a hit of 100 at strength .3 sends 30.
  ActorFuncUtils::CreateGuangBo(c.player, HitCenter(c.target), c.actor->DirFp(), 0, damage * c.Str(), full);
  // Ends the buff almost at once, so that one buff gives one wave.
  EndSoon(c.buff, Fp::Point0001);
}

void FlashAt(const BuffCall& c, Fp blinding, int trigger) {
  ActorFuncUtils::CreateShanGuang(c.root, Center(c.actor), 0, blinding, 0, TriggerChain::Of(c.actor), trigger);
  // The callers look for this buff before they flash, which keeps an actor from flashing again
  // while it lasts.
  AddBuff(c.actor, {"35561", 3, 1, c.root});
}

// ---- The mark bursts when it is hit

bool BurstsBy(const BuffCall& c) {
  // More than a test: it also notes on the actor which kind of ice struck, so call it before
  // LightMarkHit. Skill groups 1 to 11 burst the mark by themselves; the other kinds need their
  // passive.
  const std::string action = ActionOf(c.attacker);
  const int group = c.hit->SkillGroup();
  const bool isSkill = group >= 1 && group <= 11;
  const bool isCharge = action == "chargeLight" && Trigger(c.root, 3557);
  const bool isIce = (action == "bingcifashe" || action == "bingcifashe_s") && Trigger(c.root, 3558);
  const bool isBlade = action.find("iceblade") != action.npos && Trigger(c.root, 2288);
  if (isIce) ParamsOf(c.actor).Set("iceHit", Fp(1));
  if (isBlade) ParamsOf(c.actor).Set("iceBladeHit", 1);
  return isSkill || isCharge || isIce || isBlade;
}

void BurstMark(BuffCall& c) {
  const Fp strength = c.Str();
  if (!BurstsBy(c)) return;
  if (Trigger(c.root, 3554)) {
    const List<Ptr<ActorBase>> others = ScanAll(c.root, {Box(20, 20)});
    for (const auto& other : others) {
      // The struck actor is left out here because it gets its own burst at the end.
      if (other != c.actor && FindBuff(other, "35501")) ActorFuncUtils::LightMarkHit(c.root, AsPlayer(other), strength);
    }
  }
  const TriggerRef flash = Trigger(c.root, 3556);
  if (flash && !FindBuff(c.actor, "35561")) {
    const Fp blinding = flash.v(0);
    if (ChanceOrEqual(flash.v(1))) FlashAt(c, blinding, 35501);
  }
  ActorFuncUtils::LightMarkHit(c.root, c.player, strength);
}

}  // namespace

void AddElementsLight(BuffFuncs& f) {
  f["Hit_35021"] = [](BuffCall& c) {
    if (!c.foe) return;
    const Fp2 place = At(c.foe, ActorBindPos::Top);
    CancelHit(c.hit);
    BattleUtils::PlayTextEffect("Scene/text_602", place, "");
  };
  f["End_35021"] = [](BuffCall& c) {
    if (!HasTag(c.actor, "Boss")) return;
    // The count runs from 0 to 8 and moves the duration from durMin to durMax: with 1 and 5, a
    // count of 4 gives 3. The count rises only afterwards, so the first time gives durMin.
    const Fp count = ParamsOf(c.actor).GetFp("stackCount3502"), least = c.p.GetFp("durMin");
    AddBuff(c.actor, {"3008_light", least + count / 8 * (c.p.GetFp("durMax") - least), 1, c.by});
    ParamsOf(c.actor).Set("stackCount3502", MathFp::min(count + 1, 8));
  };
  f["Hit_35041"] = [](BuffCall& c) {
    const int group = c.hit->SkillGroup();
    if (group < 1 || group > 10 || IsHit(c.hit, "guangzhen") || !c.foe) return;
    const ActorHitResultDamageDetail& detail = *c.hit->DamageDetail;
    // Reckoned from the attack and the skill's factor, not from the final damage: 100 * 2 at
    // strength .1 adds 20.
    BattleUtils::ActorDirectDamage(c.actor, c.foe, detail.AttackBase * detail.SkillDamageMul * c.Str(),
                                   EAttrElementType::Light);
  };
  f["Start_35031"] = [](BuffCall& c) {
    if (c.root) c.actor->TargetMgr->SetTarget(c.root);
  };
  f("Start_35211", "effect Benediction/Light/benediction_light_003") = RestWave;
  f("Reapet_35251", "buff 3023_11, buff 35261_end, bullet 800004") = [](BuffCall& c) {
    // The buff may come without parameters, so the first tick that finds none makes them.
    if (!c.buff->ParamSet) c.buff->ParamSet = MakeRef<ParamSet>();
    c.buff->ParamSet->Set("times", c.buff->ParamSet->GetI("times") + 1);
  };
  f("Hit_35211", "buff 2100, buff 35371, bullet 800004") = SendWave;
  f["End2_35261"] = [](BuffCall& c) { c.actor->OnActionChangeToDestroy(); };
  f["Start_35321"] = [](BuffCall&) {};  // tables name it
  f["Reapet_35321"] = [](BuffCall& c) {
    const TriggerRef shield = Trigger(c.player, 3532);
    if (!shield) return;
    const Fp cd = shield.v(1);
    // The shield is shown as progress of the cooldown: 30 of 100 becomes 15000 of 50000.
    shield->SetCD(c.player->Attr->Shield() * 500, c.player->Attr->MaxShield() * 500, cd, cd);
  };
  f["End_35321"] = [](BuffCall& c) {
    if (const TriggerRef shield = Trigger(c.player, 3532)) shield->SetCD(0, shield.v(1));
  };
  f("Behit_35501", "buff 21501_delay, buff 3023_11, buff 35261_end, buff 35561, bullet 800004") = BurstMark;
  f("Repeat_35561", "buff 3023_11, buff 35261_end, buff 35561, bullet 800004") = [](BuffCall& c) {
    const TriggerRef flash = Trigger(c.root, 3556);
    if (!flash || FindBuff(c.actor, "35561")) return;
    const Fp blinding = flash.v(0);
    // The chance is drawn before the state is tested, so a draw is spent even when the actor isn't
    // attacking.
    const bool isLucky = ChanceOrEqual(flash.v(1));
    if (isLucky && ActorDefine::IsAttackState(c.actor->ActionMgr->CurrentActionType())) FlashAt(c, blinding, 35561);
  };
}

}  // namespace zarn
