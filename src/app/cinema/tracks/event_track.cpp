/*
 * Sends a clip's events to the scripts once when the director enters it, and pauses the film if
 * the clip asks for that. The mixer looks at the clips on each Process and tells entering from
 * staying by `played`. Leaving a clip resets that, so a second visit sends its events again.
 */
#include "app/cinema/tracks/event_track.h"

#include "engine/core/format.h"
#include "host/script/js_manager.h"

namespace zarn::CustomTimeline {

namespace {

class TLEventMixBehaviour : public TLMixBehaviour<TLEventBehaviour> {
 public:
  using TLMixBehaviour::TLMixBehaviour;

  void Process(const Ptr<Object>&, std::span<const TimelineInput> inputs) override {
    // A clip from 2 to 5 counts as left at 4.9, and one has to be longer than this to be entered.
    constexpr double endsEarlier = 0.1;
    int32_t index = 0;
    ForClips(
        inputs,
        [&](TLEventBehaviour& clip, TimelineClip& timing, double, bool isInside) {
          clip.index = index++;
          if (!isInside) clip.DoStop();
          else if (!clip.played) clip.DoStart(Director, timing);
        },
        endsEarlier);
  }
};

}  // namespace

Ref<TimelineMixer> TLEventTrack::CreateMixer(TimelineDirector& director) {
  return MakeRef<TLEventMixBehaviour>(*this, director);
}

void TLEventBehaviour::DoStart(Ptr<TimelineDirector> director, const TimelineClip& clip) {
  played = true;
  if (Pause && director) director->Pause();
  // Read before the scripts are told, because they may end the film.
  const double end = clip.end();
  for (const TLEventElement& told : List<TLEventElement>(events)) {
    const auto scripts = JsManager::Instance();
    if (!scripts) return;
    scripts->BroadCSEvent("CsCinema", Format("Timeline {0} {1} {2} {3}", told.BroadKey, told.BroadVal, Pause ? 1 : 0, end));
  }
}

}  // namespace zarn::CustomTimeline
