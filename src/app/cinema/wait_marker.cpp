/*
 * Pauses a film at its markers and lets it go on when the marker's time is over or a named event
 * arrives. HandleNotification makes a marker the current one, Update counts its time down, and
 * HandleWaitOutTime or TriggerEvent then resumes or jumps. SimplePlay ends the wait by dropping
 * the marker.
 */
#include "app/cinema/wait_marker.h"

#include "app/cinema/cinema_control.h"
#include "engine/anim/timeline/timeline_director.h"
#include "engine/core/frame_time.h"
#include "engine/core/log.h"

namespace zarn::CustomTimeline {

using FuncType = WaitMarker::FuncType;

void WaitReceiver::OnMarker(TimelineMarker& marker, TimelineDirector&) {
  if (const auto wait = dynamic_cast<WaitMarker*>(&marker)) HandleNotification(Ref<WaitMarker>(wait));
}

void WaitReceiver::HandleNotification(Ref<WaitMarker> marker) {
  // After a jump to 12 a marker at 8 is passed over, while one at 12 stops the film.
  if (targetTime > 0 && marker->time < targetTime) return;
  CurrentMarker = marker;
  targetTime = -1;
  if (director) director->Pause();
  // Without a time of its own the marker's time-out takes effect at once. Where that is Keep, the
  // film stays paused until an event comes.
  if (marker->m_waitTime == 0) HandleWaitOutTime();
  else waitTime = marker->m_waitTime;
}

void WaitReceiver::Update() {
  if (!CurrentMarker || waitTime == -1) return;
  waitTime -= static_cast<double>(FrameTime::deltaTime);
  if (waitTime >= 0) return;
  // A long frame could land on exactly -1, which would read as waiting for an event.
  waitTime = -0.5;  // -1 has a meaning of its own
  HandleWaitOutTime();
}

void WaitReceiver::LateUpdate() {
  // The first call after a jump just takes back the flag, so targetTime lasts until the LateUpdate
  // of the following frame.
  if (!std::exchange(hasJumped, false)) targetTime = -1;
}

void WaitReceiver::SimplePlay() {
  CurrentMarker = nullptr;
  waitTime = -1;
  if (director) director->Resume();
}

void WaitReceiver::JumpTo(double time) {
  targetTime = time;
  hasJumped = true;
  if (director) director->SetTime(time);
}

void WaitReceiver::HandleWaitOutTime() {
  // Held here because SimplePlay clears CurrentMarker while the marker is still in use.
  const Ref<WaitMarker> marker = CurrentMarker;
  if (!marker || !marker->timeOutEvent) return;
  switch (marker->timeOutEvent->func) {
    case FuncType::Continue: SimplePlay(); break;
    case FuncType::Jump:
      JumpTo(marker->timeOutEvent->m_time);
      SimplePlay();
      break;
    case FuncType::JumpKeepWait:
      JumpTo(marker->timeOutEvent->m_time);
      // Unlike SimplePlay this leaves CurrentMarker set, so the film runs on while TriggerEvent
      // can still find the marker's events.
      if (director) director->Resume();
      waitTime = -1;
      break;
    case FuncType::Dynamic: break;
    case FuncType::Keep: waitTime = -1; break;
  }
}

Ref<WaitMarker::Event2Func> WaitReceiver::TriggerEvent(const std::string& eventName, const Callback& callback) {
  const Ref<WaitMarker> marker = CurrentMarker;
  if (!marker) return nullptr;
  // The first entry of that name decides and is returned; null tells the caller that nothing
  // waited for it.
  for (const Ref<WaitMarker::Event2Func>& awaited : marker->waitEvent) {
    if (awaited->eventName != eventName) continue;
    if (awaited->func == FuncType::Jump) JumpTo(awaited->m_time);
    if (awaited->func == FuncType::Jump || awaited->func == FuncType::Continue) SimplePlay();
    if (awaited->func == FuncType::Dynamic && callback) callback();
    return awaited;
  }
  return nullptr;
}

void ClickAssist::OnClick() {
  Log(LogLevel::Warning, "Cinema", "Click");
  const auto control = GetComponentInParent<CinemaControl>();
  if (control && control->WaitReceiver) control->WaitReceiver->TriggerEvent(sendEvent);
}

}  // namespace zarn::CustomTimeline
