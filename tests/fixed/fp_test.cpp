#include "fixed/fp.h"

#include <gtest/gtest.h>

#include <fstream>
#include <iterator>
#include <random>

#include "fixed/fp_math.h"

namespace zarn {
namespace {

using Detmath::FixedPoint::Fp;
using Detmath::FixedPoint::Random;

constexpr int64_t edges[] = {
    0, 1, -1, 2, -2, 3, Fp::ONE - 1, Fp::ONE, Fp::ONE + 1, -Fp::ONE, -Fp::ONE - 1, 7 * Fp::ONE, Fp::POINT_5, Fp::PI,
    INT32_MAX * Fp::ONE, INT32_MIN * Fp::ONE, Fp::NAN_, Fp::INF, Fp::NEGINF, Fp::MAXVALUE, Fp::MINVALUE, INT64_MIN,
    INT64_MIN + 1, int64_t{1} << 62, -(int64_t{1} << 62), (int64_t{1} << 62) - 1, int64_t{1} << 48, int64_t{1} << 47};

// Edge values with each other, then random ones of all sizes.
template <class F> void ForPairs(int count, F check) {
  for (int64_t a : edges) for (int64_t b : edges) check(Fp::RawFp(a), Fp::RawFp(b));
  std::mt19937_64 random(5);
  const auto draw = [&] {
    const auto raw = static_cast<int64_t>(random()) >> random() % 64;
    return Fp::RawFp(random() % 8 == 0 ? raw & ~int64_t{UINT32_MAX} : raw);
  };
  for (int i = 0; i < count && !testing::Test::HasFailure(); ++i) {
    const Fp a = draw(), b = draw();
    check(a, b);
  }
}

TEST(Fp, FastPathsEqualTheFullRules) {
  ForPairs(1'000'000, [](Fp a, Fp b) {
    ASSERT_EQ((a + b).value, Fp::AddSlow(a, b).value) << a.value << " + " << b.value;
    ASSERT_EQ((a - b).value, Fp::SubSlow(a, b).value) << a.value << " - " << b.value;
    ASSERT_EQ((a * b).value, Fp::MulSlow(a, b).value) << a.value << " * " << b.value;
    ASSERT_EQ((a / b).value, Fp::DivSlow(a, b).value) << a.value << " / " << b.value;
  });
}

int64_t LiteralSqrt(int64_t raw) {
  if (raw < 0) return Fp::NAN_;
  auto num = static_cast<uint64_t>(raw);
  uint64_t result = 0, bit = uint64_t{1} << 62;
  while (bit > num) bit >>= 2;
  for (int pass = 0; pass < 2; ++pass) {
    for (; bit != 0; bit >>= 2) {
      if (num >= result + bit) {
        num -= result + bit;
        result = (result >> 1) + bit;
      } else {
        result >>= 1;
      }
    }
    if (pass == 1) break;
    if (num >= uint64_t{1} << 32) {
      num = ((num - result) << 32) - (uint64_t{1} << 31);
      result = (result << 32) + (uint64_t{1} << 31);
    } else {
      num <<= 32;
      result <<= 32;
    }
    bit = uint64_t{1} << 30;
  }
  return static_cast<int64_t>(num > result ? result + 1 : result);
}

int64_t LiteralReducedAngle(int64_t raw) {
  for (int i = 0; i <= 28; ++i) raw %= int64_t{7244019458077122842} >> i;
  return raw;
}

TEST(Fp, ShortFunctionsEqualTheFullRules) {
  ForPairs(500'000, [](Fp a, Fp) {
    ASSERT_EQ(Fp::Sqrt(a).value, LiteralSqrt(a.value)) << a.value;
    // The same angle, already reduced: small ones skip that step.
    const int64_t reduced = LiteralReducedAngle(a.value);
    if ((reduced < 0) != (a.value < 0)) return;
    ASSERT_EQ(Fp::Sin(a).value, Fp::Sin(Fp::RawFp(reduced)).value) << a.value;
  });
}

// Made by make_results.py with numbers of any size.
TEST(Fp, ReproducesTheKeptResults) {
  std::ifstream file(TEST_DATA "/results.txt");
  std::string operation;
  int64_t a, b, expected;
  int count = 0;
  while (file >> operation >> a >> b >> expected) {
    const Fp x = Fp::RawFp(a), y = Fp::RawFp(b);
    const Fp result = operation == "+"      ? x + y
                      : operation == "-"    ? x - y
                      : operation == "*"    ? x * y
                      : operation == "/"    ? x / y
                      : operation == "%"    ? x % y
                      : operation == "sqrt" ? Fp::Sqrt(x)
                      : operation == "sin"  ? Fp::Sin(x)
                      : operation == "cos"  ? Fp::Cos(x)
                      : operation == "tan"  ? Fp::Tan(x)
                      : operation == "log2" ? Fp::Log2(x)
                                            : Fp::Pow2(x);
    ASSERT_EQ(result.value, expected) << operation << " " << a << " " << b;
    ++count;
  }
  EXPECT_EQ(count, 10'000);
}

TEST(Fp, KnowsItsCodes) {
  const Fp inf = Fp::Inf, negInf = Fp::NegInf, nan = Fp::NaN;
  const struct { Fp result, expected; } cases[] = {
      {inf + negInf, nan}, {inf - inf, nan}, {inf - negInf, inf}, {negInf - 1, negInf}, {Fp::MaxValue + 1, inf},
      {inf * Fp::Point5, inf}, {inf * -Fp::Point5, negInf}, {inf * Fp::Zero, nan}, {negInf / 0, inf}, {inf / 0, inf},
      {Fp::Zero / 0, nan}, {Fp::Zero / inf, nan}, {Fp(5.5) / inf, 0}, {Fp::MinValue % negInf, 0}, {Fp(3) % 0, 3},
      {Fp::Round(Fp(2.5)), 2}, {Fp::Round(Fp(3.5)), 4}, {Fp::Round(Fp(-2.5)), -2}, {Fp::Ceiling(Fp(-0.5)), 0},
      {Fp::One / Fp::Three, Fp::OneOver3}, {Fp::One / Fp::RawFp(3), Fp::RawFp(6148914691236517205)},
      {Fp::RawFp(-3) / Fp::Two, Fp::RawFp(-1)}, {Fp::RawFp(3) / Fp::RawFp(2), Fp(1.5)}};
  for (const auto& [result, expected] : cases) {
    EXPECT_EQ(result.value, expected.value) << "case " << &result - &cases[0].result;
  }
  EXPECT_TRUE(nan == nan);
  EXPECT_FALSE(nan < 1 || nan >= 1 || 1 <= nan || 1 > nan || nan > 1 || 1 < nan);
  EXPECT_EQ(static_cast<int32_t>(Fp::RawFp(-1)), -1);
  EXPECT_EQ(Fp(1e10).value, Fp::INF);
  EXPECT_EQ(Fp(-1e10).value, Fp::NEGINF);
  EXPECT_TRUE(Fp::NaN.ToString().ends_with("(NaN)"));
}

TEST(Fp, ReadsTexts) {
  const struct { const char* text; int64_t raw; } good[] = {
      {"-0.5f", -2147483648}, {"1.1234567891x", Fp::Convert("1.123456789").value}, {"-", 0}, {"0.1", 429496729},
      {"2147483647", int64_t{INT32_MAX} << 32}, {"3F9", 3 * Fp::ONE}, {".25", Fp::ONE / 4}, {"7.", 7 * Fp::ONE}};
  for (const auto& [text, raw] : good) EXPECT_EQ(Fp::Convert(text).value, raw) << text;
  for (const char* text : {"", "1x", "1.2.3", "+1", " 1", "1e5"}) EXPECT_THROW(Fp::Convert(text), std::invalid_argument) << text;
  for (const char* text : {"2147483648", "99999999999"}) EXPECT_THROW(Fp::Convert(text), std::out_of_range) << text;
}

TEST(MathFp, KeepsItsOrderWithWhatIsNoNumber) {
  const Fp nan = Fp::NaN;
  EXPECT_EQ(MathFp::min(nan, 1), Fp(1));
  EXPECT_EQ(MathFp::max(nan, 1), Fp(1));
  EXPECT_EQ(MathFp::max(Fp(1), nan), nan);
  EXPECT_EQ(MathFp::clamp(Fp(5), 3, 1), Fp(3));
  EXPECT_EQ(MathFp::normalizesafe({0, 0}, {7, 7}), Fp2(7, 7));
  EXPECT_EQ(MathFp::normalizesafe({Fp::RawFp(1), 0}, {7, 7}), Fp2(7, 7));
  EXPECT_EQ(MathFp::normalize(Fp2(0, 0)).x, nan);
  EXPECT_EQ(Fp::Atan2(0, -1), Fp::Pi);
  EXPECT_NEAR(static_cast<double>(Fp::Atan2(-1, -1)), -2.3520, 1e-3);
  EXPECT_EQ(Fp::Pow(0, -1), nan);
  EXPECT_EQ(Fp::Pow2(31), Fp::MaxValue);
  EXPECT_EQ(Fp::Log2(8), Fp(3));
  EXPECT_THROW(Fp::Pow(-2, 2), std::out_of_range);
}

TEST(Random, DrawsTheKnownSequence) {
  Random random(1);
  EXPECT_EQ(random.state, 270369u);
  Random copy = random;
  for (uint32_t expected : {270369u, 67634689u, 2647435461u}) EXPECT_EQ(random.NextState(), expected);
  EXPECT_EQ(random.state, 307599695u);
  for (int expected : {0, 0, 6}) EXPECT_EQ(copy.NextInt(0, 10), expected);
  EXPECT_EQ(Random(1).NextFp().value, 270369);
  EXPECT_EQ(Random(0).NextFp(2, 3), Fp(2));
}

TEST(Vectors, PrintAndHashByTheirWholeParts) {
  EXPECT_EQ(Fp2(1, Fp(2.5)).ToString(), "<1, 2.5>");
  EXPECT_EQ(Fp3x3::identity.ToString(), "Fp3x3(1, 0, 0,  0, 1, 0,  0, 0, 1)");
  EXPECT_EQ(Fp2(Fp(1.25), Fp(2.75)).GetHashCode(), Fp2(Fp(1.5), 2).GetHashCode());
  EXPECT_EQ(Fp2(1) / Fp2(2, 0), Fp2(Fp::Point5, Fp::Inf));
  using Detmath::FixedPoint::int2;
  EXPECT_TRUE((int2{7, -7} / int2{2, 0}).Equals({3, 0}));
  EXPECT_EQ(MathFp::mul(Fp3x3(1, 2, 3, 4, 5, 6, 7, 8, 9), Fp3(1, 0, 2)), Fp3(7, 16, 25));
}

}  // namespace
}  // namespace zarn
