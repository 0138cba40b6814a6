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

namespace Treelet {
class Node;
}

// What actors ask of parts that may be missing. They fill these when the program starts; call them by `Ask`.
struct ActorHooks {
  // Of a saved hero: its base attributes, and the trigger of a blessing
  std::function<void(const ::STFesActor& hero, ActorAttrBaseSet& attr)> applyBaseAttrs;
  std::function<Ref<PlayerTriggerNode>(const ::STBless& bless, bool active)> newTriggerByBless;

  std::function<Fp(ActorBase& actor)> getDistanceOutsideView;  // 0 inside
  std::function<std::string(const Treelet::Node& node)> getNextAI;  // to which a node changes; empty for all others

};
inline ActorHooks actorHooks;

}  // namespace zarn
