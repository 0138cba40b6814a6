/*
 * Keeps rectangles that count as occupied up to a fight time; one that expires exactly now still
 * stays until the next update.
 */
#include "app/battle/spawn/battle_spawn_occupy_mgr.h"

#include "math/trace/fsp_debuger.h"

namespace zarn {

void BattleSpawnOccupyMgr::AddSpawnOccupy(RectFp rect, Fp expire) {
  FSP_TRACK(280, expire);
  Occupies.push_back({rect, expire});
}

void BattleSpawnOccupyMgr::OnUpdate(Fp fightTime) {
  FSP_TRACK(281, fightTime);
  std::erase_if(Occupies, [&](const BattleSpawnOccupy& occupy) { return occupy.TimeExpire < fightTime; });
}

}  // namespace zarn
