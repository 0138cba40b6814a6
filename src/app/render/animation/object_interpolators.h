#pragma once

#include "app/render/animation/interpolator_kind.h"

namespace zarn::Moxa::VFXInterpolator {

// Of a Transform. Values are relative to where it stands when nothing moves it: added to its place and to its
// angles, multiplied with its scale.
class TransformPositionInterpolator final
    : public InterpolatorKind<TransformPositionInterpolator, ChannelInterpolator<Vector3>,
                              InterpolatorTargetType::Transform> {};
class TransformScaleInterpolator final
    : public InterpolatorKind<TransformScaleInterpolator, ChannelInterpolator<Vector3>, InterpolatorTargetType::Transform> {
};
class TransformRotationInterpolator final
    : public InterpolatorKind<TransformRotationInterpolator, ChannelInterpolator<Vector3>,
                              InterpolatorTargetType::Transform> {};

// Of a Camera, in degrees.
class CameraFovInterpolator final
    : public InterpolatorKind<CameraFovInterpolator, WholeValueInterpolator<float>, InterpolatorTargetType::Camera> {};
// Of a CanvasGroup.
class CanvasGroupAlphaInterpolator final
    : public InterpolatorKind<CanvasGroupAlphaInterpolator, WholeValueInterpolator<float>,
                              InterpolatorTargetType::CanvasGroup> {};

}  // namespace zarn::Moxa::VFXInterpolator
