/*
 * Declares the interpolators that move a field chosen by name, one for each supported value type.
 * FieldSettings adds the name to whatever settings class it is given, and InterpolatorKind
 * receives the finished class, its settings and the target type. The float moves as a whole value,
 * while the colour and the vectors use the channel settings.
 */
#pragma once

#include "app/render/animation/interpolator_kind.h"

namespace zarn::Moxa::VFXInterpolator {

// Of a public field of any object, by its name. Without such a field nothing moves.
template <class Settings> class FieldSettings : public Settings {
 public:
  // Looked up in the target's type at run time, so the compiler can't notice a wrong name.
  std::string fieldName;
};

class ReflectionFloatInterpolator final
    : public InterpolatorKind<ReflectionFloatInterpolator, FieldSettings<WholeValueInterpolator<float>>,
                              InterpolatorTargetType::Reflection> {};
class ReflectionColorInterpolator final
    : public InterpolatorKind<ReflectionColorInterpolator, FieldSettings<ChannelInterpolator<Color>>,
                              InterpolatorTargetType::Reflection> {};
class ReflectionVector2Interpolator final
    : public InterpolatorKind<ReflectionVector2Interpolator, FieldSettings<ChannelInterpolator<Vector2>>,
                              InterpolatorTargetType::Reflection> {};
class ReflectionVector3Interpolator final
    : public InterpolatorKind<ReflectionVector3Interpolator, FieldSettings<ChannelInterpolator<Vector3>>,
                              InterpolatorTargetType::Reflection> {};
class ReflectionVector4Interpolator final
    : public InterpolatorKind<ReflectionVector4Interpolator, FieldSettings<ChannelInterpolator<Vector4>>,
                              InterpolatorTargetType::Reflection> {};

}  // namespace zarn::Moxa::VFXInterpolator
