#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace zarn::LogTrack {

std::string Gzip(std::string_view bytes);
// Throws FormatError for what is broken, cut off or unpacks to more than `limit` bytes.
std::string Gunzip(std::string_view packed, size_t limit);

}  // namespace zarn::LogTrack
