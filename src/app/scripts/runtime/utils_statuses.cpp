/*
 * Puts statuses on a target or on the player after the player's passives have changed their
 * duration, strength and damage interval. Most functions follow one path: leave on a null target,
 * adjust the numbers, call AddStatus with a param set, then strip a tag or add companion buffs.
 * The param set carries limits and intervals that the buff's plain fields don't. The returned bool
 * is no sign of success: outside ScanFirePlayers it is true only when AddBuffPoison gets no buff
 * back.
 */
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/triggers.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// Param key under which a status is given its stack limit.
constexpr const char* mostStacks = "OverrideMaxStack";

// A passive raises how often a status stacks.
int StacksWith(const Ptr<PlayerObj>& player, int family, int usual) {
  const TriggerRef more = Trigger(player, family);
  return more ? usual + more.n(0) : usual;
}

// What the player's passives make of a burn. The result is the share that its strength grows by.
Fp FireBonus(const Ptr<PlayerObj>& player, Fp& duration, Fp& updateInterval) {
  // Duration and interval are changed in the caller's variables, so this has to run before the
  // status is built from them.
  Fp bonus;
  const TriggerRef longer = Trigger(player, 2404);
  if (longer) duration += longer.v(0);
  if (const TriggerRef crowd = Trigger(player, 2405)) {
    // The scan refreshes buff 24051, whose strength is read on the next line; the other way round
    // the bonus would lag behind the number of burning targets.
    ActorFuncUtils::ScanFirePlayers(player, crowd.v(0), crowd.v(1));
    if (const Ptr<Buff> strength = FindBuff(player, "24051")) bonus = strength->Strength();
  }
  if (const TriggerRef faster = Trigger(player, 2409)) {
    bonus += faster.v(0);
    // One value raises strength and shortens the interval: 0.25 turns an interval of 1 into 0.8.
    updateInterval = updateInterval / (1 + faster.v(0));
  }
  if (longer) bonus += longer.v(1);
  return bonus + Bonus(player, 2480);
}

}  // namespace

bool ActorFuncUtils::AddBuffSlow(Ptr<PlayerObj> player, Ptr<PlayerObj> target, Fp buffDur, Fp buffStr, int32_t buffStack,
                                 bool notag) {
  FSP_TRACK(3542, buffDur, buffStr, buffStack, notag);
  if (!target) return false;
  if (const TriggerRef longer = Trigger(player, 2234)) {
    buffDur += longer.v(0);
    // This comes before the cooldown test, so it lands even when the slow itself is held back.
    AddBuff(target, {"22341", buffDur, longer.v(1), player});
  }
  // The cooldown sits on the target for 0.1, so it also holds back a slow from another player.
  if (FindBuff(target, "2102_cd")) return false;
  const Ptr<Buff> slow = AddStatus(target, {"2102", buffDur, buffStr, player, buffStack});
  if (notag) StripTag(slow, "slow");
  AddBuff(target, {"2102_cd", Fp::Point1, 1, player});
  return false;
}

bool ActorFuncUtils::AddBuffPoison(Ptr<PlayerObj> player, Ptr<PlayerObj> target, Fp buffDur, Fp buffStr1119, Fp buffStr1123,
                                   Fp updateInterval, bool notag) {
  FSP_TRACK(3543, buffDur, buffStr1119, buffStr1123, updateInterval, notag);
  if (!target) return false;
  if (const Ptr<Buff> power = FindBuff(player, "23061")) {
    // A power of 0.25 turns strength 100 into 125 and an interval of 1 into 0.8.
    buffStr1119 = buffStr1119 * (1 + power->Strength());
    updateInterval = updateInterval / (1 + power->Strength());
  }
  const Ptr<Buff> poison = AddStatus(
      target, {"1119", buffDur, buffStr1119, player, 1, MakeParams({{mostStacks, 1}, {damageInterval, updateInterval}})});
  if (!poison) return true;
  if (!poison->ParamSet) poison->ParamSet = MakeRef<ParamSet>();
  // QuickenPoison scales from this figure, so it must be the strength the poison started with.
  poison->ParamSet->Set("OriginalStr", buffStr1119);
  if (notag) StripTag(poison, "poison");
  AddBuff(target, {"1123", buffDur, buffStr1123 + Bonus(player, 2304), player});
  return false;
}

