#pragma once

#include <JavaScriptCore/JavaScript.h>

#include <string>
#include <utility>

// The C interface of the JavaScript engine, with some of what its library offers but its headers leave out.
extern "C" {
typedef const struct OpaqueJSWeak* JSWeakRef;
JSWeakRef JSWeakCreate(JSContextGroupRef group, JSObjectRef object);
void JSWeakRelease(JSContextGroupRef group, JSWeakRef weak);
JSObjectRef JSWeakGetObject(JSWeakRef weak);  // may be garbage already: js::Living tells

typedef bool (*JSShouldTerminateCallback)(JSContextRef context, void* data);
void JSContextGroupSetExecutionTimeLimit(JSContextGroupRef group, double seconds, JSShouldTerminateCallback callback,
                                         void* data);
JSStringRef JSContextCreateBacktrace(JSContextRef context, unsigned maxFrames);
void JSGlobalContextSetUnhandledRejectionCallback(JSGlobalContextRef context, JSObjectRef function, JSValueRef* error);
void JSSynchronousGarbageCollectForDebugging(JSContextRef context);
}

namespace zarn::js {

// A text as the engine holds it.
class Text {
 public:
  explicit Text(const std::string& text);  // broken UTF-8 is repaired
  explicit Text(JSStringRef owned) : held(owned) {}
  Text(Text&& other) noexcept : held(std::exchange(other.held, nullptr)) {}
  Text& operator=(Text&&) = delete;
  ~Text() {
    if (held != nullptr) JSStringRelease(held);
  }

  operator JSStringRef() const { return held; }
  std::string ToString() const;  // of null the empty text

 private:
  JSStringRef held;
};

// Null once the object is garbage.
JSObjectRef Living(JSContextRef context, JSWeakRef weak);
// These leave out errors: for objects that behave.
JSValueRef Get(JSContextRef context, JSObjectRef object, const char* name);
void Set(JSContextRef context, JSObjectRef object, const std::string& name, JSValueRef value,
         JSPropertyAttributes attributes = kJSPropertyAttributeNone);
// As scripts convert it. A conversion that fails gives the empty text.
std::string ToString(JSContextRef context, JSValueRef value);

}  // namespace zarn::js
