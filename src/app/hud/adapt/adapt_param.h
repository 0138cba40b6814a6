/*
 * Values that adapt to the shape of the screen, and the components they are written to. A caller
 * gives each one a target with SetTarget and then passes the screen's number to SetValue, which
 * computes the value and hands it to Apply. The macro declares the simple kinds, whose Apply
 * functions are defined in the source file.
 */
#pragma once

#include <string>

#include "app/battle/map/map_data.h"
#include "engine/anim/curve/animation_curve.h"
#include "engine/scene/game_object.h"
#include "engine/ui/layout/layout_element.h"
#include "engine/ui/layout/line_layout_group.h"
#include "engine/ui/rect_transform.h"

namespace zarn {

// A value that depends on the shape of the screen: between two ends, by a number from 0 to 1.
class AdaptParam : public Object {
 public:
  Vector2 ValueRange;  // for 0, and for 1

  PROPERTY float CurrentValue() const { return m_currentValue; }
  virtual void SetValue(float lerp, bool force);
  // Does nothing here, since a plain value has no component; AdaptParamOf overrides it.
  virtual void SetTarget(Ptr<GameObject>, bool /*force*/) {}
  std::string getName() const;

 protected:
  bool IsNew(float lerp, bool force);
  void Evaluate(float weight);

 private:
  float m_currentValue = 0;
  // Lies outside 0 to 1, so the first real number counts as new.
  float m_lerp = -1;
};

class AdaptParamWithCurve : public AdaptParam {
 public:
  // A straight line from 0 to 1, which leaves the number as it is until an author changes it.
  AnimationCurve Curve = AnimationCurve::Linear(0, 0, 1, 1);

  void SetValue(float lerp, bool force) override;
};

// Writes the value into a component.
template <class T> class AdaptParamOf : public AdaptParam {
 public:
  Ptr<T> Target;

  void SetValue(float lerp, bool force) override {
    AdaptParam::SetValue(lerp, force);
    // Written even when the number is not new, so a target set later, or changed by something
    // else, still gets the value at the next call.
    if (Target) Apply(*Target, CurrentValue());
  }
  void SetTarget(Ptr<GameObject> object, bool force) override {
    // A target already set stays unless force is given.
    if (!object || (Target && !force)) return;
    // An object without such a component leaves the old target in place, even with force. Nothing
    // is written until the next SetValue.
    if (const Ptr<T> found = object->GetComponent<T>()) Target = found;
  }

 private:
  virtual void Apply(T& target, float value) = 0;
};

// Each kind says in its name what it writes.
#define ADAPT_PARAM(Kind, T) \
  class AdaptParam_##Kind : public AdaptParamOf<T> { \
    void Apply(T& target, float value) override; \
  }

ADAPT_PARAM(MapDataZAbsolute, MapData);
ADAPT_PARAM(MapDataYOffsetSolid, MapData);
ADAPT_PARAM(LayoutElementPreferredWidth, LayoutElement);
ADAPT_PARAM(LayoutElementFlexibleWith, LayoutElement);
ADAPT_PARAM(LayoutElementFlexibleHeight, LayoutElement);
ADAPT_PARAM(LayoutGroupSpace, HorizontalOrVerticalLayoutGroup);
ADAPT_PARAM(RectTransformWidth, RectTransform);
ADAPT_PARAM(RectTransformHeight, RectTransform);
ADAPT_PARAM(RectTransformLeft, RectTransform);
ADAPT_PARAM(RectTransformRight, RectTransform);
ADAPT_PARAM(RectTransformTop, RectTransform);
ADAPT_PARAM(RectTransformAnchorPosX, RectTransform);
ADAPT_PARAM(RectTransformAnchorPosY, RectTransform);
ADAPT_PARAM(TransformLocalPosX, Transform);
ADAPT_PARAM(TransformLocalPosY, Transform);

#undef ADAPT_PARAM

// Written out without the macro because it has a field of its own.
class AdaptParam_TransformLocalScale : public AdaptParamOf<Transform> {
 public:
  float FixAspect = 1;  // the height is divided by it

 private:
  void Apply(Transform& target, float value) override;
};

}  // namespace zarn
