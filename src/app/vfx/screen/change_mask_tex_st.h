#pragma once

#include "engine/anim/tween/tweens.h"
#include "engine/gfx/renderer.h"

namespace zarn::Moxa::VFX {

// Scrolls the mask over a mesh in and out, as scripts tell it.
class ChangeMaskTexST : public Component {
 public:
  AnimationCurve InCurve, OutCurve;

  void SetInMove(float startVal, float endVal);
  void SetOutMove(float endVal);

  HIDDEN void Awake() override { render = GetComponent<MeshRenderer>(); }
  HIDDEN void OnDisable() override;

 private:
  Ref<Tween> Move(float from, float to, const AnimationCurve& curve, bool isKept);
  void Show(float offset);

  Ptr<MeshRenderer> render;
  Ref<Tween> InTween, OutTween;
  float curVal = 1;
};

}  // namespace zarn::Moxa::VFX
