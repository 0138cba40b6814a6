#include "engine/text/distance_field.h"

#include <algorithm>
#include <cmath>

namespace zarn {

namespace {

constexpr float farAway = 1e10f;

// Squared distances to the nearest pixel of 0, along one line: the lower envelope of parabolas that stand on
// each pixel (Felzenszwalb and Huttenlocher).
class LineTransform {
 public:
  explicit LineTransform(size_t longest) : values(longest), roots(longest), borders(longest + 1) {}

  void Run(float* line, size_t count, size_t stride) {
    for (size_t i = 0; i < count; ++i) values[i] = line[i * stride];
    size_t last = 0;
    roots[0] = 0;
    borders[0] = -farAway;
    borders[1] = farAway;
    for (size_t i = 1; i < count; ++i) {
      float border = Meet(roots[last], i);
      while (border <= borders[last]) border = Meet(roots[--last], i);
      roots[++last] = i;
      borders[last] = border;
      borders[last + 1] = farAway;
    }
    size_t piece = 0;
    for (size_t i = 0; i < count; ++i) {
      while (borders[piece + 1] < static_cast<float>(i)) ++piece;
      const float way = static_cast<float>(i) - static_cast<float>(roots[piece]);
      line[i * stride] = values[roots[piece]] + way * way;
    }
  }

 private:
  // Where the parabolas of two pixels, a < b, have the same height.
  float Meet(size_t a, size_t b) const {
    const auto x = static_cast<float>(a), y = static_cast<float>(b);
    const float border = (values[b] - values[a] + y * y - x * x) / (2 * (y - x));
    return std::clamp(border, -farAway / 2, farAway / 2);
  }

  std::vector<float> values;
  std::vector<size_t> roots;
  std::vector<float> borders;
};

}  // namespace

GrayPicture MakeDistanceField(const GrayPicture& shape, int range) {
  const int margin = 2 * range;
  const int width = (shape.width + 2 * margin + 1) / 2 * 2, height = (shape.height + 2 * margin + 1) / 2 * 2;
  const auto columns = static_cast<size_t>(width), rows = static_cast<size_t>(height);
  std::vector<float> toShape(columns * rows, farAway), toRest(columns * rows, 0);
  for (int y = 0; y < shape.height; ++y) {
    for (int x = 0; x < shape.width; ++x) {
      const float coverage = static_cast<float>(shape.At(x, y)) / 255;
      if (coverage <= 0) continue;
      const size_t i = static_cast<size_t>(y + margin) * columns + static_cast<size_t>(x + margin);
      const float toEdge = 0.5f - coverage;  // the edge crosses this pixel
      toShape[i] = toEdge > 0 ? toEdge * toEdge : 0;
      toRest[i] = coverage >= 1 ? farAway : toEdge < 0 ? toEdge * toEdge : 0;
    }
  }
  LineTransform transform(std::max(columns, rows));
  for (std::vector<float>* distances : {&toShape, &toRest}) {
    for (size_t x = 0; x < columns; ++x) transform.Run(&(*distances)[x], rows, columns);
    for (size_t y = 0; y < rows; ++y) transform.Run(&(*distances)[y * columns], columns, 1);
  }

  GrayPicture field{width / 2, height / 2, {}};
  field.pixels.resize(columns * rows / 4);
  for (int y = 0; y < field.height; ++y) {
    for (int x = 0; x < field.width; ++x) {
      float inside = 0;  // of four pixels
      for (size_t i : {size_t{0}, size_t{1}, columns, columns + 1}) {
        const size_t pixel = static_cast<size_t>(2 * y) * columns + static_cast<size_t>(2 * x) + i;
        inside += std::sqrt(toRest[pixel]) - std::sqrt(toShape[pixel]);
      }
      const float level = 0.5f + inside / 8 / static_cast<float>(2 * range);
      field.At(x, y) = static_cast<uint8_t>(std::clamp(level, 0.0f, 1.0f) * 255 + 0.5f);
    }
  }
  return field;
}

}  // namespace zarn
