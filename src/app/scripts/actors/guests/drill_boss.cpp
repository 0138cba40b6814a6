/*
 * Sets up the second and third phase with their lasers, and turns arrows and spears back, which it
 * knows by the name of their current action.
 */
#include "app/scripts/actors/guests/drill_tools.h"

#include "app/battle/action/action_mgr.h"

namespace zarn {

bool RepelShaft(const Ptr<ActorBase>& shaft, const std::string& force) {
  // With "Pierce", "ArrowPierce" becomes "ArrowBack1" and "SpearPierce" becomes "SpearBack". The
  // shaft must not be null.
  const std::string action = shaft->ActionMgr->CurrentActionName();
  const bool isArrow = action == "Arrow" + force;
  if (!isArrow && action != "Spear" + force) return false;
  shaft->ActionMgr->ChangeAction(isArrow ? "ArrowBack1" : "SpearBack");
  return true;
}

// The phases that only shoot a beam, and what the others build on
void AddGuestsDrillBoss(ScriptKinds& k) {
  ScriptKind& second = k["drillboss_morve2"];
  // Replaces the whole kind, so AddGuestsDrillRocks must add its functions afterwards. The same
  // holds for the third phase and the drones.
  second = {.trace = {.map = 3071, .born = 3069, .gone = 3070}, .gone = {ClearToKept}};
  second += Lasers({.text = "HitboxWidth=0.5f;RotateUpdateInterval=0.02;FireStart=0.3,0.6"});
  ScriptKind& third = k["drillboss_morve3"];
  third = {.trace = {.map = 3077, .born = 3072, .dead = 3073, .gone = 3074}, .dead = {ClearToKept}, .gone = {ClearToKept}};
  third += Lasers({.text = "HitboxWidth=0.5f;RotateUpdateInterval=0.02;FireStart=0.2,1"});
}

}  // namespace zarn
