#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/any.h"
#include "engine/core/marks.h"

namespace zarn::LogTrack {

// How traces hold numbers and texts: the highest byte first, and a text behind its length. Writing needs room at the
// place; IndexError without it, and for what ends too early.
struct Codec {
  static int32_t PutBytes(Bytes& bitArr, int32_t data, int32_t offset);  // how many bytes that took
  static uint32_t ToUInt32(const Bytes& bits, int32_t offset);
  static int32_t PutString(Bytes& bitArr, const std::string& data, int32_t offset);       // the place behind it
  static int32_t ToString(const Bytes& bitArr, int32_t offset, std::string& data);  // how many bytes it took

  HIDDEN static uint32_t ToUInt32(std::string_view fourBytes);
};

}  // namespace zarn::LogTrack
