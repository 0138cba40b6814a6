/*
 * Turns a number for the screen's shape into a value between two ends and writes it into a
 * component. SetValue filters out repeated numbers, Evaluate interpolates, and the Apply functions
 * each write one property of their target. The variant with a curve bends the number first and
 * otherwise works the same way.
 */
#include "app/hud/adapt/adapt_param.h"

#include <algorithm>

#include "app/battle/map/map_data.h"
#include "app/render/animation/comparer.h"
#include "engine/core/type.h"
#include "engine/ui/layout/layout_element.h"
#include "engine/ui/layout/line_layout_group.h"
#include "framework/extension/rect_ui_extension.h"

namespace zarn {

using Moxa::VFXInterpolator::Comparer;
using Moxa::RectUIExtension;

bool AdaptParam::IsNew(float lerp, bool force) {
  // Compared with the last number accepted, not the last one offered, so small changes can add up
  // until they count. With force the comparison is skipped, but the number is still remembered.
  if (!force && Comparer::Approximately(lerp, m_lerp)) return false;
  m_lerp = lerp;
  return true;
}

void AdaptParam::Evaluate(float weight) {
  // A range of 100 to 300 gives 150 at weight 0.25, and 300 at 1.5 because the weight is clamped.
  // The range may also run downwards: 300 to 100 gives 250 at 0.25.
  m_currentValue = ValueRange.x + std::clamp(weight, 0.0f, 1.0f) * (ValueRange.y - ValueRange.x);
}

void AdaptParam::SetValue(float lerp, bool force) {
  if (IsNew(lerp, force)) Evaluate(lerp);
}

void AdaptParamWithCurve::SetValue(float lerp, bool force) {
  // The test uses the number before the curve, the value the one after it. A curve that overshoots
  // to 1.2 is cut to 1 by Evaluate.
  if (IsNew(lerp, force)) Evaluate(Curve.Evaluate(lerp));
}

std::string AdaptParam::getName() const {
  const std::string name(TypeOf(*this)->Name());
  // Keeps what follows the last underscore: AdaptParam_LayoutGroupSpace becomes LayoutGroupSpace.
  // Without an underscore rfind gives npos, which wraps to 0 when 1 is added, so the whole name
  // stays.
  return name.substr(name.rfind('_') + 1);
}

void AdaptParam_MapDataZAbsolute::Apply(MapData& target, float value) {
  target.CameraParam->ZAbsolute.Value = value;
  // Called after the field has changed, so that the map takes over the new camera value.
  // CameraParam must be set by then.
  target.ForceSetCameraMapParam();
}
void AdaptParam_MapDataYOffsetSolid::Apply(MapData& target, float value) {
  target.CameraParam->YOffsetSolid.Value = value;
  target.ForceSetCameraMapParam();
}
void AdaptParam_LayoutElementPreferredWidth::Apply(LayoutElement& target, float value) { target.SetPreferredWidth(value); }
void AdaptParam_LayoutElementFlexibleWith::Apply(LayoutElement& target, float value) { target.SetFlexibleWidth(value); }
void AdaptParam_LayoutElementFlexibleHeight::Apply(LayoutElement& target, float value) { target.SetFlexibleHeight(value); }
void AdaptParam_LayoutGroupSpace::Apply(HorizontalOrVerticalLayoutGroup& target, float value) { target.SetSpacing(value); }
void AdaptParam_RectTransformWidth::Apply(RectTransform& target, float value) { RectUIExtension::SetWidth(target, value); }
void AdaptParam_RectTransformHeight::Apply(RectTransform& target, float value) { RectUIExtension::SetHeight(target, value); }
void AdaptParam_RectTransformLeft::Apply(RectTransform& target, float value) { RectUIExtension::SetLeft(target, value); }
void AdaptParam_RectTransformRight::Apply(RectTransform& target, float value) { RectUIExtension::SetRight(target, value); }
void AdaptParam_RectTransformTop::Apply(RectTransform& target, float value) { RectUIExtension::SetTop(target, value); }
void AdaptParam_RectTransformAnchorPosX::Apply(RectTransform& target, float value) {
  RectUIExtension::SetAnchoredPosX(target, value);
}
void AdaptParam_RectTransformAnchorPosY::Apply(RectTransform& target, float value) {
  RectUIExtension::SetAnchoredPosY(target, value);
}
void AdaptParam_TransformLocalPosX::Apply(Transform& target, float value) {
  // The position is written as a whole, so the other two axes are read first and passed back as
  // they were.
  const Vector3 place = target.localPosition();
  target.SetLocalPosition({value, place.y, place.z});
}
void AdaptParam_TransformLocalPosY::Apply(Transform& target, float value) {
  const Vector3 place = target.localPosition();
  target.SetLocalPosition({place.x, value, place.z});
}
void AdaptParam_TransformLocalScale::Apply(Transform& target, float value) {
  // Avoids a division by zero, and the field keeps the 1 from then on. With a value of 2 and an
  // aspect of 2 the scale becomes 2 wide, 1 high and 1 deep.
  if (FixAspect == 0) FixAspect = 1;
  target.SetLocalScale({value, value / FixAspect, 1});
}

}  // namespace zarn
