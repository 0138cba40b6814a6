#pragma once

#include <string>

#include "engine/core/any.h"

namespace google::protobuf {
class Descriptor;
class FieldDescriptor;
class Message;
}  // namespace google::protobuf

namespace zarn {

// Single values of messages, for those who show messages by the names of their fields.

inline constexpr int single = -1;

// A field's value, or one of the values of a list. Not of a message.
Any PlainValueOf(const google::protobuf::Message& message, const google::protobuf::FieldDescriptor& field, int index);
// Sets a field, or appends to a list.
void PutValue(google::protobuf::Message& message, const google::protobuf::FieldDescriptor& field, const Any& value);
// Pairs by ascending key: the message itself keeps no order.
void SortPairs(AnyList& pairs, const google::protobuf::FieldDescriptor& map);
bool HasTextKeys(const google::protobuf::FieldDescriptor& map);

}  // namespace zarn
