#pragma once

#include <string>

#include "engine/core/json.h"
#include "engine/core/marks.h"

namespace zarn {

// Single values of small JSON files that only this device can read. False, and a value that says nothing, when there
// is no such file or value, or when it is of another kind.
struct ConfigUtility {
  PROPERTY static std::string gameDataPath();  // what belongs to no player
  HIDDEN static constexpr const char* localAccountKey = "LocalAccountID";  // always stands in it

  template <class T> HIDDEN static bool TryGetConfigData(const std::string& path, const std::string& key, T& value) {
    value = T();
    try {
      const Json found = Find(path, key);
      if (found.IsNull()) return false;
      if constexpr (std::is_same_v<T, bool>) value = found.ToBool();
      else if constexpr (std::is_integral_v<T>) value = found.To<T>();
      else if constexpr (std::is_floating_point_v<T>) value = static_cast<T>(found.ToDouble());
      else value = found.ToText();
      return true;
    } catch (const Error&) {
      return false;
    }
  }
  template <class T> HIDDEN static bool TryGetGameData(const std::string& key, T& value) {
    return TryGetConfigData(gameDataPath(), key, value);
  }

 private:
  static Json Find(const std::string& path, const std::string& key);  // null when it isn't there
};

}  // namespace zarn
