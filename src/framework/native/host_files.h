#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace zarn::Moxa::Native {

// Where the program's files lie. Set before anything is started.
struct HostFolders {
  static inline std::string writable;        // the player's own: saves, settings, patches
  static inline std::string temporaryCache;  // may vanish at any time
  static inline std::string package;         // what was installed; never written to
  static inline std::string persistent;      // shared with other programs

  // Those that the desktop has for the program, around the given package folder.
  static void SetDefaults(std::string packageFolder);
};

struct IO {
  static std::string GetWritablePath();  // created when it is missing
  static bool Exists(const std::string& file);
  static std::optional<std::string> ReadAllBytes(const std::string& file);
  // Whoever looks finds the old file or the new one, whole, even after the power failed. Throws IoError.
  static void WriteAllBytes(const std::string& file, std::string_view bytes);
  static void WriteSecret(const std::string& file, std::string_view bytes);  // that other users may not read
  static void CopyDirectory(const std::string& from, const std::string& to, bool recursive = true);
};

}  // namespace zarn::Moxa::Native
