/*
 * Turns a row written as Json straight into protobuf's wire bytes, led by a Descriptor and without
 * building a message. Row walks the members and finds their fields by name, Field splits maps and
 * lists into single values, and Value checks a value and picks its wire form, going back to Row
 * for a message inside the row. Such messages and map entries are first encoded into strings of
 * their own, because their length has to stand before their bytes.
 */
#include "config/row_encoder.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>
#include <google/protobuf/wire_format_lite.h>

#include <bit>
#include <cmath>
#include <set>

#include "engine/core/format.h"
#include "fixed/fp.h"

namespace zarn {

namespace {

using google::protobuf::Descriptor;
using google::protobuf::EnumDescriptor;
using google::protobuf::EnumValueDescriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::OneofDescriptor;
using google::protobuf::internal::WireFormatLite;

// Writes the fields in the order of the text; repeated ones and the entries of maps one by one, as the
// format allows.
class Encoder {
 public:
  explicit Encoder(RealNumbers realNumbers) : realNumbers(realNumbers) {}

  std::string Row(const Json& row, const Descriptor& type) const {
    if (!row.IsObject()) row.Fail("an object expected");
    std::string bytes;
    google::protobuf::io::StringOutputStream stream(&bytes);
    google::protobuf::io::CodedOutputStream out(&stream);
    // The oneofs met so far in this object. A message inside it is encoded by a call with its own
    // set, so each element of a list may choose anew.
    std::set<const OneofDescriptor*> chosen;
    for (const auto& [name, value] : row.Members()) {
      const FieldDescriptor* field = type.FindFieldByName(name);
      if (field == nullptr) throw JsonError(Format("{0} has no field {1}", type.name(), name), value.KeyPosition());
      const OneofDescriptor* choice = field->containing_oneof();
      if (choice != nullptr && !chosen.insert(choice).second) {
        throw JsonError("only one of " + choice->name() + " can be given", value.KeyPosition());
      }
      Field(value, *field, out);
    }
    // The stream takes room in the string ahead of what is written. Trim gives the unused rest
    // back, so that bytes ends at the last written byte.
    out.Trim();
    return bytes;
  }

 private:
  using Output = google::protobuf::io::CodedOutputStream;

  void Field(const Json& value, const FieldDescriptor& field, Output& out) const {
    if (field.is_map()) {
      if (!value.IsObject()) value.Fail("an object expected");
      for (const auto& [key, entry] : value.Members()) Text(MapEntry(key, entry, field), field, out);
    } else if (field.is_repeated()) {
      if (!value.IsList()) value.Fail("a list expected");
      // Each element gets its own tag, numbers too; an empty list writes nothing.
      for (const Json& element : value.Items()) Value(element, field, out);
    } else {
      Value(value, field, out);
    }
  }

  // On the wire a map is a repeated message with the key as field 1 and the value as field 2. An
  // int32 key "3" with the int32 value 5 gives the bytes 08 03 10 05.
  std::string MapEntry(const std::string& key, const Json& value, const FieldDescriptor& field) const {
    const FieldDescriptor& keyField = *field.message_type()->map_key();
    std::string bytes;
    google::protobuf::io::StringOutputStream stream(&bytes);
    Output out(&stream);
    try {
      bool isText = keyField.type() == FieldDescriptor::TYPE_STRING;
      Value(isText ? Json(key) : Json::Number(key), keyField, out);
    } catch (const JsonError&) {
      throw JsonError(Format("'{0}' can't be a key of {1}", key, field.name()), value.KeyPosition());
    }
    Value(value, *field.message_type()->map_value(), out);
    out.Trim();
    return bytes;
  }

