/*
 * Switches the agent's actor to the named behaviour tree, optionally making it the default, and
 * then ends its own action as failed.
 */
#include "app/battle/player/ai_change_ai.h"

#include "app/battle/player/player_ai.h"
#include "app/battle/player/player_obj.h"
#include "math/trace/fsp_debuger.h"

namespace zarn::GamePlay::AINodes {

void AIChangeAI::OnExecute() {
  FSP_TRACK(540);
  const Ptr<PlayerObj> owner = PlayerAIBase::OwnerOf(agent);
  if (owner && owner->TargetMgr) owner->StartAI(std::string(newAIName.Get()), true, setDefaultAI.Get());
  EndAction(false);
}

}  // namespace zarn::GamePlay::AINodes
