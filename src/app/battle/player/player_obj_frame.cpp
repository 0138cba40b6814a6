// A player's frame: first its logic, in an order that is equal on all clients, then its view.
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/actor/actor_action_collider.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_delay_actions.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_shaker.h"
#include "app/battle/actor/actor_timing.h"
#include "app/battle/actor/modules/battle_module.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_player_statistics.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_ai.h"
#include "app/battle/player/player_combo.h"
#include "app/battle/player/player_grab.h"
#include "app/battle/player/player_mp_revert.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/battle/player/player_ui_info_board.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/ui/world/ui_bridge.h"
#include "math/support/online_hooks.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

// Advances a player by one logic step and refreshes what is seen of it. UpdateLogic settles the
// timing, runs the parts through UpdateParts in a fixed order, and only then reports the HP change
// and counts down the death effect, so these work on the outcome of the whole step. Changes of
// action arrive in OnActionChanged, which hands them on to skills, buffs, triggers and listeners.
// The view reads what the logic has left: visibility flags, render state and the hide mode of the
// buffs decide whether the renderer and the info board show.
void PlayerObj::UpdateLogic(DeltaTimeAndScale dt) {
  FSP_TRACK(412, UniqueId, PositionFp());
  const Ptr<BattleBase> battle = BattleBase::Cur;
  if (CinemaControl || !battle || battle->HoldLogic == BattleHoldLogicLevel::FullManualControlled) return;
  updateTiming(dt);
  // Two clocks run side by side, and the action time may be read only after updateTiming. If a
  // step of 0.02 comes out as 0.01 of action time, Time grows by 0.01 while the death countdown
  // still loses 0.02.
  const Fp frameTime = dt.DeltaTime(), actionTime = ActorTimingCtrl->Output.ActionTime.DeltaTime();
  Time += actionTime;
  {
    const ActionContextScope context(this);
    UpdateParts(dt, actionTime);
  }
  NotifyHpChange();
  UpdateDieEffect(frameTime);
  UpdatePickBox();
  UpdatePickState(frameTime);
  UpdateNearDeath(frameTime);
}

void PlayerObj::UpdateParts(DeltaTimeAndScale dt, Fp actionTime) {
  const Fp frameTime = dt.DeltaTime();
  const bool isTreasureBox = PVPTreasureBox != 0;
  if (Grab) Grab->DoUpdate(actionTime);
  // Cur is used unchecked because UpdateLogic has already returned without a battle. It has also
  // returned for the full hold, so a hold seen here is a weaker one, and it stops only the skills.
  const bool isHeld = BattleBase::Cur->HoldLogic != BattleHoldLogicLevel::None;
  if (!isHeld && !isTreasureBox && !IsMonster()) SkillMgr->DoUpdate(actionTime);
  ActionMgr->Update(dt);
  BuffMgr->Update(dt);
  TargetMgr->DoUpdate(frameTime);
  ActionCountDown->DoUpdate(actionTime);
  ColliderBoxMgr->UpdateBoxs(frameTime);
  ActorBehitHistory->DoUpdate(frameTime);
  if (MpRevert) MpRevert->DoUpdate(frameTime);
  TriggerMgr->DoUpdate(frameTime);
  BattleModuleManager->Update(ActorTimingCtrl->Output.ActionTime);
  FaceMovement();
  // The AI waits until OnActionChanged has seen the first idle action, and rests while the player
  // is grabbed.
  if (AI && m_FinishedBornAction && !(Grab && Grab->IsGrabbed())) AI->DoUpdate(frameTime);
  if (!isTreasureBox) Attr->Update(frameTime);
  UpdateCombo(frameTime);
  // Refreshed after the action and FaceMovement, so that the boxes can follow the action and
  // facing of this step.
  if (!isTreasureBox) BehitBoxMgr->RefreshHitBoxs();
  ActorDelayActions->UpdateDelayedFunction(frameTime);
}

void PlayerObj::FaceMovement() {
  const Ptr<GameActionLogic> action = ActionMgr->CurrentAction;
  if (!action || action->SyncMovementToDirType != ActionActorChangeFaceToMoveDirMode::ChangeDir) return;
  const Fp speed = ActorPosition->m_RealVelocityByDeltaPos.x;
  // Speeds up to the threshold keep the old facing, so tiny shifts don't flip the player. With a
  // threshold of 0.1, a speed of -0.05 changes nothing and -0.3 turns it to -1.
  if (Fp::Abs(speed) > BattleDefine::ValidMinSpeedToChangeDir) SetDirFp(MathFp::sign(speed));
}

