#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/core/any.h"
#include "engine/core/delegate.h"
#include "engine/core/event.h"

namespace zarn {

class ScriptObject;

// The battle's script. Its module binds these callbacks; what it leaves out is not called.
class BattleJsObject : public Object {
 public:
  Ref<ScriptObject> m_bindingObject;
  Ptr<BattleBase> Owner;
  std::string JsPath;

  Delegate<void()> JsBattleInit, JsBattleExit;
  Delegate<void(std::string stage)> JsBattleEnterStage, JsBattleExitStage;  // both with the stage that is entered
  Delegate<void(Ptr<PlayerObj> player)> JsBattlePlayerSpawn, JsBattlePlayerBornOK;
  Delegate<void(int32_t level)> JsBattleHoldLogic;
  Delegate<void(int32_t fightSeconds)> JsBattleSecond;
  Delegate<void(int32_t milliseconds)> JsBattleTickFrame;
  Delegate<void()> JsBattleTimeOut, JsBattleWin, JsBattleJumpTo;
  Delegate<void(Ptr<PlayerObj> dead, Ptr<PlayerObj> killer)> JsPlayerDie;
  Delegate<void(Ptr<InteractableObj> target)> JsPlayerInteract, JsInteractableObjChange;
  Delegate<Any(std::string function, std::string params, Any obj)> JsEventCall;
  Delegate<void(int32_t playerIndex, int32_t type, Bytes data)> JsFrameSyncRecv;

  // A native module in place of a script: it binds the callbacks of battles whose path is its name.
  using NativeModule = void (*)(BattleJsObject& battle);
  HIDDEN static void SetNativeModule(const std::string& path, NativeModule bind);  // null takes it out

  void Init(Ptr<BattleBase> btt, const std::string& jsPath);
  void InitBindingObject();
  void UpdateScript(const std::string& path);
  Any CallWithParams(const std::string& callFunc, const std::string& callParams, const Any& obj);
  void Release();
  PROPERTY Ref<ScriptObject> BindingObject() const { return m_bindingObject; }

  // For callbacks that every module has to bind: a missing one is reported.
  template <class... P, class... A>
  HIDDEN void CallRequired(Delegate<void(P...)> BattleJsObject::*callback, const char* name, A&&... arguments) {
    const Delegate<void(P...)> bound = this->*callback;
    if (bound) bound(std::forward<A>(arguments)...);
    else ReportMissing(name);
  }

 private:
  void ReportMissing(const char* name) const;
};

// Tells native code what happens in any battle. Listeners stay until they are removed.
struct BattleListener {
  static inline zarn::Event<BattleState, BattleState> BattleStateChange;  // old, new
  static inline zarn::Event<Ptr<PlayerObj>, Ptr<PlayerObj>> PlayerDie;    // the dead, the killer
  static inline zarn::Event<> StageChange;

  static void NotifyBattleStateChange(BattleState oldState, BattleState newState);
  static void NotifyPlayerDie(Ptr<PlayerObj> dead, Ptr<PlayerObj> killer);
  static void NotifyStageChange();
};

}  // namespace zarn
