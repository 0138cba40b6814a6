#pragma once

#include <memory>
#include <span>

#include "engine/core/any.h"

namespace zarn {

struct Field;
struct Type;

// What the type table asks of the room that knows the messages; filled when the program starts. Their types are
// made from descriptors, so one function serves them all.
struct MessageLinks {
  Any (*create)(const Type& type) = nullptr;  // an empty one
  // Keeps a part of a message usable, whatever becomes of the message.
  std::shared_ptr<void> (*hold)(const std::shared_ptr<void>& owner, void* part) = nullptr;
  // Whether it shows rows whose lists and maps, its read-only fields, are copies.
  bool (*isView)(const Type& type) = nullptr;

  // Of a field that is a list or a map:
  size_t (*count)(const Field& field, void* message) = nullptr;
  Any (*at)(const Field& list, void* message, size_t index) = nullptr;  // below the count
  // Adds values to a list. Of a map, a key and its value; a key alone is taken out.
  void (*put)(const Field& field, void* message, std::span<const Any> values) = nullptr;
};
inline MessageLinks messageLinks;

// A message that was read from another one lives as long as it: `part` then keeps `owner`. Other values stay as
// they are.
Any PartOf(const Any& owner, Any part);

}  // namespace zarn
