#pragma once

#include "fixed/fp.h"

namespace zarn {

// `2.5_fp`: what Fp::Convert reads from these digits, but at compile time.
consteval Fp operator""_fp(const char* digits) {
  int64_t whole = 0, fraction = 0, divisor = 1;
  for (bool isFraction = false; *digits != 0; ++digits) {
    if (*digits == '.') isFraction = true;
    else if (!isFraction) whole = whole * 10 + (*digits - '0');
    else if (divisor < 1'000'000'000) fraction = fraction * 10 + (*digits - '0'), divisor *= 10;
  }
  return Fp::RawFp((whole << 32) + (fraction << 32) / divisor);
}

}  // namespace zarn
