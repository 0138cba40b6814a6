#pragma once

#include "app/scripts/actors/aiming.h"
#include "app/scripts/runtime/held.h"
#include "app/vfx/playing_effect.h"

namespace zarn {

// The elite spider: it catches somebody with its web, reels the prey in and bites, or climbs up and drops on it.
class ActorJs_zz_elite : public ActorJs_aiming {
 public:
  HIDDEN Held<PlayerObj> m_attachedActor;  // that the web holds
  Fp2 m_attachRayDir;
  Fp m_distRadius = 99;                    // further away, the prey is pulled hard
  Fp m_dragTimer;
  Fp2 m_fallTargetPos, m_liftUpTargetPos;
  HIDDEN PlayingEffect m_tempCatchVfx, m_catchLinkVfx, m_liftLinkVfx, m_linkEndVfx;

  void Renew() override;
  void ReleaseAttachedTarget();
  HIDDEN void ActAndRest(const std::string& action);  // at once, and then not for a while
  void StickToTarget(Ptr<PlayerObj> target);
  // A line that replaces the last one, and where it ends on a wall.
  HIDDEN void GenerateWebLineFx(PlayingEffect& line, Fp2 from, Fp2 to, Fp lifeTime, bool makeWebEnd,
                                const Ptr<ActorBase>& target = {});
};

}  // namespace zarn
