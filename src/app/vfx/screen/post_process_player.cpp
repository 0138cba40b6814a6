/*
 * Runs interpolators on a post-process effect that is found by tag. Restart finds the entry, plays
 * its process, starts the interpolator set and registers it under TrackTag; the completion
 * callback unregisters it. Stop forgets the entry, so the next Restart searches again.
 */
#include "app/vfx/screen/post_process_player.h"

#include "app/render/animation/reflection_interpolators.h"
#include "app/render/pipeline/render_manager.h"

namespace zarn::Moxa::VFX {

void PostProcessPlayer::FindEntry() {
  // An entry is reused only together with the stack it came from; if either is gone, both are
  // looked up anew.
  if (_stack && _postProcessEntry) return;
  const Ptr<Camera> camera = RenderManager::BattleCamera;
  for (const Ptr<PostProcessStack>& stack :
       {camera ? camera->GetComponent<PostProcessStack>() : nullptr, PostProcessStack::Current()}) {
    _stack = stack;
    _postProcessEntry = stack ? stack->FindEntry(m_tag) : nullptr;
    if (_postProcessEntry) return;
  }
  _stack = nullptr;
}

void PostProcessPlayer::Restart(Ptr<IEffectContext> context) {
  FindEntry();
  if (!_postProcessEntry || !_postProcessEntry->Process) return;
  const Ref<PostProcessBase> process = _postProcessEntry->Process;
  process->Play(context ? context->GetTransform() : nullptr);
  for (const auto& interpolator : ReflectionInterpolators) {
    // The player's Priority replaces whatever the interpolators held, before the set is
    // initialised with them.
    if (interpolator) interpolator->priority = Priority;
  }
  _interpolatorSet->Init(process, ReflectionInterpolators);
  _interpolatorSet->SetTimeScale(m_timeScale);
  _interpolatorSet->Restart(_onComplete);
  _postProcessEntry->Register(TrackTag, _interpolatorSet);
}

void PostProcessPlayer::Complete() {
  if (_postProcessEntry) _postProcessEntry->Unregister(TrackTag, _interpolatorSet);
}

void PostProcessPlayer::Stop() {
  _interpolatorSet->Stop();
  // Complete can unregister only through the entry, so this comes after the set has stopped.
  _postProcessEntry = nullptr;
}

Ref<VFXInterpolator::InterpolatorBase> PostProcessPlayer::CustomAddFunction() {
  return MakeRef<VFXInterpolator::ReflectionFloatInterpolator>();
}

}  // namespace zarn::Moxa::VFX
