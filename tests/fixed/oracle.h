/*
 * Computes, on plain int64_t values where 2^32 is one, the exact raw results that the tests expect
 * from Fp. Add, Subtract, Multiply and Divide settle NaN, infinities and overflow, and the longer
 * functions such as ArcTangent and Power are built on them, so their results depend on the same
 * rules and the same rounding. Sine, Cosine and Tangent reduce the angle to a quarter turn and
 * then read a table handed in by the caller. Nothing is kept between calls.
 */
#pragma once

#include <bit>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <vector>

// The rules of fixed-point numbers, step by step on raw values and without any short cut. It shares no
// code with what it checks.
namespace zarn::oracle {

constexpr int64_t one = int64_t{1} << 32;
// The codes take the top of the range, and negInf is INT64_MIN + 2. As nan is the largest value,
// Greater need not test its second operand for it.
constexpr int64_t nan = INT64_MAX, inf = nan - 1, maxValue = nan - 2, negInf = -inf;
// pi is exactly 2 * halfPi, but twoPi is one raw step more than 2 * pi.
constexpr int64_t pi = 13493037704, halfPi = 6746518852, twoPi = 26986075409, ln2 = 2977044471;

inline int InfinityKind(int64_t x) { return x == inf ? 1 : x == negInf ? -1 : 0; }
// Takes any value with the sign of the result, such as a ^ b, which is negative exactly when the
// signs differ.
inline int64_t Saturate(int64_t sign) { return sign < 0 ? negInf : inf; }
inline uint64_t Low(int64_t x) { return static_cast<uint64_t>(x) & 0xffffffff; }
inline bool IsWhole(int64_t x) { return Low(x) == 0; }
inline bool Differ(int64_t x, int64_t y) { return (x < 0) != (y < 0); }
// Negates as unsigned, so INT64_MIN gives 2^63, which int64_t cannot hold.
inline uint64_t Size(int64_t x) { return x < 0 ? 0 - static_cast<uint64_t>(x) : static_cast<uint64_t>(x); }
inline int Sign(int64_t x) { return x < 0 ? -1 : x > 0; }

inline int64_t Add(int64_t a, int64_t b) {
  if (InfinityKind(a) * InfinityKind(b) == -1) return nan;
  if (a == nan || b == nan) return nan;
  const int64_t sum = a + b;
  if (!Differ(a, b) && Differ(a, sum)) return a > 0 ? inf : negInf;
  return sum;
}

inline int64_t Subtract(int64_t a, int64_t b) {
  if (InfinityKind(a) * InfinityKind(b) == 1) return nan;
  if (a == nan || b == nan) return nan;
  // An infinity outweighs every number here: inf less one stays inf. Add has no such step, so
  // Add(inf, -one) is the plain sum.
  if (InfinityKind(a) != 0 || InfinityKind(b) != 0) return a == inf || b == negInf ? inf : negInf;
  const int64_t difference = a - b;
  if (Differ(a, b) && Differ(difference, a)) return a > 0 ? inf : negInf;
  return difference;
}

inline int64_t MultiplyInt(int32_t n, int64_t x) {
  if (x == nan || (InfinityKind(x) != 0 && n == 0)) return nan;
  if (InfinityKind(x) != 0) return Saturate(int64_t{n} ^ x);
  if (n == 0 || x == 0) return 0;
  const int64_t size = std::abs(int64_t{n});
  // Dividing the limit shows an overflow before multiplying: for n = 2 and x = 2^62, INT64_MAX / 2
  // is below x, so the result is inf.
  if (INT64_MAX / size < x || INT64_MIN / size > x) return Saturate(int64_t{n} ^ x);
  return n * x;
}

// Sets overflow but never clears it, so Multiply can collect three sums in one flag.
inline int64_t AddWithFlag(int64_t x, int64_t y, bool& overflow) {
  const int64_t sum = x + y;
  if (((sum ^ x) & ~(x ^ y)) >> 63 != 0) overflow = true;
  return sum;
}

inline int64_t Multiply(int64_t a, int64_t b) {
  // Whole factors go first, before the codes are looked at, so MultiplyInt decides cases such as
  // zero times infinity, which is nan.
  if (IsWhole(a)) return MultiplyInt(static_cast<int32_t>(a >> 32), b);
  if (IsWhole(b)) return MultiplyInt(static_cast<int32_t>(b >> 32), a);
  if (a == nan || b == nan) return nan;
  if (InfinityKind(a) != 0 || InfinityKind(b) != 0) return Saturate(a ^ b);
  // Both factors are split into a whole and a fractional half. For 1.5 * 2.5 the four products are
  // 2, 1, 0.5 and 0.25, together 3.75.
  const int64_t highA = a >> 32, highB = b >> 32, highHigh = highA * highB;
  if (highHigh >> 32 != 0 && highHigh >> 32 != -1) return Saturate(a ^ b);
  const uint64_t lowLow = Low(a) * Low(b);
  const int64_t lowHigh = static_cast<int64_t>(Low(a)) * highB, highLow = highA * static_cast<int64_t>(Low(b));
  bool overflow = false;
  int64_t sum = AddWithFlag(static_cast<int64_t>(lowLow >> 32), lowHigh, overflow);
  sum = AddWithFlag(sum, highLow, overflow);
  sum = AddWithFlag(sum, highHigh << 32, overflow);
  if (!Differ(a, b)) return sum < 0 || (overflow && a > 0) ? inf : sum;
  if (sum > 0) return negInf;
  const int64_t positive = a > b ? a : b, negative = a > b ? b : a;
  // With both factors beyond one in size, the product must lie below the negative factor, as 3 *
  // -2 = -6 lies below -2. A sum above it has wrapped around.
  return positive > one && negative < -one && sum > negative ? negInf : sum;
}

// The same partial products as in Multiply, but codes and overflow get no treatment. Callers have
// to keep the operands small enough.
inline int64_t FastMultiply(int64_t a, int64_t b) {
  const int64_t high = a >> 32;
  return high * b + (b >> 32) * static_cast<int64_t>(Low(a)) + static_cast<int64_t>(Low(a) * Low(b) >> 32);
}

inline int64_t DivideInt(int64_t x, int32_t n) {
  if (x == nan) return nan;
  // An infinity divided by 0 makes this product 0, so even negInf / 0 is inf.
  if (InfinityKind(x) != 0) return InfinityKind(x) * n < 0 ? negInf : inf;
  if (n == -1) return -x;
  if (n != 0) return x / n;
  return x == 0 ? nan : x > 0 ? inf : negInf;
}

inline int64_t Divide(int64_t a, int64_t b) {
  // This path cuts off towards zero, while the long division below rounds a last half up in size.
  if (IsWhole(b)) return DivideInt(a, static_cast<int32_t>(b >> 32));
  const bool isInfA = InfinityKind(a) != 0, isInfB = InfinityKind(b) != 0;
  if ((isInfA && isInfB) || (isInfB && a == 0) || a == nan || b == nan) return nan;
  if (isInfB) return 0;
  if (isInfA) return Saturate(a ^ b);
  uint64_t rest = Size(a), divider = Size(b), quotient = 0;
  // Counts the binary places still to come: 32 for the fraction and one more for rounding.
  int position = 33;
  // Drops zero hex digits that the divider shares with the scale. A divider of 2^28 shrinks to 1
  // and position to 5, so the quotient is a * 32, and a * 16 after rounding.
  while (divider % 16 == 0 && position >= 4) {
    divider >>= 4;
    position -= 4;
  }
  while (rest != 0 && position >= 0) {
    const int shift = std::min(std::countl_zero(rest), position);
    rest <<= shift;
    position -= shift;
    const uint64_t part = rest / divider;
    rest %= divider;
    // The upper position bits of part would be lost in the shift below, so a quotient that has
    // them is too large.
    if ((part & ~(~uint64_t{0} >> position)) != 0) return Saturate(a ^ b);
    quotient += part << position;
    rest <<= 1;
    --position;
  }
  quotient = (quotient + 1) >> 1;
  return static_cast<int64_t>(Differ(a, b) ? 0 - quotient : quotient);
}

inline int64_t Remainder(int64_t a, int64_t b) {
  // A plain % would leave -maxValue in the first case, and INT64_MIN % -1 is undefined in C++.
  if ((a == -maxValue && b == negInf) || b == -1) return 0;
  return b == 0 ? a : a % b;
}

inline bool Less(int64_t a, int64_t b) { return a != nan && b != nan && a < b; }
inline bool LessEqual(int64_t a, int64_t b) { return a != nan && b != nan && a <= b; }
inline bool Greater(int64_t a, int64_t b) { return a != nan && a > b; }
inline int64_t Absolute(int64_t x) { return x == nan || x >= 0 ? x : -x; }
inline int64_t Negate(int64_t x) { return x == nan ? nan : -x; }

inline int64_t Floor(int64_t x) { return x >> 32 << 32; }
inline int64_t Ceiling(int64_t x) { return IsWhole(x) ? x : Add(Floor(x), one); }
inline int64_t Round(int64_t x) {
  const uint64_t half = uint64_t{1} << 31;
  // An exact half goes to the even neighbour: 2.5 becomes 2 and 3.5 becomes 4.
  if (Low(x) < half || (Low(x) == half && (x >> 32) % 2 == 0)) return Floor(x);
  return Add(Floor(x), one);
}

inline int64_t SquareRoot(int64_t x) {
  if (x < 0) return nan;
  auto rest = static_cast<uint64_t>(x);
  uint64_t result = 0, bit = uint64_t{1} << 62;
  while (bit > rest) bit >>= 2;
  // The first pass finds the root of the raw value, the second its 16 further bits, as x * 2^32
  // would not fit into 64 bits. For 4, raw 2^34, they give 2^17 and then 2^33, which is 2.
  for (int pass = 0; pass < 2; ++pass) {
    for (; bit != 0; bit >>= 2) {
      if (rest >= result + bit) {
        rest -= result + bit;
        result = (result >> 1) + bit;
      } else {
        result >>= 1;
      }
    }
    if (pass == 1) break;
    const uint64_t half = uint64_t{1} << 31;
    // So large a rest cannot be shifted by 32 bits, so the next digit, a half, is put into result
    // first and deducted from rest.
    if (rest >= uint64_t{1} << 32) {
      rest = ((rest - result) << 32) - half;
      result = (result << 32) + half;
    } else {
      rest <<= 32;
      result <<= 32;
    }
    bit = uint64_t{1} << 30;
  }
  return static_cast<int64_t>(rest > result ? result + 1 : result);
}

// Filled by a formula; the few entries that a mathematical library may round otherwise stand in the tests.
inline std::vector<int64_t> Table(double (*function)(double), int64_t last) {
  std::vector<int64_t> table;
  // Entry i belongs to i / 4095 of a quarter turn. The last entry comes from the caller, because
  // the tangent has no finite value there.
  for (int i = 0; i < 4095; ++i) {
    table.push_back(static_cast<int64_t>(function(i * (std::numbers::pi / 2) / 4095) * 4294967296.0));
  }
  table.push_back(last);
  return table;
}

inline int64_t Interpolate(const int64_t* table, int64_t x, bool flip) {
  // x must lie within a quarter turn, which is scaled to the indices 0 to 4095. The signed rest
  // tells on which side of the nearest entry x lies.
  const int64_t index = FastMultiply(x, 11196799214375), rounded = Round(index), rest = index - rounded;
  const int64_t i = rounded >> 32;
  const int64_t nearest = table[flip ? 4095 - i : i];
  const int64_t next = flip ? 4095 - i - Sign(rest) : i + Sign(rest);
  if (next < 0 || next >= 4096) return nearest;
  // The tables rise, so the size of the difference is enough: the sign of rest gives the
  // direction, and flip, which reads from the end, reverses it.
  const int64_t delta = FastMultiply(rest, std::abs(nearest - table[next]));
  return flip ? nearest - delta : nearest + delta;
}

inline int64_t Sine(const int64_t* table, int64_t x) {
  int64_t angle = x;
  // Divides by ever smaller multiples of a full turn, down to twoPi itself at shift 28. The large
  // ones carry more digits of the turn, which keeps the error small for large angles.
  for (int i = 0; i <= 28; ++i) angle %= int64_t{7244019458077122842} >> i;
  if (x < 0) angle += twoPi;
  bool flipVertical = false;
  // May run twice: x = -twoPi leaves 0, becomes twoPi above, and ends as 1 after two steps.
  while (angle >= pi) {
    flipVertical = true;
    angle -= pi;
  }
  const bool flipHorizontal = angle >= halfPi;
  if (flipHorizontal) angle -= halfPi;
  const int64_t value = Interpolate(table, angle, flipHorizontal);
  return flipVertical ? -value : value;
}

// A positive x goes back three quarter turns instead of forward one, so the sum cannot pass the
// end of the range.
inline int64_t Cosine(const int64_t* table, int64_t x) { return Sine(table, x > 0 ? x + -(pi + halfPi) : x + halfPi); }

inline int64_t Tangent(const int64_t* table, int64_t x) {
  int64_t angle = x % pi;
  bool flip = angle < 0;
  if (flip) angle = -angle;
  if (angle > halfPi) {
    flip = !flip;
    // Mirrors the second quarter into the first, where the tangent has the same size and the
    // opposite sign.
    angle = 2 * halfPi - angle;
  }
  const int64_t value = Interpolate(table, angle, false);
  return flip ? -value : value;
}

inline int64_t ArcTangent(int64_t y, int64_t x) {
  constexpr int64_t constant = 1202590842;
  if (x == 0) return y > 0 ? halfPi : y == 0 ? 0 : -halfPi;
  const int64_t z = Divide(y, x), square = Multiply(z, z);
  const int64_t d = Add(Multiply(constant, square), one);
  // So steep a quotient that d has reached the end of the range counts as a quarter turn.
  if (d >= maxValue) return y < 0 ? -halfPi : halfPi;
  if (Less(Absolute(z), one)) {
    const int64_t a = Divide(z, d);
    if (x >= 0) return a;
    return y < 0 ? Subtract(a, pi) : Add(a, pi);
  }
  const int64_t a = Subtract(halfPi, Divide(z, Add(square, constant)));
  return y < 0 ? Subtract(a, pi) : a;
}

inline int64_t PowerOfTwo(int64_t x) {
  if (x == 0) return one;
  const bool isNegative = x < 0;
  const int64_t size = isNegative ? Negate(x) : x;
  if (size == one) return isNegative ? one / 2 : 2 * one;
  // 2^31 is just out of range, so maxValue stands in for it; its reciprocal is raw 2, which is
  // 2^-31.
  if (size >= 31 * one) return isNegative ? Divide(one, maxValue) : maxValue;
  if (size <= -32 * one) return isNegative ? maxValue : 0;
  const auto fraction = static_cast<int64_t>(Low(size));
  int64_t sum = one, term = one;
  // Adds up the exponential series for the fraction, each term made from the one before, until a
  // term is cut off to 0.
  for (int32_t n = 1; term != 0; ++n) {
    term = DivideInt(FastMultiply(FastMultiply(fraction, term), ln2), n);
    sum = Add(sum, term);
  }
  // The whole part is a mere shift: 2^2.5 is 2^0.5, about 1.414, shifted by 2, about 5.657.
  const int64_t result = sum << (size >> 32);
  return isNegative ? Divide(one, result) : result;
}

inline int64_t Logarithm(int64_t x) {  // of a positive number
  auto z = static_cast<uint64_t>(x);
  int64_t y = 0;
  // Brings z between one and two while y counts the steps: 8 is halved three times and y becomes
  // 3. Zero would never get there, so x has to be positive.
  while (z < uint64_t{1} << 32) {
    z <<= 1;
    y -= one;
  }
  while (z >= uint64_t{1} << 33) {
    z >>= 1;
    y += one;
  }
  int64_t bit = int64_t{1} << 31;
  for (int i = 0; i < 32; ++i) {
    // Squaring doubles the logarithm, so reaching two means that the next binary digit is 1: 1.5
    // squared is 2.25, which adds a half to y.
    z = static_cast<uint64_t>(FastMultiply(static_cast<int64_t>(z), static_cast<int64_t>(z)));
    if (z >= uint64_t{1} << 33) {
      z >>= 1;
      y += bit;
    }
    bit >>= 1;
  }
  return y;
}

inline int64_t Power(int64_t base, int64_t exponent) {  // of a base that is not negative
  // Comes before the test for base 0, so 0 to the power of 0 is one.
  if (base == one || exponent == 0) return one;
  if (base == 0) return exponent < 0 ? nan : 0;
  return PowerOfTwo(Multiply(exponent, Logarithm(base)));
}

}  // namespace zarn::oracle
