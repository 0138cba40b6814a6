/*
 * Makes carriers pay hit points for the distance they move, executes weak ones and sends rings out
 * from the caster. BeginWay writes a starting place and limits into the buff's own parameters;
 * PayForWay reads them back, measures, pays, and ends the buff at the limit. Whirl counts its
 * rings in rTimes on the player, which Start_32431 and End_32431 set to 0. Pauses are kept as a
 * buff, a countdown or the passive's cooldown, depending on the function.
 */
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {
namespace {

void NoteStart(const BuffCall& c) {
  int once = 1, total = 999;
  // A passive from this range replaces both defaults, and 3231 then raises whichever total stands:
  // 20 with 5 more makes 25.
  if (const TriggerRef passive = c.root->TriggerMgr->FindTriggerByIdxRange(32261, 32275, true, false)) {
    once = passive.n(2);
    total = passive.n(3);
  }
  if (const TriggerRef more = Trigger(c.root, 3231)) total += more.n(0);
  c.own->Set("lastPosX", c.actor->PositionFp().x);
  c.own->Set("lastPosY", c.actor->PositionFp().y);
  c.own->Set("damNum", 0);
  c.own->Set("damOnceLimit", once);
  c.own->Set("damNumLimit", total);
}

void BeginWay(BuffCall& c) {
  if (!c.root) return;
  NoteStart(c);
  const TriggerRef passive = Trigger(c.root, 3265);
  const bool isMonster = HasTag(c.actor, "Monster");
  if (!passive || !(isMonster || HasTag(c.actor, "Boss"))) return;
  const Fp dur = c.Dur(), str = passive.v(1);
  // Carriers tagged Monster get both buffs, bosses without that tag only 32651_dam.
  if (isMonster) AddBuff(c.actor, {"32651", dur, 1, c.root});
  AddBuff(c.actor, {"32651_dam", dur, str, c.root});
}

// Every stretch of its way costs the carrier hit points, so many times. What it goes now counts from the next time on.
struct Way {
  const BuffCall& c;
  ParamSet& own = *c.own;
  // These are read when a Way is made, in the order of their declaration, so own has to stay above
  // them. The value of gone therefore excludes what Measure adds afterwards.
  const Fp gone = own.GetFp("Sum"), total = own.GetFp("damNumLimit", 999), base = c.Str();
  const TriggerRef growing = Trigger(c.root, 3233);
  const Fp extra = growing ? Fp(growing.n(0)) : Fp::Zero;
  Fp done = own.GetFp("damNum"), more = 0;

  void Measure() {
    const Fp2 last{own.GetFp("lastPosX"), own.GetFp("lastPosY")}, now = c.actor->PositionFp();
    own.Set("lastPosX", now.x);
    own.Set("lastPosY", now.y);
    own.Set("Sum", gone + MathFp::distance(now, last));
  }
  void Hurt(Fp damage) const { AddBuff(c.actor, {"32201_boom", .04_fp, damage * (Fp::One + more), c.root}); }
  // Raises more, which Hurt reads, so it has to run before Pay. With passive 3263 and buff 32631
  // the rest falls due in one sum: limit 10, 4 done, base 5 and extra 1 give 6 * 5 + 1 * 6 = 36,
  // before more is applied.
  void PayAll() {
    if (FindBuff(c.actor, "32671")) more += Bonus(c.root, 3267);
    const TriggerRef atOnce = Trigger(c.root, 3263);
    if (!atOnce || !FindBuff(c.actor, "32631")) return;
    more += atOnce.v(0);
    const Fp rest = total - done;
    Hurt(rest * base + extra * rest);
    EndSoon(c.buff);
  }
  void Pay(Fp stretch) {
    // At 3.5 gone, a stretch of 1 and a limit of 2, three whole stretches are found, two are paid
    // and 0.5 goes into Sum. A single whole stretch is not paid yet.
    const int stretches = static_cast<int32_t>(gone / stretch);
    if (stretches < 2) return;
    const int paid = std::min(stretches, own.GetI("damOnceLimit", 1));
    // The growth follows the payments already made, up to n(1): extra 2 after 7 payments with a
    // cap of 5 adds 10 to base.
    const Fp grown = growing ? extra * MathFp::min(done, Fp(growing.n(1))) : Fp::Zero;
    own.Set("Sum", gone % stretch);
    Hurt((base + grown) * paid);
    done += 1;
    BuffFuncsJs::Print(done);
    own.Set("damNum", done);
  }
};

void PayForWay(BuffCall& c) {
  if (!c.root) return;
  if (c.own->FindIndexByKey("lastPosX") < 0) NoteStart(c);  // the buff was given anew, which empties it
  const Fp move = c.p.GetFp("move") * (Fp::One - Bonus(c.root, 3232));
  Way way{c};
  way.Measure();
  way.PayAll();
  // The floor of 0.1 keeps the division in Pay away from zero when 3232 takes off the whole
  // stretch.
  way.Pay(MathFp::max(move, .1_fp));
  if (way.done >= way.total) EndSoon(c.buff);
}

void Execute(BuffCall& c) {
  const TriggerRef passive = Trigger(c.root, 3236);
  if (!passive || HasTag(c.root, "Boss", "Monster")) return;
  // The limit is compared with the share of health left: v(0) = 0.2 and v(1) = 2 give 0.1 for
  // bosses and PvP players, and 0.2 for others.
  const Fp limit = HasTag(c.actor, "Boss", "PvpPlayer") ? passive.v(0) / passive.v(1) : passive.v(0);
  if (c.actor->Attr->HPR() > limit || ParamsOf(c.actor).GetI("protect") != 0 || HasBuffTag(c.actor, "lockhp")) return;
  const Fp2 place = Center(c.actor) + Fp2{0, .5_fp};
  const auto life = static_cast<float>(c.actor->Attr->HP());  // all that is left
  AddBuff(c.actor, {"32361", .05_fp, limit * 2, c.root});
  BattleUtils::ShowDamageNumber(life, static_cast<float>(place.x), static_cast<float>(place.y));
  // The mark is on the actor and not on the buff, so another such buff does not repeat the
  // execution.
  ParamsOf(c.actor).Set("protect", 1);
}

void ThrowRing(BuffCall& c) {
  if (!c.player) return;
  if (c.Stack() > 0 && ByAttack(c.hit) && c.player->ActionCountDown->GetCountDown("hit") <= Fp::Zero) {
    ActorFuncUtils::CreateRenHuan(c.player, Center(c.player), c.Str(), {}, 32421);
    // Lets at most one stack be spent in 0.3, however many attacks land meanwhile.
    c.player->ActionCountDown->SetCountDown("hit", .3_fp);
    SetStack(c.buff, c.Stack() - 1);
  }
  if (c.Stack() == 0) EndSoon(c.buff);
}

Scan Surroundings(Fp2 reach) {
  Scan scan{.range = Box(reach.x, reach.y), .filter = Vulnerable()};
  scan.filter.TargetAreaCheck = ActorTargetAreaCheck::HitboxFull;
  return scan;
}

void Whirl(BuffCall& c) {
  if (!c.player || FindBuff(c.player, "32431_cd")) return;
  const Fp2 reach = Trigger(c.player, 3251) ? Fp2{2.3_fp, 1.5_fp} : Fp2{1.65_fp, 1};
  Fp cd = 1, damage = 120;
  int most = 5;
  const TriggerRef faster = Trigger(c.player, 3261);
  if (faster && FindBuff(c.player, "33171_end")) {
    cd = faster.v(1);
    damage = faster.v(0);
    most = 999;
  }
  const auto pause = [&](Fp seconds) { AddBuff(c.player, {"32431_cd", seconds, 1, c.player}); };
  if (Trigger(c.player, 3205)) {
    if (ScanAll(c.player, Surroundings(reach + Fp2{2, 1})).empty()) return;
    Later(c.player, .5_fp, "CreateXuanRen", {{"dam", damage / .5_fp}});
    return pause(cd + .5_fp);
  }
  const auto& found = ScanAll(c.player, Surroundings(reach));
  // The test is true for an empty list, so this also leaves when nobody is near, before a ring is
  // counted or a pause begins.
  if (std::ranges::all_of(found, [](const auto& enemy) { return IsIn(enemy, "born"); })) return;
  const int times = ParamsOf(c.player).GetI("rTimes") + 1;
  ActorFuncUtils::CreateRenHuan(c.player, Center(c.player), damage, {}, 32051);
  ParamsOf(c.player).Set("rTimes", times);
  pause(cd);
  if (times >= most) EndSoon(c.buff);
}

}  // namespace

void AddElementsBladeRings(BuffFuncs& f) {
  f("Start_3220", "buff 32651, buff 32651_dam") = BeginWay;
  f["Reapet_3220"] = PayForWay;
  f["Start_3220_count"] = [](BuffCall& c) {
    const Ptr<Buff> count = FindBuff(c.actor, "32201_count");
    if (!c.root || !count || count->StackOrCoexistLayerCount() < 4) return;
    AddBuff(c.actor, {"32201", c.Dur(), c.Str(), c.root});
    EndSoon(c.buff);
  };
  f("End_3220", "buff 1204, buff 32441_end, bullet 800009") = [](BuffCall& c) {
    const TriggerRef passive = Trigger(c.root, 3277);
    if (passive && c.actor->Attr->HP() <= Fp::One) {
      ActorFuncUtils::CreateFengBao(c.root, Center(c.actor), passive.v(0), 1);
    }
  };
  f["Repeat_32361"] = Execute;
  f["Hit_32371"] = [](BuffCall& c) {
    if (c.root && ByAttack(c.hit)) AddBuff(c.actor, {"1100", .05_fp, c.hit->DamageTotal() * c.Str(), c.actor});
  };
  f("Hit_32411", "bullet 800009") = [](BuffCall& c) {
    if (!c.root) return;
    const Ptr<BulletObj> ring = Shoot(c.root, {800009, "renhuan", Center(c.root), {}, c.Str()});
    if (ring) ring->TargetMgr->SetTarget(c.root);
  };
  f("End_32421", "buff 32421_CreateBullet") = [](BuffCall& c) {
    const TriggerRef passive = Trigger(c.player, 3242);
    if (!passive || passive.n(1) == 0) return;
    // With n(1) = 10, 25 stacks give 2 charges, and n(3) caps them. The zero test above guards the
    // division.
    const int charges = std::min(c.Stack() / passive.n(1), passive.n(3));
    if (charges <= 0) return;
    const Fp cd = passive.v(4);
    AddBuff(c.actor, {"32421_CreateBullet", 999, passive.v(0), c.actor, charges});
    passive->SetCD(0, cd);
  };
  f("Hit_32421", "bullet 800009") = ThrowRing;
  f("Repeat_32431", "buff 32431_cd, bullet 800009") = Whirl;
  for (const char* name : {"Start_32431", "End_32431"}) {
    f[name] = [](BuffCall& c) { ParamsOf(c.actor).Set("rTimes", 0); };
  }
  f("End_32441", "buff 1204, buff 32441_end, bullet 800009") = [](BuffCall& c) {
    const TriggerRef passive = Trigger(c.root, 3244);
    if (passive) ActorFuncUtils::CreateFengBao(c.root, Center(c.root), passive.v(0), 0);
  };
  f("End2_32441", "bullet 800001") = [](BuffCall& c) {
    if (!c.root) return;
    if (const TriggerRef fire = Trigger(c.root, 2470)) {
      ActorFuncUtils::CreateHuoHuan(c.root, Center(c.actor), fire.v(0), TriggerChain::Of(c.actor), 32441, 1);
    }
    c.actor->OnActionChangeToDestroy();
  };
}

}  // namespace zarn
