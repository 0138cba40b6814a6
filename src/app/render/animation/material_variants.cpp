/*
 * Switches shader keywords on materials by counting their users, and wraps the reading and writing
 * of material properties. One map from variant to number of users is shared by all callers:
 * enabling raises a count and disabling lowers it, so the calls must come in pairs with an equal
 * key. The getters assign their output in either case and report separately whether the property
 * is there.
 */
#include "app/render/animation/material_variants.h"

#include "engine/core/format.h"
#include "engine/core/hash.h"
#include "engine/core/text.h"

namespace zarn::Moxa::VFXInterpolator {

// Covers the same two members as `operator==`, so that equal keys hash alike. Each step feeds the
// former hash into the next, which makes the order of the toggles count.
size_t VariantKey::Hash::operator()(const VariantKey& key) const {
  size_t hash = MixHash(static_cast<uint32_t>(key.materialInstanceId));
  for (const VariantToggle& toggle : key.m_toggles)
    hash = MixHash(hash ^ TextHash()(toggle.keyword) ^ (toggle.enable ? 1 : 0));
  return hash;
}

std::string VariantKey::ToString() const {
  std::vector<std::string> lines;
  for (const VariantToggle& toggle : m_toggles) lines.push_back((toggle.enable ? "√ " : "x ") + toggle.keyword);
  return Join(lines, "\n");
}

std::unordered_map<VariantKey, int32_t, VariantKey::Hash>& MaterialInterpolatorExtensions::KeywordRefCount() {
  static std::unordered_map<VariantKey, int32_t, VariantKey::Hash> counts;
  return counts;
}

void MaterialInterpolatorExtensions::EnableKeywordRefCount(Material& material, const VariantKey& variant) {
  // `[]` adds an unknown variant with 0, and the old count decides: the first user reads 0 and
  // switches the keywords, the second reads 1 and leaves them.
  if (variant.toggles().empty() || KeywordRefCount()[variant]++ > 0) return;
  for (const VariantToggle& toggle : variant.toggles()) {
    if (toggle.enable) material.EnableKeyword(toggle.keyword);
    else material.DisableKeyword(toggle.keyword);
  }
}

void MaterialInterpolatorExtensions::DisableKeywordRefCount(Material& material, const VariantKey& variant) {
  if (variant.toggles().empty()) return;
  // Looked up with `find`, since `[]` would add the missing variant and hide the unmatched call.
  const auto count = KeywordRefCount().find(variant);
  if (count == KeywordRefCount().end()) {
    throw InvalidOperationError(
        Format("MaterialInterpolatorExtensions.KeywordRefCount have no key {0}, but we are "
               "trying to DisableKeywordRefCount the key.",
               variant.ToString()));
  }
  if (--count->second > 0) return;
  // With two users the first call goes from 2 to 1 and returns above; the second reaches 0 and
  // comes here. Erasing the entry makes a further call throw instead of counting below zero.
  KeywordRefCount().erase(count);
  for (const VariantToggle& toggle : variant.toggles()) material.DisableKeyword(toggle.keyword);
}

namespace {

PropertyId IdOf(std::string_view name) { return name.empty() ? PropertyId::None : PropertyToID(name); }

}  // namespace

bool MaterialInterpolatorExtensions::SafeGetFloat(const Material& material, PropertyId id, float& value) {
  value = material.GetFloat(id);  // 0 for what isn't there
  return material.HasProperty(id);
}
bool MaterialInterpolatorExtensions::SafeGetVector4(const Material& material, PropertyId id, Vector4& value) {
  value = material.GetVector(id);
  return material.HasProperty(id);
}
bool MaterialInterpolatorExtensions::SafeGetColor(const Material& material, PropertyId id, Color& value) {
  value = material.HasProperty(id) ? material.GetColor(id) : Color::Clear();
  return material.HasProperty(id);
}
bool MaterialInterpolatorExtensions::SafeGetTexture(const Material& material, PropertyId id, Ref<Texture>& value) {
  // Both the material and its present shader must know the property; a material without a shader
  // yields null and false.
  const bool isThere = material.HasProperty(id) && ShaderHasProperty(material.shader, id);
  value = isThere ? material.GetTexture(id) : nullptr;
  return isThere;
}

bool MaterialInterpolatorExtensions::SafeGetFloat(const Material& material, std::string_view name, float& value) {
  return SafeGetFloat(material, IdOf(name), value);
}
bool MaterialInterpolatorExtensions::SafeGetVector4(const Material& material, std::string_view name, Vector4& value) {
  return SafeGetVector4(material, IdOf(name), value);
}
bool MaterialInterpolatorExtensions::SafeGetColor(const Material& material, std::string_view name, Color& value) {
  return SafeGetColor(material, IdOf(name), value);
}
bool MaterialInterpolatorExtensions::SafeGetTexture(const Material& material, std::string_view name, Ref<Texture>& value) {
  return SafeGetTexture(material, IdOf(name), value);
}

void MaterialInterpolatorExtensions::SafeSetFloat(Material& material, std::string_view name, float value) {
  // Only an empty name is filtered out; any other goes on to the material, whether it has the
  // property or not.
  if (!name.empty()) material.SetFloat(name, value);
}
void MaterialInterpolatorExtensions::SafeSetVector4(Material& material, std::string_view name, Vector4 value) {
  if (!name.empty()) material.SetVector(name, value);
}
void MaterialInterpolatorExtensions::SafeSetColor(Material& material, std::string_view name, Color value) {
  if (!name.empty()) material.SetColor(name, value);
}
void MaterialInterpolatorExtensions::SafeSetTexture(Material& material, std::string_view name, Ref<Texture> value) {
  if (!name.empty()) material.SetTexture(name, std::move(value));
}

}  // namespace zarn::Moxa::VFXInterpolator
