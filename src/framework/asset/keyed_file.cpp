/*
 * Encodes and decodes file content by combining it with a turning key, and marks the encoded form
 * with a magic. Reading and writing whole files goes through the same two steps, so a file must be
 * read with the key it was written with. Content without the magic passes through decoding
 * unchanged.
 */
#include "framework/asset/keyed_file.h"

#include <algorithm>
#include <bit>
#include <cstdio>
#include <cstring>
#include <exception>

#include "framework/asset/io_util.h"
#include "framework/asset/record_file.h"
#include "framework/debug/log_tool.h"
#include "framework/native/host_files.h"

namespace zarn::Moxa::Asset {

using Core::IOUtil;

void KeyedFile::FastObfuscateBytes(std::string& data, uint32_t keyHash, size_t offset, size_t end) {
  static_assert(std::endian::native == std::endian::little);
  end = std::min(end, data.size());
  const auto change = [&](size_t at, uint32_t key) { data[at] = static_cast<char>(data[at] ^ static_cast<char>(key)); };
  size_t i = offset;
  // Up to three bytes bring i to a multiple of 4. The key starts at its low byte here, whatever
  // the offset: from offset 2, byte 2 takes bits 8 to 15 and byte 3 bits 16 to 23. Restoring
  // therefore needs the same offset.
  for (; i % 4 != 0 && i < end; ++i) change(i, keyHash >> 8 * (i % 4 - 1));
  for (; i + 4 <= end; i += 4) {
    uint32_t group;
    std::memcpy(&group, &data[i], 4);
    group ^= keyHash;
    std::memcpy(&data[i], &group, 4);
    // The low byte goes to the top: 0x11223344 becomes 0x44112233 for the next group.
    keyHash = std::rotr(keyHash, 8);
  }
  // At most three bytes are left. They take the key from its low byte up, as a little-endian group
  // would.
  for (; i < end; ++i, keyHash >>= 8) change(i, keyHash);
}

std::string KeyedFile::EncodeBytes(std::string data, uint32_t keyHash) {
  if (keyHash == 0 || IOUtil::MatchMagic(data)) return data;
  // The magic is added after this step, so it stays readable in the file.
  FastObfuscateBytes(data, keyHash);
  return IOUtil::InsertMagic(data);
}

std::string KeyedFile::DecodeBytes(std::string data, uint32_t keyHash) {
  if (keyHash == 0 || !IOUtil::MatchMagic(data)) return data;
  data = IOUtil::RemoveMagic(data);
  FastObfuscateBytes(data, keyHash);
  return data;
}

void KeyedFile::WriteString(const std::string& path, const std::string& data, uint32_t keyHash) {
  try {
    // RecordFile takes a copy that differs from an encoded file for the newer one, and would bring
    // the old content back.
    std::remove(RecordFile::CopyOf(path).c_str());  // of what it held before
    Native::IO::WriteAllBytes(path, EncodeBytes(data, keyHash));
  } catch (const std::exception&) {
    Debug::LogTool::LogException("IO", std::current_exception());
  }
}

std::optional<std::string> KeyedFile::ReadString(const std::string& path, uint32_t keyHash) {
  std::optional<std::string> bytes = Native::IO::ReadAllBytes(path);
  if (bytes) bytes = DecodeBytes(std::move(*bytes), keyHash);
  return bytes;
}

}  // namespace zarn::Moxa::Asset
