#pragma once

#include <functional>
#include <map>
#include <string>

#include "app/battle/fwd.h"
#include "engine/scene/game_object.h"
#include "math/support/param_set.h"

namespace zarn {

class BLLInstruction;

enum class TriggerRegionCallBackType : int32_t { None = 0, BLLInstruction = 1, ScriptCall = 2 };

// What a region calls: one of its lists, or a function of the scripts.
struct BLLEventCall {
  TriggerRegionCallBackType CallType = TriggerRegionCallBackType::None;
  std::string CallFunc = "OnXXX";
  bool ForceRestart = false;  // also a list that still runs
  std::string ScriptCallParams;
};

// Functions for level scripts that the program has itself. The rooms that build some add them when it starts.
struct BattleJsExternCall {
  // Who calls, if a line does; what the line gives along; "player" and "binder", if a region calls.
  using BattleJsExternFunc = std::function<Any(Ptr<BLLInstruction> caller, const std::string& param, Ptr<ParamSet> objs)>;

  HIDDEN static std::map<std::string, BattleJsExternFunc>& AllFuncs();
  HIDDEN static BattleJsExternFunc GetFunc(const std::string& name);  // empty for a name that isn't there
};

// Calls functions by name for level scripts: those of the program, else those of the scripts' module.
struct BLLScriptManager {
  static constexpr const char* JsPath = "GamePlay/Battle/BattleJsExternCall";
  static inline Ptr<BLLInstruction> Caller;  // whose call the scripts answer at the moment

  // `param` is a list of arguments as a script has it: "'door', 2".
  static Any Call(Ptr<BLLInstruction> instru, const std::string& func, const std::string& param, Ptr<ParamSet> objs = {});
  static void CallWithPlayer(const std::string& func, Ptr<PlayerObj> subject, Ptr<GameObject> binder,
                             const std::string& funcParam);
};

}  // namespace zarn