bool ActorFuncUtils::AddBuffElec(Ptr<PlayerObj> player, Ptr<PlayerObj> target, Fp buffDur, Fp buffStr10001,
                                 Fp updateInterval, bool notag) {
  FSP_TRACK(3544, buffDur, buffStr10001, updateInterval, notag);
  if (!target) return false;
  // Both shares are summed first, so 0.1 and 0.2 make the shock 1.3 times as strong.
  const Fp bonus = Bonus(player, 2132) + Bonus(player, 2144, 1);
  const Ptr<Buff> shock = AddStatus(target, {"10001", buffDur, buffStr10001 * (1 + bonus), player, 1,
                                             MakeParams({{mostStacks, 1}, {damageInterval, updateInterval}})});
  if (notag) StripTag(shock, "elec");
  return false;
}

bool ActorFuncUtils::AddBuff22151(Ptr<PlayerObj> player, Ptr<PlayerObj> target, Fp buffDur, Fp buffStr, Fp updateInterval) {
  FSP_TRACK(3545, buffDur, buffStr, updateInterval);
  if (!target) return false;
  buffDur = buffDur * (1 + Bonus(player, 2220));
  // The passives divide one after the other: an interval of 1.2 with shares 0.2 and 0.25 becomes
  // 1, then 0.8.
  updateInterval = updateInterval / (1 + Bonus(player, 2233)) / (1 + Bonus(player, 2240, 1));
  const Ptr<Buff> refill = AddStatus(
      target, {"22151", buffDur, buffStr, player, 1, MakeParams({{mostStacks, 1}, {damageInterval, updateInterval}})});

  const TriggerRef usual = Trigger(player, 2215), better = Trigger(player, 2225), more = Trigger(player, 2242);
  int count = usual ? usual.n(3) : 0;
  if (better) {
    // Passive 2225 replaces the count from 2215 instead of adding to it; 2242 adds to whichever
    // holds.
    count = better.n(3);
    if (refill) refill->Source = better->IdStringCached;
  }
  if (more) count += more.n(0);
  ParamSet& params = ParamsOf(player);
  const int left = params.GetI("RemainingBullets");
  // Refilling stops at three loads. With a count of 6, 17 left becomes 23, while 18 left stays as
  // it is. A count of 0 also ends here unless the stored number is negative.
  if (left >= 3 * count) return false;
  params.Set("RemainingBullets", left + count);
  if (better) better->DisplayCount = std::to_string(left + count);
  return false;
}

bool ActorFuncUtils::ScanFirePlayers(Ptr<PlayerObj> player, Fp str, Fp max_str) {
  FSP_TRACK(3546, str, max_str);
  Scan burning{Box(10, 10)};
  burning.filter.ReqBuffTag = "fire";
  const int count = ScanAll(player, burning).Count();
  if (count == 0) return false;
  // The strength grows with each burning target up to max_str: 0.05 for four targets would be 0.2,
  // but a maximum of 0.15 holds it there. The buff lasts 1, so the bonus fades unless the scan is
  // repeated.
  return Give(player, {"24051", 1, MathFp::min(max_str, str * count), player});
}

bool ActorFuncUtils::AddBuffFire(Ptr<PlayerObj> player, Ptr<PlayerObj> target, Fp buffDur, Fp buffStr1116, Fp updateInterval,
                                 bool notag) {
  FSP_TRACK(3547, buffDur, buffStr1116, updateInterval, notag);
  if (!target) return false;
  // Must come before AddStatus, as it also rewrites buffDur and updateInterval.
  const Fp bonus = FireBonus(player, buffDur, updateInterval);
  const Ptr<Buff> fire = AddStatus(
      target, {"1116", buffDur, buffStr1116 * (1 + bonus), player, 1, MakeParams({{damageInterval, updateInterval}})});
  if (notag) StripTag(fire, "fire");
  return false;
}

