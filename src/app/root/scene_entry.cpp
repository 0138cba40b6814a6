/*
 * Starts the application as a coroutine: it makes the root from its prefab, hands it the splash,
 * and loads the next scene once the root reports that it is ready.
 */
#include "app/root/scene_entry.h"

#include "app/root/game_global.h"
#include "app/root/scene_manager.h"
#include "engine/core/format.h"
#include "engine/core/frame_time.h"
#include "engine/core/log.h"
#include "engine/core/wait.h"

namespace zarn {

namespace {

void Say(const std::string& text) {
  Log(LogLevel::Info, "App", Format("[{0}]s {1}", static_cast<float>(FrameTime::realtimeSinceStartup), text));
}

}  // namespace

Routine SceneEntry::Launch() {
  Say("SceneEntry.Awake");
  m_nextScene = "ScenePatch";
  Say("Launching: Instantiate.GameGlobal checking");
  const Ptr<GameGlobal> root = Instantiate(m_gameGlobalPrefab)->GetComponent<GameGlobal>();
  co_await WaitSeconds(0.5);
  root->Setup(splash);
  // Scene controllers assert this same flag when they wake, so no scene with one may be loaded
  // earlier.
  co_await WaitUntil([root] { return root->IsReady; });
  Say("Launching: Instantiate.GameGlobal ok");
  Moxa::Scene::SceneManager::LoadScene(m_nextScene, false, [](std::string name) { Say("Launching: m_nextScene:" + name); });
}

}  // namespace zarn