  void Value(const Json& value, const FieldDescriptor& field, Output& out) const {
    switch (field.type()) {
      case FieldDescriptor::TYPE_INT32: return Varint(Number(value).To<int32_t>(), field, out);
      case FieldDescriptor::TYPE_UINT32: return Varint(Number(value).To<uint32_t>(), field, out);
      case FieldDescriptor::TYPE_INT64: return Varint(Long(value), field, out);
      case FieldDescriptor::TYPE_BOOL:
        if (!value.IsBool()) value.Fail("true or false expected");
        return Varint(value.ToBool(), field, out);
      case FieldDescriptor::TYPE_ENUM: return Varint(EnumNumber(value, field), field, out);
      case FieldDescriptor::TYPE_FLOAT:
        Tag(field, out);
        return out.WriteLittleEndian32(std::bit_cast<uint32_t>(Finite(value, Number(value).ToFloat())));
      case FieldDescriptor::TYPE_DOUBLE:
        Tag(field, out);
        return out.WriteLittleEndian64(std::bit_cast<uint64_t>(Finite(value, Number(value).ToDouble())));
      case FieldDescriptor::TYPE_STRING:
        if (!value.IsText()) value.Fail("a text expected");
        return Text(value.ToText(), field, out);
      case FieldDescriptor::TYPE_MESSAGE: return Text(Row(value, *field.message_type()), field, out);
      // Types without a case, such as bytes, uint64 or sint32, are refused rather than written in
      // a wrong form.
      default: value.Fail("no table has fields like " + field.name());
    }
  }

  static const Json& Number(const Json& value) {
    if (!value.IsNumber()) value.Fail("a number expected");
    return value;
  }
  template <class T> static T Finite(const Json& value, T number) {
    if (!std::isfinite(number)) value.Fail("the number is too large");
    return number;
  }
  // AsRawFp treats each int64 field as a raw Fp. What Fp::Convert throws becomes a JsonError,
  // which knows the place in the text.
  int64_t Long(const Json& value) const {
    const std::string& digits = Number(value).ToText();
    if (realNumbers == RealNumbers::AsFloat) return value.ToLong();
    try {
      return Fp::Convert(digits).value;
    } catch (const std::exception& error) {
      value.Fail(error.what());
    }
  }

  // By name, as EAttrType_MaxHp or just MaxHp.
  static int EnumNumber(const Json& value, const FieldDescriptor& field) {
    const EnumDescriptor& type = *field.enum_type();
    if (!value.IsText()) value.Fail("the name of an " + type.name() + " expected");
    // For MaxHp this looks up EAttrType_MaxHp. For EAttrType_MaxHp it looks up
    // EAttrType_EAttrType_MaxHp, finds nothing, and the next line takes the name as given.
    const EnumValueDescriptor* named = type.FindValueByName(type.name() + "_" + value.ToText());
    if (named == nullptr) named = type.FindValueByName(value.ToText());
    if (named == nullptr) value.Fail(Format("{0} has no {1}", type.name(), value.ToText()));
    return named->number();
  }

  // A tag is number << 3 | wire type: a text in field 2 gives 2 << 3 | 2, which is 18. The cast
  // relies on both enumerations numbering the field types alike.
  static void Tag(const FieldDescriptor& field, Output& out) {
    auto type = static_cast<WireFormatLite::FieldType>(field.type());
    out.WriteTag(WireFormatLite::MakeTag(field.number(), WireFormatLite::WireTypeForFieldType(type)));
  }
  // A negative number is sign-extended, as protobuf wants for int32 and enumerations: -1 takes ten
  // bytes. A uint32 stays positive, so 4294967295 takes five.
  static void Varint(int64_t number, const FieldDescriptor& field, Output& out) {
    Tag(field, out);
    out.WriteVarint64(static_cast<uint64_t>(number));
  }
  static void Text(const std::string& bytes, const FieldDescriptor& field, Output& out) {
    Tag(field, out);
    out.WriteVarint32(static_cast<uint32_t>(bytes.size()));
    out.WriteString(bytes);
  }

  RealNumbers realNumbers;
};

}  // namespace

std::string EncodeRow(const Json& row, const Descriptor& type, RealNumbers realNumbers) {
  return Encoder(realNumbers).Row(row, type);
}

}  // namespace zarn
