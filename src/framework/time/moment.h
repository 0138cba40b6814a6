#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace zarn::Moxa {

// Unix seconds of "2024-03-05T06:07:08+02:00". A text without an offset is meant as clocks here show it.
std::optional<int64_t> ParseMoment(const std::string& time);

}  // namespace zarn::Moxa
