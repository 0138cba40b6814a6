/*
 * Controls the life of the script environment: Init creates it and runs the start modules, Tick
 * drives it, and Release ends it. The constructors fill the callbacks with throwing placeholders,
 * which stay until the scripts replace them.
 */
#include "host/script/js_bridge.h"

#include "engine/core/text.h"
#include "engine/core/wait.h"
#include "framework/core/missing_hook.h"

namespace zarn::Js {

using Moxa::Core::SetMissing;

namespace {

constexpr const char* notInited = "Not Inited!";
constexpr int releaseAttempts = 3;

}  // namespace

JsBridge::JsBridge() {
  SetMissing(JsonEncode, notInited);
  SetMissing(JsonDecode, notInited);
  SetMissing(PBDecode, notInited);
  SetMissing(PBEncode, notInited);
  SetMissing(CreateInstance, notInited);
  SetMissing(New, notInited);
  SetMissing(Setter, notInited);
}

JsBridgeEx::JsBridgeEx() {
  SetMissing(BindJsBehaviour, notInited);
  SetMissing(BindJsUIWindow, notInited);
  SetMissing(BindActorScriptMgr, notInited);
  SetMissing(GetData, notInited);
  SetMissing(SetData, notInited);
  SetMissing(NotifyEvent, notInited);
  SetMissing(RegisterEvent, notInited);
}

void JsBridge::Init(std::shared_ptr<IScriptLoader> loader, const std::vector<std::string>& macros) {
  if (Env) return;
  m_loader = std::move(loader);
  Env = MakeRef<ScriptEnv>(m_loader);
  const Ref<ScriptEnv> env = Env;
  env->ExecuteModule("cjsload.mjs");
  env->ExecuteModule("modular.mjs");
  // Macros A and B become the array ['A', 'B']. The names go in unescaped, so they must not hold
  // quotes. They are applied before the init module is required.
  env->Eval("require('macros').default.ApplyMacros([\n'" + Join(macros, "',\n'") + "'\n])", "apply macros");
  env->Eval<Delegate<void(Ptr<JsBridge>)>>("require('init').init")(this);
}

void JsBridge::Tick() {
  if (const Ref<ScriptEnv> env = Env) env->Tick();
}

Task<> JsBridge::Release() {
  // Keeps the bridge alive through the waits, as JsManager::OnDestroy drops its reference right
  // after starting the release.
  const Ref<JsBridge> self(this);
  for (int attempt = 0; self->Env; ++attempt) {
    try {
      self->Env->Dispose();
      self->Env = nullptr;
      co_return;
    } catch (const Error&) {
      // Attempts 0, 1 and 2 are each followed by a wait of one second and OnReleaseFailed; an
      // error in attempt 3 goes to the caller.
      if (attempt == releaseAttempts) throw;
    }
    co_await WaitRealSeconds(1);
    self->OnReleaseFailed.Raise();
  }
}

}  // namespace zarn::Js
