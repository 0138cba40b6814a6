/*
 * Holds variables by name and converts them from and to JSON. Reading falls back to the parent
 * blackboards, but Set and WriteJson touch only this one, so setting a name hides the parent's
 * variable instead of changing it.
 */
#include "engine/graph/blackboard.h"

#include "engine/core/converters.h"
#include "engine/core/data_writer.h"

namespace zarn::Treelet {
namespace {

// An object with "value" as its only member stands for a fixed-point number given by its raw
// integer.
bool IsRaw(const Json& data) { return data.IsObject() && data.Size() == 1 && data.Has("value"); }

Fp ToFp(const Json& data) { return IsRaw(data) ? Fp::RawFp(data["value"].ToLong()) : Fp::Convert(data.ToText()); }

bool IsVector(const Json& data) {
  auto isNumber = [](const Json& item) { return item.IsNumber() || IsRaw(item); };
  return data.Size() == 2 && isNumber(data[0]) && isNumber(data[1]);
}

Any ToVariable(const Json& data) {
  switch (data.GetKind()) {
    case Json::Kind::Null: return {};
    case Json::Kind::Bool: return data.ToBool();
    // 3 becomes an integer, 1.5 a fixed-point number.
    case Json::Kind::Number: return data.IsInteger() ? Any(data.ToInt()) : Any(ToFp(data));
    case Json::Kind::Text: return data.ToText();
    case Json::Kind::Object: return IsRaw(data) ? Any(ToFp(data)) : Any(data);
    case Json::Kind::List: break;
  }
  // [0, 2] becomes a vector, while [0, 2, 4] and [1, "a"] become lists, converted item by item.
  if (IsVector(data)) return Fp2{ToFp(data[0]), ToFp(data[1])};
  AnyList list;
  for (const Json& item : data.Items()) list.push_back(ToVariable(item));
  return list;
}

}  // namespace

const Any* Blackboard::Find(std::string_view name) const {
  if (const Any* own = variables.Find(name)) return own;
  return parent ? parent->Find(name) : nullptr;
}

Any Blackboard::Get(std::string_view name) const {
  const Any* found = Find(name);
  return found != nullptr ? *found : Any();
}

void Blackboard::Set(std::string_view name, Any value) { variables.insert_or_assign(std::string(name), std::move(value)); }

void Blackboard::ReadJson(const Json& data) {
  // Variables that the data doesn't name keep their values.
  for (const auto& [name, value] : data.Members()) Set(name, ToVariable(value));
}

Json Blackboard::WriteJson() const {
  Json data = Json::Object();
  DataWriter writer;
  for (const auto& [name, value] : variables) data.Set(name, writer.WriteValue(valueType<Any>, &value));
  return data;
}

}  // namespace zarn::Treelet
