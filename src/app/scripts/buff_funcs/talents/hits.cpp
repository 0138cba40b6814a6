/*
 * Changes damage and buffs at the moment of a hit, and when buffs start, repeat or end. Some
 * handlers scale the hit by its skill group, others put fire or ice on the foe, and others count
 * stacks or marked enemies until a passive's limit is reached. Shields take two steps: enough
 * stacks raise a pair of buffs, and the next hit that does damage is emptied and removes both. The
 * helpers near the top register the first groups of handlers, and the main function adds the rest.
 */
#include "app/battle/player/player_skill.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

void EndIn(const BuffCall& c, Fp time) { EndSoon(c.buff, time); }

// ---- More damage with some kinds of skills

Fp PlusStrength(const BuffCall& c) { return Fp::One + c.Str(); }

void AddFactors(BuffFuncs& f) {
  struct Row {
    const char* name;
    std::initializer_list<int> groups;
  };
  for (const Row& row : {Row{"Hit_56001", {1, 4, 5, 7, 11}},
                         {"Hit_FinalDamageBuff", {1, 2, 3, 4, 5, 6, 7, 8}},
                         {"Hit_50351", {1, 2, 3, 4, 5, 6, 7, 8}},
                         {"Hit_73091", {1, 2, 3, 4, 5, 6, 7, 8, 9, 10}}}) {
    // The groups are copied into a vector because an initializer_list only points to an array that
    // is gone after the loop, while the handler lives on.
    f[row.name] = [groups = std::vector<int>(row.groups)](BuffCall& c) {
      if (std::ranges::count(groups, c.hit->SkillGroup()) > 0) ScaleDamage(c.hit, PlusStrength(c));
    };
  }
  f["Hit_56011"] = [](BuffCall& c) {
    const int group = c.hit->SkillGroup();
    // Half as much again as the plain strength: 0.2 gives 1.3 times the damage, where PlusStrength
    // would give 1.2.
    if (group == 6 || group == 8) ScaleDamage(c.hit, Fp::One + c.Str() / 2 * 3);
  };
}

// ---- Statuses by elements

bool StrikesWith(const BuffCall& c, EAttrElementType element) {
  // The foe must still have hit points, so a dead one gets no status.
  return Hurts(c.hit) && c.hit->DamageElement() == element && c.foe && c.foe->Attr->HP() > Fp::Zero;
}

void AddStatuses(BuffFuncs& f) {
  f("Hit_50391_fire", "buff 1116") = [](BuffCall& c) {
    const TriggerRef fire = Trigger(c.player, 5039);
    if (fire && StrikesWith(c, EAttrElementType::Fire))
      ActorFuncUtils::AddBuffFire(c.player, c.foe, fire.v(3), fire.v(0), 1);
  };
  f("Hit_50451_slow", "buff 2102, buff 22341") = [](BuffCall& c) {
    const TriggerRef ice = Trigger(c.player, 5045);
    if (ice && StrikesWith(c, EAttrElementType::Ice))
      ActorFuncUtils::AddBuffSlow(c.player, c.foe, ice.v(4), ice.v(3), ice.n(0));
  };
}

// ---- An effect that others see

void AddOnlineEffect(BuffFuncs& f) {
  const auto isShared = [] { return BattleBase::Cur && BattleBase::Cur->PlayerSelf && PvpDefine::IsOnlineMode(); };
  f["Start_50451"] = [isShared](BuffCall& c) {
    const std::string effect = c.p.GetS("Effect");
    const Fp scale = c.p.GetFp("scale");
    // Skipping an effect that already runs keeps a second start from playing it twice. The end
    // handler stops it by the same name from Effect.
    if (isShared() && !EffectRuns(c.actor, effect))
      PlayEffect(c.actor, effect, {.at = Center(c.actor), .scale = {scale, scale}});
  };
  f["End_50451"] = [isShared](BuffCall& c) {
    if (isShared()) StopEffect(c.actor, c.p.GetS("Effect"), true);
  };
}

// ---- Many marked enemies at once

const List<Ptr<ActorBase>>& Marked(const BuffCall& c, const char* mark) {
  Scan scan{Box(20, 20)};
  scan.filter.ReqBuff = mark;
  return ScanAll(c.actor, scan);
}

void HurtMarked(BuffCall& c) {
  const TriggerRef trigger = Trigger(c.player, 5047);
  if (!trigger) return;
  const Fp share = trigger.v(0);
  const int most = trigger.n(1);
  const List<Ptr<ActorBase>> marked = Marked(c, "50471_target");
  // Strictly more than the limit: with n(1) at 2, three marked actors are needed. The count takes
  // in every one found, while the loop below hurts only players with a last hit.
  if (marked.Count() <= most) return;
  for (const auto& actor : marked) {
    const Ptr<PlayerObj> enemy = AsPlayer(actor);
    const Ptr<ActorHitResult> blow = enemy ? enemy->LastBehitResult : nullptr;
    // The strength is negative: a last hit of 200 with a share of 0.3 gives -60.
    if (blow) AddBuff(enemy, {"1100", Fp::Point05, -(blow->DamageTotal() * share), c.actor});
  }
}

// ---- Shields for one hit

void RaiseShield(const BuffCall& c, Fp dur) {
  AddBuff(c.actor, {"2206", Fp::Point5, 1, c.actor});
  // BreakShield removes 51171 and 5103 together, so both get the same duration here.
  AddBuff(c.actor, {"51171", dur, 1, c.actor});
  AddBuff(c.actor, {"5103", dur, 1, c.actor});
}

