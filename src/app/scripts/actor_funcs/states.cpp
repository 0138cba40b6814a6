/*
 * Small functions with which a script changes the state of its actor, its hero or its player:
 * team, tags, stored parameters, AI variables and checks to skip. They read their arguments from
 * c.p and write the result straight to the object, where other scripts can find it.
 */
#include "app/ai/ai_utils.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/player/player_grab.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/held.h"

namespace zarn {
namespace {

void SetVariableOfAI(ActorCall& c) {
  const std::string name = c.p.GetS("name");
  const Fp value = c.p.GetFp("value"), cd = c.p.GetFp("cd");
  if (!c.player) return;
  // The variable's name is also the key of the countdown. With cd 2 a second call within that time
  // leaves the value alone; with cd 0 each call sets it.
  if (cd > Fp::Zero) {
    if (c.player->ActionCountDown->GetCountDown(name) > Fp::Zero) return;
    c.player->ActionCountDown->SetCountDown(name, cd);
  }
  AIUtils::SetAIFloat(c.player, name, value);
}

}  // namespace

void AddStates(ActorFuncs& f) {
  f["ChangeTeam"] = [](ActorCall& c) { c.actor->ChangeFaction(c.p.GetI("team")); };
  f["SetTag"] = [](ActorCall& c) { c.actor->TagMgr->SetTag(c.p.GetS("tag")); };
  f["AppendTag"] = [](ActorCall& c) { c.actor->TagMgr->AppendTag(c.p.GetS("tag")); };
  f["RemoveTag"] = [](ActorCall& c) { c.actor->TagMgr->RemoveTag(c.p.GetS("tag")); };
  f["SetExtParams"] = [](ActorCall& c) {
    if (!c.root) return;
    // A missing value is an error as soon as there is a root; without one the call ends quietly
    // above.
    if (!c.p.Has("value")) throw ArgumentError("SetExtParams needs a value");
    ParamsOf(c.root).Set(c.p.GetS("key"), c.p.json["value"]);
  };
  f["ChangeParamValue"] = [](ActorCall& c) {
    const std::string key = c.p.GetS("key");
    const Fp delta = c.p.GetFp("delta");
    ParamSet& params = ParamsOf(c.actor);
    // Adds to what the actor itself holds, while SetExtParams writes to the root.
    params.Set(key, params.GetFp(key) + delta);
  };
  f["SetAIVariable"] = SetVariableOfAI;
  f["SetSkipFuncs"] = [](ActorCall& c) {
    using enum ActorPositionSkipFunctions;
    const bool overlap = c.p.GetI("SkipOverlapCheck") > 0, ground = c.p.GetI("SkipStayOnGround") > 0;
    // Assigned, not added: a flag that isn't asked for in this call is cleared.
    c.actor->ActorPosition->SkipFuncs = (overlap ? SkipOverlapCheck : None) | (ground ? SkipStayOnGround : None);
  };
  f["ClearGrab"] = [](ActorCall& c) { c.player->Grab->Clear(); };
}

}  // namespace zarn
