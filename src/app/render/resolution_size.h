#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/core/marks.h"

namespace zarn {

class Json;

// A size in pixels; "1280x720" in settings.
struct ResolutionSize {
  int32_t width = 0;
  int32_t height = 0;

  bool operator==(const ResolutionSize&) const = default;
  std::string ToString() const;
  bool Approximately(ResolutionSize other, int32_t threshold) const;

  HIDDEN void ReadJson(const Json& data);
  HIDDEN Json WriteJson() const;
};

struct ResolutionSizeConverter {
  // Nothing unless there are two parts; throws FormatError when one of them is no number.
  static std::optional<ResolutionSize> ConvertFrom(const std::string& text);
};

}  // namespace zarn
