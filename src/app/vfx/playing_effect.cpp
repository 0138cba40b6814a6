/*
 * Remembers the hub's timesTaken at the start and reads as null once that count has changed.
 */
#include "app/vfx/playing_effect.h"

#include "app/vfx/vfx_effect_hub.h"

namespace zarn {

PlayingEffect::PlayingEffect(const Hub& started) : hub(started), use(started ? started->timesTaken : 0) {}

PlayingEffect::operator Hub() const { return hub && hub->timesTaken == use ? hub : nullptr; }

}  // namespace zarn
