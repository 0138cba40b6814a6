#pragma once

#include <memory>
#include <span>

#include "engine/core/any.h"
#include "engine/script/js.h"

namespace zarn {

class ScriptContext;
class Wrapper;

// What stands behind a script's object that native code made. It is deleted on the main thread, some time
// after the script's object was collected.
class NativeObject {
 public:
  explicit NativeObject(ScriptContext& context) : context(context) {}
  NativeObject(const NativeObject&) = delete;
  NativeObject& operator=(const NativeObject&) = delete;
  virtual ~NativeObject() = default;

  // What native code gets when a script passes the object; none: it is like any other object of scripts.
  virtual Any ToAny() const { return {}; }
  virtual Wrapper* AsWrapper() { return nullptr; }

  ScriptContext& context;
};

struct ScriptCall {
  JSObjectRef self;  // `this`
  std::span<const JSValueRef> arguments;
};

class NativeFunction : public NativeObject {
 public:
  using NativeObject::NativeObject;
  virtual JSValueRef Call(const ScriptCall& call) = 0;
};

// The native object behind a script's object; null when there is none.
inline NativeObject* BehindObject(JSObjectRef object) { return static_cast<NativeObject*>(JSObjectGetPrivate(object)); }

// Makes a script's object of a class whose private data is a NativeObject.
JSObjectRef MakeObject(JSClassRef objectClass, std::unique_ptr<NativeObject> behind);
JSObjectRef MakeFunction(std::unique_ptr<NativeFunction> behind);

// The definition of such a class.
JSClassDefinition NativeClass(const char* name);

}  // namespace zarn
