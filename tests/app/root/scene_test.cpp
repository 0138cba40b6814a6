/*
 * Drives SceneManager through whole scene changes and compares what it leaves behind: notes,
 * errors, the input lock and the log. LoadScene only starts a change; the frames stepped
 * afterwards carry it through the transition scene, the unloading of the old scene and the
 * entering of the new one. The fixture replaces the source of scenes with a function that builds
 * them from text, and turns the four scene events into short marks among the notes. Much of this
 * state is static, so the destructor has to undo it for the next test.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/input/game_input_manager.h"
#include "app/root/samples.h"
#include "app/ui/window/ui_manager.h"
#include "engine/core/main_loop.h"
#include "engine/core/wait.h"
#include "framework/asset/asset_manager.h"
#include "framework/time/clocks.h"
#include "host/values/config_data_manager.h"

namespace zarn::Moxa::Scene {
namespace {

class Scenes : public testing::Test {
 protected:
  Bench bench;
  Ptr<GameInputManager> input;

  Scenes() {
    const Ptr<GameObject> managers = GameObject::Create("Managers");
    // The managers must survive the scene changes, since the tests go on using input after the old
    // scene's objects are gone.
    Component::DontDestroyOnLoad(managers);
    managers->AddComponent<SampleRoot>()->IsReady = true;
    input = managers->AddComponent<GameInputManager>();
    input->SetEnabled(false);  // nobody plays
    // A value that no scene expects, so that "physics0" in the notes proves the change itself
    // chose the type before Enter ran.
    PhysicsUtility::PhysicsType = -1;
    SceneManager::Initialize();
    // Stands in for loading: it waits a frame, so a change takes several steps, then fails for
    // "Nowhere", leaves the transition scene empty, and otherwise makes one object whose component
    // type is "Scene" plus the name, as SceneTown for "Town".
    zarn::Scene::source = [](std::string name, std::vector<Own<GameObject>>& objects) -> Task<> {
      co_await WaitNextFrame();
      if (name == "Nowhere") throw IoError("no such scene");
      if (name != SceneManager::TransitionSceneName)
        objects.push_back(Bench::ReadText("{components: [{$type: 'Scene" + name + "'}]}"));
    };
    // One angle bracket marks the event before a step and two the event after it; "<" points to
    // unloading and ">" to loading. The mark is captured by value because the listener outlives
    // this call.
    const auto listen = [](SceneManager::SceneEvent& event, std::string mark) {
      event.Add([mark](std::string name) { Bench::Note(mark + name); });
    };
    listen(SceneManager::PreSceneUnload, "<");
    listen(SceneManager::PostSceneUnload, "<<");
    listen(SceneManager::PreSceneLoad, ">");
    listen(SceneManager::PostSceneLoad, ">>");
  }
  // A source, a scene or a broken flag left here would reach the next test, as they are static.
  ~Scenes() override {
    SceneTown::isBroken = false;
    zarn::Scene::source = nullptr;
    zarn::Scene::Clear();
    MainLoop::Shutdown();
  }
  bool isLocked() const { return input->GetUIActionLockFlag(LockFlag::AsyncLoading); }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) MainLoop::Step(0.1);
  }
};

TEST_F(Scenes, ChangeThroughTheTransition) {
  // With game time stopped the change must still finish, so it cannot depend on scaled time.
  GameTime::SetTimeScale(0);
  SceneManager::LoadScene("Town", false, [](std::string name) { Bench::Note("done:" + name); });
  EXPECT_TRUE(isLocked());
  Frames(7);
  // The first "<" and "<<" carry no name because no scene came before. Four of the seven frames
  // tick in Town, all of them after the callback.
  EXPECT_EQ(Bench::TakeNotes(),
            "< << >SceneTransition >>SceneTransition release <SceneTransition <<SceneTransition >Town physics0 enter "
            ">>Town done:Town tick tick tick tick");
  EXPECT_FALSE(isLocked());
  const auto values = input->gameObject().AddComponent<ConfigDataManager>();
  input->gameObject().AddComponent<Moxa::Asset::AssetManager>();
  const auto windows = input->gameObject().AddComponent<UI::UIManager>();
  windows->m_windowNormal = windows->m_windowOverlay = windows->m_windowCache =
      &GameObject::Create("Windows", &input->transform())->transform();
  windows->SetEnabled(false);
  bench.TakeErrors();  // it has no canvas
  // The entry is split at the comma and trimmed, hence the errors for "A" and "B". It is used up
  // by the change: the map is empty at the end.
  values->MapSceneContext["SceneFight"] = " A ,B";
  SceneManager::LoadScene("Fight");
  Frames(8);
  // Exit must run between the two unload events, while the scene still exists.
  EXPECT_NE(Bench::TakeNotes().find("<Town exit <<Town"), std::string::npos);
  EXPECT_EQ(SceneBase::CurrentScene(), SceneFight::Instance());
  EXPECT_FALSE(SceneTown::Instance());
  EXPECT_EQ(bench.TakeErrors(), "There is no window A\nThere is no window B\n");
  EXPECT_TRUE(values->MapSceneContext.empty());
}

TEST_F(Scenes, BeginAndEndTheirPhysics) {
  SceneManager::LoadScene("PvpBoss");
  Frames(7);
  // This scene turns the 2D physics on with type 2, and the change to Town has to shut it down
  // again.
  EXPECT_TRUE(PhysicsUtility::PhysicsType == 2 && PhysicsUtility::B2Physics2D.Initialized());
  SceneManager::LoadScene("Town");
  Frames(8);
  EXPECT_FALSE(PhysicsUtility::B2Physics2D.Initialized());
}

TEST_F(Scenes, GoOnAfterAChangeThatFails) {
  // Three changes are requested at once and wait in line. The first fails, which must neither stop
  // the other two nor leave the input locked.
  SceneManager::LoadScene("Nowhere");
  SceneManager::LoadScene("Town", false, [](std::string) { Bench::Note(SceneBase::CurrentScene()->name()); });
  SceneManager::LoadScene("Fight");
  Frames(18);
  // "GameObject" is the name of Town's object, noted by the callback. It has to appear before
  // "<Town", the start of the change to Fight.
  EXPECT_THAT(Bench::TakeNotes(), testing::HasSubstr(">>Town GameObject <Town")) << "each ends before the next begins";
  EXPECT_NE(bench.TakeErrors().find("no such scene"), std::string::npos);
  EXPECT_FALSE(isLocked());
  EXPECT_EQ(zarn::Scene::Active()->name(), "Fight");
  // An empty name is refused with an error, and its callback is not called.
  SceneManager::LoadScene("", false, [](std::string) { Bench::Note("never"); });
  EXPECT_EQ(bench.TakeErrors(), "SceneName is null or empty??\n");
  EXPECT_EQ(Bench::TakeNotes().find("never"), std::string::npos);
}

TEST_F(Scenes, GoOnAfterAControllerThatFails) {
  SceneTown::isBroken = true;
  std::string told;
  SceneManager::ChangeFailed.Add([&](std::string scene, std::string reason) { told = scene + ": " + reason; });
  SceneManager::LoadScene("Town", false, [](std::string) { Bench::Note("never"); });
  EXPECT_TRUE(isLocked());
  Frames(5);
  EXPECT_EQ(told, "Town: Error: no fight");
  EXPECT_EQ(bench.TakeErrors(), "The change to Town failed: Error: no fight\n");
  EXPECT_FALSE(isLocked());
  SceneTown::isBroken = false;
  // Drops the notes of the failed try, so that the match below can only come from the second one.
  Bench::TakeNotes();
  SceneManager::LoadScene("Town", false, [](std::string) { Bench::Note("again"); });
  Frames(5);
  EXPECT_THAT(Bench::TakeNotes(), testing::HasSubstr("enter >>Town again"));
}

TEST_F(Scenes, TellTheLogOfEachStep) {
  std::string log;
  // The sink writes into a local string, so the former sink is put back before the comparison.
  const LogSink before = SetLogSink([&](LogLevel, std::string_view, std::string_view text) { (log += text) += "\n"; });
  SceneManager::LoadScene("Town");
  Frames(5);
  SetLogSink(before);
  // The text must match exactly, including the space after "Invoke" where the name of the scene
  // left behind is empty. The literal is split there and the next one starts with the line break.
  // The line about Init appears only for Town, as the transition scene has no controller.
  EXPECT_EQ(log, R"(Launching: SceneManager.LoadScene:Town
Launching: await LoadSceneViaTransition Town
Launching: LoadSceneViaTransition Town
Launching: LoadSceneImpl.begin SceneTransition
Launching: LoadSceneImpl. PostSceneUnload?.Invoke )"
                 R"(
Launching: LoadSceneImpl. the scene is being loaded SceneTransition
SceneManager.OnSceneUnloaded: []
SceneManager.ChangedActiveScene: []=>[SceneTransition]
SceneManager.OnSceneLoaded: [SceneTransition],mode=Single
Launching: LoadSceneImpl. await AsyncBehaviour.Until SceneTransition
Launching: LoadSceneImpl. PreSceneLoad?.Invoke SceneBase.CurrentScene=
Launching: LoadSceneImpl. PostSceneLoad?.Invoke SceneTransition
Launching: await LoadSceneImpl.TransitionSceneName SceneTransition
Launching: LoadSceneImpl.begin Town
Launching: LoadSceneImpl. PostSceneUnload?.Invoke SceneTransition
Launching: LoadSceneImpl. the scene is being loaded Town
SceneManager.OnSceneUnloaded: [SceneTransition]
SceneManager.ChangedActiveScene: [SceneTransition]=>[Town]
SceneManager.OnSceneLoaded: [Town],mode=Single
Launching: LoadSceneImpl. await AsyncBehaviour.Until Town
Launching: LoadSceneImpl. PreSceneLoad?.Invoke SceneBase.CurrentScene=GameObject
Launching: LoadSceneImpl. await SceneBase.CurrentScene.Init
Launching: LoadSceneImpl. PostSceneLoad?.Invoke Town
Launching: after LoadSceneImpl Town
Launching: unloading unused assets Town
Launching: unused assets are unloaded Town
Launching: after LoadSceneViaTransition Town
Launching: after callback?.Invoke Town
)");
}

}  // namespace
}  // namespace zarn::Moxa::Scene
