/*
 * Keeps two planes of squared distances, one to the shape and one to the rest, and runs each
 * through HalveAndTurn twice: the first pass measures along columns, the second along rows, and
 * the two turns cancel out. The difference of the roots is the signed distance, scaled into a
 * byte.
 */
#include "engine/text/distance_field.h"

#include <algorithm>
#include <cmath>

namespace zarn {

namespace {

constexpr float farAway = 1e10f;

// Squared distances to the nearest 0 above and below, as far as it lies within `reach`, for every other row. The
// result is turned: its rows were columns, so that the same once more gives the distances in
// the plane.
std::vector<float> HalveAndTurn(const std::vector<float>& distances, int width, int height, int reach) {
  std::vector<float> turned(distances.size() / 2);
  std::vector<float> nearest(static_cast<size_t>(width));
  for (int y = 0; y < height; y += 2) {
    std::fill(nearest.begin(), nearest.end(), farAway);
    for (int row = std::max(0, y - reach); row <= std::min(height - 1, y + reach); ++row) {
      const auto square = static_cast<float>((row - y) * (row - y));
      const float* from = &distances[static_cast<size_t>(row * width)];
      for (size_t x = 0; x < nearest.size(); ++x) {
        const float distance = from[x] + square;
        nearest[x] = distance < nearest[x] ? distance : nearest[x];
      }
    }
    // Needs an even `height`: with height 8, column 3 and row 2 land at (24 + 2) / 2 = 13, place 1
    // in row 3 of width 4.
    for (int x = 0; x < width; ++x) turned[static_cast<size_t>((x * height + y) / 2)] = nearest[static_cast<size_t>(x)];
  }
  return turned;
}

}  // namespace

GrayPicture MakeDistanceField(const GrayPicture& shape, int range) {
  const int margin = 2 * range;
  // Rounded up to even because both passes halve: width 5 with range 2 gives 5 + 8 = 13, so 14.
  const int width = (shape.width + 2 * margin + 1) / 2 * 2, height = (shape.height + 2 * margin + 1) / 2 * 2;
  const auto columns = static_cast<size_t>(width), rows = static_cast<size_t>(height);
  std::vector<float> toShape(columns * rows, farAway), toRest(columns * rows, 0);
  for (int y = 0; y < shape.height; ++y) {
    for (int x = 0; x < shape.width; ++x) {
      const float coverage = static_cast<float>(shape.At(x, y)) / 255;
      if (coverage <= 0) continue;
      const size_t i = static_cast<size_t>(y + margin) * columns + static_cast<size_t>(x + margin);
      const float toEdge = 0.5f - coverage;  // the edge crosses this pixel
      // Coverage 0.25 gives toShape 0.0625 and toRest 0, coverage 0.75 the reverse, so partly
      // covered pixels place the edge between pixel middles.
      toShape[i] = toEdge > 0 ? toEdge * toEdge : 0;
      toRest[i] = coverage >= 1 ? farAway : toEdge < 0 ? toEdge * toEdge : 0;
    }
  }
  for (std::vector<float>* distances : {&toShape, &toRest}) {
    *distances = HalveAndTurn(HalveAndTurn(*distances, width, height, margin), height / 2, width, margin);
  }

  GrayPicture field{width / 2, height / 2, {}};
  for (size_t i = 0; i < toShape.size(); ++i) {
    const float inside = std::sqrt(toRest[i]) - std::sqrt(toShape[i]);
    // `range` counts pixels of the field, twice as large as the shape's: with range 4, 8 shape
    // pixels inside give 0.5 + 8 / 16 = 1.
    const float level = 0.5f + inside / static_cast<float>(4 * range);
    field.pixels.push_back(static_cast<uint8_t>(std::clamp(level, 0.0f, 1.0f) * 255 + 0.5f));
  }
  return field;
}

}  // namespace zarn
