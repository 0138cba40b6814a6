#pragma once

#include <string>

#include "app/battle/actor/view/actor_visual_skelda.h"
#include "app/battle/fwd.h"
#include "app/cinema/cinema_control.h"
#include "app/cinema/tracks/track_clips.h"

namespace zarn {
class ActorPreviewControlForTimeline;
}

// Actors play actions and animations in films: those that a film brings along, and those of the battle.
namespace zarn::CustomTimeline {

class TLActorData;

class TLActorBehaviour : public TLBehaviour {
 public:
  std::string name;
  bool isAction = false;          // the name is that of an action, otherwise of an animation
  bool playDefaultAudio = false;  // with the sounds of the action
  bool playWhenPause = false;     // it goes on while the film waits
  double time = -1;
  UNSAVED ClipCaps mode = ClipCaps::None;
  UNSAVED CustomTimeline::Guid Guid;
  UNSAVED Ptr<TLActorData> m_target;
  UNSAVED Ptr<TimelineClip> m_clip;

  PROPERTY bool Loop() const { return (static_cast<int32_t>(mode) & static_cast<int32_t>(ClipCaps::Looping)) != 0; }
  void OnNameChanged() { time = -1; }
  void SetTarget(Ptr<TLActorData> target, Ptr<TimelineClip> clip) { m_target = target, m_clip = clip; }
  void DoStart();
  void DoUpdate(double clipTime);
  void DoStop();
};

class TLActorClip : public TLClipWithTime<TLActorBehaviour> {};

class TLActorTrack : public TimelineTrack {
 public:
  PROPERTY const Type* outputKind() const override;
  HIDDEN Ref<TimelineMixer> CreateMixer(TimelineDirector& director) override;
};

// Shows what the clips say. An actor of the battle rests meanwhile, and goes on where the film has left it.
class TLActorData : public Component, public ICustomTLTrack {
 public:
  Ptr<ActorPreviewControlForTimeline> FixedActor;
  UNSAVED Ptr<ActorBase> Actor;
  UNSAVED ActorVisualSkelda::UpdateOverrideHandle m_updateHandle;
  UNSAVED bool DialoguePause = false;
  UNSAVED Ptr<SonavoxAudioAssist> m_audio;
  UNSAVED Guid TrackGuid;
  UNSAVED Ptr<ActionLogicGroup> m_logicGroup;
  UNSAVED Ptr<GameActionLogic> m_action;
  UNSAVED float m_lastSetTimeFromTL = 0, m_curSetTimeFromTL = 0;
  UNSAVED float m_actualTime = 0;
  UNSAVED Ref<TLActorBehaviour> m_curData;
  UNSAVED float m_animTime = 0;
  UNSAVED bool m_isLoop = false;
  UNSAVED float m_speed = 1;
  UNSAVED std::string m_cacheAction;

  PROPERTY bool IsDynamicBindTarget() const { return static_cast<bool>(Actor); }
  PROPERTY Ptr<ActorVisualBase> Renderer() const;
  PROPERTY Ptr<SonavoxAudioAssist> Audio();
  PROPERTY Ptr<ActionLogicGroup> LogicGroup();
  HIDDEN bool HoldsActor() const;  // the film has taken it out of the battle, where it still is the same

  void Init(bool dynamic, Ptr<TimelineTrack> track) override;
  void UnInit() override;
  void InitFixedActor();
  void InitDynamicActor();
  void SetData(Ref<TLActorBehaviour> behaviour, float speed);
  void SetTimelineTime(float time);
  void Stop(const Guid& guid);
  Ptr<GameActionLogic> FindAction(const std::string& name);
  void SetActorInfo(int32_t id, bool isActor);
  std::string EditorGetAnimationName(const std::string&, bool) const { return {}; }
  void ToggleForceUpdate(bool on);

 private:
  void Update() override;
  void SetAnimation();
  std::string AnimationName();
  bool RecomputeTime();
  void Show(bool hasRestarted);
  void HandBack();
  Routine PlayDefaultAudio(Ref<TLActorBehaviour> clip, Ptr<GameActionLogic> action);

  int32_t takenId = 0;  // 0: none
  Fp takenDir;          // where it looked
};

}  // namespace zarn::CustomTimeline
