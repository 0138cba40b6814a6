#pragma once

#include "app/render/pipeline/scene_blur.h"
#include "app/vfx/interpolator_extend.h"
#include "app/vfx/vfx_effect_base.h"

namespace zarn::Moxa::VFX {

// Blurs the scene while its effect plays.
class VFXSceneBlur : public VFXEffectBase {
 public:
  Ref<QuickBlur> BlurPostprocess;  // a copy of it blurs
  InterpolatorList ReflectionInterpolators;
  Ptr<SceneBlur> BlurPlayer;       // the object's own, when there is no other

  void Restart(Ptr<IEffectContext> context) override;
  void Stop() override;
  void Kill() override { Stop(); }
  void Pause(bool pause) override { _interpolatorSet.Pause(pause); }
  void UpdateTimeScale() override { _interpolatorSet.SetTimeScale(m_timeScale); }

  HIDDEN void Awake() override;

 private:
  VFXInterpolator::InterpolatorSet _interpolatorSet;
};

}  // namespace zarn::Moxa::VFX
