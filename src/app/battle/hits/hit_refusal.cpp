/*
 * Turns the reason for a refused hit into words and writes them to the victim's log. RefuseHit
 * looks for that log first and asks TextOf for the wording only when there is one, so without a
 * log no text is built. The answer is the same either way, and a caller can return it directly.
 */
#include "app/battle/hits/hit_refusal.h"

#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_log.h"
#include "engine/core/format.h"

namespace zarn {
namespace {

const char* TextOf(HitRefusal why) {
  // The switch covers each value of HitRefusal and has no default, so that a compiler which checks
  // switches over enums can point out a value added without a text.
  switch (why) {
    case HitRefusal::BattleHolds: return "the battle is held";
    case HitRefusal::SameFaction: return "both are on one side";
    case HitRefusal::TreasureBox: return "it is a treasure box";
    case HitRefusal::Spared: return "the attacker spares it";
    case HitRefusal::AttackIsOver: return "the attack is over";
    case HitRefusal::AlreadyHit: return "this attack has hit it already";
    case HitRefusal::ExcludedTag: return "the hit leaves out one of its tags";
    case HitRefusal::InteractOnly: return "it is only to be used";
    case HitRefusal::EnoughInAction: return "the action has landed all its hits";
    case HitRefusal::TooSoonAgain: return "hits with this id have landed often enough for now";
    case HitRefusal::NoPlayerBehind: return "no player stands behind the hit";
    case HitRefusal::UnknownHitData: return "there is no such hit data";
    case HitRefusal::NotAttackable: return "it has no hit points left";
    case HitRefusal::Invincible: return "it is invincible";
    case HitRefusal::AttackerMayNot: return "the attacker may not attack";
    case HitRefusal::TakenByAction: return "its action has answered the hit";
    case HitRefusal::NothingByScript: return "a hook has made it none";
    case HitRefusal::ElementResisted: return "it resists the element";
    case HitRefusal::NoDamage: return "the damage is none";
    case HitRefusal::ShieldTookIt: return "its shield has taken the damage";
    case HitRefusal::KeepsHitPoints: return "it keeps its hit points";
  }
  // Reached only by a number cast to HitRefusal that none of the cases names; Format still gets a
  // valid string then.
  return "";
}

}  // namespace

bool RefuseHit(const Ptr<ActorBase>& attacker, const Ptr<ActorBase>& victim, HitRefusal why) {
  if (ActorLog* log = ActorLog::Of(victim)) {
    // For Invincible the entry reads "nothing from", the attacker's name, then ": it is
    // invincible".
    log->Log("Hit", Format("nothing from {0}: {1}", ActorLog::NameOf(attacker), TextOf(why)));
  }
  return false;
}

}  // namespace zarn
