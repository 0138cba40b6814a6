#pragma once

#include <string>

#include "engine/core/list.h"
#include "engine/core/type.h"

namespace zarn {

// The constants of a class, in the order of its header, with those that it inherits before them.
struct ReflectionTool {
  static List<std::string> GetConsts(const Type& type);         // their names
  static List<std::string> GetConstsStrings(const Type& type);  // the values of those that are texts
};

}  // namespace zarn
