#pragma once

#include <memory>

struct OpaqueJSValue;

namespace zarn {

class ScriptContext;

// A script's value that native code keeps: it is not collected meanwhile. A bare value may only stand on the
// stack; what outlives a call, or a wait, belongs in here. It may outlive its environment, and is then of no use.
class ScriptValue {
 public:
  ScriptValue(ScriptContext& context, const OpaqueJSValue* value);
  ScriptValue(const ScriptValue& other);
  ScriptValue& operator=(const ScriptValue&) = delete;
  ~ScriptValue();

  bool IsAlive() const;
  ScriptContext& Context() const { return *context; }
  const OpaqueJSValue* Get() const { return value; }
  // The very same function or object.
  bool operator==(const ScriptValue& other) const = default;

 private:
  std::shared_ptr<ScriptContext> context;
  const OpaqueJSValue* value;
};

}  // namespace zarn
