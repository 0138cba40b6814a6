/*
 * Sweeps the bookkeeping that interpolators keep in static maps, which would otherwise grow with
 * the targets that were animated. One list of kinds drives the sweep, and the full reset adds the
 * keyword counts of materials.
 */
#include "app/render/animation/interpolator_cleaner.h"

#include "app/render/animation/material_interpolators.h"
#include "app/render/animation/object_interpolators.h"
#include "app/render/animation/text_interpolators.h"
#include "app/render/animation/volume_interpolators.h"

namespace zarn::Moxa::VFXInterpolator {

namespace {

template <class... Kinds> void Clear() { (Kinds::ClearReferenceCounterMap(), ...); }

}  // namespace

void InterpolatorCleaner::ClearReferenceCounterMap() {
  // Each kind has a map of its own, so a new kind must be listed here or this sweep passes over
  // its dead targets.
  Clear<CameraFovInterpolator, CanvasGroupAlphaInterpolator, MaterialFloatInterpolator, MaterialColorInterpolator,
        MaterialVector4Interpolator, MaterialTextureInterpolator, ReflectionFloatInterpolator, ReflectionColorInterpolator,
        ReflectionVector2Interpolator, ReflectionVector3Interpolator, ReflectionVector4Interpolator,
        RunetextColorInterpolator, RunetextFontSizeInterpolator, RunetextSpacingCharInterpolator,
        RunetextUnderlayColorInterpolator, RunetextUnderlayDilateInterpolator, RunetextUnderlaySoftnessInterpolator,
        TransformPositionInterpolator, TransformScaleInterpolator, TransformRotationInterpolator,
        VolumeComponentClampedFloatParameterInterpolator, VolumeComponentMinFloatParameterInterpolator,
        VolumeComponentMaxFloatParameterInterpolator, VolumeComponentColorParameterInterpolator>();
}

void InterpolatorCleaner::ResetAll() {
  // Keyword counts go whatever their material, while reference counters of living targets stay.
  MaterialInterpolatorExtensions::KeywordRefCount().clear();
  ClearReferenceCounterMap();
}

}  // namespace zarn::Moxa::VFXInterpolator
