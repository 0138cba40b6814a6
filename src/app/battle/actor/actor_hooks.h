#pragma once

#include <functional>
#include <optional>
#include <string>

#include "app/battle/fwd.h"
#include "engine/core/list.h"
#include "engine/core/task.h"
#include "engine/scene/transform.h"
#include "fixed/fp_vector.h"
#include "math/support/online_hooks.h"

class STBless;
class STFesActor;

namespace zarn {

// What actors ask of parts that may be missing. They fill these when the program starts; call them by `Ask`.
struct ActorHooks {
  // Of a saved hero: its base attributes, and the trigger of a blessing
  std::function<void(const ::STFesActor& hero, ActorAttrBaseSet& attr)> applyBaseAttrs;
  std::function<Ref<PlayerTriggerNode>(const ::STBless& bless, bool active)> newTriggerByBless;
};
inline ActorHooks actorHooks;

}  // namespace zarn
