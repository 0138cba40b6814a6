#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/event.h"
#include "engine/scene/component.h"
#include "engine/script/script_env.h"
#include "engine/script/script_object.h"

namespace zarn::Js {

// The scripts' environment, and what the scripts give to native code: their init module receives the bridge
// and fills its callbacks. Until then each throws NotImplementedError "Not Inited!".
class JsBridge : public Object {
 public:
  JsBridge();

  Delegate<std::string(Ref<ScriptObject> value)> JsonEncode;
  Delegate<Ref<ScriptObject>(std::string text)> JsonDecode;
  Delegate<Ref<ScriptObject>(std::string typeName, Bytes data)> PBDecode;
  Delegate<Bytes(Ref<ScriptObject> message)> PBEncode;
  Delegate<Ref<ScriptObject>(std::string modulePath)> CreateInstance;
  Delegate<Ref<ScriptObject>(Ref<ScriptObject> scriptClass)> New;
  Delegate<void(Ref<ScriptObject> target, std::string property, Any value)> Setter;
  int32_t debugPort = 19229;
  Ref<ScriptEnv> Env;             // null before `Init` and after the release
  Event<> OnReleaseFailed;

  // Throws what the first modules throw. Does nothing when there is an environment.
  HIDDEN void Init(std::shared_ptr<IScriptLoader> loader, const std::vector<std::string>& macros);
  void Tick();
  // Ends the environment. While one of its scripts is running that fails; it is tried again, three times.
  Task<> Release();
  virtual void Dispose() { Release().Forget(); }

 private:
  std::shared_ptr<IScriptLoader> m_loader;
};

class JsBridgeEx : public JsBridge {
 public:
  JsBridgeEx();

  Delegate<void(Ref<ScriptObject> script, Ptr<Component> behaviour)> BindJsBehaviour;
  Delegate<void(Ref<ScriptObject> script, Ptr<Component> window)> BindJsUIWindow;
  Delegate<void(Ref<ScriptObject> script, Ptr<Object> actorScripts)> BindActorScriptMgr;
  Delegate<Any(std::string key)> GetData;
  Delegate<void(std::string key, Any value)> SetData;
  Delegate<void(std::string name, Any value)> NotifyEvent;
  Delegate<void(std::string name, Delegate<void(Any)> handler)> RegisterEvent;
};

}  // namespace zarn::Js
