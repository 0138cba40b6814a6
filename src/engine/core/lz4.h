#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace zarn {

// The LZ4 frame format, with the size of the content in its head. From level 3 on it takes more time for less.
std::string CompressLz4(std::string_view content, int level = 0);
// Throws FormatError for damaged data, and for content that is larger than `maxSize`.
std::string DecompressLz4(std::string_view compressed, size_t maxSize = size_t{256} << 20);

}  // namespace zarn
