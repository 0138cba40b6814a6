#include "app/battle/actor/actor_script_mgr.h"

#include <array>
#include <utility>

#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_js_factory.h"
#include "app/battle/scripts/actor_js_base.h"

namespace zarn {

ActorScriptMgr::BindlessCallback::BindlessCallback() = default;

int32_t ActorScriptMgr::BindlessCallback::ScriptFuncNameToID(const std::string& funcName) {
  if (const int32_t* known = FuncNameCache.Find(funcName)) return *known;
  FuncNameCache.try_emplace(funcName, ++FuncNameIdx);
  const std::array<Any, 2> pair{Any(funcName), Any(FuncNameIdx)};
  if (SyncFuncName) SyncFuncName(pair);
  return FuncNameIdx;
}

// Equal texts are read once.
Any ActorScriptMgr::BindlessCallback::CompileParams(const std::string& text) {
  if (const Any* known = ParamCache.Find(text)) return *known;
  const std::array<Any, 1> source{Any(text)};
  const Any compiled = EvalParams ? EvalParams(source) : Any();
  ParamCache.try_emplace(text, compiled);
  return compiled;
}

bool ActorScriptMgr::BindlessCallback::Validate() const {
  return EvalParams && SyncFuncName && ActorFuncCall && BuffFuncCall && TriggerFuncCall;
}

void ActorScriptMgr::InitJsBind() { s_ActorJsBridge = MakeRef<BindlessCallback>(); }

void ActorScriptMgr::Init(Ptr<ActorBase> owner) {
  Owner = owner;
  m_ActionTypeIdCached = owner->ActionScriptName();
  const Ptr<ActorJsPoolForOneType> pool = ActorJs_Factory::GetPool(m_ActionTypeIdCached, "base");
  if (!pool) return;
  m_bindingObjectCs = pool->Create();
  m_bindingObjectCs->Actor = owner;
  m_bindingObjectCs->OnCreate();
}

void ActorScriptMgr::Clear() { Release(); }

void ActorScriptMgr::Release() {
  const Ref<ActorJs_base> script = std::exchange(m_bindingObjectCs, nullptr);
  if (!script) return;
  script->OnDestroy();
  if (const auto pool = ActorJs_Factory::GetPool(m_ActionTypeIdCached, "base")) pool->Release(script);
}

int32_t ActorScriptMgr::CallWithParams(const std::string& callFunc, const std::string& callParams, const Any& obj) {
  const Ref<ActorJs_base> script = m_bindingObjectCs;  // the call may end its actor
  if (!script || callFunc.empty()) return -1;
  return script->EventCall(callFunc, callParams, obj) ? 1 : 0;
}

void ActorScriptMgr::OnBorn(const Any&) {
  if (const Ref<ActorJs_base> script = m_bindingObjectCs) script->OnBorn();
}

void ActorScriptMgr::OnCreatedByBattleOK(const Any&) {
  if (const Ref<ActorJs_base> script = m_bindingObjectCs) script->OnCreateByBattleOK();
}

void ActorScriptMgr::OnHPZero(const Any&) {
  if (const Ref<ActorJs_base> script = m_bindingObjectCs) script->OnHPZero();
}

void ActorScriptMgr::OnKill(const Any& obj) {
  if (const Ref<ActorJs_base> script = m_bindingObjectCs) script->OnKill(obj);
}

}  // namespace zarn
