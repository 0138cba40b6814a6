#pragma once

#include <vector>

#include "engine/core/delegate.h"
#include "engine/core/error.h"
#include "engine/core/log.h"

namespace zarn::Moxa::Utility {

template <class T> class WeakEvent;

// A short list of listeners, which it doesn't keep alive: one whose owner has died is forgotten. Changes count
// from the next call on, and a removal takes all equal entries.
template <class... A> class WeakEvent<Delegate<void(A...)>> {
 public:
  using Listener = Delegate<void(A...)>;

  WeakEvent& operator+=(Listener listener) {
    Changed().push_back(std::move(listener));
    return *this;
  }
  WeakEvent& operator-=(const Listener& listener) {
    std::erase_if(Changed(), [&](const Listener& held) { return !held || held == listener; });
    return *this;
  }
  explicit operator bool() const { return !(hasChanges ? changed : current).empty(); }

  // What a listener throws is logged, and the next one is called.
  void Invoke(A... arguments) {
    if (std::exchange(hasChanges, false)) current = std::move(changed);
    for (size_t i = 0; i < current.size();) {
      const Listener listener = current[i];
      if (!listener) {
        current.erase(current.begin() + static_cast<std::ptrdiff_t>(i));
        continue;
      }
      try {
        listener(arguments...);
      } catch (...) {
        Log(LogLevel::Error, "WeakEvent", DescribeCurrentError());
      }
      ++i;
    }
  }

 private:
  std::vector<Listener>& Changed() {
    if (!std::exchange(hasChanges, true)) {
      changed.clear();
      for (const Listener& listener : current)
        if (listener) changed.push_back(listener);
    }
    return changed;
  }

  std::vector<Listener> current, changed;
  bool hasChanges = false;
};

}  // namespace zarn::Moxa::Utility
