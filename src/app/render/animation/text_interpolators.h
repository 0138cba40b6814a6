/*
 * Declares the interpolators for a text's colour, font size, character spacing and underlay. Each
 * passes itself to InterpolatorKind with its value type and the Runetext target; unlike the field
 * interpolators they carry no field name, as the class itself decides which property moves.
 */
#pragma once

#include "app/render/animation/interpolator_kind.h"

namespace zarn::Moxa::VFXInterpolator {

// Of a MeshText.
class RunetextColorInterpolator final
    : public InterpolatorKind<RunetextColorInterpolator, WholeValueInterpolator<Color>, InterpolatorTargetType::Runetext> {};
class RunetextFontSizeInterpolator final
    : public InterpolatorKind<RunetextFontSizeInterpolator, WholeValueInterpolator<float>,
                              InterpolatorTargetType::Runetext> {};
class RunetextSpacingCharInterpolator final
    : public InterpolatorKind<RunetextSpacingCharInterpolator, WholeValueInterpolator<float>,
                              InterpolatorTargetType::Runetext> {};
// The colour is treated as one value, not by channel as in ReflectionColorInterpolator.
class RunetextUnderlayColorInterpolator final
    : public InterpolatorKind<RunetextUnderlayColorInterpolator, WholeValueInterpolator<Color>,
                              InterpolatorTargetType::Runetext> {};
class RunetextUnderlayDilateInterpolator final
    : public InterpolatorKind<RunetextUnderlayDilateInterpolator, WholeValueInterpolator<float>,
                              InterpolatorTargetType::Runetext> {};
class RunetextUnderlaySoftnessInterpolator final
    : public InterpolatorKind<RunetextUnderlaySoftnessInterpolator, WholeValueInterpolator<float>,
                              InterpolatorTargetType::Runetext> {};

}  // namespace zarn::Moxa::VFXInterpolator
