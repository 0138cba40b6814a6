#pragma once

#include "engine/core/json.h"

namespace zarn {

// What is like `base`, but for `changes`. A member takes the place of the base's, and null takes it away; an object changes
// the object that stands there:
//
//   {"Moth": {"speed": 2, "wings": [{"name": "left", "size": 1}]}}
//   {"Moth": {"speed": 3, "wings": {"left": {"size": 2}, "$more": [{"name": "right"}]}}}
//
// Over a list, an object names elements by their "Name" or "name", or by their place from 0, and "$more" adds some. Throws
// JsonError at one that isn't there.
Json WithChanges(const Json& base, const Json& changes);

}  // namespace zarn
