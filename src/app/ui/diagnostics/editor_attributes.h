#pragma once

#include <string>

// How editors show fields. The game itself never looks at these.
namespace zarn::Moxa::Utility {

enum class PropertyType : int32_t { None = 0, ReadOnly = 1 };

struct ButtonActionAttribute {
  std::string funcName, name;  // what the button calls, and its caption
  PropertyType propType;
  float widthPercent;

  explicit ButtonActionAttribute(std::string funcName, const std::string& name = "",
                                 PropertyType propType = PropertyType::None, float widthPercent = 0.2f)
      : funcName(funcName), name(name.empty() ? funcName : name), propType(propType), widthPercent(widthPercent) {}
};

struct EnumLabel {
  std::string name;
};

struct FieldFilterAttribute {};

struct FilesPopupAttribute {
  std::string path, filter;
  bool IncludeSubDirectories = true;
};

struct SortingLayerMenuAttribute {};

}  // namespace zarn::Moxa::Utility
