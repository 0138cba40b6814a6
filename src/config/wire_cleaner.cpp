/*
 * Walks an encoded protobuf message along its descriptor and builds a cleaned copy. Cleaner takes
 * one field after another: texts go through the UTF-8 repair, nested messages through a Cleaner of
 * their own, and other fields are copied byte for byte unless they are a negative zero to drop.
 * The first broken field stops the walk, and isWhole carries that up through the enclosing
 * messages.
 */
#include "config/wire_cleaner.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/wire_format_lite.h>

#include <algorithm>

#include "engine/core/text.h"

namespace zarn {

namespace {

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::internal::WireFormatLite;

// The library reads no message that is nested deeper.
constexpr int maxDepth = 100;

// Seven bits a byte, lowest first, with the top bit set while more follow: 300 becomes AC 02.
void AppendVarint(std::string& out, uint32_t number) {
  for (; number >= 128; number >>= 7) out += static_cast<char>(number | 128);
  out += static_cast<char>(number);
}

// `value` is what follows the tag: the bytes of a float or double.
bool IsNegativeZero(const FieldDescriptor& field, std::string_view value) {
  const bool isFloat =
      field.cpp_type() == FieldDescriptor::CPPTYPE_FLOAT || field.cpp_type() == FieldDescriptor::CPPTYPE_DOUBLE;
  // Dropping an element would shorten a list, and dropping a field with presence would make it
  // unset.
  if (!isFloat || field.is_repeated() || field.has_presence()) return false;
  // The bytes are little-endian, so the sign comes last: a float of -0 is 00 00 00 80.
  return value.back() == '\x80' && std::ranges::all_of(value.substr(0, value.size() - 1), [](char c) { return c == 0; });
}

class Cleaner {
 public:
  Cleaner(std::string_view data, const Descriptor& type, int depth)
      : data(data), type(type), depth(depth), in(AsBytes(data).data(), static_cast<int>(data.size())) {
    out.data.reserve(data.size());
  }

  CleanedWire Run() {
    while (out.isWhole && Position() < data.size()) out.isWhole = CopyField();
    return std::move(out);
  }

 private:
  size_t Position() const { return static_cast<size_t>(in.CurrentPosition()); }

  // False when the field is broken.
  bool CopyField() {
    const size_t start = Position();
    const uint32_t tag = in.ReadTag();
    if (tag == 0) return false;
    const FieldDescriptor* field = type.FindFieldByNumber(WireFormatLite::GetTagFieldNumber(tag));
    // Unknown fields, those of another wire type and messages beyond the depth limit are copied as
    // they are.
    if (field && WireFormatLite::GetTagWireType(tag) == WireFormatLite::WIRETYPE_LENGTH_DELIMITED) {
      if (field->type() == FieldDescriptor::TYPE_STRING) return CopyText(tag);
      if (field->type() == FieldDescriptor::TYPE_MESSAGE && depth < maxDepth)
        return CopyMessage(tag, *field->message_type());
    }
    const size_t value = Position();
    if (!WireFormatLite::SkipField(&in, tag)) return false;
    // `value` lies behind the tag and `start` before it, so a dropped field loses its tag too.
    if (!field || !IsNegativeZero(*field, data.substr(value, Position() - value))) {
      out.data += data.substr(start, Position() - start);
    }
    return true;
  }

  bool CopyText(uint32_t tag) {
    uint32_t length;
    std::string text;
    if (!in.ReadVarint32(&length) || !in.ReadString(&text, static_cast<int>(length))) return false;
    Append(tag, RepairUtf8(std::move(text)));
    return true;
  }

  // Of a message that breaks off, the part before stays.
  bool CopyMessage(uint32_t tag, const Descriptor& messageType) {
    uint32_t length;
    if (!in.ReadVarint32(&length)) return false;
    // substr stops at the end of the data, so a message cut short is still cleaned as far as it
    // goes.
    const std::string_view content = data.substr(Position(), length);
    const CleanedWire cleaned = Cleaner(content, messageType, depth + 1).Run();
    Append(tag, cleaned.data);
    // The inner Cleaner has its own stream, so this one still has to pass the content. Skip fails
    // when the length runs past the end.
    return cleaned.isWhole && in.Skip(static_cast<int>(length));
  }

  // The length is written anew, since cleaning can change the size.
  void Append(uint32_t tag, const std::string& content) {
    AppendVarint(out.data, tag);
    AppendVarint(out.data, static_cast<uint32_t>(content.size()));
    out.data += content;
  }

  const std::string_view data;
  const Descriptor& type;
  const int depth;
  google::protobuf::io::CodedInputStream in;
  CleanedWire out;
};

}  // namespace

CleanedWire CleanWire(std::string_view data, const Descriptor& type) { return Cleaner(data, type, 0).Run(); }

}  // namespace zarn
