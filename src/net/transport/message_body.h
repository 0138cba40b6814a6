#pragma once

#include <google/protobuf/message_lite.h>

#include <cstdint>
#include <span>
#include <vector>

#include "engine/core/error.h"

// Messages as the bodies of packs.
namespace zarn::NetModule {

inline std::vector<uint8_t> ToBody(const google::protobuf::MessageLite& message) {
  std::vector<uint8_t> body(message.ByteSizeLong());
  message.SerializeToArray(body.data(), static_cast<int>(body.size()));
  return body;
}

template <class Message> Message ReadBody(std::span<const uint8_t> body) {
  Message message;
  if (message.ParseFromArray(body.data(), static_cast<int>(body.size()))) return message;
  throw FormatError("A message can't be read as " + message.GetTypeName() + ".");
}

}  // namespace zarn::NetModule
