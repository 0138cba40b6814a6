#pragma once

#include "engine/core/any.h"

namespace google::protobuf {
class Message;
}

namespace zarn {

// A message for scripts and others who know its fields by name only, as PropertyName tells them. They can read
// it, and must not outlive it.
Any MessageToAny(const google::protobuf::Message& message);

}  // namespace zarn
