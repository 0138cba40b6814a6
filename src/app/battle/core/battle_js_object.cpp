/*
 * Ties one battle to the callbacks of its module and raises the static battle events. Init keeps
 * the battle and the path, then binding takes one of two ways: a registered native function fills
 * the delegates directly, or a script object is created from the path and the script's BindFuncs
 * joins it to this object. Release runs the exit callback and resets the object to its empty
 * state.
 */
#include "app/battle/core/battle_js_object.h"

#include "app/battle/core/battle_base.h"
#include "app/battle/map/interactable_obj.h"
#include "app/battle/player/player_obj.h"
#include "engine/core/ordered_map.h"
#include "engine/script/script_env.h"
#include "engine/script/script_object.h"
#include "framework/debug/log_tool.h"
#include "host/script/js_manager.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// A local static is built on first use, so registering during the start of the program works
// whatever the order of initialisation.
OrderedMap<std::string, BattleJsObject::NativeModule>& NativeModules() {
  static OrderedMap<std::string, BattleJsObject::NativeModule> modules;
  return modules;
}

}  // namespace

void BattleJsObject::SetNativeModule(const std::string& path, NativeModule bind) {
  if (bind != nullptr) NativeModules()[path] = bind;
  else NativeModules().erase(path);
}

void BattleJsObject::Init(Ptr<BattleBase> btt, const std::string& jsPath) {
  FSP_TRACK(241);
  Owner = btt;
  JsPath = jsPath;
  InitBindingObject();
}

void BattleJsObject::InitBindingObject() {
  FSP_TRACK(242);
  // A native module wins over a script of the same path. It returns before the script engine is
  // touched, so m_bindingObject stays as it was.
  if (const NativeModule* bind = NativeModules().Find(JsPath)) return (*bind)(*this);
  // UpdateScript leaves the object null when the path is empty or no script environment runs;
  // binding then ends without a callback set.
  if (!m_bindingObject) UpdateScript(JsPath);
  if (!m_bindingObject) return;
  const AnyFunction bindFuncs =
      JsManager::Instance()->Env()->Eval<AnyFunction>("require('GamePlay/Battle/BattleJs').BindFuncs", "chunk");
  if (!bindFuncs) return;
  const std::array<Any, 2> arguments{Ref<Object>(m_bindingObject), Ref<Object>(this)};
  bindFuncs(arguments);
}

void BattleJsObject::UpdateScript(const std::string& path) {
  FSP_TRACK(243);
  if (path.empty()) return;
  const Ptr<JsManager> scripts = JsManager::Instance();
  m_bindingObject = scripts && scripts->Env() ? scripts->Bridge()->CreateInstance(JsPath) : nullptr;
}

Any BattleJsObject::CallWithParams(const std::string& callFunc, const std::string& callParams, const Any& obj) {
  FSP_TRACK(244);
  if (callFunc.empty() || !JsEventCall) return {};
  return JsEventCall(callFunc, callParams, obj);
}

void BattleJsObject::Release() {
  FSP_TRACK(245);
  // The callback is copied because it may itself reset this object, which would destroy the
  // delegate while it runs.
  const Delegate<void()> exit = JsBattleExit;
  exit();
  *this = BattleJsObject();
}

void BattleJsObject::ReportMissing(const char* name) const {
  Moxa::Debug::LogTool::LogError("GamePlay", "The battle's script lacks " + std::string(name));
}

void BattleListener::NotifyBattleStateChange(BattleState oldState, BattleState newState) {
  FSP_TRACK(246, static_cast<int32_t>(oldState), static_cast<int32_t>(newState));
  BattleStateChange.Raise(oldState, newState);
}

void BattleListener::NotifyPlayerDie(Ptr<PlayerObj> dead, Ptr<PlayerObj> killer) {
  FSP_TRACK(247);
  PlayerDie.Raise(dead, killer);
}

void BattleListener::NotifyStageChange() {
  FSP_TRACK(248);
  StageChange.Raise();
}

}  // namespace zarn
