/*
 * Supplies the arithmetic, trigonometry and chance of the expression language. Small templates
 * read the arguments as fixed-point numbers, hand them to a plain function and write what it
 * returns, while functions with a varying number of arguments read the list themselves. Entries
 * made by Function, and Pi, are marked as definitive, so the parser may compute them once when
 * their arguments are constant. The random ones are not, since folding would freeze a single draw
 * for good.
 */
#include "app/battle/action/expression/expression.h"
#include "app/battle/core/battle_utils.h"
#include "engine/core/access.h"
#include "fixed/fp_extra.h"

namespace zarn {
namespace {

// Converts whole numbers too, so Abs(-3) gives a fixed-point 3 and not an Int.
Fp Number(const ExpArguments& arguments, size_t index) { return At(arguments, index).ToFp(); }

// Functions of one, two and three numbers. Those of one fail without it, others give nothing.
template <Fp (*function)(Fp)> void One(const ExpArguments& a, ExpValue& result) { result = function(Number(a, 0)); }

template <Fp (*function)(Fp, Fp)> void Two(const ExpArguments& a, ExpValue& result) {
  // With fewer arguments the result is left as it was; those beyond the second are ignored.
  if (a.size() >= 2) result = function(Number(a, 0), Number(a, 1));
}

template <Fp (*function)(Fp, Fp, Fp)> void Three(const ExpArguments& a, ExpValue& result) {
  if (a.size() >= 3) result = function(Number(a, 0), Number(a, 1), Number(a, 2));
}

Fp Floor(Fp x) { return MathFp::floor(x); }
Fp Ceil(Fp x) { return MathFp::ceil(x); }
Fp Round(Fp x) { return MathFp::round(x); }
Fp Sign(Fp x) { return MathFp::sign(x); }
Fp Abs(Fp x) { return Fp::FastAbs(x); }
// Takes degrees, unlike Sin: 30 becomes about 0.5236 radians, whose sine is about 0.5.
Fp SinA(Fp degrees) { return MathFp::sin(degrees * Fp::PiOver180); }
Fp CosA(Fp degrees) { return MathFp::cos(degrees * Fp::PiOver180); }
Fp TanA(Fp degrees) { return MathFp::tan(degrees * Fp::PiOver180); }
// The share is held between 0 and 1, so Lerp(10, 20, 1.5) stops at 20.
Fp Lerp(Fp from, Fp to, Fp part) { return from + MathFpExtra::Clamp01(part) * (to - from); }

// The lower limit wins when they cross.
Fp Clamp(Fp a, Fp lowest, Fp highest) {
  // Clamp(5, 8, 3) first comes down to 3 and is then raised to 8.
  const Fp limited = highest < a ? highest : a;
  return lowest > limited ? lowest : limited;
}

void Magnitude(const ExpArguments& a, ExpValue& result) {
  const Fp x = Number(a, 0), y = Number(a, 1);
  // Both squares and their sum must fit into Fp, so the usable range is much smaller than that of
  // Fp itself. For 3 and 4 it is the root of 25, 5.
  result = MathFp::sqrt(x * x + y * y);
}

bool AreInts(const ExpArguments& arguments) {
  return std::all_of(arguments.begin(), arguments.end(), [](const ExpValue& a) { return a.ValueType == ExpValueType::Int; });
}

// The value that is `Better` than all others: std::less gives the smallest.
template <class Better> void Best(const ExpArguments& arguments, ExpValue& result) {
  // Guards the reads of the first element below; AreInts is true for an empty list and wouldn't
  // stop them.
  if (arguments.empty()) return;
  // A single argument that isn't an Int moves the whole comparison to Fp: Min(2, 3) gives the Int
  // 2, Min(2, 3.5) a fixed-point 2.
  if (AreInts(arguments)) {
    int32_t best = arguments[0].IntV;
    // For Min(4, 2, 7) best goes from 4 to 2 and stays there. Comparing the first element with
    // itself changes nothing.
    for (const ExpValue& a : arguments) best = Better()(best, a.IntV) ? best : a.IntV;
    result = best;
  } else {
    Fp best = arguments[0].ToFp();
    for (size_t i = 1; i < arguments.size(); ++i) {
      const Fp next = arguments[i].ToFp();
      if (!Better()(best, next)) best = next;
    }
    result = best;
  }
}

void IntToStr(const ExpArguments& a, ExpValue& result) {
  if (a.size() == 1) result = std::to_string(a[0].ToInt());
}

void Pi(const ExpArguments&, ExpValue& result) { result = Fp::Pi; }

// ---- Chance: up to 1, up to the only argument, or between two

void Random(const ExpArguments& a, ExpValue& result) {
  // Random(5) scales one draw by 5, and Random(2, 5) draws between the two.
  if (a.size() >= 2) result = BattleUtils::RandomRange(Number(a, 0), Number(a, 1));
  else result = a.empty() ? BattleUtils::Random01() : BattleUtils::Random01() * Number(a, 0);
}

// To either side of 0, or of the first argument
void Spread(const ExpArguments& a, Fp part, ExpValue& result) {
  // With a part of 0.5, the arguments 10 and 2 give 11, and 2 alone gives 1.
  if (a.size() >= 2) result = Number(a, 0) + part * Number(a, 1);
  else result = a.empty() ? part : part * Number(a, 0);
}

void RandomCenter(const ExpArguments& a, ExpValue& result) {
  // Stretches a draw from 0 to 1 over -1 to 1: 0.75 becomes 0.5.
  Spread(a, BattleUtils::Random01() * Fp::Two - Fp::One, result);
}

void RandomCenter2(const ExpArguments& a, ExpValue& result) {
  // Takes two draws where RandomCenter takes one, so swapping the two functions shifts all later
  // draws.
  const Fp first = BattleUtils::Random01();
  const Fp second = BattleUtils::Random01();
  Spread(a, first + second - Fp::One, result);  // more often near the middle
}

// Only for functions that read nothing but their arguments, as it marks them as open to folding.
LibNodeFuncDesc Function(std::string name, LibNodeFuncDesc::LibFunc function) {
  return {.Name = std::move(name), .Func = function, .IsDefinitiveFunc = true};
}

}  // namespace

std::vector<LibNodeFuncDesc> LibraryMath() {
  return {
      {.Name = "Random", .Func = &Random},
      {.Name = "RandomCenter", .Func = &RandomCenter},
      {.Name = "RandomCenter2", .Func = &RandomCenter2},
      Function("Abs", &One<Abs>),
      Function("Min", &Best<std::less<>>),
      Function("Max", &Best<std::greater<>>),
      Function("Floor", &One<Floor>),
      Function("Ceil", &One<Ceil>),
      Function("Round", &One<Round>),
      Function("Clamp", &Three<Clamp>),
      Function("Repeat", &Two<MathFpExtra::Repeat>),
      Function("Sign", &One<Sign>),
      Function("Magnitude", &Magnitude),
      Function("Sin", &One<MathFp::sin>),
      Function("Cos", &One<MathFp::cos>),
      Function("Tan", &One<MathFp::tan>),
      Function("SinA", &One<SinA>),
      Function("CosA", &One<CosA>),
      Function("TanA", &One<TanA>),
      Function("Pow", &Two<MathFp::pow>),
      Function("Lerp", &Three<Lerp>),
      Function("LerpAngle", &Three<MathFpExtra::LerpAngle>),
      Function("MoveTowards", &Three<MathFpExtra::MoveTowards>),
      Function("MoveTowardsAngle", &Three<MathFpExtra::MoveTowardsAngle>),
      Function("PerlinNoise", &Two<MathFpExtra::PerlinNoise>),
      Function("IntToStr", &IntToStr),
      {.FuncType = LibFuncType::GetValue, .Name = "Pi", .Func = &Pi, .IsDefinitiveFunc = true},
  };
}

}  // namespace zarn
