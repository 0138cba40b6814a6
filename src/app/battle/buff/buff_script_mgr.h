#pragma once

#include <functional>
#include <string>

#include "app/battle/fwd.h"
#include "engine/core/any.h"
#include "engine/core/ordered_map.h"
#include "math/support/param_set.h"

namespace zarn {

// A function that buffs call by name. What it gets besides depends on the event: a hit, a player, or nothing.
using BuffFunc = std::function<void(Ptr<ActorBase> actor, Ptr<Buff> buff, Ptr<ParamSet> param, const Any& obj)>;

struct BuffFuncsJs {
  HIDDEN static OrderedMap<std::string, BuffFunc>& AllFuncs();
  static void Print(Fp value);  // only into the trace by which clients are compared
};

struct BuffScriptMgr {
  // Errors stay here and are logged. Functions that only the scripts know are left out online.
  static void CallWithParams(Ptr<Buff> buff, const std::string& func, Ptr<ParamSet> param, const Any& obj);
};

}  // namespace zarn
