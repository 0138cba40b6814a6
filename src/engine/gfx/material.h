#pragma once

#include <set>

#include "engine/gfx/shader.h"

namespace zarn {

// How something is drawn: a shader, values for it, and switches.
class Material : public NamedObject, public PropertySheet {
 public:
  explicit Material(Ref<Shader> shader);
  explicit Material(std::string_view shaderName);  // without a shader when there is none
  Material(const Material& other);
  void CopyPropertiesFrom(const Material& other);  // values, keywords and queue

  Ref<Shader> shader;
  PROPERTY int renderQueue() const;  // the shader's, unless it was set
  void SetRenderQueue(int queue) { ownQueue = queue; }  // -1: the shader's again

  PROPERTY Ref<Texture> mainTexture() const { return GetTexture("_MainTex"); }
  void SetMainTexture(Ref<Texture> texture) { SetTexture("_MainTex", std::move(texture)); }
  PROPERTY Color color() const { return GetColor("_Color"); }
  void SetColor(Color color) { PropertySheet::SetColor("_Color", color); }
  using PropertySheet::SetColor;

  // Stored in the vector "NAME_ST": scale, then offset.
  void SetTextureOffset(std::string_view name, Vector2 offset);
  void SetTextureScale(std::string_view name, Vector2 scale);
  Vector2 GetTextureOffset(std::string_view name) const;
  Vector2 GetTextureScale(std::string_view name) const;

  void EnableKeyword(std::string_view keyword) { keywords.emplace(keyword); }
  void DisableKeyword(std::string_view keyword);
  bool IsKeywordEnabled(std::string_view keyword) const { return keywords.contains(keyword); }
  PROPERTY List<std::string> shaderKeywords() const { return {keywords.begin(), keywords.end()}; }

  // By the tag of the pass; capitals don't matter.
  void SetShaderPassEnabled(std::string_view tag, bool enabled);
  bool GetShaderPassEnabled(std::string_view tag) const;

 protected:
  const PropertyValue* Find(PropertyId id) const override;

 private:
  Vector4 PlaceOf(std::string_view texture) const;  // its scale and offset

  int ownQueue = -1;
  std::set<std::string, std::less<>> keywords;
  std::set<std::string, std::less<>> disabledPasses;  // in small letters
};

}  // namespace zarn
