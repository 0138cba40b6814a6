/*
 * Adds further handlers for the guest hero's blades, falcon and jumps, for a drill boss, and for
 * general use by other actors. Many read their settings from the buff's own params, which whoever
 * adds the buff has to fill in. The blade skill links several of them through buffs on the owner:
 * PayForBlades removes morve_change_mp_ot when MP runs out, and Repeat_morve_falcon ends its buff
 * when that one and morve_SkillAInHand are both gone. Handlers for being hit may change the hit
 * result itself, its damage, effect or position.
 */
#include "app/battle/action/items/effect_items.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actors/guests.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

// ---- The guest hero

void FollowOrder(BuffCall& c) {
  const Ptr<BulletObj> bullet = c.actor->AsBullet();
  if (!bullet) return;
  const Ptr<ActorBase> target = ObjectIn<ActorBase>(c.own->Get("target"));
  const Fp2 dir = c.own->GetFp2("dir");
  // Stored before the action changes, so that the new action can already find it when it starts.
  ParamsOf(bullet).Set("targetPos", c.own->Get("targetPos"));
  bullet->ActionMgr->ChangeAction(c.own->GetS("action"));
  // Without a target the bullet takes the direction stored in the buff; with one, it is turned
  // from its own centre to the target's.
  if (!target) return bullet->ChangeDir2(dir);
  bullet->TargetMgr->SetTarget(target);
  bullet->ChangeDir2(MathFp::normalizesafe(Center(target) - Center(bullet)));
}

List<Ptr<BulletObj>> Blades(const Ptr<ActorBase>& hero) { return OwnBullets(hero, "morvebullet", "SkillA_blade"); }

// Blades in the air cost MP.
void PayForBlades(BuffCall& c) {
  const List<Ptr<BulletObj>> blades = Blades(c.actor);
  if (blades.empty()) return;
  const bool isFree = HasAll(c.owner, {6800, 6828, 6829, 6804});
  // A free skill still comes through here, with a change of 0. Otherwise 3 MP are due, and with
  // less than that nothing is taken and the blades are lost.
  if (isFree || c.owner->Attr->GetMP(2) >= 3) return c.owner->Attr->ChangeMPBy(isFree ? 0 : -3, 2);
  for (const auto& blade : blades) blade->OnActionChangeToDestroy();
  RemoveBuff(c.owner, "morve_skillA_killnum", "morve_change_mp_ot");
}

void CountBladeKills(BuffCall& c) {
  // The victim's last hit stands for the one that killed it. Without such a record the kill is not
  // counted.
  const Ptr<ActorHitResult> last = c.dead ? c.dead->LastBehitResult : nullptr;
  if (!last || !HasTag(c.dead, "Boss", "Monster") || !HasAll(c.owner, {6800, 6828, 6829, 6806})) return;
  // A kill counts in two ways: by the action its attacker is in, or by the name of the hit.
  if (IsIn(last->Attacker, "SA1", "SA2", "SA3", "SkillA_falcon_bullet") || IsHit(last, "SkillA_blade")) {
    AddBuff(c.owner, {"morve_skillA_killnum", 9999, 1, c.owner});
  }
}

// Each jump locks itself, and lets the next one come.
void CountJumps(BuffCall& c) {
  const int jump = c.Stack();
  const auto set = [&](int number, Fp time) {
    c.owner->ActionCountDown->SetCountDown("jump" + std::to_string(number), time);
  };
  // The first layer locks nothing of its own; it only holds jump2 back for 0.1.
  if (jump == 1) return set(2, .1_fp);
  if (jump < 1 || jump > 4) return;
  set(jump, 9);
  // At layer 2, jump2 is locked for 9 and jump3 is freed by a countdown of 0. Layer 4 is the last
  // and frees nothing.
  if (jump < 4) set(jump + 1, 0);
}

// ---- The drill boss of the guests

void ThrowOffDrone(BuffCall& c) {
  const Fp less = c.p.GetFp("dmgReduce", .5_fp), size = c.p.GetFp("effectScale", .3_fp), offset = c.p.GetFp("offset", 1);
  const std::string effect = c.p.GetS("effect");
  const int most = c.p.GetI("maxCount", 9);
  if (!c.hit || c.hit->DamageTotal() <= Fp::One || !c.attacker->AsBullet()) return;
  // A hit whose armour break reaches the actor's armour type goes through unchanged and throws off
  // no drone.
  if (Fp(static_cast<int>(c.hit->HitData->ArmorBreak)) >= c.actor->GetArmorType()) return;
  // The way points to whoever fired the bullet, which need not be the side where the bullet now
  // is.
  const Fp2 body = HitCenter(c.actor), way = MathFp::normalizesafe(Center(RootOf(c.attacker)) - body);
  const Fp2 place = Center(c.attacker) + way * offset;
  c.hit->HitEffEnable = false;
  ScaleDamage(c.hit, less);
  if (!effect.empty()) {
    // Pi / 18 is ten degrees in radians, so the effect is tilted at random by up to that much
    // either way.
    const Fp spread = Fp::Pi / 18, turn = BattleUtils::RandomRange(-spread, spread);
    PlayEffect(
        c.actor, effect,
        {.at = place, .scale = {size, size}, .rotation = ActorUtil::DeltaPos2Angle(way.x, way.y) + turn, .lockDir = 1});
  }
  // Adding one unit upwards bends the flight: if the place lies one unit to the right of the body,
  // the drone leaves at 45 degrees.
  ActorJs_drillboss_morve3::GenerateCircleFollowBullet(c.actor, place, MathFp::normalizesafe(place - body + Fp2{0, 1}),
                                                       "morve3_fly_drop", most);
}

