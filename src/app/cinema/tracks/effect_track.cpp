/*
 * Plays the visual effects of a film's clips on the bound actor. When a clip is entered, the mixer
 * passes its effects to TLEffectData, which keeps one state for each, and then has them played;
 * leaving the clip stops them. States are found by the clip's index, so the count in Process and
 * the loop in OnGraphStop must number the clips alike.
 */
#include "app/cinema/tracks/effect_track.h"

#include <cmath>

#include "app/battle/actor/view/actor_visual_base.h"
#include "app/vfx/effect_context.h"
#include "app/vfx/vfx_effect_hub.h"
#include "app/vfx/vfx_manager.h"

namespace zarn::CustomTimeline {

using Moxa::VFX::VFXManager;

namespace {

class TLEffectMixBehaviour : public TLMixBehaviour<TLEffectBehaviour> {
 public:
  using TLMixBehaviour::TLMixBehaviour;

  void Process(const Ptr<Object>& bound, std::span<const TimelineInput> inputs) override {
    const auto data = Cast<TLEffectData>(bound);
    if (!data) return;
    last = data;
    // At the very end of the film the last clip may still count as inside. Its effects are stopped
    // there all the same, and none is started.
    const bool isOver = std::abs(Director->time() - Director->duration()) < 1e-6;
    int32_t index = 0;
    ForClips(inputs, [&](TLEffectBehaviour& clip, TimelineClip&, double, bool isInside) {
      clip.index = index++;
      if (isInside && !isOver && !clip.played) {
        clip.played = true;
        // The states must exist before Play, which goes through those of this clip.
        data->SetEffectDatas(clip.index, clip.effects);
        data->Play(clip.index);
      } else if ((!isInside || isOver) && clip.played) {
        data->Stop(clip.index);
        clip.played = false;
      }
    });
  }

  // A film that is stopped early shows no last picture. The next one on this actor has effects of its own.
  void OnGraphStop() override {
    // No bound object is passed here, so the one from the last pass is used; if there was none,
    // nothing is done. The empty list removes all states of a clip, since every index is at least
    // 0.
    for (int32_t i = 0; last && i < Clips.Count(); ++i) {
      last->Stop(i);
      last->SetEffectDatas(i, {});
    }
  }

 private:
  Ptr<TLEffectData> last;
};

}  // namespace

const Type* TLEffectTrack::outputKind() const { return &TypeOf<TLEffectData>(); }

Ref<TimelineMixer> TLEffectTrack::CreateMixer(TimelineDirector& director) {
  for (const Ref<TimelineClip>& clip : clips) {
    const auto effects = Cast<TLEffectClip>(clip);
    if (effects)
      effects->displayName = effects->clipTemplate->effects.empty() ? "" : effects->clipTemplate->effects[0]->name;
  }
  return MakeRef<TLEffectMixBehaviour>(*this, director);
}

// Only a transform that was found is kept. As long as there is none, each call searches again, so
// an actor whose view appears later is still found.
Ptr<Transform> TLEffectData::Target() {
  if (m_target) return m_target;
  const auto context = GetComponentInChildren<Moxa::VFX::IEffectContext>();
  if (context) m_target = context->GetTransform();  // from there they reach the actor's parts
  if (m_target) return m_target;
  if (const auto view = GetComponentInChildren<ActorVisualBase>()) m_target = &view->transform();
  return m_target;
}

// The result is a list of its own, so SetEffectDatas can erase from the map while going through
// it.
List<Ref<TLEffectData::EffectPlayState>> TLEffectData::StatesOf(int32_t clipIndex) const {
  List<Ref<EffectPlayState>> states;
  for (const auto& [index, state] : m_effect2State) {
    if (state->ClipIndex == clipIndex) states.push_back(state);
  }
  return states;
}

void TLEffectData::SetEffectDatas(int32_t clipIndex, const List<Ref<TLEffectElement>>& effects) {
  for (int32_t i = 0; i < effects.Count(); ++i) {
    const TLEffectElement& effect = *effects[static_cast<size_t>(i)];
    // A state that exists already is used again with new parameters. Effect 3 of clip 2 has the
    // key 23.
    Ref<EffectPlayState>& state = m_effect2State[clipIndex * 10 + i];
    if (!state) {
      state = MakeRef<EffectPlayState>();
      state->ClipIndex = clipIndex;
      state->EffectIndex = i;
      state->keepWhenOutClipTime = effect.keepWhenOutClipTime;
    }
    const auto param = state->Param = MakeRef<EffectPlayParamEx>();
    param->name = effect.name;
    param->localPosition = effect.localPosition;
    param->localRotation = effect.localRotation;
    param->localScale = effect.localScale;
    param->dontStop = effect.dontStop;
    param->sortingLayer = effect.sortingLayer;
    param->bind = true;
    param->target = Target();
    param->tag = "timeline";
  }
  // States left from a longer list are removed: if a clip had 3 effects and now has 1, those with
  // index 1 and 2 go.
  for (const Ref<EffectPlayState>& state : StatesOf(clipIndex)) {
    if (state->EffectIndex >= effects.Count()) m_effect2State.erase(state->Index());
  }
}

void TLEffectData::Play(int32_t clipIndex) {
  const auto manager = VFXManager::Instance();
  if (!manager) return;
  for (const Ref<EffectPlayState>& state : StatesOf(clipIndex)) {
    // The actor's view may have been missing when the parameters were made, so the target is
    // looked for once more.
    if (state->Param->bind && !state->Param->target) state->Param->target = Target();
    state->Hub = manager->PlayEffect(*state->Param);
  }
}

void TLEffectData::Stop(int32_t clipIndex) {
  const auto manager = VFXManager::Instance();
  if (!manager) return;
  for (const Ref<EffectPlayState>& state : StatesOf(clipIndex)) {
    // An effect that outlasts its clip is not stopped, but its hub is forgotten too, so a later
    // Stop won't end it either. For the others this makes a second Stop harmless.
    if (state->Hub && !state->keepWhenOutClipTime) manager->StopEffect(state->Hub);
    state->Hub = nullptr;
  }
}

}  // namespace zarn::CustomTimeline
