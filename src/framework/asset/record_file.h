#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace zarn::Moxa::Asset {

// A JSON object in the keyed form that can't be had again: settings, saves. It is written twice, so that one damaged
// file costs nothing. What can't be read is never written over; it gets another name.
struct RecordFile {
  // Nothing when there is none that can be read.
  static std::optional<std::string> Read(const std::string& path, uint32_t keyHash);
  // False when it isn't saved; the log says why.
  static bool Write(const std::string& path, const std::string& text, uint32_t keyHash);
  static std::string CopyOf(const std::string& path);
};

}  // namespace zarn::Moxa::Asset
