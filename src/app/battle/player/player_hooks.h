#pragma once

#include <functional>
#include <string>

#include "app/battle/values.h"
#include "engine/core/list.h"
#include "engine/scene/transform.h"
#include "math/support/online_hooks.h"

namespace zarn {

class BLLInstructionComp;
class Follow;

// What players ask of parts that may be missing. They fill these when the program starts; call them by `Ask`.
struct PlayerHooks {
  std::function<void(Ptr<VFXEffectHub> effect, const std::string& atlas, const std::string& sprite)> setEffectIcon;
  std::function<Ptr<VFXEffectHub>(GameObject& node, const std::string& name)> playEffectAt;  // it stays bound to the node

  // What stands on the board above an actor's head
  std::function<void(Component& widget, PlayerObj& player)> showStatus;
  std::function<void(GameObject& cutscene)> playFromStart;

  // All below an object that play an effect while they are active.
  std::function<List<Ptr<GameObject>>(GameObject& root)> findEffectPlayers;

  // Stages
  std::function<void(BLLInstructionComp& region, const std::string& event)> setRegionEvent;  // if it begins with one
  std::function<void(Follow& follower, Ptr<Transform> target)> follow;

  // Online
  std::function<void(VisualObject& view)> forgetSmoothing, smoothAtOnce;
};
inline PlayerHooks playerHooks;

}  // namespace zarn
