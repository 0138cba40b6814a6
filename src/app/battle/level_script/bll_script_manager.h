#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/scene/game_object.h"

namespace zarn {

enum class TriggerRegionCallBackType : int32_t { None = 0, BLLInstruction = 1, ScriptCall = 2 };

// What a region calls: one of its lists, or a function of the scripts.
struct BLLEventCall {
  TriggerRegionCallBackType CallType = TriggerRegionCallBackType::None;
  std::string CallFunc = "OnXXX";
  bool ForceRestart = false;  // also a list that still runs
  std::string ScriptCallParams;
};

// Calls functions by name for level scripts.
struct BLLScriptManager {
  static constexpr const char* JsPath = "GamePlay/Battle/BattleJsExternCall";

  static void CallWithPlayer(const std::string& func, Ptr<PlayerObj> subject, Ptr<GameObject> binder, const std::string& funcParam);
};

}  // namespace zarn
