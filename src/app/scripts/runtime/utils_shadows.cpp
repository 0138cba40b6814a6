/*
 * Creates a player's shadow attacks: hole bullets, chain links on other actors, strikes, a
 * short-lived copy of the hero and summoned tentacles. Each call gathers bonuses from the player's
 * passives, makes the thing, then gives it timed buffs that carry the strength. Two kinds are
 * capped: chain links are trimmed after the new one is added, tentacles before the new one is
 * summoned. A tentacle can also open a hole through CreateHeiDong.
 */
#include <algorithm>

#include "app/battle/action/action_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "app/scripts/runtime/copies.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/timing.h"
#include "app/scripts/runtime/triggers.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// With too many on the chain the last one out of range is let go, or else the first.
void ShortenChain(const Ptr<PlayerObj>& player, Fp range, int limit) {
  const Ptr<ShadowChain> chain = ShadowChain::Of(player);
  // Reaching the limit is enough to release a link: with a limit of 3, three actors on the chain
  // lose one. A call releases no more than one.
  if (!chain || chain->Actors.Count() < limit || chain->Actors.empty()) return;
  const List<Held<ActorBase>> actors = chain->Actors;
  Ptr<ActorBase> released = actors[0];
  for (const auto& actor : actors) {
    // An empty handle ends the pass with nothing released.
    if (!actor) return;
    // A distance equal to the range counts as out of range. Later matches replace earlier ones.
    if (MathFp::distance(player->PositionFp(), actor->PositionFp()) >= range) released = actor;
  }
  RemoveBuff(released, "34571");
}

// Makes room for one more.
void RetireTentacles(const Ptr<PlayerObj>& player, Fp most) {
  Scan own{Box(20, 20), ActorTargetSort::Default, ActorTargetFactionFilter::ally};
  // CreateChuShou puts this buff on its tentacles, which is how they are told from other allies.
  own.filter.ReqBuff = "34031";
  const auto& tentacles = ScanAll(player, own);
  // The extra 1 is the place for the newcomer: three tentacles with a maximum of 3 give a surplus
  // of 1, while two give 0 and nothing is tagged. A fractional surplus rounds up, since 1.5 lets i
  // be 0 and 1.
  const Fp surplus = tentacles.Count() - most + 1;
  for (int i = 0; Fp(i) < surplus && i < tentacles.Count(); ++i) AddTag(tentacles[i], "Delete");
}

}  // namespace

void ActorFuncUtils::CreateHeiDong(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Fp dur, const std::string& act) {
  FSP_TRACK(3606, pos, dam, dur);
  // Passive 3448 is a trade: it raises the damage here and shortens the duration on the next line.
  // Passive 3444 gives damage from one value and size from another.
  const Fp bonus = Bonus(player, 3444, 1) + Bonus(player, 3448);
  dur += Bonus(player, 3446) - Bonus(player, 3448, 1);
  const Ptr<BulletObj> hole = Shoot(player, {800010, act.empty() ? "Heidong_fly" : act, pos, {}, dam * (1 + bonus)});
  if (!hole) return;
  AddBuff(hole, {"34351_end", dur, 1, player});
  hole->SetScale(1 + Bonus(player, 3444));
}

void ActorFuncUtils::ApplyShadowChain(Ptr<PlayerObj> player, Ptr<ActorBase> actor, Ptr<PlayerTriggerNode> trg,
                                      std::optional<Fp> durOverride) {
  FSP_TRACK(3607);
  if (!actor || HasTag(actor, "Trap", "Stuff")) return;
  // 3457 wins when the player has both passives; 3458 is looked up only without it.
  TriggerRef own = Trigger(player, 3457);
  if (!own) own = Trigger(player, 3458);
  const TriggerRef given = Ref<PlayerTriggerNode>(trg), measure = given ? given : own;
  if (!measure) return;
  // The strengths of both triggers add up, 0.2 and 0.1 giving 0.3, but duration, range and limit
  // come from one alone, the given trigger before the player's own. durOverride replaces only the
  // basic duration, so the bonus from 3462 is still added to it.
  Fp strength = (given ? given.v(0) : Fp::Zero) + (own ? own.v(0) : Fp::Zero);
  Fp duration = durOverride.value_or(measure.v(1)), range = measure.v(2);
  int limit = measure.n(3);
  if (const TriggerRef longer = Trigger(player, 3459)) {
    strength += longer.v(0);
    limit += longer.n(1);
  }
  strength += Bonus(player, 3460);
  duration += Bonus(player, 3462);
  range += Bonus(player, 3462, 1);
  const Ptr<Buff> link = AddBuff(actor, {"34571", duration, strength, player});
  // The range is kept on the link's buff as well as being used for the trimming below.
  if (link && link->ParamSet) link->ParamSet->Set("Range", range);
  ShortenChain(player, range, limit);
}

