/*
 * Runs the functions that buffs refer to by name. CallWithParams is the way in: it looks in the
 * native table first, then goes over the bridge to the scripts, and logs whatever standard
 * exception comes out. Online, a name missing from the table is passed over silently; offline,
 * it's an error if there is no bridge.
 */
#include "app/battle/buff/buff_script_mgr.h"

#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/scripts/failed_call.h"
#include "framework/debug/log_tool.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

void Call(Ptr<Buff> buff, const std::string& name, Ptr<ParamSet> param, const Any& obj) {
  if (const BuffFunc* func = BuffFuncsJs::AllFuncs().Find(name)) return (*func)(buff->Owner->Owner, buff, param, obj);
  if (PvpDefine::IsOnlineMode()) return;
  const Ref<ActorScriptMgr::BindlessCallback> bridge = ActorScriptMgr::s_ActorJsBridge;
  if (!bridge || !bridge->BuffFuncCall) throw Error("There is no such function");
  const Any arguments[] = {bridge->ScriptFuncNameToID(name), buff, param, obj};
  bridge->BuffFuncCall(arguments);
}

}  // namespace

OrderedMap<std::string, BuffFunc>& BuffFuncsJs::AllFuncs() {
  // Built on first use, so functions can be registered during static initialisation in any order.
  static OrderedMap<std::string, BuffFunc> funcs;
  return funcs;
}

void BuffFuncsJs::Print(Fp value) { FSP_TRACK(3365, value); }

void BuffScriptMgr::CallWithParams(Ptr<Buff> buff, const std::string& func, Ptr<ParamSet> param, const Any& obj) {
  FSP_TRACK(1954);
  if (!buff || !buff->Owner) return;
  try {
    Call(buff, func, param, obj);
  } catch (const std::exception& error) {
    // The owner is tested again, because the failed call may have changed it.
    Moxa::Debug::LogTool::LogError(
        "JsPort",
        func + "->" + error.what() + WhoseCall(buff->Owner ? buff->Owner->Owner : nullptr, param ? param->ToString() : ""));
  }
}

}  // namespace zarn
