/*
 * Writes and reads the heartbeat's body by hand in protobuf's wire format: one tag byte and the
 * timestamp as a varint.
 */
#include "net/transport/heartbeat.h"

#include <google/protobuf/io/coded_stream.h>

#include "engine/core/error.h"

namespace zarn::NetModule {

using google::protobuf::io::CodedInputStream;
using google::protobuf::io::CodedOutputStream;

namespace {

constexpr uint8_t timestampTag = 1 << 3;  // the message's only field: a number

}  // namespace

std::vector<uint8_t> EncodeHeartbeat(int64_t timestamp) {
  // One byte for the tag and at most ten for a 64-bit varint, which a negative number needs in
  // full. 300 takes three bytes in all: 08 AC 02.
  std::vector<uint8_t> body(11);
  body[0] = timestampTag;
  const uint8_t* end = CodedOutputStream::WriteVarint64ToArray(static_cast<uint64_t>(timestamp), body.data() + 1);
  body.resize(static_cast<size_t>(end - body.data()));
  return body;
}

int64_t DecodeHeartbeat(std::span<const uint8_t> body) {
  CodedInputStream in(body.data(), static_cast<int>(body.size()));
  uint64_t timestamp = 0;
  // An empty body is valid and means 0, since protobuf may leave out a field that has its default
  // value.
  if (!body.empty() && (in.ReadTag() != timestampTag || !in.ReadVarint64(&timestamp))) {
    throw FormatError("A heartbeat can't be read.");
  }
  return static_cast<int64_t>(timestamp);
}

}  // namespace zarn::NetModule
