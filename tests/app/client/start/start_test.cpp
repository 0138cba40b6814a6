/*
 * Plays the client through taps on windows and lines of script, and checks what a start, a reset,
 * a stop or a change of scenes leaves behind. Until and Reach wait for a wanted state, while Stop
 * and Start end the game and begin it again on the same folder. Settings and saves must come back
 * from that folder, but script objects, bundles and handlers must be gone. Other tests cut in at
 * chosen frames, or put damaged files in place before a start.
 */
#include <fstream>

#include "app/account/local_account.h"
#include "app/client/play.h"
#include "app/input/game_input_manager.h"
#include "app/root/game_global.h"
#include "app/root/root_hooks.h"
#include "app/root/scene_manager.h"
#include "engine/assets/bundle.h"
#include "engine/core/living_objects.h"
#include "engine/script/living_scripts.h"
#include "framework/asset/keyed_file.h"
#include "framework/extension/util.h"
#include "host/script/js_injector.h"
#include "host/settings/settings_manager.h"
#include "host/values/config_data_manager.h"

namespace zarn {
namespace {

TEST(Client, KeepsSettingsAndSlotsOverResetsAndStarts) {
  Play play;
  play.Tap("Login", "Start");
  play.Reach("SceneLobby");
  EXPECT_EQ(GameGlobal::Instance()->JsObjNameMap()["TsGameGlobal"], 1);
  EXPECT_EQ(play.Script<std::string>("CS.Localization.LocalizationManager.Instance.GetString('lobby.fight')"), "Fight");
  play.Tap("Lobby", "Menu/Settings");
  play.Tap("Settings", "Panel/Language/Choice");
  play.Tap("Settings", "Back");
  // The slot in use at first gets 5 and slot 2 gets 7. Slot 2 stays chosen, so after a restart the
  // active slot must say 7 and slot 1 must say 5.
  play.Script("{const saves = require('lib/saves'); saves.active().set('gold', 5); saves.choose(2).set('gold', 7)}");

  const auto expectAll = [&] {
    EXPECT_EQ(play.Script<std::string>("CS.Localization.LocalizationManager.Instance.GetString('lobby.fight')"), "战斗");
    EXPECT_EQ(SettingsManager::Instance()->MiscSettings->language, "chs");
    EXPECT_EQ(play.Script<int>("require('lib/saves').active().get('gold')"), 7);
    EXPECT_EQ(play.Script<int>("require('lib/saves').choose(1).get('gold')"), 5);
    // Reading slot 1 above also made it the active one. Without this step back to slot 2 the next
    // call would find 5 where it expects 7.
    play.Script("require('lib/saves').choose(2)");
  };

  // This pointer does not keep the old manager alive: it turns empty when the manager is gone, and
  // the wait after the reset relies on that.
  const Ptr<JsManager> before = JsManager::Instance();
  int locked = 0;
  // Adds up the lock flag as each scene is about to load. The sum is compared once ScenePatch is
  // reached, and 2 means the lock was on for two loads.
  Moxa::Scene::SceneManager::PreSceneLoad.Add(
      [&](std::string) { locked += GameInputManager::Instance()->GetUIActionLockFlag(LockFlag::AsyncLoading); });
  play.Script("CS.GameGlobal.Instance.ResetGame()");
  // All three are needed: the old manager is gone, a new one exists, and the new start is through.
  // Readiness alone could still be that of the game before the reset.
  play.Until([&] { return !before && JsManager::Instance() && GameGlobal::Instance()->IsReady; });
  play.Reach("ScenePatch");
  EXPECT_EQ(locked, 2) << "nobody touches what is half there, before the reset and after it";
  play.Tap("Login", "Start");
  play.Reach("SceneLobby");
  expectAll();

  play.Stop();
  EXPECT_EQ(JSObjHolder::TotalJsInjectorCount, 0);
  EXPECT_EQ(AssetBundle::OpenCount(), 0u);
  EXPECT_FALSE(JsManager::Instance());
  EXPECT_EQ(LivingScripts::environments, 0u);
  EXPECT_EQ(LivingScripts::values, 0u);
  // Counted after a first full run, so objects that stay once for the whole process are in the
  // number already. A second run that ends higher has left something behind.
  const size_t objects = CountLivingObjects();
  play.Start();
  play.Tap("Login", "Start");
  play.Reach("SceneLobby");
  expectAll();
  play.Stop();
  EXPECT_EQ(CountLivingObjects(), objects);
}

TEST(Client, TellsOfPausesWhenItIsReady) {
  Play play;
  const auto pause = [](bool isPaused) { Scene::NotifyAll(&Component::OnApplicationPause, isPaused); };
  play.Until([] { return GameGlobal::Instance() && GameGlobal::Instance()->IsLoading; });
  // Holds on to the root, because its handlers are counted after Stop.
  const Ref<GameGlobal> root(GameGlobal::Instance());
  std::string heard;
  root->OnPause.Add([&](bool isPaused) { heard += isPaused ? "pause " : "back "; });
  // A pause during loading sets the flag and is logged, but handlers do not hear of it. That is
  // why only "back " is expected once the login is there.
  pause(true);
  EXPECT_TRUE(root->IsPause);
  EXPECT_NE(play.log.find("Game Pause: True"), play.log.npos);
  play.Reach("SceneLogin");
  pause(false);
  EXPECT_EQ(heard, "back ");
  play.Stop();
  EXPECT_EQ(root->OnPause.Count(), 0u);
  EXPECT_TRUE(GameGlobal::IsApplicationQuiting);
}

TEST(Client, AsksOnceForTheScreenToStayOn) {
  std::string asked;
  // Set before the client exists, so that a request made early in the start is counted too.
  rootHooks.keepScreenOn = [&] { asked += "screen "; };
  Play play;
  play.Tap("Login", "Start");
  play.Reach("SceneLobby");
  EXPECT_EQ(asked, "screen ");
  // The hook outlives this test, but the lambda refers to a local string, so it must be taken out
  // here.
  rootHooks.keepScreenOn = nullptr;
}

TEST(Client, EntersEveryScene) {
  Play play;
  play.Reach("SceneLogin");
  const auto enter = [&](const std::string& scene) { play.Script("require('lib/flow').enter('" + scene + "')"); };
  for (const char* scene : {"SceneLobby", "SceneFight", "ScenePlot", "SceneBalance", "SceneLogin"}) {
    enter(scene);
    play.Reach(scene);
  }
  // An unknown name must give an error and leave the flow usable: the lobby is entered right after
  // it.
  enter("Nowhere");
  play.Until([&] { return play.TakeErrors().find("There is no scene Nowhere") != std::string::npos; });
  enter("SceneLobby");
  play.Reach("SceneLobby");
}

TEST(Client, BeginsInTheLanguageOfTheDevice) {
  Play play;
  for (const auto& [locale, language] :
       {std::pair("zh_CN.UTF-8", "chs"), std::pair("en_GB.UTF-8", "enu"), std::pair("ja_JP", "enu")}) {
    play.Stop();
    // The language is saved in this folder. If it stayed, the choice of the round before could win
    // over the locale. A locale that is neither Chinese nor English, such as ja_JP, ends at enu.
    std::filesystem::remove_all(play.folder);
    setenv("LC_ALL", locale, 1);
    play.Start();
    play.Reach("SceneLogin");
    EXPECT_EQ(SettingsManager::Instance()->MiscSettings->language, language) << locale;
  }
}

// What else it has to tell is there for those who ask for reasons.
TEST(Client, SaysNoMoreThanWhereItIs) {
  Play play;
  play.Stop();
  const Client client(AudioOutput::Clock);
  std::string said;
  // The sink joins messages of every level, one to a line, so the comparison below also fails on a
  // line too many. The former sink is put back before the string goes away.
  const LogSink before =
      SetLogSink([&](LogLevel, std::string_view, std::string_view message) { (said += message) += "\n"; });
  play.Until([] { return Play::TopWindow() == "Login"; });
  SetLogSink(before);
  EXPECT_EQ(said, "Scene: SceneTransition\nScene: ScenePatch\nScene: SceneTransition\nScene: SceneLogin\n");
}

// The player loses what a broken file held, not the game.
TEST(Client, StartsWithBrokenFiles) {
  Play play;
  play.Reach("SceneLogin");
  const std::string account = LocalAccount::Id();
  const uint32_t key = Moxa::Util::Salt();
  const auto encoded = [](const char* text, uint32_t key) { return Moxa::Asset::KeyedFile::EncodeBytes(text, key); };
  const std::pair<std::string, std::string> cases[] = {
      {account + "/PlayerData", "{oops"},
      {account + "/PlayerData", "null"},
      {account + "/PlayerData", R"({"touchControls": null, "fullScreen": []})"},
      {account + "/PlayerData", R"({"touchControls": "on", "Hero": {}})"},
      {account + "/Settings/GameSettings", "[[["},
      {account + "/Settings/GameSettings", R"({"miscSettings": 5, "cameraSettings": {"shakeLevel": []}})"},
      {"GameData", "{oops"},
      {"GameData", "[1]"},
      {"GameData", "5"},
      {"GameData", R"({"AccountID": "../../else"})"},
      {"GameData", R"({"AccountID": "17", "UpdateHost": 5})"},
      // With the key of another device, and cut.
      {account + "/PlayerData", encoded(R"({"ActiveArchive": 2})", key + 1)},
      {"GameData", encoded(R"({"AccountID": "17"})", key + 1)},
      {account + "/PlayerData", encoded(R"({"ActiveArchive": 2})", key).substr(0, 15)},
      {"GameData", "Moxa"},
      {"GameData", ""}};
  for (const auto& [file, text] : cases) {
    SCOPED_TRACE(file + ": " + text);
    play.Stop();
    // Written between Stop and Start, so that the next start is what reads it, and in binary mode,
    // so that encoded bytes stay as they are.
    std::ofstream(play.folder / "data" / file, std::ios::binary) << text;
    play.Start();
    play.Tap("Login", "Start");
    play.Reach("SceneLobby");
    // Choosing a slot and writing to it shows that saves still work after the damage. The C++ side
    // must then name the same slot as the script.
    play.Script("require('lib/saves').choose(3).set('gold', 5)");
    EXPECT_EQ(ConfigDataManager::GetActiveArchiveSlot(), 3);
    play.TakeErrors();
  }
}

// Wherever a change of scenes is at that moment, nothing is said.
TEST(Client, CanBeEndedWhileScenesChange) {
  for (int frames = 0; frames < 6; ++frames) {
    Play play;
    play.Tap("Login", "Start");
    for (int i = 0; i < frames; ++i) MainLoop::Step(1.0 / 60);
  }
  // Gives 60, 75, 90 and 105 frames, which is 1 to 1.75 seconds at 60 a second. The game ends as
  // Play leaves the scope.
  for (int frames = 60; frames < 120; frames += 15) {  // while the next scene waits for its turn
    Play play;
    for (int i = 0; i < frames; ++i) MainLoop::Step(1.0 / 60);
  }
}

// Whatever the start is waiting for, a reset begins it anew.
TEST(Client, CanBeResetWhileItStarts) {
  for (int frames = 0; frames < 4; ++frames) {
    Play play;
    play.Until([] { return GameGlobal::Instance() && GameGlobal::Instance()->IsLoading; });
    Play::Step(frames);
    if (!GameGlobal::Instance()->IsLoading) break;  // on a busy machine workers end it within fewer frames
    // The task is not awaited here; Reach drives the game on. A counter of 2 stands for the first
    // start and the one after the reset.
    GameGlobal::Instance()->TotalReset().Forget();
    play.Reach("SceneLogin");
    EXPECT_EQ(GameGlobal::Instance()->BootCounter, 2) << frames;
    play.Tap("Login", "Start");
    play.Reach("SceneLobby");
  }
}

}  // namespace
}  // namespace zarn
