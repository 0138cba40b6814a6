/*
 * Moves a position through a timeline and shows each moment to the bound objects. Play creates a
 * run; in each frame Animate moves the position on, has the mixers process it, tells the markers
 * passed since the last frame and ends the run when the end is reached. Code called on the way may
 * stop the director or start it anew, so a run is held by a local reference and compared before it
 * is ended.
 */
#include "engine/anim/timeline/timeline_director.h"

#include <cmath>

#include "engine/anim/timeline/timeline_run.h"
#include "engine/core/format.h"
#include "engine/core/frame_time.h"
#include "engine/core/log.h"
#include "engine/core/type.h"

namespace zarn {

// Markers up to toldUpTo count as told, that moment included. The next smaller number makes one
// exactly at the given time due again.
static double JustBefore(double time) { return std::nextafter(time, -INFINITY); }

TimelineDirector::TimelineDirector() = default;
TimelineDirector::~TimelineDirector() = default;

void TimelineDirector::OnEnable() {
  AnimatedComponent::OnEnable();
  if (playAutomatically) Play();
}

void TimelineDirector::OnDisable() {
  AnimatedComponent::OnDisable();
  Stop();
}

void TimelineDirector::Play() {
  if (!asset) return;
  if (!isActiveAndEnabled()) {
    Log(LogLevel::Warning, "Timeline", Format("{0} can't play while it is switched off", gameObject().Path()));
    return;
  }
  ownState = TimelineState::Playing;
  // A run that was only paused goes on; its position and told markers stay as they are.
  if (run) return;
  isNew = true;
  toldUpTo = JustBefore(position);
  const Ref<TimelineRun> begun = run = MakeRef<TimelineRun>(*asset, *this);
  Guarded([&] { begun->Start(); });
}

void TimelineDirector::Resume() {
  if (run) ownState = TimelineState::Playing;
}

void TimelineDirector::Stop() {
  if (run) EndRun();
}

void TimelineDirector::EndRun() {
  // The run is taken out before anything is called, so a Stop from inside finds nothing to end and
  // a Play from a listener starts a run that stays.
  const Ref<TimelineRun> ended = std::exchange(run, nullptr);
  ownState = TimelineState::Paused;
  position = 0;
  Guarded([&] { ended->Stop(); });
  // A listener may play it again.
  Guarded([&] { stopped.Raise(this); });
}

void TimelineDirector::SetTime(double time) {
  position = time;
  // After markers were told up to 3, a jump to 1 makes those from 1 on due again, while a jump to
  // 5 leaves the mark at 3, so those in between are told.
  if (time <= toldUpTo) toldUpTo = JustBefore(time);
}

Ptr<Object> TimelineDirector::Binding(const TimelineTrack& track) const {
  const Ptr<NamedObject>* bound = bindings.Find(track.name);
  if (bound == nullptr || !*bound) return nullptr;
  const Type* kind = track.outputKind();
  const Ptr<GameObject> object = Cast<GameObject>(*bound);
  // Only a bound game object whose track wants a component is searched for it; in other cases the
  // bound object itself is the answer.
  if (!object || kind == nullptr || !kind->Is(TypeOf<Component>())) return *bound;
  return object->GetComponent(kind);
}

void TimelineDirector::Animate() {
  const Ref<TimelineRun> current = run;
  if (!current) return;
  // The first playing frame shows the starting position without adding time. While paused, isNew
  // isn't touched, so this also holds for a run paused before its first frame.
  if (ownState == TimelineState::Playing && !std::exchange(isNew, false)) {
    position += static_cast<double>(FrameTime::deltaTime);
  }
  position = std::clamp(position, 0.0, duration());
  Process(current);
  TellMarkers(current);
  // Checked after mixers and markers have seen the final position, and only if none of them
  // paused, replaced or moved the run.
  const bool isOver = run == current && ownState == TimelineState::Playing && position >= duration();
  if (isOver) EndRun();
}

// Whatever is called here may pause, stop or destroy the director, or move its time.
void TimelineDirector::Process(const Ref<TimelineRun>& current) {
  const double length = duration();
  for (TimelineRun::Track& track : current->tracks) {
    if (!current) return;
    if (!track.mixer) continue;
    // The position is read again for each track, as a mixer before it may have moved it.
    TimelineRun::Update(track, position, length);
    Guarded([&] { track.mixer->Process(Binding(*track.track), track.inputs); });
  }
}

void TimelineDirector::TellMarkers(const Ref<TimelineRun>& current) {
  if (!current) return;
  const std::vector<TimelineRun::Mark> due = current->MarksBetween(toldUpTo, position);
  // Set before the receivers are called, so that a SetTime from one of them isn't overwritten.
  toldUpTo = position;
  for (const TimelineRun::Mark& mark : due) {
    // Markers without a track go to the director's own object, the others to what their track is
    // bound to.
    const Ptr<SceneItem> told = mark.track ? Cast<SceneItem>(Binding(*mark.track)) : Ptr<SceneItem>(this);
    if (!told) continue;
    for (const Ptr<Component>& component : told->GetComponents<Component>()) {
      auto* receiver = dynamic_cast<IMarkerReceiver*>(component.Get());
      if (!current || receiver == nullptr) continue;
      component->Guarded([&] { receiver->OnMarker(*mark.marker, *this); });
    }
  }
}

}  // namespace zarn
