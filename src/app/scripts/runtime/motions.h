#pragma once

#include <string>

#include "app/battle/action/items/motion_items.h"
#include "app/battle/actor/motion/actor_motion.h"
#include "app/scripts/runtime/calls.h"

namespace zarn {

// A motion that needs little: StartMotion(c.actor, {AddMotionType::Linear, {0, 2}, Fp::Point2}).
struct Move {
  AddMotionType type = AddMotionType::Linear;
  Fp2 way = {};           // x counts towards the front, unless it is global
  Fp dur = 1;
  bool global = false;
  bool interrupt = true;  // it ends when the action changes
  std::string tag = {};
};

// None without an actor, or for a kind that isn't known.
Ptr<ActorMotion> StartMotion(const Ptr<ActorBase>& actor, const Move& move);
Ptr<ActorMotion> StartMotion(const Ptr<ActorBase>& actor, AddMotionData& motion);
// The kind that the parameter "Type" names: without one it eases out, and an unknown one starts nothing.
AddMotionType MotionTypeOf(const ActorCall& c);
// As the parameters of a call describe it: "Type", "Speed" for a motion without a duration, "Distance_y", "NoGravity",
// and a pause of its own, "MotionCDName" and "MotionCD".
void StartKeyedMotion(const ActorCall& c, Fp dur, Fp distance);
// It circles around its caster, one turn in so many seconds, and begins so far into it.
void StartCircle(const Ptr<ActorBase>& actor, Fp turn, Fp offset, Fp2 reach = {2, 2},
                 MotionCurveDirection dir = MotionCurveDirection::FaceDir);
// Ends the motions with this tag. The actor goes on by itself, with such a share of their speed on each axis.
void LetDrift(const Ptr<ActorBase>& actor, const std::string& tag, Fp2 share);

}  // namespace zarn
