#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace zarn::Moxa::Asset {

// The form of local files and of text assets: a magic and the content, combined with a key that turns by
// a byte after each four. It keeps the content from being read as plain text, no more. Key 0 means plain,
// and a plain file can be read with any key.
class KeyedFile {
 public:
  // What begins with the magic is encoded already.
  static std::string EncodeBytes(std::string data, uint32_t keyHash);
  static std::string DecodeBytes(std::string data, uint32_t keyHash);
  // Changes the bytes from `offset` up to `end`; doing it twice restores them.
  static void FastObfuscateBytes(std::string& data, uint32_t keyHash, size_t offset = 0, size_t end = std::string::npos);

  // What goes wrong is logged. The file is replaced as a whole or not at all.
  static void WriteString(const std::string& path, const std::string& data, uint32_t keyHash);
  // Nothing when there is no such file.
  static std::optional<std::string> ReadString(const std::string& path, uint32_t keyHash);
};

}  // namespace zarn::Moxa::Asset
