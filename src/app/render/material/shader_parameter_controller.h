#pragma once

#include "engine/ui/graphics/graphic.h"

namespace zarn {

// Shows the first numbers and colours of a graphic's material as fields, so that animations and scripts can move
// them.
class UIShaderParameterController : public Component {
 public:
  Ptr<Graphic> _graphic;  // none: the object's own
  float float1 = 0, float2 = 0, float3 = 0, float4 = 0;
  Color color1, color2, color3, color4;

  UNSAVED List<std::string> floatPropertyNames;
  UNSAVED List<std::string> colorPropertyNames;

  void InitMaterialInstance();
  void RefreshShaderProperties();  // reads them anew
  std::string GetFloatLabel1() const { return LabelOf(floatPropertyNames, 0, "Float"); }
  std::string GetFloatLabel2() const { return LabelOf(floatPropertyNames, 1, "Float"); }
  std::string GetFloatLabel3() const { return LabelOf(floatPropertyNames, 2, "Float"); }
  std::string GetFloatLabel4() const { return LabelOf(floatPropertyNames, 3, "Float"); }
  std::string GetColorLabel1() const { return LabelOf(colorPropertyNames, 0, "Color"); }
  std::string GetColorLabel2() const { return LabelOf(colorPropertyNames, 1, "Color"); }
  std::string GetColorLabel3() const { return LabelOf(colorPropertyNames, 2, "Color"); }
  std::string GetColorLabel4() const { return LabelOf(colorPropertyNames, 3, "Color"); }

  HIDDEN void Awake() override { RefreshShaderProperties(); }

 private:
  void Update() override;
  static std::string LabelOf(const List<std::string>& names, size_t index, const char* otherwise);

  Ref<Material> _materialInstance;
  Ref<Material> _originalMaterial;
};

}  // namespace zarn
