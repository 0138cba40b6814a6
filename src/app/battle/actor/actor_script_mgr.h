#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/core/any.h"
#include "engine/core/ordered_map.h"
#include "math/support/param_set.h"

namespace zarn {
namespace Js {
class JsBridgeEx;
}

// Binds an actor to its script object.
class ActorScriptMgr : public Object {
 public:
  // What the script side fills in, for functions that only it knows. They are called by number.
  class BindlessCallback : public Object {
   public:
    Ref<Js::JsBridgeEx> jsBridge;
    AnyFunction ScriptCallPreload, EvalParams, SyncFuncName, JsPreload;
    AnyFunction ActorFuncCall, BuffFuncCall, TriggerFuncCall;
    OrderedMap<std::string, Any> ParamCache;
    OrderedMap<std::string, int32_t> FuncNameCache;
    int32_t FuncNameIdx = 0;

    BindlessCallback();
    int32_t ScriptFuncNameToID(const std::string& funcName);
    Any CompileParams(const std::string& text);
    bool Validate() const;
  };

  static inline Ref<BindlessCallback> s_ActorJsBridge;

  Ptr<ActorBase> Owner;
  Ref<ActorJs_base> m_bindingObjectCs;
  std::string m_ActionTypeIdCached;

  static void InitJsBind();
  void Init(Ptr<ActorBase> owner);
  void Clear();
  void Release();
  // -1 when nothing was called, 0 when the function refused, 1 when it has done its work.
  int32_t CallWithParams(const std::string& callFunc, const std::string& callParams, const Any& obj = {});
  void OnBorn(const Any& obj = {});
  void OnCreatedByBattleOK(const Any& obj = {});
  void OnHPZero(const Any& obj = {});
  void OnKill(const Any& obj = {});
  PROPERTY Ref<ActorJs_base> BindingObjectCs() const { return m_bindingObjectCs; }
};

}  // namespace zarn
