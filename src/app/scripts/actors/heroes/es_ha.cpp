/*
 * Registers the heroes "es" and "ha", whose rows share birth and cleanup steps. "es" adds a
 * function that slides to a height; "ha" adds an action for when it is alone, a counter against
 * hits, and a step on becoming ready that may put on a buff for its effects.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/scripts/actors/heroes/hero_tools.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/hits.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/timing.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {
namespace {

// It blocks the hit, and answers it.
bool Counter(ActorCall& c) {
  if (!c.player) return true;
  std::string action = c.p.GetS("action");
  const std::string better = c.p.GetS("newAction"), effect = c.p.GetS("effect");
  const Fp less = c.p.GetFp("damageReduction", 1), chance = c.p.GetFp("prob", 1), cd = c.p.GetFp("cd");
  // The last digit is cut off to get the trigger: 69013 becomes 6901. Anything below 10 becomes 0,
  // which means no trigger.
  const int trigger = static_cast<int32_t>(c.p.GetFp("triggerid") / 10);
  const bool isSkill = c.p.GetB("isSkill");
  // Against an attacker with this buff there is neither a block nor a counter.
  if (FindBuff(c.hit->Attacker, "3006")) return true;
  BlockHit(c.hit, less);
  if (trigger != 0 && !better.empty() && Trigger(c.player, trigger)) action = better;
  PlayEffect(c.player, effect);
  c.hit->TargetHitTurnFace = -c.hit->AttackFace;
  // The hit has been blocked by now, so a failed chance or a running countdown costs just the
  // answer and not the protection.
  if (action.empty() || !ChanceOrEqual(chance) || c.actor->ActionCountDown->GetCountDown(action) > Fp::Zero) {
    return true;
  }
  if (isSkill) ActorFuncUtils::ChangeSkill(c.player, action);
  else c.actor->ActionMgr->ChangeAction(action);
  c.actor->ActionCountDown->SetCountDown(action, cd);
  // Set just once the counter has begun, so that the hit's own reaction does not take its place.
  c.hit->DestPassiveActionEnable = false;
  return false;
}

bool ReplaceEffects(ActorJs_base& script) {
  const Ptr<PlayerObj> hero = AsPlayer(script.Actor);
  if (hero && hero->TriggerMgr->FindTrigger(10914, false)) AddBuff(hero, {"ha_ReplaceEffect", 9999, 1, hero});
  return true;
}

}  // namespace

void AddHeroesEsHa(ScriptKinds& k) {
  k["es"] = {.trace = {.born = 4062, .ready = 4063, .gone = 4064}, .born = {HeroBirth}, .gone = {ClearToKept}};
  k["es"].functions["MatchYAction"] = SlideToHeight;

  k["ha"] = {.trace = {.born = 4065, .ready = 4066, .gone = 4067},
             .born = {HeroBirth},
             .ready = {ReplaceEffects},
             .gone = {ClearToKept}};
  ActorFuncs& f = k["ha"].functions;
  f["NoTargetAction"] = ActWhenAlone;
  f["BehitCounter"] = Counter;
}

}  // namespace zarn
