#pragma once

#include <span>
#include <utility>

#include "app/render/postprocess/blur_helper.h"

namespace zarn {

// Goes through the sizes of a chain of smaller pictures, the largest first: multiples of the smallest one by powers
// of two. A size that the picture before doesn't reach is left out.
template <class Take> int MakeLevels(int width, int height, int largest, float minSize, int most, Take take) {
  int made = 0;
  for (int exponent = largest; exponent >= 0 && made < most; --exponent) {
    const int shorter = static_cast<int>(minSize) << exponent;
    if (width < shorter || height < shorter) continue;
    std::tie(width, height) = BlurHelper::GetWH(width, height, shorter);
    take(made++, width, height);
  }
  return made;
}

}  // namespace zarn
