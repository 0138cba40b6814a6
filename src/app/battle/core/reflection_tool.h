#pragma once

#include <string>

#include "engine/core/list.h"
#include "engine/core/type.h"

namespace zarn {

// The text constants of a class, in the order of its header: scripts load all that EFFECTS names.
struct ReflectionTool {
  static List<std::string> GetConsts(const Type& type);         // their names
  static List<std::string> GetConstsStrings(const Type& type);  // their values, empty ones too
};

}  // namespace zarn
