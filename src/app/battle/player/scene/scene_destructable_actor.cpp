#include "app/battle/not_built.h"
#include "app/battle/player/scene/scene_destructable_actor.h"

namespace zarn {

void SceneDestructableActor::Init(Ptr<zarn::ActorSettings>, Ptr<SceneDestructableActorPlacement>) {
  ThrowNotBuilt("SceneDestructableActor.Init");
}
bool SceneDestructableActor::SearchAndChangePhase(Ptr<ActorHitResult>) {
  NOT_BUILT("SceneDestructableActor.SearchAndChangePhase");
  return false;
}
bool SceneDestructableActor::ChangeVfxDir(Ptr<ActorHitResult>, const List<Ptr<VFXEffectPlayer>>&) {
  NOT_BUILT("SceneDestructableActor.ChangeVfxDir");
  return false;
}
void SceneDestructableActor::ActivateVfxs(const List<Ptr<VFXEffectPlayer>>&) {
  NOT_BUILT("SceneDestructableActor.ActivateVfxs");
}
void SceneDestructableActor::DeactivateVfxs(const List<Ptr<VFXEffectPlayer>>&) {
  NOT_BUILT("SceneDestructableActor.DeactivateVfxs");
}
void SceneDestructableActor::setBehitBox() { NOT_BUILT("SceneDestructableActor.setBehitBox"); }
void SceneDestructableActor::setAudioAssist() { NOT_BUILT("SceneDestructableActor.setAudioAssist"); }
void SceneDestructableActor::UpdateLogic(DeltaTimeAndScale) { NOT_BUILT("SceneDestructableActor.UpdateLogic"); }
Fp SceneDestructableActor::DealDamage(ActorHpLoss) {
  NOT_BUILT("SceneDestructableActor.DealDamage");
  return {};
}
void SceneDestructableActor::NotifyBeHit(Ptr<ActorHitResult>) { NOT_BUILT("SceneDestructableActor.NotifyBeHit"); }
void SceneDestructableActor::NotifyInteract(Ptr<ActorHitResult>) {
  NOT_BUILT("SceneDestructableActor.NotifyInteract");
}
void SceneDestructableActor::OnHPZero(bool, bool, Ptr<ActorBase>) { NOT_BUILT("SceneDestructableActor.OnHPZero"); }
void SceneDestructableActorPlacement::Awake() { NOT_BUILT("SceneDestructableActorPlacement.Awake"); }

}  // namespace zarn
