#pragma once

#include <memory>

#include "config/message_type.h"
#include "engine/core/converters.h"

namespace zarn {

// A message of any type, in fields and functions that scripts use. The message itself tells its type.
template <> struct ValueTypeOf<std::shared_ptr<google::protobuf::Message>> {
  using Shared = std::shared_ptr<google::protobuf::Message>;

  static consteval ValueType Make() {
    return {.kind = ValueType::Kind::Any, .name = "std::shared_ptr<google::protobuf::Message>", .get = &Get, .set = &Set};
  }
  static Any Get(const void* value) { return MessageToAny(*static_cast<const Shared*>(value)); }
  static void Set(void* value, const Any& from) { *static_cast<Shared*>(value) = SharedMessageOf(from); }
};

}  // namespace zarn
