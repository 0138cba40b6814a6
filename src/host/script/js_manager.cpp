/*
 * Ties the script environment to the life of this singleton: start-up initialises the bridge, adds
 * the manager's own script and hooks into the log tags, and shutdown removes the hook and releases
 * the bridge. Broadcast and OnBuildLogTags do nothing while there is no manager.
 */
#include "host/script/js_manager.h"

#include "engine/core/wait.h"
#include "host/script/js_util.h"

namespace zarn {

using Moxa::Debug::LogTags;
using Moxa::Debug::LogTool;

void JsManager::Broadcast(const std::string& name, const std::string& payload) {
  if (const auto manager = Instance()) manager->BroadCSEvent(name, payload);
}

void JsManager::OnBuildLogTags(LogTags&) {
  const auto manager = Instance();
  const Ref<ScriptEnv> env = manager ? manager->Env() : nullptr;
  if (!env) return;
  if (const auto rebuild = env->Eval<Delegate<void()>>("RebuildTags")) rebuild();
}

void JsManager::InitSingleton() {
  m_bridge->Init(JsLoader, GetMacros());
  // Has to follow Init, because it creates a script object at once through the bridge.
  Js::JsUtil::AddJsBehaviourWithScript(&gameObject(), "Manager/TsManager");
  if (const Ptr<LogTags> tags = LogTool::Tags()) {
    OnBuildLogTags(*tags);
    tags->OnRebuildTags.Add(&JsManager::OnBuildLogTags);
  }
}

void JsManager::UninitSingleton() {
  if (const Ptr<LogTags> tags = LogTool::Tags()) tags->OnRebuildTags.Remove(&JsManager::OnBuildLogTags);
  m_bridge->Dispose();
}

void JsManager::OnDestroy() {
  SingletonBehaviour::OnDestroy();
  // A release begun in UninitSingleton may still be retrying; both loops end as soon as Env is
  // null.
  if (m_bridge) m_bridge->Release().Forget();
  m_bridge = nullptr;
}

Task<Ptr<JsManager>> JsManager::GetInitedSingletonAsync() {
  while (!Instance() || !Instance()->Inited) co_await WaitNextFrame();
  co_return Instance();
}

}  // namespace zarn
