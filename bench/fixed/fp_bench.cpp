#include <benchmark/benchmark.h>

#include "fixed/fp.h"
#include "ratio.h"

using zarn::Fp;

// Chains in which each result feeds the next, so that nothing runs side by side.
constexpr int steps = 2'000'000;

int main() {
  const Fp factor = Fp(1.0000001);
  int64_t number = 1'048'577;  // unknown to the compiler, which would find a shift in it
  benchmark::DoNotOptimize(number);
  zarn::CompareRuns(
      "fp multiply / 64-bit multiply and shift",
      [&] {
        Fp x = Fp(1.7);
        for (int i = 0; i < steps; ++i) x = x * factor;
        benchmark::DoNotOptimize(x);
      },
      [&] {
        int64_t x = 1'700'000'001;
        for (int i = 0; i < steps; ++i) x = x * number >> 20;
        benchmark::DoNotOptimize(x);
      },
      2);
  zarn::CompareRuns(
      "fp divide / 128-bit divide",
      [&] {
        Fp x = Fp(1.7);
        for (int i = 0; i < steps; ++i) x = x / factor;
        benchmark::DoNotOptimize(x);
      },
      [&] {
        unsigned __int128 x = 1'700'000'001;
        for (int i = 0; i < steps; ++i) x = ((x & UINT64_MAX) << 33) / static_cast<uint64_t>(number << 12);
        benchmark::DoNotOptimize(x);
      },
      1.5);
}