// Triggers read the size of the ended combo.
void PlayerObj::UpdateCombo(Fp frameTime) {
  const Ptr<BattleBase> battle = BattleBase::Cur;
  const bool isFighting = battle && battle->BattleState == BattleState::Run && !battle->StopFightTimeIncrease;
  if (!isFighting || Statistics->HitTimes <= 0) return;
  Combo->Update(frameTime);
  if (Combo->LastComboBeforeReset <= 0) return;
  TriggerMgr->NotifyEvent(PlayerBattleTriggerType::ComboEnds, {}, {}, {});
  // Cleared only after the event, since its listeners need the number; if it stayed, the same
  // combo would end again on the next step.
  Combo->LastComboBeforeReset = 0;
}

void PlayerObj::NotifyHpChange() {
  // This is the net change since the last report: a fall from 100 to 70 and a heal to 90 in one
  // step give -10, and a loss healed in full gives no report.
  const Fp change = Attr->HP() - m_LastUpdateHP;
  if (change == Fp::Zero) return;
  // Stored before the listeners run, so HP they change themselves is not lost but counted in the
  // next report.
  m_LastUpdateHP = Attr->HP();
  TriggerMgr->NotifyHpChange(change);
  BuffMgr->NotifyHpChange(change);
  if (change < Fp::Zero) Statistics->OnHPReduce();
}

void PlayerObj::UpdateDieEffect(Fp frameTime) {
  if (!CurrentDieEffect) return;
  CurrentDieEffectTime -= frameTime;
  if (CurrentDieEffectTime > Fp::Zero) return;
  // With 0.03 left and steps of 0.02 the time goes to 0.01, then to -0.01, and ends on the second
  // step. The fields are cleared before the deactivation, so the countdown can't end twice.
  CurrentDieEffectTime = {};
  CurrentDieEffect = false;
  CurrentDieEffectConf = nullptr;
  DeactivateOnDeadEnd();
}

// It stays where it has landed.
void PlayerObj::UpdatePickBox() {
  // A box in the air is left free to fall; this is asked on each step, so it gets fixed on the
  // first one that finds it on the ground.
  if (PVPTreasureBox == 0 || ActorPosition->IsOffGround) return;
  if (!Attr->GetResistance(ActorAttrResistance::FixPosition)) {
    Attr->SetResistance(ActorAttrResistance::FixPosition, true);
  }
}

// ---- Changes of its action

void PlayerObj::OnActionExit(Ptr<GameActionLogic> actionOld) {
  ActorBase::OnActionExit(actionOld);
  ActorTimingCtrl->Reset();
}

void PlayerObj::OnActionChanged(Ptr<GameActionLogic> actionOld, Ptr<GameActionLogic> actionCur) {
  FSP_TRACK(413, UniqueId, actionCur ? FSPDebuger::SParam2Long(actionCur->Name) : 0);
  ActorBase::OnActionChanged(actionOld, actionCur);
  // The first idle action after birth means the born action is over. The flag keeps the battle
  // from being told again until ResetFlags opens it.
  if (!m_FinishedBornAction && actionCur && ActorDefine::IsIdleState(actionCur->ActionType)) {
    m_FinishedBornAction = true;
    if (Logger) Logger->Log("Battle", "onBornOK");
    if (BattleBase::Cur) BattleBase::Cur->NotifyPlayerBornOK(this);
  }
  // This hit belongs to the action that has just ended. The field is emptied before the record is
  // recycled and before skills, buffs and triggers are told, so none of them finds a used record
  // there.
  if (const Ref<ActorHitResult> hit = std::exchange(LastHitResultInCurAction, nullptr)) hit->Recycle();
  SkillMgr->NotifyActionChanged(actionOld, actionCur);
  BuffMgr->OnActionChanged(actionOld, actionCur);
  if (actionCur) TriggerMgr->TriggerAct(actionCur->Name);
  ActionChangeEvent.Raise(actionOld, actionCur);
}

// ---- Its view

