#pragma once

#include <string>
#include <string_view>

#include "engine/core/any.h"
#include "engine/core/json.h"
#include "engine/core/ordered_map.h"

namespace zarn::Treelet {

// The variables of a graph or of its owner, by name.
class Blackboard : public Object {
 public:
  // Looks here, then in the one behind; null when there is no such variable.
  HIDDEN const Any* Find(std::string_view name) const;
  bool Has(std::string_view name) const { return Find(name) != nullptr; }
  Any Get(std::string_view name) const;  // none when there is no such variable
  // Makes the variable when it is missing. The value may be of another kind than before.
  void Set(std::string_view name, Any value);
  void Clear() { variables.clear(); }
  HIDDEN void TakeVariables(const Blackboard& other) { variables = other.variables; }

  UNSAVED Ptr<Blackboard> parent;

  // {"BeHit": "", "speed": 1.5, "offset": [0, 2]}: decimals are fixed-point numbers, pairs of numbers vectors.
  HIDDEN void ReadJson(const Json& data);
  HIDDEN Json WriteJson() const;

 private:
  OrderedMap<std::string, Any> variables;
};

}  // namespace zarn::Treelet
