#pragma once

#include "framework/core/singleton_behaviour.h"
#include "framework/debug/log_viewer.h"
#include "host/script/js_bridge.h"
#include "host/script/runtime_loader.h"

namespace zarn {

// Runs the scripts: menus, lobby and the flow of all modes.
class JsManager : public Moxa::Core::SingletonBehaviour<JsManager> {
 public:
  HIDDEN std::shared_ptr<IScriptLoader> JsLoader = Js::DevLoader::Create(std::make_shared<Js::RuntimeLoader>());
  Event<std::string, std::string> OnCsEvent;  // name, payload

  PROPERTY Ref<Js::JsBridgeEx> Bridge() const { return m_bridge; }
  PROPERTY Ref<ScriptEnv> Env() const { return m_bridge ? m_bridge->Env : nullptr; }
  // Tells the scripts of something that happened.
  void BroadCSEvent(std::string e, std::string val) { OnCsEvent.Raise(std::move(e), std::move(val)); }
  HIDDEN static void Broadcast(const std::string& name, const std::string& payload = "");  // when there are scripts

  static std::vector<std::string> GetMacros() { return {"PLATFORM_ANDROID", "USING_GL"}; }
  static void OnBuildLogTags(Moxa::Debug::LogTags& tags);
  static Task<Ptr<JsManager>> GetInitedSingletonAsync();

  HIDDEN void OnDestroy() override;

 protected:
  void InitSingleton() override;
  void UninitSingleton() override;

 private:
  void Update() override { m_bridge->Tick(); }

  Ref<Js::JsBridgeEx> m_bridge = MakeRef<Js::JsBridgeEx>();
};

}  // namespace zarn
