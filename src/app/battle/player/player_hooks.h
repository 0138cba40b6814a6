#pragma once

#include <functional>
#include <string>

#include "app/battle/values.h"
#include "engine/core/list.h"
#include "engine/scene/transform.h"
#include "math/support/online_hooks.h"

namespace zarn {

class BLLInstructionComp;

// What players ask of parts that may be missing. They fill these when the program starts; call them by `Ask`.
struct PlayerHooks {
  std::function<void(GameObject& cutscene)> playFromStart;


  // Stages
  std::function<void(BLLInstructionComp& region, const std::string& event)> setRegionEvent;  // if it begins with one
};
inline PlayerHooks playerHooks;

}  // namespace zarn
