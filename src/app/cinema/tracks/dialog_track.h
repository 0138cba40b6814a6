#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "app/cinema/cinema_control.h"
#include "app/cinema/tracks/track_clips.h"

namespace zarn {
class ActorPreviewControlForTimeline;
class MeshText;
}
namespace zarn::Moxa::UI {
class TextEffect;
}

// What actors say in films, in the bubbles over their heads
namespace zarn::CustomTimeline {

class TLDialogData;

class TLDialogBehaviour : public TLBehaviour {
 public:
  bool typeWriter = true;
  std::string localeTag;
  std::string strScriptSet;        // said instead, as it stands
  bool speedBaseOnLength = false;  // it is typed as long as the clip lasts
  float fullShowTime = 0;          // so many seconds of that all of it is there
  UNSAVED int32_t index = 0;
  UNSAVED Ptr<TLDialogData> m_target;
  UNSAVED Ptr<TimelineClip> m_clip;

  void SetTarget(Ptr<TLDialogData> target, Ptr<TimelineClip> clip) { m_target = target, m_clip = clip; }
  void DoStart();
  void DoStop();
};

class TLDialogClip : public TLClip<TLDialogBehaviour> {
 public:
  PROPERTY ClipCaps clipCaps() const { return ClipCaps::SpeedMultiplier; }
};

class TLDialogTrack : public TimelineTrack {
 public:
  bool DialogBoxDirBaseOnPlayer = false;  // the bubble is on the player's side
  PROPERTY const Type* outputKind() const override;
  HIDDEN Ref<TimelineMixer> CreateMixer(TimelineDirector& director) override;
};

class TLDialogData : public Component, public ICustomTLTrack {
 public:
  Ptr<ActorPreviewControlForTimeline> FixedActor;
  UNSAVED Ptr<ActorBase> Actor;
  Ptr<Transform> DialogBox;
  Ptr<MeshText> TextComp, TextSpeakerName;
  Ptr<Moxa::UI::TextEffect> TextEffect;
  UNSAVED bool m_typeWriter = false;

  void Init(bool dynamic, Ptr<TimelineTrack> track) override;
  void UnInit() override;
  // A tag is the name of a text. Without an appointed duration (0 or less) it is typed at its own speed.
  void Play(const std::string& content, bool isTag, bool typeWrite, float durationAppoint);
  void PlayNormal(const std::string& content, bool isTag);
  void Stop();
  std::string GetText(const std::string& content, bool isTag) const;

 private:
  Ptr<GameObject> FindSpeaker(Ptr<TimelineTrack> track);  // its board's part for dialogues
  void BindParts(Transform& dialog);
  void ShowName();
};

}  // namespace zarn::CustomTimeline
