#pragma once

#include <string>

#include "engine/anim/timeline/timeline.h"
#include "engine/core/delegate.h"
#include "engine/scene/component.h"

namespace zarn::CustomTimeline {

// Here a film waits: for a time, or for an event.
class WaitMarker : public TimelineMarker {
 public:
  enum class FuncType : int32_t { Continue = 0, Jump = 1, JumpKeepWait = 2, Dynamic = 3, Keep = 4 };

  class Event2Func : public Object {
   public:
    std::string eventName;
    FuncType func = FuncType::Continue;
    double m_time = 0;  // where to jump

    PROPERTY double time() const { return m_time; }
    void SetTime(double time) { m_time = std::max(time, 0.0); }
  };

  Ref<Event2Func> timeOutEvent = MakeRef<Event2Func>();  // what happens when the time is over
  List<Ref<Event2Func>> waitEvent;
  std::string title;  // for authors
  double m_waitTime = 0;

  WaitMarker() { timeOutEvent->func = FuncType::Keep; }
  PROPERTY double waitTime() const { return m_waitTime; }
  void SetWaitTime(double seconds) { m_waitTime = std::max(seconds, 0.0); }
};

// Stops its director at the markers, until what they wait for has come.
class WaitReceiver : public Component, public IMarkerReceiver {
 public:
  using Callback = Delegate<void()>;

  Ptr<TimelineDirector> director;
  UNSAVED Ref<WaitMarker> CurrentMarker;
  UNSAVED double waitTime = 0;     // what is left of it; -1: only an event helps
  UNSAVED double targetTime = -1;  // where an event of this frame has jumped: markers before it don't count

  Ref<WaitMarker::Event2Func> TriggerEvent(const std::string& eventName, const Callback& callback = nullptr);
  void SimplePlay();
  void HandleWaitOutTime();
  void HandleNotification(Ref<WaitMarker> marker);
  HIDDEN void OnMarker(TimelineMarker& marker, TimelineDirector& from) override;

 private:
  void Update() override;
  void LateUpdate() override;
  void JumpTo(double time);

  bool hasJumped = false;  // while markers are told: those in between come in the next frame
};

// On something to click in a film: sends it an event.
class ClickAssist : public Component {
 public:
  std::string sendEvent;
  void OnClick();
};

}  // namespace zarn::CustomTimeline
