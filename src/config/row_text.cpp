/*
 * Fills a protobuf message from Json by reflection. Read matches the members of an object to
 * fields by name, ReadField takes maps and lists apart, and ReadValue converts one value and
 * stores it, calling Read again for a message inside the row. The message itself is the shared
 * state: values go into it as they are read, and it is asked whether a oneof is taken. So it has
 * to start empty, and after a JsonError it may stay partly filled.
 */
#include "config/row_text.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>

#include <cmath>

#include "engine/core/format.h"
#include "engine/core/text.h"
#include "fixed/fp.h"

namespace zarn {

namespace {

using google::protobuf::Descriptor;
using google::protobuf::EnumDescriptor;
using google::protobuf::EnumValueDescriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::OneofDescriptor;
using google::protobuf::Reflection;

class RowReader {
 public:
  explicit RowReader(RealNumbers realNumbers) : realNumbers(realNumbers) {}

  void Read(const Json& text, Message& row) const {
    if (!text.IsObject()) text.Fail("an object expected");
    const Descriptor& type = *row.GetDescriptor();
    for (const auto& [name, value] : text.Members()) {
      const FieldDescriptor* field = type.FindFieldByName(name);
      if (field == nullptr) throw JsonError(Format("{0} has no field {1}", type.name(), name), value.KeyPosition());
      const OneofDescriptor* choice = field->containing_oneof();
      // A oneof counts as taken even when its member was set to the default, so a 0 followed by
      // another member of the same one is refused.
      if (choice != nullptr && row.GetReflection()->HasOneof(row, choice)) {
        throw JsonError("only one of " + choice->name() + " can be given", value.KeyPosition());
      }
      ReadField(value, row, *field);
    }
  }

 private:
  void ReadField(const Json& value, Message& row, const FieldDescriptor& field) const {
    if (field.is_map()) {
      if (!value.IsObject()) value.Fail("an object expected");
      for (const auto& [key, entry] : value.Members()) ReadEntry(key, entry, row, field);
    } else if (field.is_repeated()) {
      if (!value.IsList()) value.Fail("a list expected");
      for (const Json& element : value.Items()) ReadValue(element, row, field);
    } else {
      ReadValue(value, row, field);
    }
  }

  void ReadEntry(const std::string& key, const Json& value, Message& row, const FieldDescriptor& field) const {
    const FieldDescriptor& keyField = *field.message_type()->map_key();
    // Reflection shows a map as a repeated field of entry messages, so an entry is appended first
    // and then gets its key and value as single fields.
    Message& entry = *row.GetReflection()->AddMessage(&row, &field);
    try {
      const bool isText = keyField.cpp_type() == FieldDescriptor::CPPTYPE_STRING;
      // Keys are text in Json. A key such as "3" for an int32 is made a number again, so that
      // ReadValue converts it like other numbers.
      ReadValue(isText ? Json(key) : Json::Number(key), entry, keyField);
    } catch (const JsonError&) {
      // The Json of the key was made here and not read from the text, so the error takes its place
      // from the value.
      throw JsonError(Format("'{0}' can't be a key of {1}", key, field.name()), value.KeyPosition());
    }
    ReadValue(value, entry, *field.message_type()->map_value());
  }

