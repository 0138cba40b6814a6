/*
 * Turns protobuf messages into script values and back by reflection, so one set of functions
 * serves different messages. TypeFor builds a Type per descriptor on first use, in two kinds:
 * rows, which can only be read, and messages, which can be changed. Reads go from ReadField
 * through ValueOf to PlainValueOf or ToAny, writes from WriteField to PutValue or the list
 * writers. Parts that scripts hold are noted in HeldParts, and a part is removed through Empty or
 * RemoveLast so that its holder keeps it. ExposeMessages registers the types and enumerations.
 */
#include "config/message_type.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>

#include <algorithm>
#include <array>
#include <deque>
#include <ranges>
#include <set>
#include <unordered_map>

#include "config/message_slots.h"
#include "config/message_values.h"
#include "config/messages.h"
#include "config/view_type.h"
#include "engine/core/callables.h"
#include "engine/core/message_links.h"

namespace zarn {
namespace {

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::FileDescriptor;
using google::protobuf::Message;
using google::protobuf::Reflection;

// Declared ahead because the two need each other: ToAny asks for a type, and the types point to
// ReadField, which leads back to ToAny.
const Type& TypeFor(const Descriptor& message, bool isRow);

// A part of another message. Who reads it sees to it that its owner stays.
Any ToAny(const Message& message, bool isRow) {
  const Type& type = TypeFor(*message.GetDescriptor(), isRow);
  // Sharing an empty pointer gives one that has an address but no owner, so it neither counts nor
  // frees. The const can be cast away for rows because their type has no setters.
  return AnyRecord{std::shared_ptr<void>(std::shared_ptr<void>(), const_cast<Message*>(&message)), &type};
}

// Whoever reads parameters doesn't ask whether the table has their section.
bool IsSection(const FieldDescriptor& field) { return field.containing_type()->full_name() == "Misc"; }

// A field's value, or one of the values of a list.
Any ValueOf(const Message& message, const FieldDescriptor& field, int index, bool isRow) {
  // `single` in place of an index means that the field is no list.
  if (field.cpp_type() != FieldDescriptor::CPPTYPE_MESSAGE) return PlainValueOf(message, field, index);
  const Reflection& reflection = *message.GetReflection();
  if (index != single) return ToAny(reflection.GetRepeatedMessage(message, &field, index), isRow);
  // A part that isn't set reads as none. For a section of a row, GetMessage returns the default
  // instance instead, so its fields read as their defaults.
  const bool isThere = reflection.HasField(message, &field) || (isRow && IsSection(field));
  return isThere ? ToAny(reflection.GetMessage(message, &field), isRow) : Any();
}

AnyList PairsOf(const Message& message, const FieldDescriptor& map, bool isRow) {
  // Reflection shows a map as a list of entry messages, each with a key and a value field.
  const Descriptor& entry = *map.message_type();
  AnyList pairs;
  for (int i = 0; i < message.GetReflection()->FieldSize(message, &map); ++i) {
    const Message& pair = message.GetReflection()->GetRepeatedMessage(message, &map, i);
    pairs.push_back(
        AnyList{ValueOf(pair, *entry.map_key(), single, isRow), ValueOf(pair, *entry.map_value(), single, isRow)});
  }
  // The entries come in no dependable order, so they are sorted to give scripts the same sequence
  // each time.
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
  // The flag was set from isRow when the type was built. Passing it on makes the parts of a row
  // read-only, too.
  const bool isRow = member.isReadOnly;
  // Asked before is_repeated, which is true of maps as well.
  if (field.is_map()) return PairsOf(message, field, isRow);
  if (!field.is_repeated()) return ValueOf(message, field, single, isRow);
  AnyList values;
  for (int i = 0; i < message.GetReflection()->FieldSize(message, &field); ++i) {
    values.push_back(ValueOf(message, field, i, isRow));
  }
  return values;
}

// ---- Parts in the hands of scripts

// A part keeps the message that it belongs to, and itself once it was taken out of there.
struct HeldPart {
  std::shared_ptr<void> owner;
};

// From a part's address to the one HeldPart that its holders share. The pointers are weak, so the
// table keeps no message alive.
auto& HeldParts() {
  static auto& parts = *new std::unordered_map<const void*, std::weak_ptr<HeldPart>>;  // outlives all who hold one
  return parts;
}

// Returns a pointer to `part` that counts on a shared HeldPart rather than on the owner itself.
// That step between lets LetGo change the owner later for those who already hold the part.
std::shared_ptr<void> Hold(const std::shared_ptr<void>& owner, void* part) {
  std::weak_ptr<HeldPart>& known = HeldParts()[part];
  std::shared_ptr<HeldPart> held = known.lock();
  // Neither coming before the other means that both share one control block, whatever addresses
  // they point to. With a different owner a new HeldPart is needed, since changing the old one
  // would take the owner from its holders.
  if (!held || held->owner.owner_before(owner) || owner.owner_before(held->owner)) {
    // When this runs, the weak pointer of this HeldPart has expired. An entry that isn't expired
    // was put there by a newer one for the same address and must stay. The entry goes before the
    // HeldPart, whose end may free the owner and with it the part.
    held.reset(new HeldPart{owner}, [part](HeldPart* ended) {
      const auto found = HeldParts().find(part);
      if (found != HeldParts().end() && found->second.expired()) HeldParts().erase(found);
      delete ended;
    });
    known = held;
  }
  return {held, part};
}

// Whoever holds `part`, which is the taken message or the value of the taken entry, keeps it. Parts of it need no more:
// who has one of those holds `part`, too.
void LetGo(std::unique_ptr<Message> taken, const Message& part) {
  // Nobody holding the part is the usual end: `taken` then frees the message when this returns.
  const auto found = HeldParts().find(&part);
  const std::shared_ptr<HeldPart> held = found != HeldParts().end() ? found->second.lock() : nullptr;
  // From here on the holders own the removed message instead of the one it was in. For a map this
  // is the whole entry, as the value lives inside it.
  if (held) held->owner = std::shared_ptr<Message>(std::move(taken));
}

void RemoveLast(Message& message, const FieldDescriptor& field) {
  // Releasing hands the message over without destroying it, so its address stays the one that
  // HeldParts knows.
  std::unique_ptr<Message> taken(message.GetReflection()->ReleaseLast(&message, &field));
  const FieldDescriptor* const value = field.is_map() ? field.message_type()->map_value() : nullptr;
  // Scripts get the value of an entry and not the entry, so the value's address is the one to look
  // up. A map of plain values has nothing to hold.
  const bool isInside = value != nullptr && value->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE;
  const Message& part = isInside ? taken->GetReflection()->GetMessage(*taken, value) : *taken;
  LetGo(std::move(taken), part);
}

// Leaves the field unset or empty, and does nothing where it already is. Messages are released one
// at a time because ClearField would clear or free them under their holders.
void Empty(Message& message, const FieldDescriptor& field) {
  const Reflection& reflection = *message.GetReflection();
  // Plain values were copied when read, so nobody can hold them.
  if (field.cpp_type() != FieldDescriptor::CPPTYPE_MESSAGE) {
    reflection.ClearField(&message, &field);
  } else if (field.is_repeated()) {
    while (reflection.FieldSize(message, &field) > 0) RemoveLast(message, field);
  } else if (std::unique_ptr<Message> taken{reflection.ReleaseMessage(&message, &field)}) {
    // Bound before the move, after which `taken` is null while the message stays where it was.
    const Message& part = *taken;
    LetGo(std::move(taken), part);
  }
}

// ---- Writing

void EmptyOneof(Message& message, const google::protobuf::OneofDescriptor& oneof) {
  // Null when no case is set, and then there is nothing to empty.
  const FieldDescriptor* const set = message.GetReflection()->GetOneofFieldDescriptor(message, &oneof);
  if (set != nullptr) Empty(message, *set);
}

// Scripts may still hold what merging would free.
void TakeOutReplaced(Message& message, const Message& source) {
  const Reflection& reflection = *message.GetReflection();
  // The real ones leave out those that protobuf makes up for optional fields; these come last, so
  // the index fits oneof_decl.
  for (int i = 0; i < message.GetDescriptor()->real_oneof_decl_count(); ++i) {
    const google::protobuf::OneofDescriptor& oneof = *message.GetDescriptor()->oneof_decl(i);
    const FieldDescriptor* const set = reflection.GetOneofFieldDescriptor(source, &oneof);
    // Merging a different case frees the present one. If the message has case A and the source B,
    // A is taken out first; if both have A, the merge goes into it and it stays.
    if (set != nullptr && !reflection.HasField(message, set)) EmptyOneof(message, oneof);
  }
  std::vector<const FieldDescriptor*> fields;
  reflection.ListFields(source, &fields);
  for (const FieldDescriptor* field : fields) {
    const bool isPart = field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE && !field->is_repeated();
    // A part that only the source has replaces nothing. One that both have is merged in place, so
    // it keeps its address, but a oneof inside it may still change its case.
    if (!isPart || !reflection.HasField(message, field)) continue;
    TakeOutReplaced(*reflection.MutableMessage(&message, field), reflection.GetMessage(source, field));
  }
}

// Fields set in the source overwrite, lists are appended and parts are merged, as protobuf does
// it. Both must have the same descriptor.
void Merge(Message& message, const Message& source) {
  if (message.GetDescriptor() != source.GetDescriptor())
    throw ConversionError("that is no " + message.GetDescriptor()->full_name());
  // Merging a message into itself works through the copy, too, and doubles its lists.
  const std::shared_ptr<Message> copy = CloneMessage(source);  // it may be a part of the other, or the same
  TakeOutReplaced(message, *copy);
  message.MergeFrom(*copy);
}

// Adds to what the map has, and may throw halfway. Callers therefore pass a fresh message and move
// the result over once it is complete.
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

// Returns the given message itself, not a copy. Descriptors are compared by address, as each
// message type has one.
const Message& NeedPart(const FieldDescriptor& field, const Any& value) {
  const Message& part = MessageOf(value);
  if (part.GetDescriptor() != field.message_type()) {
    throw ConversionError(value.Describe() + " is no " + field.message_type()->full_name());
  }
  return part;
}

// New() makes an empty message of the same class, although only the base class is known here.
std::unique_ptr<Message> CopyOf(const Message& message) {
  std::unique_ptr<Message> copy(message.New());
  copy->CopyFrom(message);
  return copy;
}

// Those that stand in the list already stay the same messages.
void WriteMessages(Message& message, const FieldDescriptor& list, const AnyList& values) {
  const Reflection& reflection = *message.GetReflection();
  // Given [A, B, C] and the values [C, A, A, D], `kept` becomes C, A and `fresh` null, null, a
  // copy of A, a copy of D. B is let go, and the list ends as C, A, copy of A, copy of D.
  std::vector<Message*> old;
  for (int i = 0; i < reflection.FieldSize(message, &list); ++i) {
    old.push_back(reflection.MutableRepeatedMessage(&message, &list, i));
  }
  std::vector<std::unique_ptr<Message>> fresh;  // null: an old one
  std::vector<Message*> kept;
  for (const Any& value : values) {
    // Throws on a wrong type while the list is still untouched.
    const Message& part = NeedPart(list, value);
    // The list owns its messages, so one can stand in it once; a second mention becomes a copy.
    const bool stays = std::ranges::find(old, &part) != old.end() && std::ranges::find(kept, &part) == kept.end();
    if (stays) kept.push_back(const_cast<Message*>(&part));
    fresh.push_back(stays ? nullptr : CopyOf(part));
  }
  // `old` shrinks together with the list, so its last pointer is that of the message about to be
  // released. Kept ones are owned by nobody until they are added again below, so nothing in
  // between may throw away `kept`.
  while (reflection.FieldSize(message, &list) > 0) {
    if (std::ranges::find(kept, old.back()) == kept.end()) RemoveLast(message, list);
    else static_cast<void>(reflection.ReleaseLast(&message, &list));
    old.pop_back();
  }
  auto next = kept.begin();
  for (std::unique_ptr<Message>& one : fresh) {
    // The list takes ownership. Each null takes the next of `kept`, which was filled in the same
    // order.
    reflection.AddAllocatedMessage(&message, &list, one ? one.release() : *next++);
  }
}

// Converted aside first: a value that doesn't fit changes nothing.
void WriteElements(Message& message, const FieldDescriptor& field, const AnyList& values) {
  if (!field.is_map() && field.cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) return WriteMessages(message, field, values);
  // An empty message of the same type serves as the place to convert in, since reflection needs
  // one to write a field.
  const std::unique_ptr<Message> fresh(message.New());
  if (field.is_map()) WriteMap(*fresh, field, values);
  else
    for (const Any& element : values) PutValue(*fresh, field, element);
  // Emptied before the swap, so that held messages go to their holders; swapped out, they would be
  // freed with `fresh`.
  Empty(message, field);
  message.GetReflection()->SwapFields(&message, fresh.get(), {&field});
}

void WriteField(const Field& member, void* self, const Any& value) {
  Message& message = *static_cast<Message*>(self);
  const Reflection& reflection = *message.GetReflection();
  const FieldDescriptor& field = DescriptorOf(member, message);
  if (field.is_repeated()) return WriteElements(message, field, value.ToList());
  const google::protobuf::OneofDescriptor* const oneof = field.containing_oneof();
  // A field in a oneof empties whichever case is set, as setting it would free that one.
  const auto empty = [&] { oneof != nullptr ? EmptyOneof(message, *oneof) : Empty(message, field); };
  const bool isPart = field.cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE;
  // Setting a part to none therefore also clears a oneof in which another case was set.
  if (isPart && value.IsNone()) return empty();
  if (isPart) {
    const Message& part = NeedPart(field, value);
    // Assigning the part that is already there must not replace it by a copy, or holders would be
    // cut off from the message.
    if (reflection.HasField(message, &field) && &reflection.GetMessage(message, &field) == &part) return;
    // Copied before anything is emptied, because the value may lie inside what goes. In `node.next
    // = node.next.next` the new part belongs to the old one.
    std::unique_ptr<Message> copy = CopyOf(part);
    empty();
    return reflection.SetAllocatedMessage(&message, copy.release(), &field);
  }
  if (oneof != nullptr && !reflection.HasField(message, &field)) {
    // A trial on an empty message, thrown away at once. Only a change of the case needs it, as
    // otherwise nothing is emptied before the conversion.
    PutValue(*std::unique_ptr<Message>(message.New()), field, value);  // throws before anything is lost
    empty();
  }
  PutValue(message, field, value);
}

// ---- Elements

size_t CountElements(const Field& member, void* self) {
  const Message& message = *static_cast<const Message*>(self);
  return static_cast<size_t>(message.GetReflection()->FieldSize(message, &DescriptorOf(member, message)));
}

Any ElementAt(const Field& member, void* self, size_t index) {
  const Message& message = *static_cast<const Message*>(self);
  return ValueOf(message, DescriptorOf(member, message), static_cast<int>(index), member.isReadOnly);
}

// Takes out the entry with this key, or changes nothing when there is none.
void RemoveKey(Message& message, const FieldDescriptor& map, const Any& key) {
  const Reflection& reflection = *message.GetReflection();
  const int last = reflection.FieldSize(message, &map) - 1;
  for (int i = 0; i <= last; ++i) {
    const Any own = PlainValueOf(reflection.GetRepeatedMessage(message, &map, i), *map.message_type()->map_key(), single);
    // Numbers are compared as 64-bit values, whichever width the schema gives the key.
    if (HasTextKeys(map) ? own.ToText() != key.ToText() : own.ToLong() != key.ToLong()) continue;
    // Only the last entry can be released. To remove 5 from 5, 7, 9 the ends trade places, 9, 7,
    // 5, and the last goes. The changed order doesn't show, since PairsOf sorts.
    reflection.SwapElements(&message, &map, i, last);
    return RemoveLast(message, map);
  }
}

void PutElements(const Field& member, void* self, std::span<const Any> values) {
  Message& message = *static_cast<Message*>(self);
  const FieldDescriptor& field = DescriptorOf(member, message);
  // For a map, one value is a key to remove and two are a key and its new value. For a list, the
  // values are appended.
  if (field.is_map() && values.size() == 1) return RemoveKey(message, field, values[0]);
  const std::unique_ptr<Message> fresh(message.New());  // a value may be the message itself
  // Wrapped as a list of one pair; WriteMap throws unless it has exactly two values, and the map
  // is still unchanged then.
  if (field.is_map()) WriteMap(*fresh, field, AnyList(1, Any(AnyList(values.begin(), values.end()))));
  else
    for (const Any& value : values) PutValue(*fresh, field, value);
  // The earlier entry is released first, so whoever holds its value keeps it and the key doesn't
  // stand twice.
  if (field.is_map()) RemoveKey(message, field, values[0]);
  // Merging appends to lists, and as `fresh` has nothing but this field, the others stay as they
  // are.
  if (field.cpp_type() != FieldDescriptor::CPPTYPE_MESSAGE) return message.MergeFrom(*fresh);
  const Reflection& reflection = *message.GetReflection();
  // The converted messages are moved rather than copied again. Releasing from the end yields 3, 2,
  // 1, so they are added in reverse to give 1, 2, 3.
  std::vector<Message*> added;
  while (reflection.FieldSize(*fresh, &field) > 0) added.push_back(reflection.ReleaseLast(fresh.get(), &field));
  for (Message* one : added | std::views::reverse) reflection.AddAllocatedMessage(&message, &field, one);
}

// ---- Types

Any ReadCase(const Field& member, void* self) {
  const Message& message = *static_cast<const Message*>(self);
  const auto& oneof = *message.GetDescriptor()->oneof_decl(static_cast<int>(member.offset));
  const FieldDescriptor* const set = message.GetReflection()->GetOneofFieldDescriptor(message, &oneof);
  return set != nullptr ? set->number() : 0;
}

// A method's function receives just the object and the arguments, so the oneof's index has to be
// part of the function itself.
template <int index> Any ClearOneof(void* self, Arguments& arguments) {
  Message& message = *static_cast<Message*>(self);
  EmptyOneof(message, *message.GetDescriptor()->oneof_decl(index));
  return arguments.Return();
}
// One function for each index. MessageType looks them up with at(), so a changeable message with a
// fifth oneof throws until one is added here.
constexpr std::array clearOneof{&ClearOneof<0>, &ClearOneof<1>, &ClearOneof<2>, &ClearOneof<3>};

constexpr Parameter anyParameter[] = {{&valueType<Any>}};
// Rows have these as well. The clone of a row gets the type of messages and can be changed.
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
           // Checked first, since MessageOf throws on anything else, and comparing with a number
           // or none should simply be false.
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
                             // Merging none does nothing.
                             if (!source.IsNone()) Merge(*static_cast<Message*>(self), MessageOf(source));
                             return arguments.Return();
                           }};

