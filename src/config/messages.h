#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/error.h"

namespace google::protobuf {
class Descriptor;
class EnumValueDescriptor;
class FieldDescriptor;
class Message;
}  // namespace google::protobuf

// What all messages have in common, whatever their type. To send or store one, use these in place of the
// message's own functions: they write equal messages as equal bytes, and nothing that can't be read back.

namespace zarn {

ZARN_ERROR(MessageError, FormatError);

// Messages by the name of their type: the full name, "orvane.zarn.world.ApiAuth.get.res". Of a name that no
// type has, the first type in alphabetical order is meant whose full name ends with it. Null when there is none.
struct ProtoExtension {
  using Message = google::protobuf::Message;

  static const google::protobuf::Descriptor* GetTypeByName(std::string_view typeName);
  static const std::vector<const google::protobuf::Descriptor*>& AllTypes();  // in alphabetical order
  static std::shared_ptr<Message> CreateByName(std::string_view typeName);

  static std::string ByteString(const Message& message);
  // Null for an unknown type; throws MessageError for broken bytes.
  static std::shared_ptr<Message> FromData(std::string_view typeName, std::string_view data);
  // Broken bytes are logged; the message holds what stood before the fault.
  template <class T> static std::shared_ptr<T> FromData(std::string_view data);

  // The standard JSON form. Replies of servers leave out the fields at their default.
  static std::string ToJson(const Message& message, bool withDefaults = true);
  // Skips members that the type doesn't have. Broken JSON is logged and gives an empty message, or null
  // where the type is a parameter.
  static std::shared_ptr<Message> FromJson(std::string_view typeName, std::string_view json);
  template <class T> static std::shared_ptr<T> FromJson(std::string_view json);

 private:
  static bool Read(Message& message, std::string_view data);
  static bool ReadJson(Message& message, std::string_view json);
};

// Replaces the content. False when the bytes are broken; what stood before the fault is kept. Texts with
// broken UTF-8 are repaired.
bool ParseMessage(google::protobuf::Message& message, std::string_view data);

// A copy that shares nothing with the original.
std::shared_ptr<google::protobuf::Message> CloneMessage(const google::protobuf::Message& message);

// Floats are equal when their bits are: 0 is not -0.
bool AreEqual(const google::protobuf::Message& a, const google::protobuf::Message& b);

// The field as scripts name it: `client_version` is ClientVersion, `i18n` I18N, `stat` of Stat is Stat_.
std::string PropertyName(const google::protobuf::FieldDescriptor& field);
std::string PropertyName(std::string_view schemaName);

// The value as texts, keys of translations and logs show it: EAttrType_MaxHp is "MaxHp", EOSType_macOS "MacOs".
std::string EnumText(const google::protobuf::EnumValueDescriptor& value);
// By the full name of the enumeration; a value that it doesn't have reads as its number.
std::string EnumText(std::string_view enumName, int value);

template <class T> std::shared_ptr<T> ProtoExtension::FromData(std::string_view data) {
  auto message = std::make_shared<T>();
  Read(*message, data);
  return message;
}

template <class T> std::shared_ptr<T> ProtoExtension::FromJson(std::string_view json) {
  auto message = std::make_shared<T>();
  return ReadJson(*message, json) ? message : nullptr;
}

}  // namespace zarn
