/*
 * Finds, keeps and counts targets for the tree. EnsureTarget stores its find in the owner's
 * TargetMgr, where AICheckHaveTarget merely looks. The two counting checks leave that target
 * alone: they scan anew on each call, filter what they found and keep the number in
 * m_retValueCached.
 */
#include "app/ai/target_tasks.h"

#include <algorithm>

#include "app/ai/ai_utils.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_obj.h"
#include "math/trace/fsp_debuger.h"

namespace zarn::GamePlay::AINodes {

// Each axis has its own limit. With the default of 8 and 3, a target 5 across and 4 up is lost
// because 4 is above 3, although 5 is well within 8. A target exactly at a limit is kept.
bool EnsureTarget::IsLost(const PlayerObj& owner, const Ptr<ActorBase>& target) const {
  const Fp2 way = MathFp::abs(target->PositionFp() - owner.PositionFp()), most = LoseTarget.Get();
  return way.x > most.x || way.y > most.y || AIUtils::ActorOutsideViewportDistance(target) > LoseTargetViewBounds.Get() ||
         target->Attr->IsHPZero();
}

bool EnsureTarget::Do(const Ptr<PlayerObj>& owner) {
  FSP_TRACK(535, owner->UniqueId);
  if (!owner->TargetMgr) return false;
  ActorTargetMgr& targets = *owner->TargetMgr;
  Ptr<ActorBase> target = targets.GetDefaultTarget();
  if (target && IsLost(*owner, target)) {
    target = nullptr;
    // The manager has to forget the lost target before the scan, or it would still hold it if
    // nothing new is found.
    targets.SetTarget(nullptr);
  }
  // Only a target that is still good can skip the scan, and only for the timeout since the latest
  // look. Without a target the scan runs on each call.
  if (target && owner->Time - m_lastTime < TargetTimeout.Get()) return true;
  m_scanParamEx.SetZero();
  m_scanParamEx.CollisionCheck = ScanCollision.Get();
  if (!targets.ScanTarget(ScanRange.Get(), true, ScanType.Get(), &m_scanParamEx)) {
    if (!target) return false;
    // The scan found nothing, but the old target is still good, so it is set again. The clock
    // restarts as well, and the next look waits for a full timeout.
    targets.SetTarget(target);
  }
  m_lastTime = owner->Time;
  return true;
}

bool AICheckHaveTarget::Check(const Ptr<PlayerObj>& owner) {
  FSP_TRACK(536, owner->UniqueId);
  return owner->TargetMgr && owner->TargetMgr->GetDefaultTarget();
}

// All filters that are set must agree. Group and id 0 are real values to match, since only
// negative numbers switch those two filters off. An actor that is no player does not fit.
bool AICheckTargetNumber::Fits(const Ptr<ActorBase>& actor) const {
  const std::string& action = MatchAction.Get();
  if (!action.empty() && actor->ActionMgr->CurrentActionName() != action) return false;
  const Ptr<PlayerObj> player = actor->AsPlayer();
  if (!player) return false;
  if (MatchMonsterGroup.Get() >= 0 && player->GroupID != MatchMonsterGroup.Get()) return false;
  const std::string& tag = MatchMonsterTag.Get();
  if (!tag.empty() && !player->TagMgr->HasTag(tag)) return false;
  return MatchMonsterId.Get() < 0 || player->BaseID() == MatchMonsterId.Get();
}

bool AICheckTargetNumber::Check(const Ptr<PlayerObj>& owner) {
  FSP_TRACK(537, owner->UniqueId);
  // The parameters are a member used again by each scan, so they are cleared before the one
  // setting is filled in.
  m_scanParamEx.SetZero();
  m_scanParamEx.CollisionCheck = ScanCollision.Get();
  const auto& found =
      BattleTargetScanUtil::ScanPlayers(owner, Range.Get(), true, ValueType.Get(), ActorTargetSort::Default, &m_scanParamEx);
  // With no filter set, the size of the scan result is the answer, and Fits need not be asked for
  // each actor.
  const bool takesAll =
      MatchAction.Get().empty() && MatchMonsterTag.Get().empty() && MatchMonsterGroup.Get() < 0 && MatchMonsterId.Get() < 0;
  m_retValueCached =
      takesAll ? found.Count() : static_cast<int32_t>(std::ranges::count_if(found, [&](auto& one) { return Fits(one); }));
  return m_retValueCached >= NoLessThan.Get();
}

bool AICheckBulletNumber::Check(const Ptr<PlayerObj>& owner) {
  FSP_TRACK(538, owner->UniqueId);
  // Without a battle the check fails, even if the range would accept a count of 0.
  if (!BattleBase::Cur) return false;
  const std::string &group = MatchActionGroup.Get(), &action = MatchAction.Get(), &tag = MatchTag.Get();
  const auto fits = [&](const Ptr<ActorBase>& bullet) {
    return (group.empty() || bullet->ActionGroupID() == group) &&
           (action.empty() || bullet->ActionMgr->CurrentActionName() == action) &&
           (tag.empty() || bullet->TagMgr->HasTag(tag));
  };
  const auto& found =
      BattleTargetScanUtil::ScanBullets(owner, Range.Get(), true, FilterType.Get(), ActorTargetSort::Default);
  m_retValueCached = static_cast<int32_t>(std::ranges::count_if(found, fits));
  // This is a range and not just a minimum, so the check can also fail because there are too many
  // bullets.
  return CountRange.Get().Contains(m_retValueCached);
}

}  // namespace zarn::GamePlay::AINodes