bool ActorFuncUtils::AddBuffFire_bl(Ptr<PlayerObj> player, Ptr<PlayerObj> target, Fp buffDur, Fp buffStr1116,
                                    int32_t buffStack, Fp updateInterval) {
  FSP_TRACK(3548, buffDur, buffStr1116, buffStack, updateInterval);
  if (!target) return false;
  Fp bonus = FireBonus(player, buffDur, updateInterval);
  if (const Ptr<Buff> skills = FindBuff(player, "1314")) bonus += skills->Strength();
  const Ptr<Buff> fire = AddStatus(target, {"1116_bl", buffDur, buffStr1116 * (1 + bonus), player, buffStack,
                                            MakeParams({{damageInterval, updateInterval}})});
  if (fire && HasAny(player, {2401, 2403, 2438})) {
    // This burn counts as "fire" through one of the three passives. Or-ing the mask keeps the tags
    // it already has.
    fire->ForceChangeTagMask(fire->TagMask | Buff::TagMaskByTagName("fire"));
  }
  return false;
}

bool ActorFuncUtils::AddBuffHuoJingLing(Ptr<PlayerObj> player, Fp buffDur, Fp dam, Fp addSpeed) {
  FSP_TRACK(3549, buffDur, dam, addSpeed);
  // The 1 is already included, so the same factor multiplies damage and divides the interval: with
  // 1.25, 100 becomes 125 and 1 becomes 0.8.
  const Fp bonus = 1 + Bonus(player, 2458);
  AddStatus(player, {"24551", buffDur, dam * bonus, player, 1, MakeParams({{damageInterval, addSpeed / bonus}})});
  return false;
}

bool ActorFuncUtils::AddBuffDark(Ptr<PlayerObj> player, Ptr<PlayerObj> target, Fp buffDur, Fp buffStr1124) {
  FSP_TRACK(3550, buffDur, buffStr1124);
  AddStatus(target,
            {"1124", buffDur + Bonus(player, 2504), buffStr1124, player, 1,
             MakeParams({{mostStacks, StacksWith(player, 3308, 1)}})},
            true);
  return false;
}

bool ActorFuncUtils::AddBuffDelayPoison(Ptr<PlayerObj> player, Ptr<PlayerObj> target, Fp buffDur, Fp buffStr1126) {
  FSP_TRACK(3551, buffDur, buffStr1126);
  if (Trigger(player, 3340)) AddBuff(target, {"33401", 9999, 1, player});
  AddStatus(target, {"1126", buffDur + Bonus(player, 3306), buffStr1126, player, 1,
                     MakeParams({{mostStacks, StacksWith(player, 3308, 1)}})});
  return false;
}

bool ActorFuncUtils::AddBuffBlood(Ptr<PlayerObj> player, Ptr<PlayerObj> target, Fp buffDur, Fp buffStr1118) {
  FSP_TRACK(3552, buffDur, buffStr1118);
  if (Trigger(player, 3220)) AddBuff(target, {"32201_count", 5, 1, player});
  AddStatus(target,
            {"1118", buffDur * (1 + Bonus(player, 3217)), buffStr1118, player, 1,
             MakeParams({{mostStacks, StacksWith(player, 3216, 5)}})},
            true);
  return false;
}

bool ActorFuncUtils::AddBuffKillPoison(Ptr<PlayerObj> player, Ptr<PlayerObj> target, Fp buffStr, Fp buffStrForBoss,
                                       Fp durDecrease, bool spread, bool notag) {
  FSP_TRACK(3553, buffStr, buffStrForBoss, durDecrease, spread, notag);
  if (!target) return false;
  const Fp stronger = 1 + Bonus(player, 3363), sooner = Bonus(player, 3357);
  buffStr = buffStr * stronger;
  buffStrForBoss = buffStrForBoss * stronger;

  // It kills when its time is up.
  const bool isTough = HasTag(target, "Boss", "PvpPlayer");
  // For ordinary targets the time is health over strength, so buffStr must not be zero. Health
  // 100, strength 20, durDecrease 1 and sooner 1 give 3, and the 1 added below makes 4. Tough
  // targets ignore health and durDecrease: the same sooner gives 4.5, then 5.5.
  Fp duration = isTough ? 5 - sooner / 2 : target->Attr->HP() / buffStr - durDecrease - sooner;
  duration += 1;
  if (duration <= Fp::Zero) duration = 1;
  const Ptr<Buff> old = FindBuff(target, "33551");
  // A spreading poison may replace a longer one, but only if the old has more than 1 left; an old
  // one about to end is left alone.
  if (old && spread && old->TimeRemain() > Fp::One && duration < old->TimeRemain()) RemoveBuff(target, "33551");
  const Ptr<Buff> poison = AddStatus(
      target, {"33551", duration, buffStrForBoss, player, 1, MakeParams({{mostStacks, 1}, {"Spread", spread ? 1 : 0}})});
  if (notag) StripTag(poison, "poison");
  return false;
}

