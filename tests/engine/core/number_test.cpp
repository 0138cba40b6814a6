/*
 * Pins down what rounding, saturating casts, integer division and parsing give at their edges.
 * Conversions beyond a range clamp to its limits, with positive infinity in TruncToInt32 as the
 * odd one out, and NaN rounds to 0. Unreadable text gives an empty result, not a number.
 */
#include "engine/core/number.h"

#include <gtest/gtest.h>

using namespace zarn;

namespace {

constexpr double inf = std::numeric_limits<double>::infinity();
constexpr double nan = std::numeric_limits<double>::quiet_NaN();
constexpr int32_t least = std::numeric_limits<int32_t>::min(), most = std::numeric_limits<int32_t>::max();

TEST(Numbers, RoundEachInItsWay) {
  // 0.49999999999999994 is the largest double below 0.5. Adding 0.5 and taking the floor would
  // give 1, as the sum itself rounds up.
  const struct {
    double value;
    int32_t floor, ceil, even, away, trunc;
  } cases[] = {
      {2.5, 2, 3, 2, 3, 2},
      {3.5, 3, 4, 4, 4, 3},
      {-2.5, -3, -2, -2, -3, -2},
      {-0.4, -1, 0, 0, 0, 0},
      {0.49999999999999994, 0, 1, 0, 0, 0},
      {2147483647.5, most, most, most, most, most},
      {-3e9, least, least, least, least, least},
      {nan, 0, 0, 0, 0, 0},
      {-inf, least, least, least, least, least},
      {inf, most, most, most, most, least},  // stored parameters have always read infinity like this
  };
  for (const auto& c : cases) {
    EXPECT_EQ(Floor(c.value), c.floor) << c.value;
    EXPECT_EQ(Ceil(c.value), c.ceil) << c.value;
    EXPECT_EQ(RoundHalfEven(c.value), c.even) << c.value;
    EXPECT_EQ(RoundHalfAwayFromZero(c.value), c.away) << c.value;
    EXPECT_EQ(TruncToInt32(c.value), c.trunc) << c.value;
  }
}

TEST(Numbers, Saturate) {
  EXPECT_EQ(Saturate<int64_t>(9.3e18), std::numeric_limits<int64_t>::max());
  EXPECT_EQ(Saturate<int64_t>(-9.3e18f), std::numeric_limits<int64_t>::min());
  // This literal is 2^64, one past the maximum, and clamps. The next is 2^64 - 2048, the double
  // just below, and converts exactly.
  EXPECT_EQ(Saturate<uint64_t>(1.8446744073709552e19), std::numeric_limits<uint64_t>::max());
  EXPECT_EQ(Saturate<uint64_t>(1.8446744073709550e19), 18446744073709549568u);
  EXPECT_EQ(Saturate<uint8_t>(-1.0f), 0);
  EXPECT_EQ(Saturate<uint8_t>(255.9f), 255);
  EXPECT_EQ(Saturate<uint8_t>(-1), 0);
  EXPECT_EQ(Saturate<int16_t>(uint64_t{1} << 63), 32767);
}

TEST(Numbers, DivideByWhateverTheDataHolds) {
  EXPECT_EQ(Div(7, -2), -3);
  EXPECT_EQ(Mod(-7, 2), -1);
  // Plain C++ leaves these four undefined: division by zero, and least by -1, whose quotient
  // 2147483648 does not fit.
  EXPECT_EQ(Div(5, 0), 0);
  EXPECT_EQ(Mod(5, 0), 0);
  EXPECT_EQ(Div(least, -1), least);
  EXPECT_EQ(Mod(least, -1), 0);
  EXPECT_EQ(Div(7u, 2u), 3u);
  EXPECT_EQ(Div(int64_t{10'000'000'000}, 2), 5'000'000'000);
}

TEST(Numbers, ParseOrSayNo) {
  EXPECT_EQ(ParseInt(" +42 "), 42);
  EXPECT_EQ(ParseInt("-2147483648"), least);
  EXPECT_EQ(ParseNumber<uint32_t>("fF", 16), 255u);
  EXPECT_EQ(ParseLong("-9223372036854775808"), std::numeric_limits<int64_t>::min());
  // 2147483648 is one above the maximum: integers that overflow are refused, whereas ParseDouble
  // answers with infinity.
  for (const std::string_view wrong : {"", " ", "+", "+-1", "1.0", "1 2", "2147483648", "0x10", "1e3"}) {
    EXPECT_FALSE(ParseInt(wrong)) << wrong;
  }
  EXPECT_EQ(ParseDouble("-1.5e3"), -1500);
  EXPECT_EQ(ParseDouble("0.1"), 0.1);
  EXPECT_EQ(ParseFloat("0.1"), 0.1f);
  for (const std::string_view wrong : {"", "1,5", "1.5x", "e5", ".", "--1"}) EXPECT_FALSE(ParseDouble(wrong)) << wrong;
}

TEST(Numbers, ParseWhatNoDoubleHolds) {
  const std::string zeros(400, '0');
  EXPECT_EQ(ParseDouble("1e999"), inf);
  EXPECT_EQ(ParseDouble("-1e999"), -inf);
  EXPECT_EQ(ParseDouble("1e-999"), 0);
  // This exponent does not fit into 64 bits, so its sign has to decide between 0 and infinity.
  EXPECT_EQ(ParseDouble("1e-99999999999999999999999"), 0);
  EXPECT_EQ(ParseDouble("1e99999999999999999999999"), inf);
  EXPECT_EQ(ParseDouble("1" + zeros), inf);
  // 1e400 times 1e-5 is 1e395, still far above the largest double of about 1.8e308.
  EXPECT_EQ(ParseDouble("1" + zeros + "e-5"), inf);
  EXPECT_EQ(ParseDouble("0." + zeros + "1"), 0);
  EXPECT_EQ(ParseDouble("0." + zeros + "1e5"), 0);
  EXPECT_EQ(ParseFloat("1e39"), std::numeric_limits<float>::infinity());
}

}  // namespace
