#pragma once

#include <cstdint>

// What stored files, bundles and string tables depend on. The client and the packer share these values;
// files that were written with them can't be read once they change.
namespace zarn::Moxa::FormatConstants {

// The hash of texts: keys of files and string tables.
inline constexpr uint32_t textHashSeed = 0x811C9DC5;
inline constexpr uint32_t textHashMultiplier = 0x01000193;

// Keys of the keyed file encoding.
inline constexpr uint32_t versionKey = 0x5A41524E;
inline constexpr uint32_t patchInfoKey = 0x50415443;

}  // namespace zarn::Moxa::FormatConstants
