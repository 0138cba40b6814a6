/*
 * Enables a blur component and animates its BlurStack while the effect runs. Awake has to come
 * first: it finds the component and, if BlurPostprocess is set, gives it a stack. Restart does
 * nothing without both.
 */
#include "app/vfx/screen/vfx_scene_blur.h"

namespace zarn::Moxa::VFX {

void VFXSceneBlur::Awake() {
  if (!BlurPlayer) BlurPlayer = GetComponent<SceneBlur>();
  if (BlurPlayer && BlurPostprocess) BlurPlayer->BlurStack = MakeRef<QuickBlur>(*BlurPostprocess);
}

void VFXSceneBlur::Restart(Ptr<IEffectContext>) {
  if (!BlurPlayer || !BlurPlayer->BlurStack) return;
  BlurPlayer->SetEnabled(true);
  _interpolatorSet.Init(BlurPlayer->BlurStack, ReflectionInterpolators);
  _interpolatorSet.SetTimeScale(m_timeScale);
  _interpolatorSet.Restart();
}

void VFXSceneBlur::Stop() {
  _interpolatorSet.Stop();
  if (BlurPlayer) BlurPlayer->SetEnabled(false);
}

}  // namespace zarn::Moxa::VFX
