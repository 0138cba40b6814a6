/*
 * Gives the AI entry points of PlayerObj bodies that ignore their arguments and only raise
 * NOT_BUILT.
 */
#include "app/battle/not_built.h"
#include "app/battle/player/player_obj.h"

namespace zarn {

void PlayerObj::StartAI(const std::string&, bool, bool, Ptr<ParamSet>) { NOT_BUILT("PlayerObj.StartAI"); }
void PlayerObj::StopAI(bool) { NOT_BUILT("PlayerObj.StopAI"); }
void PlayerObj::StartDefaultAI() { NOT_BUILT("PlayerObj.StartDefaultAI"); }

}  // namespace zarn
