#pragma once

#include <functional>
#include <type_traits>

// What starts, is reset and ends with the application root. The parts that bring these fill them before
// the program starts; what is not filled does nothing.
namespace zarn {

struct RootHooks {
  std::function<void()> seedRandom;
  std::function<void(bool exists)> setOnline;        // the lockstep and fight server managers
  std::function<void(bool exists)> setCameraParameters;
  std::function<void(bool exists)> setEffectProcessing;
  std::function<void()> resetEffectOrder;
  std::function<void()> endTweens;
  std::function<void()> keepScreenOn;
  std::function<void()> loadLocale;                  // from the network, in the background
  std::function<void()> loadServices;
  std::function<void(bool exists)> setMatchmaking;   // while players are in the lobby
};
inline RootHooks rootHooks;

template <class... A> void CallHook(const std::function<void(A...)>& hook, std::type_identity_t<A>... arguments) {
  if (hook) hook(arguments...);
}

}  // namespace zarn
