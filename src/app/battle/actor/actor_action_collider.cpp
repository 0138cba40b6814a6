#include "app/battle/actor/actor_action_collider.h"

#include "app/battle/not_built.h"

namespace zarn {

void ActorActionCollider::InitWithOwner(Ptr<ActorBase>, Fp, Fp2, Fp2, int32_t, bool) {
  ThrowNotBuilt("ActorActionCollider.InitWithOwner");
}
void ActorActionCollider::setGlobalPos(Fp2) { ThrowNotBuilt("ActorActionCollider.setGlobalPos"); }
void ActorActionCollider::DoUpdate(Fp) { NOT_BUILT("ActorActionCollider.DoUpdate"); }
void ActorActionCollider::SetDisable() { ThrowNotBuilt("ActorActionCollider.SetDisable"); }

Ptr<ActorActionCollider> ActorActionColliderMgr::AddBoxByConf(Ptr<ActionCollideBox>) {
  ThrowNotBuilt("ActorActionColliderMgr.AddBoxByConf");
}
Ptr<ActorActionCollider> ActorActionColliderMgr::AddBox(Fp2, Fp2, Fp, int32_t, bool) {
  ThrowNotBuilt("ActorActionColliderMgr.AddBox");
}
Ptr<ActorActionCollider> ActorActionColliderMgr::FindByTag(const std::string&) const {
  NOT_BUILT("ActorActionColliderMgr.FindByTag");
  return {};
}
void ActorActionColliderMgr::UpdateBoxs(Fp) { NOT_BUILT("ActorActionColliderMgr.UpdateBoxs"); }
void ActorActionColliderMgr::DisableAll() { ThrowNotBuilt("ActorActionColliderMgr.DisableAll"); }

}  // namespace zarn
