#include "app/root/scene_controller.h"

#include "engine/core/main_loop.h"
#include "engine/core/text.h"
#include "framework/debug/log_tool.h"
#include "framework/scene/scene_hooks.h"
#include "framework/time/clocks.h"

namespace zarn::Moxa::Scene {

void SceneController::Awake() {
  const bool isReady = sceneHooks.isRootReady && sceneHooks.isRootReady();
  if (Debug::LogTool::Assert(isReady, "GameGlobal is not ready, game terminates")) Register();
  m_sceneTypeName = TypeOf(*this)->Name();

  const auto tick = [self = Ptr<SceneController>(this)](void (SceneController::*step)(float)) {
    return [self, step] {
      const float delta = GameTime::deltaTime();
      if (self && self->isActiveAndEnabled() && delta > 0) ((*self).*step)(delta);
    };
  };
  hooks = {MainLoop::AddHook(FramePhase::SceneTick, 0, tick(&SceneController::Tick)),
           MainLoop::AddHook(FramePhase::SceneLateTick, 0, tick(&SceneController::LateTick))};
}

Task<> SceneController::Init() {
  const Ref<SceneController> self(this);
  const bool isCoop = m_sceneTypeName == "ScenePvpBreed" || m_sceneTypeName == "ScenePvpBoss";
  if (sceneHooks.initPhysics) sceneHooks.initPhysics(isCoop ? 2 : m_sceneTypeName == "ScenePvp" ? 3 : 0);
  if (sceneHooks.setFightScene) sceneHooks.setFightScene(isCoop || m_sceneTypeName == "SceneFight");
  co_await Enter();
  if (self) self->OpenContextWindows();
}

Task<> SceneController::Uninit() {
  const Ref<SceneController> self(this);
  co_await Exit();
  if (sceneHooks.uninitPhysics) sceneHooks.uninitPhysics();
}

Task<> SceneController::Enter() {
  const std::string window(Trim(defaultWindow));
  return window.empty() || !sceneHooks.openWindowAsync ? FinishedTask() : sceneHooks.openWindowAsync(window);
}

void SceneController::OpenContextWindows() {
  const std::string names = sceneHooks.takeContextWindows ? sceneHooks.takeContextWindows(m_sceneTypeName) : "";
  if (names.empty() || !sceneHooks.openWindow) return;
  const std::vector<std::string_view> parts = Split(names, ",");
  for (size_t i = 0; i < parts.size(); ++i) sceneHooks.openWindow(std::string(Trim(parts[i])), i + 1 < parts.size());
}

}  // namespace zarn::Moxa::Scene
