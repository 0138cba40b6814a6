#include "app/battle/values/buff_values.h"

#include "app/battle/not_built.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

Ref<ParamSet> ParseParams(const std::string& text) {
  return text.empty() ? Ref<ParamSet>() : MakeRef<ParamSet>(text);
}

}  // namespace

BuffStartParam::BuffStartParam(const BuffAddConfigFp& conf)
    : Idx(conf.Idx), Duration(conf.Duration), StrengthInit(conf.Strength), Stack(conf.Stack),
      ParamSet(ParseParams(conf.ParamSet)) {}

BuffStartParam::BuffStartParam(const BuffAddConfig& conf)
    : Idx(conf.Idx), Duration(PvpDefine::GetFpUnknown(conf.Duration)),
      StrengthInit(PvpDefine::GetFpUnknown(conf.Strength)), Stack(conf.Stack), ParamSet(ParseParams(conf.ParamSet)) {}

BuffStartParam::BuffStartParam(const BuffAddConfigForVictim&) { NOT_BUILT("BuffStartParam.FromVictimConfig"); }

void BuffStartParam::ParseBriefString(const std::string&) { NOT_BUILT("BuffStartParam.ParseBriefString"); }

}  // namespace zarn
