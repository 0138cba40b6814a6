/*
 * Decides by tag and level whether a log entry passes. Build fills the table from a text and
 * OnLoaded fills it from Tags; both raise OnRebuildTags so that listeners can follow. Lookups by
 * name normally read TagLevelMap, lookups by number read Tags directly, and both use Default for a
 * tag they don't know.
 */
#include "framework/debug/log_viewer.h"

#include <algorithm>

#include "engine/core/number.h"
#include "engine/core/text.h"
#include "engine/core/type.h"

namespace zarn::Moxa::Debug {

namespace {

LogLevel ParseLevel(std::string_view name) {
  if (const auto level = ParseEnum<LogLevel>(name)) return *level;
  // A number is cast as it is, so 4 lies above Error.
  return static_cast<LogLevel>(ParseInt(name).value_or(0));  // above all levels: nothing passes
}

}  // namespace

bool LogTags::Enabled(std::string_view tag, LogLevel level) const {
  // In this mode Default plays no part, and tags must match in case, unlike the keys of
  // TagLevelMap.
  if (OnlyShowSpecifiedTags) {
    return std::ranges::any_of(TagsSpecified,
                               [&](const TagEntry& entry) { return entry.tag == tag && entry.level <= level; });
  }
  const LogLevel* from = TagLevelMap.Find(tag);
  return level >= (from == nullptr ? Default : *from);
}

bool LogTags::Enabled(int32_t index, LogLevel level) const {
  const bool isKnown = index >= 0 && static_cast<size_t>(index) < Tags.size();
  return level >= (isKnown ? Tags[static_cast<size_t>(index)].level : Default);
}

void LogTags::Build(std::string_view specification) {
  TagLevelMap.clear();
  for (std::string_view piece : Split(specification, ",")) {
    const std::vector<std::string_view> parts = Split(Trim(piece), ":");
    if (parts[0] == "*") {
      if (parts.size() > 1) Default = ParseLevel(parts[1]);
    } else {
      const LogLevel level = parts.size() > 1 ? ParseLevel(parts[1]) : LogLevel::Debug;
      TagLevelMap[parts[0]] = level;
      Tags.push_back({level, true, std::string(parts[0])});
    }
    RebuildJsTag();
  }
}

std::string LogTags::ToString() const {
  std::vector<std::string> pairs;
  for (const auto& [tag, level] : TagLevelMap) pairs.push_back(tag + ":" + EnumName(level));
  return Join(pairs, ",");
}

void LogTags::OnLoaded() {
  TagLevelMap.clear();
  // Of two entries with the same tag the later one wins. One with an empty tag gets no key, but
  // still counts for lookups by index.
  for (const TagEntry& entry : Tags)
    if (!entry.tag.empty()) TagLevelMap[entry.tag] = entry.level;
  RebuildJsTag();
}

}  // namespace zarn::Moxa::Debug
