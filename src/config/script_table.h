#pragma once

#include <span>

#include "engine/core/any.h"
#include "engine/core/marks.h"
#include "engine/core/object.h"

namespace google::protobuf {
class Descriptor;
class Message;
}  // namespace google::protobuf

namespace zarn {

// The type of a message, as scripts look it up and hand it on.
class NAMED("MessageDescriptor") ScriptDescriptor : public Object {
 public:
  HIDDEN explicit ScriptDescriptor(const google::protobuf::Descriptor& type) : type(type) {}
  PROPERTY std::string Name() const;
  PROPERTY std::string FullName() const;

 private:
  const google::protobuf::Descriptor& type;
};

struct NAMED("JsonFormatter") ScriptFormatter {
  std::string Format(const Any& message) const;  // with fields at their default
};

struct NAMED("JsonParser") ScriptParser {
  Any Parse(const std::string& json, Ref<ScriptDescriptor> type) const;  // skips members that the type doesn't have
};

// Messages as scripts make and store them: `CS.ProtoExtension.FromJson('orvane.zarn.Resource', text)`.
struct NAMED("ProtoExtension") ScriptMessages {
  static Any CreateByName(const std::string& typeName);  // null when no type has the name, as with the next two
  static Any FromJson(const std::string& typeName, const std::string& json);
  static Any FromData(const std::string& typeName, const Bytes& data);
  static std::string ToJson(const Any& message);  // with fields at their default; `message.ToString()` is without
  static Bytes ByteString(const Any& message);
  static Ref<ScriptDescriptor> GetDescriptor(const std::string& typeName);
  PROPERTY static ScriptFormatter Formatter() { return {}; }
  PROPERTY static ScriptParser Parser() { return {}; }
  // Fields of bytes are lists of bytes to scripts; both give a list of its own.
  static Bytes ToByteArrayUnsafe(const Bytes& data) { return data; }
  static Bytes CopyFromUnsafe(const Bytes& data) { return data; }
};

namespace XlsxReader {

class XlsxLoaderBase;
enum class ErrType : int32_t;

// A table as scripts see it: `CS.Xlsx.HeroConfig.Get(3).Skin`. Rows can only be read; those with the numbers of battles,
// `CS.XlsxFixedPoint.Xlsx.HeroConfigFixedPoint.Get(3).Scale`, are the battles' own.
class ScriptTable : public Object {
 public:
  using GetLoader = XlsxLoaderBase& (*)();
  using ShowRow = Any (*)(const google::protobuf::Message& row);
  HIDDEN ScriptTable(GetLoader getLoader, ShowRow showRow) : getLoader(getLoader), showRow(showRow) {}

  PROPERTY int32_t Count() const;
  PROPERTY AnyList All() const;
  Any operator[](int32_t index) const;  // null at or behind the end
  // Takes the parts of the key, then how to report that there is no such row: an ErrType, as an error without one.
  Any Get(const Any& key, const Any& second = {}, const Any& third = {}, const Any& fourth = {}) const;
  // The same, but silent without an ErrType: `const [found, row] = table.TryGet(3)`.
  AnyList TryGet(const Any& key, const Any& second = {}, const Any& third = {}, const Any& fourth = {}) const;

 private:
  Any Find(std::span<const Any* const> given, ErrType usualLevel) const;

  const GetLoader getLoader;
  const ShowRow showRow;
};

// Puts the registry of the plain tables, the rows of the fixed-point ones and all messages into the type table. To
// be called when the program starts.
void ExposeTables();

}  // namespace XlsxReader
}  // namespace zarn
