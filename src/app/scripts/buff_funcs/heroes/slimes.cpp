/*
 * Runs a slime that chases a target, grows up and clings to victims, along with a blood-drawing
 * hold and a jump to a bullet. The buff "slm_self" carries the chase: its start sets up a motion,
 * its repeat grows the slime, and its end stops the motion and puts the looks back. The victim's
 * "slm_slow" refers to the slime as c.by and takes "slm_self" from it when the hold breaks or
 * ends.
 */
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "app/scripts/runtime/motions.h"

namespace zarn {
namespace {

void FollowTarget(BuffCall& c) {
  AddMotionData follow;
  follow.MotionType = AddMotionType::FollowTarget;
  follow.DurationEx = c.Dur();
  follow.TrackAccelerateEx = 14;
  follow.TrackDurEx = 999;
  follow.TrackInitSpeedEx = 5;
  follow.MaxSpeedEx = 10;
  follow.CanInterrupt = follow.NoTargetEndAction = follow.EndMotionOnTrackArrived = false;
  // StopFollowing finds the motion by this tag, so both strings must stay the same.
  follow.Tag = "followMotion";
  if (c.actor->ActionMgr) c.actor->ActionMgr->ChangeAction("run");
  StartMotion(c.actor, follow);
  if (c.actor->Renderer())
    c.actor->Renderer()->SetSortingOrder(static_cast<int32_t>(LayerHelper::ESortingLayer::MidEffectFront), 999);
  // Grown slimes are larger only while they follow; StopFollowing sets them back to 1.
  if (HasTag(c.actor, "BigSlmGreen")) c.actor->SetScale(1.2_fp);
}

void StopFollowing(BuffCall& c) {
  if (!c.player) return;
  const List<Ptr<ActorMotion>> motions = c.actor->MotionMgr->FindByTag("followMotion");
  for (const auto& motion : motions) {
    Fp2 speed;
    c.actor->MotionMgr->StopMotionAndConvertToPhysicalVelocity(motion, speed);
  }
  // Undoes the sorting order of FollowTarget, which needs the model's original layer as well as a
  // renderer.
  if (c.actor->Renderer() && c.actor->ActorModel)
    c.actor->Renderer()->SetSortingOrder(c.actor->ActorModel->OriginalRenderLayer, -1);
  if (HasTag(c.actor, "BigSlmGreen")) c.actor->SetScale(1);
}

void HoldVictim(BuffCall& c) {
  if (HasTag(c.actor, "Monster")) AddBuff(c.actor, {"1103", Fp::Point5, Fp::Point05, c.by});
  const bool shrinks = c.actor->BaseID() == 351102 || c.actor->BaseID() == 351104;
  // Loses 0.02 a call and stops at 0.02, so the scale can't reach zero or turn negative.
  if (shrinks) c.actor->SetScale(MathFp::max(c.actor->Scale() - Fp::Point02, Fp::Point02));
  const Fp2 away = MathFp::abs(c.by->PositionFp() - c.actor->PositionFp());
  // The hold lasts while the slime is within 1.5 sideways and 2 up or down, and itself no higher
  // than 1.5. Breaking one of these limits ends it.
  if (away.x <= 1.5_fp && away.y <= 2 && Height(c.by) <= 1.5_fp) return;
  RemoveBuff(c.by, "slm_self");
  EndSoon(c.buff);
}

void GrowUp(BuffCall& c) {
  if (!c.player) return;
  // Grows by 0.02 a call up to 0.98. From 0.5 that takes about 24 calls, and the next one makes it
  // a monster with its own AI.
  if (c.actor->Scale() < Fp::One - Fp::Point02) return c.actor->SetScale(c.actor->Scale() + Fp::Point02);
  if (HasTag(c.actor, "BigSlmGreen")) return;
  c.player->StartAI("AI351102", true, true);
  // The tag keeps a grown slime from being changed over again. It goes on before "slm_self" is
  // removed, because StopFollowing looks for it to reset the scale.
  AddTag(c.actor, "BigSlmGreen");
  c.actor->TagMgr->RemoveTag("bati");
  c.actor->ChangeFaction(static_cast<int32_t>(ActorFaction::Monster));
  RemoveBuff(c.actor, "slm_self");
  EndSoon(c.buff);
}

bool IsDrawingBlood(const BuffCall& c) { return ActionOf(c.by).starts_with("attack2_get"); }

void ArriveAtBullet(BuffCall& c) {
  const List<Ptr<BulletObj>> bullets = OwnBullets(c.actor, "teacher_kkbullet", "TS1025013");
  if (!bullets.empty()) {
    const Ptr<BulletObj> bullet = bullets[0];
    c.actor->SetPositionFp(bullet->PositionFp());
    const Fp time = c.actor->ActionMgr->Time;
    if (Height(c.actor) > Fp::Point2 && time > Fp::Zero) {
      // Above 0.2 the actor switches to the air action at the time already reached, so it goes on
      // from there and doesn't begin anew.
      ActionChangeParams air;
      air.Name = "teacherskillAir";
      air.StartingTime = time;
      c.actor->ActionMgr->ChangeActionByParams(air);
    }
    bullet->OnActionChangeToDestroy();
  }
  // Given even if no bullet was found and the actor stayed where it was.
  for (const char* buff : {"kk_transmit_out", "dodge", "3006_ResIgnoreDash"})
    AddBuff(c.actor, {buff, Fp::Point5, 1, c.actor});
}

}  // namespace

void AddHeroesSlimes(BuffFuncs& f) {
  f["Start_slm_self"] = FollowTarget;
  f["End_slm_self"] = StopFollowing;
  f["Repeat_slm_slow"] = HoldVictim;
  f["End_slm_slow"] = [](BuffCall& c) { RemoveBuff(c.by, "slm_self"); };
  f["Repeat_slm_self"] = GrowUp;
  // Pairs with the repeat below, which ends the buff once the other has left its "attack2_get"
  // action. Here it is sent to "attack2_end" only if it is still in that action.
  f["End_slm_draw_blood"] = [](BuffCall& c) {
    if (IsDrawingBlood(c)) c.by->ActionMgr->ChangeAction("attack2_end");
  };
  f["Repeat_slm_draw_blood"] = [](BuffCall& c) {
    if (!IsDrawingBlood(c)) EndSoon(c.buff);
  };
  f["End_kk_transmit"] = ArriveAtBullet;
}

}  // namespace zarn
