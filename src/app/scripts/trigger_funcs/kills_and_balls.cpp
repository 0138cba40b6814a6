/*
 * Registers handlers that answer deaths and hits with health, MP and SP balls, and handlers that
 * buff the player by its own state. Death handlers mostly work from the body's tags or from the
 * last blow it took, which LastBlow fetches. Two values live in the player's parameters between
 * calls: the count of kills from behind, and the MP last seen. Buffs serve as memory too, as
 * LeaveMp limits its balls by the stacks of a buff it adds itself.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/items/hit_data.h"
#include "app/battle/player/player_combo.h"
#include "app/scripts/runtime/timing.h"
#include "app/scripts/trigger_funcs/themes.h"
#include "app/scripts/trigger_funcs/trigger_tools.h"
#include "config/xlsx/skill_damage.h"

namespace zarn {
namespace {

constexpr Fp untilTheEnd = 9999;

// Null stands both for no body and for a body with no recorded blow, so one test covers the two
// cases.
Ptr<ActorHitResult> LastBlow(const Ptr<PlayerObj>& dead) { return dead ? dead->LastBehitResult : nullptr; }

void DrawParticles(const TriggerCall& c, const char* effect, const Ptr<ActorBase>& from) {
  PlayEffectTowards(c.player, effect, {Center(from)});
}

// ---- Somebody dies

bool BurstPoison(TriggerCall& c) {
  if (!HasBuffTag(c.dead, "poison")) return true;
  const Fp factor = c.v(0);
  for (const auto& buff : c.dead->BuffMgr->FindAllByTagMask(Buff::TagMaskByTagName("poison"))) {
    // Buffs are ended while the loop runs, so it relies on FindAllByTagMask returning a list that
    // doesn't change when a buff ends.
    c.dead->BuffMgr->FastForwardAndTerminate(buff, factor);
  }
  PlayEffect(c.player, "Common/buff_651", {Center(c.dead)});
  return false;
}

bool LeaveHealth(TriggerCall& c) {
  if (!HasTag(c.dead, "Stuff")) return false;
  const Fp chance = c.v(0) + Bonus(c.player, 4115);
  const Fp more = Fp::One + Bonus(c.player, 4116);
  // The two increases multiply: v(1) = 100 with a bonus of 0.2 and a recovery attribute of 0.1
  // gives 100 * 1.2 * 1.1 = 132. The bonus to the chance is simply added.
  const Fp amount = c.v(1) * more * (Fp::One + c.player->Attr->FinalAttr[EAttrType::DungeonHpRecoveryAdd]);
  if (Chance(chance)) HpBall(c.player, Center(c.dead), amount);
  return false;
}

bool IsBySecondSkill(const TriggerCall& c, const ActorHitResult& blow) {
  if (blow.SkillGroup() == 2) return true;
  // If the blow itself doesn't name group 2, the attacker's action is looked up in the table. It
  // is the action at the time of this call, which may have moved on since the blow. The hero's id
  // is tried first, then id * 100 + 1, so 1001 is followed by 100101.
  const std::string action = blow.Attacker->ActionMgr->CurrentActionName();
  SkillDamageRow row;
  const auto& table = Xlsx::SkillDamage();
  const uint32_t hero = c.player->BaseID();
  return (table.TryGet(hero, action, row, XlsxReader::ErrType::Error) ||
          table.TryGet(hero * 100 + 1, action, row, XlsxReader::ErrType::Error)) &&
         row.SkillGroupId() == 2;
}

bool LeaveMp(TriggerCall& c) {
  const Ptr<ActorHitResult> blow = LastBlow(c.dead);
  // The stacks of 11631 count recent balls. Each ball adds the buff for 2, and once n(1) stacks
  // are up no more balls fall until they lapse. This check also spares the table lookup behind
  // IsBySecondSkill.
  if (!blow || (FindBuff(c.player, "11631") && BuffStack(c.player, "11631") >= c.n(1))) return false;
  if (!IsBySecondSkill(c, *blow)) return false;
  MpBall(c.player, Center(c.dead), c.v(0));
  AddBuff(c.player, {"11631", 2, 1, c.player});
  return false;
}

void AddKills(TriggerFuncs& f) {
  f["tr1029"] = [](TriggerCall& c) {
    if (!c.dead) return false;
    const Ptr<ActorHitResult> blow = LastBlow(c.dead);
    if (!blow) return true;
    // A positive product means the attack went the way the target was facing, so it came from
    // behind: 1 * 1 counts, 1 * -1 doesn't. The facing before the hit is used, since a hit may
    // turn the target round.
    if (blow->AttackFace * blow->TargetFaceBeforeHit <= Fp::Zero) return false;
    ParamSet& params = ParamsOf(c.player);
    params.Set("HitBackKill", params.GetI("HitBackKill") + 1);
    return false;
  };
  f("tr1041", "effect Common/buff_641, effect Common/buff_641_1, effect Common/buff_641_2") = [](TriggerCall& c) {
    if (!HasTag(c.dead, "Monster")) return true;
    const Fp amount = c.v(1) + Bonus(c.player, 1036);
    if (Chance(c.v(0))) HpBall(c.player, Center(c.dead), amount);
    return false;
  };
  f("tr1114", "effect Common/buff_642") = [](TriggerCall& c) {
    if (!FindBuff(c.dead, "11131")) return false;
    DrawParticles(c, "Common/buff_642", c.dead);
    AddBuff(c.player, {"11141", 2, c.v(0)});
    return false;
  };
  f("tr1115", "effect Common/buff_642") = [](TriggerCall& c) {
    // The chance is tried before the tag is looked at, so bodies without the tag use up a try as
    // well.
    const bool isLucky = ChanceOrEqual(c.v(1));
    if (!isLucky || !HasTag(c.dead, "Stuff")) return false;
    DrawParticles(c, "Common/buff_642", c.dead);
    AddBuff(c.player, {"11151", 2, c.v(0)});
    return false;
  };
  f("tr1122", "effect Common/buff_643") = [](TriggerCall& c) {
    if (!HasBuffTag(c.dead, "poison")) return false;
    DrawParticles(c, "Common/buff_643", c.dead);
    return Give(c.player, {"11221", 2, c.v(0)});
  };
  f("tr1124", "effect Common/buff_651") = BurstPoison;
  f("tr1138", "effect Common/buff_641, effect Common/buff_641_1, effect Common/buff_641_2") = LeaveHealth;
  f("tr1163", "buff 11631") = LeaveMp;
  f["tr1185"] = [](TriggerCall& c) {
    const Ptr<ActorHitResult> blow = LastBlow(c.dead);
    if (blow && blow->SkillGroup() == 2) AddBuff(c.player, {"27011", c.v(0), c.v(1), c.player});
    return false;
  };
  f["tr1220"] = [](TriggerCall& c) {
    const Ptr<ActorHitResult> blow = LastBlow(c.dead);
    const std::string by = blow && blow->HitData ? blow->HitData->Id : "";
    if (by == "mabullet_h" || by == "mabullet_h2") SpBall(c.player, Center(c.dead), c.v(1));
    return true;
  };
  f("tr1132", "buff 11321") = [](TriggerCall& c) {
    const int each = c.n(2), most = c.n(1);
    const int kills = c.player->ComboKill ? c.player->ComboKill->ComboKillNum + 1 : 1;
    // One step of strength for each n(2) kills, up to n(1) steps; the kill at hand is added to the
    // combo number. With 5 and 3, 12 kills give 2 steps and 20 give 3. A divisor of zero or less
    // gives no buff.
    const int count = each > 0 ? std::min(kills / each, most) : 0;
    if (count > 0) c.GiveOwn(c.player, {"11321", 999, c.v(0) * count, c.player});
    return false;
  };
}

// ---- Somebody is hit, or the owner's own state

void AddBalls(TriggerFuncs& f) {
  f["HitCreateMPBall"] = [](TriggerCall& c) { return !c.target || MpBall(c.player, Center(c.target), c.v(1)); };
  f["HitCreateSPBall"] = [](TriggerCall& c) { return !c.target || SpBall(c.player, Center(c.target), c.v(1)); };
  f["tr1292"] = [](TriggerCall& c) {
    return Hurts(c.hit) && c.target && MpBall(c.player, Center(c.target), c.v(0)) && c.Rest(c.v(1));
  };
  f("tr1078", "effect Common/buff_643") = [](TriggerCall& c) {
    if (c.player->EffectMgr()) DrawParticles(c, "Common/buff_643", c.foe);
    return Give(c.player, {"11221", 2, c.v(0)});
  };
  f["tr1202"] = [](TriggerCall& c) {
    ParamSet& params = ParamsOf(c.player);
    const Fp before = params.GetFp("mp_old", 100), now = c.player->Attr->GetMP(2);
    // A drop in MP is paid back in part as SP: from 80 to 50 with v(0) = 20 makes a ball of 30 *
    // 20 / 100 = 6. The new value is stored after gains too, so the next call measures from there.
    // The first call measures from 100.
    if (now < before) SpBall(c.player, Center(c.player), (before - now) * c.v(0) / 100);
    ParamsOf(c.player).Set("mp_old", now);
  };
  f["tr1260"] = [](TriggerCall& c) {
    // Lost health arrives as a negative number, hence the minus sign: -30 of 300 with v(0) = 50
    // gives 5.
    return SpBall(c.player, Center(c.player), -c.p.GetFp("hpdelta") / c.player->Attr->MaxHp() * c.v(0));
  };
  for (const char* name : {"tr1197", "tr1208"}) f[name] = [](TriggerCall& c) { c.player->Attr->SetMP(0, 3); };
}

void AddOwnBuffs(TriggerFuncs& f) {
  for (const auto& [name, buff] : {std::pair{"tr1075", "10751"}, {"tr1080", "2704"}}) {
    // The id is captured by copy, as the list of pairs is gone when the handler runs. The cooldown
    // starts only after the buff was given.
    f[name] = [buff](TriggerCall& c) {
      return HasBuffTag(c.player, "fast") && Give(c.player, {buff, 1.5_fp, c.v(0)}) && c.Rest(c.v(1));
    };
  }
  for (const auto& [name, buff] : {std::pair{"tr1086", "10861"}, {"tr1107", "11071"}, {"tr1108", "11081"}}) {
    f[name] = [buff](TriggerCall& c) {
      // The strength is worked out from the maximum health at this moment, so a later change of
      // that maximum doesn't alter the number passed here.
      return Give(c.player, {buff, untilTheEnd, c.v(0) * c.player->Attr->FinalAttr[EAttrType::MaxHp]});
    };
  }
  f["tr1109"] = [](TriggerCall& c) {
    const Fp missing = c.player->Attr->FinalAttr[EAttrType::MaxHp] - c.player->Attr->HP();
    return Give(c.player, {"11091", untilTheEnd, c.v(0) * missing});
  };
  f["tr1110"] = [](TriggerCall& c) { return c.player->Attr->Shield() > Fp::Zero && Give(c.player, {"11101", 1, c.v(0)}); };
  for (const auto& [name, buff] : {std::pair{"tr1111", "11111"}, {"tr1112", "11121"}}) {
    f[name] = [buff](TriggerCall& c) { return c.player->GetArmorType() >= 7 && Give(c.player, {buff, 1, c.v(0)}); };
  }
  f["tr1134"] = [](TriggerCall& c) { return c.player->Attr->HPR() > c.v(0) && Give(c.player, {"10681_Self", 1, c.v(1)}); };
  f["tr1136"] = [](TriggerCall& c) {
    // With no rebirth remaining the result is true and no buff is given.
    return c.player->Attr->RebornRemain() <= 0 || Give(c.player, {"11361", 999999, c.v(0), c.player});
  };
  f["tr1092"] = [](TriggerCall& c) {
    const TriggerRef more = c.player->TriggerMgr->FindTrigger(10961, false);
    return Give(c.player, {"10921", c.v(1), c.v(3) * (Fp::One + (more ? more.v(0) : Fp::Zero))});
  };
  f["tr1190"] = [](TriggerCall& c) {
    return !Trigger(c.player, 1182) || Give(c.player, {"11901", Fp::Point1, c.v(1), c.player});
  };
  f("tr1258", "buff 12581") = [](TriggerCall& c) {
    const Fp more = Bonus(c.player, 5331, 2), health = c.player->Attr->HPR(), unit = c.v(2);
    if (unit == Fp::Zero) return false;
    // Strength grows as health falls, in steps of unit. With v(0) = 1, no bonus, health 0.4, unit
    // 0.1 and v(3) = 0.02 it is 0.02 * 0.6 / 0.1 = 0.12. The resistance has its own starting
    // point, v(1), and is held at 0 while health is above it. A unit of zero is turned away
    // earlier, because both lines divide by it.
    const Fp strength = c.v(3) * (c.v(0) + more - health) / unit;
    const Fp resistance = c.v(4) * (c.v(1) + more - health) / unit;
    return c.GiveOwn(c.player, {"12581", untilTheEnd, strength, c.player}) &&
           c.GiveOwn(c.player, {"12581_damR", untilTheEnd, MathFp::max(0, resistance), c.player});
  };
}

}  // namespace

void AddKillsAndBalls(TriggerFuncs& f) {
  AddKills(f);
  AddBalls(f);
  AddOwnBuffs(f);
}

}  // namespace zarn
