#pragma once

#include "app/battle/scripts/actor_js_base.h"

namespace zarn {

struct ScriptKind;

// The script object of an actor whose class has a row.
class ActorJs_kind : public ActorJs_base {
 public:
  HIDDEN const ActorFuncMap* GetSpecFuncMap() override;
  void OnCreate() override;
  void OnBorn() override;
  void OnCreateByBattleOK() override;
  void OnHPZero() override;
  void OnDestroy() override;
  bool EventCall(const std::string& funcName, const std::string& paramsValue, const Any& obj) override;
  // Objects are reused: whoever has fields sets those back here that don't outlive their actor.
  virtual void Renew() {}

 protected:
  ActorJs_kind() = default;  // no actor is just this

 private:
  const ScriptKind* kind = nullptr;
};

}  // namespace zarn
