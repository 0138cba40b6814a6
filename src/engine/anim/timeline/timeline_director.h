#pragma once

#include "engine/anim/clip/animated_component.h"
#include "engine/anim/timeline/timeline.h"
#include "engine/core/event.h"
#include "engine/core/ordered_map.h"

namespace zarn {

class TimelineRun;

enum class TimelineState : int32_t { Paused = 0, Playing = 1 };

// Plays a timeline in game time, between Update and LateUpdate.
//
// When it has come to the end it shows that once more, then it stops. Disabling and destroying stop it too.
class TimelineDirector : public AnimatedComponent {
 public:
  TimelineDirector();
  ~TimelineDirector() override;

  Ref<Timeline> asset;
  bool playAutomatically = false;  // whenever it is enabled
  // What tracks act on, by their names.
  OrderedMap<std::string, Ptr<NamedObject>> bindings;

  // Raised once for each run.
  Event<Ptr<TimelineDirector>> stopped;

  void Play();    // from where `time` is, or goes on when it is paused
  void Pause() { ownState = TimelineState::Paused; }
  void Resume();  // nothing unless it is paused
  void Stop();    // back to the beginning

  PROPERTY TimelineState state() const { return ownState; }
  PROPERTY bool isRunning() const { return static_cast<bool>(run); }  // also while it is paused
  PROPERTY double time() const { return position; }
  // Markers between here and there are told in the next frame, also one that stands there.
  void SetTime(double time);
  PROPERTY double duration() const { return asset ? asset->length() : 0; }

  // The object of the track, or its component when the track wants one; null when there is none.
  Ptr<Object> Binding(const TimelineTrack& track) const;
  void Bind(const TimelineTrack& track, Ptr<NamedObject> target) { bindings[track.name] = target; }
  void Unbind(const TimelineTrack& track) { bindings.erase(track.name); }

  HIDDEN int Order() const override { return 1; }  // after the animators, whose work they may change
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 protected:
  void Animate() override;

 private:
  void Process(const Ref<TimelineRun>& current);
  void TellMarkers(const Ref<TimelineRun>& current);
  void EndRun();

  Ref<TimelineRun> run;
  TimelineState ownState = TimelineState::Paused;
  double position = 0;
  double toldUpTo = 0;  // markers until here, this moment included
  bool isNew = false;   // nothing of this run was shown yet
};

}  // namespace zarn
