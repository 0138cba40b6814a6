#include "app/battle/actor/actor_action_collider.h"

#include "app/battle/action/items/state_items.h"
#include "app/battle/actor/actor_base.h"
#include "math/physics/physics_utility.h"
#include "math/support/pvp_define.h"

namespace zarn {

void ActorActionCollider::InitWithOwner(Ptr<ActorBase> owner, Fp duration, Fp2 localCenter, Fp2 size, int32_t layer,
                                        bool bind) {
  Owner = owner;
  TimeRemain = duration;
  Bind = bind;
  m_bindLocalPos = localCenter;
  gameObject().layer = layer;
  gameObject().SetActive(true);
  const Fp2 center = owner->TransformPointToGlobal(localCenter);
  ColFloat = gameObject().GetOrAddComponent<BoxCollider2D>();
  ColFloat->SetSize(PvpDefine::GetVec2Safe(size));
  if (PhysicsUtility::PhysicsType != 0) {
    ColFp = gameObject().GetOrAddComponent<CorvexPhysics::Hybrid::B2BoxCollider2D>();
    ColFp->SetSize(size);
    ColFp->AddToWorld(PhysicsUtility::B2Physics2D, center, Fp::Zero, Corvex::Dynamics::BodyType::DynamicBody);
  }
  setGlobalPos(center);
}

void ActorActionCollider::setGlobalPos(Fp2 center) {
  const Vector2 seen = PvpDefine::GetVec2Safe(center);
  transform().SetPosition({seen.x, seen.y, 0});
  if (ColFp && ColFp->GetEnabled()) ColFp->SetB2Transform(center, Fp::Zero);
}

void ActorActionCollider::DoUpdate(Fp dt) {
  TimeRemain -= dt;
  if (Bind) setGlobalPos(Owner->TransformPointToGlobal(m_bindLocalPos));
}

void ActorActionCollider::SetDisable() {
  if (ColFp) ColFp->RemoveFromWorld();
  gameObject().SetActive(false);
}

Ptr<ActorActionCollider> ActorActionColliderMgr::AddBoxByConf(Ptr<ActionCollideBox> conf) {
  if (FindByTag(conf->Tag)) return {};
  const LogicBoxProto& box = *conf->Box;
  const Ptr<ActorActionCollider> added =
      AddBox((box.Min + box.Max) * Fp2(Fp::Point5), box.Max - box.Min, conf->Duration,
             static_cast<int32_t>(conf->Layer), conf->Bind);
  added->Tag = conf->Tag;
  return added;
}

Ptr<ActorActionCollider> ActorActionColliderMgr::AddBox(Fp2 localCenter, Fp2 size, Fp duration, int32_t layer,
                                                        bool bind) {
  // Not below the actor: what is not bound stays where it was put.
  if (!Folder) Folder = GameObject::Create("ColBoxs");
  const Ptr<ActorActionCollider> box =
      GameObject::Create("cob", &Folder->transform())->AddComponent<ActorActionCollider>();
  box->InitWithOwner(Owner, duration, localCenter, size, layer, bind);
  BoxList.push_back(box);
  return box;
}

Ptr<ActorActionCollider> ActorActionColliderMgr::FindByTag(const std::string& tag) const {
  for (const Ptr<ActorActionCollider>& box : BoxList) {
    if (box && box->Tag == tag) return box;
  }
  return {};
}

void ActorActionColliderMgr::UpdateBoxs(Fp dt) {
  for (size_t i = BoxList.size(); i-- > 0;) {
    const Ptr<ActorActionCollider> box = BoxList[i];
    if (box) box->DoUpdate(dt);
    if (box && !box->ShouldDestroy()) continue;
    BoxList.RemoveAt(i);
    if (!box) continue;
    box->SetDisable();
    NamedObject::Destroy(&box->gameObject());
  }
}

void ActorActionColliderMgr::DisableAll() {
  for (const Ptr<ActorActionCollider>& box : BoxList) {
    if (!box) continue;
    box->SetDisable();
    NamedObject::Destroy(&box->gameObject());
  }
  BoxList.clear();
}

}  // namespace zarn
