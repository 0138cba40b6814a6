/*
 * Describes what a film's effect track is made of: clips that list effects with their placement,
 * and a component that keeps a play state for each effect. A clip's `mode` is filled from its
 * author's choice when the copy for a run is made. The component is addressed by clip number,
 * while its states share one ordered map under a number built from clip and effect.
 */
#pragma once

#include <string>

#include "app/cinema/tracks/track_clips.h"
#include "app/vfx/layer_info.h"
#include "app/vfx/playing_effect.h"
#include "engine/core/ordered_map.h"

// Effects of films
namespace zarn::CustomTimeline {

class TLEffectElement : public Object {
 public:
  std::string name;
  Vector3 localPosition, localRotation, localScale{1, 1, 1};
  bool dontStop = false;
  LayerHelper::ESortingLayer sortingLayer = LayerHelper::ESortingLayer::Default;
  bool keepWhenOutClipTime = false;  // it plays on by itself
};

class TLEffectBehaviour : public TLBehaviour {
 public:
  // More would run into the numbers of the next clip; see EffectPlayState::Index.
  List<Ref<TLEffectElement>> effects;  // ten at most
  UNSAVED ClipCaps mode = ClipCaps::None;
  UNSAVED int32_t index = 0;
};

class TLEffectClip : public TLClipWithCaps<TLEffectBehaviour> {};

class TLEffectTrack : public TimelineTrack {
 public:
  PROPERTY const Type* outputKind() const override;
  HIDDEN Ref<TimelineMixer> CreateMixer(TimelineDirector& director) override;
};

// Plays them on an actor, or where it is told to.
class TLEffectData : public Component {
 public:
  class EffectPlayState : public Object {
   public:
    int32_t ClipIndex = 0, EffectIndex = 0;
    Ref<EffectPlayParamEx> Param;
    HIDDEN PlayingEffect Hub;
    bool keepWhenOutClipTime = false;

    // Effect 3 of clip 2 gives 23. EffectIndex has to stay from 0 to 9: a 10 in clip 2 would give
    // 30, which is effect 0 of clip 3.
    PROPERTY int32_t Index() const { return EffectIndex + ClipIndex * 10; }
  };

  Ptr<Transform> m_target;
  UNSAVED OrderedMap<int32_t, Ref<EffectPlayState>> m_effect2State;  // by their index

  PROPERTY Ptr<Transform> Target();
  void SetTarget(Ptr<Transform> target) { m_target = target; }
  void SetEffectDatas(int32_t clipIndex, const List<Ref<TLEffectElement>>& effects);
  void Play(int32_t clipIndex);
  void Stop(int32_t clipIndex);

 private:
  List<Ref<EffectPlayState>> StatesOf(int32_t clipIndex) const;
};

}  // namespace zarn::CustomTimeline
