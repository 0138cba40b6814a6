/*
 * Decides whether a hit may land again on the same victim, by asking the victim's hit history
 * beforehand and adding to it afterwards.
 */
#include "app/battle/hits/repeat_rule.h"

#include "app/battle/action/action_logic_runner.h"
#include "app/battle/action/items/hit_data.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_behit_box_mgr.h"

namespace zarn {

// isLimited is declared last, so it is set last and has to read this->hit: the parameter of that
// name has been moved from by then.
RepeatRule::RepeatRule(Ptr<ActorBase> victim, Ref<ActionHitData> hit, Ptr<ActorBase> attacker, std::string attackerAction)
    : victim(victim),
      attacker(attacker),
      hit(std::move(hit)),
      attackerAction(std::move(attackerAction)),
      isLimited(this->hit->PreventHitBySameBoxIdDuration > Fp::Zero && !this->hit->Id.empty() && victim->ActorBehitHistory) {
}

bool RepeatRule::MayLand() const {
  // Without a limit the history is not touched, as there may be none.
  return !isLimited || victim->ActorBehitHistory->CheckCanHit(attacker, attackerAction, hit->Id);
}

void RepeatRule::Remember(const Ptr<ActorBase>& rootCaster) const {
  if (!isLimited || !victim || !victim->ActorBehitHistory) return;
  const ActionContextScope context(rootCaster);
  // The limit is worked out anew for each hit that is remembered, while the context of the root
  // caster is in force.
  const int32_t most = hit->PreventHitBySameBoxIdMaxTimesEx.Evaluate();
  victim->ActorBehitHistory->AddBehitIdRec(attacker, attackerAction, hit->Id, hit->PreventHitBySameBoxIdDuration, most);
}

}  // namespace zarn
