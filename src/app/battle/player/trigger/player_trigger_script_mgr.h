#pragma once

#include <functional>
#include <string>

#include "app/battle/fwd.h"
#include "engine/core/any.h"
#include "engine/core/ordered_map.h"
#include "math/support/param_set.h"

namespace zarn {

// A function that triggers call by name; true when it did something.
using TriggerFunc =
    std::function<bool(Ptr<PlayerObj> player, Ptr<PlayerTriggerNode> node, Ptr<ParamSet> param, const Any& obj)>;

struct TriggerFuncsJs {
  HIDDEN static OrderedMap<std::string, TriggerFunc>& AllFuncs();
};

struct PlayerTriggerScriptMgr {
  static bool CallWithParams(Ptr<PlayerObj> actor, Ptr<PlayerTriggerNode> node, const std::string& func, const Any& obj) {
    return ExternCall(func, actor, node, obj);
  }
  // Functions that only the scripts know are asked for there. Errors stay here and are logged.
  static bool ExternCall(const std::string& func, Ptr<PlayerObj> actor, Ptr<PlayerTriggerNode> node, const Any& obj);
};

}  // namespace zarn
