/*
 * Finds message types by name, turns messages into bytes or JSON and back, and derives readable
 * names for fields and enumeration values. It works on descriptors and reflection, so the same
 * code serves messages of any type. Lookups by name use one sorted list that is built on first
 * use; functions that create a message from a type name pass on the null of a failed lookup. Bytes
 * are written by Serialize, whose fixed order AreEqual depends on as well. Bytes are read by
 * ParseMessage, which cleans them only after a plain parse has failed.
 */
#include "config/messages.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/descriptor_database.h>
#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>
#include <google/protobuf/message.h>
#include <google/protobuf/util/json_util.h>

#include <algorithm>
#include <vector>

#include "config/wire_cleaner.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

namespace zarn {

namespace {

using google::protobuf::Descriptor;
using google::protobuf::DescriptorPool;
using google::protobuf::EnumDescriptor;
using google::protobuf::EnumValueDescriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::MessageFactory;

// Adds the type before its nested ones, at any depth. The entry types that protobuf generates for
// map fields are left out, since they only describe the pairs of a map.
void AddType(const Descriptor& type, std::vector<const Descriptor*>& types) {
  if (type.options().map_entry()) return;
  types.push_back(&type);
  for (int i = 0; i < type.nested_type_count(); ++i) AddType(*type.nested_type(i), types);
}

// Every type that the program was built with, in alphabetical order.
std::vector<const Descriptor*> FindAllTypes() {
  std::vector<std::string> files;
  // The database lists linked files even when their descriptors haven't been built yet;
  // FindFileByName below builds them on demand.
  DescriptorPool::internal_generated_database()->FindAllFileNames(&files);
  std::vector<const Descriptor*> types;
  for (const std::string& name : files) {
    const auto* file = DescriptorPool::generated_pool()->FindFileByName(name);
    for (int i = 0; i < file->message_type_count(); ++i) AddType(*file->message_type(i), types);
  }
  // GetTypeByName does a binary search in this list and takes the first match of an ending, so
  // both depend on this order.
  std::ranges::sort(types, {}, &Descriptor::full_name);
  return types;
}

std::shared_ptr<Message> Create(const Descriptor& type) {
  return std::shared_ptr<Message>(MessageFactory::generated_factory()->GetPrototype(&type)->New());
}

// The library complains on standard error about texts that we repair.
using Quiet = google::protobuf::LogSilencer;

std::string Serialize(const Message& message) {
  Quiet quiet;
  std::string bytes;
  google::protobuf::io::StringOutputStream stream(&bytes);
  google::protobuf::io::CodedOutputStream out(&stream);
  // A map has no fixed order in memory. This writes its entries sorted by key, so equal maps give
  // equal bytes.
  out.SetSerializationDeterministic(true);
  message.SerializePartialToCodedStream(&out);
  // Gives the unused rest of the buffer back to the string, which could otherwise be returned with
  // surplus characters at its end.
  out.Trim();
  return bytes;
}

bool IsLetter(char c) { return ToUpper(c) != ToLower(c); }
bool IsDigit(char c) { return c >= '0' && c <= '9'; }

// The name of a value without that of its enumeration in front, which may be written in another case and
// with other underscores. The whole name when nothing would remain.
std::string_view WithoutEnumName(std::string_view name, std::string_view enumName) {
  // With `ATTR_TYPE_MAX_HP` and `AttrType`, underscores are skipped on both sides and case is
  // ignored, so `at` stops after TYPE and the rest is `MAX_HP`. The first difference returns the
  // name untouched.
  size_t at = 0;
  for (char c : enumName) {
    if (c == '_') continue;
    while (at < name.size() && name[at] == '_') ++at;
    if (at == name.size() || ToLower(name[at]) != ToLower(c)) return name;
    ++at;
  }
  const std::string_view rest = TrimStart(name.substr(at), "_");
  return rest.empty() ? name : rest;
}

}  // namespace

const std::vector<const Descriptor*>& ProtoExtension::AllTypes() {
  static const std::vector<const Descriptor*> types = FindAllTypes();
  return types;
}

const Descriptor* ProtoExtension::GetTypeByName(std::string_view typeName) {
  // Every name ends with an empty text, so without this check the first type of the list would be
  // found.
  if (typeName.empty()) return nullptr;
  const std::vector<const Descriptor*>& types = AllTypes();
  auto exact = std::ranges::lower_bound(types, typeName, {}, &Descriptor::full_name);
  if (exact != types.end() && (*exact)->full_name() == typeName) return *exact;
  auto ending = std::ranges::find_if(types, [&](const Descriptor* type) { return type->full_name().ends_with(typeName); });
  return ending != types.end() ? *ending : nullptr;
}

std::shared_ptr<Message> ProtoExtension::CreateByName(std::string_view typeName) {
  const Descriptor* type = GetTypeByName(typeName);
  return type ? Create(*type) : nullptr;
}

std::string ProtoExtension::ByteString(const Message& message) {
  return CleanWire(Serialize(message), *message.GetDescriptor()).data;
}

std::shared_ptr<Message> ProtoExtension::FromData(std::string_view typeName, std::string_view data) {
  std::shared_ptr<Message> message = CreateByName(typeName);
  if (message && !ParseMessage(*message, data)) throw MessageError(Format("broken data of {0}", typeName));
  return message;
}

std::string ProtoExtension::ToJson(const Message& message, bool withDefaults) {
  google::protobuf::util::JsonPrintOptions options;
  options.always_print_primitive_fields = withDefaults;
  std::string json;
  auto status = google::protobuf::util::MessageToJsonString(message, &json, options);
  if (!status.ok()) throw MessageError(status.ToString());
  return json;
}

std::shared_ptr<Message> ProtoExtension::FromJson(std::string_view typeName, std::string_view json) {
  std::shared_ptr<Message> message = CreateByName(typeName);
  // A failed parse can leave some fields filled; the caller gets an empty message instead of half
  // of one.
  if (message && !ReadJson(*message, json)) message->Clear();
  return message;
}

bool ProtoExtension::Read(Message& message, std::string_view data) {
  bool isWhole = ParseMessage(message, data);
  if (!isWhole) Log(LogLevel::Error, "Proto", "broken data of " + message.GetDescriptor()->full_name());
  return isWhole;
}

bool ProtoExtension::ReadJson(Message& message, std::string_view json) {
  google::protobuf::util::JsonParseOptions options;
  options.ignore_unknown_fields = true;
  auto status = google::protobuf::util::JsonStringToMessage(RepairUtf8(std::string(json)), &message, options);
  if (!status.ok()) {
    Log(LogLevel::Error, "Proto", Format("{0}: {1}", message.GetDescriptor()->full_name(), status.ToString()));
  }
  return status.ok();
}

bool ParseMessage(Message& message, std::string_view data) {
  Quiet quiet;
  auto parse = [&message](std::string_view bytes) {
    return message.ParseFromArray(bytes.data(), static_cast<int>(bytes.size()));
  };
  // Parsing clears the message first, so the second attempt below doesn't add to what this one
  // left behind.
  if (parse(data)) return true;
  CleanedWire cleaned = CleanWire(data, *message.GetDescriptor());
  // The parse stands first so that the message is filled even when the cleaned bytes aren't whole;
  // the result is then still false.
  return parse(cleaned.data) && cleaned.isWhole;
}

std::shared_ptr<Message> CloneMessage(const Message& message) {
  std::shared_ptr<Message> copy(message.New());
  copy->CopyFrom(message);
  return copy;
}

bool AreEqual(const Message& a, const Message& b) {
  // Types are compared too because messages of different types can have the same bytes, as two
  // empty ones do.
  return a.GetDescriptor() == b.GetDescriptor() && Serialize(a) == Serialize(b);
}

std::string PropertyName(std::string_view schemaName) {
  std::string name;
  char before = '_';
  for (char c : schemaName) {
    // A letter becomes a capital at the start, after an underscore and after a digit: `max_hp2x`
    // gives MaxHp2X.
    if (c != '_') name += before == '_' || IsDigit(before) ? ToUpper(c) : c;
    before = c;
  }
  return name;
}

std::string PropertyName(const FieldDescriptor& field) {
  std::string name = PropertyName(field.name());
  if (name == field.containing_type()->name()) name += '_';
  return name;
}

std::string EnumText(const EnumValueDescriptor& value) {
  std::string text;
  char before = '_';
  for (char c : WithoutEnumName(value.name(), value.type()->name())) {
    // `before` is the character as read, not as written. A capital follows a non-letter, a small
    // letter follows a capital, and after a small letter the character stays as it is: `MAX_HP`
    // gives MaxHp.
    if (c != '_') text += !IsLetter(before) ? ToUpper(c) : before == ToUpper(before) ? ToLower(c) : c;
    before = c;
  }
  // Keeps the text from starting with a digit: `2D` becomes `_2D`.
  if (IsDigit(text.front())) text.insert(0, "_");
  return text;
}

std::string EnumText(std::string_view enumName, int value) {
  const EnumDescriptor* type = DescriptorPool::generated_pool()->FindEnumTypeByName(std::string(enumName));
  if (type == nullptr) throw ArgumentError(Format("there is no enumeration {0}", enumName));
  const EnumValueDescriptor* known = type->FindValueByNumber(value);
  return known ? EnumText(*known) : std::to_string(value);
}

}  // namespace zarn
