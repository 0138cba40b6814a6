/*
 * Supplies the battle's random numbers. Offline they come from s_random and online from
 * PhysicsUtility, while online monster spawns use a fixed fraction of the room's seed and take no
 * draw. With USE_RANDOM off, the range methods return min.
 */
#include <algorithm>
#include <chrono>

#include "app/battle/core/battle_utils.h"
#include "engine/graph/graph.h"
#include "math/physics/physics_utility.h"
#include "math/support/online_rooms.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// Of the room that an online battle belongs to, as a part of 1.
Fp RoomFraction() {
  // A seed of 1234 gives 0.34. Seeds from 2^31 upwards turn negative in the cast, and so does
  // their remainder.
  const int32_t remainder = static_cast<int32_t>(PvpDefine::ls_info->randomSeed) % 100;
  return Fp::One * Fp(remainder) / Fp(100);
}

}  // namespace

Detmath::FixedPoint::Random BattleUtils::SeedByClock() {
  const auto now = std::chrono::system_clock::now().time_since_epoch();
  const auto millisecond = std::chrono::duration_cast<std::chrono::milliseconds>(now).count() % 1000;
  // Adding 1 keeps the seed within 1 to 1000, so it is never 0.
  return Detmath::FixedPoint::Random(static_cast<uint32_t>(millisecond + 1));
}

void BattleUtils::InitBattleRandom(int32_t seed) {
  FSP_TRACK(320, seed);
  s_random.InitState(static_cast<uint32_t>(seed));
  Treelet::Seed(seed);
}

Fp BattleUtils::Random01() {
  FSP_TRACK(321);
  return RandomRange(Fp::Zero, Fp::One);
}

Fp BattleUtils::RandomRange(Fp min, Fp max) {
  if (!USE_RANDOM) return min;
  return PvpDefine::IsOnlineMode() ? PhysicsUtility::RandomRangeForLog(min, max) : s_random.NextFp(min, max);
}

int32_t BattleUtils::RandomRangeInt(int32_t min, int32_t max) {
  if (!USE_RANDOM) return min;
  return PvpDefine::IsOnlineMode() ? PhysicsUtility::RandomRangeIntForLog(min, max) : s_random.NextInt(min, max);
}

Fp BattleUtils::RandomRangeForMonsterSpawn(Fp min, Fp max) {
  if (!USE_RANDOM || !PvpDefine::IsOnlineMode()) return RandomRange(min, max);
  return RoomFraction() * (max - min) + min;
}

int32_t BattleUtils::RandomRangeIntForMonsterSpawn(int32_t min, int32_t max) {
  if (!USE_RANDOM || !PvpDefine::IsOnlineMode()) return RandomRangeInt(min, max);
  // Repeated calls in one room give the same result for the same bounds. With a fraction of 0.5, 0
  // to 4 gives 2; the largest, 0.99, gives 3, so max is not reached.
  const auto drawn = static_cast<int32_t>(MathFp::floor(RoomFraction() * Fp(max - min) + Fp(min)));
  return std::max(drawn, min);  // the part is negative in half of all rooms, and this is a place in a list
}

}  // namespace zarn