bool ActorFuncUtils::AddBuffLightMark(Ptr<PlayerObj> player, Ptr<PlayerObj> target, Fp dur, Fp buffStr, bool notag) {
  FSP_TRACK(3554, dur, buffStr, notag);
  // One hit is the least without a bonus; a bonus of 2 allows 3.
  const Fp hits = 1 + Bonus(player, 3551, 1);  // until it is used up
  const Ptr<Buff> mark = AddStatus(target, {"35501", dur, buffStr, player, 1, MakeParams({{"maxHit", hits}})});
  if (notag) StripTag(mark, "lightmark");
  return false;
}

bool ActorFuncUtils::AddBuffGuangdun(Ptr<PlayerObj> player, Ptr<PlayerObj> target, Fp buffDur, Fp buffStr35321) {
  FSP_TRACK(3555, buffDur, buffStr35321);
  AddStatus(target, {"35321", buffDur, buffStr35321, player}, true);
  return false;
}

bool ActorFuncUtils::AddBuffHot(Ptr<PlayerObj> player, Fp buffDur, Fp buffStr26011_debuff, Fp buffStr26011) {
  FSP_TRACK(3556, buffDur, buffStr26011_debuff, buffStr26011);
  // Scaled first, because the buffs below share the longer duration; only 50231 brings its own.
  buffDur = buffDur * (1 + Bonus(player, 2603));
  if (const TriggerRef firm = Trigger(player, 2602)) {
    AddBuff(player, {"26021_bati", buffDur, 7, player});
    AddBuff(player, {"26021", buffDur, firm.v(0), player});
  }
  if (const TriggerRef burst = Trigger(player, 5023)) AddBuff(player, {"50231", burst.v(0), burst.v(1), player});
  AddStatus(player, {"26011", buffDur, buffStr26011, player, 1, MakeParams({{mostStacks, 1}})});
  AddBuff(player, {"26011_debuff", buffDur, buffStr26011_debuff, player});
  return false;
}

bool ActorFuncUtils::AddBuffMoveSpeed(Ptr<PlayerObj> player, Fp buffDur, Fp buffStr) {
  FSP_TRACK(3557, buffDur, buffStr);
  buffDur = buffDur * (1 + Bonus(player, 2903));
  AddStatus(player, {"1202", buffDur, buffStr, player});
  // Either passive is enough, and having both still adds the buff once.
  if (HasAny(player, {2904, 2905})) AddBuff(player, {"29041", buffDur, 1, player});
  return false;
}

// Works from the stored first strength, so calls don't compound: with 100, a call by 0.5 gives 150
// and a later one by 0.2 gives 120, not 180. The poison needs a ParamSet, which AddBuffPoison
// makes sure of.
void QuickenPoison(const Ptr<Buff>& poison, Fp by) {
  ParamSet& own = *poison->ParamSet;
  // A poison without a stored strength gets its present one, which must happen before
  // ChangeStrength alters it.
  if (own.FindIndexByKey("OriginalStr") < 0) own.Set("OriginalStr", poison->Strength());
  // The interval is worked out from 1, not from the poison's own interval: by 0.25 gives 0.8.
  poison->OverrideBuffLogicDamageInterval = Fp::One / (Fp::One + by);
  poison->ChangeStrength(own.GetFp("OriginalStr") * (Fp::One + by));
}

}  // namespace zarn
