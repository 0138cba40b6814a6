#pragma once

#include "engine/audio/movie_source.h"
#include "engine/core/json.h"
#include "engine/gfx/color.h"

namespace zarn {

// A movie without pictures of its own: a colour that changes from the first frame to the last.
//
//   {"width": 64, "height": 36, "frames": 100, "fps": 25, "from": [0, 0, 0], "to": [1, 0.5, 0]}
class DescribedMovie final : public MovieSource {
 public:
  explicit DescribedMovie(const Json& description);

  const MovieInfo& Info() const override { return info; }
  void GoTo(int newFrame) override { frame = newFrame; }
  void Paint(std::span<uint8_t> pixels) override;

 private:
  MovieInfo info;
  Color from, to;
  int frame = 0;
};

}  // namespace zarn
