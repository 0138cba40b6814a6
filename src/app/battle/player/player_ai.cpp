#include "app/battle/not_built.h"
#include "app/battle/player/player_ai.h"
#include "engine/graph/behaviour_tree.h"

namespace zarn {

bool PlayerAI_Treelet::IsValid() const {
  NOT_BUILT("PlayerAI_Treelet.IsValid");
  return false;
}
bool PlayerAI_Treelet::Init(Ptr<PlayerObj>, const std::string&) {
  NOT_BUILT("PlayerAI_Treelet.Init");
  return false;
}
void PlayerAI_Treelet::StartAI(Ptr<ParamSet>) { NOT_BUILT("PlayerAI_Treelet.StartAI"); }
void PlayerAI_Treelet::StopAI() { NOT_BUILT("PlayerAI_Treelet.StopAI"); }
void PlayerAI_Treelet::Release() { NOT_BUILT("PlayerAI_Treelet.Release"); }
void PlayerAI_Treelet::DoUpdate(Fp) { NOT_BUILT("PlayerAI_Treelet.DoUpdate"); }
void PlayerAI_Treelet::OnBeHit(Ptr<ActorHitResult>) { NOT_BUILT("PlayerAI_Treelet.OnBeHit"); }

}  // namespace zarn
