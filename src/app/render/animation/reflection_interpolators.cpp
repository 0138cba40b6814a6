/*
 * Reads and writes an interpolated value in a field that is found by name at run time.
 * FieldProperty looks the field up through the target's type and keeps its address;
 * ReflectedProperty uses that address as a plain value, while VolumeProperty goes through the
 * parameter object that the field holds. A missing or unsuitable field reads as a zero or clear
 * value and ignores writes. The macro near the end binds each interpolator kind to one of the two
 * and instantiates its KindRuns.
 */
#include "app/render/animation/reflection_interpolators.h"

#include "app/render/animation/interpolator_property.h"
#include "app/render/animation/volume_interpolators.h"
#include "engine/core/converters.h"

namespace zarn::Moxa::VFXInterpolator {

namespace {

// A public field of any object. One of another type is named once and then counts as missing.
template <class Kind, class T = NamedObject> struct FieldProperty : PropertyAccess<T> {
  // Once found, the address is returned without looking at the target again, so one instance has
  // to stay with one target and one field name.
  void* place = nullptr;
  bool isRefused = false;

  static std::string_view Name(const Kind& settings) { return settings.fieldName; }

  // The field as one of these; null when there is none.
  template <class V> V* Find(T& target, const Kind& settings) {
    if (place == nullptr && !isRefused) place = FindPlace(target, settings, valueType<V>);
    return static_cast<V*>(place);
  }

 private:
  void* FindPlace(T& target, const Kind& settings, const ValueType& wanted) {
    const Type* own = TypeOf(target);
    const Type::FoundField found = own != nullptr ? own->FindField(settings.fieldName) : Type::FoundField();
    // These cases return null without setting isRefused, so the lookup is made again at the next
    // call and no error is reported.
    if (!found || found.field->IsProperty() || found.field->isStatic) return nullptr;
    // The field may belong to a base class, so the target is cast to the owner before the field's
    // place in it is taken.
    void* field = found.field->In(own->Cast(own->operations.fromObject(&target), *found.owner));
    // A record also fits when its class derives from the wanted one: a MinFloatParameter field
    // serves as a FloatParameter, and Cast yields the address of that base part.
    if (const Type* record = wanted.Class(); record != nullptr && found.field->type->kind == ValueType::Kind::Record) {
      if (const Type* held = found.field->type->Class(); held != nullptr && held->Is(*record))
        return held->Cast(field, *record);
    } else if (found.field->type->kind == wanted.kind && !found.field->isReadOnly) {
      return field;
    }
    isRefused = true;
    InterpolatorBase::Error(
        Format("{0}.{1} is {2}, not {3}", own->Name(), settings.fieldName, found.field->type->name, wanted.name));
    return nullptr;
  }
};

template <class Kind> struct ReflectedProperty : FieldProperty<Kind> {
  using Value = typename Kind::Value;

  Value Read(NamedObject& target, const Kind& settings) {
    const Value* field = this->template Find<Value>(target, settings);
    return field != nullptr ? *field : ZeroValue<Value>();
  }
  void Write(NamedObject& target, const Kind& settings, const Value& value) {
    if (Value* field = this->template Find<Value>(target, settings)) *field = value;
  }
};

template <class Kind> struct VolumeProperty : FieldProperty<Kind, VolumeComponent> {
  using Value = typename Kind::Value;

  Value Read(VolumeComponent& target, const Kind& settings) {
    if constexpr (std::same_as<Value, float>) {
      const auto* parameter = this->template Find<FloatParameter>(target, settings);
      return parameter != nullptr ? parameter->value() : 0;
    } else {
      const auto* parameter = this->template Find<ColorParameter>(target, settings);
      return parameter != nullptr ? parameter->value : Color::Clear();
    }
  }
  void Write(VolumeComponent& target, const Kind& settings, const Value& value) {
    if constexpr (std::same_as<Value, float>) {
      if (auto* parameter = this->template Find<FloatParameter>(target, settings)) parameter->SetValue(value);
    } else {
      if (auto* parameter = this->template Find<ColorParameter>(target, settings)) parameter->value = value;
    }
  }
};

}  // namespace

// A specialization must be declared before anything instantiates it, so PropertyOf comes ahead of
// KindRuns.
#define KINDS_OF(Property, Kind) \
  template <> struct PropertyOf<Kind> : Property<Kind> {}; \
  template struct KindRuns<Kind>

KINDS_OF(ReflectedProperty, ReflectionFloatInterpolator);
KINDS_OF(ReflectedProperty, ReflectionColorInterpolator);
KINDS_OF(ReflectedProperty, ReflectionVector2Interpolator);
KINDS_OF(ReflectedProperty, ReflectionVector3Interpolator);
KINDS_OF(ReflectedProperty, ReflectionVector4Interpolator);
KINDS_OF(VolumeProperty, VolumeComponentClampedFloatParameterInterpolator);
KINDS_OF(VolumeProperty, VolumeComponentMinFloatParameterInterpolator);
KINDS_OF(VolumeProperty, VolumeComponentMaxFloatParameterInterpolator);
KINDS_OF(VolumeProperty, VolumeComponentColorParameterInterpolator);

#undef KINDS_OF

}  // namespace zarn::Moxa::VFXInterpolator
