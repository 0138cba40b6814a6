/*
 * Wraps a single JavaScriptCore context, created with the object and released with it, so an
 * instance must not be copied. Native functions are added as globals before the script that uses
 * them is called.
 */
#pragma once

#include <JavaScriptCore/JavaScript.h>

#include <cstdlib>
#include <string>

namespace zarn {

// The engine with nothing around it.
class BareEngine {
 public:
  BareEngine() : js(JSGlobalContextCreate(nullptr)) {}
  ~BareEngine() { JSGlobalContextRelease(js); }

  // The text has to evaluate to an object, such as a function, since the result is cast without a
  // check. It isn't protected from garbage collection either: keep it on the stack. A script error
  // ends the program.
  JSObjectRef Run(const std::string& text) {
    const JSStringRef script = JSStringCreateWithUTF8CString(text.c_str());
    JSValueRef error = nullptr;
    const JSValueRef result = JSEvaluateScript(js, script, nullptr, nullptr, 1, &error);
    JSStringRelease(script);
    if (error != nullptr) std::abort();
    return const_cast<JSObjectRef>(result);
  }
  void AddFunction(const char* name, JSObjectCallAsFunctionCallback function) {
    const JSStringRef text = JSStringCreateWithUTF8CString(name);
    JSObjectSetProperty(js, JSContextGetGlobalObject(js), text, JSObjectMakeFunctionWithCallback(js, text, function), 0,
                        nullptr);
    JSStringRelease(text);
  }
  // Without a place for an exception, a function that throws simply yields null.
  JSValueRef Call(JSObjectRef function, double argument) {
    const JSValueRef value = JSValueMakeNumber(js, argument);
    return JSObjectCallAsFunction(js, function, nullptr, 1, &value, nullptr);
  }

  const JSGlobalContextRef js;
};

}  // namespace zarn
