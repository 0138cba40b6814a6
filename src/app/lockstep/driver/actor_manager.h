#pragma once

#include <string>
#include <unordered_map>

#include "app/lockstep/driver/actor_pvp.h"
#include "framework/core/singleton_behaviour.h"

namespace zarn {

// A member's actor, and its commands of the frame that is being applied
class PvpPlayerInfo : public Object {
 public:
  int32_t gameUid = 0;  // the actor's
  List<InputCommandData> inputList;
};

namespace PVP {

// The actors of all players of an online fight.
class ActorManager : public Moxa::Core::SingletonBehaviour<ActorManager> {
 public:
  UNSAVED List<Ptr<ActorPVP>> m_actorList;  // in the order in which they came
  UNSAVED Ptr<Transform> m_actorRoot;

  void AddActor(uint64_t playerid, Ptr<ActorPVP> actor);
  void AddToDestroyingActors(int32_t uid, Ptr<ActorPVP> actor);  // at the end of this step

  Ptr<ActorPVP> GetActorByPlayerID(uint64_t playerId) const;
  Ptr<ActorPVP> GetActorByPlayerIDString(const std::string& playerId) const;
  Ptr<ActorPVP> GetActorByUID(int32_t uid) const;
  Ptr<PvpPlayerInfo> GetPlayerInfo(uint64_t playerId) const;

  // At the end of each step of the logic
  void Tick(Fp dt);
  void LateTick(Fp dt);
  void SyncTransform() {}
  // For each picture
  void UpdateRender(float delta);
  void UpdateUIBridge();

 protected:
  void InitSingleton() override;

 private:
  template <class Call> void ForEach(Call&& call) const;  // but for those that are to go

  std::unordered_map<int32_t, Ptr<ActorPVP>> m_actorMap, m_destroyActorMap;  // by unique id
  std::unordered_map<uint64_t, Ref<PvpPlayerInfo>> m_playerDic;
};

}  // namespace PVP
}  // namespace zarn
