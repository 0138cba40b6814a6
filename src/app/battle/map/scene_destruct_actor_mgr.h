#pragma once

#include "app/battle/values.h"
#include "engine/core/list.h"

namespace zarn {

// What can be broken in a stage.
class SceneDestructActorMgr : public Object {
 public:
  Ptr<BattleBase> Owner;
  List<Ref<ActorBase>> ActorList;
  List<Ref<ActorBase>> m_DestroyedActorsRecycle;  // until the stage ends

  explicit SceneDestructActorMgr(Ptr<BattleBase> owner);
  ~SceneDestructActorMgr() override;
  void Release();
  Ptr<ActorBase> CreateSceneDestructActor(Ptr<SceneDestructableActorPlacement> src);
  void AddActorRef(Ref<ActorBase> actor);
  void ValidatePlayers();
  void DestroyDestructActorByGroupId(int32_t groupId);
  void OnSceneClear();
  void Restore();  // what has been broken stands there again
  Ptr<ActorBase> FindByUniqueId(int32_t id) const;

 private:
  Ref<SceneDestructableActor> TakeBack(Ptr<SceneDestructableActorPlacement> src);
  void Begin(const Ref<SceneDestructableActor>& actor, Ptr<SceneDestructableActorPlacement> src);
};

}  // namespace zarn
