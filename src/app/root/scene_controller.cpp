/*
 * Carries a scene from start to end around its controller. Waking registers the controller and
 * hooks its ticks into the main loop; Init then sets physics and fight rules by the scene's type
 * name, before Enter opens the default window. Uninit lets Exit finish before physics is taken
 * down. The type name is stored on waking and read by Init, so Awake has to come first.
 */
#include "app/root/scene_controller.h"

#include "app/root/game_global.h"
#include "app/ui/window/ui_manager.h"
#include "engine/core/main_loop.h"
#include "engine/core/text.h"
#include "framework/debug/log_tool.h"
#include "framework/time/clocks.h"
#include "host/values/config_data_manager.h"
#include "math/physics/physics_utility.h"
#include "math/support/pvp_define.h"

namespace zarn::Moxa::Scene {

namespace {

// Names of windows, separated by commas, that somebody left for this controller.
std::string TakeContextWindows(const std::string& sceneTypeName) {
  const auto values = ConfigDataManager::Instance();
  const std::string* windows = values ? values->MapSceneContext.Find(sceneTypeName) : nullptr;
  if (windows == nullptr) return "";
  // Copied before the erase, since `windows` points into the map. A second visit to the same scene
  // type finds no entry.
  std::string taken = *windows;
  values->MapSceneContext.erase(sceneTypeName);
  return taken;
}

}  // namespace

void SceneController::Awake() {
  const Ptr<GameGlobal> root = GameGlobal::Instance();
  const bool isReady = root && root->IsReady;
  if (Debug::LogTool::Assert(isReady, "GameGlobal is not ready, game terminates")) Register();
  m_sceneTypeName = TypeOf(*this)->Name();

  // Each call tests the pointer anew, because a hook may fire when the controller is gone or
  // disabled.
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
  PhysicsUtility::InitPhysics(isCoop ? 2 : m_sceneTypeName == "ScenePvp" ? 3 : 0);
  PvpDefine::InitFightScene(isCoop || m_sceneTypeName == "SceneFight");
  co_await Enter();
  // The controller may have gone during the wait.
  if (self) self->OpenContextWindows();
}

Task<> SceneController::Uninit() {
  const Ref<SceneController> self(this);
  co_await Exit();
  PhysicsUtility::UninitPhysics();
}

Task<> SceneController::Enter() {
  const std::string window(Trim(defaultWindow));
  const auto windows = UI::UIManager::Instance();
  if (!windows || window.empty()) co_return;
  co_await windows->AcquireWindowAsync(window);
  // An exception, not a return, so that the Init awaiting this fails too and opens no further
  // windows.
  if (!UI::UIManager::Instance()) throw CancelledError();  // the game ends, and no scene begins any more
}

void SceneController::OpenContextWindows() {
  const std::string names = TakeContextWindows(m_sceneTypeName);
  const auto windows = UI::UIManager::Instance();
  if (names.empty() || !windows) return;
  const std::vector<std::string_view> parts = Split(names, ",");
  // The flag is true for each name but the last: "A, B" gives A with true, then B with false.
  for (size_t i = 0; i < parts.size(); ++i) windows->AcquireWindow(std::string(Trim(parts[i])), i + 1 < parts.size());
}

}  // namespace zarn::Moxa::Scene
