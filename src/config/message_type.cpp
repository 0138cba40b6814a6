#include "config/message_type.h"

#include <google/protobuf/arena.h>
#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>

#include <algorithm>
#include <array>
#include <deque>
#include <set>
#include <unordered_map>

#include "config/message_slots.h"
#include "config/message_values.h"
#include "config/messages.h"
#include "engine/core/callables.h"
#include "engine/core/message_links.h"

namespace zarn {
namespace {

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::FileDescriptor;
using google::protobuf::Message;
using google::protobuf::Reflection;

const Type& TypeFor(const Descriptor& message, bool isRow);

// A part of another message. Who reads it sees to it that its owner stays.
Any ToAny(const Message& message, bool isRow) {
  const Type& type = TypeFor(*message.GetDescriptor(), isRow);
  return AnyRecord{std::shared_ptr<void>(std::shared_ptr<void>(), const_cast<Message*>(&message)), &type};
}

// Whoever reads parameters doesn't ask whether the table has their section.
bool IsSection(const FieldDescriptor& field) { return field.containing_type()->full_name() == "Misc"; }

// A field's value, or one of the values of a list.
Any ValueOf(const Message& message, const FieldDescriptor& field, int index, bool isRow) {
  if (field.cpp_type() != FieldDescriptor::CPPTYPE_MESSAGE) return PlainValueOf(message, field, index);
  const Reflection& reflection = *message.GetReflection();
  if (index != single) return ToAny(reflection.GetRepeatedMessage(message, &field, index), isRow);
  const bool isThere = reflection.HasField(message, &field) || (isRow && IsSection(field));
  return isThere ? ToAny(reflection.GetMessage(message, &field), isRow) : Any();
}

AnyList PairsOf(const Message& message, const FieldDescriptor& map, bool isRow) {
  const Descriptor& entry = *map.message_type();
  AnyList pairs;
  for (int i = 0; i < message.GetReflection()->FieldSize(message, &map); ++i) {
    const Message& pair = message.GetReflection()->GetRepeatedMessage(message, &map, i);
    pairs.push_back(
        AnyList{ValueOf(pair, *entry.map_key(), single, isRow), ValueOf(pair, *entry.map_value(), single, isRow)});
  }
  SortPairs(pairs, map);
  return pairs;
}

const FieldDescriptor& DescriptorOf(const Field& member, const Message& message) {
  return *message.GetDescriptor()->field(static_cast<int>(member.offset));
}

// `offset` is the field's place among those of the message.
Any ReadField(const Field& member, void* self) {
  const Message& message = *static_cast<const Message*>(self);
  const FieldDescriptor& field = DescriptorOf(member, message);
  const bool isRow = member.isReadOnly;
  if (field.is_map()) return PairsOf(message, field, isRow);
  if (!field.is_repeated()) return ValueOf(message, field, single, isRow);
  AnyList values;
  for (int i = 0; i < message.GetReflection()->FieldSize(message, &field); ++i) {
    values.push_back(ValueOf(message, field, i, isRow));
  }
  return values;
}

// ---- Writing

// Empties a field. Scripts may still hold the messages in it. Those that they made themselves share one memory
// that stays until nobody needs any of them; the others are set aside for good.
void Empty(Message& message, const FieldDescriptor& field) {
  const Reflection& reflection = *message.GetReflection();
  const bool isFilled =
      field.is_repeated() ? reflection.FieldSize(message, &field) > 0 : reflection.HasField(message, &field);
  if (!isFilled) return;
  if (field.cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE && message.GetArena() == nullptr) {
    static std::vector<std::unique_ptr<Message>> setAside;
    setAside.emplace_back(message.New());
    reflection.SwapFields(&message, setAside.back().get(), {&field});
  } else {
    reflection.ClearField(&message, &field);
  }
}

void EmptyOneof(Message& message, const google::protobuf::OneofDescriptor& oneof) {
  const FieldDescriptor* const set = message.GetReflection()->GetOneofFieldDescriptor(message, &oneof);
  if (set != nullptr) Empty(message, *set);
}

// Scripts may still hold what merging would free.
void SetAsideReplaced(Message& message, const Message& source) {
  const Reflection& reflection = *message.GetReflection();
  for (int i = 0; i < message.GetDescriptor()->real_oneof_decl_count(); ++i) {
    const google::protobuf::OneofDescriptor& oneof = *message.GetDescriptor()->oneof_decl(i);
    const FieldDescriptor* const set = reflection.GetOneofFieldDescriptor(source, &oneof);
    if (set != nullptr && !reflection.HasField(message, set)) EmptyOneof(message, oneof);
  }
  std::vector<const FieldDescriptor*> fields;
  reflection.ListFields(source, &fields);
  for (const FieldDescriptor* field : fields) {
    const bool isPart = field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE && !field->is_repeated();
    if (!isPart || !reflection.HasField(message, field)) continue;
    SetAsideReplaced(*reflection.MutableMessage(&message, field), reflection.GetMessage(source, field));
  }
}

void Merge(Message& message, const Message& source) {
  if (message.GetDescriptor() != source.GetDescriptor())
    throw ConversionError("that is no " + message.GetDescriptor()->full_name());
  const std::shared_ptr<Message> copy = CloneMessage(source);  // it may be a part of the other, or the same
  SetAsideReplaced(message, *copy);
  message.MergeFrom(*copy);
}

void WriteMap(Message& message, const FieldDescriptor& map, const AnyList& pairs) {
  const Descriptor& entry = *map.message_type();
  for (const Any& pair : pairs) {
    const AnyList& both = pair.ToList();
    if (both.size() != 2) throw ConversionError("a map takes pairs of a key and a value");
    Message& added = *message.GetReflection()->AddMessage(&message, &map);
    PutValue(added, *entry.map_key(), both[0]);
    PutValue(added, *entry.map_value(), both[1]);
  }
}

void WriteField(const Field& member, void* self, const Any& value) {
  Message& message = *static_cast<Message*>(self);
  const FieldDescriptor& field = DescriptorOf(member, message);
  if (field.is_repeated()) {
    // Converted aside first: a value that doesn't fit changes nothing, and the new list may hold parts of the old.
    const std::unique_ptr<Message> fresh(message.New());
    if (field.is_map()) WriteMap(*fresh, field, value.ToList());
    else
      for (const Any& element : value.ToList()) PutValue(*fresh, field, element);
    Empty(message, field);
    message.MergeFrom(*fresh);
    return;
  }
  const google::protobuf::OneofDescriptor* const oneof = field.containing_oneof();
  if (value.IsNone() && field.cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) {
    return oneof != nullptr ? EmptyOneof(message, *oneof) : Empty(message, field);
  }
  if (oneof != nullptr && !message.GetReflection()->HasField(message, &field)) {
    const std::unique_ptr<Message> fresh(message.New());
    PutValue(*fresh, field, value);
    EmptyOneof(message, *oneof);
    message.MergeFrom(*fresh);
    return;
  }
  PutValue(message, field, value);
}

// ---- Types

Any ReadCase(const Field& member, void* self) {
  const Message& message = *static_cast<const Message*>(self);
  const auto& oneof = *message.GetDescriptor()->oneof_decl(static_cast<int>(member.offset));
  const FieldDescriptor* const set = message.GetReflection()->GetOneofFieldDescriptor(message, &oneof);
  return set != nullptr ? set->number() : 0;
}

template <int index> Any ClearOneof(void* self, Arguments& arguments) {
  Message& message = *static_cast<Message*>(self);
  EmptyOneof(message, *message.GetDescriptor()->oneof_decl(index));
  return arguments.Return();
}
constexpr std::array clearOneof{&ClearOneof<0>, &ClearOneof<1>, &ClearOneof<2>, &ClearOneof<3>};

constexpr Parameter anyParameter[] = {{&valueType<Any>}};
constexpr Method commonMethods[] = {
    {.name = "Clone",
     .result = &valueType<Any>,
     .required = 0,
     .call = [](void* self, Arguments&) { return MessageToAny(CloneMessage(*static_cast<Message*>(self))); }},
    {.name = "Equals",
     .parameters = anyParameter,
     .result = &valueType<bool>,
     .required = 1,
     .call =
         [](void* self, Arguments& arguments) {
           const Any other = arguments.As<const Any&>(0);
           const bool isMessage = other.GetKind() == Any::Kind::Record && other.ToRecord().type->kind == Type::Kind::Message;
           return Any(isMessage && AreEqual(*static_cast<Message*>(self), MessageOf(other)));
         }},
    {.name = "ToString", .result = &valueType<std::string>, .required = 0, .call = [](void* self, Arguments&) {
       return Any(ProtoExtension::ToJson(*static_cast<Message*>(self), false));
     }}};

constexpr Method mergeFrom{.name = "MergeFrom",
                           .parameters = anyParameter,
                           .result = nullptr,
                           .required = 1,
                           .call = [](void* self, Arguments& arguments) {
                             const Any source = arguments.As<const Any&>(0);
                             if (!source.IsNone()) Merge(*static_cast<Message*>(self), MessageOf(source));
                             return arguments.Return();
                           }};

const ValueType* TypeOfField(const FieldDescriptor& field) {
  if (!field.is_map()) return &valueType<Any>;
  return HasTextKeys(field) ? &valueType<OrderedMap<std::string, Any>> : &valueType<OrderedMap<int32_t, Any>>;
}

struct MessageType {
  MessageType(const Descriptor& message, bool isRow) : methods(std::begin(commonMethods), std::end(commonMethods)) {
    for (int i = 0; i < message.field_count(); ++i) {
      fields.push_back({.name = Keep(PropertyName(*message.field(i))),
                        .type = TypeOfField(*message.field(i)),
                        .offset = static_cast<size_t>(i),
                        .getter = &ReadField,
                        .setter = isRow ? nullptr : &WriteField,
                        .isReadOnly = isRow,
                        .isSaved = false});
    }
    if (!isRow) methods.push_back(mergeFrom);
    for (int i = 0; i < message.real_oneof_decl_count(); ++i) {
      const std::string name = PropertyName(message.oneof_decl(i)->name());
      fields.push_back({.name = Keep(name + "Case"),
                        .type = &valueType<int32_t>,
                        .offset = static_cast<size_t>(i),
                        .getter = &ReadCase,
                        .isReadOnly = true,
                        .isSaved = false});
      if (!isRow)
        methods.push_back(
            {.name = Keep("Clear" + name), .result = nullptr, .required = 0, .call = clearOneof.at(static_cast<size_t>(i))});
    }
    type = {.fullName = message.full_name(),
            .room = "config",
            .kind = Type::Kind::Message,
            .fields = fields,
            .methods = methods};
  }
  MessageType(const MessageType&) = delete;

