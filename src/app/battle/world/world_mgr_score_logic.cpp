/*
 * Runs a cycle of Normal, Hard and Easy that sets the monster budget of the next room. Kills and
 * lost health raise CurStatusKillScores; opening a room is the only moment at which the status
 * moves on, and Enter then clears both counters. Normal ends by score, the other two by the number
 * of rooms opened.
 */
#include "app/battle/world/world_mgr_score_logic.h"

#include <algorithm>

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/player_obj.h"
#include "engine/core/number.h"
#include "fixed/fp_math.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

namespace {

// How much life the players have left, of all that they could have: who falls has lost his, and gains some when others
// help him up.
Fp Health() {
  const List<Ptr<PlayerObj>>& players = BattleBase::Cur->GetAllMainPlayersForDualMode(/*includeDead=*/true);
  Fp sum;
  for (const Ptr<PlayerObj>& player : players) sum += player->Attr->HPR();
  return players.empty() ? Fp() : sum / players.Count();
}

}  // namespace

void WorldMgrScoreLogic::InitStart() {
  FSP_TRACK(573);
  Enter(Status::Normal);
  m_lastRoomHPR = m_lastKillHPR = 1;
  m_perfectKillCount = 0;
}

void WorldMgrScoreLogic::Enter(Status status) {
  CurStatus = status;
  CurStatusRoomCount = CurStatusKillScores = 0;
}

void WorldMgrScoreLogic::MonsterKilled(Ptr<PlayerObj> monster) {
  FSP_TRACK(574, monster->MonsterScore);
  CurStatusKillScores += monster->MonsterScore;
  const Fp hpr = Health();
  // Health that stays level or rises keeps the row going; each third such kill adds one extra
  // point and starts a new row.
  m_perfectKillCount = hpr >= m_lastKillHPR ? m_perfectKillCount + 1 : 0;
  m_lastKillHPR = hpr;
  if (m_perfectKillCount < 3) return;
  m_perfectKillCount = 0;
  ++CurStatusKillScores;
}

void WorldMgrScoreLogic::OnRoomOpening(Ptr<BattleBase>, Ptr<WorldRoomModelLogic>) {
  FSP_TRACK(575, CurStatusRoomCount, CurStatusKillScores);
  ++CurStatusRoomCount;
  const bool isPhaseOver = CurStatus == Status::Normal ? CurStatusKillScores >= 100 : CurStatusRoomCount >= 2;
  if (isPhaseOver) {
    Enter(CurStatus == Status::Normal ? Status::Hard : CurStatus == Status::Hard ? Status::Easy : Status::Normal);
  }
  // A point for each percent that was lost.
  const Fp hpr = Health();
  const auto steps = static_cast<int32_t>(MathFp::round((m_lastRoomHPR - hpr) / Fp::Point05 * 5));
  // After healing, the old mark stays: with a mark of 0.6, a rise to 0.9 and a fall to 0.7 give
  // nothing, while 0.53 gives 7 points.
  if (steps < 1) return;
  CurStatusKillScores += steps;
  m_lastRoomHPR = hpr;
}

void WorldMgrScoreLogic::GetNextRoomScoreSettings(int32_t& scoreBudget, int32_t& spawnIncrease) const {
  FSP_TRACK(576);
  spawnIncrease = CurStatus == Status::Hard ? 1 : 0;
  switch (CurStatus) {
    case Status::Easy: scoreBudget = RoundHalfEven(static_cast<float>(BaseScore) * 0.8f); break;
    case Status::Hard: scoreBudget = FullScore; break;
    // With a base of 10, a meter of 50 gives 10 + 50 / 12 = 14, and a full one 18.
    default: scoreBudget = BaseScore + std::min(CurStatusKillScores, 100) / 12;
  }
  scoreBudget = RoundHalfEven(MultiplyScore * static_cast<float>(scoreBudget));
}

}  // namespace zarn
