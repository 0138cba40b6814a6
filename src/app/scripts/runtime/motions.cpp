/*
 * Starts motions on an actor and ends them. A Move, a keyed call and a circle each become an
 * AddMotionData and end up in the StartMotion that takes one, where a missing actor or motion
 * manager gives no motion. LetDrift goes the other way and turns running motions into velocity.
 */
#include "app/scripts/runtime/motions.h"

#include "app/battle/actor/actor_count_down.h"
#include "app/scripts/runtime/buffs.h"

#include "app/battle/actor/actor_position.h"

namespace zarn {

Ptr<ActorMotion> StartMotion(const Ptr<ActorBase>& actor, const Move& move) {
  AddMotionData motion;
  motion.MotionType = move.type;
  motion.DeltaX = move.way.x;
  motion.DeltaY = move.way.y;
  motion.DurationEx = move.dur;
  motion.IsGlobalDelta = move.global;
  motion.CanInterrupt = move.interrupt;
  motion.Tag = move.tag;
  return StartMotion(actor, motion);
}

Ptr<ActorMotion> StartMotion(const Ptr<ActorBase>& actor, AddMotionData& motion) {
  return actor && actor->MotionMgr ? actor->MotionMgr->CreateMotion(&motion) : nullptr;
}

AddMotionType MotionTypeOf(const ActorCall& c) { return Named(c.p.GetS("Type", "Ease"), AddMotionType::None); }

void StartKeyedMotion(const ActorCall& c, Fp dur, Fp distance) {
  const Fp height = c.p.GetFp("Distance_y"), speed = c.p.GetFp("Speed"), cd = c.p.GetFp("MotionCD");
  const bool floats = c.p.GetFp("NoGravity") == Fp::One;
  const std::string pause = c.p.GetS("MotionCDName");
  const AddMotionType type = MotionTypeOf(c);
  // Checked before anything starts. The pause itself is set only at the end, so a call that gives
  // up for want of a speed doesn't use it up.
  if (!pause.empty() && c.actor->ActionCountDown->GetCountDown(pause) > Fp::Zero) return;
  if (dur <= Fp::Zero) {
    if (speed <= Fp::Zero) return;
    // Only the horizontal way counts: a distance of -6 at speed 12 takes 0.5, and the height is
    // covered in the same time.
    dur = MathFp::abs(distance) / speed;
  }
  StartMotion(c.actor, {type, {distance, height}, dur});
  if (floats) AddBuff(c.actor, {"nogravity", dur, 1, c.actor});
  if (!pause.empty()) c.actor->ActionCountDown->SetCountDown(pause, cd);
}

void StartCircle(const Ptr<ActorBase>& actor, Fp turn, Fp offset, Fp2 reach, MotionCurveDirection dir) {
  AddMotionData circle;
  circle.MotionType = AddMotionType::CircleCurve;
  circle.DeltaX = reach.x;
  circle.DeltaY = reach.y;
  circle.DurationEx = 99;
  circle.TrackTargetBindPos = ActorBindPos::Center;
  circle.CurveOrigin = MotionCurveOrigin::FollowCaster;
  circle.CurveDir = dir;
  circle.TimePerLoopEx = turn;
  // With a turn of 4, an offset of 1 begins a quarter of the way round.
  circle.StartTimeOffsetEx = offset;
  StartMotion(actor, circle);
}

void LetDrift(const Ptr<ActorBase>& actor, const std::string& tag, Fp2 share) {
  if (tag.empty()) return;
  Fp2 sum;
  const List<Ptr<ActorMotion>> motions = actor->MotionMgr->FindByTag(tag);
  for (const auto& motion : motions) {
    Fp2 speed;
    actor->MotionMgr->StopMotionAndConvertToPhysicalVelocity(motion, speed);
    // The shares apply to each motion before adding up: speeds {4, 2} and {2, 0} with a share of
    // {0.5, 1} give {3, 2}.
    sum += Fp2{speed.x * share.x, speed.y * share.y};
  }
  if (MathFp::maxabscomponent(sum) > Fp::Zero) actor->ActorPosition->AddVelocity(sum);
}

}  // namespace zarn
