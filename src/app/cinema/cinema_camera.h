#pragma once

#include "engine/anim/timeline/timeline.h"
#include "engine/scene/component.h"
#include "engine/scene/vectors.h"

namespace zarn {
class AdaptScreenCam;
}

namespace zarn::CustomTimeline {

// A film moves this object, which takes the battle's camera along.
class CinemaCamera : public Component {
 public:
  static constexpr const char* TrackName = "#camera_anim";
  static constexpr const char* TrackTag = "#camera";

  bool RelativeChange = false;  // its path begins at the start, and is followed as it is
  Vector3 StartPos;
  bool StartPosCur = false;     // the start is where the battle's camera is
  Vector3 EndPos;
  float LastX = 0, ReferX = 0;  // with which the battle's camera goes on afterwards
  UNSAVED Ptr<Transform> Target;
  bool BlendWithStart = true;   // otherwise with the end
  float BlendWeight = 0;        // an animation may change it
  UNSAVED Vector3 m_startPos;
  UNSAVED bool Pause = false;
  UNSAVED Ptr<AdaptScreenCam> m_adaptScreenCam;  // that of the scene: on narrow screens films are seen from farther, too

  void Init(Ptr<TimelineTrack> track);
  void Restore();

 private:
  void Start() override;
  void Update() override;
};

}  // namespace zarn::CustomTimeline
