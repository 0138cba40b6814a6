/*
 * Turns table texts into mute times, resistance lists, parameter sets and split strings, and keeps
 * each result under its text. Each parser deals with empty text first without storing anything,
 * then looks in its own map and parses only on a miss. Clear empties all four maps together.
 */
#include "app/battle/core/battle_parse_result_cache.h"

#include <algorithm>

#include "app/battle/core/fp_utility.h"
#include "app/battle/enums/enum_helpers.h"
#include "engine/core/format.h"
#include "engine/core/text.h"
#include "framework/debug/log_tool.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

using Moxa::Debug::LogTool;

BattleParseResultCache::MuteList ReadMuteList(const std::string& text) {
  // The braces make the text an object and lenient reading accepts its bare keys. "all:2,3:0.5"
  // gives 0.5 at index 3 and 2 at the other eleven; without "all" those would be -1.
  const Json times = Json::Parse("{" + text + "}", Json::Mode::Lenient);
  const Json* all = times.Find("all");
  const Fp others = all ? FpUtility::ToFp(*all) : Fp(-1);
  BattleParseResultCache::MuteList list;
  for (size_t i = 0; i < list.size(); ++i) {
    const Json* own = times.Find(std::to_string(i));
    list[i] = own ? FpUtility::ToFp(*own) : others;
  }
  return list;
}

}  // namespace

bool BattleParseResultCache::ParseMuteListString(const std::string& text, std::span<Fp> muteList) {
  FSP_TRACK(257);
  // Empty text means no change: muteList keeps what the caller had in it.
  if (text.empty()) return true;
  if (muteList.size() != MuteCount) {
    LogTool::LogError("GamePlay", Format("ParseMuteListString {0} failed, count mismatch: {1}", text, muteList.size()));
    return true;
  }
  bool isRead = true;
  const MuteList* times = s_ParseMuteListCached.Find(text);
  if (times == nullptr) {
    MuteList parsed{};
    try {
      parsed = ReadMuteList(text);
    } catch (const Error& error) {
      LogTool::LogError("GamePlay", Format("SkillActive转MuteList失败:{0} {1}", text, error.what()));
      isRead = false;
    }
    // The result is stored even when reading failed, as zeros, so a bad text is parsed and logged
    // once rather than at every use.
    times = &(s_ParseMuteListCached[text] = parsed);
  }
  std::copy(times->begin(), times->end(), muteList.begin());
  return isRead;
}

const List<ActorAttrResistance>& BattleParseResultCache::ParseResistanceList(const std::string& text) {
  FSP_TRACK(258);
  static const List<ActorAttrResistance> none;
  if (text.empty()) return none;
  if (const auto* known = s_ParseResistanceList.Find(text)) return *known;
  List<ActorAttrResistance> list;
  for (const std::string_view name : Split(text, ",", EmptyPieces::Drop)) {
    ActorAttrResistance resistance;
    // Names that the enum does not know are dropped without a message; the rest of the list still
    // counts.
    if (ActorAttrResistanceEnumHelper::TryParse(std::string(name), resistance)) list.push_back(resistance);
  }
  return s_ParseResistanceList[text] = std::move(list);
}

Ref<ParamSet> BattleParseResultCache::ParseParamSet(const std::string& text) {
  FSP_TRACK(259);
  static const auto none = MakeRef<ParamSet>();
  if (text.empty()) return none;
  // The reference points at the map's own slot, so filling it stores the set without a second
  // lookup.
  Ref<ParamSet>& parsed = s_MapParamSet[text];
  if (!parsed) parsed = MakeRef<ParamSet>(text);
  return parsed;
}

const List<std::string>& BattleParseResultCache::StringSplit(const std::string& text, char separator, bool removeEmpty) {
  FSP_TRACK(260);
  static const List<std::string> none;
  if (text.empty()) return none;
  if (const auto* known = s_MapStringSplit.Find(text)) return *known;
  List<std::string> pieces;
  const EmptyPieces empty = removeEmpty ? EmptyPieces::Drop : EmptyPieces::Keep;
  // The pieces are views into `text`, so they are copied into strings before they are kept beyond
  // this call.
  for (const std::string_view piece : Split(text, std::string_view(&separator, 1), empty)) pieces.emplace_back(piece);
  return s_MapStringSplit[text] = std::move(pieces);
}

// The resistance and split lists are handed out as references into these maps, so nobody may hold
// one across this call. Parameter sets are counted references and live on with their holders.
void BattleParseResultCache::Clear() {
  FSP_TRACK(261);
  s_ParseMuteListCached.clear();
  s_ParseResistanceList.clear();
  s_MapParamSet.clear();
  s_MapStringSplit.clear();
}

}  // namespace zarn
