/*
 * Rates the device from 1 to 3, first by the name of its graphics chip and, if that gives 0 for
 * unknown, by timing a computation. GetLevel asks GetPerformanceLevel, which tries LevelOf and
 * otherwise calls Prepare and Run and turns the best time into a level. Times are in microseconds,
 * so a smaller timeRank is better, and it stays -1 when the name was enough.
 */
#include "app/render/pipeline/benchmarker.h"

#include <algorithm>
#include <charconv>
#include <optional>
#include <random>

#include "engine/core/frame_time.h"
#include "engine/core/log.h"
#include "engine/core/number.h"
#include "engine/core/text.h"
#include "engine/gfx/graphics.h"

namespace zarn {

namespace {

constexpr auto highest = static_cast<int32_t>(Benchmarker::Level::HIGH);

std::optional<int32_t> ParseWhole(std::string_view text) {
  int32_t number = 0;
  const auto [stop, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The whole text must be a number that fits: "650" passes, while "650x" and an empty text give
  // nothing.
  if (text.empty() || error != std::errc() || stop != text.data() + text.size()) return std::nullopt;
  return number;
}

std::string_view From(std::string_view name, size_t start) {
  // substr throws when the start lies beyond the end, so short names give an empty text instead.
  return name.size() > start ? name.substr(start) : std::string_view();
}

int32_t Unknown(std::string_view message, std::string_view name) {
  Log(LogLevel::Error, "Render", std::string(message) + std::string(name));
  return 0;
}

int32_t LevelOfAdreno(std::string_view name) {
  const std::string_view model = From(name, std::string_view("Adreno (TM) ").size());
  const std::optional<int32_t> number = ParseWhole(model);
  // Two characters are needed because the default case reads model[1].
  if (!number || model.size() < 2) return Unknown("Unknow Adreno GPU: ", name);
  // The first digit picks the series, each with its own limits: 650 is above 649 and gives 3, 619
  // gives 2, 610 gives 1. In other series the second digit decides, so 830 gives 3.
  switch (model[0]) {
    case '7': return *number > 729 ? 3 : *number >= 720 ? 2 : 1;
    case '6': return *number > 649 ? 3 : *number >= 619 ? 2 : 1;
    case '5': return *number >= 540 ? 2 : 1;
    default: return model[1] > '2' ? 3 : model[1] == '2' ? 2 : 1;
  }
}

int32_t LevelOfApple(std::string_view name) {
  const std::string_view chip = From(name, std::string_view("Apple ").size());
  if (chip.starts_with('M')) return 3;
  constexpr std::string_view digits = "0123456789";
  const size_t first = chip.starts_with('A') ? chip.find_first_of(digits) : std::string_view::npos;
  if (first == std::string_view::npos) return Unknown("Unkonwn Apple SOC: ", name);
  const std::string_view rest = chip.substr(first);
  // Only the first run of digits counts, so "A14 GPU" gives 14 and level 2. A run too long for
  // int32_t has no number and ranks as the highest.
  const std::optional<int32_t> number = ParseWhole(rest.substr(0, rest.find_first_not_of(digits)));
  return !number || *number >= 15 ? 3 : *number >= 13 ? 2 : 1;
}

// π as a series of so many terms.
float SumSeries(int32_t terms) {
  float sum = 0;
  // The loop ends before terms, so 3 adds two parts, 4 * (1 - 1/3), or about 2.67, and 0 or 1
  // gives 0.
  for (int32_t j = 1; j < terms; ++j) sum += (j % 2 == 1 ? 1.0f : -1.0f) / static_cast<float>(2 * j - 1);
  return 4 * sum;
}

}  // namespace

int32_t Benchmarker::LevelOf(std::string_view name) {
  if (StartsWithIgnoreCase(name, "adreno")) return LevelOfAdreno(name);
  if (StartsWithIgnoreCase(name, "Apple")) return LevelOfApple(name);
  if (name.starts_with("Maleoon") && ParseWhole(From(name, std::string_view("Maleoon ").size())) == 910) return 3;
  return 0;
}

int32_t Benchmarker::GetPerformanceLevel(int32_t& timeRank, int32_t& timeLevel) {
  timeRank = -1;
  timeLevel = 0;
  const Graphics* graphics = Graphics::Current();
  // Without current graphics the level is 0 as well, and the timing decides.
  const int32_t level = graphics != nullptr ? LevelOf(const_cast<Graphics*>(graphics)->GetDevice().Info().name) : 0;
  if (level != 0) return level;
  // The best of a few runs tells what the device can do, not how busy it is. The player waits for it, though.
  constexpr int32_t mostRuns = 6, patience = 300'000;
  Benchmarker benchmark;
  benchmark.Prepare();
  timeRank = benchmark.Run();
  // Stops at the highest level, after six runs, or once 300,000 microseconds are spent. Runs of
  // 120,000 end after the third, at 360,000; a first run of 65,000 is already level 3 and stays
  // the only one.
  for (int32_t run = 1, spent = timeRank; run < mostRuns && spent < patience && ToLevel(timeRank) < highest; ++run) {
    const int32_t time = benchmark.Run();
    timeRank = std::min(timeRank, time);
    spent += time;
  }
  timeLevel = ToLevel(timeRank);
  return 0;
}

int32_t Benchmarker::GetLevel(int32_t& timeRank, int32_t& timeLevel, int32_t& socLevel) {
  socLevel = GetPerformanceLevel(timeRank, timeLevel);
  return socLevel != 0 ? socLevel : timeLevel;
}

// The limits belong to the lower level: exactly 70,000 gives 2 and 105,000 gives 1.
int32_t Benchmarker::ToLevel(int32_t timeRank) { return timeRank < 70000 ? 3 : timeRank < 105000 ? 2 : 1; }

void Benchmarker::Prepare() {
  floats.resize(LEN);
  integers.resize(LEN);
  for (int32_t i = 0; i < LEN; ++i) {
    integers[static_cast<size_t>(i)].fill(i + 1);
    floats[static_cast<size_t>(i)].fill(static_cast<float>(i + 1));
  }
}

int32_t Benchmarker::Run() {
  // Filling the arrays comes before the clock starts, so it isn't part of the time.
  if (floats.empty()) Prepare();
  const int64_t start = MachineClock::stopwatch();
  // The fixed seed gives every run the same draws, so their times can be compared.
  std::minstd_rand random(114514);
  std::uniform_int_distribution<size_t> draw(0, LEN - 2);
  for (size_t i = 0; i < LEN / 4; ++i) {
    const size_t a = draw(random), b = draw(random);
    // Record i is filled with i + 1, so i = 0 and a = 5 give 1 + 6 + 1 = 8. The remainder keeps
    // the series below 64 terms whatever the index.
    const float pi = SumSeries((integers[i][0] + integers[a][1] + integers[i][2]) % 64);
    for (float& number : floats[b]) number *= pi;
  }
  constexpr int64_t ticksPerMicrosecond = ticksPerSecond / 1'000'000;
  return Saturate<int32_t>((MachineClock::stopwatch() - start) / ticksPerMicrosecond);
}

}  // namespace zarn
