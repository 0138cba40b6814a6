/*
 * Works out how many levels a blur can have and what size a picture takes for a given shorter
 * side, and makes the numbered names of the targets.
 */
#include "app/render/postprocess/blur_helper.h"

#include <algorithm>
#include <cmath>

#include "engine/core/format.h"
#include "engine/core/number.h"

namespace zarn {

PropertyId BlurHelper::Name(std::string_view format, int number) { return PropertyToID(Format(format, number)); }

int BlurHelper::GetIterLimit(int width, int height, int maxIter, float minTexSize) {
  // The tighter side decides: 1920x1080 down to 16.875 gives 6.83 and 6, so 6. The added 0.01
  // keeps an exact power of two from truncating one too low after rounding.
  const float halvings =
      std::min(std::log2(static_cast<float>(width) / minTexSize), std::log2(static_cast<float>(height) / minTexSize));
  return std::min(maxIter, TruncToInt32(static_cast<double>(halvings + 0.01f)));
}

std::array<PropertyId, BlurHelper::MAX_ITERATION> BlurHelper::GetBlurTempRtId() { return Names<MAX_ITERATION>("_Blur_{0}"); }

// Keeps the shape: 1920x1080 with a minSize of 540 becomes 960x540.
std::pair<int, int> BlurHelper::GetWH(int width, int height, int minSize) {
  const auto scaled = [minSize](int longer, int shorter) {
    const float scale = static_cast<float>(minSize) / static_cast<float>(std::max(shorter, 1));
    return TruncToInt32(static_cast<double>(static_cast<float>(longer) * scale));
  };
  return width < height ? std::pair(minSize, scaled(height, width)) : std::pair(scaled(width, height), minSize);
}

}  // namespace zarn
