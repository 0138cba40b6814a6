/*
 * Answers events of the lightning buffs with balls, chains, pulses, stuns and fixed damage. Much
 * of it turns on the charge, buff 10001: its start can add a weakness to ice or a poison bullet,
 * its updates send tracking balls, a lightning hit discharges it, and an early end turns it into a
 * pulse. Values come from the passives of the root or player, and a missing passive mostly means
 * that nothing extra happens. Countdowns on both sides hold back the tracking balls.
 */
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {
namespace {

void ShootBlueBall(BuffCall& c) {
  Scan scan{.sort = ActorTargetSort::Nearest, .faction = FactionOf(c), .filter = FilterOf(c)};
  scan.range.SetCenterSize2(c.p.GetFp("centerx"), c.p.GetFp("centery"), c.p.GetFp("sizex"), c.p.GetFp("sizey"));
  // Walls and air walls are part of the search, so that the ball isn't sent after somebody behind
  // them.
  scan.filter.CollisionCheck = CollisionFilter::Solid | CollisionFilter::AirWall;
  const Ptr<PlayerObj> found = AsPlayer(ScanOne(c.actor, scan));
  if (!found) return;
  const Ptr<BulletObj> ball = Shoot(c.actor, {800004, "blueball", c.actor->PositionFp() + Fp2{0, .75_fp}, {}, 0});
  if (!ball) return;
  // The ball is shot without speed or damage, so the target has to be handed over here.
  ball->TargetMgr->SetTarget(found);
  ball->ChangeFaction(1);
}

// Works only if the root behind the attacker is a player and the hit is one of the three named
// kinds.
void Discharge(BuffCall& c) {
  const Ptr<PlayerObj> attacker = AsPlayer(RootOf(c.attacker));
  if (!attacker || !IsHit(c.hit, "thunder_chain", "lei6", "thunderbullet_dianqiu")) return;
  SceneEffect("Benediction/Lightning/benediction_lightning_05", Center(c.actor));
  AddBuff(c.actor, {"10001_BeHitDamR", .05_fp, c.Str(), attacker});
  AddBuff(c.actor, {"10001_BeHitSpeed", 1, .3_fp + .5_fp, attacker});
  // Comes after the damage buff, which still takes its strength from the charge. Removing the
  // charge means that it can be discharged only once.
  RemoveBuff(c.actor, "10001");
  if (const TriggerRef stun = Trigger(attacker, 2133)) AddBuff(c.actor, {"2100", stun.v(0), 1, attacker});
}

void StartChain(BuffCall& c) {
  if (!c.root) return;
  const Fp damage = c.Str();
  const TriggerRef passive = Trigger(c.root, 2154);
  const int jumps = passive ? passive.n(3) : 3;
  const Scan around{.range = Ellipse(6, 6), .sort = ActorTargetSort::Nearest, .filter = Vulnerable()};
  // The nearest target is sought around the root, while the chain itself starts at the actor.
  const Ptr<ActorBase> found = ScanOne(c.root, around);
  if (!found || !c.actor) return;
  ActorFuncUtils::CreateShandianlian(c.root, c.actor->PositionFp(), AsPlayer(found), jumps, damage);
}

// What is left of the charge becomes a pulse when it ends too early.
void EndCharge(BuffCall& c) {
  const Ptr<PlayerObj> caster = AsPlayer(RootOf(c.by));
  // A charge that ran its full time makes no pulse, and neither does a caster without passive 2111
  // or 2168.
  if (!c.player || !caster || !c.Early() || !HasAny(caster, {2111, 2168})) return;
  const std::string id = c.buff->Idx();
  const int isMonster = HasTag(c.actor, "Monster");
  // The two kinds of charge share this callback, and the id picks the matching pulse. Another id
  // makes none.
  if (id == "10001") ActorFuncUtils::CreateMaiChong(caster, Center(c.actor), c.Str(), c.actor, isMonster, 0);
  if (id == "10001_rc") ActorFuncUtils::CreateMaiChong_rc(caster, Center(c.actor), c.Str(), c.actor, isMonster, 0);
}

void SendTrackingBall(BuffCall& c) {
  constexpr const char* pause = "21751";
  // Both sides must be rested: a root sends one ball per pause however many actors are charged,
  // and an actor draws one per pause however many roots charged it.
  if (c.actor->ActionCountDown->GetCountDown(pause) > Fp::Zero) return;
  if (c.root->ActionCountDown->GetCountDown(pause) > Fp::Zero) return;
  const TriggerRef passive = Trigger(c.root, 2175);
  if (!passive) return;
  ActorFuncUtils::CreateTrackDianqiu(c.root, 1, passive.v(0), 5, "dianqiu", passive, 1, c.actor, 2175);
  // Set only after a ball was made, so a root without the passive starts no pause.
  c.actor->ActionCountDown->SetCountDown(pause, 1);
  c.root->ActionCountDown->SetCountDown(pause, 1);
}

// A hit of a fixed size, of the kind that it mostly was.
void SetDamage(const BuffCall& c, Fp damage) {
  // Hits of 1 or less stay as they are instead of being raised to the fixed size.
  if (c.hit->DamageTotal() <= Fp::One) return;
  ActorHitResultDamageDetail& detail = *c.hit->DamageDetail;
  // Has to be settled before the two fields are overwritten. With 30 physical, 50 elemental and a
  // new damage of 5, the result is 0 and 5; a tie counts as physical.
  const bool isPhysical = detail.PhsycalDamageTotal >= detail.ElementDamage;
  detail.PhsycalDamageTotal = isPhysical ? damage : Fp::Zero;
  detail.ElementDamage = isPhysical ? Fp::Zero : damage;
}

}  // namespace

void AddElementsLightning(BuffFuncs& f) {
  f("Start_1119", "buff 11201") = [](BuffCall& c) {
    // The value is negated, so .2 becomes a strength of -.2, and it lasts only as long as the buff
    // has left.
    if (const TriggerRef passive = Trigger(c.root, 1120)) AddBuff(c.actor, {"11201", c.Left(), -passive.v(0)});
  };
  f("Repeat_2700", "bullet 800004") = ShootBlueBall;
  f("BeHit_10001", "effect Benediction/Lightning/benediction_lightning_05, effect Common/buff_609_01") = Discharge;
  f("End_2100", "buff 2100_cd") = [](BuffCall& c) {
    const TriggerRef passive = Trigger(c.root, 2149);
    // The stunned actor gets a rest of its own from the root's passive; the event variant below
    // takes it from the player's instead.
    if (passive) AddStatus(c.actor, {"2100_cd", passive.v(1), 1, c.root}, true);
  };
  f("End_2100_event", "buff 2100_cd") = [](BuffCall& c) {
    const TriggerRef passive = Trigger(c.player, 8502);
    if (passive) AddStatus(c.actor, {"2100_cd", passive.v(1), 1, c.player}, true);
  };
  f("End_21521", "buff 21521_cd") = [](BuffCall& c) {
    Fp dur;
    for (const auto& [family, value] : {std::pair{2167, 1}, {2153, 2}, {2152, 2}}) {  // the last one counts
      if (const TriggerRef passive = Trigger(c.root, family)) dur = passive.v(value);
    }
    if (c.root) AddStatus(c.actor, {"21521_cd", dur, 1, c.root}, true);
  };
  f("Repeat_21541", "bullet 800002") = StartChain;
  f["Start_2204_SetMaxHP"] = [](BuffCall& c) {
    // The buff carries the difference to the wanted maximum: strength 1 on an actor with 1000
    // passes -999.
    AddBuff(c.actor, {"2204_ChangeMaxHP", c.Dur(), c.Str() - c.actor->Attr->MaxHp()});
  };
  f["Behit_2204"] = [](BuffCall& c) { SetDamage(c, c.Str()); };
  // Here the strength is a share of the maximum health: .05 of 200 makes each hit 10.
  f["Behit_2204_R"] = [](BuffCall& c) { SetDamage(c, c.Str() * c.actor->Attr->MaxHp()); };
  f("End_10001", "bullet 800002") = EndCharge;
  f("Start_10001", "buff 22611, buff 33221, bullet 800005") = [](BuffCall& c) {
    // Given the full duration of the charge, so that both run for the same time.
    if (const TriggerRef ice = Trigger(c.root, 2261)) AddBuff(c.actor, {"22611", c.Dur(), ice.v(0), c.root});
    if (const TriggerRef poison = Trigger(c.root, 3347)) {
      ActorFuncUtils::CreateDuDan(c.root, Center(c.actor), poison.v(0), 0, 0, 0);
    }
  };
  f("Update_10001", "buff 21311, bullet 800002") = SendTrackingBall;
  // Bullets that live as long as their buff
  for (const char* name : {"End_21541", "End_22681", "End_33361", "End_33251"}) {
    f[name] = [](BuffCall& c) {
      if (c.actor) c.actor->OnActionChangeToDestroy();
    };
  }
}

}  // namespace zarn
