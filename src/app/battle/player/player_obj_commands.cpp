#include "app/battle/not_built.h"
#include "app/battle/player/player_obj.h"

namespace zarn {

void PlayerObj::UseHealthFlask(bool) { ThrowNotBuilt("PlayerObj.UseHealthFlask"); }
void PlayerObj::ChangeAddHpAction(bool) { ThrowNotBuilt("PlayerObj.ChangeAddHpAction"); }
void PlayerObj::AddChatCommandPVP(int32_t) { ThrowNotBuilt("PlayerObj.AddChatCommandPVP"); }
void PlayerObj::AddExitCommandPVP(int32_t) { ThrowNotBuilt("PlayerObj.AddExitCommandPVP"); }
void PlayerObj::AddOpenBoxCommandPVP(int32_t) { ThrowNotBuilt("PlayerObj.AddOpenBoxCommandPVP"); }
void PlayerObj::AddPotentialCommandPVP(int32_t, int32_t) { ThrowNotBuilt("PlayerObj.AddPotentialCommandPVP"); }
void PlayerObj::AddBlessCommandPVP(int32_t, int32_t) { ThrowNotBuilt("PlayerObj.AddBlessCommandPVP"); }
void PlayerObj::AddPotentialRemoveCommandPVP(int32_t) { ThrowNotBuilt("PlayerObj.AddPotentialRemoveCommandPVP"); }
void PlayerObj::AddDropItemCommandPVP(int32_t) { ThrowNotBuilt("PlayerObj.AddDropItemCommandPVP"); }
void PlayerObj::AddWormHoleCommandPVP(int32_t, int32_t, int32_t) { ThrowNotBuilt("PlayerObj.AddWormHoleCommandPVP"); }
int32_t PlayerObj::AddPotentialAddCommandPVP(int32_t) { ThrowNotBuilt("PlayerObj.AddPotentialAddCommandPVP"); }
void PlayerObj::AddBlessPVP(int32_t, int32_t) { ThrowNotBuilt("PlayerObj.AddBlessPVP"); }
void PlayerObj::AddPotentialPVP(int32_t) { ThrowNotBuilt("PlayerObj.AddPotentialPVP"); }
int32_t PlayerObj::AddPotentialBoxPVP(int32_t) { ThrowNotBuilt("PlayerObj.AddPotentialBoxPVP"); }
void PlayerObj::CreateDropItem(int32_t) { ThrowNotBuilt("PlayerObj.CreateDropItem"); }
void PlayerObj::PlayerWormHoleMove(Fp2, Fp2, Fp, bool, const std::string&) {
  ThrowNotBuilt("PlayerObj.PlayerWormHoleMove");
}
void PlayerObj::EnterPickState(Ptr<ActorBase>, int32_t) { ThrowNotBuilt("PlayerObj.EnterPickState"); }
void PlayerObj::ClearPickState(bool) { NOT_BUILT("PlayerObj.ClearPickState"); }
void PlayerObj::UpdatePickState(Fp) { NOT_BUILT("PlayerObj.UpdatePickState"); }
void PlayerObj::WaitRoomForceState(bool) { ThrowNotBuilt("PlayerObj.WaitRoomForceState"); }
void PlayerObj::CalcPotentialTotalAttr() { ThrowNotBuilt("PlayerObj.CalcPotentialTotalAttr"); }
void PlayerObj::DestroyInteractableObj() { NOT_BUILT("PlayerObj.DestroyInteractableObj"); }
void PlayerObj::UpdatgeVisualScale(float) { ThrowNotBuilt("PlayerObj.UpdatgeVisualScale"); }
void PlayerObj::PlayBornAction(Fp2) { ThrowNotBuilt("PlayerObj.PlayBornAction"); }
int32_t PlayerObj::GetMainHeroIndexInBattle() const {
  NOT_BUILT("PlayerObj.GetMainHeroIndexInBattle");
  return -1;
}
int32_t PlayerObj::GetStageClearDelayTimeMs() const {
  NOT_BUILT("PlayerObj.GetStageClearDelayTimeMs");
  return 0;
}

}  // namespace zarn
