#pragma once

#include <string>

#include "app/battle/values.h"
#include "engine/core/list.h"
#include "fixed/delta_time_and_scale.h"

namespace zarn {

// Something that scripts attach to an actor for a while: a laser, a rope, a companion's way of following.
class ActorBattleModuleBase : public Object {
 public:
  Ptr<ActorBattleModuleManager> Owner;

  HIDDEN virtual std::string ClassName() const = 0;
  virtual void Update(Fp) {}
  virtual void OnHPZero() {}
  virtual void Release() {}
  virtual void NotifyFinishStage() {}
  virtual void DebugDraw() {}

 protected:
  Ptr<ActorBase> Actor() const;
};

class ActorBattleModuleManager : public Object {
 public:
  Ptr<ActorBase> Owner;
  List<Ref<ActorBattleModuleBase>> Modules;

  explicit ActorBattleModuleManager(Ptr<ActorBase> owner);
  void RefModule(Ref<ActorBattleModuleBase> module);    // once more, when it is there already
  void UnrefModule(Ref<ActorBattleModuleBase> module);  // doesn't release it
  void Update(DeltaTimeAndScale time);
  void OnHPZero();
  void NotifyFinishStage();
  Ref<ActorBattleModuleBase> FindModuleByName(const std::string& className) const;
  void Clear();
};

}  // namespace zarn
