#pragma once

#include <functional>
#include <string>

#include "app/battle/fwd.h"
#include "engine/core/any.h"
#include "engine/core/json.h"
#include "engine/core/ordered_map.h"

namespace zarn {

// A function that actions, buffs and levels call by its name. What the result means is for them to say.
using ActorFuncJs = std::function<bool(ActorJs_base& script, const Json& params, const Any& obj)>;
using ActorFuncMap = OrderedMap<std::string, ActorFuncJs>;

struct ActorFuncsJs {
  HIDDEN static ActorFuncMap& AllFuncs();  // those that every actor has
};

// The script of one actor. Kinds of actors with scripts of their own derive from it.
class ActorJs_base : public Object {
 public:
  Ptr<ActorBase> Actor;
  HIDDEN const ActorFuncMap* SpecFuncMap = nullptr;  // of this kind; looked at first
  OrderedMap<std::string, Any> DataMap;              // what its functions keep from call to call

  HIDDEN virtual const ActorFuncMap* GetSpecFuncMap() { return nullptr; }
  virtual void OnCreate();
  virtual void OnBorn() {}
  virtual void OnCreateByBattleOK() {}
  virtual void OnHPZero() {}
  virtual int32_t GetStageClearDelayTimeMs() { return 0; }
  virtual void OnKill(const Any& obj);
  virtual void OnDestroy();
  // False when the function says so. One that fails counts as done, and the battle goes on.
  virtual bool EventCall(const std::string& funcName, const std::string& paramsValue, const Any& obj);

  void countHitBackKills(const Any& obj);

  // Parameters are the inside of a JSON object: "id:123,action:'jump',x:1.5". Equal texts are read once, and
  // decimals keep their digits.
  static Json CompileParams(const std::string& param);
  HIDDEN static void ClearParamCache();
  static std::string WrapFloatsInQuotes(const std::string& input);
  static Json EvalParams(const std::string& paramsValue);

 private:
  bool Run(const ActorFuncJs& function, const char* kind, const std::string& name, const std::string& params,
           const Any& obj);
};

}  // namespace zarn
