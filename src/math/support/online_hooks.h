#pragma once

#include <functional>
#include <string>

#include "engine/scene/game_object.h"

namespace zarn {

// What the online state needs of the floors above.
struct OnlineHooks {
  // The lockstep driver and the fight server that runs inside this program. The lockstep room fills it.
  std::function<void(GameObject& instance)> addOnlineParts;
  std::function<Ptr<Object>()> getLocalPlayer;  // of the current battle, which fills it
};
inline OnlineHooks onlineHooks;

// The hook's answer; an empty one while nobody has filled it.
template <class R, class... P, class... A> R Ask(const std::function<R(P...)>& hook, A&&... arguments) {
  if (hook) return hook(std::forward<A>(arguments)...);
  if constexpr (!std::is_void_v<R>) return R{};
}

}  // namespace zarn
