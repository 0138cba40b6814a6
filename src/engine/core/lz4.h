#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace zarn {

// The LZ4 frame format, with the size of the content in its head.
std::string CompressLz4(std::string_view content);
// Throws FormatError for damaged data, and for content that is larger than `maxSize`.
std::string DecompressLz4(std::string_view compressed, size_t maxSize = size_t{256} << 20);

}  // namespace zarn
