#pragma once

#include <string>

#include "app/root/scene_manager.h"
#include "engine/core/type.h"

namespace zarn::Moxa::Scene {

// What controllers of all types share.
class SceneController : public SceneBase {
 public:
  std::string defaultWindow;  // opened when the scene is entered

  Task<> Init() override;
  Task<> Uninit() override;

  // Once a frame, unless the game's time stands still.
  virtual void Tick(float) {}
  virtual void LateTick(float) {}
  virtual Task<> Enter();
  virtual Task<> Exit() { return FinishedTask(); }

  HIDDEN void Awake() override;

 protected:
  virtual void Register() { SceneBase::Awake(); }

  std::string m_sceneTypeName;

 private:
  void OpenContextWindows();

  std::vector<std::shared_ptr<void>> hooks;  // into the frame
};

template <class T> class ISceneBase : public SceneController {
 public:
  PROPERTY static Ptr<T> Instance() { return mInstance; }
  HIDDEN void OnDestroy() override {
    SceneController::OnDestroy();
    mInstance = nullptr;
  }

 protected:
  void Register() override {
    SceneController::Register();
    mInstance = static_cast<T*>(this);
  }

 private:
  static inline Ptr<T> mInstance;
};

}  // namespace zarn::Moxa::Scene
