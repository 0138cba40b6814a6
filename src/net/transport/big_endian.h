/*
 * Writes and reads integers at the start of a span; the 32-bit forms do it as two 16-bit halves,
 * so 0x01020304 becomes 1, 2, 3, 4.
 */
#pragma once

#include <cstdint>
#include <span>

// Unsigned integers as bytes, most significant byte first.
namespace zarn::NetModule::BigEndian {

// The span must hold two bytes, and four in the 32-bit form.
inline void PutBytes(std::span<uint8_t> bytes, uint16_t value) {
  bytes[0] = static_cast<uint8_t>(value >> 8);
  bytes[1] = static_cast<uint8_t>(value);
}

inline void PutBytes(std::span<uint8_t> bytes, uint32_t value) {
  PutBytes(bytes, static_cast<uint16_t>(value >> 16));
  PutBytes(bytes.subspan(2), static_cast<uint16_t>(value));
}

inline uint16_t ToUInt16(std::span<const uint8_t> bytes) { return static_cast<uint16_t>(bytes[0] << 8 | bytes[1]); }

inline uint32_t ToUInt32(std::span<const uint8_t> bytes) {
  return static_cast<uint32_t>(ToUInt16(bytes)) << 16 | ToUInt16(bytes.subspan(2));
}

}  // namespace zarn::NetModule::BigEndian