  std::string_view Keep(std::string name) { return names.emplace_back(std::move(name)); }

  std::deque<std::string> names;
  std::vector<Field> fields;
  std::vector<Method> methods;
  Type type;
};

// An enumeration of the schema, or the cases of a oneof.
struct EnumType {
  explicit EnumType(std::string fullName) : name(std::move(fullName)) {}
  EnumType(const EnumType&) = delete;
  void Add(std::string text, int value) { enumerators.push_back({texts.emplace_back(std::move(text)), value}); }
  const Type* Finish() {
    type = {.fullName = name, .room = "config", .kind = Type::Kind::Enum, .enumerators = enumerators};
    return &type;
  }

  std::string name;
  std::deque<std::string> texts;
  std::vector<Enumerator> enumerators;
  Type type;
};

const Type& TypeFor(const Descriptor& message, bool isRow) {
  static std::unordered_map<const Descriptor*, MessageType> rows, messages;
  return (isRow ? rows : messages).try_emplace(&message, message, isRow).first->second.type;
}

bool IsOurs(const FileDescriptor& file) { return file.package() != "google.protobuf"; }

std::vector<const FileDescriptor*> SchemaFiles() {
  std::vector<const FileDescriptor*> files;
  for (const Descriptor* message : ProtoExtension::AllTypes()) {
    files.push_back(message->file());
    for (int i = 0; i < message->file()->dependency_count(); ++i)
      files.push_back(message->file()->dependency(i));  // some have no messages
  }
  std::ranges::sort(files);
  files.erase(std::unique(files.begin(), files.end()), files.end());
  std::erase_if(files, [](const FileDescriptor* file) { return !IsOurs(*file); });
  return files;
}

// Of classes, and of the namespaces around them.
std::set<std::string_view> TakenNames() {
  std::set<std::string_view> taken;
  for (const Type* known : AllTypes()) {
    for (std::string_view name = known->fullName; !name.empty();) {
      taken.insert(name);
      const size_t dot = name.rfind('.');
      name = dot == name.npos ? std::string_view() : name.substr(0, dot);
    }
  }
  return taken;
}

}  // namespace

Any PlainValueOf(const Message& message, const FieldDescriptor& field, int index) {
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
    case FieldDescriptor::CPPTYPE_STRING: {
      const std::string text = get(&Reflection::GetString, &Reflection::GetRepeatedString);
      return field.type() == FieldDescriptor::TYPE_BYTES ? Any(Bytes(text.begin(), text.end())) : Any(text);
    }
    case FieldDescriptor::CPPTYPE_MESSAGE: break;
  }
  throw ConversionError(field.full_name() + " is a message");
}