// A single field is Any because a part may be none. Number keys of a map are declared as 32-bit
// ones, whatever the schema says.
const ValueType* TypeOfField(const FieldDescriptor& field) {
  if (!field.is_repeated()) return &valueType<Any>;
  if (!field.is_map()) return &valueType<AnyList>;
  return HasTextKeys(field) ? &valueType<OrderedMap<std::string, Any>> : &valueType<OrderedMap<int32_t, Any>>;
}

struct MessageType {
  MessageType(const Descriptor& message, bool isRow) : methods(std::begin(commonMethods), std::end(commonMethods)) {
    // Fields are stored by their index, which DescriptorOf uses to find the descriptor again from
    // the message at hand.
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
    // A oneof that PropertyName calls Content becomes a read-only ContentCase and, except in rows,
    // a method ClearContent.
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
    // Made last, since fields or methods added afterwards would not belong to it.
    type = {.fullName = message.full_name(),
            .room = "config",
            .kind = Type::Kind::Message,
            .fields = fields,
            .methods = methods};
  }
  // The names are views into `names`, so a copy would depend on the life of the original.
  MessageType(const MessageType&) = delete;

  // A deque leaves its elements where they are when it grows. In a vector short strings would
  // move, and the views returned earlier would dangle.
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
  // To be called after the last Add. The pointer is good for as long as this object stays in
  // place.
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
  // Nodes of an unordered_map don't move when it grows, so the references given out last. A type
  // doesn't build those of its parts; they follow when a part is read, so messages that contain
  // their own kind don't recurse here.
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
  // Sorted by address, which is enough to bring repeated files together for unique.
  std::ranges::sort(files);
  files.erase(std::unique(files.begin(), files.end()), files.end());
  std::erase_if(files, [](const FileDescriptor* file) { return !IsOurs(*file); });
  return files;
}

