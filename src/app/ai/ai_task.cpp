/*
 * Looks the actor up from the agent on each run, so that an action whose actor is gone ends as
 * failed, and a check answers no, before the subclass's hook could meet a null owner.
 */
#include "app/ai/ai_task.h"

#include "app/battle/actor/actor_log.h"
#include "app/battle/player/player_ai.h"
#include "app/battle/player/player_obj.h"

namespace zarn::GamePlay::AINodes {

Ptr<PlayerObj> AIAction::Owner() const { return PlayerAIBase::OwnerOf(agent); }

void AIAction::Log(const PlayerObj& owner, const std::string& text) {
  if (owner.Logger) owner.Logger->Log("AI", text);
}

void AIDeed::OnExecute() {
  const Ptr<PlayerObj> owner = Owner();
  EndAction(owner && Do(owner));
}

bool AICheck::OnCheck() {
  const Ptr<PlayerObj> owner = PlayerAIBase::OwnerOf(agent);
  return owner && Check(owner);
}

}  // namespace zarn::GamePlay::AINodes
