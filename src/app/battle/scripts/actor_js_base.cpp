/*
 * Runs script functions by name for one actor and turns the parameter text that data gives them
 * into JSON. EventCall looks for the function in the actor's own map, then in the shared one, and
 * last hands the call over the bridge; Run parses the text, invokes the function and contains its
 * exceptions. OnCreate has to come first, as it fetches the actor's own map. Parsed parameters lie
 * in one static cache that all actors share.
 */
#include "app/battle/scripts/actor_js_base.h"

#include <array>

#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/scripts/failed_call.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "framework/debug/log_tool.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

using Moxa::Debug::LogTool;

constexpr size_t maxCachedParams = 10000;

OrderedMap<std::string, Json>& ParamCache() {
  static OrderedMap<std::string, Json> cache;
  return cache;
}

bool IsDigit(char c) { return c >= '0' && c <= '9'; }

// The end of the decimal that begins at `start`, or `start`. One that a quote follows gives back its last digit.
size_t EndOfDecimal(const std::string& text, size_t start) {
  const auto skipDigits = [&](size_t at) {
    while (at < text.size() && IsDigit(text[at])) ++at;
    return at;
  };
  // A leading minus moves the digits on by one. The caller keeps `start` inside the text.
  const size_t digits = start + (text[start] == '-');
  const size_t point = skipDigits(digits);
  // Integers end here: "123" has no point after its digits and stays bare.
  if (point == digits || point >= text.size() || text[point] != '.') return start;
  size_t end = skipDigits(point + 1);
  if (end < text.size() && text[end] == '"') --end;
  // At least one digit must be left behind the point, so neither "1." nor 1.5 right before a quote
  // counts.
  return end > point + 1 ? end : start;
}

}  // namespace

ActorFuncMap& ActorFuncsJs::AllFuncs() {
  static ActorFuncMap functions;
  return functions;
}

void ActorJs_base::OnCreate() {
  FSP_TRACK(3023);
  DataMap.clear();
  // Stays null for kinds that don't override GetSpecFuncMap; EventCall then goes straight to the
  // shared functions.
  SpecFuncMap = GetSpecFuncMap();
}

void ActorJs_base::OnKill(const Any& obj) {
  FSP_TRACK(3025);
  countHitBackKills(obj);
}

void ActorJs_base::OnDestroy() {
  FSP_TRACK(3026);
  DataMap.clear();
  Actor = nullptr;
}

bool ActorJs_base::Run(const ActorFuncJs& function, const char* kind, const std::string& name, const std::string& params,
                       const Any& obj) {
  // Functions can log errors without throwing. Comparing the count afterwards finds those and adds
  // whose call it was.
  const int errorsBefore = CountErrors();
  try {
    // Parsing is inside the try as well, so text that can't be read is logged with its caller
    // instead of ending the battle.
    const bool result = function(*this, CompileParams(params), obj);
    TellFaultyCall(errorsBefore, name, Actor, params);
    return result;
  } catch (const std::exception& error) {
    LogTool::LogError("JsPort", Format("ActorJs_base.EventCall of {0} Function {1} error: {2}", kind, name, error.what()) +
                                    WhoseCall(Actor, params));
    return true;
  }
}

bool ActorJs_base::EventCall(const std::string& funcName, const std::string& paramsValue, const Any& obj) {
  FSP_TRACK(376);
  if (SpecFuncMap != nullptr) {
    // A function of the actor's own hides a shared one of the same name.
    if (const ActorFuncJs* own = SpecFuncMap->Find(funcName)) return Run(*own, "Spec", funcName, paramsValue, obj);
  }
  if (const ActorFuncJs* shared = ActorFuncsJs::AllFuncs().Find(funcName)) {
    return Run(*shared, "Actor", funcName, paramsValue, obj);
  }
  // Online, an unknown name ends here with false and no log; the bridge is not tried.
  if (PvpDefine::IsOnlineMode()) return false;

  const Ref<ActorScriptMgr::BindlessCallback> bridge = ActorScriptMgr::s_ActorJsBridge;
  if (!bridge || !bridge->ActorFuncCall) {
    LogTool::LogError("JsPort", "There is no function " + funcName + WhoseCall(Actor, paramsValue));
    return true;
  }
  const std::array<Any, 4> arguments{bridge->ScriptFuncNameToID(funcName), Ref<Object>(Actor->ScriptMgr->BindingObjectCs()),
                                     paramsValue, obj};
  // The bridge's answer is not passed on: such a call counts as done.
  bridge->ActorFuncCall(arguments);
  return true;
}

void ActorJs_base::countHitBackKills(const Any& obj) {
  FSP_TRACK(377);
  const Ptr<PlayerObj> victim = Cast<PlayerObj>(obj.ToObject());
  if (!victim || victim->TagMgr->HasTag("Stuff") || !victim->LastBehitResult) return;
  const ActorHitResult& hit = *victim->LastBehitResult;
  // Faces of equal sign mean the target was looking away from the attacker: 1 * 1 counts, 1 * -1
  // doesn't.
  if (hit.AttackFace * hit.TargetFaceBeforeHit <= Fp::Zero) return;
  Actor->ExtParams->Set("HitBackKill", Actor->ExtParams->GetI("HitBackKill") + 1);
}

Json ActorJs_base::CompileParams(const std::string& param) {
  FSP_TRACK(378);
  auto& cache = ParamCache();
  if (cache.size() > maxCachedParams) {
    LogTool::LogError("Gameplay", Format("Too Many Param Cache : {0}.", cache.size()));
    cache.clear();
  }
  if (const Json* known = cache.Find(param)) return *known;
  // The right side is evaluated before the entry is made, so text that throws leaves nothing in
  // the cache.
  return cache[param] = EvalParams(param);
}

void ActorJs_base::ClearParamCache() { ParamCache().clear(); }

std::string ActorJs_base::WrapFloatsInQuotes(const std::string& input) {
  std::string wrapped;
  for (size_t at = 0; at < input.size();) {
    // A number right after a quote is already a string and is copied as it is. Otherwise
    // x:-1.5,id:3 becomes x:"-1.5",id:3.
    const size_t end = at > 0 && input[at - 1] == '"' ? at : EndOfDecimal(input, at);
    if (end == at) {
      wrapped += input[at++];
    } else {
      wrapped += '"' + input.substr(at, end - at) + '"';
      at = end;
    }
  }
  return wrapped;
}

Json ActorJs_base::EvalParams(const std::string& paramsValue) {
  const std::string wrapped = WrapFloatsInQuotes(paramsValue);
  try {
    return Json::Parse("{" + wrapped + "}", Json::Mode::Lenient);
  } catch (const JsonError&) {
    // Quoting can break text that was fine before, so the original gets a second try. If that
    // throws too, the caller gets the error and nothing is logged here.
    const Json plain = Json::Parse("{" + paramsValue + "}", Json::Mode::Lenient);
    Log(LogLevel::Error, "GamePlay", "paramsValue : " + paramsValue + " -> replacedParamsValue :" + wrapped);
    return plain;
  }
}

}  // namespace zarn
