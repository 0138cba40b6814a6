#pragma once

#include <string>

#include "engine/core/event.h"
#include "engine/core/task.h"
#include "framework/core/delegated_behaviour.h"

namespace zarn::Moxa::Scene {

// Base of the component that leads a scene.
class SceneBase : public Core::DelegatedBehaviour {
 public:
  // The controller of the scene that was loaded last; null when it has none, or when it is gone.
  PROPERTY static Ptr<SceneBase> CurrentScene() { return s_CurrentScene; }

  virtual Task<> Init() = 0;
  virtual Task<> Uninit() = 0;
  HIDDEN void Awake() override { s_CurrentScene = this; }

 protected:
  static inline Ptr<SceneBase> s_CurrentScene;
};

// Changes from scene to scene. Each change goes through a small scene in between, in which the managers
// are started anew or drop their caches. A change that is asked for during another waits for it.
class SceneManager {
 public:
  static constexpr const char* TransitionSceneName = "SceneTransition";
  using SceneEvent = Event<std::string>;

  static inline SceneEvent PreSceneUnload, PostSceneUnload, PreSceneLoad, PostSceneLoad;
  static inline Event<std::string, std::string> ChangeFailed;  // the scene, and why

  // `callback` is told the name when all is done. After a change that fails the old or the transition scene stays until
  // whoever hears of it makes another one.
  static void LoadScene(std::string sceneName, bool totalReset = false, Delegate<void(std::string)> callback = nullptr);
  HIDDEN static void Initialize();  // once, before the first scene: nobody listens yet

 private:
  static Task<> Change(std::string sceneName, bool totalReset, Delegate<void(std::string)> callback);
  static Task<> LoadSceneViaTransition(std::string sceneName, bool totalReset);
  static Task<> LoadSceneImpl(std::string sceneName);
};

}  // namespace zarn::Moxa::Scene
