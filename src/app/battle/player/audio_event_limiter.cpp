/*
 * Each method here ignores its arguments and hands only its own name to NOT_BUILT; no state is
 * touched.
 */
#include "app/battle/player/audio_event_limiter.h"

#include "app/battle/not_built.h"

namespace zarn {

void AudioEventLimiter::Update(float) { NOT_BUILT("AudioEventLimiter.Update"); }
bool AudioEventLimiter::Check(const std::string&) const {
  NOT_BUILT("AudioEventLimiter.Check");
  return {};
}
void AudioEventLimiter::RecordPlayed(const std::string&) { NOT_BUILT("AudioEventLimiter.RecordPlayed"); }

}  // namespace zarn
