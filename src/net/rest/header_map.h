#pragma once

#include <string>

#include "engine/core/ordered_map.h"

namespace zarn::CurlBind {

// Headers in the order in which they came, found in any letter case.
using HeaderMap = OrderedMap<std::string, std::string, TextHashIgnoreCase, TextEqualIgnoreCase>;

}  // namespace zarn::CurlBind