void BreakShield(BuffCall& c) {
  if (!Hurts(c.hit)) return;
  c.hit->DamageDetail->ElementDamage = c.hit->DamageDetail->PhsycalDamageTotal = 0;
  RemoveBuff(c.actor, "51171", "5103");
  AddBuff(c.actor, {"2206", Fp::Point1, 1, c.actor});
  c.actor->PlayAudio("sfx_strategy_shieldbreak");
}

void Guard(BuffCall& c) {
  const TriggerRef guard = Trigger(c.owner, 6401);
  if (!guard || (FindBuff(c.attacker, "3006") && !FindBuff(c.actor, "3006_Res"))) return;
  const Fp face = c.actor->DirFp();
  // For an actor at x 5 with face 1, an attacker at x 3 whose attack also has face 1 makes both
  // products positive, and the hit lands. An attacker behind whose attack has face -1 is still
  // blocked.
  const bool isFromBehind =
      (c.actor->PositionFp().x - c.attacker->PositionFp().x) * face > Fp::Zero && c.hit->AttackFace * face > Fp::Zero;
  if (isFromBehind) return;
  BlockHit(c.hit);
  AddBuff(c.actor, {"64011_atk", guard.v(1), guard.v(2), c.owner});
}

}  // namespace

void AddTalentsHits(BuffFuncs& f) {
  AddFactors(f);
  AddStatuses(f);
  AddOnlineEffect(f);
  f["BeHit_50461"] = [](BuffCall& c) {
    if (Hurts(c.hit)) EndIn(c, Fp::Point1);
  };
  // Ends after a hit of any kind, while BeHit_50461 waits for one that does damage.
  f["behit_51071"] = [](BuffCall& c) { EndIn(c, Fp::Point01); };
  f["End_50471"] = HurtMarked;
  f["Start_50491"] = [](BuffCall& c) {
    if (!c.player) return;
    const Fp strength = c.Str();
    // Grows with the stack toward the full strength: 1 stack gives a quarter of it (1 - 1.5/2), 2
    // stacks a half, 5 stacks three quarters.
    AddBuff(c.actor, {"50491_dam", c.Dur(), strength - strength * ((Fp::One + Fp::Point5) / (c.Stack() + 1)), c.actor});
  };
  f("End_51081", "buff 51081_jianshang") = [](BuffCall& c) {
    const TriggerRef trigger = Trigger(c.player, 5108);
    if (!trigger) return;
    const Fp strength = trigger.v(0), dur = trigger.v(2);
    const int most = trigger.n(1);
    if (Marked(c, "51081_target").Count() > most) AddBuff(c.actor, {"51081_jianshang", dur, strength, c.actor});
  };
  f("behit_51091", "buff 51091_jianshang") = [](BuffCall& c) {
    const TriggerRef trigger = Trigger(c.player, 5109);
    if (!trigger) return;
    AddBuff(c.actor, {"51091_jianshang", trigger.v(2), c.Str(), c.actor});
    EndIn(c, Fp::Point01);
  };
  f("Start_51131", "buff 2203") = [](BuffCall& c) {
    const TriggerRef trigger = Trigger(c.player, 5113);
    if (trigger && BuffStack(c.actor, "51131") >= trigger.v(2)) AddBuff(c.actor, {"2203", trigger.v(1), 1, c.actor});
  };
  f("Start_51181", "buff 5103, buff 51171") = [](BuffCall& c) {
    const TriggerRef trigger = Trigger(c.player, 5118);
    if (!trigger || BuffStack(c.actor, "51181") < trigger.v(2)) return;
    RaiseShield(c, trigger.v(1));
    // Clearing the stacks makes the next shield wait for v(2) new ones. Start_51131 leaves its
    // stacks alone.
    RemoveBuff(c.actor, "51181");
  };
  f("Behit_51171", "buff 2206") = BreakShield;
  f("Delay_54201", "buff 54201_dam") = [](BuffCall& c) {
    const Fp dur = c.p.GetFp("dur"), each = c.p.GetFp("strPerStack");
    if (c.player && c.Stack() >= 1) AddBuff(c.actor, {"54201_dam", dur, each * c.Stack(), c.actor});
  };
  f("Repeat_33351", "buff 33351") = [](BuffCall& c) {
    const TriggerRef trigger = Trigger(c.root, 3335);
    if (!trigger) return;
    ParamSet& params = ParamsOf(c.actor);
    const int count = params.GetI("stack");
    params.Set("stack", count + 1);
    // Uses the count from before the increase: a stored 2 gives twice v(0) and leaves 3 for the
    // next run. The count is kept with the actor, not with the buff.
    AddBuff(c.actor, {"33351", 6, trigger.v(0) * count, c.root});
  };
  f["RepeatBreedSan"] = [](BuffCall&) {};  // tables name it
  f["Behit_64011"] = Guard;
  f["Repeat_70061"] = [](BuffCall& c) {
    if (!c.player) return;
    const Ptr<PlayerSkill> skill = c.player->LastSkill();
    // No last skill counts like a wrong one, so the buff goes in both cases.
    if (!skill || skill->SkillType() != static_cast<int32_t>(PlayerSkillGroup::Skill1)) RemoveBuff(c.actor, "70061");
  };
  f["Start_70131"] = [](BuffCall& c) {
    const TriggerRef trigger = Trigger(c.player, 7013);
    if (trigger && c.Stack() >= trigger.n(2)) AddBuff(c.actor, {"70131_dam", trigger.v(3), c.Str(), c.actor});
  };
}

}  // namespace zarn
