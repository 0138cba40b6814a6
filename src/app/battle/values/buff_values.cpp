/*
 * Builds the request for adding a buff from one of three configs or from a short text. Caster and
 * Ssss keep their defaults here, so whoever knows the cast fills them in afterwards.
 */
#include "app/battle/values/buff_values.h"

#include "app/battle/action/items/hit_data.h"
#include "app/battle/core/battle_parse_result_cache.h"
#include "engine/core/number.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

Ref<ParamSet> ParseParams(const std::string& text) { return text.empty() ? Ref<ParamSet>() : MakeRef<ParamSet>(text); }

}  // namespace

BuffStartParam::BuffStartParam(const BuffAddConfigFp& conf)
    : Idx(conf.Idx),
      Duration(conf.Duration),
      StrengthInit(conf.Strength),
      Stack(conf.Stack),
      ParamSet(ParseParams(conf.ParamSet)) {}

// Duration and strength are floats in this config and need converting to fixed point.
BuffStartParam::BuffStartParam(const BuffAddConfig& conf)
    : Idx(conf.Idx),
      Duration(PvpDefine::GetFpUnknown(conf.Duration)),
      StrengthInit(PvpDefine::GetFpUnknown(conf.Strength)),
      Stack(conf.Stack),
      ParamSet(ParseParams(conf.ParamSet)) {}

BuffStartParam::BuffStartParam(const BuffAddConfigForVictim& conf)
    : Idx(conf.Idx),
      Duration(conf.Duration),
      StrengthInit(conf.Strength),
      Stack(conf.Stack),
      ParamSet(ParseParams(conf.ParamSet)) {}

void BuffStartParam::ParseBriefString(const std::string& text) {
  const List<std::string>& fields = BattleParseResultCache::StringSplit(text, ',', false);
  // With fewer than three fields nothing changes. Three fields leave Stack as it was, while a
  // fourth that does not parse sets it to 0.
  if (fields.Count() < 3) return;
  Idx = fields[0];
  Duration = Fp::Convert(fields[1]);
  StrengthInit = Fp::Convert(fields[2]);
  if (fields.Count() > 3) Stack = ParseInt(fields[3]).value_or(0);
}

}  // namespace zarn