void PlayerObj::UpdateVisual(DeltaTimeAndScale dt) {
  if (CinemaControl || !RenderActiveState()) return;
  ActorBase::UpdateVisual(dt);
  ActionMgr->EffectRotateUpdate();
  if (const Ptr<ActorEffectMgr> effects = EffectMgr()) {
    // Effects take the real time of the frame with the scale of the action, so they slow down
    // together with it. The shaker and the info board below use the frame time instead.
    DeltaTimeAndScale time;
    time.SetRealTimeAndScale(dt.m_RealDeltaTime, ActorTimingCtrl->Output.ActionTime.m_TimeScale);
    effects->DoUpdate(time);
  }
  const float seconds = static_cast<float>(dt.DeltaTime());
  if (ActorModel && ActorModel->RendererShaker) ActorModel->RendererShaker->DoUpdate(seconds);
  if (UIInfoBoard) UIInfoBoard->DoUpdate(seconds);
  UpdateRendererVisibility();
  ArmorFx->DoUpdate();
  MpFx->DoUpdate();
}

void PlayerObj::UpdateRendererVisibility() {
  const Ptr<ActorVisualBase> renderer = Renderer();
  if (!renderer || !BuffMgr) return;
  // HideObject switches the whole game object off, while HideRenderer leaves it active and only
  // stops the drawing, as the two visibility flags do.
  const ActorHideBodyType hidden = BuffMgr->BuffAttr.HideBody;
  const bool isActive = hidden != ActorHideBodyType::HideObject;
  GameObject& object = renderer->gameObject();
  // This runs on each visible frame, so the object is switched only when its state differs.
  if (object.activeSelf() != isActive) {
    object.SetActive(isActive);
    if (!isActive && EffectMgr()) EffectMgr()->ForceStopDelayedDeactivateEffect();
  }
  renderer->SetRendererVisible(IsVisibleGrass && IsVisibleHide && hidden != ActorHideBodyType::HideRenderer);
}

Ptr<PlayerUIInfoBoard> PlayerObj::RecheckInfoBoard(bool forceRefresh) {
  if (!ActorModel) return {};
  const bool isHidden = Attr->GetResistance(ActorAttrResistance::NoUIBar) || !IsVisibleGrass || !IsVisibleHide;
  if (isHidden || !RenderActiveState()) {
    // Only a board that already exists is disabled, so hiding a player never creates one. The
    // caller gets null, though UIInfoBoard keeps its last value.
    if (const auto& bridge = ActorModel->UIBridge; bridge && bridge->GetInstance()) bridge->SetEnabled(false);
    return {};
  }
  UIInfoBoard = ShowInfoBoard();
  // A board bound to another player, or to none, is bound to this one; one already bound is left
  // alone unless a refresh is forced.
  if (UIInfoBoard && (forceRefresh || UIInfoBoard->Player != this)) UIInfoBoard->SetPlayer(this);
  return UIInfoBoard;
}

Ptr<PlayerUIInfoBoard> PlayerObj::ShowInfoBoard() {
  const Ptr<Moxa::UI::UIBridge> bridge = ActorModel->UIBridge;
  if (!bridge) return {};
  if (!bridge->GetInstance()) bridge->InitInstance();
  bridge->SetEnabled(true);
  if (!bridge->IsManual()) bridge->m_offHeight = 0;
  // The board sits at the top of the collider: a height of 1.8 puts it at a local y of 1.8.
  bridge->transform().SetLocalPosition({0, static_cast<float>(GlobalSceneColliderRect().height()), 0});
  const Ptr<GameObject> board = bridge->GetInstance();
  return board ? board->GetComponent<PlayerUIInfoBoard>() : nullptr;
}

void PlayerObj::PlaceInfoBoard() {
  if (ActorModel && ActorModel->UIBridge) ActorModel->UIBridge->ManualUpdate();
}

void PlayerObj::BuffChangedPostRefresh() { RecheckInfoBoard(false); }

void PlayerObj::SetVisibleGrass(bool visible) { SetVisible(IsVisibleGrass, visible); }
void PlayerObj::SetVisibleHide(bool visible) { SetVisible(IsVisibleHide, visible); }

void PlayerObj::SetVisible(bool& flag, bool visible) {
  // The flag is written before the recheck, which reads both flags, and an unchanged value costs
  // no refresh.
  if (std::exchange(flag, visible) == visible) return;
  RecheckInfoBoard(false);
  PlaceInfoBoard();
}

bool PlayerObj::SetRenderActive(bool active) {
  if (!ActorBase::SetRenderActive(active)) return false;
  RecheckInfoBoard(false);
  PlaceInfoBoard();
  return true;
}

}  // namespace zarn
