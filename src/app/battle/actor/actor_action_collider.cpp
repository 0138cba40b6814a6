/*
 * Gives an actor temporary walls that live in the engine's physics and, if PhysicsType isn't 0, in
 * the fixed-point world as well. The manager builds each box below a folder object and keeps it in
 * BoxList; UpdateBoxs then runs its time down, moves bound boxes along and removes those that are
 * over. DisableAll ends them all at once.
 */
#include "app/battle/actor/actor_action_collider.h"

#include "app/battle/action/items/state_items.h"
#include "app/battle/action/trace_actor.h"
#include "math/physics/physics_utility.h"
#include "math/support/pvp_define.h"

namespace zarn {

void ActorActionCollider::InitWithOwner(Ptr<ActorBase> owner, Fp duration, Fp2 localCenter, Fp2 size, int32_t layer,
                                        bool bind) {
  FSP_TRACK(73, owner, duration, localCenter, size, layer, bind);
  Owner = owner;
  TimeRemain = duration;
  gameObject().SetActive(true);
  gameObject().layer = layer;
  Bind = bind;
  m_bindLocalPos = localCenter;
  const Fp2 center = owner->TransformPointToGlobal(localCenter);
  // Only the engine's side gets the place as floats; the fixed-point body is given the unconverted
  // center below.
  const Vector2 seen = PvpDefine::GetVec2Safe(center);
  transform().SetPosition({seen.x, seen.y, 0});
  ColFloat = gameObject().GetOrAddComponent<BoxCollider2D>();
  ColFloat->SetSize(PvpDefine::GetVec2Safe(size));
  if (PhysicsUtility::PhysicsType != 0) {
    ColFp = gameObject().GetOrAddComponent<CorvexPhysics::Hybrid::B2BoxCollider2D>();
    ColFp->SetSize(size);
    ColFp->AddToWorld(PhysicsUtility::B2Physics2D, owner->PositionFp(), Fp::Zero, Corvex::Dynamics::BodyType::DynamicBody);
  }
  // The body was added at the actor's own position, so this has to follow its creation to bring it
  // to the center of the box. Without ColFp it moves nothing.
  setGlobalPos(center);
}

// The engine's collider moves with the actor's object.
void ActorActionCollider::setGlobalPos(Fp2 center) {
  FSP_TRACK(74, center);
  if (PhysicsUtility::PhysicsType != 0 && ColFp && ColFp->GetEnabled()) ColFp->SetB2Transform(center, Fp::Zero);
}

void ActorActionCollider::DoUpdate(Fp dt) {
  FSP_TRACK(75, dt);
  TimeRemain -= dt;
  // Only a bound box's body follows the actor; otherwise it stays where InitWithOwner put it.
  if (Bind) setGlobalPos(Owner->TransformPointToGlobal(m_bindLocalPos));
}

bool ActorActionCollider::ShouldDestroy() const {
  FSP_TRACK(76);
  return TimeRemain <= Fp::Zero;
}

void ActorActionCollider::SetDisable() {
  FSP_TRACK(77);
  if (gameObject().activeSelf()) gameObject().SetActive(false);
  // The fixed-point body is switched off separately, which also stops setGlobalPos from moving it.
  if (ColFp) ColFp->SetEnabled(false);
}

ActorActionColliderMgr::ActorActionColliderMgr(Ptr<ActorBase> owner) : Owner(owner) { FSP_TRACK(78, owner); }

void ActorActionColliderMgr::ensureFolder() {
  FSP_TRACK(79);
  if (Folder) return;
  const Ptr<GameObject> object = Owner->gameObject();
  if (!object) return;
  // An existing folder is used again, so the actor doesn't get a second one.
  const Ptr<Transform> present = object->transform().Find("ColBoxs");
  Folder = present ? Ptr<GameObject>(&present->gameObject()) : GameObject::Create("ColBoxs", &object->transform());
}

Ptr<ActorActionCollider> ActorActionColliderMgr::AddBoxByConf(Ptr<ActionCollideBox> conf) {
  FSP_TRACK(80, conf->Time, conf->Duration, static_cast<int32_t>(conf->Layer), conf->Bind, conf->BoxPushLeft,
            conf->BoxPushRight, conf->BoxPushUp, conf->BoxPushDown);
  if (FindByTag(conf->Tag)) return {};
  const LogicBoxProto& box = *conf->Box;
  // The box comes as two corners: Min (-1, 0) and Max (1, 2) give the center (0, 1) and the size
  // (2, 2).
  const Ptr<ActorActionCollider> added =
      AddBox((box.Min + box.Max) / Fp2(2), box.Max - box.Min, conf->Duration, static_cast<int32_t>(conf->Layer), conf->Bind);
  if (added) added->Tag = conf->Tag;
  return added;
}

Ptr<ActorActionCollider> ActorActionColliderMgr::AddBox(Fp2 localCenter, Fp2 size, Fp duration, int32_t layer, bool bind) {
  FSP_TRACK(81, localCenter, size, duration, layer, bind);
  ensureFolder();
  if (!Folder) return {};  // an actor that isn't seen has no place in the engine's physics
  const auto box = GameObject::Create("cob", &Folder->transform())->AddComponent<ActorActionCollider>();
  box->InitWithOwner(Owner, duration, localCenter, size, layer, bind);
  BoxList.push_back(box);
  return box;
}

Ptr<ActorActionCollider> ActorActionColliderMgr::FindByTag(const std::string& tag) const {
  FSP_TRACK(83);
  for (const Ptr<ActorActionCollider>& box : BoxList) {
    if (box && box->Tag == tag) return box;
  }
  return {};
}

void ActorActionColliderMgr::UpdateBoxs(Fp dt) {
  FSP_TRACK(82, dt);
  // Without an owner or its ActionMgr, the time of the boxes stands still.
  if (!Owner || !Owner->ActionMgr) return;
  for (const Ptr<ActorActionCollider>& box : BoxList) {
    if (!box) continue;
    box->DoUpdate(dt);
    if (box->ShouldDestroy()) box->SetDisable();
  }
  std::erase_if(BoxList, [](const Ptr<ActorActionCollider>& box) {
    // Boxes whose time is up were disabled in the loop above. With 0.05 left and steps of 0.02,
    // the third update leaves -0.01 and the box goes.
    const bool isOver = !box || box->TimeRemain <= Fp::Zero;
    if (isOver && box) NamedObject::Destroy(&box->gameObject());
    return isOver;
  });
}

void ActorActionColliderMgr::DisableAll() {
  FSP_TRACK(84);
  for (const Ptr<ActorActionCollider>& box : BoxList) {
    if (!box) continue;
    // Taken out of the physics first, so that it blocks nothing even if the object itself should
    // go later.
    box->SetDisable();
    NamedObject::Destroy(&box->gameObject());
  }
  BoxList.clear();
}

void ActorActionColliderMgr::DebugDump(std::string&) { FSP_TRACK(85); }

}  // namespace zarn
