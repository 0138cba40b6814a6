#include "app/scripts/runtime/motions.h"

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

}  // namespace zarn
