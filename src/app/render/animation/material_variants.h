#pragma once

#include <string>
#include <unordered_map>

#include "engine/core/list.h"
#include "engine/gfx/material.h"

namespace zarn::Moxa::VFXInterpolator {

// A keyword of a shader, and whether it is on or off while the variant is in use.
struct VariantToggle {
  std::string keyword;
  bool enable = false;

  bool operator==(const VariantToggle&) const = default;
};

// A set of keywords on one material.
class VariantKey {
 public:
  VariantKey() = default;
  VariantKey(int32_t materialInstanceId, List<VariantToggle> toggles)
      : materialInstanceId(materialInstanceId), m_toggles(std::move(toggles)) {}

  int32_t materialInstanceId = 0;

  PROPERTY bool IsValid() const { return materialInstanceId != 0; }
  PROPERTY const List<VariantToggle>& toggles() const { return m_toggles; }
  bool SequenceEqual(const List<VariantToggle>& toggles) const { return m_toggles == toggles; }
  bool operator==(const VariantKey&) const = default;
  std::string ToString() const;  // a line for each keyword

  struct HIDDEN Hash {
    size_t operator()(const VariantKey& key) const;
  };

 private:
  List<VariantToggle> m_toggles;
};

class MaterialInterpolatorExtensions {
 public:
  // The first user of a variant switches its keywords, and the last one switches all of them off.
  static void EnableKeywordRefCount(Material& material, const VariantKey& variant);
  // InvalidOperationError for a variant that nobody uses.
  static void DisableKeywordRefCount(Material& material, const VariantKey& variant);
  HIDDEN static std::unordered_map<VariantKey, int32_t, VariantKey::Hash>& KeywordRefCount();

  // False, and nothing as the value, when the material has no such property.
  static bool SafeGetFloat(const Material& material, std::string_view name, float& value);
  static bool SafeGetVector4(const Material& material, std::string_view name, Vector4& value);
  static bool SafeGetColor(const Material& material, std::string_view name, Color& value);
  static bool SafeGetTexture(const Material& material, std::string_view name, Ref<Texture>& value);
  // Nothing for an empty name.
  static void SafeSetFloat(Material& material, std::string_view name, float value);
  static void SafeSetVector4(Material& material, std::string_view name, Vector4 value);
  static void SafeSetColor(Material& material, std::string_view name, Color value);
  static void SafeSetTexture(Material& material, std::string_view name, Ref<Texture> value);

  HIDDEN static bool SafeGetFloat(const Material& material, PropertyId id, float& value);
  HIDDEN static bool SafeGetVector4(const Material& material, PropertyId id, Vector4& value);
  HIDDEN static bool SafeGetColor(const Material& material, PropertyId id, Color& value);
  HIDDEN static bool SafeGetTexture(const Material& material, PropertyId id, Ref<Texture>& value);
  HIDDEN static void SafeSetFloat(Material& material, PropertyId id, float value) { material.SetFloat(id, value); }
  HIDDEN static void SafeSetVector4(Material& material, PropertyId id, Vector4 value) { material.SetVector(id, value); }
  HIDDEN static void SafeSetColor(Material& material, PropertyId id, Color value) { material.SetColor(id, value); }
  HIDDEN static void SafeSetTexture(Material& material, PropertyId id, Ref<Texture> value) {
    material.SetTexture(id, std::move(value));
  }
  HIDDEN static bool ShaderHasProperty(const Ref<Shader>& shader, PropertyId id) {
    return shader && shader->FindProperty(id) != nullptr;
  }
};

}  // namespace zarn::Moxa::VFXInterpolator
