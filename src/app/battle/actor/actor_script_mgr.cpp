/*
 * Ties each actor to a pooled script object, and the C++ side to functions that a script module
 * supplies. InitJsBind makes the shared bridge, whose constructor hands itself to the script's
 * Bind. For one actor, Init fetches the object, the event methods and CallWithParams forward to
 * it, and Clear gives it back. Where no pool or object is found the binding stays null and the
 * events do nothing.
 */
#include "app/battle/actor/actor_script_mgr.h"

#include <array>
#include <utility>

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/actor_js_factory.h"
#include "app/battle/scripts/actor_js_base.h"
#include "engine/core/format.h"
#include "framework/debug/log_tool.h"
#include "host/script/js_manager.h"

namespace zarn {

// The module of the scripts fills in the callbacks.
ActorScriptMgr::BindlessCallback::BindlessCallback() {
  FSP_TRACK(2639);
  if (const Ptr<JsManager> scripts = JsManager::Instance()) jsBridge = scripts->Bridge();
  if (!Validate()) return;
  const auto bind = jsBridge->Env->Eval<AnyFunction>("require('GamePlay/BattleActor/ActorJsBridge').Bind");
  const std::array<Any, 1> self{Any(this)};
  if (bind) bind(self);
}

int32_t ActorScriptMgr::BindlessCallback::ScriptFuncNameToID(const std::string& funcName) {
  FSP_TRACK(2638);
  if (const int32_t* known = FuncNameCache.Find(funcName)) return *known;
  // Stored before the script is told, so a request for the same name during that call gets the
  // same number. Numbers start at 1: the first name gets 1, the second 2.
  FuncNameCache.try_emplace(funcName, ++FuncNameIdx);
  const std::array<Any, 2> pair{Any(funcName), Any(FuncNameIdx)};
  if (SyncFuncName) SyncFuncName(pair);
  return FuncNameIdx;
}

// Equal texts are read once.
Any ActorScriptMgr::BindlessCallback::CompileParams(const std::string& text) {
  FSP_TRACK(2637);
  static constexpr size_t mostTexts = 10000;
  // With 10000 texts stored, one more still goes in; the next call sees 10001 and empties the
  // whole cache, even if its own text was there.
  if (const size_t count = ParamCache.size(); count > mostTexts) {
    ParamCache.clear();
    Moxa::Debug::LogTool::LogError("Gameplay", Format("Too Many Param Cache : {0}.", count));
  }
  if (const Any* known = ParamCache.Find(text)) return *known;
  const std::array<Any, 1> source{Any(text)};
  const Any compiled = EvalParams ? EvalParams(source) : Any();
  ParamCache.try_emplace(text, compiled);
  return compiled;
}

bool ActorScriptMgr::BindlessCallback::Validate() const { return jsBridge && jsBridge->Env && jsBridge->Env->IsAlive(); }

void ActorScriptMgr::InitJsBind() {
  FSP_TRACK(2700);
  s_ActorJsBridge = MakeRef<BindlessCallback>();
}

void ActorScriptMgr::Init(Ptr<ActorBase> owner) {
  FSP_TRACK(2636, owner);
  Owner = owner;
  // Kept because Clear needs the same name to return the object to the pool it came from.
  m_ActionTypeIdCached = owner->ActionScriptName();
  const Ptr<ActorJsPoolForOneType> pool = ActorJs_Factory::GetPool(m_ActionTypeIdCached, "base");
  if (!pool) return;
  m_bindingObjectCs = pool->Create();
  if (!m_bindingObjectCs) return;
  // Set before OnCreate, so the script can already reach its actor there.
  m_bindingObjectCs->Actor = owner;
  m_bindingObjectCs->OnCreate();
}

void ActorScriptMgr::Clear() {
  FSP_TRACK(2701);
  if (const Ref<ActorJs_base> script = m_bindingObjectCs) {
    // OnDestroy runs while the actor is still set. The link and the data are then cleared before
    // the object goes back to the pool, so its next user finds nothing left over.
    script->OnDestroy();
    script->Actor = nullptr;
    script->DataMap.clear();
    if (const auto pool = ActorJs_Factory::GetPool(m_ActionTypeIdCached, "base")) pool->Release(script);
  }
  m_bindingObjectCs = nullptr;
  Owner = nullptr;
}

void ActorScriptMgr::Release() {
  FSP_TRACK(2635);
  if (m_bindingObjectCs) Clear();
}

int32_t ActorScriptMgr::CallWithParams(const std::string& callFunc, const std::string& callParams, const Any& obj) {
  FSP_TRACK(2634);
  if (callFunc.empty() || !Owner) return -1;
  if (Owner->ActionMgr && Has(Owner->ActionMgr->SkipActionLogics, ActionMgrSkipLogicModule::ScriptCall)) return -1;
  const Ref<ActorJs_base> script = m_bindingObjectCs;  // the call may end its actor
  // An actor without a script object reports 1, the same as a call that succeeded.
  if (!script) return 1;
  return script->EventCall(callFunc, callParams, obj) ? 1 : 0;
}

void ActorScriptMgr::OnBorn(const Any&) {
  FSP_TRACK(2702);
  if (const Ref<ActorJs_base> script = m_bindingObjectCs) script->OnBorn();
}

void ActorScriptMgr::OnCreatedByBattleOK(const Any&) {
  FSP_TRACK(2703);
  if (const Ref<ActorJs_base> script = m_bindingObjectCs) script->OnCreateByBattleOK();
}

void ActorScriptMgr::OnHPZero(const Any&) {
  FSP_TRACK(2704);
  if (const Ref<ActorJs_base> script = m_bindingObjectCs) script->OnHPZero();
}

// Unlike the three events above, this one passes its argument on to the script.
void ActorScriptMgr::OnKill(const Any& obj) {
  FSP_TRACK(2705);
  if (const Ref<ActorJs_base> script = m_bindingObjectCs) script->OnKill(obj);
}

}  // namespace zarn
