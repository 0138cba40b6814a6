/*
 * Holds a material's switches and settles where its values come from: its own sheet first, then
 * the standard value that the shader declares. The render queue follows the same idea. Scale and
 * offset of a texture share one vector, so each setter reads the vector first and writes the other
 * half back unchanged.
 */
#include "engine/gfx/material.h"

#include "engine/core/text.h"

namespace zarn {

// The base class is initialised first, so it reads the name before the shader is moved into the
// member.
Material::Material(Ref<Shader> shader) : NamedObject(shader ? shader->name() : ""), shader(std::move(shader)) {}
Material::Material(std::string_view shaderName) : Material(Shader::Find(shaderName)) {}

Material::Material(const Material& other)
    : NamedObject(other),
      PropertySheet(other),
      shader(other.shader),
      ownQueue(other.ownQueue),
      keywords(other.keywords),
      disabledPasses(other.disabledPasses) {}

// Unlike the copy constructor, this leaves the shader and the disabled passes as they are.
void Material::CopyPropertiesFrom(const Material& other) {
  CopyValues(other);
  keywords = other.keywords;
  ownQueue = other.ownQueue;
}

int Material::renderQueue() const {
  // Any negative number counts as not set.
  if (ownQueue >= 0) return ownQueue;
  return shader ? shader->renderQueue() : 2000;
}

namespace {

PropertyId ScaleAndOffset(std::string_view texture) { return PropertyToID(std::string(texture) + "_ST"); }

}  // namespace

Vector4 Material::PlaceOf(std::string_view texture) const {
  const PropertyId id = ScaleAndOffset(texture);
  // Find also sees the shader's standard value; only when there is neither do scale 1 and offset 0
  // apply.
  return Find(id) != nullptr ? GetVector(id) : Vector4(1, 1, 0, 0);
}

void Material::SetTextureOffset(std::string_view name, Vector2 offset) {
  const Vector4 place = PlaceOf(name);
  // With (2, 2, 0, 0) stored, an offset of (0.5, 0) gives (2, 2, 0.5, 0).
  SetVector(ScaleAndOffset(name), {place.x, place.y, offset.x, offset.y});
}

void Material::SetTextureScale(std::string_view name, Vector2 scale) {
  const Vector4 place = PlaceOf(name);
  SetVector(ScaleAndOffset(name), {scale.x, scale.y, place.z, place.w});
}

Vector2 Material::GetTextureOffset(std::string_view name) const { return {PlaceOf(name).z, PlaceOf(name).w}; }
Vector2 Material::GetTextureScale(std::string_view name) const { return {PlaceOf(name).x, PlaceOf(name).y}; }

void Material::DisableKeyword(std::string_view keyword) {
  // The search comes first because std::set can erase by a string_view key only from C++23 on.
  if (auto found = keywords.find(keyword); found != keywords.end()) keywords.erase(found);
}

void Material::SetShaderPassEnabled(std::string_view tag, bool enabled) {
  if (enabled) disabledPasses.erase(ToLower(tag));
  else disabledPasses.insert(ToLower(tag));
}

bool Material::GetShaderPassEnabled(std::string_view tag) const {
  // The first test saves making a lower-case copy of the tag when nothing is disabled.
  return disabledPasses.empty() || !disabledPasses.contains(ToLower(tag));
}

// The result may point into the shader's property, so it must not be kept beyond the shader. It is
// null when neither side knows the id.
const PropertyValue* Material::Find(PropertyId id) const {
  if (const PropertyValue* own = FindOwn(id)) return own;
  const Shader::Property* property = shader ? shader->FindProperty(id) : nullptr;
  return property != nullptr ? &property->standard : nullptr;
}

}  // namespace zarn
