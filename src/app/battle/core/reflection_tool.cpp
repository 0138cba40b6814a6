#include "app/battle/core/reflection_tool.h"

namespace zarn {
namespace {

template <class F> List<std::string> Collect(const Type& type, F&& show) {
  List<std::string> texts;
  for (const Field& field : type.fields) {
    const bool isConstant = field.isStatic && field.isReadOnly && field.type->kind == ValueType::Kind::Text;
    if (isConstant) texts.push_back(show(field));
  }
  return texts;
}

}  // namespace

List<std::string> ReflectionTool::GetConsts(const Type& type) {
  return Collect(type, [](const Field& field) { return std::string(field.name); });
}

List<std::string> ReflectionTool::GetConstsStrings(const Type& type) {
  return Collect(type, [](const Field& field) { return field.Get(nullptr).ToText(); });
}

}  // namespace zarn
