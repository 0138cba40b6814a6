#pragma once

#include <span>
#include <string_view>

namespace zarn {

struct Type;

// Where protoc's class of a message finds its entry in the type table.
struct MessageSlot {
  std::string_view name;  // in full
  const Type** type;
};

std::span<const MessageSlot> MessageSlots();

}  // namespace zarn
