#pragma once

#include <array>
#include <span>
#include <string>

#include "app/battle/fwd.h"
#include "engine/core/list.h"
#include "engine/core/ordered_map.h"
#include "math/support/param_set.h"

namespace zarn {

// Texts of the tables that battles read again and again, each parsed once in a battle. The results are shared:
// nobody may change them.
struct BattleParseResultCache {
  static constexpr int32_t MuteCount = 12;  // one for each group of skills
  using MuteList = std::array<Fp, MuteCount>;

  // "all:2,3:0.5": the others get -1. False when it can't be read; the times are 0 then.
  HIDDEN static bool ParseMuteListString(const std::string& text, std::span<Fp> muteList);
  static const List<ActorAttrResistance>& ParseResistanceList(const std::string& text);
  static Ref<ParamSet> ParseParamSet(const std::string& text);
  // The first call for a text decides on the separator and on empty parts for all later ones.
  static const List<std::string>& StringSplit(const std::string& text, char separator, bool removeEmpty);
  static void Clear();

 private:
  static inline OrderedMap<std::string, MuteList> s_ParseMuteListCached;
  static inline OrderedMap<std::string, List<ActorAttrResistance>> s_ParseResistanceList;
  static inline OrderedMap<std::string, Ref<ParamSet>> s_MapParamSet;
  static inline OrderedMap<std::string, List<std::string>> s_MapStringSplit;
};

}  // namespace zarn
