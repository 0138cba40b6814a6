#pragma once

#include <cstddef>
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
inline constexpr uint32_t deviceKey = 0x44455649;

// GUIDs are 32 hexadecimal digits, the high half first. For that of a path, each half is a hash of its own.
inline constexpr size_t guidDigits = 32;
inline constexpr uint64_t guidHashSeeds[] = {0xCBF29CE484222325, 0x84222325CBF29CE4};
inline constexpr uint64_t guidHashMultiplier = 0x100000001B3;

// What is compressed, as the manifest, is an LZ4 frame that names the size of its content: CompressLz4.

}  // namespace zarn::Moxa::FormatConstants
