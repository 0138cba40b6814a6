/*
 * Runs the function that a trigger names: first from the table of native functions, then through
 * the bridge to the scripts. Both ways answer with a bool, and a standard exception from either is
 * logged and becomes false, as if the function had done nothing.
 */
#include "app/battle/player/trigger/player_trigger_script_mgr.h"

#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/trigger/player_trigger_node.h"
#include "app/battle/scripts/failed_call.h"
#include "engine/core/format.h"
#include "framework/debug/log_tool.h"

namespace zarn {

OrderedMap<std::string, TriggerFunc>& TriggerFuncsJs::AllFuncs() {
  // Created on first use, so functions can be registered during static initialization in any order
  // of source files.
  static OrderedMap<std::string, TriggerFunc> funcs;
  return funcs;
}

bool PlayerTriggerScriptMgr::ExternCall(const std::string& func, Ptr<PlayerObj> actor, Ptr<PlayerTriggerNode> node,
                                        const Any& obj) {
  if (!actor || !node) return false;
  // Read before the call, because the log message needs the id even if the function resets the
  // node.
  const int32_t idx = node->Id();
  try {
    if (const TriggerFunc* known = TriggerFuncsJs::AllFuncs().Find(func)) {
      return (*known)(actor, node, node->ParamSet, obj);
    }
    const Ref<ActorScriptMgr::BindlessCallback> bridge = ActorScriptMgr::s_ActorJsBridge;
    // Thrown inside the try block, so an unknown function is logged with the same details as one
    // that fails.
    if (!bridge || !bridge->TriggerFuncCall) throw Error("There is no such function");
    const Any arguments[] = {bridge->ScriptFuncNameToID(func), actor, node, obj};
    return bridge->TriggerFuncCall(arguments).ToBool();
  } catch (const std::exception& error) {
    Moxa::Debug::LogTool::LogError(
        "JsPort", Format("trigger ExternCall runtime error: func={0}, idx={1} \n {2}", func, idx, error.what()) +
                      WhoseCall(actor, node && node->ParamSet ? node->ParamSet->ToString() : ""));
    return false;
  }
}

}  // namespace zarn
