#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/gfx/color.h"
#include "engine/gfx/texture.h"

namespace zarn {

// The number of a name: one table for properties of materials, global values and temporary targets.
enum class PropertyId : int32_t { None };
PropertyId PropertyToID(std::string_view name);
const std::string& PropertyName(PropertyId id);

using PropertyValue = std::variant<float, Vector4, Matrix4x4, Ref<Texture>>;

// Values for shaders by name. Those of a renderer go before those of its material, these before the global
// ones, and these before the shader's defaults.
class PropertySheet {
 public:
  virtual ~PropertySheet() = default;

  void SetFloat(std::string_view name, float value) { SetFloat(PropertyToID(name), value); }
  void SetInt(std::string_view name, int value) { SetFloat(PropertyToID(name), static_cast<float>(value)); }
  void SetVector(std::string_view name, Vector4 value) { SetVector(PropertyToID(name), value); }
  void SetColor(std::string_view name, Color value) { SetColor(PropertyToID(name), value); }
  void SetTexture(std::string_view name, Ref<Texture> value) { SetTexture(PropertyToID(name), std::move(value)); }
  float GetFloat(std::string_view name) const { return GetFloat(PropertyToID(name)); }
  int GetInt(std::string_view name) const { return static_cast<int>(GetFloat(PropertyToID(name))); }
  Vector4 GetVector(std::string_view name) const { return GetVector(PropertyToID(name)); }
  Color GetColor(std::string_view name) const { return GetColor(PropertyToID(name)); }
  Ref<Texture> GetTexture(std::string_view name) const { return GetTexture(PropertyToID(name)); }
  bool HasProperty(std::string_view name) const { return HasProperty(PropertyToID(name)); }

  HIDDEN void SetFloat(PropertyId id, float value) { Set(id, value); }
  HIDDEN void SetVector(PropertyId id, Vector4 value) { Set(id, value); }
  HIDDEN void SetColor(PropertyId id, Color value) { Set(id, value.ToVector()); }
  HIDDEN void SetMatrix(PropertyId id, const Matrix4x4& value) { Set(id, value); }
  HIDDEN void SetTexture(PropertyId id, Ref<Texture> value) { Set(id, std::move(value)); }
  // Nothing, or a value of another kind, reads as zero or null.
  HIDDEN float GetFloat(PropertyId id) const;
  HIDDEN Vector4 GetVector(PropertyId id) const;
  HIDDEN Color GetColor(PropertyId id) const;
  HIDDEN Matrix4x4 GetMatrix(PropertyId id) const;
  HIDDEN Ref<Texture> GetTexture(PropertyId id) const;
  // True for every value that was set, whether or not a shader knows it.
  HIDDEN bool HasProperty(PropertyId id) const { return Find(id) != nullptr; }

  HIDDEN void Set(PropertyId id, PropertyValue value);
  HIDDEN void Remove(PropertyId id);
  HIDDEN const PropertyValue* FindOwn(PropertyId id) const;
  HIDDEN void TakeValues(const PropertySheet& other);  // over its own
  HIDDEN bool HasSameValues(const PropertySheet& other) const { return values == other.values; }
  HIDDEN bool IsEmpty() const { return values.empty(); }
  void Clear() { values.clear(); }

 protected:
  void CopyValues(const PropertySheet& other) { values = other.values; }
  virtual const PropertyValue* Find(PropertyId id) const { return FindOwn(id); }

 private:
  struct Entry {
    PropertyId id;
    PropertyValue value;
    bool operator==(const Entry& other) const;
  };
  std::vector<Entry> values;  // by id
};

}  // namespace zarn
