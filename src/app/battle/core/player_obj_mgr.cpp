/*
 * Keeps the actors of a battle from creation to reuse. ValidatePlayers moves an actor that waits
 * for its destruction from ActorList to m_DestroyedActorsWithRef; there it stays until a scan
 * finds that the battle no longer refers to it and moves it to m_DestroyedActorsRecycle. Creating
 * a hero or monster begins with that scan, then takes a fitting actor from the last list or builds
 * a new one. The searches for several actors filter ActorList into temporary lists lent by the
 * battle.
 */
#include "app/battle/core/player_obj_mgr.h"

#include "app/battle/action/action_logic_group.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_resource_manager.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/modules/battle_module.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/player_obj.h"
#include "config/xlsx_fixed_point/hero_config.h"
#include "math/physics/b2_collider2d.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

using CorvexPhysics::Hybrid::B2Collider2D;

constexpr const char* recycleRootName = "_PlayerRecycle";

// Views of frames fit any group; a skeleton belongs to its own. Groups that are scripted alike share their name.
bool Fits(const ActorBase& actor, const ActionLogicGroup& wanted) {
  const Ptr<ActionLogicGroup> own = actor.ActionMgr ? actor.ActionMgr->ActionGroup() : nullptr;
  // An actor without an action group is refused, as is one whose view is of the other kind.
  if (!own || own->IsSkelda() != wanted.IsSkelda()) return false;
  const auto skeleton = [](const ActionLogicGroup& group) {
    return group.SkeletonDataAssetRefList[group.CurSkeletonIndex].Guid();
  };
  // For views of frames the first operand settles it, so the skeleton list is indexed only when
  // both groups are skeletal. Two groups of one name with different skeletons do not fit.
  return !wanted.IsSkelda() ||
         (own->ActionLogicGroupName() == wanted.ActionLogicGroupName() && skeleton(*own) == skeleton(wanted));
}

void DestroyAll(List<Ref<ActorBase>>& cache) {
  // The cache is emptied before the loop, so whatever runs during a release finds it empty and
  // cannot change the list being walked.
  const List<Ref<ActorBase>> actors = std::exchange(cache, {});
  for (int i = actors.Count(); i-- > 0;) {
    // The actor is released while its game object still exists; the object goes after it.
    actors[i]->ReleaseFinal();
    B2Collider2D::DestroyWithBoxes(actors[i]->gameObject());
  }
}

}  // namespace

PlayerObjMgr::PlayerObjMgr(Ptr<BattleBase> owner) : Owner(owner) { FSP_TRACK(330); }
PlayerObjMgr::~PlayerObjMgr() = default;

void PlayerObjMgr::Release() {
  FSP_TRACK(331);
  Owner = nullptr;
  // The two lists of ended actors are left alone here. DestroyPlayerObjsInCache empties those.
  ActorList.clear();
}

void PlayerObjMgr::AddActorRef(Ref<ActorBase> actor) {
  FSP_TRACK(332);
  // Keeps an actor from being listed twice, which would make the searches return it twice.
  if (!ActorList.Contains(actor)) ActorList.push_back(actor);
}

// ---- Creation

Ref<PlayerObj> PlayerObjMgr::TakeFromCache(Ptr<ActionLogicGroup> group) {
  // Walking backwards lets entries be removed on the way without skipping any. It also tries the
  // latest arrivals first.
  for (int i = m_DestroyedActorsRecycle.Count(); i-- > 0;) {
    // This reference of its own keeps the actor alive once it is removed from the list.
    const Ref<ActorBase> actor = m_DestroyedActorsRecycle[i];
    if (!actor->gameObject()) {
      // Its view has been destroyed meanwhile, so there is nothing left to reuse and the entry is
      // dropped.
      m_DestroyedActorsRecycle.RemoveAt(i);
    } else if (Fits(*actor, *group)) {
      m_DestroyedActorsRecycle.RemoveAt(i);
      // Takes the view out from under the recycle root. It is still inactive, and the callers
      // switch it on.
      actor->gameObject()->transform().SetParent(nullptr);
      return Ref<PlayerObj>(Cast<PlayerObj>(actor));
    }
  }
  return {};
}

