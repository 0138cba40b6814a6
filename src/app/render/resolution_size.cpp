/*
 * Reads and writes sizes as text such as "1920x1080", also for JSON. Text without exactly one "x"
 * gives no size, while a part that isn't a whole number throws.
 */
#include "app/render/resolution_size.h"

#include <charconv>
#include <cstdlib>

#include "engine/core/format.h"
#include "engine/core/json.h"

namespace zarn {

namespace {

int32_t ParsePart(std::string_view text) {
  int32_t number = 0;
  const char* end = text.data() + text.size();
  const auto [stop, error] = std::from_chars(text.data(), end, number);
  // Parsing stops at the first character that doesn't fit, so "1080p" is caught by stop falling
  // short of the end.
  if (text.empty() || error != std::errc() || stop != end) throw FormatError(Format("{0} is no number of pixels.", text));
  return number;
}

}  // namespace

std::string ResolutionSize::ToString() const { return Format("{0}x{1}", width, height); }

bool ResolutionSize::Approximately(ResolutionSize other, int32_t threshold) const {
  // Widened to 64 bits so the difference can't overflow. The threshold itself is excluded: 1920
  // and 1918 match at 3 but not at 2.
  return std::abs(int64_t{width} - other.width) < threshold && std::abs(int64_t{height} - other.height) < threshold;
}

void ResolutionSize::ReadJson(const Json& data) {
  // Text that gives no size leaves the present one as it was.
  if (const auto size = ResolutionSizeConverter::ConvertFrom(data.ToText())) *this = *size;
}

Json ResolutionSize::WriteJson() const { return ToString(); }

std::optional<ResolutionSize> ResolutionSizeConverter::ConvertFrom(const std::string& text) {
  const size_t border = text.find('x');
  if (border == std::string::npos || text.find('x', border + 1) != std::string::npos) return std::nullopt;
  const std::string_view all = text;
  return ResolutionSize{ParsePart(all.substr(0, border)), ParsePart(all.substr(border + 1))};
}

}  // namespace zarn
