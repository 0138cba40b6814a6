#pragma once

#include "engine/core/any.h"

namespace zarn {

// What the type table asks of the room that knows the messages; filled when the program starts. Their types are
// made from descriptors, so one function serves them all.
struct MessageLinks {
  Any (*create)(const Type& type) = nullptr;  // an empty one
};
inline MessageLinks messageLinks;

// A message that was read from another one lives as long as it: `part` then keeps `owner`. Other values stay as
// they are.
Any PartOf(const Any& owner, Any part);

}  // namespace zarn