// Of classes, and of the namespaces around them.
std::set<std::string_view> TakenNames() {
  // A class a.b.C takes the names a.b.C, a.b and a.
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

// Runs during static initialization and hands these functions to the engine's table; the variable
// exists just to have an initializer.
[[maybe_unused]] const bool isLinked = [] {
  messageLinks = {.create = [](const Type& type) { return CreateMessage(type.fullName); },
                  .hold = &Hold,
                  .isView = &XlsxReader::IsView,
                  .count = &CountElements,
                  .at = &ElementAt,
                  .put = &PutElements};
  return true;
}();

}  // namespace

Any PlainValueOf(const Message& message, const FieldDescriptor& field, int index) {
  const Reflection& reflection = *message.GetReflection();
  // Picks the accessor for a single field or for a list element, so each type below needs one
  // line.
  const auto get = [&](auto ofField, auto ofList) {
    return index == single ? (reflection.*ofField)(message, &field) : (reflection.*ofList)(message, &field, index);
  };
  switch (field.cpp_type()) {
    case FieldDescriptor::CPPTYPE_BOOL: return get(&Reflection::GetBool, &Reflection::GetRepeatedBool);
    case FieldDescriptor::CPPTYPE_INT32: return get(&Reflection::GetInt32, &Reflection::GetRepeatedInt32);
    // Scripts have one kind of number for all that is shorter than 64 bits.
    case FieldDescriptor::CPPTYPE_UINT32:
      // A double holds each 32-bit value exactly: 4294967295 stays that, where an int32 would turn
      // it into -1.
      return static_cast<double>(get(&Reflection::GetUInt32, &Reflection::GetRepeatedUInt32));
    case FieldDescriptor::CPPTYPE_INT64: return get(&Reflection::GetInt64, &Reflection::GetRepeatedInt64);
    case FieldDescriptor::CPPTYPE_UINT64: return get(&Reflection::GetUInt64, &Reflection::GetRepeatedUInt64);
    case FieldDescriptor::CPPTYPE_FLOAT: return get(&Reflection::GetFloat, &Reflection::GetRepeatedFloat);
    case FieldDescriptor::CPPTYPE_DOUBLE: return get(&Reflection::GetDouble, &Reflection::GetRepeatedDouble);
    // Read as a number, so a value that the schema has no name for comes through as well.
    case FieldDescriptor::CPPTYPE_ENUM: return get(&Reflection::GetEnumValue, &Reflection::GetRepeatedEnumValue);
    case FieldDescriptor::CPPTYPE_STRING: {
      // Texts and bytes share one C++ type; the declared type tells them apart.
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
  // Number keys go by size, 2 before 10, and text keys by their characters, "10" before "2".
  std::ranges::sort(pairs, [isText = HasTextKeys(map)](const Any& a, const Any& b) {
    const Any &first = a.ToList()[0], &second = b.ToList()[0];
    return isText ? first.ToText() < second.ToText() : first.ToDouble() < second.ToDouble();
  });
}

// Sets a single field, but appends to a list. The value is converted before the message is
// touched, so a failed conversion of a plain value leaves it unchanged.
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
      // The upper half of the range arrives as negative numbers: -1 is stored as
      // 18446744073709551615.
      return put(&Reflection::SetUInt64, &Reflection::AddUInt64, static_cast<uint64_t>(value.ToLong()));
    case FieldDescriptor::CPPTYPE_FLOAT: return put(&Reflection::SetFloat, &Reflection::AddFloat, value.ToFloat());
    case FieldDescriptor::CPPTYPE_DOUBLE: return put(&Reflection::SetDouble, &Reflection::AddDouble, value.ToDouble());
    case FieldDescriptor::CPPTYPE_ENUM: return put(&Reflection::SetEnumValue, &Reflection::AddEnumValue, value.ToInt());
    case FieldDescriptor::CPPTYPE_STRING: {
      // Protobuf has no null text, so none is refused rather than stored as an empty one.
      if (value.IsNone()) throw ArgumentError("value is null, and " + field.full_name() + " always has one");
      if (field.type() != FieldDescriptor::TYPE_BYTES) {
        return put(&Reflection::SetString, &Reflection::AddString, value.ToText());
      }
      const Bytes& bytes = value.ToBytes();
      return put(&Reflection::SetString, &Reflection::AddString, std::string(bytes.begin(), bytes.end()));
    }
    case FieldDescriptor::CPPTYPE_MESSAGE: break;
  }
  // Messages are copied in, so later changes to the given value don't reach this one.
  const Message& part = NeedPart(field, value);
  Message* const place =
      field.is_repeated() ? reflection.AddMessage(&message, &field) : reflection.MutableMessage(&message, &field);
  if (place != &part) place->CopyFrom(part);
}

