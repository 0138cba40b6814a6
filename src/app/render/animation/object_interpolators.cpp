/*
 * Tells the interpolators of transforms, cameras and canvas groups how to read and write the one
 * value they animate. The transform kinds are relative: `Combine` joins a reference value with the
 * animated one, and `identity` is the value that leaves the reference as it is. The camera and
 * canvas group kinds define neither and just pass their value through.
 */
#include "app/render/animation/object_interpolators.h"

#include "app/render/animation/interpolator_property.h"
#include "engine/gfx/camera.h"
#include "engine/scene/game_object.h"
#include "engine/ui/canvas_group.h"

namespace zarn::Moxa::VFXInterpolator {

namespace {

struct Offset : PropertyAccess<Transform> {
  static constexpr bool isRelative = true;
  static Vector3 identity() { return {}; }
  // A reference of (1, 2, 3) with an offset of (0, 5, 0) gives (1, 7, 3).
  static Vector3 Combine(Vector3 reference, Vector3 offset) { return reference + offset; }
};

}  // namespace

template <> struct PropertyOf<TransformPositionInterpolator> : Offset {
  static Vector3 Read(Transform& target, const InterpolatorBase&) { return target.localPosition(); }
  static void Write(Transform& target, const InterpolatorBase&, Vector3 value) { target.SetLocalPosition(value); }
};

// Euler angles are added axis by axis and not wrapped here: 350 with an offset of 20 combines to
// 370.
template <> struct PropertyOf<TransformRotationInterpolator> : Offset {
  static Vector3 Read(Transform& target, const InterpolatorBase&) { return target.localEulerAngles(); }
  static void Write(Transform& target, const InterpolatorBase&, Vector3 value) { target.SetLocalEulerAngles(value); }
};

template <> struct PropertyOf<TransformScaleInterpolator> : PropertyAccess<Transform> {
  static constexpr bool isRelative = true;
  static Vector3 identity() { return {1, 1, 1}; }
  // Scale multiplies, so its neutral value is 1 and not 0: a reference of (2, 2, 2) with a factor
  // of (1, 0.5, 1) gives (2, 1, 2).
  static Vector3 Combine(Vector3 reference, Vector3 factor) { return reference * factor; }
  static Vector3 Read(Transform& target, const InterpolatorBase&) { return target.localScale(); }
  static void Write(Transform& target, const InterpolatorBase&, Vector3 value) { target.SetLocalScale(value); }
};

template <> struct PropertyOf<CameraFovInterpolator> : PropertyAccess<Camera> {
  static float Read(Camera& target, const InterpolatorBase&) { return target.fieldOfView; }
  static void Write(Camera& target, const InterpolatorBase&, float value) { target.fieldOfView = value; }
};

template <> struct PropertyOf<CanvasGroupAlphaInterpolator> : PropertyAccess<CanvasGroup> {
  static float Read(CanvasGroup& target, const InterpolatorBase&) { return target.alpha(); }
  static void Write(CanvasGroup& target, const InterpolatorBase&, float value) { target.SetAlpha(value); }
};

// These come last, because a specialization of `PropertyOf` has to be declared before any use that
// would instantiate it.
template struct KindRuns<TransformPositionInterpolator>;
template struct KindRuns<TransformScaleInterpolator>;
template struct KindRuns<TransformRotationInterpolator>;
template struct KindRuns<CameraFovInterpolator>;
template struct KindRuns<CanvasGroupAlphaInterpolator>;

}  // namespace zarn::Moxa::VFXInterpolator
