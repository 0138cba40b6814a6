#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace zarn {

// A picture of one channel; the first row is the lowest one.
struct GrayPicture {
  int width = 0, height = 0;
  std::vector<uint8_t> pixels;

  uint8_t& At(int x, int y) { return pixels[static_cast<size_t>(y * width + x)]; }
  uint8_t At(int x, int y) const { return pixels[static_cast<size_t>(y * width + x)]; }
};

// How far each point is from the edge of a shape, at half the size of the shape's picture and with a margin of
// `range` pixels around it: 128 on the edge, 255 at `range` pixels inside, 0 at as many outside. Each pixel
// tells it for the middle of the lower left of the four that it stands for. Shaders get sharp edges of any size
// from it, outlines and shadows.
GrayPicture MakeDistanceField(const GrayPicture& shape, int range);

}  // namespace zarn
