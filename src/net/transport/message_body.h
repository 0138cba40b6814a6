/*
 * Converts protobuf messages to bytes and back, either as a bare body or as a whole frame with its
 * head.
 */
#pragma once

#include <google/protobuf/message_lite.h>

#include <cstdint>
#include <span>
#include <vector>

#include "engine/core/error.h"
#include "net/transport/big_endian.h"
#include "net/transport/game_net_pack.h"

// Messages as the bodies of packs.
namespace zarn::NetModule {

inline std::vector<uint8_t> ToBody(const google::protobuf::MessageLite& message) {
  std::vector<uint8_t> body(message.ByteSizeLong());
  message.SerializeToArray(body.data(), static_cast<int>(body.size()));
  return body;
}

// One message as it travels on a stream: its length, its id and its body.
inline std::vector<uint8_t> Pack(int32_t msgId, const google::protobuf::MessageLite& message) {
  constexpr size_t head = GameNetPack::PackSizeLen + GameNetPack::Overhead;
  const size_t size = message.ByteSizeLong();
  std::vector<uint8_t> pack(head + size);
  // The length counts the id but not itself: a body of 10 bytes gives a length of 12 and a frame
  // of 16. The id has two bytes, so it must fit in 16 bits.
  BigEndian::PutBytes(pack, static_cast<uint32_t>(size + GameNetPack::Overhead));
  BigEndian::PutBytes(std::span(pack).subspan(GameNetPack::PackSizeLen), static_cast<uint16_t>(msgId));
  message.SerializeToArray(pack.data() + head, static_cast<int>(size));
  return pack;
}

// Parsing also fails when a required field is missing; the error names the type that was expected.
template <class Message> Message ReadBody(std::span<const uint8_t> body) {
  Message message;
  if (message.ParseFromArray(body.data(), static_cast<int>(body.size()))) return message;
  throw FormatError("A message can't be read as " + message.GetTypeName() + ".");
}

}  // namespace zarn::NetModule