bool ActorFuncUtils::CreateChuanCi(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Fp scale) {
  FSP_TRACK(3608, pos, dam, scale);
  // The shares are summed and applied once. Passive 3440 counts here and also picks the other
  // action.
  const Fp bonus = Bonus(player, 3427) + Bonus(player, 3437) + Bonus(player, 3440) + Bonus(player, 3441) +
                   Bonus(player, 3452, 1) + Bonus(player, 3464);
  const char* action = Trigger(player, 3440) ? "anci_kongzhong_s" : "anci_kongzhong";
  const Ptr<BulletObj> strike = Shoot(player, {800010, action, pos, {1, 0}, dam * (1 + bonus)});
  if (!strike) return true;
  strike->SetScale(scale * (1 + Bonus(player, 3427, 1)));
  AddBuff(strike, {"3010", 2, 1, player});
  return true;
}

bool ActorFuncUtils::CreateYingziChongci(Ptr<PlayerObj> player, Fp2 pos, Fp dir, Fp dam) {
  FSP_TRACK(3609, pos, dir, dam);
  // The damage isn't dealt here: it rides as the strength of the copy's shadow buff, which lasts
  // 1.5. Gravity is off for the first 0.2.
  const Fp damage = dam * (1 + Bonus(player, 3450)), life = 1 + Fp::Point5;
  const Ptr<PlayerObj> copy = CopyHero(player, {.tags = {"3416"},
                                                .onlyTags = "3416_shadow",
                                                .at = pos,
                                                .dir = dir,
                                                .buffs = {{"shadow_player_3416", life, damage, player},
                                                          {"2206", life, 9, player},
                                                          {"nogravity", Fp::Point2, 1, player}},
                                                .noSkills = true,
                                                .noEffects = true});
  if (copy) {
    // The copy is made with noSkills, so its dash chain is set up here by itself.
    copy->SkillMgr->InitOneCommonSkillChain(static_cast<int32_t>(PlayerSkillGroup::Dash));
    copy->ActionMgr->ChangeAction("stand");
  }
  if (const TriggerRef back = Trigger(player, 3454); back && ChanceOrEqual(back.v(0))) {
    // The player gets this buff even if no copy was made. PosNow and DirNow are written only with
    // a copy, so otherwise they keep what they held.
    AddBuff(player, {"34241", 1, damage, player});
    if (copy) {
      ParamsOf(player).Set("PosNow", copy->PositionFp());
      ParamsOf(player).Set("DirNow", copy->DirFp());
    }
  }
  return true;
}

bool ActorFuncUtils::CreateChuShou(Ptr<PlayerObj> player, Fp numMax, Fp dam, Fp dur, const Any&, Ptr<ActorBase> targ) {
  FSP_TRACK(3610, numMax, dam, dur);
  Fp bonus;
  if (const TriggerRef more = Trigger(player, 3455)) {
    numMax += more.n(0);
    bonus = more.v(1);
  }
  // The raised maximum must be known before this, and the summon must come after, because the
  // surplus already counts the new tentacle.
  RetireTentacles(player, numMax);
  const Ptr<PlayerObj> tentacle = BattleUtilsJs::SummonMonster(player, {.id = 356501,
                                                                        .x = targ->PositionFp().x,
                                                                        .y = OnGround(targ->PositionFp()).y,
                                                                        .dir = 1,
                                                                        .bornAct = "bornAttack",
                                                                        .useSummonerAttr = true});
  if (!tentacle) return true;
  tentacle->InitMonsterInput();
  AddTag(tentacle, "tr3403");
  bonus += Bonus(player, 3410);
  // The passive's value is taken off 2.85, so a value of 2 lengthens the duration by 0.85.
  if (const TriggerRef longer = Trigger(player, 3439)) dur += 2.85_fp - longer.v(1);
  Fp divisor = 1;
  if (const TriggerRef often = Trigger(player, 3422)) {
    divisor = often.v(1);
    bonus += often.v(0);
  }
  // The divisor from passive 3422 cuts the strength while its other value adds to the bonus.
  // Damage 4, bonus 0.5 and divisor 2 give 4 * 0.75 - 1 = 2.
  const Fp strength = dam * ((1 + bonus) / divisor) - 1;
  if (const Ptr<Buff> power = FindBuff(player, "34131")) AddBuff(tentacle, {"34131", dur, power->Strength(), player});
  AddBuff(tentacle, {"34031", dur, strength, player});
  tentacle->ChangeFaction(player->Faction);
  tentacle->SetScale(1 + Fp::Point5);
  if (const TriggerRef hole = Trigger(player, 3438); hole && hole->CDRemain <= Fp::Zero) {
    CreateHeiDong(player, tentacle->PositionFp() + Fp2{0, 1}, hole.v(1), hole.v(0), "Heidong_open");
    // The cooldown starts only when a hole was called for, which keeps the next tentacles from
    // opening one until it has run out.
    hole->SetCD(0, hole.n(2));
  }
  return true;
}

}  // namespace zarn
