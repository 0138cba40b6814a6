#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/error.h"

namespace zarn {

ZARN_ERROR(BundleError, FormatError);  // a file that is no bundle, or a damaged one

// A bundle holds the assets of one reference path, the main one first. Numbers are little-endian:
//
//   4  "ZBN1"     4  size of all that follows     4  CRC-32 of it
//   text  reference path     4  number of assets
//   for each asset:  text  kind     text  name     4  size     …  content
//
// A text is its size in 2 bytes and its UTF-8.
struct BundleContent {
  struct Entry {
    std::string kind;
    std::string name;
    std::string_view bytes;  // belongs to whoever holds the bundle's bytes
  };
  std::string path;
  std::vector<Entry> entries;

  std::string Write() const;
  // `bytes` may go on behind the bundle. Throws BundleError.
  static BundleContent Read(std::string_view bytes);
  // How many bytes the bundle has that begins like this; throws BundleError.
  static size_t SizeOf(std::string_view begin);

  static constexpr size_t headSize = 12;
};

}  // namespace zarn
