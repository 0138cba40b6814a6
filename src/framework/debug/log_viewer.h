#pragma once

#include <string>
#include <vector>

#include "engine/assets/basic_assets.h"
#include "engine/core/event.h"
#include "engine/core/hash.h"
#include "engine/core/ordered_map.h"
#include "framework/core/singleton_behaviour.h"
#include "framework/debug/log_tool.h"

namespace zarn::Moxa::Debug {

// From which level on the scripts' entries are written, by tag.
class LogTags : public DataAsset {
 public:
  struct TagEntry {
    LogLevel level = LogLevel::Debug;
    bool Enabled = true;
    std::string tag;
  };

  Event<LogTags&> OnRebuildTags;
  LogLevel Default = LogLevel::Warning;
  std::vector<TagEntry> Tags;
  UNSAVED OrderedMap<std::string, LogLevel, TextHashIgnoreCase, TextEqualIgnoreCase> TagLevelMap;  // made from Tags
  bool OnlyShowSpecifiedTags = false;
  std::vector<TagEntry> TagsSpecified;

  bool Enabled(std::string_view tag, LogLevel level) const;
  bool Enabled(int32_t index, LogLevel level) const;
  // "GamePlay:Error, UI, *:Warning": `*` is all others, without a level a tag is on from Debug.
  void Build(std::string_view specification);
  void RebuildJsTag() { OnRebuildTags.Raise(*this); }
  std::string ToString() const;
  HIDDEN void OnLoaded() override;
};

class LogViewer : public Core::SingletonBehaviour<LogViewer> {
 public:
  Ptr<LogTags> m_tags;
  bool Enable = false;
};

}  // namespace zarn::Moxa::Debug
