#pragma once

#include <string>
#include <unordered_map>

#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"

namespace zarn::Moxa::Sonavox {

struct SubtitleTimeInfo {
  float Start = 0, Duation = 0;  // in seconds
  std::string AdditionalLocale;  // the key of its text; empty: Subtitle_NAME_NUMBER, counted from 1
};

// The lines of a movie, or of a cue with a voice.
struct SubtitleData : Object {
  std::string Name;
  zarn::List<SubtitleTimeInfo> List;
};

class SubtitleCollection : public DataAsset {
 public:
  zarn::List<Ref<SubtitleData>> List;

  void Load();  // once it is read
  Ref<SubtitleData> GetSubtitleData(const std::string& name) const;  // of two with one name the last

 private:
  std::unordered_map<std::string, Ref<SubtitleData>> m_subtitle2info;
};

}  // namespace zarn::Moxa::Sonavox
