#pragma once

#include "app/hud/adapt/adapt_param.h"
#include "engine/core/list.h"

namespace zarn {

// Follows the shape of the battle's picture, or of a rectangle: a number from 0, for narrow ones, to 1.
class AdaptScreenBase : public Component {
 public:
  Ptr<RectTransform> AspectDependOn;  // none: the picture of the battle
  float MinAspectRatio = 1.2f, MaxAspectRatio = 2.333f;

  PROPERTY bool DependOnBattleCam() const { return !AspectDependOn; }
  virtual bool Refresh(bool force);  // false when nothing has changed
  void forceRefresh() { Refresh(true); }

  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;
  HIDDEN void OnParentChanged() override;
  HIDDEN void OnChildrenChanged() override;

 protected:
  virtual void OnBattleCameraAspectChange(float newRatio);
  virtual void OnUIRootAspectChange();
  float m_lastLerp = -1;

 private:
  float GetLerp() const;
  float getLerp(float aspect) const;
};

// Moves the battle's camera back, and up.
class AdaptScreenCam : public AdaptScreenBase {
 public:
  bool EnableZScale = false;
  Ref<AdaptParamWithCurve> ZScale = MakeRef<AdaptParamWithCurve>();
  bool EnableYRelative = false;
  Ref<AdaptParamWithCurve> YRelative = MakeRef<AdaptParamWithCurve>();

  bool Refresh(bool force) override;
  void Reset();

  HIDDEN void OnDisable() override;
};

// Writes any values.
class AdaptScreenParams : public AdaptScreenBase {
 public:
  List<Ref<AdaptParam>> Params;  // what has no target takes its component beside this

  bool Refresh(bool force) override;
  void setSelf();

  HIDDEN void Awake() override { setSelf(); }
};

// Moves an object.
class AdaptScreenPos : public AdaptScreenBase {
 public:
  Ptr<Transform> Target;
  bool ChangeLocalPosition = false;  // otherwise its place in the world
  bool EnableX = false, EnableY = false, EnableZ = false;
  Vector3 MinPos, MaxPos;

  bool Refresh(bool force) override;
  void setSelf() { Target = &transform(); }
};

}  // namespace zarn