Ref<PlayerObj> PlayerObjMgr::getOrCreatePlayerObj(Ptr<ActionLogicGroup> group) {
  FSP_TRACK(333);
  // A reused actor still holds the state of its former life, so the caller must run Init on it
  // just as on a new one.
  if (const Ref<PlayerObj> reused = TakeFromCache(group)) return reused;
  auto actor = MakeRef<PlayerObj>();
  const Ptr<ActorResourceManager> resources = ActorResourceManager::Instance();
  const Ptr<GameObject> view = resources ? resources->CreateActor(group->IsSkelda()) : nullptr;
  if (!view) return actor;  // it fights unseen
  view->SetActive(true);
  actor->ActorModel = view->GetComponent<ActorModel>();
  if (actor->ActorModel) actor->ActorModel->Init(actor);
  return actor;
}

Ptr<ActorBase> PlayerObjMgr::CreateHero(const std::string& actionGroupName, Ptr<ActorSettings> playerSettings) {
  FSP_TRACK(334);
  // Done first, so that actors released since the last creation can already serve for this one.
  ScanForRecyclableDestroyedPlayer();
  Ptr<ActionLogicGroup> group;
  const std::string& suffix = playerSettings->PreferLogicResSurfix;
  // The variant with the suffix has precedence. With "knight" and "_x", "knight_x" is tried first,
  // then "knight".
  if (!suffix.empty()) ActionLogicGroup::TryGet(actionGroupName + suffix, group);
  if (!group) ActionLogicGroup::TryGet(actionGroupName, group);
  if (!group) return {};

  const Ref<PlayerObj> actor = getOrCreatePlayerObj(group);
  if (actor->gameObject()) actor->gameObject()->SetActive(true);
  // The plain name is stored even when the group with the suffix was taken. This writes to the
  // caller's settings.
  playerSettings->LogicRes = playerSettings->Description = actionGroupName;
  Ref<HeroConfigFixedPointWrap> hero;
  if (XlsxFixedPoint::Xlsx::HeroConfigFixedPoint().TryGet(playerSettings->BaseID, hero)) {
    playerSettings->Description += ";" + hero->Describe();
  }
  // A reused actor gets a new id as well, so a search for its former id no longer finds it.
  actor->UniqueId = Owner->GenActorUniqueId();
  AddActorRef(actor);
  actor->Init(group, playerSettings);
  actor->InitAsHero();
  // The script hears of the birth last, when the actor is listed and initialised.
  actor->ScriptMgr->OnBorn();
  return actor;
}

// ---- Ends

void PlayerObjMgr::ScanForRecyclableDestroyedPlayer() {
  FSP_TRACK(335);
  if (m_DestroyedActorsWithRef.empty()) return;
  // Gathered only when somebody is waiting, as it covers the whole battle.
  const Actors& inUse = Owner->CollectActorRefsInBattle();
  for (int i = m_DestroyedActorsWithRef.Count(); i-- > 0;) {
    const Ref<ActorBase> actor = m_DestroyedActorsWithRef[i];
    // Still referred to, so it waits for a later scan.
    if (inUse.Contains(actor)) continue;
    m_DestroyedActorsWithRef.RemoveAt(i);
    if (!m_DestroyedActorsRecycle.Contains(actor)) m_DestroyedActorsRecycle.push_back(actor);
  }
}

Ptr<GameObject> PlayerObjMgr::getRecycleRoot() {
  // The search by name takes up a root that already exists in the scene, instead of creating a
  // second one.
  if (!m_recycleParentCached) m_recycleParentCached = GameObject::Find(recycleRootName);
  if (!m_recycleParentCached) m_recycleParentCached = GameObject::Create(recycleRootName);
  return m_recycleParentCached;
}

void PlayerObjMgr::ValidatePlayers(bool clearAll) {
  FSP_TRACK(336, clearAll);
  for (int i = ActorList.Count(); i-- > 0;) {
    const Ref<ActorBase> actor = ActorList[i];
    // An actor in any other state stays, even with `clearAll`.
    if (actor->ActiveState != ActorActivity::WaitDestroy || (actor->NetActor && !clearAll)) continue;
    ActorList.RemoveAt(i);
    if (const Ptr<GameObject> view = actor->gameObject()) {
      // The view is hidden and parked rather than destroyed, so that TakeFromCache can hand it out
      // again.
      view->SetActive(false);
      view->transform().SetParent(&getRecycleRoot()->transform());
    }
    if (!m_DestroyedActorsWithRef.Contains(actor)) m_DestroyedActorsWithRef.push_back(actor);
  }
}

