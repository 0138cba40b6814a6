#pragma once

#include "app/scripts/runtime/script_kind.h"

namespace zarn {

// Steps that many classes of script objects share.

bool ClearBullets(ActorJs_base& script);  // ends all bullets of the actor
bool ClearToKept(ActorJs_base& script);   // up to the first one tagged "noDestroy", which also ends the turn
bool HeroBirth(ActorJs_base& script);     // full MP, SP and summon points
bool SpecialKeys(ActorJs_base& script);   // one key for an attack and a skill, one for a dash and a skill
bool KillSummons(ActorJs_base& script);   // its summoned monsters die without their buffs
Step RaiseMp(int slot, Fp amount);
Step LiftHold(Fp radius);                 // allies so near may move again

}  // namespace zarn
