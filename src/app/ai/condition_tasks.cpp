/*
 * Answers a tree's questions about its actor: its buffs, tags and countdowns, the action that
 * runs, the ground and walls around it, and numeric values. AICheck has found the owner before a
 * Check here runs, so it is used without a test; the default target may be missing and is tested.
 * Checks with an m_curValue leave there the number they compared.
 */
#include "app/ai/condition_tasks.h"

#include <algorithm>

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_ai.h"
#include "app/battle/player/player_obj.h"
#include "engine/graph/behaviour_tree.h"
#include "math/physics/physics_utility.h"
#include "math/physics/raycast_hit2d_warp.h"
#include "math/trace/fsp_debuger.h"

namespace zarn::GamePlay::AINodes {
namespace {

// Null without a target manager or a default target, and otherwise whatever AsPlayer makes of the
// target, so callers must test it.
Ptr<PlayerObj> TargetOf(const PlayerObj& owner) {
  const Ptr<ActorBase> target = owner.TargetMgr ? owner.TargetMgr->GetDefaultTarget() : nullptr;
  return target ? target->AsPlayer() : nullptr;
}

bool PlaysOneOf(const PlayerObj& player, const List<std::string>& actions) {
  return std::ranges::find(actions, player.ActionMgr->CurrentActionName()) != actions.end();
}

}  // namespace

bool CheckBuff::Check(const Ptr<PlayerObj>& owner) {
  FSP_TRACK(496, owner->UniqueId);
  return owner->BuffMgr->BuffExist(BuffIdx.Get());
}

bool CheckBuffStack::Check(const Ptr<PlayerObj>& owner) {
  FSP_TRACK(497, owner->UniqueId);
  const Ptr<Buff> buff = owner->BuffMgr->Find(BuffIdx.Get());
  // A missing buff counts as 0 layers and still goes through the range: 1 to 3 says no to it.
  m_curValue = buff ? buff->StackOrCoexistLayerCount() : 0;
  return Range2.Get().Contains(m_curValue);
}

bool CheckCD::Check(const Ptr<PlayerObj>& owner) {
  FSP_TRACK(498, owner->UniqueId);
  return owner->TargetMgr && owner->ActionCountDown->GetCountDown(CDName.Get()) <= Fp::Zero;
}

bool CheckTag::Check(const Ptr<PlayerObj>& owner) {
  FSP_TRACK(499, owner->UniqueId);
  return owner->TagMgr->HasTag(Tag.Get());
}

// ---- What it does

bool AICheckActiveState::Check(const Ptr<PlayerObj>& owner) {
  FSP_TRACK(500, owner->UniqueId);
  // The two must differ: a passive action is a yes when isActive is false, any other action when
  // it is true.
  return owner->TargetMgr && ActorDefine::IsPassiveState(owner->ActionMgr->CurrentActionType()) != isActive.Get();
}

bool AICheckIdleState::Check(const Ptr<PlayerObj>& owner) {
  FSP_TRACK(501, owner->UniqueId);
  return owner->TargetMgr && ActorDefine::IsIdleState(owner->ActionMgr->CurrentActionType());
}

bool AICheckAction::Check(const Ptr<PlayerObj>& owner) {
  FSP_TRACK(502, owner->UniqueId);
  const std::optional<List<std::string>>& actions = Actions.Get();
  // No list passes, but a list that is there and empty matches nothing.
  return !actions || PlaysOneOf(*owner, *actions);
}

bool AICheckTargetAction::Check(const Ptr<PlayerObj>& owner) {
  FSP_TRACK(503, owner->UniqueId);
  if (!owner->TargetMgr) return false;
  const std::optional<List<std::string>>& actions = Actions.Get();
  // This comes before the target is looked up, so without a list it passes even when there is no
  // target.
  if (!actions) return true;
  const Ptr<PlayerObj> target = TargetOf(*owner);
  return target && PlaysOneOf(*target, *actions);
}

bool AICheckBehit::Check(const Ptr<PlayerObj>& owner) {
  FSP_TRACK(504, owner->UniqueId);
  if (!owner->TargetMgr) return false;
  const BehitStateType wanted = behitState.Get();
  // While a passive action runs, none can't pass, as neither return at the end accepts it. The
  // other states go by the variable alone.
  if (wanted == BehitStateType::none && !ActorDefine::IsPassiveState(owner->ActionMgr->CurrentActionType())) return true;
  const auto runner = Cast<PlayerAI_Treelet>(agent);  // its own tree knows, not one nested in it
  const Any* variable = runner && runner->m_tree ? runner->m_tree->blackboard.Find("BeHit") : nullptr;
  if (variable == nullptr || variable->GetKind() != Any::Kind::Text) return false;
  const std::string& reaction = variable->ToText();
  if (reaction == "HitBack") return wanted == BehitStateType::hitback || wanted == BehitStateType::hitany;
  return reaction == "HitFly" && (wanted == BehitStateType::hitfly || wanted == BehitStateType::hitany);
}

// ---- What is around it

bool AICheckCollisionHorizontal::Check(const Ptr<PlayerObj>& owner) {
  FSP_TRACK(505, owner->UniqueId);
  using Layer = LayerHelper::LayerMaskEx;
  const Fp2 place = owner->PositionFp(), size = owner->SceneCollideSize;
  const Fp step = StepHeight.Get();
  const ValueRange& distance = Distance.Get();
  const Fp direction = AIUtils::FaceDirType2DirX(owner, Dir.Get());
  // The box is the body without its lowest part: with a height of 2 and a step of 0.3 its middle
  // is 1.15 up and its height 1.7, so it spans 0.3 to 2. The step must stay below the body's
  // height, or no box is left.
  const RaycastHit2DWarp wall =
      PhysicsUtility::BoxCast({place.x, place.y + size.y * Fp::Point5 + step * Fp::Point5}, {size.x, size.y - step}, 0,
                              {direction, 0}, distance.Max, Layer::Solid | Layer::AirWall);
  // Max already limits the cast, so only Min is left to test; a hit nearer than that is a no.
  return wall && wall.distance >= distance.Min;
}

bool AICheckGroundExist::Check(const Ptr<PlayerObj>& owner) {
  FSP_TRACK(506, owner->UniqueId);
  using Continuity = BattleUtils::CheckGroundHeightContinuityResult::ResType;
  const Fp2 place = owner->PositionFp();
  const ValueRange& step = StepHeight.Get();
  const Fp there = place.x + AIUtils::FaceDirType2DirX(owner, Dir.Get()) * Distance.Get();
  // StepHeight is relative to the actor's height, but this call takes the way down as a positive
  // number: a Min of -0.3 is passed as 0.3.
  if (Consistant.Get()) {
    return BattleUtils::CheckGroundHeightContinuity(place, there, owner->SceneCollideSize.x, -step.Min, step.Max).Res !=
           Continuity::Blocked;
  }
  // Measured downwards from the highest step allowed. With -0.3 to 0.3 it starts 0.3 above the
  // actor and accepts up to 0.6; ground 0.5 below the actor is 0.8 away, and so too low. The
  // length passed is 1 more than what is accepted.
  const Fp span = step.Max - step.Min;
  return BattleUtils::GroundHeight({there, place.y + step.Max}, span + Fp(1)) <= span;
}

bool AICheckCeilingHeight::Check(const Ptr<PlayerObj>& owner) {
  FSP_TRACK(507, owner->UniqueId);
  const ValueRange& distance = Distance.Get();
  // The ray starts at the actor's position and not at its head, so the distance includes its own
  // height.
  const RaycastHit2DWarp ceiling = PhysicsUtility::Raycast(owner->PositionFp(), {0, 1}, distance.Max,
                                                           ActorDefine::CollisionFilterToLayerMask(ScanCollision.Get()));
  // Without a hit the value left here is 0, but the answer stays no even if the range holds 0.
  m_curValue = ceiling ? ceiling.distance : Fp();
  return ceiling && distance.Contains(m_curValue);
}

// ---- Values

bool AICheckPlayerValue::IsWithin(const Ptr<PlayerObj>& player) {
  // The answer is turned round afterwards when invert is set, so returning invert makes an unknown
  // value a no either way.
  if (!ActorUtil::GetPlayerValue(player, ValueType.Get(), m_curValue)) return invert;
  return Range2.Get().Contains(m_curValue);
}

bool AICheckPlayerValue::Check(const Ptr<PlayerObj>& owner) {
  FSP_TRACK(508, owner->UniqueId);
  return IsWithin(owner);
}

bool AICheckTargetValue::Check(const Ptr<PlayerObj>& owner) {
  FSP_TRACK(509, owner->UniqueId);
  const Ptr<PlayerObj> target = TargetOf(*owner);
  return target && IsWithin(target);
}

// Overrides OnCheck itself, as it stands outside AICheck: no owner is looked up, and the
// expression alone gives the value.
bool AICheckActorExpression::OnCheck() {
  FSP_TRACK(510);
  m_curValue = Expression.Use().Evaluate();
  return Range2.Get().Contains(m_curValue);
}

}  // namespace zarn::GamePlay::AINodes
