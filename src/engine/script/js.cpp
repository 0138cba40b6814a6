#include "engine/script/js.h"

#include <algorithm>

#include "engine/core/text.h"

namespace zarn::js {
namespace {

JSStringRef Make(const std::string& text) {
  const bool isPlain = std::all_of(text.begin(), text.end(), [](char c) { return c > 0; });
  if (isPlain) return JSStringCreateWithUTF8CString(text.c_str());
  const std::u16string wide = ToUtf16(text);
  return JSStringCreateWithCharacters(reinterpret_cast<const JSChar*>(wide.data()), wide.size());
}

}  // namespace

Text::Text(const std::string& text) : held(Make(text)) {}

std::string Text::ToString() const {
  if (held == nullptr) return {};
  const size_t length = JSStringGetLength(held);
  std::string text(JSStringGetMaximumUTF8CStringSize(held), '\0');
  const size_t size = JSStringGetUTF8CString(held, text.data(), text.size()) - 1;
  if (size >= length) {
    text.resize(size);
    return text;
  }
  // It stops at half a character.
  return ToUtf8({reinterpret_cast<const char16_t*>(JSStringGetCharactersPtr(held)), length});
}

// The engine collects on threads of its own while native code runs. What is found here after they have looked through the
// stack, they free all the same. Whoever enters the engine, with whatever, waits until they are done; the next time they
// look, it is on the stack.
JSObjectRef Living(JSContextRef context, JSWeakRef weak) {
  const JSObjectRef object = JSWeakGetObject(weak);
  if (object == nullptr) return nullptr;
  JSValueProtect(context, JSValueMakeUndefined(context));
  return JSWeakGetObject(weak) == object ? object : nullptr;
}

JSValueRef Get(JSContextRef context, JSObjectRef object, const char* name) {
  const JSValueRef value = JSObjectGetProperty(context, object, Text(JSStringCreateWithUTF8CString(name)), nullptr);
  return value != nullptr ? value : JSValueMakeUndefined(context);
}

void Set(JSContextRef context, JSObjectRef object, const std::string& name, JSValueRef value,
         JSPropertyAttributes attributes) {
  JSObjectSetProperty(context, object, Text(name), value, attributes, nullptr);
}

std::string ToString(JSContextRef context, JSValueRef value) {
  return Text(JSValueToStringCopy(context, value, nullptr)).ToString();
}

}  // namespace zarn::js