  // Sets a field, or appends to a list.
  void ReadValue(const Json& value, Message& row, const FieldDescriptor& field) const {
    const Reflection& reflection = *row.GetReflection();
    // Takes the setter and the adder for one C++ type and calls the one that fits the field.
    // ReadField comes here once per element, so a list grows in the order of the text.
    const auto put = [&](auto setField, auto addToList, auto converted) {
      if (field.is_repeated()) (reflection.*addToList)(&row, &field, std::move(converted));
      else (reflection.*setField)(&row, &field, std::move(converted));
    };
    // By C++ type, so that int32, sint32 and sfixed32 share a case: they differ on the wire, not
    // in the message.
    switch (field.cpp_type()) {
      case FieldDescriptor::CPPTYPE_INT32:
        return put(&Reflection::SetInt32, &Reflection::AddInt32, Number(value).To<int32_t>());
      case FieldDescriptor::CPPTYPE_UINT32:
        return put(&Reflection::SetUInt32, &Reflection::AddUInt32, Number(value).To<uint32_t>());
      case FieldDescriptor::CPPTYPE_INT64: return put(&Reflection::SetInt64, &Reflection::AddInt64, Long(value));
      case FieldDescriptor::CPPTYPE_UINT64:
        return put(&Reflection::SetUInt64, &Reflection::AddUInt64, Number(value).ToULong());
      case FieldDescriptor::CPPTYPE_BOOL:
        if (!value.IsBool()) value.Fail("true or false expected");
        return put(&Reflection::SetBool, &Reflection::AddBool, value.ToBool());
      case FieldDescriptor::CPPTYPE_ENUM:
        return put(&Reflection::SetEnumValue, &Reflection::AddEnumValue, EnumNumber(value, field));
      case FieldDescriptor::CPPTYPE_FLOAT:
        return put(&Reflection::SetFloat, &Reflection::AddFloat, Finite(value, Number(value).ToFloat()));
      case FieldDescriptor::CPPTYPE_DOUBLE:
        return put(&Reflection::SetDouble, &Reflection::AddDouble, Finite(value, Number(value).ToDouble()));
      case FieldDescriptor::CPPTYPE_STRING:
        return put(&Reflection::SetString, &Reflection::AddString, Text(value, field.type() == FieldDescriptor::TYPE_BYTES));
      case FieldDescriptor::CPPTYPE_MESSAGE:
        // Both calls create the message before it is read, so {} leaves an empty message that
        // counts as given.
        return Read(value,
                    field.is_repeated() ? *reflection.AddMessage(&row, &field) : *reflection.MutableMessage(&row, &field));
    }
  }

  static const Json& Number(const Json& value) {
    if (!value.IsNumber()) value.Fail("a number expected");
    return value;
  }
  // Refuses infinity and NaN, so a number beyond the range of T can't be stored as infinity.
  template <class T> static T Finite(const Json& value, T number) {
    if (!std::isfinite(number)) value.Fail("the number is too large");
    return number;
  }
  // With AsRawFp an int64 field takes the raw value of an Fp made from the digits, so no float
  // comes between.
  int64_t Long(const Json& value) const {
    const std::string& digits = Number(value).ToText();
    if (realNumbers == RealNumbers::AsFloat) return value.ToLong();
    try {
      return Fp::Convert(digits).value;
    } catch (const std::exception& error) {
      value.Fail(error.what());
    }
  }
  static std::string Text(const Json& value, bool isBytes) {
    if (!value.IsText()) value.Fail("a text expected");
    const std::string& text = value.ToText();
    // A text that RepairUtf8 would change is refused, not stored in its repaired form.
    if (!isBytes && RepairUtf8(text) != text) value.Fail("the text is no UTF-8");
    if (!isBytes) return text;
    const auto bytes = FromBase64(text);
    if (!bytes) value.Fail("the text is no Base64");
    return {bytes->begin(), bytes->end()};
  }

  // By name, as EAttrType_MaxHp or just MaxHp.
  static int EnumNumber(const Json& value, const FieldDescriptor& field) {
    const EnumDescriptor& type = *field.enum_type();
    if (!value.IsText()) value.Fail("the name of an " + type.name() + " expected");
    // The longer name goes first, so it wins when the enumeration has both.
    const EnumValueDescriptor* named = type.FindValueByName(type.name() + "_" + value.ToText());
    if (named == nullptr) named = type.FindValueByName(value.ToText());
    if (named == nullptr) value.Fail(Format("{0} has no {1}", type.name(), value.ToText()));
    return named->number();
  }

  const RealNumbers realNumbers;
};

}  // namespace

void ReadRow(const Json& text, Message& row, RealNumbers realNumbers) { RowReader(realNumbers).Read(text, row); }

}  // namespace zarn