// The result doesn't own the row, which must outlive it.
Any RowToAny(const Message& row) { return ToAny(row, true); }

Any MessageToAny(std::shared_ptr<Message> message) {
  if (!message) return {};
  const Type& type = TypeFor(*message->GetDescriptor(), false);
  // Read before the move, which leaves `message` null.
  void* const address = message.get();
  return AnyRecord{std::shared_ptr<void>(std::move(message), address), &type};
}

Any CreateMessage(std::string_view typeName) { return MessageToAny(ProtoExtension::CreateByName(typeName)); }

// Throws for none, too; those who accept none ask before calling.
const Message& MessageOf(const Any& value) {
  const bool isMessage = value.GetKind() == Any::Kind::Record && value.ToRecord().type->kind == Type::Kind::Message;
  if (!isMessage) throw ConversionError(value.Describe() + " is no message");
  // Records carry untyped addresses, so this holds only because messages are stored by the address
  // of their Message base.
  return *static_cast<const Message*>(value.ToRecord().value.get());
}

std::shared_ptr<Message> SharedMessageOf(const Any& value) {
  if (value.IsNone()) return nullptr;
  // Shares ownership with the record, so a record without an owner gives a pointer that keeps
  // nothing alive.
  return std::shared_ptr<Message>(value.ToRecord().value, const_cast<Message*>(&MessageOf(value)));
}

