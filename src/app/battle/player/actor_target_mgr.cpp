/*
 * Keeps an actor's targets: a default one, the last hit, the last attacker and others by name.
 * Setters test an actor against the owner and stamp the owner's time; ValidateTarget later drops
 * whoever has stopped being selectable. Two reserved keys and the empty key lead to the fixed
 * slots, the rest to the named map.
 */
#include "app/battle/player/actor_target_mgr.h"

#include "app/battle/actor/actor_base.h"
#include "app/battle/player/target_scan.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

bool ActorTargetMgr::IsSelectableTarget(Ptr<ActorBase> actor) const {
  return actor && actor->ActiveState == ActorActivity::Active && actor->IsLockableTargetBy(m_owner);
}

void ActorTargetMgr::SetTarget(Ptr<ActorBase> actor) {
  FSP_TRACK(397, actor ? actor->UniqueId : -1);
  // A refused actor clears the target, but the old time stamp stays.
  if (IsSelectableTarget(actor)) m_DefaultTarget = {actor, m_owner->Time};
  else m_DefaultTarget.Target = nullptr;
}

void ActorTargetMgr::SetLastHit(Ptr<ActorBase> actor) {
  // Activity isn't asked for here, only in GetLastHit. The time is stamped even when the actor is
  // refused, so the elapsed time restarts anyway.
  m_lastHit = {actor && actor->IsLockableTargetBy(m_owner) ? actor : nullptr, m_owner->Time};
}

Ptr<ActorBase> ActorTargetMgr::GetLastHit() const {
  return IsSelectableTarget(m_lastHit.Target) ? m_lastHit.Target : nullptr;
}

Fp ActorTargetMgr::GetLastHitEllaps() const { return m_owner->Time - m_lastHit.TimeStamp; }

void ActorTargetMgr::SetLastAttacker(Ptr<ActorBase> actor) {
  m_lastAttacker = {IsSelectableTarget(actor) ? actor : nullptr, m_owner->Time};
}

Fp ActorTargetMgr::GetLastBeHitEllaps() const { return m_owner->Time - m_lastAttacker.TimeStamp; }

Ptr<ActorBase> ActorTargetMgr::GetTarget(const std::string& key) const {
  if (key.empty()) return GetDefaultTarget();
  if (key == LastHitPlayerKey) return GetLastHit();
  if (key == LastAttackerKey) return GetLastAttacker();
  // Find, unlike the index operator used for setting, adds no entry for an unknown key.
  const TargetAndTimeStamp* named = m_NamedTargets.Find(key);
  return named ? named->Target : nullptr;
}

void ActorTargetMgr::SetTargetWithKey(const std::string& key, Ptr<ActorBase> actor) {
  // Named targets are stored without the selectable test, so one that fails it stays readable
  // until the next ValidateTarget.
  if (key.empty()) SetTarget(actor);
  else if (key == LastHitPlayerKey) SetLastHit(actor);
  else if (key == LastAttackerKey) SetLastAttacker(actor);
  else if (actor) m_NamedTargets[key] = {actor, m_owner->Time};
  else m_NamedTargets.erase(key);
}

Ptr<ActorBase> ActorTargetMgr::ScanTarget(Fp centerX, Fp centerY, Fp sizeX, Fp sizeY, bool local, ActorTargetSort sort,
                                          Ptr<TargetScanParamRarelyUsed> other) {
  BattleTargetScanRange range;
  range.SetCenterSize2(centerX, centerY, sizeX, sizeY);
  return ScanTarget(range, local, sort, other);
}

Ptr<ActorBase> ActorTargetMgr::ScanTarget(BattleTargetScanRange range, bool local, ActorTargetSort sort,
                                          Ptr<TargetScanParamRarelyUsed> other) {
  const Ptr<ActorBase> found =
      BattleTargetScanUtil::ScanOnePlayer(m_owner, range, local, ActorTargetFactionFilter::enemy, sort, other);
  // A scan that finds nobody keeps the current target.
  if (found) SetTarget(found);
  return found;
}

void ActorTargetMgr::ValidateTarget() {
  for (TargetAndTimeStamp* target : {&m_DefaultTarget, &m_lastAttacker, &m_lastHit}) {
    if (!IsSelectableTarget(target->Target)) target->Target = nullptr;
  }
  // Backwards, because erasing an entry shifts only those behind it, which have been checked
  // already.
  for (size_t i = m_NamedTargets.size(); i-- > 0;) {
    if (!IsSelectableTarget(m_NamedTargets.EntryAt(i).second.Target)) m_NamedTargets.EraseAt(i);
  }
}

void ActorTargetMgr::ClearAll() {
  m_DefaultTarget.Target = nullptr;
  m_lastAttacker = m_lastHit = m_pvpDownAttacker = {{}, Never};
  m_NamedTargets.clear();
}

}  // namespace zarn