void PlayerObjMgr::OnSceneClear() {
  FSP_TRACK(337);
  for (int i = ActorList.Count(); i-- > 0;) {
    const Ref<ActorBase> actor = ActorList[i];
    // Actors without health are not told that the stage is finished.
    if (actor->Attr->IsHPZero()) continue;
    if (actor->BuffMgr) actor->BuffMgr->NotifyFinishStage();
    if (actor->BattleModuleManager) actor->BattleModuleManager->NotifyFinishStage();
  }
  // The next scene's monsters count their render order from the start again.
  m_incSortingOrder = 0;
  DestroyPlayerObjsInCache();
}

void PlayerObjMgr::DestroyPlayerObjsInCache() {
  FSP_TRACK(338);
  // Unlike the scan, this does not ask whether the battle still refers to these actors.
  DestroyAll(m_DestroyedActorsWithRef);
  DestroyAll(m_DestroyedActorsRecycle);
}

// ---- Searches

template <class F> const PlayerObjMgr::Actors& PlayerObjMgr::FindAll(F&& isMeant) const {
  Actors& found = BattleBase::GetTempActorList(TempListClearType::PerTick);
  // The matches keep the order of ActorList.
  for (const Ref<ActorBase>& actor : ActorList) {
    if (isMeant(*actor)) found.push_back(actor);
  }
  return found;
}

const PlayerObjMgr::Actors& PlayerObjMgr::FindPlayersByBaseID(int32_t baseid) const {
  FSP_TRACK(339, baseid);
  return FindAll([&](const ActorBase& actor) { return actor.BaseID() == baseid; });
}

const PlayerObjMgr::Actors& PlayerObjMgr::FindPlayersByTag(const std::string& tag) const {
  FSP_TRACK(340);
  return FindAll([&](const ActorBase& actor) { return actor.TagMgr->HasTag(tag); });
}

const PlayerObjMgr::Actors& PlayerObjMgr::FindPlayersByCaster(Ptr<ActorBase> caster) const {
  FSP_TRACK(341);
  // Compares the direct caster only; FindPlayersByRootCaster compares the root of the chain.
  return FindAll([&](const ActorBase& actor) { return actor.m_Caster == caster; });
}

const PlayerObjMgr::Actors& PlayerObjMgr::FindPlayersByRootCaster(Ptr<ActorBase> rootCaster) const {
  FSP_TRACK(342);
  return FindAll([&](const ActorBase& actor) { return actor.RootCaster() == rootCaster; });
}

const PlayerObjMgr::Actors& PlayerObjMgr::FindByGroupId(int32_t groupId) const {
  FSP_TRACK(343, groupId);
  // Actors that are no PlayerObj are left out. Since group 0 stands for none, asking for 0 gives
  // the players without a group.
  return FindAll([&](ActorBase& actor) { return actor.AsPlayer() && actor.AsPlayer()->GroupID == groupId; });
}

Ptr<ActorBase> PlayerObjMgr::FindByUniqueId(int32_t id) const {
  FSP_TRACK(344, id);
  for (const Ref<ActorBase>& actor : ActorList) {
    if (actor->UniqueId == id) return actor;
  }
  return {};
}

const PlayerObjMgr::Actors& PlayerObjMgr::InactiveActors() const {
  Actors& inactive = BattleBase::GetTempActorList(TempListClearType::PerTick);
  // Those ready for reuse come first, then those still waiting. Neither is filtered, so an entry
  // may lack a game object.
  inactive.insert(inactive.end(), m_DestroyedActorsRecycle.begin(), m_DestroyedActorsRecycle.end());
  inactive.insert(inactive.end(), m_DestroyedActorsWithRef.begin(), m_DestroyedActorsWithRef.end());
  return inactive;
}

}  // namespace zarn
