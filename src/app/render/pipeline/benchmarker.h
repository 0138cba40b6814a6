#pragma once

#include <array>
#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/core/marks.h"

namespace zarn {

// Ranks a device: by the name of its graphics card, or by how quick it calculates.
class Benchmarker {
 public:
  enum class Level : int32_t { None = 0, LOW = 1, MEDIUM = 2, HIGH = 3 };
  static constexpr int32_t LEN = 1048576;

  // 0 for a name that says nothing; then the other two are measured: microseconds, and the level.
  static int32_t GetPerformanceLevel(int32_t& timeRank, int32_t& timeLevel);
  static int32_t GetLevel(int32_t& timeRank, int32_t& timeLevel, int32_t& socLevel);
  HIDDEN static int32_t LevelOf(std::string_view graphicsCard);
  static int32_t ToLevel(int32_t timeRank);

  void Prepare();
  int32_t Run();  // in microseconds

 private:
  std::vector<std::array<float, 4>> floats;
  std::vector<std::array<int32_t, 3>> integers;
};

}  // namespace zarn
