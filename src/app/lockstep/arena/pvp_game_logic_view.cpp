// What only this client sees: the warning of poison, and its own hero a little ahead of the logic.
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/world/world_room_model_logic.h"
#include "app/lockstep/arena/pvp_game_logic.h"
#include "app/lockstep/driver/lock_step_manager.h"
#include "math/support/pvp_define.h"

namespace zarn {

namespace {

// The name under which ShowPoison starts the effect and later finds it again to stop it, so both
// must use this one constant.
constexpr const char* poisonSignal = "Scene/PVP_signal_circle_01";
// The one value of a room's PoisonState that brings up the warning; with any other value it is
// hidden.
constexpr int32_t poisoned = 2;
constexpr float poisonCheckSeconds = 1;
constexpr float blendOutSeconds = 0.6f;
constexpr float runSpeed = 0.9f, slideSpeed = 0.8f;  // ahead of the logic, as shares of its own

void ShowPoison(PlayerObj& hero, bool isShown) {
  const Ptr<ActorEffectMgr> effects = hero.EffectMgr();
  if (!effects) return;
  if (!isShown) return effects->StopEffect(poisonSignal, false);
  effects->StartEffect(poisonSignal, hero.GetGlobalPosByBindPosType(ActorBindPos::Center), {1, 1}, 0,
                       static_cast<int32_t>(LayerHelper::ESortingLayer::MidEffectFront), 1, true, ActorHitEffectCheck::All);
}

}  // namespace

void PvpGameLogic::UpdateView(float delta) {
  UpdatePoisonEffect(delta);
  UpdateLocalDirChanged(delta);
}

// Compares the state of the hero's room with what is shown about once a second instead of for each
// picture. While a reconnect is running, or before the battle, its hero and its world exist, not
// even the timer moves.
void PvpGameLogic::UpdatePoisonEffect(float delta) {
  const Ptr<BattleBase> battle = BattleBase::Cur;
  if (PvpDefine::IsPVPReconnect() || !battle || !battle->PlayerSelf || !battle->WorldMgr) return;
  m_poisonEffectTime += delta;
  if (m_poisonEffectTime <= poisonCheckSeconds) return;
  m_poisonEffectTime = 0;
  PlayerObj& self = *battle->PlayerSelf;
  const Ptr<WorldRoomModelLogic> room = battle->WorldMgr->FindCurrentPlayerRoom();
  const bool isOut = self.Attr->IsHPZero() || self.PVPExit;
  // A hero with no HP, one that has left the fight and one outside of any room all count as not
  // poisoned, so a warning that is still showing goes away at the next check.
  const bool isShown = !isOut && room && room->PoisonState == poisoned;
  // The exchange stores the new state and yields the old one, so the effect is started or stopped
  // only when the state changes, not again at each check.
  if (std::exchange(m_poisonEffect, isShown) != isShown) ShowPoison(self, isShown);
}

// ---- The local hero turns and runs before the relay has answered

bool PvpGameLogic::IsSelfPlayerEnabled() const {
  // The precondition of all that follows: StopPrediction, AwaitLogic and UpdateLocalDirChanged
  // dereference the hero, its actor and the visual object without checking them again.
  return LocalPreTest && BattleBase::Cur && BattleBase::Cur->PlayerSelf && m_selfPvpActor && m_selfPvpActor->VisualObject();
}

void PvpGameLogic::PlayerSelfDirChanged(Fp2 dir) {
  if (!IsSelfPlayerEnabled()) return;
  // Stored even if the hero isn't standing or the stick was let go: AwaitLogic takes an x of zero
  // as the sign to end the prediction.
  m_localMoveDir = dir;
  PlayerObj& self = *BattleBase::Cur->PlayerSelf;
  if (dir.x == Fp::Zero || self.ActionMgr->CurrentActionName() != self.ActionMgr->DefaultStandAction) return;
  self.setVisualTransformScale(dir.x > Fp::Zero ? 1 : -1);
  self.PreDir = true;
  if (self.Renderer()) self.Renderer()->SetCurrentAnimation(m_selfRunAnimName);
  // From here on UpdateLocalDirChanged sets the time of the run animation by hand, beginning 0.1 s
  // into it.
  self.PreRunAnim = true;
  m_localRunAnimTime = 0.1f;
  // The logic has half a second to begin running too. AwaitLogic counts this down and ends the
  // prediction if it runs out first.
  m_selfPvpActor->VisualObject()->m_preMoveTime = 0.5f;
}

void PvpGameLogic::StopPrediction() const { m_selfPvpActor->VisualObject()->StopPreMove(blendOutSeconds); }

// Once the logic runs as well, the picture stays ahead by what the way to the relay takes.
void PvpGameLogic::AwaitLogic(float delta) const {
  VisualObject& seen = *m_selfPvpActor->VisualObject();
  const ActionMgr& actions = *BattleBase::Cur->PlayerSelf->ActionMgr;
  const std::string action = actions.CurrentActionName();
  const bool runs = action == actions.DefaultRunAction || action == actions.DefaultRunStartAction;
  seen.m_preMoveTime -= delta;
  const bool isOver = seen.m_preMoveTime <= 0 || m_localMoveDir.x == Fp::Zero;
  // Standing means that the command hasn't come back yet, so the wait goes on. An action that is
  // neither standing nor running has taken over the hero, and the prediction must give way at
  // once.
  if (isOver || (!runs && action != actions.DefaultStandAction)) return StopPrediction();
  if (!runs) return;
  constexpr float frameMs = 33, leastSeconds = 0.3f, mostOnTheWay = 0.5f;
  const auto clock = LockStepManager::Instance();
  const bool isConnected = clock && clock->IsConnected();
  // With a ping of 60 this is (60 + 33) * 3.2 / 1000, about 0.3 s, and with leastSeconds the
  // picture stays ahead for about 0.6 s. From a ping of 124 on the cap of 0.5 s holds, which makes
  // 0.8 s. Without a connection only the 0.3 s are left.
  const float onTheWay = isConnected ? (static_cast<float>(clock->GetNetPing()) + frameMs) * 3.2f / 1000 : 0;
  // Zero ends the waiting, so AwaitLogic isn't called again until the stick starts a new run;
  // m_preTimeEx now measures what is left of the prediction.
  seen.m_preMoveTime = 0;
  seen.m_preTimeEx = std::min(onTheWay, mostOnTheWay) + leastSeconds;
}

void PvpGameLogic::UpdateLocalDirChanged(float delta) {
  if (!IsSelfPlayerEnabled()) return;
  PlayerObj& self = *BattleBase::Cur->PlayerSelf;
  VisualObject& seen = *m_selfPvpActor->VisualObject();
  if (self.PreRunAnim && self.Renderer()) {
    self.Renderer()->SetAnimationTime(m_localRunAnimTime);
    m_localRunAnimTime += delta * runSpeed;
    if (m_localRunAnimTime >= m_selfRunAnimTime) m_localRunAnimTime = 0;
  }
  // Comes before the check of m_preTimeEx, because AwaitLogic may set it, and its countdown then
  // starts with this same picture.
  if (seen.m_preMoveTime > 0) AwaitLogic(delta);
  if (seen.m_preTimeEx > 0) {
    seen.m_preTimeEx -= delta;
    if (seen.m_preTimeEx <= 0) StopPrediction();
  }
  if (!seen.IsPreMove() || !seen.m_transform) return;
  Vector3 place = seen.m_transform->position();
  // Only x is predicted, and only on the visual object's transform. With the stick fully to the
  // right, a MoveSpeed of 5 and a picture of 0.02 s, the hero slides by 5 * 0.02 * 0.8 = 0.08.
  place.x += PvpDefine::GetFloatSafe(m_localMoveDir.x) * PvpDefine::GetFloatSafe(self.Attr->FinalAttr.MoveSpeed) * delta *
             slideSpeed;
  seen.m_transform->SetPosition(place);
}

}  // namespace zarn
