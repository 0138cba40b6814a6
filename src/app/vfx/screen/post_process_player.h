#pragma once

#include "app/render/postprocess/post_process_stack.h"
#include "app/vfx/interpolator_extend.h"
#include "app/vfx/vfx_effect_base.h"

namespace zarn::Moxa::VFX {

// Plays an effect over the whole picture: the one with its tag in the battle camera's stack, or in the current one.
class PostProcessPlayer : public VFXEffectBase {
 public:
  std::string m_tag;
  std::string TrackTag;  // players with different ones animate the same effect side by side
  int32_t Priority = 0;
  InterpolatorList ReflectionInterpolators;

  PROPERTY float Duration() const override { return InterpolatorExtend::GetDuration(ReflectionInterpolators); }
  void Restart(Ptr<IEffectContext> context) override;
  void Stop() override;
  void Pause(bool pause) override { _interpolatorSet->Pause(pause); }
  void Kill() override { Stop(); }
  void UpdateTimeScale() override { _interpolatorSet->SetTimeScale(m_timeScale); }
  static Ref<VFXInterpolator::InterpolatorBase> CustomAddFunction();

 private:
  void FindEntry();
  void Complete();

  Ref<PostProcessEntry> _postProcessEntry;
  Ptr<PostProcessStack> _stack;
  const Ref<VFXInterpolator::InterpolatorSet> _interpolatorSet = MakeRef<VFXInterpolator::InterpolatorSet>();
  const Delegate<void()> _onComplete{this, &PostProcessPlayer::Complete};
};

}  // namespace zarn::Moxa::VFX
