#pragma once

#include <span>
#include <string>

#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"

namespace zarn {

class TimelineDirector;

// What a clip does while its timeline plays. Each run has its own.
class TimelineBehaviour : public Object {
 public:
  HIDDEN virtual void OnGraphStart() {}
  HIDDEN virtual void OnGraphStop() {}
};

class TimelineClip : public Object {
 public:
  std::string displayName;
  double start = 0;
  double duration = 0;
  double clipIn = 0;     // where in itself it begins
  double timeScale = 1;  // how fast its own time runs
  // How long it takes to come and to go. Where it overlaps another clip, that takes as long as the overlap.
  double easeIn = 0;
  double easeOut = 0;

  PROPERTY double end() const { return start + duration; }
  PROPERTY virtual double standardDuration() const { return 0; }  // of a new one
  double ToLocalTime(double time) const { return clipIn + (time - start) * timeScale; }
  // When a director begins to play: what is changed in the clip later counts for the next run.
  HIDDEN virtual Ref<TimelineBehaviour> CreateBehaviour() const { return nullptr; }
};

// A moment that is told to the components of an object.
class TimelineMarker : public Object {
 public:
  double time = 0;
};

struct IMarkerReceiver {
  virtual void OnMarker(TimelineMarker& marker, TimelineDirector& director) = 0;
};

// A clip at one moment.
struct TimelineInput {
  Ref<TimelineBehaviour> behaviour;
  float weight = 0;  // 0 outside of the clip
  double localTime = 0;
};

// Does what a track's clips say to the object that is bound to the track.
class HIDDEN TimelineMixer : public Object {
 public:
  virtual void OnGraphStart() {}
  virtual void OnGraphStop() {}
  // Once a frame, also while the director is paused. The inputs are in the order of the clips.
  virtual void Process(const Ptr<Object>& bound, std::span<const TimelineInput> inputs) = 0;
};

class TimelineTrack : public Object {
 public:
  std::string name;
  List<Ref<TimelineClip>> clips;
  List<Ref<TimelineMarker>> markers;  // for the object that is bound

  // A kind of component, or GameObject; null when nothing is bound to the track.
  PROPERTY virtual const Type* outputKind() const { return nullptr; }
  HIDDEN virtual Ref<TimelineMixer> CreateMixer(TimelineDirector& director);

  Ref<TimelineClip> CreateClip(const Type* type);  // at the end of the list
  void DeleteClip(Ref<TimelineClip> clip) { clips.Remove(clip); }
};

//   {$type: "Timeline", tracks: [
//     {$type: "AnimationTrack", name: "hero", clips: [
//       {$type: "AnimationTrackClip", start: 0, duration: 2, clip: "Hero/Run"}]}],
//    markers: [{$type: "WaitMarker", time: 1.5}]}
class Timeline : public DataAsset {
 public:
  double duration = 0;  // 0: until the last clip
  List<Ref<TimelineTrack>> tracks;
  List<Ref<TimelineMarker>> markers;  // for the director's object

  PROPERTY double length() const;
  Ref<TimelineTrack> FindTrack(std::string_view name) const;
};

}  // namespace zarn
