#include "app/battle/actor/actor_base.h"

#include "app/battle/not_built.h"

namespace zarn {

ActorBase::ActorBase() = default;
ActorBase::~ActorBase() = default;
std::string ActorBase::ActionGroupID() const {
  NOT_BUILT("ActorBase.ActionGroupID");
  return {};
}
std::string ActorBase::ActionScriptName() const {
  NOT_BUILT("ActorBase.ActionScriptName");
  return {};
}
std::string ActorBase::ActorName() const {
  NOT_BUILT("ActorBase.ActorName");
  return {};
}
int32_t ActorBase::BaseID() const {
  NOT_BUILT("ActorBase.BaseID");
  return {};
}
Fp2 ActorBase::BornPosition() const {
  NOT_BUILT("ActorBase.BornPosition");
  return {};
}
Ptr<ActorEffectMgr> ActorBase::EffectMgr() const {
  NOT_BUILT("ActorBase.EffectMgr");
  return {};
}
Ptr<ActorVisualBase> ActorBase::Renderer() const {
  NOT_BUILT("ActorBase.Renderer");
  return {};
}
Ptr<SonavoxAudioAssist> ActorBase::AudioAssist() const {
  NOT_BUILT("ActorBase.AudioAssist");
  return {};
}
Ptr<GameObject> ActorBase::gameObject() const {
  NOT_BUILT("ActorBase.gameObject");
  return {};
}
void ActorBase::SetCaster(Ptr<ActorBase>) { ThrowNotBuilt("ActorBase.SetCaster"); }
Ptr<ActorBase> ActorBase::RootCaster() const {
  NOT_BUILT("ActorBase.RootCaster");
  return {};
}
RectFp ActorBase::GlobalSceneColliderRect() const {
  NOT_BUILT("ActorBase.GlobalSceneColliderRect");
  return {};
}
void ActorBase::ChangeSceneCollideSize(Fp2) { ThrowNotBuilt("ActorBase.ChangeSceneCollideSize"); }
void ActorBase::ChangeDefaultSceneCollideSize(Fp2) { ThrowNotBuilt("ActorBase.ChangeDefaultSceneCollideSize"); }
Fp ActorBase::DirFp() const {
  NOT_BUILT("ActorBase.DirFp");
  return {};
}
void ActorBase::SetDirFp(Fp) { ThrowNotBuilt("ActorBase.SetDirFp"); }
float ActorBase::Dir() const {
  NOT_BUILT("ActorBase.Dir");
  return {};
}
void ActorBase::SetDir(float) { ThrowNotBuilt("ActorBase.SetDir"); }
void ActorBase::FixPreDir() { ThrowNotBuilt("ActorBase.FixPreDir"); }
void ActorBase::FixPreAnim() { ThrowNotBuilt("ActorBase.FixPreAnim"); }
void ActorBase::refreshVisualTransformScale() { NOT_BUILT("ActorBase.refreshVisualTransformScale"); }
void ActorBase::setVisualTransformScale(float) { ThrowNotBuilt("ActorBase.setVisualTransformScale"); }
void ActorBase::SetPositionFp(Fp2) { ThrowNotBuilt("ActorBase.SetPositionFp"); }
Vector2 ActorBase::Position() const {
  NOT_BUILT("ActorBase.Position");
  return {};
}
void ActorBase::SetPosition(Vector2) { ThrowNotBuilt("ActorBase.SetPosition"); }
void ActorBase::SetPostionVector3(Vector3) { ThrowNotBuilt("ActorBase.SetPostionVector3"); }
void ActorBase::SetPositionTeleport(Vector2) { ThrowNotBuilt("ActorBase.SetPositionTeleport"); }
void ActorBase::SetScale(Fp) { ThrowNotBuilt("ActorBase.SetScale"); }
int32_t ActorBase::PlayAudio(const std::string&) { ThrowNotBuilt("ActorBase.PlayAudio"); }
int32_t ActorBase::TsPlayAudio(int32_t) { ThrowNotBuilt("ActorBase.TsPlayAudio"); }
void ActorBase::InitPubComponents() { ThrowNotBuilt("ActorBase.InitPubComponents"); }
void ActorBase::initScript() { ThrowNotBuilt("ActorBase.initScript"); }
void ActorBase::AutoSetCollisionLayerMaskByActorResistance() {
  ThrowNotBuilt("ActorBase.AutoSetCollisionLayerMaskByActorResistance");
}
void ActorBase::updateTiming(DeltaTimeAndScale) { NOT_BUILT("ActorBase.updateTiming"); }
bool ActorBase::IsSkipPhysical() const {
  NOT_BUILT("ActorBase.IsSkipPhysical");
  return {};
}
void ActorBase::SyncTransform() { NOT_BUILT("ActorBase.SyncTransform"); }
bool ActorBase::IsAirMove() const {
  NOT_BUILT("ActorBase.IsAirMove");
  return {};
}
void ActorBase::ChangeFaction(int32_t) { ThrowNotBuilt("ActorBase.ChangeFaction"); }
void ActorBase::OnBuffUpdate(Ptr<Buff>) { NOT_BUILT("ActorBase.OnBuffUpdate"); }
void ActorBase::OnBuffRemove(const std::string&) { NOT_BUILT("ActorBase.OnBuffRemove"); }
void ActorBase::BindGameObjectForServer(Ptr<GameObject>) { ThrowNotBuilt("ActorBase.BindGameObjectForServer"); }
void ActorBase::DoDrawGizmos() { ThrowNotBuilt("ActorBase.DoDrawGizmos"); }
void ActorBase::SetNearDeath(bool) { ThrowNotBuilt("ActorBase.SetNearDeath"); }
void ActorBase::UpdateNearDeath(Fp) { NOT_BUILT("ActorBase.UpdateNearDeath"); }
float ActorBase::GetReviveInteractTime(Fp) const {
  NOT_BUILT("ActorBase.GetReviveInteractTime");
  return {};
}
float ActorBase::GetOpenInteractTime(float) const {
  NOT_BUILT("ActorBase.GetOpenInteractTime");
  return {};
}
bool ActorBase::EffectBaseReplace(std::string&) { ThrowNotBuilt("ActorBase.EffectBaseReplace"); }
bool ActorBase::EffectSkinReplace(std::string&) { ThrowNotBuilt("ActorBase.EffectSkinReplace"); }
std::string ActorBase::ToString() const {
  NOT_BUILT("ActorBase.ToString");
  return {};
}
void ActorBase::UpdateAll(DeltaTimeAndScale) { NOT_BUILT("ActorBase.UpdateAll"); }
void ActorBase::UpdateLogic(DeltaTimeAndScale) { NOT_BUILT("ActorBase.UpdateLogic"); }
void ActorBase::UpdateVisual(DeltaTimeAndScale) { NOT_BUILT("ActorBase.UpdateVisual"); }
void ActorBase::DeactivateOnDeadEnd() { ThrowNotBuilt("ActorBase.DeactivateOnDeadEnd"); }
void ActorBase::DeactivateOnDeadEndOnForce() { ThrowNotBuilt("ActorBase.DeactivateOnDeadEndOnForce"); }
void ActorBase::ReleaseOnRecycle() { NOT_BUILT("ActorBase.ReleaseOnRecycle"); }
void ActorBase::ReleaseFinal() { NOT_BUILT("ActorBase.ReleaseFinal"); }
bool ActorBase::IsLockableTargetBy(Ptr<ActorBase>) {
  NOT_BUILT("ActorBase.IsLockableTargetBy");
  return {};
}
Fp ActorBase::DealDamage(ActorHpLoss) { ThrowNotBuilt("ActorBase.DealDamage"); }
Fp ActorBase::DealDamageSimple(Ptr<ActorBase>, Fp, EAttrElementType) { ThrowNotBuilt("ActorBase.DealDamageSimple"); }
void ActorBase::ChangeSceneColliderSize(Fp2) { ThrowNotBuilt("ActorBase.ChangeSceneColliderSize"); }
void ActorBase::NotifyBeHit(Ptr<ActorHitResult>) { NOT_BUILT("ActorBase.NotifyBeHit"); }
void ActorBase::NotifyInteract(Ptr<ActorHitResult>) { NOT_BUILT("ActorBase.NotifyInteract"); }
void ActorBase::NotifyHitOther(Ptr<ActorHitResult>, int32_t) { NOT_BUILT("ActorBase.NotifyHitOther"); }
void ActorBase::NotifyCasterDie(Ptr<ActorBase>) { NOT_BUILT("ActorBase.NotifyCasterDie"); }
void ActorBase::OnActionChangeEmpty(Ptr<GameActionLogic>) { NOT_BUILT("ActorBase.OnActionChangeEmpty"); }
void ActorBase::OnActionChangeToDestroy() { NOT_BUILT("ActorBase.OnActionChangeToDestroy"); }
void ActorBase::OnActionExit(Ptr<GameActionLogic>) { NOT_BUILT("ActorBase.OnActionExit"); }
void ActorBase::OnActionChanged(Ptr<GameActionLogic>, Ptr<GameActionLogic>) {
  NOT_BUILT("ActorBase.OnActionChanged");
}
void ActorBase::OnNewActionStartUpdate(Ptr<GameActionLogic>, Ptr<GameActionLogic>) {
  NOT_BUILT("ActorBase.OnNewActionStartUpdate");
}
void ActorBase::OnDirChanged(Fp, Fp) { NOT_BUILT("ActorBase.OnDirChanged"); }
Fp ActorBase::GetArmorType() {
  NOT_BUILT("ActorBase.GetArmorType");
  return {};
}
bool ActorBase::IsAttackable() {
  NOT_BUILT("ActorBase.IsAttackable");
  return {};
}
int32_t ActorBase::GetInvincipalLevel() {
  NOT_BUILT("ActorBase.GetInvincipalLevel");
  return {};
}
void ActorBase::OnHPZero(bool, bool, Ptr<ActorBase>) { NOT_BUILT("ActorBase.OnHPZero"); }
Fp2 ActorBase::TransformPointToGlobal(Fp2, ActorGetDirectionType) {
  NOT_BUILT("ActorBase.TransformPointToGlobal");
  return {};
}
Fp2 ActorBase::TransformPointToLocal(Fp2) {
  NOT_BUILT("ActorBase.TransformPointToLocal");
  return {};
}
Fp2 ActorBase::TransformDirToGlobal(Fp2, ActorGetDirectionType) {
  NOT_BUILT("ActorBase.TransformDirToGlobal");
  return {};
}
Fp2 ActorBase::TransformDirToLocal(Fp2, ActorGetDirectionType) {
  NOT_BUILT("ActorBase.TransformDirToLocal");
  return {};
}
Fp2 ActorBase::GetGlobalPosByBindPosType(ActorBindPos) {
  NOT_BUILT("ActorBase.GetGlobalPosByBindPosType");
  return {};
}
void ActorBase::SetRendererRotation(Fp) { ThrowNotBuilt("ActorBase.SetRendererRotation"); }
void ActorBase::BuffChangedPostRefresh() { ThrowNotBuilt("ActorBase.BuffChangedPostRefresh"); }
void ActorBase::NotifyHitWallOrGround(RaycastHit2DWarp, Fp2) { NOT_BUILT("ActorBase.NotifyHitWallOrGround"); }
bool ActorBase::OnBattleDamageBeHitCalcStage(Ptr<ActorHitResult>, PlayerHitResultCalcStage) {
  NOT_BUILT("ActorBase.OnBattleDamageBeHitCalcStage");
  return {};
}
void ActorBase::OnBattleDamageHitCalcStage(Ptr<ActorHitResult>, PlayerHitResultCalcStage) {
  NOT_BUILT("ActorBase.OnBattleDamageHitCalcStage");
}
void ActorBase::SetLogicActive(bool, bool) { ThrowNotBuilt("ActorBase.SetLogicActive"); }
bool ActorBase::SetRenderActive(bool) { ThrowNotBuilt("ActorBase.SetRenderActive"); }
bool ActorBase::SetAudioActive(bool) { ThrowNotBuilt("ActorBase.SetAudioActive"); }
void ActorBase::SetVisibleGrass(bool) { ThrowNotBuilt("ActorBase.SetVisibleGrass"); }
void ActorBase::SetVisibleHide(bool) { ThrowNotBuilt("ActorBase.SetVisibleHide"); }
void ActorBase::OnMpChanged(Fp, int32_t) { NOT_BUILT("ActorBase.OnMpChanged"); }
void ActorBase::DebugDump(std::string&) { NOT_BUILT("ActorBase.DebugDump"); }

}  // namespace zarn
