#pragma once

#include <cstdint>

#include "framework/time/clocks.h"

namespace zarn::Engine::Network {

// Sets a server's clock by its answer, where that knows better: `sent` is when we asked, in UTC milliseconds, and
// `received` when that came there.
inline void SynchronizeClock(Moxa::ServerTime& clock, int64_t sent, int64_t received) {
  const int64_t roundTrip = Moxa::GameTime::utcMs() - sent;
  const int64_t difference = clock.utcMs() - received;
  const int64_t deviation = difference < 0 ? -difference : difference;
  if (roundTrip > 0 && roundTrip < 2 * deviation) clock.Synchronize(received + roundTrip / 2);
}

}  // namespace zarn::Engine::Network
