/*
 * Takes the game from one scene to another as a chain of coroutines. LoadScene starts a change and
 * handles its failure, Change queues it behind the running one, and LoadSceneViaTransition runs
 * LoadSceneImpl twice, for the transition scene and for the wanted one, cleaning up the managers
 * in between. The interface is locked during the loads, and the splash fades only after both.
 */
#include "app/root/scene_manager.h"

#include "app/audio/sonavox_audio_manager.h"
#include "app/input/game_input_manager.h"
#include "app/render/pipeline/render_manager.h"
#include "app/root/game_global.h"
#include "app/root/logo_splash.h"
#include "app/ui/binding/ui_utility.h"
#include "engine/core/log.h"
#include "engine/scene/scene.h"
#include "framework/asset/asset_manager.h"
#include "framework/time/clocks.h"
#include "host/script/js_util.h"

namespace zarn::Moxa::Scene {

namespace {

void Write(const std::string& text) { Log(LogLevel::Info, "Scene", text); }
void Say(const std::string& text) { Write("Launching: " + text); }

void LockInterface(bool isLocked) {
  if (const auto input = GameInputManager::Instance()) input->SetUIActionLock(LockFlag::AsyncLoading, isLocked);
}

Task<> EndSplash() {
  const auto root = GameGlobal::Instance();
  return root && root->Splash ? root->Splash->FadeoutAndDestroy() : FinishedTask();
}

// Made once and never deleted, so it outlives a change that still holds or awaits a place when the
// program ends.
Limiter& OneAtATime() {
  static auto* limiter = new Limiter(1);
  return *limiter;
}

}  // namespace

void SceneManager::Initialize() {
  // Clearing covers only this class's own events. The handlers below are added to the engine's
  // events, so a second call would add them again.
  for (SceneEvent* event : {&PreSceneUnload, &PostSceneUnload, &PreSceneLoad, &PostSceneLoad}) event->Clear();
  ChangeFailed.Clear();
  zarn::Scene::Unloaded.Add([](std::string name) { Write("SceneManager.OnSceneUnloaded: [" + name + "]"); });
  zarn::Scene::Loaded.Add([](std::string name) { Write("SceneManager.OnSceneLoaded: [" + name + "],mode=Single"); });
  zarn::Scene::ActiveChanged.Add([](std::string before, std::string now) {
    Write("SceneManager.ChangedActiveScene: [" + before + "]=>[" + now + "]");
  });
}

void SceneManager::LoadScene(std::string sceneName, bool totalReset, Delegate<void(std::string)> callback) {
  Say("SceneManager.LoadScene:" + sceneName);
  if (sceneName.empty()) return Log(LogLevel::Error, "Scene", "SceneName is null or empty??");
  // Nobody awaits the change, so an exception from any step below it ends here, in the log and in
  // ChangeFailed.
  Change(sceneName, totalReset, std::move(callback)).Then([sceneName](const Task<>& change) {
    if (!change.IsFailed()) return;
    const std::string reason = Describe(change.Error());
    Log(LogLevel::Error, "Scene", "The change to " + sceneName + " failed: " + reason);
    ChangeFailed.Raise(sceneName, reason);
  });
}

Task<> SceneManager::Change(std::string sceneName, bool totalReset, Delegate<void(std::string)> callback) {
  // The place stays in a local until the coroutine ends, whether it finishes or throws, so a
  // failed change does not block the next.
  const Limiter::Place turn = co_await OneAtATime().Enter();
  // A scene may be left while the game's time stands still or runs slowly, and the next one must
  // not inherit that.
  GameTime::SetTimeScale(1);
  if (const auto sounds = Sonavox::SonavoxAudioManager::Instance()) sounds->UnloadAllCueSheet();
  UI::UIUtility::ClearCacheString();
  Say("await LoadSceneViaTransition " + sceneName);
  co_await LoadSceneViaTransition(sceneName, totalReset);
  Say("after LoadSceneViaTransition " + sceneName);
  co_await EndSplash();
  callback(sceneName);
  Say("after callback?.Invoke " + sceneName);
}

Task<> SceneManager::LoadSceneViaTransition(std::string sceneName, bool totalReset) {
  {
    LockInterface(true);
    // Holds no object, only a deleter, which a shared_ptr runs even for null. It unlocks at the
    // end of the block, also when an await throws; otherwise a failed load would leave the
    // interface locked.
    const std::shared_ptr<void> unlock(nullptr, [](void*) { LockInterface(false); });
    Say("LoadSceneViaTransition " + sceneName);
    co_await LoadSceneImpl(TransitionSceneName);
    Say("await LoadSceneImpl.TransitionSceneName SceneTransition");
    if (totalReset) {
      co_await GameGlobal::Instance()->TotalReset();
      LockInterface(true);  // the input manager is a new one
    } else {
      GameGlobal::Instance()->ReleaseCache();
    }
    co_await LoadSceneImpl(sceneName);
    Say("after LoadSceneImpl " + sceneName);
  }
  // Scripts are collected before assets, so that assets held only by dead script objects may go in
  // the same pass. The lock is already released here.
  Js::JsUtil::TriggerGC();
  if (const auto assets = Asset::AssetManagerBase::Instance()) assets->CollectAssets();
  Say("unloading unused assets " + sceneName);
  AssetBundle::UnloadUnused();
  if (const auto picture = RenderManager::Instance()) picture->ResetTime();
  Say("unused assets are unloaded " + sceneName);
}

// Runs twice in a change, so each of the four events is raised twice. Going from A to B, the
// unload events name A and the load events the transition scene; then the unload events name the
// transition scene and the load events B.
Task<> SceneManager::LoadSceneImpl(std::string sceneName) {
  Say("LoadSceneImpl.begin " + sceneName);
  const std::string previous = zarn::Scene::Active()->name();
  PreSceneUnload.Raise(previous);
  // A scene without a controller skips Uninit, but the events around it are raised all the same.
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
  // Asked for again, because the new scene's controller puts itself there when it wakes; the one
  // from before the load is of no use here.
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