void MoveHitEffect(BuffCall& c) {
  if (!c.hit) return;
  const Fp2 body = HitCenter(c.actor);
  // Puts the mark half a unit from the body's centre, on the side of the attacker.
  c.hit->HitEff.HitPos = PvpDefine::GetVec2Safe(body + MathFp::normalizesafe(Center(c.attacker) - body) * Fp::Point5);
}

// ---- For everybody

void ChangeOrDie(BuffCall& c) {
  // Taking away exactly the current HP leaves zero. No action is chosen in this case.
  if (c.own->GetI("isDeadChangeHp") >= 1) return c.actor->Attr->ChangeHPBy(-c.actor->Attr->HP());
  const std::string action = c.own->GetS("action"), air = c.own->GetS("action_air");
  // The air action needs both a name in the params and a height above 1.5; otherwise the normal
  // one is used.
  c.actor->ActionMgr->ChangeAction(!air.empty() && Height(c.actor) > 1.5_fp ? air : action);
}

void WeakenAtShare(BuffCall& c) {
  // The hit is subtracted here to look ahead at what it will leave. With 40 of 100 HP, a hit of 15
  // and strength 0.3, 25 is not above 30, so the actor becomes weak.
  if (!Hurts(c.hit) || c.actor->Attr->HP() - c.hit->DamageTotal() > c.actor->Attr->MaxHp() * c.Str()) return;
  c.actor->TargetMgr->SetTarget(RootOf(c.attacker));
  MakeWeak(c.actor, {"weak_boss", 15, 1, c.attacker}, c.attacker);
}

void Shine(BuffCall& c) {
  const std::string name = c.actor->ActorName();
  const Ptr<ActorEffectMgr> effects = c.actor->EffectMgr();
  if (name.empty() || !effects) return;
  const Ref<EffectObjectData> light = MakeRef<EffectObjectData>();
  light->NameEx.Set("Monster/Grimhold/Grimhold_morvelight/" + name + "light");
  light->Binding = light->CheckExistingByName = true;
  light->BindPos = ActorBindPos::Origin;
  light->KillMode = EffectKillMode::OnActorDestroy;
  // Divides the actor's own scale out: an actor of scale 2 gets a light of 0.5, so the bound light
  // keeps its size.
  light->Scale = Fp2{1, 1} / c.actor->Scale();
  effects->StartActionEffect(light);
}

}  // namespace

void AddGuestsMorveSkills(BuffFuncs& f) {
  f["ClearSpeed"] = [](BuffCall& c) { c.actor->ActorPosition->ForceSetCurrentPhysicsVelocity({}); };
  f["morve_activate_follow"] = FollowOrder;
  f["Morve_Disable_BehitTargetAction"] = [](BuffCall& c) {
    if (SparesIce(c.hit)) c.hit->DestActionName.clear();
  };
  f["MorveDrillBossOnHpChange"] = [](BuffCall& c) {
    // Acts a little ahead of the set share: strength 0.3 already triggers at 35 percent. The buff
    // then ends, so the warning is not repeated.
    if (c.actor->Attr->HPR() > c.Str() + .05_fp) return;
    c.actor->ActionMgr->ChangeAction("LowHealthWarning");
    EndSoon(c.buff);
  };
  f["MorveDrillBossChangeHitPos"] = MoveHitEffect;
  f("Repeat_morve_change_mp_ot", "buff 1304") = PayForBlades;
  f("Kill_morve_SkillA", "buff morve_skillA_killnum") = CountBladeKills;
  f["Repeat_morve_falcon"] = [](BuffCall& c) {
    if (!FindBuff(c.owner, "morve_change_mp_ot") && !FindBuff(c.owner, "morve_SkillAInHand")) EndSoon(c.buff);
  };
  f["End_morve_falcon"] = [](BuffCall& c) {
    const List<Ptr<BulletObj>> falcons = OwnBullets(c.actor, "morvebullet", "SkillA_falcon");
    for (const auto& falcon : falcons) falcon->ActionMgr->ChangeAction("SkillA_falcon_end");
  };
  f["Start_morve_skillBJump"] = CountJumps;
  f["Repeat_RemoveBuff"] = [](BuffCall& c) {
    // The param names the state to wait for: with 1 the buff ends once the owner is off the
    // ground, with 0 once it is on it.
    if (c.owner->ActorPosition->IsOffGround == (c.own->GetI("IsOffGround") >= 1)) EndSoon(c.buff);
  };
  f["End2200_PlayFX"] = [](BuffCall& c) { Later(c.actor, .1_fp, "RestartParticles"); };
  f["ChangeAction_BuffParams"] = ChangeOrDie;
  f["AddMorveLight"] = Shine;
  f["Morve3Behit"] = ThrowOffDrone;
  f["Behit_Bullet_Morve3"] = [](BuffCall& c) {
    const Fp cd = c.p.GetFp("cdDur", .5_fp);
    if (!c.hit || c.hit->DamageTotal() <= Fp::One || !c.attacker->AsBullet()) return;
    // Leaves only a mark that runs out after cdDur; a new bullet sets it afresh.
    c.actor->ActionCountDown->SetCountDown("HitByBullet", cd);
  };
  f["Behit_CheckHPRAndBlock"] = WeakenAtShare;
  f["AddEffect_morve"] = [](BuffCall& c) {
    const std::string effect = c.p.GetS("FX");
    // An effect that is still running is not started a second time, so the buff can be given again
    // without doubling it.
    if (c.actor->BaseID() == 103801 && !EffectRuns(c.actor, effect)) PlayEffect(c.actor, effect);
  };
}

}  // namespace zarn
