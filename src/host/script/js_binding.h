#pragma once

#include <string>
#include <vector>

#include "engine/core/type.h"
#include "engine/scene/component.h"

namespace zarn {

struct JsArg {
  Ptr<Component> value;
  PROPERTY std::string name() const { return value ? value->name() : ""; }
};

// Components of a template that scripts find by name.
class JsBinding : public Component {
 public:
  std::vector<JsArg> args;

  Ptr<Component> operator[](const std::string& key) const;
  void Set(const std::string& key, Ptr<Component> component) NAMED("set_Item");  // in every entry of that name
  Ptr<Component> FindByKeyAndType(const std::string& key, const Type* type) const;
};

}  // namespace zarn
