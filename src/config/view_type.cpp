/*
 * Builds a reflected type for each exposed view out of the protobuf descriptor of its row, and
 * moves field values between rows and Any. ExposeView files a ViewInfo under the row's descriptor
 * and registers a ViewType made from it. ReadViewField and WriteViewField then find the protobuf
 * field by the index that ViewType stored in Field::offset. Nested messages go through the same
 * registry to become views themselves, so the view of a part has to be exposed before a field
 * holding it is read or written.
 */
#include "config/view_type.h"

#include <google/protobuf/descriptor.h>

#include <deque>
#include <unordered_map>

#include "config/message_values.h"
#include "config/messages.h"

namespace zarn::XlsxReader {
namespace {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

// A static inside the function exists from the first call on, whichever source file makes it.
std::unordered_map<const google::protobuf::Descriptor*, ViewInfo>& Views() {
  static std::unordered_map<const google::protobuf::Descriptor*, ViewInfo> views;
  return views;
}

const FieldDescriptor& DescriptorIn(const Field& field, const Message& row) {
  return *row.GetDescriptor()->field(static_cast<int>(field.offset));
}

// The rows keep numbers of battles as raw 64-bit values, and have no others of that size.
bool IsFp(const FieldDescriptor& field) { return field.cpp_type() == FieldDescriptor::CPPTYPE_INT64; }

// The aliasing shared_ptr points at `part` but shares ownership with `owner`, so a view of a
// nested message keeps the whole row alive. With a null owner it owns nothing, and the message
// must outlive the view.
Any Show(const std::shared_ptr<Message>& owner, const Message& part) {
  return Views().at(part.GetDescriptor()).show(std::shared_ptr<Message>(owner, const_cast<Message*>(&part)));
}

// `holder` is the message that has the field: the row, or a pair of one of its maps.
Any ValueOf(const std::shared_ptr<Message>& row, const Message& holder, const FieldDescriptor& field, int index) {
  if (field.cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) {
    const auto& reflection = *holder.GetReflection();
    if (index != single) return Show(row, reflection.GetRepeatedMessage(holder, &field, index));
    if (reflection.HasField(holder, &field)) return Show(row, reflection.GetMessage(holder, &field));
    // For an unset field GetMessage gives the shared default instance. The view gets a new message
    // instead, which it owns alone; changes to it don't reach the row.
    const std::shared_ptr<Message> empty(reflection.GetMessage(holder, &field).New());
    return Show(empty, *empty);
  }
  const Any value = PlainValueOf(holder, field, index);
  return IsFp(field) ? Any(Fp::RawFp(value.ToLong())) : value;
}

// Owns the names, fields and methods beside the type built from them. It can't be copied or moved,
// and its type is registered by address.
struct ViewType {
  explicit ViewType(const ViewInfo& info)
      : clone{{.name = "Clone", .result = &valueType<Any>, .required = 0, .call = info.clone}} {
    for (int i = 0; i < info.row->field_count(); ++i) {
      const FieldDescriptor& field = *info.row->field(i);
      // A deque leaves earlier names where they are while more are added; a growing vector would
      // move them.
      const std::string& name = names.emplace_back(PropertyName(field));
      const auto converted = std::ranges::find(info.converted, name, &ConvertedField::name);
      // Maps count as repeated too, so neither lists nor maps get a setter.
      const bool isList = field.is_repeated();
      fields.push_back({.name = name,
                        .type = !field.is_map()      ? &valueType<Any>
                                : HasTextKeys(field) ? &valueType<OrderedMap<std::string, Any>>
                                                     : &valueType<OrderedMap<int32_t, Any>>,
                        .offset = static_cast<size_t>(i),
                        .getter = converted != info.converted.end() ? converted->read : info.read,
                        .setter = isList ? nullptr : info.write,
                        .isReadOnly = isList,
                        .isSaved = false});
    }
    type = {.fullName = info.name,
            .room = "config",
            .kind = Type::Kind::Object,
            .slot = info.slot,
            .info = info.info,
            .fields = fields,
            .methods = clone,
            .operations = info.operations};
  }
  ViewType(const ViewType&) = delete;

  std::deque<std::string> names;
  std::vector<Field> fields;
  std::vector<Method> clone;
  Type type;
};

}  // namespace

// A list becomes an AnyList of its elements, a map an AnyList of two-element lists of key and
// value.
Any ReadViewField(const Field& member, const std::shared_ptr<Message>& row) {
  const FieldDescriptor& field = DescriptorIn(member, *row);
  if (!field.is_repeated()) return ValueOf(row, *row, field, single);
  AnyList values;
  for (int i = 0; i < row->GetReflection()->FieldSize(*row, &field); ++i) {
    if (!field.is_map()) {
      values.push_back(ValueOf(row, *row, field, i));
      continue;
    }
    const Message& pair = row->GetReflection()->GetRepeatedMessage(*row, &field, i);
    const google::protobuf::Descriptor& entry = *field.message_type();
    values.push_back(AnyList{PlainValueOf(pair, *entry.map_key(), single), ValueOf(row, pair, *entry.map_value(), single)});
  }
  // Protobuf gives map entries in no fixed order.
  if (field.is_map()) SortPairs(values, field);
  return values;
}

void WriteViewField(const Field& member, Message& row, const Any& value) {
  const FieldDescriptor& field = DescriptorIn(member, row);
  if (IsFp(field)) {
    row.GetReflection()->SetInt64(&row, &field, value.ToFp().value);
  } else if (field.cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) {
    // The value must be a view of the field's own message type. Its row is copied, so later
    // changes to that view don't show in this row.
    const ViewInfo& part = Views().at(field.message_type());
    void* const view = AddressAs(value, **part.slot);
    if (view == nullptr) throw ConversionError(value.Describe() + " is no " + std::string(part.name));
    row.GetReflection()->MutableMessage(&row, &field)->CopyFrom(*part.rowOf(view));
  } else {
    PutValue(row, field, value);
  }
}

// Without an owner the view doesn't keep the row alive.
Any ViewToAny(const Message& row) { return Show(nullptr, row); }

void ExposeView(const ViewInfo& info) {
  static std::deque<ViewType> types;
  // Exposing a row type a second time does nothing.
  if (!Views().emplace(info.row, info).second) return;
  const Type* const type = &types.emplace_back(info).type;
  RegisterTypes({&type, 1});
}

bool IsView(const Type& type) {
  return std::ranges::any_of(Views(), [&type](const auto& known) { return *known.second.slot == &type; });
}

}  // namespace zarn::XlsxReader