bool HasTextKeys(const FieldDescriptor& map) {
  return map.message_type()->map_key()->cpp_type() == FieldDescriptor::CPPTYPE_STRING;
}

void SortPairs(AnyList& pairs, const FieldDescriptor& map) {
  std::ranges::sort(pairs, [isText = HasTextKeys(map)](const Any& a, const Any& b) {
    const Any &first = a.ToList()[0], &second = b.ToList()[0];
    return isText ? first.ToText() < second.ToText() : first.ToDouble() < second.ToDouble();
  });
}

void PutValue(Message& message, const FieldDescriptor& field, const Any& value) {
  const Reflection& reflection = *message.GetReflection();
  const auto put = [&](auto setField, auto addToList, auto converted) {
    if (field.is_repeated()) (reflection.*addToList)(&message, &field, std::move(converted));
    else (reflection.*setField)(&message, &field, std::move(converted));
  };
  switch (field.cpp_type()) {
    case FieldDescriptor::CPPTYPE_BOOL: return put(&Reflection::SetBool, &Reflection::AddBool, value.ToBool());
    case FieldDescriptor::CPPTYPE_INT32:
      return put(&Reflection::SetInt32, &Reflection::AddInt32, static_cast<int32_t>(detail::ToInteger(value, 32)));
    case FieldDescriptor::CPPTYPE_UINT32:
      return put(&Reflection::SetUInt32, &Reflection::AddUInt32, static_cast<uint32_t>(detail::ToInteger(value, 32)));
    case FieldDescriptor::CPPTYPE_INT64: return put(&Reflection::SetInt64, &Reflection::AddInt64, value.ToLong());
    case FieldDescriptor::CPPTYPE_UINT64:
      return put(&Reflection::SetUInt64, &Reflection::AddUInt64, static_cast<uint64_t>(value.ToLong()));
    case FieldDescriptor::CPPTYPE_FLOAT: return put(&Reflection::SetFloat, &Reflection::AddFloat, value.ToFloat());
    case FieldDescriptor::CPPTYPE_DOUBLE: return put(&Reflection::SetDouble, &Reflection::AddDouble, value.ToDouble());
    case FieldDescriptor::CPPTYPE_ENUM: return put(&Reflection::SetEnumValue, &Reflection::AddEnumValue, value.ToInt());
    case FieldDescriptor::CPPTYPE_STRING: {
      if (value.IsNone()) throw ArgumentError("value is null, and " + field.full_name() + " always has one");
      if (field.type() != FieldDescriptor::TYPE_BYTES) {
        return put(&Reflection::SetString, &Reflection::AddString, value.ToText());
      }
      const Bytes& bytes = value.ToBytes();
      return put(&Reflection::SetString, &Reflection::AddString, std::string(bytes.begin(), bytes.end()));
    }
    case FieldDescriptor::CPPTYPE_MESSAGE: break;
  }
  const Message& part = MessageOf(value);
  if (part.GetDescriptor() != field.message_type()) {
    throw ConversionError(value.Describe() + " is no " + field.message_type()->full_name());
  }
  Message* const place =
      field.is_repeated() ? reflection.AddMessage(&message, &field) : reflection.MutableMessage(&message, &field);
  if (place != &part) place->CopyFrom(part);
}

