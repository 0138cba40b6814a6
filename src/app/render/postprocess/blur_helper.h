#pragma once

#include <array>
#include <string_view>
#include <utility>

#include "engine/gfx/property.h"

namespace zarn {

// Sizes and names of the smaller and smaller pictures that blurs are made of.
struct BlurHelper {
  static constexpr int MAX_ITERATION = 8;

  static int GetIterLimit(int width, int height, int maxIter, float minTexSize);
  HIDDEN static std::array<PropertyId, MAX_ITERATION> GetBlurTempRtId();
  HIDDEN static std::pair<int, int> GetWH(int width, int height, int minSize);  // the shorter side becomes minSize

  // "_Bloom_{0}" with the numbers from `first` on.
  template <size_t count> HIDDEN static std::array<PropertyId, count> Names(std::string_view format, int first = 0) {
    std::array<PropertyId, count> ids;
    for (size_t i = 0; i < count; ++i) ids[i] = Name(format, static_cast<int>(i) + first);
    return ids;
  }

 private:
  static PropertyId Name(std::string_view format, int number);
};

}  // namespace zarn
