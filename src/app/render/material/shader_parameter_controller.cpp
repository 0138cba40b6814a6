/*
 * Ties up to four float and four colour properties of a graphic's material to plain fields.
 * RefreshShaderProperties makes sure of a material, collects the names and reads the values into
 * the fields; Update then writes the fields back each time. A value set directly on the material
 * is therefore overwritten unless RefreshShaderProperties reads it first.
 */
#include "app/render/material/shader_parameter_controller.h"

namespace zarn {

void UIShaderParameterController::InitMaterialInstance() {
  if (!_graphic) _graphic = GetComponent<Graphic>();
  const Ref<Material> present = _graphic ? _graphic->sharedMaterial() : nullptr;
  // Only the first material with a shader is remembered, so later copies start from the same one.
  if (!_originalMaterial && present && present->shader) _originalMaterial = present;
  // A material with any other name is used as it is, without a copy. The copy of "Default UI
  // Material" is called "Default UI Material (Instance)" and still has the prefix, so the
  // comparison with _materialInstance is what stops a second call from copying again.
  const bool isOwn = present && (present == _materialInstance || !present->name().starts_with("Default UI Material"));
  if (isOwn) {
    _materialInstance = present;
  } else if (_originalMaterial && _graphic) {
    _materialInstance = MakeRef<Material>(*_originalMaterial);
    _materialInstance->SetName(_originalMaterial->name() + " (Instance)");
    _graphic->SetSharedMaterial(_materialInstance);
  }
}

namespace {

template <class V, class F> void ForFirstFour(const List<std::string>& names, std::array<V*, 4> fields, F call) {
  // Fields beyond the names stay untouched: with two float properties, float3 and float4 keep
  // their values.
  for (size_t i = 0; i < fields.size() && i < names.size(); ++i) call(names[i], *fields[i]);
}

}  // namespace

void UIShaderParameterController::RefreshShaderProperties() {
  InitMaterialInstance();
  if (!_materialInstance || !_materialInstance->shader) return;
  // The lists are filled by appending, so they must be emptied first. They take the names of all
  // floats and colours, though only the first four of each have a field.
  floatPropertyNames.clear();
  colorPropertyNames.clear();
  for (const Shader::Property& property : _materialInstance->shader->Properties()) {
    if (property.kind == Shader::PropertyKind::Float) floatPropertyNames.push_back(PropertyName(property.id));
    else if (property.kind == Shader::PropertyKind::Color) colorPropertyNames.push_back(PropertyName(property.id));
  }
  ForFirstFour(floatPropertyNames, std::array{&float1, &float2, &float3, &float4},
               [&](const std::string& name, float& value) { value = _materialInstance->GetFloat(name); });
  ForFirstFour(colorPropertyNames, std::array{&color1, &color2, &color3, &color4},
               [&](const std::string& name, Color& value) { value = _materialInstance->GetColor(name); });
}

void UIShaderParameterController::Update() {
  if (!_materialInstance) return;
  ForFirstFour(floatPropertyNames, std::array{&float1, &float2, &float3, &float4},
               [&](const std::string& name, float value) { _materialInstance->SetFloat(name, value); });
  ForFirstFour(colorPropertyNames, std::array{&color1, &color2, &color3, &color4},
               [&](const std::string& name, Color value) { _materialInstance->SetColor(name, value); });
}

std::string UIShaderParameterController::LabelOf(const List<std::string>& names, size_t index, const char* otherwise) {
  // Without a second name, index 1 and "Float" give "Float2".
  return index < names.size() ? names[index] : otherwise + std::to_string(index + 1);
}

}  // namespace zarn
