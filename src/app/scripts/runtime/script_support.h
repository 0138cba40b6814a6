#pragma once

#include <string>

#include "engine/core/delegate.h"
#include "engine/core/list.h"
#include "engine/core/task.h"
#include "engine/core/type.h"
#include "engine/scene/transform.h"

namespace zarn {

struct TransUtil {
  // The component of this type that an object's binding or the name of a child leads to; none when it has another.
  static Ptr<Component> Query(Ptr<Transform> root, const std::string& query, const Type* type);
};

// Waits that give up: they ask each so many milliseconds, and fail when the time is out.
struct AsyncUtils {
  static Task<> WaitWhile(Delegate<bool()> condition, int32_t frequency = 25, int32_t timeout = -1);
  static Task<> WaitUntil(Delegate<bool()> condition, int32_t frequency = 25, int32_t timeout = -1);
};

struct ListExtensionsFromTs {
  // Takes out so many elements from there on. IndexError when there aren't as many; then all of them stay.
  template <class T> HIDDEN static List<T> Splice(List<T>& source, int32_t index, int32_t count) {
    const auto size = static_cast<int64_t>(source.size());
    if (index < 0 || count < 0 || int64_t{index} + count > size) ThrowIndex(int64_t{index} + count, source.size());
    const auto first = source.begin() + index;
    List<T> taken(first, first + count);
    source.erase(first, first + count);
    return taken;
  }
};

}  // namespace zarn
