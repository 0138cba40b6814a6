#pragma once

#include <concepts>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/any.h"
#include "engine/core/json.h"
#include "engine/core/type.h"

namespace zarn {

// Something wrong in authored data: "content/Hero.json:12: Hero has no field Levle".
struct DataProblem {
  std::string file;
  JsonPosition position;
  std::string text;

  std::string ToString() const;
};

ZARN_ERROR(DataError, FormatError);  // all problems of a file, one a line

// Fills objects and records from authored data, settings and templates. What the data doesn't name keeps
// the value that the constructor, or whoever filled it before, has given it.
//
//   class          {"$type": "ActionLogicCondition_Input", "InputKey": 1}; the type only where it differs
//                  from the field's; records of a few numbers also as [1, 0.5]
//   enumeration    by name or number              Fp       1.25, from the digits; {"value": 5368709120} is raw
//   list, map      [ … ], { … } in their order    nothing  null
//   other object   "@Name" for one of the same template, any other text for an asset
//
// Mistakes are collected, and the rest is read all the same.
class DataReader {
 public:
  // `file` is named in problems.
  explicit DataReader(std::string file) : file(std::move(file)) {}

  // What a text in the place of an object stands for; None when there is no such thing. The type is what
  // the field wants.
  std::function<Any(std::string_view name, const Type& wanted)> findObject;
  std::function<Any(std::string_view path, const Type& wanted)> findAsset;

  template <class T> void Fill(T& target, const Json& data) {
    if constexpr (std::derived_from<T, Object>) FillObject(target, data);
    else FillMembers(TypeOf<T>(), &target, data);
  }
  // A new object or record of the type that `$type` names, or else of the given one. None when that fails.
  Any Create(const Json& data, const Type* expected = nullptr);
  template <class T> Ref<T> Create(const Json& data) { return Ref<T>(Create(data, &TypeOf<T>()).template ToObject<T>()); }
  // One value in the place of a field or element.
  void ReadValue(const ValueType& type, void* value, const Json& data);

  void Report(const Json& where, std::string text);
  void Report(const Json& where, const Error& error);  // those of JSON know a nearer place
  const std::vector<DataProblem>& Problems() const { return problems; }
  void ThrowProblems() const;  // DataError, if there are any

  std::string file;

 private:
  void FillObject(Object& object, const Json& data);
  void FillMembers(const Type& type, void* self, const Json& data);
  void FillMember(const Type& type, void* self, const std::string& name, const Json& data);
  void FillInOrder(const Type& type, void* self, const Json& data);
  void FillContainer(const ValueType& type, void* container, const Json& data);
  // Runs one step; what it throws becomes a problem.
  template <class F> void Guard(const Json& where, F&& step);

  // A value for a field of this type, made apart.
  Any Convert(const ValueType& type, const Json& data);
  Any ConvertNumber(const ValueType& type, const Json& data);
  Any ConvertObject(const ValueType& type, const Json& data);
  Any ConvertContainer(const ValueType& type, const Json& data);
  Any ConvertKey(const ValueType& type, const std::string& key);
  Any ConvertAny(const Json& data);
  const Type* ChooseType(const Json& data, const Type* expected);

  std::vector<DataProblem> problems;
};

}  // namespace zarn
