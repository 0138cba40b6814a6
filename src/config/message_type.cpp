#include "config/message_type.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>

#include <algorithm>
#include <unordered_map>

#include "config/messages.h"
#include "engine/core/converters.h"

namespace zarn {
namespace {

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::Reflection;

constexpr int single = -1;

// A field's value, or one of the values of a list.
Any ValueOf(const Message& message, const FieldDescriptor& field, int index) {
  const Reflection& reflection = *message.GetReflection();
  const auto get = [&](auto ofField, auto ofList) {
    return index == single ? (reflection.*ofField)(message, &field) : (reflection.*ofList)(message, &field, index);
  };
  switch (field.cpp_type()) {
    case FieldDescriptor::CPPTYPE_BOOL: return get(&Reflection::GetBool, &Reflection::GetRepeatedBool);
    case FieldDescriptor::CPPTYPE_INT32: return get(&Reflection::GetInt32, &Reflection::GetRepeatedInt32);
    // Scripts have one kind of number for all that is shorter than 64 bits.
    case FieldDescriptor::CPPTYPE_UINT32:
      return static_cast<double>(get(&Reflection::GetUInt32, &Reflection::GetRepeatedUInt32));
    case FieldDescriptor::CPPTYPE_INT64: return get(&Reflection::GetInt64, &Reflection::GetRepeatedInt64);
    case FieldDescriptor::CPPTYPE_UINT64: return get(&Reflection::GetUInt64, &Reflection::GetRepeatedUInt64);
    case FieldDescriptor::CPPTYPE_FLOAT: return get(&Reflection::GetFloat, &Reflection::GetRepeatedFloat);
    case FieldDescriptor::CPPTYPE_DOUBLE: return get(&Reflection::GetDouble, &Reflection::GetRepeatedDouble);
    case FieldDescriptor::CPPTYPE_ENUM: return get(&Reflection::GetEnumValue, &Reflection::GetRepeatedEnumValue);
    case FieldDescriptor::CPPTYPE_STRING: return get(&Reflection::GetString, &Reflection::GetRepeatedString);
    case FieldDescriptor::CPPTYPE_MESSAGE: break;
  }
  if (index != single) return MessageToAny(reflection.GetRepeatedMessage(message, &field, index));
  return reflection.HasField(message, &field) ? MessageToAny(reflection.GetMessage(message, &field)) : Any();
}

bool HasTextKeys(const FieldDescriptor& map) {
  return map.message_type()->map_key()->cpp_type() == FieldDescriptor::CPPTYPE_STRING;
}

// Pairs by ascending key: the message itself keeps no order.
AnyList PairsOf(const Message& message, const FieldDescriptor& map) {
  const Descriptor& entry = *map.message_type();
  AnyList pairs;
  for (int i = 0; i < message.GetReflection()->FieldSize(message, &map); ++i) {
    const Message& pair = message.GetReflection()->GetRepeatedMessage(message, &map, i);
    pairs.push_back(AnyList{ValueOf(pair, *entry.map_key(), single), ValueOf(pair, *entry.map_value(), single)});
  }
  std::ranges::sort(pairs, [isText = HasTextKeys(map)](const Any& a, const Any& b) {
    const Any &first = a.ToList()[0], &second = b.ToList()[0];
    return isText ? first.ToText() < second.ToText() : first.ToDouble() < second.ToDouble();
  });
  return pairs;
}

// `offset` is the field's place among those of the message.
Any ReadField(const Field& member, void* self) {
  const Message& message = *static_cast<const Message*>(self);
  const FieldDescriptor& field = *message.GetDescriptor()->field(static_cast<int>(member.offset));
  if (field.is_map()) return PairsOf(message, field);
  if (!field.is_repeated()) return ValueOf(message, field, single);
  AnyList values;
  for (int i = 0; i < message.GetReflection()->FieldSize(message, &field); ++i) {
    values.push_back(ValueOf(message, field, i));
  }
  return values;
}

const ValueType* TypeOfField(const FieldDescriptor& field) {
  if (!field.is_map()) return &valueType<Any>;
  return HasTextKeys(field) ? &valueType<OrderedMap<std::string, Any>> : &valueType<OrderedMap<int32_t, Any>>;
}

struct MessageType {
  explicit MessageType(const Descriptor& message) {
    for (int i = 0; i < message.field_count(); ++i) names.push_back(PropertyName(*message.field(i)));
    for (size_t i = 0; i < names.size(); ++i) {
      fields.push_back({.name = names[i], .type = TypeOfField(*message.field(static_cast<int>(i))), .offset = i,
                        .getter = &ReadField, .isReadOnly = true, .isSaved = false});
    }
    type = {.fullName = message.full_name(), .room = "config", .kind = Type::Kind::Message, .fields = fields};
  }
  MessageType(const MessageType&) = delete;

  std::vector<std::string> names;
  std::vector<Field> fields;
  Type type;
};

}  // namespace

Any MessageToAny(const Message& message) {
  static std::unordered_map<const Descriptor*, MessageType> types;
  const Descriptor* const descriptor = message.GetDescriptor();
  const Type& type = types.try_emplace(descriptor, *descriptor).first->second.type;
  return AnyRecord{std::shared_ptr<void>(std::shared_ptr<void>(), const_cast<Message*>(&message)), &type};
}

}  // namespace zarn
