#include "engine/core/data_writer.h"

#include <algorithm>

#include "engine/core/converters.h"
#include "engine/core/pair_type.h"

namespace zarn {
namespace {

using Kind = ValueType::Kind;

// The shortest digits that lead back to the same value. Not every value has some: the others are written raw.
Json FromFp(Fp number) {
  const uint64_t magnitude = number.value < 0 ? 0 - static_cast<uint64_t>(number.value) : number.value;
  const uint64_t fraction = magnitude & 0xffffffff;
  const std::string whole = (number.value < 0 ? "-" : "") + std::to_string(magnitude >> 32);
  if (fraction == 0) return Json::Number(whole);
  uint64_t power = 10;
  for (int digits = 1; digits <= 9; ++digits, power *= 10) {
    const uint64_t decimals = (fraction * power + 0xffffffff) >> 32;
    if ((decimals << 32) / power != fraction) continue;
    const std::string text = std::to_string(decimals);
    return Json::Number(whole + "." + std::string(digits - text.size(), '0') + text);
  }
  return Json::Object({{"value", number.value}});
}

std::string KeyText(const Json& key) { return key.IsNull() ? "null" : key.ToText(); }

Json WithType(const Type& type, const Json& members) {
  if (!members.IsObject()) return members;
  Json result = Json::Object({{"$type", type.fullName}});
  for (const auto& [name, member] : members.Members()) result.Set(name, member);
  return result;
}

// Lengthens the path for as long as it lives.
class Step {
 public:
  Step(std::string& path, std::string_view name) : path(path), length(path.size()) {
    if (!path.empty() && !name.starts_with('[')) path += '.';
    path += name;
  }
  ~Step() { path.resize(length); }

