/*
 * Turns what a timeline does into notes that a test can compare as text. A track's mixer notes
 * each clip that has weight, then calls the track's hook, and a MarkerEar notes the markers that
 * reach it. Both hooks are static, so one function serves all tracks or ears until it is replaced.
 */
#include "noted_track.h"

namespace zarn {

namespace {

class NotedMixer : public TimelineMixer {
 public:
  explicit NotedMixer(Ptr<TimelineDirector> director) : director(director) {}

  void Process(const Ptr<Object>&, std::span<const TimelineInput> inputs) override {
    for (const TimelineInput& input : inputs) {
      if (input.weight <= 0) continue;
      // Half of clip "a" at 0.25 reads "a=0.25*0.5". From 0.999 on a clip counts as whole, or
      // 0.9995 would be noted as "*1".
      const std::string share = input.weight < 0.999f ? Format("*{0:0.##}", input.weight) : "";
      Bench::Note(Format("{0}={1:0.##}{2}", Cast<NotedBehaviour>(input.behaviour)->text, input.localTime, share));
    }
    // This runs after the notes of the frame, even when no clip had weight.
    if (NotedTrack::onProcess) NotedTrack::onProcess(*director);
  }

 private:
  const Ptr<TimelineDirector> director;
};

}  // namespace

Ref<TimelineBehaviour> NotedClip::CreateBehaviour() const {
  const Ref<NotedBehaviour> behaviour = MakeRef<NotedBehaviour>();
  behaviour->text = text;
  return behaviour;
}

Ref<TimelineMixer> NotedTrack::CreateMixer(TimelineDirector& director) { return MakeRef<NotedMixer>(&director); }

void MarkerEar::OnMarker(TimelineMarker& marker, TimelineDirector& director) {
  // The cast is to a reference, so a marker of another type throws std::bad_cast.
  const std::string& text = dynamic_cast<NotedMarker&>(marker).text;
  Bench::Note(name() + "!" + text);
  if (onMarker) onMarker(director, text);
}

}  // namespace zarn
