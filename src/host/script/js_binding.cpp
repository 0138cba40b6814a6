/*
 * Searches the entries in order by their components' names; with duplicates, the lookups return
 * the first match.
 */
#include "host/script/js_binding.h"

namespace zarn {

Ptr<Component> JsBinding::operator[](const std::string& key) const {
  for (const JsArg& arg : args) {
    if (arg.name() == key) return arg.value;
  }
  return nullptr;
}

void JsBinding::Set(const std::string& key, Ptr<Component> component) {
  for (JsArg& arg : args) {
    // The entry's name comes from its component, so from now on it answers to the new component's
    // name.
    if (arg.name() == key) arg.value = component;
  }
}

Ptr<Component> JsBinding::FindByKeyAndType(const std::string& key, const Type* type) const {
  for (const JsArg& arg : args) {
    if (arg.value && arg.name() == key && TypeOf(*arg.value)->Is(*type)) return arg.value;
  }
  return nullptr;
}

}  // namespace zarn
