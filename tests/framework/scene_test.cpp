#include <gtest/gtest.h>

#include "engine/bench.h"
#include "engine/core/main_loop.h"
#include "framework/samples.h"
#include "framework/scene/scene_hooks.h"
#include "framework/time/clocks.h"

namespace zarn::Moxa::Scene {
namespace {

class Scenes : public testing::Test {
 protected:
  SceneFrame frame;
  Bench bench;
  bool isLocked = false;

  Scenes() {
    zarn::Scene::source = [](std::string name, std::vector<Own<GameObject>>& objects) -> Task<> {
      co_await WaitNextFrame();
      if (name == "Nowhere") throw IoError("no such scene");
      if (name != SceneManager::TransitionSceneName) objects.push_back(Bench::ReadText("{components: [{$type: 'Scene" + name + "'}]}"));
    };
    sceneHooks = {};
    sceneHooks.isRootReady = [] { return true; };
    sceneHooks.lockUiInput = [this](bool locked) { isLocked = locked; };
    sceneHooks.releaseCache = [] { Bench::Note("release"); };
    sceneHooks.initPhysics = [](int32_t type) { Bench::Note("physics" + std::to_string(type)); };
    const auto listen = [](SceneManager::SceneEvent& event, std::string mark) {
      event.Add([mark](std::string name) { Bench::Note(mark + name); });
    };
    listen(SceneManager::PreSceneUnload, "<");
    listen(SceneManager::PostSceneUnload, "<<");
    listen(SceneManager::PreSceneLoad, ">");
    listen(SceneManager::PostSceneLoad, ">>");
  }
  ~Scenes() override {
    SceneManager::ClearEvents();
    sceneHooks = {};
    zarn::Scene::source = nullptr;
    zarn::Scene::Clear();
    MainLoop::Shutdown();
  }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) MainLoop::Step(0.1);
  }
};

TEST_F(Scenes, ChangeThroughTheTransition) {
  GameTime::SetTimeScale(0);
  SceneManager::LoadScene("Town", false, [](std::string name) { Bench::Note("done:" + name); });
  EXPECT_TRUE(isLocked);
  Frames(7);
  EXPECT_EQ(Bench::TakeNotes(),
            "< << >SceneTransition >>SceneTransition release <SceneTransition <<SceneTransition >Town physics0 enter "
            ">>Town done:Town tick tick tick tick");
  EXPECT_FALSE(isLocked);
  sceneHooks.takeContextWindows = [](const std::string& name) { return name == "SceneFight" ? " A ,B" : ""; };
  sceneHooks.openWindow = [](std::string window, bool silent) { Bench::Note(window + (silent ? "(silent)" : "")); };
  SceneManager::LoadScene("Fight");
  Frames(8);
  EXPECT_NE(Bench::TakeNotes().find("<Town exit <<Town"), std::string::npos);
  EXPECT_EQ(SceneBase::CurrentScene(), SceneFight::Instance());
  EXPECT_FALSE(SceneTown::Instance());
}

TEST_F(Scenes, GoOnAfterAChangeThatFails) {
  SceneManager::LoadScene("Nowhere");
  SceneManager::LoadScene("Town");
  Frames(12);
  EXPECT_NE(bench.TakeErrors().find("no such scene"), std::string::npos);
  EXPECT_FALSE(isLocked);
  EXPECT_EQ(zarn::Scene::Active()->name(), "Town");
  SceneManager::LoadScene("");
  EXPECT_NE(bench.TakeErrors().find("SceneName is null or empty??"), std::string::npos);
}

}  // namespace
}  // namespace zarn::Moxa::Scene
