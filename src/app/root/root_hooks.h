#pragma once

#include <functional>
#include <type_traits>

// What the root and the scenes need of rooms above. Those fill it before the program starts; what is not filled
// does nothing.
namespace zarn {

struct RootHooks {
  std::function<void(bool exists)> setCameraParameters;  // by the battle
  std::function<void()> keepScreenOn;  // by the program, for its window
};
inline RootHooks rootHooks;

template <class... A> void CallHook(const std::function<void(A...)>& hook, std::type_identity_t<A>... arguments) {
  if (hook) hook(arguments...);
}

}  // namespace zarn
