#include "framework/asset/keyed_file.h"

#include <algorithm>
#include <exception>

#include "framework/debug/log_tool.h"
#include "framework/native/host_files.h"

namespace zarn::Moxa::Asset {

void KeyedFile::FastObfuscateBytes(std::string& data, uint32_t keyHash, size_t offset, size_t end) {
  end = std::min(end, data.size());
  const size_t firstGroup = (offset + 3) / 4;
  for (size_t i = offset; i < end; ++i) {
    const size_t key = (i % 4 + i / 4 - firstGroup) % 4;  // wraps around to the turn before the first group
    data[i] = static_cast<char>(data[i] ^ static_cast<char>(keyHash >> 8 * key));
  }
}

std::string KeyedFile::EncodeBytes(std::string data, uint32_t keyHash) {
  if (keyHash == 0 || data.starts_with(Magic)) return data;
  FastObfuscateBytes(data, keyHash);
  return std::string(Magic) + data;
}

std::string KeyedFile::DecodeBytes(std::string data, uint32_t keyHash) {
  if (keyHash == 0 || !data.starts_with(Magic)) return data;
  data.erase(0, Magic.size());
  FastObfuscateBytes(data, keyHash);
  return data;
}

void KeyedFile::WriteString(const std::string& path, const std::string& data, uint32_t keyHash) {
  try {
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
