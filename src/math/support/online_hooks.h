#pragma once

#include <functional>
#include <string>

#include "engine/scene/game_object.h"

namespace zarn {

// What the online state needs of the floors above, which fill it when the program starts.
struct OnlineHooks {
  std::function<Ptr<GameObject>()> getProgramRoot;
  // The lockstep driver and the fight server that runs inside this program.
  std::function<void(GameObject& instance)> addOnlineParts;
  std::function<void()> stopOnlineParts;
  std::function<void()> forgetRoom;  // clears the record of the fight room

  std::function<void(const std::string& event, const std::string& text)> tellScripts;
  std::function<std::string()> getAccountId;          // at the service named "world"; empty without one
  std::function<int()> getPerformanceLevel;           // of the device, by its quality tier
  std::function<Ptr<Object>()> getLocalPlayer;        // of the current battle
};
inline OnlineHooks onlineHooks;

// The hook's answer; an empty one while nobody has filled it.
template <class R, class... P, class... A> R Ask(const std::function<R(P...)>& hook, A&&... arguments) {
  if (hook) return hook(std::forward<A>(arguments)...);
  if constexpr (!std::is_void_v<R>) return R{};
}

}  // namespace zarn
