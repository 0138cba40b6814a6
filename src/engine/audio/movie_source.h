#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "engine/core/error.h"

namespace zarn {

ZARN_ERROR(MovieError, FormatError);

struct MovieInfo {
  // Two pictures in 4K, one of them for the transparency. A few bytes may ask for much more, and hold up the game.
  static constexpr int64_t mostPixels = int64_t{4096} * 2160 * 2;

  int width = 0, height = 0;  // of the picture, without what holds its transparency
  int frames = 0;
  int fpsN = 25, fpsD = 1;    // frames a second, as a fraction
  bool hasAlpha = false;
};

// The pictures of one movie.
class MovieSource {
 public:
  virtual ~MovieSource() = default;

  virtual const MovieInfo& Info() const = 0;
  // Makes a frame the present one. The one after the present is cheap, and so is the present one itself.
  virtual void GoTo(int frame) = 0;
  // The present frame as red, green, blue and alpha, the lowest row first.
  virtual void Paint(std::span<uint8_t> pixels) = 0;
};

// Knows a movie by its content, whatever the file is called: Ogg Theora, or a described one. A Theora movie with
// transparency holds it as brightness in the lower half of its picture, and says "ALPHA=1" in its comments.
// Throws IoError and MovieError.
std::unique_ptr<MovieSource> OpenMovie(const std::string& file);

}  // namespace zarn
