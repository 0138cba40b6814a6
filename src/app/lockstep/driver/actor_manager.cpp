/*
 * Keeps the actors of an online fight, in order of arrival for the updates and by unique id for
 * lookups; a player id leads to an actor through the unique id in its PvpPlayerInfo. Steps and
 * pictures pass through ForEach, which leaves out actors marked for destruction. Marked actors
 * stay registered until LateTick has updated the others, and only then are dropped from the list
 * and the map. This way nothing is removed while ForEach walks the list.
 */
#include "app/lockstep/driver/actor_manager.h"

#include "app/battle/actor/view/actor_model.h"
#include "app/battle/player/player_obj.h"
#include "app/ui/world/ui_bridge.h"
#include "engine/core/log.h"
#include "engine/core/number.h"

namespace zarn::PVP {

namespace {

// Gives null for an unknown key. Unlike operator[] it works on a const map and adds no empty
// entry.
template <class Map, class Key> typename Map::mapped_type FindIn(const Map& map, const Key& key) {
  const auto found = map.find(key);
  return found == map.end() ? nullptr : found->second;
}

void WarnOfActor(const char* text, auto id) { Log(LogLevel::Warning, "LockStep", text + std::to_string(id)); }

}  // namespace

void ActorManager::InitSingleton() { m_actorRoot = &GameObject::Create("ActorManager", &transform())->transform(); }

void ActorManager::AddActor(uint64_t playerid, Ptr<ActorPVP> actor) {
  // The first actor of a player stays; a second one is refused before anything about it has
  // changed.
  if (m_playerDic.contains(playerid)) return WarnOfActor("have playerid = ", playerid);
  actor->transform().SetParent(m_actorRoot);
  const auto info = MakeRef<PvpPlayerInfo>();
  info->gameUid = actor->m_uid;
  m_playerDic.emplace(playerid, info);
  m_actorMap[actor->m_uid] = actor;
  m_actorList.push_back(actor);
}

void ActorManager::AddToDestroyingActors(int32_t uid, Ptr<ActorPVP> actor) {
  // Marking an actor twice is harmless: the first entry is kept and a warning is logged.
  if (!m_destroyActorMap.try_emplace(uid, actor).second) WarnOfActor("have destroy uid = ", uid);
}

// Goes from the player to the unique id and from there to the actor. LateTick doesn't touch
// m_playerDic, so once an actor is removed its player's info is still found, but this returns
// null.
Ptr<ActorPVP> ActorManager::GetActorByPlayerID(uint64_t playerId) const {
  const Ptr<PvpPlayerInfo> info = GetPlayerInfo(playerId);
  return info ? GetActorByUID(info->gameUid) : nullptr;
}
Ptr<ActorPVP> ActorManager::GetActorByPlayerIDString(const std::string& playerId) const {
  // Text that isn't a number is looked up as player 0.
  return GetActorByPlayerID(ParseNumber<uint64_t>(playerId).value_or(0));
}
Ptr<ActorPVP> ActorManager::GetActorByUID(int32_t uid) const { return FindIn(m_actorMap, uid); }
Ptr<PvpPlayerInfo> ActorManager::GetPlayerInfo(uint64_t playerId) const { return FindIn(m_playerDic, playerId); }

template <class Call> void ActorManager::ForEach(Call&& call) const {
  // Goes by index and holds a copy of the pointer, so a call may add actors although the list then
  // moves in memory. An actor that is marked by an earlier call of the same round is already
  // skipped.
  for (size_t i = 0; i < m_actorList.size(); ++i) {
    const Ptr<ActorPVP> actor = m_actorList[i];
    if (actor && !m_destroyActorMap.contains(actor->m_uid)) call(*actor);
  }
}

void ActorManager::Tick(Fp dt) {
  ForEach([dt](ActorPVP& actor) { actor.Tick(dt); });
}

void ActorManager::LateTick(Fp dt) {
  ForEach([dt](ActorPVP& actor) { actor.LateTick(dt); });
  for (const auto& [uid, actor] : m_destroyActorMap) {
    m_actorMap.erase(uid);
    std::erase(m_actorList, actor);
  }
  m_destroyActorMap.clear();
}

void ActorManager::UpdateRender(float delta) {
  const auto smoothing = VisualManager::Instance();
  if (smoothing) ForEach([&](ActorPVP& actor) { smoothing->UpdateVisualObject(actor.VisualObject(), delta); });
}

void ActorManager::UpdateUIBridge() {
  ForEach([](ActorPVP& actor) {
    const Ptr<ActorModel> model = actor.m_playerObj ? actor.m_playerObj->ActorModel : nullptr;
    if (model && model->UIBridge) model->UIBridge->ManualUpdate();
  });
}

}  // namespace zarn::PVP