Any RowToAny(const Message& row) { return ToAny(row, true); }

Any MessageToAny(std::shared_ptr<Message> message) {
  if (!message) return {};
  const Type& type = TypeFor(*message->GetDescriptor(), false);
  void* const address = message.get();
  return AnyRecord{std::shared_ptr<void>(std::move(message), address), &type};
}

// It lies in a memory of its own, which keeps what scripts take out of it.
Any CreateMessage(std::string_view typeName) {
  const Descriptor* const type = ProtoExtension::GetTypeByName(typeName);
  if (type == nullptr) return {};
  const auto memory = std::make_shared<google::protobuf::Arena>();
  const Message& prototype = *google::protobuf::MessageFactory::generated_factory()->GetPrototype(type);
  return MessageToAny(std::shared_ptr<Message>(memory, prototype.New(memory.get())));
}

const Message& MessageOf(const Any& value) {
  const bool isMessage = value.GetKind() == Any::Kind::Record && value.ToRecord().type->kind == Type::Kind::Message;
  if (!isMessage) throw ConversionError(value.Describe() + " is no message");
  return *static_cast<const Message*>(value.ToRecord().value.get());
}

std::shared_ptr<Message> SharedMessageOf(const Any& value) {
  if (value.IsNone()) return nullptr;
  return std::shared_ptr<Message>(value.ToRecord().value, const_cast<Message*>(&MessageOf(value)));
}

