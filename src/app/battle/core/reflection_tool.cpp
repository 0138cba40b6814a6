/*
 * Lists a type's constants by name or by text value. Both lists come from one filter over all
 * fields, so they share their order, but the second skips constants that aren't texts.
 */
#include "app/battle/core/reflection_tool.h"

namespace zarn {
namespace {

template <class F> void ForEachConstant(const Type& type, F&& visit) {
  for (const auto& [owner, field] : type.AllFields()) {
    if (field->isStatic && field->isReadOnly && !field->IsProperty()) visit(*field);
  }
}

}  // namespace

List<std::string> ReflectionTool::GetConsts(const Type& type) {
  List<std::string> names;
  ForEachConstant(type, [&](const Field& field) { names.push_back(std::string(field.name)); });
  return names;
}

List<std::string> ReflectionTool::GetConstsStrings(const Type& type) {
  List<std::string> texts;
  ForEachConstant(type, [&](const Field& field) {
    // Static fields belong to no object, hence the null.
    if (field.type->kind == ValueType::Kind::Text) texts.push_back(field.Get(nullptr).ToText());
  });
  return texts;
}

}  // namespace zarn
