/*
 * Holds the target slots of one actor and the time at which each was set. Most changes go through
 * setters that filter the actor, and DoUpdate clears the slots that have become invalid since. The
 * owner is needed throughout, as it supplies both the clock and the lockable test.
 */
#pragma once

#include <string>

#include "app/battle/values.h"
#include "engine/core/ordered_map.h"

namespace zarn {

// Whom an actor aims at, and with whom it had to do last.
class ActorTargetMgr : public Object {
 public:
  struct TargetAndTimeStamp {
    Ptr<ActorBase> Target;
    Fp TimeStamp;  // on the owner's clock
  };

  // These two keys are reserved: a named target can't use them, since they lead to the slots
  // below.
  static constexpr const char* LastHitPlayerKey = "LastHit";
  static constexpr const char* LastAttackerKey = "LastAttacker";
  // Far enough in the past that the elapsed time is very large when nothing has happened yet.
  static constexpr Fp Never = -999999;

  Ptr<ActorBase> m_owner;
  TargetAndTimeStamp m_DefaultTarget;
  TargetAndTimeStamp m_lastHit{{}, Never}, m_lastAttacker{{}, Never}, m_pvpDownAttacker{{}, Never};
  OrderedMap<std::string, TargetAndTimeStamp> m_NamedTargets;

  explicit ActorTargetMgr(Ptr<ActorBase> owner) : m_owner(owner) {}
  bool IsSelectableTarget(Ptr<ActorBase> actor) const;
  void SetTarget(Ptr<ActorBase> actor);
  Ptr<ActorBase> GetDefaultTarget() const { return m_DefaultTarget.Target; }
  void SetLastHit(Ptr<ActorBase> actor);
  Ptr<ActorBase> GetLastHit() const;
  Fp GetLastHitEllaps() const;
  void SetLastAttacker(Ptr<ActorBase> actor);
  // Returned as stored, without the test that GetLastHit repeats on reading.
  Ptr<ActorBase> GetLastAttacker() const { return m_lastAttacker.Target; }
  Fp GetLastBeHitEllaps() const;
  // Neither filtered nor stamped, and ValidateTarget leaves it alone; it stays until it is
  // replaced or ClearAll runs.
  void SetPvpDownAttacker(Ptr<ActorBase> actor) { m_pvpDownAttacker.Target = actor; }
  Ptr<ActorBase> GetPvpDownAttacker() const { return m_pvpDownAttacker.Target; }
  Ptr<ActorBase> GetTarget(const std::string& key) const;
  void SetTargetWithKey(const std::string& key, Ptr<ActorBase> actor);  // none removes the key
  // Aims at an enemy within reach.
  Ptr<ActorBase> ScanTarget(Fp centerX, Fp centerY, Fp sizeX, Fp sizeY, bool local, ActorTargetSort sort,
                            Ptr<TargetScanParamRarelyUsed> other = {});
  Ptr<ActorBase> ScanTarget(BattleTargetScanRange range, bool local, ActorTargetSort sort,
                            Ptr<TargetScanParamRarelyUsed> other = {});
  void DoUpdate(Fp) { ValidateTarget(); }
  void ValidateTarget();
  void ClearAll();
  void DebugDump(std::string&) {}
};

}  // namespace zarn
