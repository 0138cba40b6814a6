#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/core/pointers.h"

namespace zarn {

// Hits with one id land only so often on a victim within a time. What counts as the same attacker, and as the same action
// of his, is up to the caller; either may be none.
class HIDDEN RepeatRule {
 public:
  RepeatRule(Ptr<ActorBase> victim, Ref<ActionHitData> hit, Ptr<ActorBase> attacker, std::string attackerAction);

  bool MayLand() const;
  void Remember(const Ptr<ActorBase>& rootCaster) const;  // once it has landed

 private:
  const Ptr<ActorBase> victim, attacker;
  const Ref<ActionHitData> hit;
  const std::string attackerAction;
  const bool isLimited;
};

}  // namespace zarn
