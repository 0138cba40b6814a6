#pragma once

#include <string>
#include <string_view>
#include <utility>

#include "engine/core/converters.h"
#include "engine/core/data_reader.h"
#include "engine/core/data_writer.h"
#include "engine/graph/blackboard.h"

namespace zarn::Treelet {

class HIDDEN BBParameterBase {
 public:
  // The name of the variable that it stands for; empty: it is a value of its own.
  const std::string& Variable() const { return variable; }
  void BindTo(std::string variableName) { variable = std::move(variableName); }
  // Graphs do this with the parameters of their nodes.
  void SetBlackboard(const Ptr<Blackboard>& board) { blackboard = board; }
  void ForgetChanges() { isChanged = false; }  // it has its authored value again

 protected:
  const Any* FindVariable() const { return variable.empty() || !blackboard ? nullptr : blackboard->Find(variable); }
  bool IsBound() const { return !variable.empty() && blackboard; }

  std::string variable;
  Ptr<Blackboard> blackboard;
  bool isChanged = false;
};

// A field of a node whose value is given with it, or is a variable of the graph:
//
//   BBParameter<Fp> speed{1};          "speed": 2.5          "speed": {"var": "ownSpeed"}
//
// As long as the variable is missing, the field's default counts.
template <class T> class HIDDEN BBParameter : public BBParameterBase {
 public:
  BBParameter() = default;
  BBParameter(T value) : value(std::move(value)) {}

  // Valid until it is read again, or changed.
  const T& Get() const { return Find(); }
  T& Use() { return Find(); }  // of values that remember something when they are asked
  void Set(T newValue) {
    if (IsBound()) {
      blackboard->Set(variable, ToAny(std::move(newValue)));
    } else {
      latest = std::move(newValue);
      isChanged = true;
    }
  }

 private:
  friend ValueTypeOf<BBParameter>;

  T& Find() const {
    if (const Any* found = FindVariable()) return latest = FromAny<T>(*found);
    return isChanged ? latest : value;
  }

  mutable T value{};   // as authored
  mutable T latest{};  // of the variable, or since the graph began
};

}  // namespace zarn::Treelet

namespace zarn {

// Scripts see the value.
template <class T> struct ValueTypeOf<Treelet::BBParameter<T>> {
  using Parameter = Treelet::BBParameter<T>;

  static consteval ValueType Make() {
    return {.kind = ValueType::Kind::Any,
            .name = detail::Spelling<Parameter>(),
            .get = &Get,
            .set = &Set,
            .read = &Read,
            .write = &Write};
  }
  static Any Get(const void* parameter) { return ToAny(T(static_cast<const Parameter*>(parameter)->Get())); }
  static void Set(void* parameter, const Any& from) { static_cast<Parameter*>(parameter)->Set(FromAny<T>(from)); }
  static void Read(void* address, const Json& data, DataReader& reader) {
    auto& parameter = *static_cast<Parameter*>(address);
    if (data.IsObject() && data.Size() == 1 && data.Has("var")) parameter.BindTo(data["var"].ToText());
    else reader.ReadValue(valueType<T>, &parameter.value, data);
  }
  static Json Write(const void* address, DataWriter& writer) {
    const auto& parameter = *static_cast<const Parameter*>(address);
    if (!parameter.Variable().empty()) return Json::Object({{"var", parameter.Variable()}});
    return writer.WriteValue(valueType<T>, &parameter.Get());
  }
};

}  // namespace zarn
