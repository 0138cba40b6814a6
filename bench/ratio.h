#pragma once

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdio>
#include <cstdlib>

namespace zarn {

template <class Run> double Seconds(Run&& run) {
  const auto start = std::chrono::steady_clock::now();
  run();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

inline void EndWithError() {
  std::fflush(nullptr);
  std::_Exit(1);
}

// Stands behind a figure that has an aim. A program that misses one measures on, and ends with an error.
inline void CheckAim(bool isMet) {
  if (isMet) return;
  std::printf("  MISSED\n");
  std::atexit(&EndWithError);
}

// Prints how long ours takes in relation to a yardstick. Machines and moments differ, so both run in turn,
// nine times, and the median of the ratios counts. A limit of 0 is none.
template <class Ours, class Theirs> double CompareRuns(const char* name, Ours&& ours, Theirs&& theirs, double limit = 0) {
  std::array<double, 9> ratios, times;
  for (size_t i = 0; i < ratios.size(); ++i) {
    times[i] = Seconds(ours);
    ratios[i] = times[i] / Seconds(theirs);
  }
  std::sort(ratios.begin(), ratios.end());
  std::sort(times.begin(), times.end());
  std::printf("%-45s %6.2f  (ours %.3f ms", name, ratios[4], times[4] * 1000);
  if (limit > 0) std::printf(", at most %.2f", limit);
  std::printf(")\n");
  CheckAim(limit == 0 || ratios[4] <= limit);
  return ratios[4];
}

}  // namespace zarn
