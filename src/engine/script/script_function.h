#pragma once

#include "engine/core/any.h"
#include "engine/script/script_value.h"

namespace zarn {

// A script's function as native code calls it. All that are made from one function are equal, and it goes
// back to scripts as itself. Once its environment is gone, nobody calls it any more.
class ScriptFunction final : public DelegateTarget<Any, std::span<const Any>> {
 public:
  explicit ScriptFunction(ScriptValue value) : value(std::move(value)) {}

  Any Call(std::span<const Any> arguments) const override;
  bool IsAlive() const override { return value.IsAlive(); }
  bool Equals(const DelegateTarget<Any, std::span<const Any>>& other) const override {
    auto* same = dynamic_cast<const ScriptFunction*>(&other);
    return same != nullptr && same->value == value;
  }

  const ScriptValue value;
};

}  // namespace zarn
