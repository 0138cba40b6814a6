#include "app/battle/actor/bullet_obj.h"

#include "app/battle/not_built.h"

namespace zarn {

void BulletObj::Init(Ptr<ActorBase>, Ptr<ActionLogicGroup>, Ptr<zarn::ActorSettings>,
                     Ref<BulletConfigFixedPointWrap>) {
  ThrowNotBuilt("BulletObj.Init");
}
void BulletObj::StartBullet(Ref<SkillActivateFixedPointWrap>, const std::string&, Fp2) {
  ThrowNotBuilt("BulletObj.StartBullet");
}
void BulletObj::ChangeDir2(Fp2) { ThrowNotBuilt("BulletObj.ChangeDir2"); }
Fp2 BulletObj::GetDir2() const {
  NOT_BUILT("BulletObj.GetDir2");
  return {};
}
void BulletObj::UpdateLogic(DeltaTimeAndScale) { NOT_BUILT("BulletObj.UpdateLogic"); }
void BulletObj::UpdateVisual(DeltaTimeAndScale) { NOT_BUILT("BulletObj.UpdateVisual"); }
void BulletObj::ReleaseOnRecycle() { NOT_BUILT("BulletObj.ReleaseOnRecycle"); }
Fp BulletObj::DealDamage(ActorHpLoss) { ThrowNotBuilt("BulletObj.DealDamage"); }
void BulletObj::NotifyBeHit(Ptr<ActorHitResult>) { NOT_BUILT("BulletObj.NotifyBeHit"); }
void BulletObj::NotifyHitOther(Ptr<ActorHitResult>, int32_t) { NOT_BUILT("BulletObj.NotifyHitOther"); }
void BulletObj::OnActionChangeEmpty(Ptr<GameActionLogic>) { NOT_BUILT("BulletObj.OnActionChangeEmpty"); }
void BulletObj::OnActionChangeToDestroy() { NOT_BUILT("BulletObj.OnActionChangeToDestroy"); }
void BulletObj::OnActionExit(Ptr<GameActionLogic>) { NOT_BUILT("BulletObj.OnActionExit"); }
void BulletObj::OnActionChanged(Ptr<GameActionLogic>, Ptr<GameActionLogic>) {
  NOT_BUILT("BulletObj.OnActionChanged");
}
bool BulletObj::IsAttackable() {
  NOT_BUILT("BulletObj.IsAttackable");
  return {};
}
int32_t BulletObj::GetInvincipalLevel() {
  NOT_BUILT("BulletObj.GetInvincipalLevel");
  return {};
}
void BulletObj::OnHPZero(bool, bool, Ptr<ActorBase>) { NOT_BUILT("BulletObj.OnHPZero"); }
bool BulletObj::OnBattleDamageBeHitCalcStage(Ptr<ActorHitResult>, PlayerHitResultCalcStage) {
  NOT_BUILT("BulletObj.OnBattleDamageBeHitCalcStage");
  return {};
}
void BulletObj::OnBattleDamageHitCalcStage(Ptr<ActorHitResult>, PlayerHitResultCalcStage) {
  NOT_BUILT("BulletObj.OnBattleDamageHitCalcStage");
}
void BulletObj::DebugDump(std::string&) { NOT_BUILT("BulletObj.DebugDump"); }

}  // namespace zarn
