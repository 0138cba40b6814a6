/*
 * Walks the components of a template and its children, and reports the saved fields for a
 * component or object that hold nothing.
 */
#include "framework/asset/unbound_parts.h"

#include <set>

#include "engine/core/type.h"
#include "framework/debug/reasons.h"

namespace zarn::Moxa::Asset {
namespace {

bool IsPart(const Field& field) {
  const Type* kind = field.type->kind == ValueType::Kind::Pointer ? field.type->Class() : nullptr;
  return kind && field.isSaved && !field.isStatic && !field.IsProperty() &&
         (kind->Is(TypeOf<Component>()) || kind->Is(TypeOf<GameObject>()));
}

}  // namespace

void TellUnboundParts(const GameObject& original) {
  if (!Debug::Reasons::AreTold) return;
  // Kept for the whole run. The key is field and class without the template, so a second template
  // with the same gap isn't told.
  static std::set<std::string> told;
  for (const Ptr<Component>& component : original.GetComponentsInChildren<Component>(true)) {
    const Type* type = TypeOf(*component);
    for (const auto& [owner, field] : type->AllFields()) {
      // The value is read by the field's name from the live component.
      if (!IsPart(*field) || GetMember(Any(component), field->name).ToObject()) continue;
      const std::string part = Format("{0} of {1}", field->name, type->Name());
      if (told.insert(part).second) Debug::Reasons::Tell("Template", "{0} binds no {1}", original.name(), part);
    }
  }
}

}  // namespace zarn::Moxa::Asset
