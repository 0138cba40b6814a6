/*
 * Blocks a cue for 50 ms after it was played. RecordPlayed lists it with the time at which it is
 * free, Update removes the entries whose time has come, and Check looks only for the name, so it
 * relies on Update being called.
 */
#include "app/audio/audio_event_limiter.h"

#include <algorithm>

#include "engine/core/number.h"

namespace zarn {

void AudioEventLimiter::Update(float dt) {
  // Part milliseconds are rounded up: a frame of 0.0165 seconds adds 17.
  m_timeEllapsedMs += Ceil(dt * 1000);
  std::erase_if(Limits, [&](const auto& limit) { return limit.Time <= static_cast<float>(m_timeEllapsedMs); });
}

bool AudioEventLimiter::Check(const std::string& cue) const {
  return std::ranges::none_of(Limits, [&](const auto& limit) { return limit.Name == cue; });
}

void AudioEventLimiter::RecordPlayed(const std::string& cue) {
  constexpr int32_t pauseMs = 50;
  Limits.push_back({cue, static_cast<float>(m_timeEllapsedMs + pauseMs)});
}

}  // namespace zarn
