/*
 * Advances an actor's current action by one frame and applies whatever depends on its time:
 * motion, grab state, collision size, sounds, the ending and platform limits. Update hands the
 * slice from startTime to Time first to the action runner and then to the type-specific proc;
 * either can cut the frame short, since the action may have been replaced. Endings go through
 * EndAction, and the position is settled last so that KeepOnPlatform can compare where the frame
 * began with where it ended. The remaining methods turn effects towards a direction, record
 * collisions and stop sounds.
 */
#include "app/audio/sonavox_audio_assist.h"
#include "app/battle/action/action_logic_group.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/action_type_procs.h"
#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_dir.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_timing.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/motion/actor_motion.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/core/battle_define.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_grab.h"
#include "app/battle/player/player_instruction_match.h"
#include "app/battle/player/player_obj.h"
#include "fixed/fp_math.h"
#include "math/support/pvp_define.h"

namespace zarn {

void ActionMgr::Update(DeltaTimeAndScale dt) {
  FSP_TRACK(2547, dt.m_DeltaTime);
  m_actionChangeLimit.clear();
  const Fp startTime = Time;
  Attr.ResetInFrame();
  if (!CurrentAction) return;

  const Fp2 from = Owner->PositionFp();
  const Fp actionTime = Owner->ActorTimingCtrl->Output.ActionTime.m_DeltaTime;
  const Fp motionTime = Owner->ActorTimingCtrl->Output.MotionTime.m_DeltaTime;
  // Time stops at the duration: with 0.49 elapsed, a step of 0.03 and a duration of 0.5, Time
  // becomes 0.5 and the time passed is 0.01, not 0.03.
  Time = MathFp::min(Time + actionTime, CurrentAction->TotalDuration);

  const bool isFixed = Owner->Attr->GetResistance(ActorAttrResistance::FixPosition);
  ActorMotionMgr::FrameUpdateResult motions;
  if (!isFixed) {
    Owner->ActorPosition->FrameStart(motionTime);
    // Motions run on their own time, which can differ from action time, so their span is not
    // clipped to TotalDuration.
    motions = Owner->MotionMgr->Update(startTime, startTime + motionTime);
  }
  // Reading and clearing the flag in one step reports a new action once, not on each later frame.
  if (std::exchange(m_ActionChangedFresh, false)) Owner->OnNewActionStartUpdate(LastAction, CurrentAction);

  // Each of these may change the action. The frame of the old one ends there.
  const Fp passed = Time - startTime;
  if (!ActionRunner.ActionUpdate(CurrentAction, startTime, Time)) return;
  if (!ActionTypeSpecific->OnActionUpdate(this, passed)) return;

  const Ptr<PlayerObj> player = Owner->AsPlayer();
  if (player && player->Grab) player->Grab->UpdateGrab(Attr.CurGrab, CurrentAction, startTime, Time, true, true);
  // A zero width means that the action sets no box of its own, so the default size is put back.
  const bool hasOwnSize = Attr.OverrideSelfColBox.x != Fp::Zero;
  Owner->ChangeSceneCollideSize(hasOwnSize ? Attr.OverrideSelfColBox : Owner->DefaultSceneCollideSize);
  if (player && player->InstructionMatch &&
      player->InstructionMatch->InstructionMatchUpdate(CurrentAction, Attr.CurInstructionMatch, passed)) {
    return;
  }
  PlayAudio(PvpDefine::GetFloatSafe(startTime), PvpDefine::GetFloatSafe(Time));

  if (Time >= CurrentAction->TotalDuration && !EndAction(dt.m_DeltaTime, startTime)) return;
  const bool haveMotionsEnded = motions.MotionRemainCount <= 0 && motions.JustEndedCount >= 1;
  if (haveMotionsEnded && CurrentAction->AutoEndActionWhenMotionEnds && !EndAction(dt.m_DeltaTime, startTime)) return;

  // A fixed actor had no FrameStart, so it must skip the matching Update and FrameEnd too.
  if (isFixed) return;
  Owner->ActorPosition->Update(motionTime);
  Owner->ActorPosition->FrameEnd(dt.m_DeltaTime);
  if (motions.JustEndedCount >= 1 && MathFp::maxabscomponent(motions.InheritVelocity) > Fp::Zero) {
    Owner->ActorPosition->AddVelocity(motions.InheritVelocity);
  }
  if (Attr.PlatformMoveLimitConf && !SkipPlatformContinuityCheck) KeepOnPlatform(from);
}

bool ActionMgr::EndAction(Fp dt, Fp startTime) {
  if (!ActionRunner.ActionTimeEnd(CurrentAction)) return false;
  ActionTypeSpecific->OnActionTimeEnd(this, MathFp::max(dt - (Time - startTime), Fp::Zero));
  return true;
}

// Follows the ground from the old position to the new x. If the way is blocked, the actor goes to
// the last x it could reach, at its old height. In the air there is no ground to follow, so
// nothing is limited.
void ActionMgr::KeepOnPlatform(Fp2 from) {
  FSP_TRACK(2546, from);
  if (Owner->ActorPosition->IsOffGround) return;
  using Result = BattleUtils::CheckGroundHeightContinuityResult;
  const Result way =
      BattleUtils::CheckGroundHeightContinuity(from, Owner->PositionFp().x, Owner->SceneCollideSize.x,
                                               ActorDefine::ActorStepDownHeight, ActorDefine::ActorStepUpHeight);
  if (way.Res == Result::ResType::Blocked) Owner->SetPositionFp({way.LastMovableX, from.y});
}

void ActionMgr::EffectRotateUpdate() {
  const Ptr<ActorEffectMgr> effects = Owner->EffectMgr();
  if (!CurrentAction || !effects) return;
  const Fp face = Owner->DirFp();
  // Multiplying x by the facing mirrors the direction: moving left (-1) while facing left (-1)
  // gives 1, the same angle as moving right while facing right.
  const auto turnTo = [&](Fp2 direction) {
    effects->SetRotation(face, ActorUtil::DeltaPos2Angle(direction.x * face, direction.y));
  };
  switch (CurrentAction->MotionControlEffectRot) {
    case ActionLogicRotationType::ToDeltaPos: {
      const Fp2 velocity = Owner->ActorPosition->RealVelocityByDeltaPos();
      // At or below this speed the last rotation is kept, so an actor that comes to rest does not
      // make its effects jump.
      if (MathFp::maxabscomponent(velocity) > BattleDefine::ValidMinSpeedToChangeDir) turnTo(velocity);
      break;
    }
    case ActionLogicRotationType::ToDir: turnTo(Owner->ActorDir->m_Dir); break;
    case ActionLogicRotationType::ToTarget:
      if (const Ptr<ActorBase> target = Owner->TargetMgr ? Owner->TargetMgr->GetDefaultTarget() : nullptr) {
        turnTo(MathFp::normalizesafe(target->PositionFp() - Owner->PositionFp()));
      }
      break;
    default:
      // Without a rotation mode the angle is reset only when the facing differs from the one kept
      // by the last call.
      if (face != m_lastEffectRotateDir) effects->SetRotation(face, Fp::Zero);
  }
  m_lastEffectRotateDir = face;
}

bool ActionMgr::OnBattleDamageHitCalcStage(Ptr<ActorHitResult> hitRes, PlayerHitResultCalcStage calcStage) {
  FSP_TRACK(2545, static_cast<int32_t>(calcStage));
  return CurrentAction && ActionRunner.ProcActionSwitchByDamageCalcStage(CurrentAction, calcStage, Time, hitRes);
}

void ActionMgr::NotifyActorCollision(RaycastHit2DWarp rcHit) {
  FSP_TRACK(2544);
  // The hit is stamped with action time, which starts anew with an action, not with the actor's
  // own clock.
  Attr.LastRaycastHitInAction = rcHit;
  Attr.LastRaycastHitInActionTime = Time;
}

// ---- Sound

void ActionMgr::PlayAudio(float from, float to) {
  FSP_TRACK(2543, from, to);
  const bool isSameAction = LastAction && LastAction->Name == CurrentAction->Name;
  for (const Ref<SonavoxAudio>& audio : CurrentAction->Audios) {
    // The span is half-open: a sound at 0.2 plays in the frame from 0.2 to 0.25 but not in the one
    // from 0.15 to 0.2, so adjoining frames do not play it twice.
    if (audio->Time < from || audio->Time >= to || !ActionRunner.Check(audio->ConditionGroup).Passed) continue;
    // When an action follows one of the same name, cues ending in "_loop" are not started again,
    // while the others are.
    if (!isSameAction || !audio->Cue.ends_with("_loop")) Owner->PlayAudio(audio->Cue);
  }
}

void ActionMgr::StopAudio(Ptr<GameActionLogic> action) {
  FSP_TRACK(2542);
  const Ptr<SonavoxAudioAssist> player = Owner->AudioAssist();
  if (!player) return;
  for (const Ref<SonavoxAudio>& audio : action->Audios) {
    player->StopSoundByCue(audio->Cue, audio->StopWhenChangeAction);
  }
}

// The flag picks whose sounds stop, the previous action's or the current one's. Effects are
// stopped either way, even when that action is null.
void ActionMgr::ExternalStopAudioAndEffect(bool last) {
  FSP_TRACK(2541, last);
  if (const Ptr<GameActionLogic> action = last ? LastAction : CurrentAction) StopAudio(action);
  if (const Ptr<ActorEffectMgr> effects = Owner->EffectMgr()) effects->ExternalStopActionEffect();
}

}  // namespace zarn
