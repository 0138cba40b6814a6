#include "app/battle/not_built.h"
#include "app/battle/player/player_mp_revert.h"
#include "app/battle/player/player_obj.h"

namespace zarn {

Fp PlayerObj::DealDamage(ActorHpLoss) {
  NOT_BUILT("PlayerObj.DealDamage");
  return {};
}
bool PlayerObj::OnBattleDamageBeHitCalcStage(Ptr<ActorHitResult>, PlayerHitResultCalcStage) {
  NOT_BUILT("PlayerObj.OnBattleDamageBeHitCalcStage");
  return false;
}
void PlayerObj::OnBattleDamageHitCalcStage(Ptr<ActorHitResult>, PlayerHitResultCalcStage) {
  NOT_BUILT("PlayerObj.OnBattleDamageHitCalcStage");
}
void PlayerObj::NotifyBeHit(Ptr<ActorHitResult>) { NOT_BUILT("PlayerObj.NotifyBeHit"); }
void PlayerObj::NotifyHitOther(Ptr<ActorHitResult>, int32_t) { NOT_BUILT("PlayerObj.NotifyHitOther"); }
void PlayerObj::AddMPOnHit(Ptr<ActorHitResult>) { NOT_BUILT("PlayerObj.AddMPOnHit"); }
void PlayerObj::ProcHealableHpOnHit(Ptr<ActorHitResult>) { NOT_BUILT("PlayerObj.ProcHealableHpOnHit"); }
void PlayerObj::NotifyKillOther(Ptr<PlayerObj>) { NOT_BUILT("PlayerObj.NotifyKillOther"); }
void PlayerObj::NotifyShieldBreak() { NOT_BUILT("PlayerObj.NotifyShieldBreak"); }
void PlayerObj::OnHPZero(bool, bool, Ptr<ActorBase>) { NOT_BUILT("PlayerObj.OnHPZero"); }
void PlayerObj::StartDieEffect(const std::string&, Fp) { NOT_BUILT("PlayerObj.StartDieEffect"); }
void PlayerObj::ForcePlayDieEffect() { NOT_BUILT("PlayerObj.ForcePlayDieEffect"); }
void PlayerObj::NotifyHitWallOrGround(RaycastHit2DWarp, Fp2) { NOT_BUILT("PlayerObj.NotifyHitWallOrGround"); }
Fp PlayerObj::GetArmorType() {
  NOT_BUILT("PlayerObj.GetArmorType");
  return {};
}
int32_t PlayerObj::GetInvincipalLevel() {
  NOT_BUILT("PlayerObj.GetInvincipalLevel");
  return 0;
}
bool PlayerObj::IsAttackable() {
  NOT_BUILT("PlayerObj.IsAttackable");
  return true;
}
void PlayerObj::Revive(Fp2) { ThrowNotBuilt("PlayerObj.Revive"); }

void PlayerObj::OnMpChanged(Fp change, int32_t slot) {
  if (!(change == Fp::Zero) && MpRevert) MpRevert->RecordMpDec(change, slot);
}

}  // namespace zarn
