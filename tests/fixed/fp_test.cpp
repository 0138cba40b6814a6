/*
 * Compares Fp with the oracle, raw value by raw value, and then pins single results as literals.
 * ForPairs feeds the same pairs of edge and random values to Fp and to the oracle, which must
 * agree to the last bit. The later tests cover what the oracle leaves out: the tables, the reading
 * of texts, faults, random numbers and vectors. Faults are observed through the global fixedHooks,
 * which FaultOf sets and clears around a single action.
 */
#include "fixed/fp.h"

#include <gtest/gtest.h>

#include <random>

#include "fixed/fixed_hooks.h"
#include "fixed/fp_math.h"
#include "fixed/oracle.h"

namespace zarn {
namespace {

using Detmath::FixedPoint::Random;

// Raw values next to which a rule changes: zero, one, the codes at both ends of the range, quarter
// turns, and 2.5 and -1.5, which lie halfway between whole numbers.
constexpr int64_t edges[] = {0,
                             1,
                             -1,
                             2,
                             -2,
                             3,
                             Fp::ONE - 1,
                             Fp::ONE,
                             Fp::ONE + 1,
                             -Fp::ONE,
                             -Fp::ONE - 1,
                             7 * Fp::ONE,
                             Fp::POINT_5,
                             Fp::PI,
                             INT32_MAX* Fp::ONE,
                             INT32_MIN* Fp::ONE,
                             Fp::NAN_,
                             Fp::INF,
                             Fp::NEGINF,
                             Fp::MAXVALUE,
                             Fp::MINVALUE,
                             INT64_MIN,
                             INT64_MIN + 1,
                             int64_t{1} << 62,
                             -(int64_t{1} << 62),
                             (int64_t{1} << 62) - 1,
                             int64_t{1} << 48,
                             int64_t{1} << 47,
                             -Fp::PI,
                             Fp::PI_OVER_2,
                             Fp::PI_OVER_2 + 1,
                             -Fp::PI_OVER_2,
                             Fp::PI_TIMES_2,
                             -Fp::PI_TIMES_2,
                             Fp::REDUCTION_PI,
                             5 * Fp::POINT_5,
                             -3 * Fp::POINT_5,
                             Fp::LOG2MAX,
                             Fp::LOG2MAX - 1,
                             -Fp::LOG2MAX};

// Calls it with every pair of edge values, then with random ones of all sizes; many of those are whole
// numbers, and many have a product or a quotient at the end of the range.
template <class Check> void ForPairs(int count, Check check) {
  for (const int64_t a : edges) {
    for (const int64_t b : edges) check(a, b);
  }
  // The seed is constant, so a failing pair comes up again in the next run.
  std::mt19937_64 random(5);
  const auto draw = [&](uint64_t leastShift = 0) {
    // The shift is drawn evenly, so small sizes are as frequent as large ones. With a leastShift
    // of 40 the result lies between -2^23 and 2^23 before the mask.
    const int64_t raw = static_cast<int64_t>(random()) >> (leastShift + random() % (64 - leastShift));
    // One in eight loses its lower 32 bits and becomes whole, since whole operands take a path of
    // their own in multiplication and division.
    return random() % 8 == 0 ? raw & ~int64_t{UINT32_MAX} : raw;
  };
  // An ASSERT leaves only the check it stands in, so the loop has to look for the failure itself
  // to stop.
  for (int i = 0; i < count && !testing::Test::HasFatalFailure(); ++i) {
    const int64_t a = draw();
    // Beyond two in size, 2^95 / a stays below 2^62, so the cast to int64_t and the small addition
    // cannot overflow.
    if (i % 4 == 0 && (a > Fp::TWO || a < -Fp::TWO)) {
      const auto twin = static_cast<int64_t>(0x1p95 / static_cast<double>(a));  // a * twin is about 2^63 raw
      check(a, twin + draw(40));
      // For a = 2^40 this is about 2^9, and (2^40 * 2^32) / 2^9 = 2^63. The small draw moves the
      // quotient to either side of the limit.
      check(a, (a >> 31) + draw(40));  // and a / this one
    } else {
      check(a, draw());
    }
  }
}

// Needs variables named a and b where it is used, as it prints them with the text of the failing
// expression.
#define EXPECT_RAW(result, expected) ASSERT_EQ((result).value, expected) << #result << " of " << a << " and " << b

TEST(Fp, OperatorsFollowTheirRules) {
  ForPairs(1'000'000, [](int64_t a, int64_t b) {
    const Fp x = Fp::RawFp(a), y = Fp::RawFp(b);
    EXPECT_RAW(x + y, oracle::Add(a, b));
    EXPECT_RAW(x - y, oracle::Subtract(a, b));
    EXPECT_RAW(x * y, oracle::Multiply(a, b));
    EXPECT_RAW(x / y, oracle::Divide(a, b));
    EXPECT_RAW(x % y, oracle::Remainder(a, b));
    EXPECT_RAW(Fp::FastMul(x, y), oracle::FastMultiply(a, b));
    // Keeps the lower half of b, so the edges also supply the hard int32_t factors: raw -1 gives
    // -1, and one half, raw 2^31, gives INT32_MIN.
    const auto n = static_cast<int32_t>(b);
    EXPECT_RAW(x * n, oracle::MultiplyInt(n, a));
    EXPECT_RAW(x / n, oracle::DivideInt(a, n));
    // One bit for each comparison, so a single assertion covers all five and the differing bit
    // tells which is wrong. Equality is that of the raw values, so NaN equals itself.
    const int orders = (x < y) | (x <= y) << 1 | (x > y) << 2 | (x >= y) << 3 | (x == y) << 4;
    ASSERT_EQ(orders, oracle::Less(a, b) | oracle::LessEqual(a, b) << 1 | oracle::Greater(a, b) << 2 |
                          oracle::LessEqual(b, a) << 3 | (a == b) << 4)
        << a << " " << b;
  });
}

TEST(Fp, FunctionsFollowTheirRules) {
  ForPairs(1'000'000, [](int64_t a, int64_t b) {
    const Fp x = Fp::RawFp(a), y = Fp::RawFp(b);
    EXPECT_RAW(Fp::Floor(x), oracle::Floor(a));
    EXPECT_RAW(Fp::Ceiling(x), oracle::Ceiling(a));
    EXPECT_RAW(Fp::Round(x), oracle::Round(a));
    EXPECT_RAW(Fp::Abs(x), oracle::Absolute(a));
    EXPECT_RAW(-x, oracle::Negate(a));
    EXPECT_RAW(Fp::Sqrt(x), oracle::SquareRoot(a));
    // The oracle interpolates in Fp's own table, so this checks only the steps around it;
    // TablesHoldTheirFunctions checks the entries.
    EXPECT_RAW(Fp::Sin(x), oracle::Sine(Fp::SinLUT, a));
    EXPECT_RAW(Fp::Cos(x), oracle::Cosine(Fp::SinLUT, a));
    EXPECT_RAW(Fp::Tan(x), oracle::Tangent(Fp::TanLUT, a));
    EXPECT_RAW(Fp::Atan2(x, y), oracle::ArcTangent(a, b));
    EXPECT_RAW(Fp::Pow2(x), oracle::PowerOfTwo(a));
    // Log2 reports a fault for zero and below, which TellsWhatIsWrong covers. The return skips
    // only the rest of this pair.
    if (a <= 0) return;
    EXPECT_RAW(Fp::Log2(x), oracle::Logarithm(a));
    EXPECT_RAW(Fp::Pow(x, y), oracle::Power(a, b));
  });
}

TEST(Fp, TablesHoldTheirFunctions) {
  const std::vector<int64_t> sines = oracle::Table(&std::sin, Fp::ONE), tangents = oracle::Table(&std::tan, Fp::INF);
  for (size_t i = 0; i < 4096; ++i) {
    EXPECT_LE(std::abs(Fp::SinLUT[i] - sines[i]), 1) << i;
    // The tangent grows steeply towards the quarter turn, so its tolerance grows too: entry 4094
    // is about 2606.96, which allows a difference of 2607 raw.
    EXPECT_LE(std::abs(Fp::TanLUT[i] - tangents[i]), 1 + tangents[i] / Fp::ONE) << i;
  }
  // Entry 1365 of 4095 is a third of the quarter turn, 30 degrees. Its sine is one half, raw
  // 2147483648, but the table holds one less.
  EXPECT_EQ(Fp::SinLUT[1365], 2147483647);
  EXPECT_EQ(Fp::TanLUT[4094], 11196798664772);
}

TEST(Fp, KnowsItsCodes) {
  const Fp inf = Fp::Inf, negInf = Fp::NegInf, nan = Fp::NaN;
  const struct {
    Fp result, expected;
  } cases[] = {{inf + negInf, nan},
               {inf - inf, nan},
               {inf - negInf, inf},
               {negInf - 1, negInf},
               {Fp::MaxValue + 1, inf},
               {inf * Fp::Point5, inf},
               {inf * -Fp::Point5, negInf},
               {inf * Fp::Zero, nan},
               {negInf / 0, inf},
               {inf / 0, inf},
               {Fp::Zero / 0, nan},
               {Fp::Zero / inf, nan},
               {Fp(5.5) / inf, 0},
               {Fp::MinValue % negInf, 0},
               {Fp(3) % 0, 3},
               {Fp::Round(Fp(2.5)), 2},
               {Fp::Round(Fp(3.5)), 4},
               {Fp::Round(Fp(-2.5)), -2},
               {Fp::Ceiling(Fp(-0.5)), 0},
               {Fp::One / Fp::Three, Fp::OneOver3},
               {Fp::One / Fp::RawFp(3), Fp::RawFp(6148914691236517205)},
               {Fp::RawFp(-3) / Fp::Two, Fp::RawFp(-1)},
               {Fp::RawFp(3) / Fp::RawFp(2), Fp(1.5)}};
  for (const auto& [result, expected] : cases) {
    EXPECT_EQ(result.value, expected.value) << "case " << &result - &cases[0].result;
  }
  // NaN is equal to itself, unlike a floating-point NaN, yet every ordering with it is false,
  // including >= and <=.
  EXPECT_TRUE(nan == nan);
  EXPECT_FALSE(nan < 1 || nan >= 1 || 1 <= nan || 1 > nan || nan > 1 || 1 < nan);
  // The cast rounds down, not towards zero: the smallest step below 0 becomes -1.
  EXPECT_EQ(static_cast<int32_t>(Fp::RawFp(-1)), -1);
  EXPECT_EQ(Fp(1e10).value, Fp::INF);
  EXPECT_EQ(Fp(-1e10).value, Fp::NEGINF);
  EXPECT_TRUE(Fp::NaN.ToString().ends_with("(NaN)"));
}

TEST(Fp, ReadsTexts) {
  // Reading ends at an f or F and after the ninth decimal, so what follows there is not looked at,
  // not even an x. The fraction is cut off, not rounded: 0.1 * 2^32 = 429496729.6 gives 429496729.
  const struct {
    const char* text;
    int64_t raw;
  } good[] = {{"-0.5f", -2147483648},
              {"1.1234567891x", Fp::Convert("1.123456789").value},
              {"-", 0},
              {"0.1", 429496729},
              {"2147483647", int64_t{INT32_MAX} << 32},
              {"3F9", 3 * Fp::ONE},
              {".25", Fp::ONE / 4},
              {"7.", 7 * Fp::ONE}};
  for (const auto& [text, raw] : good) EXPECT_EQ(Fp::Convert(text).value, raw) << text;
}

// What an action fails with, as "kind: message".
template <class Action> std::string FaultOf(Action action) {
  // Throwing leaves the failing function at once, and the number before the colon is the value of
  // the FixedFault.
  fixedHooks.fail = [](FixedFault fault, const std::string& message) {
    throw std::runtime_error(std::to_string(static_cast<int>(fault)) + ": " + message);
  };
  std::string text = "none";
  try {
    action();
  } catch (const std::runtime_error& error) {
    text = error.what();
  }
  // Clears the hook again, on which the last check of TellsWhatIsWrong relies.
  fixedHooks.fail = nullptr;
  return text;
}

TEST(Fp, TellsWhatIsWrong) {
  for (const std::string text : {"", "1x", "1.2.3", "+1", " 1", "1e5", "--1"}) {
    EXPECT_EQ(FaultOf([&] { Fp::Convert(text); }), "0: Invalid value(" + text + ") to convert.");
  }
  // The third would fit again after it has wrapped around.
  for (const std::string text : {"2147483648", "99999999999", "5000000000", "-2147483648"}) {
    // 5000000000 less 2^32 is 705032704, which looks valid, so the size has to be checked before
    // the digits wrap.
    EXPECT_EQ(FaultOf([&] { Fp::Convert(text); }), "1: Value was either too large or too small for an Fp " + text);
  }
  EXPECT_EQ(FaultOf([] { Fp::Log2(0); }), "2: Non-positive 0(0) value passed to Ln");
  EXPECT_EQ(FaultOf([] { Fp::Pow(-2, 2); }), "2: Non-positive FFFFFFFE00000000(-2) value passed to Ln");
  EXPECT_EQ(FaultOf([] { Fp::InterpolateWithSinLUT(2, false); }), "2: No quarter turn has the angle 2");
  EXPECT_EQ(FaultOf([] { Fp::InterpolateWithTanLUT(-1, true); }), "2: No quarter turn has the angle -1");
  EXPECT_THROW(Fp::Log2(-1), std::runtime_error) << "also without a hook";
}

TEST(MathFp, KeepsItsOrderWithWhatIsNoNumber) {
  const Fp nan = Fp::NaN;
  // Comparisons with NaN are false and the second argument is then the result, so swapping the
  // arguments changes the outcome.
  EXPECT_EQ(MathFp::min(nan, 1), Fp(1));
  EXPECT_EQ(MathFp::max(nan, 1), Fp(1));
  EXPECT_EQ(MathFp::max(Fp(1), nan), nan);
  // With the bounds the wrong way round, the lower one wins.
  EXPECT_EQ(MathFp::clamp(Fp(5), 3, 1), Fp(3));
  EXPECT_EQ(MathFp::normalizesafe({0, 0}, {7, 7}), Fp2(7, 7));
  // The square of raw 1 is 2^-64, which becomes 0, so this vector counts as having no length.
  EXPECT_EQ(MathFp::normalizesafe({Fp::RawFp(1), 0}, {7, 7}), Fp2(7, 7));
  EXPECT_EQ(MathFp::normalize(Fp2(0, 0)).x, nan);
  EXPECT_EQ(Fp::Atan2(0, -1), Fp::Pi);
  // The exact angle is about -2.3562; the expected value includes the error of the approximation.
  EXPECT_NEAR(static_cast<double>(Fp::Atan2(-1, -1)), -2.3520, 1e-3);
  EXPECT_EQ(Fp::Pow(0, -1), nan);
  EXPECT_EQ(Fp::Pow2(31), Fp::MaxValue);
  EXPECT_EQ(Fp::Log2(8), Fp(3));
}

TEST(Random, DrawsTheKnownSequence) {
  Random random(1);
  // The constructor already advances the state once, and NextState returns the state from before
  // its step, so 270369 appears again as the first draw.
  EXPECT_EQ(random.state, 270369u);
  Random copy = random;
  for (uint32_t expected : {270369u, 67634689u, 2647435461u}) EXPECT_EQ(random.NextState(), expected);
  EXPECT_EQ(random.state, 307599695u);
  // The state is scaled to the range: 2647435461 is about 0.616 of 2^32, which gives 6 out of 10.
  // The copy draws from its own state, untouched by the draws above.
  for (int expected : {0, 0, 6}) EXPECT_EQ(copy.NextInt(0, 10), expected);
  EXPECT_EQ(Random(1).NextFp().value, 270369);
  EXPECT_EQ(Random(0).NextFp(2, 3), Fp(2));
}

TEST(Vectors, ComputeByComponent) {
  using Detmath::FixedPoint::int2, Detmath::FixedPoint::uint2, Detmath::FixedPoint::bool2;
  EXPECT_EQ(Fp2(1) / Fp2(2, 0), Fp2(Fp::Point5, Fp::Inf));
  EXPECT_EQ(Fp::One / Fp2(2, 4), Fp2(Fp::Point5, Fp::OneOver4));
  EXPECT_TRUE((Fp2(1, 2) < Fp2(2, 2)).Equals({true, false}));
  EXPECT_TRUE((Fp2(3, 1) >= Fp(2)).Equals({true, false}));
  EXPECT_TRUE(MathFp::equal({Fp::NaN, 1}, {Fp::NaN, 2}).Equals({true, false}));
  // 2^31 shifted up by 32 bits reaches the sign bit, so large unsigned values turn negative.
  EXPECT_EQ(Fp2(uint2{1u << 31, 0}).x.value, INT64_MIN);
  // Whole-number vectors define what C++ leaves undefined: division by 0 gives 0, and INT32_MIN /
  // -1 stays INT32_MIN.
  EXPECT_TRUE((int2{7, -7} / int2{2, 0}).Equals({3, 0}));
  EXPECT_TRUE((int2{INT32_MIN, 1} / int2{-1, 1}).Equals({INT32_MIN, 1}));
  EXPECT_EQ(Fp2(1, 2).yxy(), Fp3(2, 1, 2));
  EXPECT_EQ(Fp2(1, 2).yyxy(), Fp4(2, 2, 1, 2));
  // Each row is multiplied with the column vector: 1 * 1 + 2 * 0 + 3 * 2 = 7.
  EXPECT_EQ(MathFp::mul(Fp3x3(1, 2, 3, 4, 5, 6, 7, 8, 9), Fp3(1, 0, 2)), Fp3(7, 16, 25));
  EXPECT_EQ(MathFp::reflect({1, -1}, {0, 1}), Fp2(1, 1));
  EXPECT_EQ(MathFp::lerp(Fp2(0, 4), Fp2(2, 0), Fp::Point5), Fp2(1, 2));
}

TEST(Vectors, PrintAndHashByTheirWholeParts) {
  EXPECT_EQ(Fp2(1, Fp(2.5)).ToString(), "<1, 2.5>");
  EXPECT_EQ(Fp3x3::identity.ToString(), "Fp3x3(1, 0, 0,  0, 1, 0,  0, 0, 1)");
  EXPECT_EQ(Fp4x4::identity.ToString(), "Fp4x4(1, 0, 0, 0,  0, 1, 0, 0,  0, 0, 1, 0,  0, 0, 0, 1)");
  // Only the whole parts 1 and 2 enter the hash, so unequal vectors may share one.
  EXPECT_EQ(Fp2(Fp(1.25), Fp(2.75)).GetHashCode(), Fp2(Fp(1.5), 2).GetHashCode());
}

}  // namespace
}  // namespace zarn
