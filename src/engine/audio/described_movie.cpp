/*
 * Fills each picture with one flat colour, mixed from the two end colours by the frame that GoTo
 * last set.
 */
#include "engine/audio/described_movie.h"

#include <algorithm>

namespace zarn {
namespace {

Color ToColor(const Json& data, Color missing) {
  if (data.IsNull()) return missing;
  return {data[0].ToFloat(), data[1].ToFloat(), data[2].ToFloat(), data.Size() > 3 ? data[3].ToFloat() : 1};
}

}  // namespace

DescribedMovie::DescribedMovie(const Json& data)
    : info{data["width"].ToInt(64), data["height"].ToInt(36), data["frames"].ToInt(0), data["fps"].ToInt(25)},
      from(ToColor(data["from"], Color::Black())),
      to(ToColor(data["to"], Color::White())) {
  if (info.width <= 0 || info.height <= 0 || info.frames < 0 || info.fpsN <= 0) throw MovieError("a movie of no size");
  // Widened first, as the product of two ints could overflow.
  if (int64_t{info.width} * info.height > MovieInfo::mostPixels) throw MovieError("a movie of too many pixels");
  info.hasAlpha = from.a < 1 || to.a < 1;
}

void DescribedMovie::Paint(std::span<uint8_t> pixels) {
  // Of 100 frames the last is number 99, and 99 / 99 gives exactly `to`. The max avoids dividing
  // by 0 when there is only one.
  const float part = static_cast<float>(frame) / static_cast<float>(std::max(info.frames - 1, 1));
  const Color32 color = Color::Lerp(from, to, part);
  const uint8_t bytes[] = {color.r, color.g, color.b, color.a};
  for (size_t i = 0; i < pixels.size(); ++i) pixels[i] = bytes[i % 4];
}

}  // namespace zarn
