/*
 * Packs what is known of a map's path pixels into bytes and unpacks it again. One array keeps two
 * bits for a pixel, the other keeps a coarse alpha of four bits for an entry. Both can be built
 * from bytes and handed out as bytes in the same layout, so a state that was written out can be
 * read back.
 */
#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "engine/core/any.h"

namespace zarn::GamePlay::Map {

enum class ExploreBitType : int32_t { None = 0, FullExplore = 1, HalfExplore = 2 };

// Two bits for each pixel of the paths: whether it was explored, and whether wholly.
class MapExploreBitArray {
 public:
  explicit MapExploreBitArray(int32_t pixels) : exploreBit(static_cast<size_t>(pixels) * 2) {}
  // Rebuilds the bits in the order in which ToByteArray packs them, lowest bit first. Whole bytes
  // come back, so Count() may grow: 5 pixels are 10 bits, take 2 bytes, and return as 8 pixels.
  explicit MapExploreBitArray(const Bytes& bytes) : exploreBit(bytes.size() * 8) {
    for (size_t i = 0; i < exploreBit.size(); ++i) exploreBit[i] = (bytes[i / 8] >> (i % 8) & 1) != 0;
  }

  int32_t Count() const { return static_cast<int32_t>(exploreBit.size() / 2); }
  void Set(int32_t pixel, ExploreBitType type) {
    // The pixel has to lie between 0 and Count() - 1.
    const size_t first = static_cast<size_t>(pixel) * 2;
    exploreBit[first] = type != ExploreBitType::None;
    exploreBit[first + 1] = type == ExploreBitType::FullExplore;
  }
  ExploreBitType Get(int32_t pixel) const {  // None beyond the end
    const size_t first = static_cast<size_t>(pixel) * 2;
    // A negative pixel is refused before the index made from it is used.
    if (pixel < 0 || first + 1 >= exploreBit.size() || !exploreBit[first]) return ExploreBitType::None;
    return exploreBit[first + 1] ? ExploreBitType::FullExplore : ExploreBitType::HalfExplore;
  }
  Bytes ToByteArray() const {
    // Rounded up, so that a last byte which is only partly filled isn't lost.
    Bytes bytes((exploreBit.size() + 7) / 8);
    for (size_t i = 0; i < exploreBit.size(); ++i)
      bytes[i / 8] = static_cast<uint8_t>(bytes[i / 8] | exploreBit[i] << (i % 8));
    return bytes;
  }

 private:
  std::vector<bool> exploreBit;
};

// Four bits for each pixel that was explored in part: how far.
class MapExploreAlphaArray {
 public:
  // Two entries share a byte, and the extra byte holds the last one of an odd number: 5 pixels get
  // 3 bytes.
  explicit MapExploreAlphaArray(int32_t pixels) : exploreAlpha(static_cast<size_t>(pixels) / 2 + 1) {}
  explicit MapExploreAlphaArray(Bytes bytes) : exploreAlpha(std::move(bytes)) {}

  void Set(int32_t entry, uint8_t alpha) {
    if (!Has(entry)) return;
    uint8_t& both = exploreAlpha[static_cast<size_t>(entry) / 2];
    // Even entries use the upper half of the byte and odd ones the lower, and the neighbour's half
    // is kept. The low four bits of alpha are dropped: 0xB7 is read back as 0xB0.
    both = static_cast<uint8_t>(entry % 2 == 0 ? (both & 0x0F) | (alpha & 0xF0) : (both & 0xF0) | alpha >> 4);
  }
  uint8_t Get(int32_t entry) const {  // 0 beyond the end
    if (!Has(entry)) return 0;
    const uint8_t both = exploreAlpha[static_cast<size_t>(entry) / 2];
    return static_cast<uint8_t>(entry % 2 == 0 ? both & 0xF0 : both << 4);
  }
  const Bytes& ToByteArray() const { return exploreAlpha; }

 private:
  bool Has(int32_t entry) const { return entry >= 0 && static_cast<size_t>(entry) < exploreAlpha.size() * 2; }

  Bytes exploreAlpha;
};

}  // namespace zarn::GamePlay::Map
