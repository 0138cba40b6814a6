#pragma once

#include "engine/core/any.h"
#include "engine/core/marks.h"
#include "engine/core/object.h"

namespace zarn {

// Messages as scripts make and store them: `CS.ProtoExtension.FromJson('orvane.zarn.Resource', text)`.
struct NAMED("ProtoExtension") ScriptMessages {
  static Any CreateByName(const std::string& typeName);  // null when no type has the name, as with the next two
  static Any FromJson(const std::string& typeName, const std::string& json);
  static Any FromData(const std::string& typeName, const Bytes& data);
  static std::string ToJson(const Any& message);  // with fields at their default; `message.ToString()` is without
  static Bytes ByteString(const Any& message);
};

namespace XlsxReader {

class XlsxLoaderBase;

// A table as scripts see it: `CS.Xlsx.HeroConfig.Get(3).Skin`. Rows can only be read.
class ScriptTable : public Object {
 public:
  HIDDEN explicit ScriptTable(XlsxLoaderBase& (*getLoader)()) : getLoader(getLoader) {}

  PROPERTY int32_t Count() const;
  PROPERTY AnyList All() const;
  Any operator[](int32_t index) const;  // null at or behind the end
  // Takes the parts of the key, then how to report that there is no such row: an ErrType, as an error without one.
  Any Get(const Any& key, const Any& second = {}, const Any& third = {}, const Any& fourth = {}) const;

 private:
  XlsxLoaderBase& (*const getLoader)();
};

// Puts the registry of the plain tables, the rows of the fixed-point ones and all messages into the type table. To
// be called when the program starts.
void ExposeTables();

}  // namespace XlsxReader
}  // namespace zarn
