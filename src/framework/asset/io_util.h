#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace zarn::Moxa::Core {

struct IOUtil {
  static constexpr std::string_view Magic = "Moxa";  // begins each file in the keyed form

  static bool MatchMagic(std::string_view data) { return data.starts_with(Magic); }
  static std::string InsertMagic(std::string_view data) { return std::string(Magic).append(data); }
  static std::string RemoveMagic(std::string_view data) { return std::string(data.substr(Magic.size())); }

  static bool IsInternalStreamingPath(std::string_view path);  // in the installed package
  static bool FolderExists(const std::string& path);
  static bool FileExists(const std::string& path);
  static std::string FilePathCombine(const std::string& d, const std::string& f);
  // The 16 bytes of its MD5 digest; nothing when there is no such file. IoError when it can't be read.
  static std::optional<std::vector<uint8_t>> CalculateFileChecksum(const std::string& path);
};

}  // namespace zarn::Moxa::Core
