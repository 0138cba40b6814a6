/*
 * Writes and reads four-byte numbers, and texts behind a four-byte length, at offsets of a buffer
 * that NeedRoom checks first and nothing here grows.
 */
#include "math/trace/codec.h"

#include <algorithm>

#include "engine/core/error.h"

namespace zarn::LogTrack {
namespace {

size_t NeedRoom(const Bytes& bytes, int32_t offset, size_t count) {
  // The sum is made in 64 bits, so an offset near the largest int32_t cannot wrap around and pass
  // the test.
  const int64_t end = int64_t{offset} + static_cast<int64_t>(count);
  if (offset < 0 || end > std::ssize(bytes)) ThrowIndex(offset < 0 ? offset : end - 1, bytes.size());
  return static_cast<size_t>(offset);
}

std::string_view TextAt(const Bytes& bytes, int32_t offset, size_t count) {
  return {reinterpret_cast<const char*>(bytes.data()) + NeedRoom(bytes, offset, count), count};
}

}  // namespace

int32_t Codec::PutBytes(Bytes& bitArr, int32_t data, int32_t offset) {
  size_t place = NeedRoom(bitArr, offset, 4);
  for (const int shift : {24, 16, 8, 0}) bitArr[place++] = static_cast<uint8_t>(static_cast<uint32_t>(data) >> shift);
  return 4;
}

uint32_t Codec::ToUInt32(std::string_view fourBytes) {
  uint32_t number = 0;
  // The cast keeps a byte above 127 from being sign-extended where char is signed.
  for (const char byte : fourBytes) number = number << 8 | static_cast<uint8_t>(byte);
  return number;
}

uint32_t Codec::ToUInt32(const Bytes& bits, int32_t offset) { return ToUInt32(TextAt(bits, offset, 4)); }

int32_t Codec::PutString(Bytes& bitArr, const std::string& data, int32_t offset) {
  // Checks the room for length and text together, so a failure leaves the buffer untouched. "abc"
  // at 0 needs 7 bytes and returns 7.
  const size_t place = NeedRoom(bitArr, offset, 4 + data.size());
  PutBytes(bitArr, static_cast<int32_t>(data.size()), offset);
  std::ranges::copy(data, bitArr.begin() + static_cast<std::ptrdiff_t>(place) + 4);
  return offset + 4 + static_cast<int32_t>(data.size());
}

int32_t Codec::ToString(const Bytes& bitArr, int32_t offset, std::string& data) {
  const uint32_t length = ToUInt32(bitArr, offset);
  data = TextAt(bitArr, offset + 4, length);
  return static_cast<int32_t>(4 + length);
}

}  // namespace zarn::LogTrack
