/*
 * Keeps the breakable actors of a stage in two lists: those in play, and those that have ended and
 * wait to be used again. Creating an actor prefers the ended one of the same placement, and gives
 * it a new id and new settings in either case. ValidatePlayers moves actors from the first list to
 * the second once they are in WaitDestroy. Restore begins the actors of both lists afresh, while
 * OnSceneClear empties both.
 */
#include "app/battle/map/scene_destruct_actor_mgr.h"

#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_settings.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/map/fixed_mirrors.h"
#include "app/battle/player/scene/scene_destructable_actor.h"
#include "math/physics/b2_collider2d.h"
#include "math/physics/transform_fixed.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

using CorvexPhysics::Hybrid::B2Collider2D;

// Online, a placement without the fixed component still gets a place, from its transform.
Fp2 PlaceOf(const SceneDestructableActorPlacement& placement) {
  if (PvpDefine::IsOnlineMode()) {
    if (const auto fixed = placement.GetComponent<TransformFixed>()) return {fixed->globalPos.x, fixed->globalPos.y};
    WarnOfMissing(placement);
  }
  const Vector3 position = placement.transform().position();
  return {Fp(position.x), Fp(position.y)};
}

}  // namespace

SceneDestructActorMgr::SceneDestructActorMgr(Ptr<BattleBase> owner) : Owner(owner) {}
SceneDestructActorMgr::~SceneDestructActorMgr() = default;

// Only drops the references; taking the boxes out of the world is left to OnSceneClear. No actor
// can be created after this, since Begin needs Owner for the id.
void SceneDestructActorMgr::Release() {
  FSP_TRACK(348);
  Owner = nullptr;
  ActorList.clear();
  m_DestroyedActorsRecycle.clear();
}

Ptr<ActorBase> SceneDestructActorMgr::CreateSceneDestructActor(Ptr<SceneDestructableActorPlacement> src) {
  FSP_TRACK(349);
  const Ref<SceneDestructableActor> actor = TakeBack(src);
  Begin(actor, src);
  // The local reference ends here, but Begin has put the actor into ActorList, which goes on
  // holding it.
  return actor;
}

// Who visits a room again finds the same actors there: others may know their boxes.
Ref<SceneDestructableActor> SceneDestructActorMgr::TakeBack(Ptr<SceneDestructableActorPlacement> src) {
  for (int i = 0; i < m_DestroyedActorsRecycle.Count(); ++i) {
    // Holds a reference of its own, so the actor outlives the removal of its entry below.
    const Ref<SceneDestructableActor> actor(Cast<SceneDestructableActor>(m_DestroyedActorsRecycle[i]));
    if (!actor || actor->SrcModel != src) continue;
    m_DestroyedActorsRecycle.RemoveAt(i);
    return actor;
  }
  return MakeRef<SceneDestructableActor>();
}

// Used for new actors and for those that come back. The id changes each time, so an id noted
// before no longer finds the actor.
void SceneDestructActorMgr::Begin(const Ref<SceneDestructableActor>& actor, Ptr<SceneDestructableActorPlacement> src) {
  actor->UniqueId = Owner->GenActorUniqueId();
  AddActorRef(actor);

  const auto settings = MakeOwn<ActorSettings>();
  settings->BornAction = "stand";
  settings->Position = PlaceOf(*src);
  settings->Attr.BaseAttr[EAttrType::MaxHp] = Fp(src->HP);
  settings->Faction = static_cast<int32_t>(ActorFaction::Monster);
  settings->LightAudio = true;
  actor->Init(settings, src);
}

void SceneDestructActorMgr::AddActorRef(Ref<ActorBase> actor) {
  FSP_TRACK(350);
  if (!ActorList.Contains(actor)) ActorList.push_back(actor);
}

void SceneDestructActorMgr::ValidatePlayers() {
  FSP_TRACK(351);
  // Goes backwards because RemoveAt moves the later entries down: when entry 2 of 5 goes, only 3
  // and 4 shift, and they have been looked at already.
  for (int i = ActorList.Count(); i-- > 0;) {
    const Ref<ActorBase> actor = ActorList[i];
    if (actor->ActiveState != ActorActivity::WaitDestroy) continue;
    ActorList.RemoveAt(i);
    if (!m_DestroyedActorsRecycle.Contains(actor)) m_DestroyedActorsRecycle.push_back(actor);
  }
}

void SceneDestructActorMgr::DestroyDestructActorByGroupId(int32_t groupId) {
  FSP_TRACK(352, groupId);
  for (int i = ActorList.Count(); i-- > 0;) {
    const Ptr<SceneDestructableActor> actor = Cast<SceneDestructableActor>(ActorList[i]);
    // Actors that wait for destruction are passed over, so the object of one that really was
    // broken isn't shown again.
    if (!actor || actor->GroupID != groupId || actor->ActiveState == ActorActivity::WaitDestroy) continue;
    actor->DeactivateOnDeadEnd();
    actor->SrcModel->gameObject().SetActive(true);  // it isn't broken: only its room is hidden
  }
  // Moves those that are in WaitDestroy by now to the second list, where TakeBack finds them when
  // their placement is created again.
  ValidatePlayers();
}

void SceneDestructActorMgr::OnSceneClear() {
  FSP_TRACK(353);
  // They go with their stage. Its objects may still be there for a while, but nobody can hit them any more.
  for (const auto& actor : ActorList) {
    for (const Ptr<BehitBox>& box : actor->BehitBoxMgr->BehitBoxList) box->RemoveFromWorld();
  }
  ActorList.clear();
  // The ended actors are treated differently from those in play: they are deactivated, and their
  // objects are destroyed together with the boxes.
  for (int i = m_DestroyedActorsRecycle.Count(); i-- > 0;) {
    const Ref<ActorBase> actor = m_DestroyedActorsRecycle[i];
    actor->DeactivateOnDeadEnd();
    B2Collider2D::DestroyWithBoxes(actor->gameObject());
  }
  m_DestroyedActorsRecycle.clear();
}

// They have been numbered in the order in which the stage has them, and come back in the same one.
void SceneDestructActorMgr::Restore() {
  // ActorList has to be empty before the loop, because Begin adds each actor to it again.
  List<Ref<ActorBase>> all = std::exchange(ActorList, {});
  all.insert(all.end(), m_DestroyedActorsRecycle.begin(), m_DestroyedActorsRecycle.end());
  m_DestroyedActorsRecycle.clear();
  // Sorted by the old ids, before Begin replaces them: with 4 and 6 in play and 5 broken, they
  // begin in the order 4, 5, 6.
  std::ranges::sort(all, {}, [](const Ref<ActorBase>& actor) { return actor->UniqueId; });
  for (const Ref<ActorBase>& one : all) {
    const Ref<SceneDestructableActor> actor(Cast<SceneDestructableActor>(one));
    // What has no placement any more is left out, and by now is in neither list.
    if (!actor || !actor->SrcModel) continue;
    actor->SrcModel->gameObject().SetActive(true);
    Begin(actor, actor->SrcModel);
  }
}

// Searches only the actors in play, so the result is null for one that has been moved to the
// second list.
Ptr<ActorBase> SceneDestructActorMgr::FindByUniqueId(int32_t id) const {
  FSP_TRACK(354, id);
  for (const Ref<ActorBase>& actor : ActorList) {
    if (actor->UniqueId == id) return actor;
  }
  return {};
}

}  // namespace zarn
