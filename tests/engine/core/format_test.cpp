/*
 * Tests Format, which fills numbered places in a pattern, with an optional width and format code
 * for each. The cases run from the patterns themselves through doubles, integers and fixed-point
 * numbers to times and durations. Wrong patterns are no errors: they come back unchanged.
 */
#include "engine/core/format.h"

#include <gtest/gtest.h>

#include <cmath>

#include "fixed/fp.h"

using namespace zarn;
using namespace std::chrono_literals;

namespace {

// Named writes itself without a format code and Coded is given the code, so both ways of calling
// ToString are covered.
struct Named {
  std::string ToString() const { return "named"; }
};
struct Coded {
  std::string ToString(std::string_view code) const { return "<" + std::string(code) + ">"; }
};
enum class Plain : uint8_t { One = 1 };

TEST(Format, FillsPatterns) {
  EXPECT_EQ(Format("{0} and {1}, {0}", "a", std::string("b")), "a and b, a");
  EXPECT_EQ(Format("{{{0}}}", 5), "{5}");
  // A positive width aligns to the right, a negative one to the left. A text longer than its width
  // is not cut.
  EXPECT_EQ(Format("[{0,5}|{0,-5}|{1,2}]", 42, "long"), "[   42|42   |long]");
  // Width counts characters, not bytes: this one has three bytes in UTF-8 but gets two blanks.
  EXPECT_EQ(Format("{0,3}|", "中"), "  中|");
  EXPECT_EQ(Format("{0} {1} {2}", true, 'c', static_cast<const char*>(nullptr)), "True c ");
  EXPECT_EQ(Format("{0} {1:F1} {2}", Named(), Coded(), Plain::One), "named <F1> 1");
  EXPECT_EQ(Format("nothing"), "nothing");
}

TEST(Format, GivesWrongPatternsBack) {
  for (const std::string_view wrong :
       {"{", "}", "{0", "a {1}", "{x}", "{}", "{0,}", "{0,x}", "{-1}", "{0}}", "{{0}", "{99999999999}", "{0,99999999}"}) {
    EXPECT_EQ(Format(wrong, 7), wrong);
  }
}

struct NumberCase {
  double value;
  std::string_view code, text;
};
TEST(Format, WritesNumbers) {
  // Halves are rounded away from zero, judged by the decimal digits: 1.005 is slightly less in
  // binary but still gives 1.01. A number that rounds to zero loses its minus sign. In custom
  // patterns 0 forces a digit and # leaves out a needless zero, so 0.5 becomes ".5" and 0 becomes
  // nothing.
  const NumberCase cases[] = {
      {0.125, "F2", "0.13"},
      {2.5, "F0", "3"},
      {-2.5, "F0", "-3"},
      {1.005, "F2", "1.01"},
      {999.96, "f1", "1000.0"},
      {-0.001, "F2", "0.00"},
      {0.05, "F0", "0"},
      {12, "F3", "12.000"},
      {1e20, "F0", "100000000000000000000"},
      {1234567.891, "N2", "1,234,567.89"},
      {-1234, "N0", "-1,234"},
      {123, "N1", "123.0"},
      {0.256, "P0", "26 %"},
      {0.5, "P", "50.00 %"},
      {5, "D3", "005"},
      {-1, "D2", "-01"},
      {255, "X4", "00FF"},
      {255, "x", "ff"},
      {1.5, "0.00", "1.50"},
      {1.001, "#.###", "1.001"},
      {3, "#.###", "3"},
      {0.5, "#.##", ".5"},
      {512, "0 B", "512 B"},
      {7, "000", "007"},
      {1234567, "#,##0", "1,234,567"},
      {0.125, "0%", "13%"},
      {-0.001, "0.0", "0.0"},
      {9.99, "0.0", "10.0"},
      {0, "#", ""},
      {1.5, "?", "1.5"},
      {1.25, "G", "1.25"},
  };
  for (const NumberCase& c : cases)
    EXPECT_EQ(Format("{0:" + std::string(c.code) + "}", c.value), c.text) << c.value << c.code;
}

TEST(Format, WritesTheShortestDigitsThatReadBack) {
  // Exponents start at 1E+15 for large numbers, and 0.0001 is still written without one.
  const std::pair<double, std::string_view> cases[] = {{0, "0"},
                                                       {3, "3"},
                                                       {2.5, "2.5"},
                                                       {0.1, "0.1"},
                                                       {-0.45, "-0.45"},
                                                       {100000, "100000"},
                                                       {1e14, "100000000000000"},
                                                       {1e15, "1E+15"},
                                                       {1.25e-7, "1.25E-07"},
                                                       {0.0001, "0.0001"},
                                                       {5e-324, "5E-324"},
                                                       {1.7976931348623157e308, "1.7976931348623157E+308"},
                                                       {NAN, "NaN"},
                                                       {-INFINITY, "-Infinity"}};
  for (const auto& [value, text] : cases) EXPECT_EQ(Format("{0}", value), text);
  // A float gets the shortest digits for its own precision. Widened to double first, it would show
  // as 0.10000000149011612.
  EXPECT_EQ(Format("{0} {0:F3}", 0.1f), "0.1 0.100");
}

TEST(Format, WritesIntegersOfEachWidth) {
  // Negative numbers in hexadecimal show the bits of their own type, so -1 as int has 8 digits and
  // the 64-bit -2 has 16. A uint8_t is a number here, not a character.
  EXPECT_EQ(Format("{0:X} {1:X8} {2:x}", -1, int64_t{-2}, uint8_t{200}), "FFFFFFFF FFFFFFFFFFFFFFFE c8");
  EXPECT_EQ(Format("{0} {0:D} {0:N0}", std::numeric_limits<int64_t>::min()),
            "-9223372036854775808 -9223372036854775808 -9,223,372,036,854,775,808");
  // A double can't hold this value exactly, so the digits must not pass through one.
  EXPECT_EQ(Format("{0} {0:F1}", std::numeric_limits<uint64_t>::max()), "18446744073709551615 18446744073709551615.0");
}

TEST(Format, WritesFixedPointNumbers) {
  EXPECT_EQ(Format("{0} {0:F0} {0:0.00}", Fp::Convert("2.5")), "2.5 3 2.50");
  EXPECT_EQ(Format("{0} {1}", Fp(100000), Fp::RawFp(4096)), "100000 0.00000095367431640625")
      << "no exponent: these texts are read again";
  // The first 11 characters are the number itself, "-2147483648". What follows is the mark for
  // infinity.
  EXPECT_EQ(Format("{0:F0}", Fp::RawFp(-(INT64_MAX - 1))).substr(11), "(-Inf)");
}

TEST(Format, WritesTimesAndDurations) {
  // The last field is in nanoseconds. 56.7 ms is written as 056, because fractions are cut and not
  // rounded.
  const CalendarTime time{2024, 3, 7, 15, 4, 9, 56'700'000};
  EXPECT_EQ(Format("{0:HH:mm:ss}|{0:yyyy-MM-dd HH:mm:ss.fff}|{0:yyyyMMdd-HHmmss}", time),
            "15:04:09|2024-03-07 15:04:09.056|20240307-150409");
  EXPECT_EQ(Format("{0:d/M/yy h}|{0:'at' H\\h}|{0}", time), "7/3/24 3|at 15h|2024-03-07 15:04:09");
  // A millisecond before 1970 has to fall into the last second of 1969, which needs rounding down
  // rather than towards zero.
  EXPECT_EQ(Format("{0:yyyy-MM-dd HH:mm:ss.fff}", ToUtc(std::chrono::system_clock::time_point(-1ms))),
            "1969-12-31 23:59:59.999");
  // The sum is 26:01:05. hh holds only the hours within a day, so 02 is left; the default form
  // below puts days in front, as in 2.01:00:00 for 49 hours.
  EXPECT_EQ(Format("{0:hh\\:mm\\:ss}", 25h + 61min + 5s), "02:01:05");
  EXPECT_EQ(Format("{0}|{1}|{2}", 59s, 49h, -1500ms), "00:00:59|2.01:00:00|-00:00:01.5000000");
}

}  // namespace
