#pragma once

#include <string>

#include "app/battle/actor/actor_settings.h"
#include "app/battle/values.h"
#include "engine/core/list.h"
#include "math/support/param_set.h"

namespace zarn {

// A monster to create.
class MonsterStartParams : public Object {
 public:
  Ref<MonsterConfigFixedPointWrap> MonsterConfig;
  std::string SkinOverride;
  Fp2 Pos;
  Fp Dir;
  int32_t Group = 0;  // of its spawn; 0: none
  Ref<zarn::ParamSet> ParamSet = MakeRef<zarn::ParamSet>();
  int32_t LevelOverride = 0;  // 0: the battle's
  Ptr<ActorAttrBaseSet> AttrOverride;
  std::string BornActionOverride;
  Ptr<ActorBase> Caster;  // who summons it
  std::string AIOverride;

  void Clear();
};

// The heroes and monsters of a battle. Those that are gone are kept for reuse, but only once nobody points to
// them any more.
class PlayerObjMgr : public Object {
 public:
  using Actors = List<Ptr<ActorBase>>;

  Ptr<BattleBase> Owner;
  List<Ref<ActorBase>> ActorList;  // in the order of their creation
  List<Ref<ActorBase>> m_DestroyedActorsWithRef, m_DestroyedActorsRecycle;
  Ptr<GameObject> m_recycleParentCached;
  int32_t m_incSortingOrder = 0;

  explicit PlayerObjMgr(Ptr<BattleBase> owner);
  ~PlayerObjMgr() override;
  void Release();

  void AddActorRef(Ref<ActorBase> actor);
  Ptr<ActorBase> CreateHero(const std::string& actionGroupName, Ptr<ActorSettings> playerSettings);
  Ptr<PlayerObj> CreateMonsterActor(Ptr<MonsterStartParams> startParam);
  void ScanForRecyclableDestroyedPlayer();
  void ValidatePlayers(bool clearAll);  // takes out those that have ended; `clearAll` also those of the network
  void OnSceneClear();
  void DestroyPlayerObjsInCache();

  // What they find is valid until the end of the tick.
  const Actors& FindPlayersByBaseID(int32_t baseid) const;
  const Actors& FindPlayersByTag(const std::string& tag) const;
  const Actors& FindPlayersByCaster(Ptr<ActorBase> caster) const;
  const Actors& FindPlayersByRootCaster(Ptr<ActorBase> rootCaster) const;
  const Actors& FindByGroupId(int32_t groupId) const;
  Ptr<ActorBase> FindByUniqueId(int32_t id) const;
  PROPERTY const Actors& InactiveActors() const;

 private:
  template <class F> const Actors& FindAll(F&& isMeant) const;
  Ref<PlayerObj> getOrCreatePlayerObj(Ptr<ActionLogicGroup> group);
  Ref<PlayerObj> TakeFromCache(Ptr<ActionLogicGroup> group);
  Ptr<GameObject> getRecycleRoot();
  bool FillMonsterAttr(const MonsterStartParams& start);
  void FillMonsterSettings(const MonsterStartParams& start);

  ActorSettings s_MonsterSettings;  // filled anew for each monster
};

}  // namespace zarn