 private:
  std::string& path;
  size_t length;
};

}  // namespace

Json DataWriter::WriteObject(const Object& object, const Type* expected) {
  const Type* type = TypeOf(object);
  if (type == nullptr) throw TypeError(std::string("not in the type table: ") + typeid(object).name());
  places.emplace(&object, path);
  Json members = WriteMembers(*type, type->operations.fromObject(const_cast<Object*>(&object)));
  return type == expected ? members : WithType(*type, members);
}

Json DataWriter::WriteMembers(const Type& type, void* self) {
  Json result = Json::Object();
  if (type.operations.write != nullptr) {
    type.operations.write(self, result);
    return result;
  }
  for (const auto& [owner, field] : type.AllFields()) {
    const bool isWritten = isDump ? !field->isStatic && !field->IsProperty() : field->isSaved;
    if (!isWritten || !field->type->IsSupported() || field->type->get == nullptr) continue;
    Step step(path, field->name);
    void* place = type.Cast(self, *owner);
    result.Set(field->name,
               field->IsProperty() ? Convert(*field->type, field->Get(place)) : WriteValue(*field->type, field->In(place)));
  }
  return result;
}

Json DataWriter::WriteValue(const ValueType& type, const void* value) {
  if (type.write != nullptr) return type.write(value, *this);
  if (type.kind == Kind::Record) return WriteMembers(*type.Class(), const_cast<void*>(value));
  if (type.container != nullptr) return WriteContainer(type, value);
  return Convert(type, type.get(value));
}

Json DataWriter::WriteContainer(const ValueType& type, const void* container) {
  const ValueType::Container& way = *type.container;
  std::vector<std::pair<Json, Json>> entries;
  way.walk(container, [&](const void* key, const void* value) {
    Json name = key != nullptr ? Convert(*way.key, way.key->get(key)) : Json(entries.size());
    Step step(path, "[" + KeyText(name) + "]");
    entries.emplace_back(std::move(name), WriteValue(*way.element, value));
  });
  if (type.kind == Kind::Optional) return entries.empty() ? Json() : entries[0].second;
  if (!way.isOrdered) {
    auto text = [&](auto& entry) { return type.kind == Kind::Map ? KeyText(entry.first) : entry.second.Write(); };
    std::sort(entries.begin(), entries.end(), [&](auto& a, auto& b) { return text(a) < text(b); });
  }
  Json result = type.kind == Kind::Map ? Json::Object() : Json::List();
  for (auto& [key, value] : entries) {
    if (type.kind == Kind::Map) result.Set(KeyText(key), std::move(value));
    else result.Add(std::move(value));
  }
  return result;
}

Json DataWriter::WriteReference(const ValueType& type, const Object* object) {
  if (object == nullptr) return {};
  const std::string name = nameObject ? nameObject(*object) : "";
  if (!name.empty()) return name;
  if (auto place = places.find(object); place != places.end()) return isDump ? Json("at " + place->second) : Json();
  if (type.kind == Kind::Owned || type.kind == Kind::Shared) return WriteObject(*object, type.Class());
  const Type* known = TypeOf(*object);
  return isDump && known != nullptr ? Json("a " + std::string(known->fullName)) : Json();
}

Json DataWriter::Convert(const ValueType& type, const Any& value) {
  switch (type.kind) {
    case Kind::Enum: {
      const Enumerator* found =
          type.Class() != nullptr && !writesNumbers ? type.Class()->FindEnumerator(value.ToLong()) : nullptr;
      return found != nullptr ? Json(found->name) : Json(value.ToLong());
    }
    case Kind::Pointer:
    case Kind::Shared:
    case Kind::Owned:
      if (value.GetKind() == Any::Kind::Object || value.IsNone()) return WriteReference(type, value.ToObject());
      return ConvertAny(value);
    case Kind::List:
    case Kind::Map: return type.container != nullptr ? ConvertContainer(type, value.ToList()) : ConvertAny(value);
    case Kind::Long: return type.isUnsigned ? Json(static_cast<uint64_t>(value.ToLong())) : Json(value.ToLong());
    case Kind::Optional: return value.IsNone() ? Json() : Convert(*type.container->element, value);
    default: return ConvertAny(value);
  }
}

Json DataWriter::ConvertContainer(const ValueType& type, const AnyList& list) {
  const ValueType::Container& way = *type.container;
  Json result = type.kind == Kind::Map ? Json::Object() : Json::List();
  for (const Any& element : list) {
    if (type.kind == Kind::List) {
      result.Add(Convert(*way.element, element));
    } else {
      const AnyList& pair = element.ToList();
      result.Set(KeyText(Convert(*way.key, pair[0])), Convert(*way.element, pair[1]));
    }
  }
  return result;
}

Json DataWriter::ConvertAny(const Any& value) {
  switch (value.GetKind()) {
    case Any::Kind::None: return {};
    case Any::Kind::Bool: return value.ToBool();
    case Any::Kind::Int: return value.ToInt();
    case Any::Kind::Long: return value.ToLong();
    case Any::Kind::Float: return value.ToFloat();
    case Any::Kind::Double: return value.ToDouble();
    case Any::Kind::Text: return value.ToText();
    case Any::Kind::Fp: return FromFp(value.ToFp());
    case Any::Kind::Fp2: return Json::List({FromFp(value.ToFp2().x), FromFp(value.ToFp2().y)});
    case Any::Kind::Json: return value.ToJson();
    case Any::Kind::Type: return std::string(value.ToType()->fullName);
    case Any::Kind::Object: return WriteReference(valueType<Object*>, value.ToObject());
    case Any::Kind::Record: {
      const AnyRecord& record = value.ToRecord();
      return WithType(*record.type, WriteMembers(*record.type, record.value.get()));
    }
    case Any::Kind::List: {
      Json list = Json::List();
      for (const Any& element : value.ToList()) list.Add(ConvertAny(element));
      return list;
    }
    case Any::Kind::Bytes: return isDump ? Json(std::to_string(value.ToBytes().size()) + " bytes") : Json();
    case Any::Kind::Function: return isDump ? Json("a function") : Json();
    case Any::Kind::Task: return isDump ? Json("a task") : Json();
  }
  return {};
}

Json Dump(const Any& target) {
  DataWriter writer;
  writer.isDump = true;
  if (target.GetKind() != Any::Kind::Object) return writer.ConvertAny(target);
  return target.ToObject() == nullptr ? Json() : writer.WriteObject(*target.ToObject(), nullptr);
}

namespace {

bool FindDifference(const Json& a, const Json& b, std::string& path, std::string& result);

// Compares one member or element; a missing one counts as null.
bool FindDifferenceAt(const Json* a, const Json* b, std::string_view name, std::string& path, std::string& result) {
  static const Json none;
  Step step(path, name);
  return FindDifference(a != nullptr ? *a : none, b != nullptr ? *b : none, path, result);
}

bool FindDifference(const Json& a, const Json& b, std::string& path, std::string& result) {
  if (a == b) return false;
  if (a.IsObject() && b.IsObject()) {
    for (const auto& [name, member] : a.Members()) {
      if (FindDifferenceAt(&member, b.Find(name), name, path, result)) return true;
    }
    for (const auto& [name, member] : b.Members()) {
      if (FindDifferenceAt(a.Find(name), &member, name, path, result)) return true;
    }
  } else if (a.IsList() && b.IsList()) {
    for (size_t i = 0; i < std::max(a.Size(), b.Size()); ++i) {
      const Json* left = i < a.Size() ? &a[i] : nullptr;
      const Json* right = i < b.Size() ? &b[i] : nullptr;
      if (FindDifferenceAt(left, right, "[" + std::to_string(i) + "]", path, result)) return true;
    }
  }
  result = path + ": " + a.Write() + " against " + b.Write();
  return true;
}

}  // namespace

std::string FirstDifference(const Json& a, const Json& b) {
  std::string path, result;
  FindDifference(a, b, path, result);
  return result;
}

Json detail::WritePair(DataWriter& writer, std::pair<const ValueType*, const void*> first,
                       std::pair<const ValueType*, const void*> second) {
  Json both = Json::List();
  both.Add(writer.WriteValue(*first.first, first.second));
  both.Add(writer.WriteValue(*second.first, second.second));
  return both;
}

}  // namespace zarn
