/*
 * Ties objects of the script engine to native objects through their private data. Ownership passes
 * to the engine in MakeObject and comes back in Finalize, which only queues the native object with
 * its context. Calls from scripts go through CallNative to the virtual Call, inside the context's
 * Guard.
 */
#include "engine/script/native_object.h"

#include "engine/script/script_context.h"

namespace zarn {
namespace {

// The engine may call this on any thread and in the middle of a collection, where scripts can't be
// touched. So nothing is deleted here: Release takes back the ownership that MakeObject gave up,
// and the destructor runs later.
void Finalize(JSObjectRef object) {
  NativeObject* behind = BehindObject(object);
  behind->context.Release(behind);
}

JSValueRef CallNative(JSContextRef, JSObjectRef function, JSObjectRef self, size_t count, const JSValueRef arguments[],
                      JSValueRef* error) {
  auto* native = static_cast<NativeFunction*>(BehindObject(function));
  // No C++ exception may cross the engine's frames. Guard catches what Call throws, stores it in
  // `error` as a script error and returns null.
  return native->context.Guard(error, [&] { return native->Call({self, {arguments, count}}); });
}

}  // namespace

JSClassDefinition NativeClass(const char* name) {
  JSClassDefinition definition = kJSClassDefinitionEmpty;
  definition.className = name;
  // The engine then makes no prototype of its own for the class; MakeFunction sets the one its
  // objects need.
  definition.attributes = kJSClassAttributeNoAutomaticPrototype;
  definition.finalize = Finalize;
  return definition;
}

JSObjectRef MakeObject(JSClassRef objectClass, std::unique_ptr<NativeObject> behind) {
  // Read before `release()`: the order in which arguments are evaluated is unspecified, so
  // `behind` could already be empty within the call.
  JSContextRef js = behind->context.Js();
  return JSObjectMake(js, objectClass, behind.release());
}

JSObjectRef MakeFunction(std::unique_ptr<NativeFunction> behind) {
  // Created at the first call and kept for the rest of the program; all environments share it,
  // since a class belongs to no context.
  static const JSClassRef functionClass = [] {
    JSClassDefinition definition = NativeClass("Function");
    definition.callAsFunction = CallNative;
    return JSClassCreate(&definition);
  }();
  // Context and prototype are fetched first, because the move below leaves `behind` null.
  JSContextRef js = behind->context.Js();
  const JSValueRef prototype = behind->context.FunctionPrototype();
  const JSObjectRef function = MakeObject(functionClass, std::move(behind));
  // Gives the function `call`, `apply` and `bind`, which an object of a custom class would
  // otherwise lack.
  JSObjectSetPrototype(js, function, prototype);
  return function;
}

}  // namespace zarn
