#include "app/root/scene_manager.h"

#include "engine/core/log.h"
#include "engine/scene/scene.h"
#include "framework/asset/asset_manager.h"
#include "framework/scene/scene_hooks.h"
#include "framework/time/clocks.h"

namespace zarn::Moxa::Scene {

namespace {

void Write(const std::string& text) { Log(LogLevel::Info, "Scene", text); }
void Say(const std::string& text) { Write("Launching: " + text); }

template <class F, class... A> void Call(const F& hook, A&&... arguments) {
  if (hook) hook(std::forward<A>(arguments)...);
}
template <class F> Task<> Run(const F& hook) { return hook ? hook() : FinishedTask(); }

Limiter& OneAtATime() {
  static auto* limiter = new Limiter(1);
  return *limiter;
}

}  // namespace

void SceneManager::Initialize() {
  for (SceneEvent* event : {&PreSceneUnload, &PostSceneUnload, &PreSceneLoad, &PostSceneLoad}) event->Clear();
  zarn::Scene::Unloaded.Add([](std::string name) { Write("SceneManager.OnSceneUnloaded: [" + name + "]"); });
  zarn::Scene::Loaded.Add([](std::string name) { Write("SceneManager.OnSceneLoaded: [" + name + "],mode=Single"); });
  zarn::Scene::ActiveChanged.Add([](std::string before, std::string now) {
    Write("SceneManager.ChangedActiveScene: [" + before + "]=>[" + now + "]");
  });
}

void SceneManager::LoadScene(std::string sceneName, bool totalReset, Delegate<void(std::string)> callback) {
  Say("SceneManager.LoadScene:" + sceneName);
  if (sceneName.empty()) return Log(LogLevel::Error, "Scene", "SceneName is null or empty??");
  Change(sceneName, totalReset, std::move(callback)).Then([sceneName](const Task<>& change) {
    if (change.IsFailed()) Log(LogLevel::Error, "Scene", "The change to " + sceneName + " failed: " + Describe(change.Error()));
  });
}

Task<> SceneManager::Change(std::string sceneName, bool totalReset, Delegate<void(std::string)> callback) {
  const Limiter::Place turn = co_await OneAtATime().Enter();
  GameTime::SetTimeScale(1);
  Call(sceneHooks.beforeChange);
  Say("await LoadSceneViaTransition " + sceneName);
  co_await LoadSceneViaTransition(sceneName, totalReset);
  Say("after LoadSceneViaTransition " + sceneName);
  co_await Run(sceneHooks.endSplash);
  callback(sceneName);
  Say("after callback?.Invoke " + sceneName);
}

Task<> SceneManager::LoadSceneViaTransition(std::string sceneName, bool totalReset) {
  {
    Call(sceneHooks.lockUiInput, true);
    const std::shared_ptr<void> unlock(nullptr, [](void*) { Call(sceneHooks.lockUiInput, false); });
    Say("LoadSceneViaTransition " + sceneName);
    co_await LoadSceneImpl(TransitionSceneName);
    Say("await LoadSceneImpl.TransitionSceneName SceneTransition");
    if (totalReset) co_await Run(sceneHooks.totalReset);
    else Call(sceneHooks.releaseCache);
    co_await LoadSceneImpl(sceneName);
    Say("after LoadSceneImpl " + sceneName);
  }
  Call(sceneHooks.collectScripts);
  if (const auto assets = Asset::AssetManagerBase::Instance()) assets->CollectAssets();
  Say("unloading unused assets " + sceneName);
  AssetBundle::UnloadUnused();
  Call(sceneHooks.resetRenderClock);
  Say("unused assets are unloaded " + sceneName);
}

Task<> SceneManager::LoadSceneImpl(std::string sceneName) {
  Say("LoadSceneImpl.begin " + sceneName);
  const std::string previous = zarn::Scene::Active()->name();
  PreSceneUnload.Raise(previous);
  if (const Ref<SceneBase> controller(SceneBase::CurrentScene()); controller) {
    Say("LoadSceneImpl. await SceneBase.CurrentScene.Uninit " + sceneName);
    co_await controller->Uninit();
  }
  PostSceneUnload.Raise(previous);
  Say("LoadSceneImpl. PostSceneUnload?.Invoke " + previous);
  const Task<> load = zarn::Scene::Load(sceneName);
  Say("LoadSceneImpl. the scene is being loaded " + sceneName);
  co_await load;
  GameTime::NoteLevelLoad();
  Say("LoadSceneImpl. await AsyncBehaviour.Until " + sceneName);
  const std::string next = zarn::Scene::Active()->name();
  PreSceneLoad.Raise(next);
  const Ref<SceneBase> controller(SceneBase::CurrentScene());
  Say("LoadSceneImpl. PreSceneLoad?.Invoke SceneBase.CurrentScene=" + (controller ? controller->name() : ""));
  if (controller) {
    Say("LoadSceneImpl. await SceneBase.CurrentScene.Init");
    co_await controller->Init();
  }
  Say("LoadSceneImpl. PostSceneLoad?.Invoke " + next);
  PostSceneLoad.Raise(next);
}

}  // namespace zarn::Moxa::Scene
