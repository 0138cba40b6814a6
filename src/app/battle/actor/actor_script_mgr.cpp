#include "app/battle/actor/actor_script_mgr.h"

#include "app/battle/not_built.h"

namespace zarn {

ActorScriptMgr::BindlessCallback::BindlessCallback() = default;
int32_t ActorScriptMgr::BindlessCallback::ScriptFuncNameToID(const std::string&) {
  ThrowNotBuilt("ActorScriptMgr.BindlessCallback.ScriptFuncNameToID");
}
Any ActorScriptMgr::BindlessCallback::CompileParams(const std::string&) {
  ThrowNotBuilt("ActorScriptMgr.BindlessCallback.CompileParams");
}
bool ActorScriptMgr::BindlessCallback::Validate() const {
  NOT_BUILT("ActorScriptMgr.BindlessCallback.Validate");
  return {};
}
void ActorScriptMgr::InitJsBind() { ThrowNotBuilt("ActorScriptMgr.InitJsBind"); }
void ActorScriptMgr::Init(Ptr<ActorBase>) { ThrowNotBuilt("ActorScriptMgr.Init"); }
void ActorScriptMgr::Clear() { NOT_BUILT("ActorScriptMgr.Clear"); }
void ActorScriptMgr::Release() { NOT_BUILT("ActorScriptMgr.Release"); }
int32_t ActorScriptMgr::CallWithParams(const std::string&, const std::string&, const Any&) {
  ThrowNotBuilt("ActorScriptMgr.CallWithParams");
}
void ActorScriptMgr::OnBorn(const Any&) { NOT_BUILT("ActorScriptMgr.OnBorn"); }
void ActorScriptMgr::OnCreatedByBattleOK(const Any&) { NOT_BUILT("ActorScriptMgr.OnCreatedByBattleOK"); }
void ActorScriptMgr::OnHPZero(const Any&) { NOT_BUILT("ActorScriptMgr.OnHPZero"); }
void ActorScriptMgr::OnKill(const Any&) { NOT_BUILT("ActorScriptMgr.OnKill"); }

}  // namespace zarn