void ExposeMessages() {
  static std::deque<EnumType> enums;
  // A second call returns here, so the types are registered once.
  if (!enums.empty()) return;
  std::vector<const Type*> types;
  const auto addEnum = [&](const google::protobuf::EnumDescriptor& known) {
    EnumType& added = enums.emplace_back(known.full_name());
    for (int i = 0; i < known.value_count(); ++i) added.Add(EnumText(*known.value(i)), known.value(i)->number());
    types.push_back(added.Finish());
  };
  const auto addCases = [&](const google::protobuf::OneofDescriptor& oneof) {
    EnumType& cases =
        enums.emplace_back(oneof.containing_type()->full_name() + "." + PropertyName(oneof.name()) + "OneofCase");
    // Field numbers start at 1, so 0 is free to mean that no case is set.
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
  // Enumerations outside of messages belong to their file, and the loop above doesn't meet them.
  for (const FileDescriptor* file : SchemaFiles()) {
    for (int i = 0; i < file->enum_type_count(); ++i) addEnum(*file->enum_type(i));
  }
  // Classes and namespaces keep their names; a message of that name is made by `ProtoExtension.CreateByName`.
  std::erase_if(types, [taken = TakenNames()](const Type* type) { return taken.contains(type->fullName); });
  RegisterTypes(types);
  // A slot is filled even when its message was left out of the registration because of its name.
  for (const MessageSlot& slot : MessageSlots()) {
    if (const Descriptor* message = ProtoExtension::GetTypeByName(slot.name)) *slot.type = &TypeFor(*message, false);
  }
}

}  // namespace zarn
