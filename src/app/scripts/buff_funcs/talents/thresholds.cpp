/*
 * Gives the carrier a buff while a measured value passes a limit. Nearly the whole logic lies in a
 * table: a row names the handler, what to measure, the test, the limit and the buff to add, and
 * one function runs any row. A row may depend on a passive, and then it does nothing without it.
 * Two handlers that don't fit the table follow: one counts steps of lost health, the other puts a
 * buff on a group of enemies.
 */
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {
namespace {

enum class Measured { Health, Shield, ShieldRate, Stack };
enum class Limit { Half, Zero, Strength, V0 };
enum class Power { One, Strength, V1 };
using Test = bool (*)(Fp value, Fp limit);

// Lambdas without captures turn into plain function pointers, so a row can simply hold its test.
constexpr Test below = [](Fp value, Fp limit) { return value < limit; };
constexpr Test atMost = [](Fp value, Fp limit) { return value <= limit; };
constexpr Test atLeast = [](Fp value, Fp limit) { return value >= limit; };
constexpr Test above = [](Fp value, Fp limit) { return value > limit; };
constexpr Test equal = [](Fp value, Fp limit) { return value == limit; };

// A buff for the carrier while something passes its limit. Some need a passive, whose values they use.
struct Threshold {
  const char* name;
  // A row with Limit::V0 or Power::V1 must name a family, since Run reads those values from the
  // passive, which stays empty for 0.
  int family;  // 0: none
  Measured measured;
  Test passes;
  Limit limit;
  const char* buff;
  Fp dur;
  Power power;
  const char* ends = nullptr;  // the buff that has served
};

Fp ValueOf(const BuffCall& c, Measured measured) {
  switch (measured) {
    case Measured::Health: return c.actor->Attr->HPR();
    case Measured::Shield: return c.actor->Attr->Shield();
    case Measured::ShieldRate: return c.actor->Attr->ShieldR();
    // Stack ends up here. Health is a share of 1, while a shield or a stack is an amount, so a
    // row's limit must be in the same measure as its value.
    default: return c.Stack();
  }
}

void Run(const Threshold& row, const BuffCall& c) {
  const TriggerRef passive = row.family != 0 ? Trigger(c.player, row.family) : TriggerRef();
  if (row.family != 0 && !passive) return;
  const Fp limit = row.limit == Limit::Half       ? .5_fp
                   : row.limit == Limit::Zero     ? Fp::Zero
                   : row.limit == Limit::Strength ? c.Str()
                                                  : passive.v(0);
  if (!row.passes(ValueOf(c, row.measured), limit)) return;
  const Fp power = row.power == Power::One ? Fp::One : row.power == Power::Strength ? c.Str() : passive.v(1);
  AddBuff(c.actor, {row.buff, row.dur, power});
  // Comes last, so the old buff goes only after the new one was added, and a failed test above
  // leaves it alone.
  if (row.ends) RemoveBuff(c.actor, row.ends);
}

// Repeat_10391 with strength 5 waits for 5 stacks, adds 10391_Self for 10 with power 1, then
// removes 10391. Repeat_10611 and Repeat_10711 give the same buff under opposite tests, one with a
// shield and one without.
const Threshold thresholds[] = {
    {"Repeat_10051", 0, Measured::Health, below, Limit::Half, "10051_add", 1, Power::Strength},
    {"Repeat_10161_baoqi", 0, Measured::Health, below, Limit::Half, "10051_add", 1, Power::Strength},
    {"Hit_10161_baoqi", 0, Measured::Health, below, Limit::Half, "10051_add", 1, Power::Strength},
    {"Behit_10161_baoqi", 0, Measured::Health, below, Limit::Half, "10051_add", 1, Power::Strength},
    {"Repeat_10391", 0, Measured::Stack, atLeast, Limit::Strength, "10391_Self", 10, Power::One, "10391"},
    {"Repeat_10401", 0, Measured::Stack, atLeast, Limit::Strength, "10401_Self", 10, Power::One, "10401"},
    {"Repeat_10421", 1042, Measured::Health, atMost, Limit::V0, "10421_Self", 3, Power::V1},
    {"Start_10431_Self_1", 1043, Measured::Stack, atLeast, Limit::V0, "10431_Self_2", 2, Power::One, "10431_Self_1"},
    {"Repeat_10461", 1046, Measured::Health, atLeast, Limit::V0, "10461_Self", 3, Power::V1},
    {"Repeat_10471", 1047, Measured::Health, atMost, Limit::V0, "10471_Self", 3, Power::V1},
    {"Repeat_10531", 0, Measured::ShieldRate, above, Limit::Strength, "10531_Self", 1, Power::One},
    {"Repeat_10541", 1054, Measured::Health, atMost, Limit::V0, "10541_Self", 3, Power::V1},
    {"Repeat_10542", 1054, Measured::Health, atMost, Limit::V0, "10542_Self", 1, Power::V1, "10542"},
    {"Repeat_10611", 0, Measured::Shield, above, Limit::Zero, "10611_Self", 3, Power::Strength},
    {"Repeat_10681", 1068, Measured::Health, atMost, Limit::V0, "10681_Self", 1, Power::V1},
    {"Repeat_10691", 1069, Measured::Health, atMost, Limit::V0, "10691_Self", 1, Power::V1},
    {"Repeat_10701", 1070, Measured::ShieldRate, above, Limit::V0, "10701_Self", 1, Power::V1},
    {"Repeat_10711", 0, Measured::Shield, equal, Limit::Zero, "10611_Self", 3, Power::Strength},
};

}  // namespace

void AddTalentsThresholds(BuffFuncs& f) {
  for (const Threshold& row : thresholds) f[row.name] = [row](BuffCall& c) { Run(row, c); };
  f["Repeat_10651"] = [](BuffCall& c) {
    const TriggerRef passive = Trigger(c.player, 1065);
    // The step is a divisor below, so zero must not get through.
    if (!passive || passive.v(0) <= Fp::Zero) return;
    // Only whole steps count: at a health rate of 0.35 and a step of 0.2, 0.65 / 0.2 is 3.25,
    // which gives 3 steps and three times the strength.
    const int steps = static_cast<int32_t>((Fp::One - c.actor->Attr->HPR()) / passive.v(0));
    if (steps >= 1) AddBuff(c.actor, {"10651_Self", 3, c.Str() * steps});
  };
  f["End_10061_self"] = [](BuffCall& c) {
    const TriggerRef passive = Trigger(c.player, 1006);
    if (!passive) return;
    const auto& found = ScanAll(c.actor, {.range = Box(10, 10), .filter = FilterOf(c)});
    // With fewer than n(2) found, nobody gets the buff. With enough, the loop goes through all of
    // them, not just the first n(2).
    if (found.Count() < passive.n(2)) return;
    const Fp dur = passive.v(1), str = passive.v(0);
    for (const auto& enemy : found) AddBuff(AsPlayer(enemy), {"10061", dur, str});
  };
  f.Spawn("Repeat_10391", "buff 10391_Self");
  f.Spawn("Repeat_10401", "buff 10401_Self");
  f.Spawn("Repeat_10531", "buff 10531_Self");
  f.Spawn("Start_10431_Self_1", "buff 10431_Self_2");
}

}  // namespace zarn
