/*
 * Tweens the vertical offset of a material's mask texture over 0.3 seconds. An in move records its
 * progress in curVal, and an out move starts from there. Starting either one kills both tweens, so
 * that two never write the offset at the same time.
 */
#include "app/vfx/screen/change_mask_tex_st.h"

namespace zarn::Moxa::VFX {

namespace {

void KillTween(Ref<Tween>& tween) {
  if (tween) tween->Kill();
  tween = nullptr;
}

}  // namespace

void ChangeMaskTexST::Show(float offset) {
  if (render) render->material()->SetTextureOffset("_MaskTex", {0, offset});
}

Ref<Tween> ChangeMaskTexST::Move(float from, float to, const AnimationCurve& curve, bool isKept) {
  constexpr float seconds = 0.3f;
  const Tweens::Setter<float> set(this, [this, isKept](float value) {
    Show(value);
    if (isKept) curVal = value;
  });
  const Ref<Tween> tween = Tweens::AnimateFloat([from] { return from; }, set, to, seconds);
  tween->SetEaseCurve(curve);
  return tween;
}

void ChangeMaskTexST::SetInMove(float startVal, float endVal) {
  curVal = 1;
  if (!render || startVal == endVal) return;
  KillTween(InTween);
  KillTween(OutTween);
  InTween = Move(startVal, endVal, InCurve, true);
}

void ChangeMaskTexST::SetOutMove(float endVal) {
  if (!render || curVal == endVal) return;
  KillTween(InTween);
  KillTween(OutTween);
  // An out move that interrupts an in move at 0.4 goes on from 0.4, so the mask doesn't jump.
  OutTween = Move(curVal, endVal, OutCurve, false);
}

void ChangeMaskTexST::OnDisable() {
  KillTween(InTween);
  KillTween(OutTween);
  Show(1);
}

}  // namespace zarn::Moxa::VFX
