/*
 * Lets the float, color, vector and texture interpolators read and write a property of a material.
 * `Begin` turns the property name into an id and switches the keywords for the run, `Read` and
 * `Write` then work by that id, and `End` gives the keywords back through the shared count of
 * users. `Begin` therefore has to come before the others.
 */
#include "app/render/animation/material_interpolators.h"

#include "app/render/animation/interpolator_property.h"

namespace zarn::Moxa::VFXInterpolator {

namespace {

using Extensions = MaterialInterpolatorExtensions;

// Of a material, by its name. While a run lasts its keywords are switched.
template <class Kind> struct MaterialProperty : PropertyAccess<Material> {
  using Value = typename Kind::Value;

  PropertyId id = PropertyId::None;
  VariantKey variant;

  static std::string_view Name(const Kind& settings) { return settings.propName; }
  Value Read(const Material& material, const Kind&) const {
    // Left unset here, because each `SafeGet` function assigns it even when the property is
    // missing. Their result can be dropped for the same reason.
    Value value;
    if constexpr (std::same_as<Value, float>) Extensions::SafeGetFloat(material, id, value);
    else if constexpr (std::same_as<Value, Color>) Extensions::SafeGetColor(material, id, value);
    else if constexpr (std::same_as<Value, Vector4>) Extensions::SafeGetVector4(material, id, value);
    else Extensions::SafeGetTexture(material, id, value);
    return value;
  }
  void Write(Material& material, const Kind&, const Value& value) const {
    // The setters that take an id don't test it, so an empty name is stopped here.
    if (id == PropertyId::None) return;
    if constexpr (std::same_as<Value, float>) Extensions::SafeSetFloat(material, id, value);
    else if constexpr (std::same_as<Value, Color>) Extensions::SafeSetColor(material, id, value);
    else if constexpr (std::same_as<Value, Vector4>) Extensions::SafeSetVector4(material, id, value);
    else Extensions::SafeSetTexture(material, id, value);
  }
  void Begin(Material& material, const Kind& settings) {
    id = settings.propName.empty() ? PropertyId::None : PropertyToID(settings.propName);
    // Without toggles a fresh `variant` stays at instance id 0, which `IsValid` rejects, so `End`
    // has nothing to undo.
    if (settings.toggles.empty()) return;
    variant = VariantKey(material.InstanceId(), settings.toggles);
    Extensions::EnableKeywordRefCount(material, variant);
  }
  void End(const Ptr<Material>& material) {
    if (!material || !variant.IsValid()) return;
    try {
      Extensions::DisableKeywordRefCount(*material, variant);
    } catch (...) {
      InterpolatorBase::Error(DescribeCurrentError());  // somebody has forgotten all keywords meanwhile
    }
  }
};

}  // namespace

// A specialization must be declared before the first use that would instantiate it, so these stand
// ahead of the `KindRuns` lines.
template <> struct PropertyOf<MaterialFloatInterpolator> : MaterialProperty<MaterialFloatInterpolator> {};
template <> struct PropertyOf<MaterialColorInterpolator> : MaterialProperty<MaterialColorInterpolator> {};
template <> struct PropertyOf<MaterialVector4Interpolator> : MaterialProperty<MaterialVector4Interpolator> {};
template <> struct PropertyOf<MaterialTextureInterpolator> : MaterialProperty<MaterialTextureInterpolator> {};

template struct KindRuns<MaterialFloatInterpolator>;
template struct KindRuns<MaterialColorInterpolator>;
template struct KindRuns<MaterialVector4Interpolator>;
template struct KindRuns<MaterialTextureInterpolator>;

}  // namespace zarn::Moxa::VFXInterpolator