void ExposeMessages() {
  static std::deque<EnumType> enums;
  if (!enums.empty()) return;
  messageLinks.create = [](const Type& type) { return CreateMessage(type.fullName); };
  std::vector<const Type*> types;
  const auto addEnum = [&](const google::protobuf::EnumDescriptor& known) {
    EnumType& added = enums.emplace_back(known.full_name());
    for (int i = 0; i < known.value_count(); ++i) added.Add(EnumText(*known.value(i)), known.value(i)->number());
    types.push_back(added.Finish());
  };
  const auto addCases = [&](const google::protobuf::OneofDescriptor& oneof) {
    EnumType& cases =
        enums.emplace_back(oneof.containing_type()->full_name() + "." + PropertyName(oneof.name()) + "OneofCase");
    cases.Add("None", 0);
    for (int i = 0; i < oneof.field_count(); ++i) cases.Add(PropertyName(*oneof.field(i)), oneof.field(i)->number());
    types.push_back(cases.Finish());
  };
  for (const Descriptor* message : ProtoExtension::AllTypes()) {
    if (!IsOurs(*message->file())) continue;
    types.push_back(&TypeFor(*message, false));
    for (int i = 0; i < message->enum_type_count(); ++i) addEnum(*message->enum_type(i));
    for (int i = 0; i < message->real_oneof_decl_count(); ++i) addCases(*message->oneof_decl(i));
  }
  for (const FileDescriptor* file : SchemaFiles()) {
    for (int i = 0; i < file->enum_type_count(); ++i) addEnum(*file->enum_type(i));
  }
  // Classes and namespaces keep their names; a message of that name is made by `ProtoExtension.CreateByName`.
  std::erase_if(types, [taken = TakenNames()](const Type* type) { return taken.contains(type->fullName); });
  RegisterTypes(types);
  for (const MessageSlot& slot : MessageSlots()) {
    if (const Descriptor* message = ProtoExtension::GetTypeByName(slot.name)) *slot.type = &TypeFor(*message, false);
  }
}

}  // namespace zarn
