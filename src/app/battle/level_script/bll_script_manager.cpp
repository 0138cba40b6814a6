/*
 * Finds a function by name, first among those the program has registered and then in the scripts'
 * module, and runs it. Call builds its script call as source text, while CallWithPlayer invokes
 * the function it has found with real arguments. Both ask FindFunction first, so a name that the
 * module lacks is logged and not run. Without a JsManager or its environment the scripts aren't
 * asked at all.
 */
#include "app/battle/level_script/bll_script_manager.h"

#include <set>

#include "app/battle/level_script/bll_instruction.h"
#include "app/battle/player/player_obj.h"
#include "engine/core/format.h"
#include "framework/debug/log_tool.h"
#include "host/script/js_manager.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

Any Evaluate(const std::string& member, const std::string& chunkName) {
  const auto scripts = JsManager::Instance();
  const Ref<ScriptEnv> environment = scripts ? scripts->Env() : nullptr;
  if (!environment) return {};
  // The member goes in as source: "open('door', 2);" is evaluated as a call of open on the module,
  // with two arguments.
  return environment->Eval<Any>(std::string("require('") + BLLScriptManager::JsPath + "')." + member, chunkName);
}

// Null when the scripts have none. That is told once for each name, with the first who has asked for it.
AnyFunction FindFunction(const std::string& name, const std::string& caller) {
  AnyFunction found = Evaluate(name, "chunk").ToFunction();
  const auto scripts = JsManager::Instance();
  static std::set<std::string> missing;
  // A name is noted only when there is an environment, so asking too early doesn't use up its one
  // report.
  if (!found && scripts && scripts->Env() && missing.insert(name).second) {
    Moxa::Debug::LogTool::LogError(
        "GamePlay", Format("{0} has no function {1}, which {2} calls", BLLScriptManager::JsPath, name, caller));
  }
  return found;
}

}  // namespace

std::map<std::string, BattleJsExternCall::BattleJsExternFunc>& BattleJsExternCall::AllFuncs() {
  static std::map<std::string, BattleJsExternFunc> all;
  return all;
}

BattleJsExternCall::BattleJsExternFunc BattleJsExternCall::GetFunc(const std::string& name) {
  const auto found = AllFuncs().find(name);
  return found == AllFuncs().end() ? nullptr : found->second;
}

Any BLLScriptManager::Call(Ptr<BLLInstruction> instru, const std::string& func, const std::string& param,
                           Ptr<ParamSet> objs) {
  FSP_TRACK(546);
  if (const auto own = BattleJsExternCall::GetFunc(func)) return own(instru, param, objs);
  // A script may lead to another Call before this one ends. If line A's function sets off line B,
  // Caller goes from A to B and back to A, also when an exception ends the call.
  struct CallerScope {
    const Ptr<BLLInstruction> before = Caller;
    ~CallerScope() { Caller = before; }
  } scope;
  Caller = instru;
  if (!FindFunction(func, instru ? instru->Place() : "the game")) return {};
  return Evaluate(func + "(" + param + ");", "BllDoScript");
}

void BLLScriptManager::CallWithPlayer(const std::string& func, Ptr<PlayerObj> subject, Ptr<GameObject> binder,
                                      const std::string& funcParam) {
  FSP_TRACK(547);
  if (const auto own = BattleJsExternCall::GetFunc(func)) {
    // A null subject or binder is left out of this set, whereas a script function still gets it in
    // its place among the arguments.
    const auto objects = MakeRef<ParamSet>();
    if (subject) objects->SetObj("player", subject);
    if (binder) objects->SetObj("binder", binder);
    own(nullptr, funcParam, objects);
    return;
  }
  const std::string caller = binder ? binder->name() : subject ? subject->ToString() : "the game";
  // Here funcParam arrives as one string; it isn't read as a list of arguments as in Call.
  const Any arguments[] = {subject, binder, funcParam};
  if (const AnyFunction scripted = FindFunction(func, caller)) scripted(arguments);
}

}  // namespace zarn
