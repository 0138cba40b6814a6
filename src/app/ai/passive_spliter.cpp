/*
 * Runs an actor's usual branch, connection 0, until a hit calls for one of the others.
 * ExecuteBeHit starts that reaction within the hit and, if it is still running afterwards, keeps
 * its port in m_runningPassivePort. Perform then executes that port instead of connection 0, until
 * OnReset sets the field back to -1.
 */
#include "app/ai/passive_spliter.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/player/player_ai.h"
#include "app/battle/player/player_obj.h"
#include "engine/graph/graph.h"
#include "math/trace/fsp_debuger.h"

namespace zarn::GamePlay::AINodes {

using Treelet::Status;

Status AIPlayerPassiveSpliter::Perform(const Ptr<Object>& agent, Treelet::Blackboard& blackboard) {
  FSP_TRACK(527, m_runningPassivePort);
  const Ptr<PlayerObj> owner = PlayerAIBase::OwnerOf(agent);
  if (!owner || out.empty()) return Status::Failure;
  if (m_runningPassivePort > 0 && IsPort(m_runningPassivePort)) return To(m_runningPassivePort).Execute(agent, blackboard);
  // With no reaction under way, connection 0 must not act while the actor is in a passive state,
  // so the node rests instead of failing.
  if (ActorDefine::IsPassiveState(owner->ActionMgr->CurrentActionType())) return Status::Resting;
  return To(0).Execute(agent, blackboard);
}

// An empty Reaction has port 0, which ExecuteBeHit takes as no reaction. The buffs can switch off
// each kind of reaction by its own flag in StopAIBehitProc.
AIPlayerPassiveSpliter::Reaction AIPlayerPassiveSpliter::ReactionTo(const ActorHitResult& hit,
                                                                    const PlayerObj& owner) const {
  using Filter = BattleHitPassiveTypeFilter;
  const Filter stopped = owner.BuffMgr ? owner.BuffMgr->BuffAttr.StopAIBehitProc : Filter::None;
  switch (hit.DestActionType) {
    case ActionType::None:
      // A hit that leads to no action still counts if it was armored.
      if (hit.BeHitType != BattleActorBehitType::Armored || Has(stopped, Filter::HitArmor) || !IsHitArmorPortValid())
        return {};
      return {HitArmorPort.Get(), HitArmorCD.Get()};
    case ActionType::Passive:
      if (Has(stopped, Filter::HitBack) || !IsHitbackPortValid()) return {};
      return {HitBackPort.Get(), HitBackCD.Get()};
    case ActionType::PassiveFly:
    case ActionType::PassiveLie:
      if (Has(stopped, Filter::HitFly) || !IsHitflyPortValid()) return {};
      return {HitFlyPort.Get(), HitFlyCD.Get()};
    default: return {};
  }
}

void AIPlayerPassiveSpliter::ExecuteBeHit(PlayerAI_Treelet& runner, Treelet::Blackboard& blackboard,
                                          Ptr<ActorHitResult> hitResult) {
  FSP_TRACK(528, m_runningPassivePort);
  const Ptr<PlayerObj> owner = runner.Owner();
  // A hit during a reaction is ignored, so the first one is neither restarted nor replaced.
  if (m_runningPassivePort > 0 || !owner) return;
  const Reaction reaction = ReactionTo(*hitResult, *owner);
  // Port 0 passes IsPort but is the usual branch, so it can't serve as a reaction.
  if (reaction.port < 1) return;
  To(reaction.port).Reset();
  // A reaction that ends at once takes over nothing and starts no cooldown. The graph is asked
  // after the call, as the branch itself may have stopped it.
  if (To(reaction.port).Execute(&runner, blackboard) != Status::Running || !graph()->isRunning()) return;
  m_runningPassivePort = reaction.port;
  status = Status::Running;  // so that the next update goes on with it
  // The usual branch was left halfway, so it has to begin anew later.
  To(0).Reset();
  if (reaction.cooldown > Fp::Zero) runner.SetBehitProcCD(reaction.cooldown);
}

void AIPlayerPassiveSpliter::OnReset() {
  FSP_TRACK(529, m_runningPassivePort);
  m_runningPassivePort = -1;
  for (const Treelet::Connection& connection : out) connection.Reset();
}

}  // namespace zarn::GamePlay::AINodes
