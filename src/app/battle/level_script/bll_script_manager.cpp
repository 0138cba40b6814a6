#include "app/battle/level_script/bll_script_manager.h"

#include "app/battle/level_script/bll_instruction.h"
#include "app/battle/player/player_obj.h"
#include "host/script/js_manager.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

Any Evaluate(const std::string& member, const std::string& chunkName) {
  const auto scripts = JsManager::Instance();
  const Ref<ScriptEnv> environment = scripts ? scripts->Env() : nullptr;
  if (!environment) return {};
  return environment->Eval<Any>(std::string("require('") + BLLScriptManager::JsPath + "')." + member, chunkName);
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
  struct CallerScope {
    const Ptr<BLLInstruction> before = Caller;
    ~CallerScope() { Caller = before; }
  } scope;
  Caller = instru;
  return Evaluate(func + "(" + param + ");", "BllDoScript");
}

void BLLScriptManager::CallWithPlayer(const std::string& func, Ptr<PlayerObj> subject, Ptr<GameObject> binder,
                                      const std::string& funcParam) {
  FSP_TRACK(547);
  if (const auto own = BattleJsExternCall::GetFunc(func)) {
    const auto objects = MakeRef<ParamSet>();
    if (subject) objects->SetObj("player", subject);
    if (binder) objects->SetObj("binder", binder);
    own(nullptr, funcParam, objects);
  } else if (const AnyFunction scripted = Evaluate(func, "chunk").ToFunction()) {
    const Any arguments[] = {subject, binder, funcParam};
    scripted(arguments);
  }
}

}  // namespace zarn
