/*
 * Flips a transform between plus and minus an offset on each axis until a set time is up, then
 * returns it to its local origin.
 */
#include "app/battle/actor/actor_shaker.h"

#include <cmath>

#include "engine/scene/game_object.h"

namespace zarn {
namespace {

// Each sign lasts 1 / frequency seconds: at 30, a time of 0.05 gives floor(1.5) = 1, which is odd,
// hence -height.
float SquareWave(float time, float frequency, float height) {
  return std::fmod(std::floor(time * frequency), 2.0f) == 0 ? height : -height;
}

}  // namespace

void ActorShaker::StartShake(float scale_x, float scale_y, float dur) {
  SetEnabled(true);
  m_delta = {scale_x, scale_y};
  m_durationSec = dur;
  m_time = 0;
  m_cachedTrans = &transform();
}

void ActorShaker::DoUpdate(float delta) {
  if (!enabled() || !m_cachedTrans) return;
  m_time += delta;
  if (m_time >= m_durationSec) {
    m_cachedTrans->SetLocalPosition({});
    SetEnabled(false);
    return;
  }
  m_cachedTrans->SetLocalPosition(
      {SquareWave(m_time, Frequency.x, m_delta.x), SquareWave(m_time, Frequency.y, m_delta.y), 0});
}

}  // namespace zarn
