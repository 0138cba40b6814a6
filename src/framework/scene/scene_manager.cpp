/*
 * Changes scenes one at a time, with a transition scene between the old and the new one.
 * LoadSceneAsync waits for its turn and prepares, LoadSceneViaTransition orders the two loads and
 * the cleaning between and after them, and LoadSceneImpl does one load with its events and
 * controller calls. Work of higher layers runs through sceneHooks, where an unset hook is skipped.
 */
#include "framework/scene/scene_manager.h"

#include "engine/core/log.h"
#include "engine/scene/scene.h"
#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"
#include "framework/scene/scene_hooks.h"
#include "framework/time/clocks.h"

namespace zarn::Moxa::Scene {

namespace {

void Say(const std::string& text) { Log(LogLevel::Info, "Scene", "Launching: " + text); }

template <class F, class... A> void Call(const F& hook, A&&... arguments) {
  if (hook) hook(std::forward<A>(arguments)...);
}
// An unset hook gives a finished task, so it can be awaited like a set one.
template <class F> Task<> Run(const F& hook) { return hook ? hook() : FinishedTask(); }

Limiter& OneAtATime() {
  static auto* limiter = new Limiter(1);
  return *limiter;
}

}  // namespace

void SceneManager::ClearEvents() {
  for (SceneEvent* event : {&PreSceneUnload, &PostSceneUnload, &PreSceneLoad, &PostSceneLoad}) event->Clear();
}

void SceneManager::LoadScene(std::string sceneName, bool totalReset, Delegate<void(std::string)> callback) {
  LoadSceneAsync(sceneName, totalReset).Then([sceneName, callback](const Task<>& change) {
    // The callback hears of success only.
    if (change.IsDone()) callback(sceneName);
    else Debug::LogTool::LogError("Scene", "The change to " + sceneName + " failed: " + Describe(change.Error()));
  });
}

Task<> SceneManager::LoadSceneAsync(std::string sceneName, bool totalReset) {
  Say("SceneManager.LoadScene:" + sceneName);
  // Checked before the queue, so an empty name takes no place in it.
  if (sceneName.empty()) throw ArgumentError("SceneName is null or empty??");
  // Held until the end of this coroutine, splash included. A hook that awaits another change from
  // in here would wait for itself.
  const Limiter::Place turn = co_await OneAtATime().Enter();
  GameTime::SetTimeScale(1);
  Call(sceneHooks.beforeChange);
  co_await LoadSceneViaTransition(sceneName, totalReset);
  co_await Run(sceneHooks.endSplash);
}

Task<> SceneManager::LoadSceneViaTransition(std::string sceneName, bool totalReset) {
  {
    Call(sceneHooks.lockUiInput, true);
    // Unlocks the input when the block is left, also by an exception. A shared_ptr runs its
    // deleter even for a null pointer.
    const std::shared_ptr<void> unlock(nullptr, [](void*) { Call(sceneHooks.lockUiInput, false); });
    co_await LoadSceneImpl(TransitionSceneName);
    if (totalReset) co_await Run(sceneHooks.totalReset);
    else Call(sceneHooks.releaseCache);
    co_await LoadSceneImpl(sceneName);
  }
  Call(sceneHooks.collectScripts);
  if (const auto assets = Asset::AssetManagerBase::Instance()) assets->CollectAssets();
  AssetBundle::UnloadUnused();
  Call(sceneHooks.resetRenderClock);
}

Task<> SceneManager::LoadSceneImpl(std::string sceneName) {
  Say("LoadSceneImpl.begin " + sceneName);
  // Asked before the load, after which another scene is active.
  const std::string previous = zarn::Scene::Active()->name();
  PreSceneUnload.Raise(previous);
  if (const Ref<SceneBase> controller(SceneBase::CurrentScene()); controller) co_await controller->Uninit();
  // Says that the controller has finished. The engine's own change of scene only starts below.
  PostSceneUnload.Raise(previous);
  co_await zarn::Scene::Load(sceneName);
  GameTime::NoteLevelLoad();
  // Listeners get the name the active scene gives itself, not the one that was requested.
  const std::string next = zarn::Scene::Active()->name();
  PreSceneLoad.Raise(next);
  if (const Ref<SceneBase> controller(SceneBase::CurrentScene()); controller) co_await controller->Init();
  Say("LoadSceneImpl. PostSceneLoad?.Invoke " + next);
  PostSceneLoad.Raise(next);
}

}  // namespace zarn::Moxa::Scene
