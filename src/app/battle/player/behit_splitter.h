#pragma once

#include "app/battle/fwd.h"
#include "engine/graph/node.h"

namespace zarn {

// The node of a behaviour tree to which hits are sent: it chooses how the actor reacts.
class BehitSplitter : public Treelet::Node {
 public:
  HIDDEN virtual void ExecuteBeHit(PlayerAI_Treelet& runner, Treelet::Blackboard& blackboard,
                                   Ptr<ActorHitResult> hitResult) = 0;
};

}  // namespace zarn
