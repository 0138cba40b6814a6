#pragma once

#include <string>

#include "app/ai/ai_task.h"
#include "app/battle/player/target_scan.h"
#include "app/battle/values.h"

// Ranges are the actor's own: turned as it is, and around its feet.

namespace zarn::GamePlay::AINodes {

// Keeps the target while it is worth it, else looks for a new one. Fails when there is none.
class EnsureTarget : public AIDeed {
 public:
  BBParameter<BattleTargetScanRange> ScanRange{{BattleTargetScanShape::Rect, 0, 0, 5, 3}};
  BBParameter<ActorTargetSort> ScanType;
  BBParameter<Fp2> LoseTarget{{8, 3}};       // it is too far away then
  BBParameter<Fp> LoseTargetViewBounds{999};  // and so far outside the view
  BBParameter<CollisionFilter> ScanCollision;
  BBParameter<Fp> TargetTimeout{3};           // so long it is kept without a look around
  UNSAVED TargetScanParamRarelyUsed m_scanParamEx;
  UNSAVED Fp m_lastTime;  // of the latest look, on the owner's clock

 protected:
  bool Do(const Ptr<PlayerObj>& owner) override;
  void OnDetached() override { m_lastTime = {}; }

 private:
  bool IsLost(const PlayerObj& owner, const Ptr<ActorBase>& target) const;
};

class AICheckHaveTarget : public AICheck {
 protected:
  bool Check(const Ptr<PlayerObj>& owner) override;
};

class AICheckTargetNumber : public AICheck {
 public:
  BBParameter<ActorTargetFactionFilter> ValueType{ActorTargetFactionFilter::enemy};
  BBParameter<BattleTargetScanRange> Range{{BattleTargetScanShape::Rect, 0, 0, 5, 5}};
  // Only those that fit; empty texts and negative numbers fit all.
  BBParameter<std::string> MatchAction;
  BBParameter<int32_t> MatchMonsterGroup{-1};
  BBParameter<std::string> MatchMonsterTag;
  BBParameter<int32_t> MatchMonsterId{-1};
  BBParameter<int32_t> NoLessThan{1};
  BBParameter<CollisionFilter> ScanCollision;
  UNSAVED TargetScanParamRarelyUsed m_scanParamEx;
  UNSAVED int32_t m_retValueCached = 0;

 protected:
  bool Check(const Ptr<PlayerObj>& owner) override;

 private:
  bool Fits(const Ptr<ActorBase>& actor) const;
};

class AICheckBulletNumber : public AICheck {
 public:
  BBParameter<ActorTargetFactionFilter> FilterType{ActorTargetFactionFilter::enemy};
  BBParameter<BattleTargetScanRange> Range{{BattleTargetScanShape::Rect, 0, 0, 5, 5}};
  BBParameter<std::string> MatchActionGroup, MatchAction, MatchTag;
  BBParameter<ValueRange> CountRange{{0, 999}};
  UNSAVED int32_t m_retValueCached = 0;

 protected:
  bool Check(const Ptr<PlayerObj>& owner) override;
};

}  // namespace zarn::GamePlay::AINodes
