#pragma once

#include <concepts>
#include <functional>
#include <string>
#include <unordered_map>

#include "engine/core/any.h"
#include "engine/core/json.h"
#include "engine/core/type.h"

namespace zarn {

// Writes objects and records as the reader takes them: every saved field, in the order of the headers.
class DataWriter {
 public:
  // What stands for an object that a field refers to: "@Name", or the path of an asset. Without a name,
  // an object that the field owns or shares is written in its place, and other references become null.
  std::function<std::string(const Object& object)> nameObject;

  // Enumerators as numbers, for peers that know no names.
  bool writesNumbers = false;

  template <class T> Json Write(const T& target) {
    if constexpr (std::derived_from<T, Object>) return WriteObject(target, nullptr);
    else return WriteMembers(TypeOf<T>(), const_cast<T*>(&target));
  }
  // One value of a field or element.
  Json WriteValue(const ValueType& type, const void* value);

 private:
  friend Json Dump(const Any& target);

  // The `$type` is left out when it is the expected one.
  Json WriteObject(const Object& object, const Type* expected);
  Json WriteMembers(const Type& type, void* self);
  Json WriteReference(const ValueType& type, const Object* object);
  Json WriteContainer(const ValueType& type, const void* container);
  Json Convert(const ValueType& type, const Any& value);
  Json ConvertContainer(const ValueType& type, const AnyList& list);
  Json ConvertAny(const Any& value);

  bool isDump = false;
  std::string path;                                      // of what is being written
  std::unordered_map<const Object*, std::string> places;  // where each object was written
};

// Everything that can be read of an object or record, to see what a run made of it. An object stands
// where it comes first; other references say where that is.
Json Dump(const Any& target);
// The first difference by name: "Stats.hp: 3 against 4"; empty when there is none.
std::string FirstDifference(const Json& a, const Json& b);

}  // namespace zarn
