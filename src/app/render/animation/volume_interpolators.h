/*
 * Declares the interpolators that move a parameter inside a VolumeComponent. They take the field
 * name from FieldSettings like the reflection interpolators, but have another target type and move
 * the colour as a whole value. The three float kinds are bound to the same property code, which
 * looks for a FloatParameter, so each of them accepts a field of any type derived from it.
 */
#pragma once

#include "app/render/animation/reflection_interpolators.h"
#include "app/render/animation/volume_component.h"

namespace zarn::Moxa::VFXInterpolator {

// Of a parameter of a VolumeComponent, by the name of the field that holds it. The parameter's own bounds hold.
class VolumeComponentClampedFloatParameterInterpolator final
    : public InterpolatorKind<VolumeComponentClampedFloatParameterInterpolator, FieldSettings<WholeValueInterpolator<float>>,
                              InterpolatorTargetType::VolumeComponent> {};
class VolumeComponentMinFloatParameterInterpolator final
    : public InterpolatorKind<VolumeComponentMinFloatParameterInterpolator, FieldSettings<WholeValueInterpolator<float>>,
                              InterpolatorTargetType::VolumeComponent> {};
class VolumeComponentMaxFloatParameterInterpolator final
    : public InterpolatorKind<VolumeComponentMaxFloatParameterInterpolator, FieldSettings<WholeValueInterpolator<float>>,
                              InterpolatorTargetType::VolumeComponent> {};
class VolumeComponentColorParameterInterpolator final
    : public InterpolatorKind<VolumeComponentColorParameterInterpolator, FieldSettings<WholeValueInterpolator<Color>>,
                              InterpolatorTargetType::VolumeComponent> {};

}  // namespace zarn::Moxa::VFXInterpolator
