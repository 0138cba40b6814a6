/*
 * Finishes the arithmetic that the inline operators hand over when an operand or a result may
 * leave their quick range, and converts numbers from and to text. Multiplication and division
 * split off whole operands first, then settle the NaN and infinity codes, and only then calculate;
 * that order decides the result in the edge cases. What overflows becomes Inf or NegInf.
 */
#include "fixed/fp.h"

#include <charconv>

#include "fixed/fail.h"

namespace zarn::Detmath::FixedPoint {

namespace {

Fp Saturate(int64_t sign) { return sign < 0 ? Fp::NegInf : Fp::Inf; }

}  // namespace

Fp Fp::AddSlow(Fp a, Fp b) {
  const int kindA = IsInf(a.value), kindB = IsInf(b.value);
  if (kindA != kindB && kindA != 0 && kindB != 0) return NaN;
  if (a.value == NAN_ || b.value == NAN_) return NaN;
  bool overflow = false;
  const int64_t sum = AddOverflowHelper(a.value, b.value, overflow);
  // A sum overflows only when both operands have the same sign, so the sign of a tells which end
  // was passed.
  return overflow ? Saturate(a.value) : RawFp(sum);
}

Fp Fp::SubSlow(Fp a, Fp b) {
  const int kindA = IsInf(a.value), kindB = IsInf(b.value);
  if (kindA == kindB && kindA != 0) return NaN;
  if (a.value == NAN_ || b.value == NAN_) return NaN;
  if (kindA != 0 || kindB != 0) return RawFp(a.value == INF || b.value == NEGINF ? INF : NEGINF);
  const int64_t difference = a.value - b.value;
  const bool overflow = ((a.value ^ b.value) & (difference ^ a.value)) < 0;
  return overflow ? Saturate(a.value > 0 ? 1 : -1) : RawFp(difference);
}

Fp Fp::MulSlow(Fp x, Fp y) {
  const int64_t a = x.value, b = y.value;
  // No code has 32 zero low bits, so none is mistaken for a whole number here. Zero does go to
  // MulInt, which turns 0 * Inf into NaN.
  if (static_cast<uint32_t>(a) == 0) return MulInt(static_cast<int32_t>(a >> 32), y);
  if (static_cast<uint32_t>(b) == 0) return MulInt(static_cast<int32_t>(b >> 32), x);
  if (a == NAN_ || b == NAN_) return NaN;
  if (IsInf(a) != 0 || IsInf(b) != 0) return Saturate(a ^ b);
  const int64_t highA = a >> 32, highB = b >> 32;
  const uint64_t lowA = static_cast<uint32_t>(a), lowB = static_cast<uint32_t>(b);
  const int64_t high = highA * highB;
  if (high >> 32 != 0 && high >> 32 != -1) return Saturate(a ^ b);
  bool overflow = false;
  // Adds up the partial products of the 32-bit halves without the low 32 bits of lowA * lowB, so
  // the result is rounded down like the shift of the quick path.
  int64_t sum = AddOverflowHelper(static_cast<int64_t>(lowA * lowB >> 32), static_cast<int64_t>(lowA) * highB, overflow);
  sum = AddOverflowHelper(sum, highA * static_cast<int64_t>(lowB), overflow);
  sum = AddOverflowHelper(sum, high << 32, overflow);
  if ((a ^ b) >= 0) return sum < 0 || (overflow && a > 0) ? RawFp(INF) : RawFp(sum);
  if (sum > 0) return RawFp(NEGINF);
  const int64_t positive = a > b ? a : b, negative = a > b ? b : a;
  // With factors beyond 1 and -1 the product must lie below the negative one, as 3 * -2 = -6 does;
  // a sum above it has wrapped.
  return positive > ONE && negative < -ONE && sum > negative ? RawFp(NEGINF) : RawFp(sum);
}

Fp Fp::MulInt(int32_t n, Fp x) {
  const int64_t wide = n;
  if (x.value == NAN_ || (IsInf(x.value) != 0 && n == 0)) return NaN;
  if (IsInf(x.value) != 0) return Saturate(wide ^ x.value);
  if (n == 0 || x.value == 0) return {};
  const int64_t size = wide < 0 ? -wide : wide;
  // Checked by division before multiplying: for n = 2^30 the limit is 2^33 - 1, so 2.0, raw 2^33,
  // saturates.
  if (INT64_MAX / size < x.value || INT64_MIN / size > x.value) return Saturate(wide ^ x.value);
  return RawFp(wide * x.value);
}

Fp Fp::DivSlow(Fp x, Fp y) {
  const int64_t a = x.value, b = y.value;
  if (static_cast<uint32_t>(b) == 0) return DivInt(x, static_cast<int32_t>(b >> 32));
  const int kindA = IsInf(a), kindB = IsInf(b);
  if ((kindA != 0 && kindB != 0) || (kindB != 0 && a == 0) || a == NAN_ || b == NAN_) return NaN;
  if (kindB != 0) return {};
  if (kindA != 0) return Saturate(a ^ b);
  return Quotient(a, b);
}

Fp Fp::DivInt(Fp x, int32_t n) {
  if (x.value == NAN_) return NaN;
  if (const int kind = IsInf(x.value); kind != 0) return RawFp(kind * n < 0 ? NEGINF : INF);
  if (n == -1) return RawFp(-x.value);  // the smallest raw value has no positive twin: it wraps
  if (n != 0) return RawFp(x.value / n);
  return RawFp(x.value == 0 ? NAN_ : x.value > 0 ? INF : NEGINF);
}

Fp Fp::Convert(std::string_view text) {
  const auto fail = [&] { Fail(FixedFault::InvalidCast, "Invalid value(" + std::string(text) + ") to convert."); };
  if (text.empty()) fail();
  const bool isNegative = text[0] == '-';
  int64_t whole = 0, fraction = 0;
  int32_t divisor = 1;
  bool hasPoint = false;
  for (const char c : text.substr(isNegative)) {
    if (c == 'F' || c == 'f') break;
    if (c == '.') {
      if (hasPoint) fail();
      hasPoint = true;
    } else if (c < '0' || c > '9') {
      fail();
    } else if (hasPoint) {
      // Nine digits keep fraction below 2^30, so the later shift by 32 cannot overflow, and keep
      // divisor within int32_t.
      if (divisor == 1'000'000'000) break;
      fraction = fraction * 10 + (c - '0');
      divisor *= 10;
    } else {
      whole = whole * 10 + (c - '0');
      // Tested at each digit, before whole can outgrow 64 bits. The sign is applied later, so
      // -2147483648 is refused too.
      if (whole > INT32_MAX) {
        Fail(FixedFault::Overflow, "Value was either too large or too small for an Fp " + std::string(text));
      }
    }
  }
  // For 1.25 this is 25 * 2^32 / 100 = 1073741824 plus 2^32, raw 5368709120. Negating last makes
  // -x the exact mirror of x.
  const Fp sum = RawFp(fraction << 32) / divisor + RawFp(whole << 32);
  return isNegative ? -1 * sum : sum;
}

std::string Fp::ToString(std::string_view code) const {
  const auto number = static_cast<double>(*this);
  if (!code.empty() && fixedHooks.formatNumber != nullptr) {
    return fixedHooks.formatNumber(number, code) + ToStringExInfo();
  }
  char text[40];
  const char* end = std::to_chars(text, text + sizeof text, number, std::chars_format::fixed).ptr;
  return std::string(text, static_cast<size_t>(end - text)) + ToStringExInfo();
}

// The codes convert to double as plain numbers, so only this suffix tells them apart: NaN prints
// as 2147483648(NaN).
std::string Fp::ToStringExInfo() const {
  if (value == NAN_) return "(NaN)";
  if (IsInf(value) != 0) return value < 0 ? "(-Inf)" : "(Inf)";
  return "";
}

}  // namespace zarn::Detmath::FixedPoint
