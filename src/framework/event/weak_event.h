#pragma once

#include <vector>

#include "engine/core/error.h"
#include "engine/core/log.h"
#include "engine/core/pointers.h"

namespace zarn::Moxa::Utility {

// A short list of objects that are told something and not kept alive by it. Changes count from the next
// call on; a removal takes all equal entries.
template <class T> class WeakEvent {
 public:
  WeakEvent& operator+=(const Ptr<T>& listener) {
    Changed().push_back(listener);
    return *this;
  }
  WeakEvent& operator-=(const Ptr<T>& listener) {
    std::erase_if(Changed(), [&](const Ptr<T>& held) { return !held || held == listener; });
    return *this;
  }
  explicit operator bool() const { return !(hasChanges ? changed : current).empty(); }

  // `call` is given each listener; what it throws is logged.
  template <class F> void Invoke(F&& call) {
    if (std::exchange(hasChanges, false)) current = std::move(changed);
    for (size_t i = 0; i < current.size();) {
      const Ptr<T> listener = current[i];
      if (!listener) {
        current.erase(current.begin() + static_cast<std::ptrdiff_t>(i));
        continue;
      }
      try {
        call(*listener);
      } catch (...) {
        Log(LogLevel::Error, "WeakEvent", DescribeCurrentError());
      }
      ++i;
    }
  }

 private:
  std::vector<Ptr<T>>& Changed() {
    if (!std::exchange(hasChanges, true)) {
      changed.clear();
      for (const Ptr<T>& listener : current) if (listener) changed.push_back(listener);
    }
    return changed;
  }

  std::vector<Ptr<T>> current, changed;
  bool hasChanges = false;
};

}  // namespace zarn::Moxa::Utility
