/*
 * Takes one client from the login to the lobby, changes its language and two save slots, and
 * checks that both outlive a reset as well as a full stop and start.
 */
#include "app/client/play.h"
#include "app/root/game_global.h"
#include "engine/assets/bundle.h"
#include "host/script/js_injector.h"
#include "host/settings/settings_manager.h"

namespace zarn {
namespace {

TEST(Client, KeepsSettingsAndSlotsOverResetsAndStarts) {
  Play play;
  play.Tap("Login", "Start");
  play.Reach("SceneLobby");
  EXPECT_EQ(GameGlobal::Instance()->JsObjNameMap["TsGameGlobal"], 1);
  EXPECT_EQ(play.Script<std::string>("CS.Localization.LocalizationManager.Instance.GetString('lobby.fight')"), "Fight");
  play.Tap("Lobby", "Menu/Settings");
  play.Tap("Settings", "Panel/Language/Choice");
  play.Tap("Settings", "Panel/Back");
  // Slot 2 remains the active one, so later reads expect 7 from the active slot and 5 from slot 1.
  play.Script("{const saves = require('lib/saves'); saves.active().set('gold', 5); saves.choose(2).set('gold', 7)}");

  const auto expectAll = [&] {
    EXPECT_EQ(play.Script<std::string>("CS.Localization.LocalizationManager.Instance.GetString('lobby.fight')"), "战斗");
    EXPECT_EQ(SettingsManager::Instance()->MiscSettings->language, "chs");
    EXPECT_EQ(play.Script<int>("require('lib/saves').active().get('gold')"), 7);
    EXPECT_EQ(play.Script<int>("require('lib/saves').choose(1).get('gold')"), 5);
    // Puts slot 2 back after the look at slot 1, since this check runs twice.
    play.Script("require('lib/saves').choose(2)");
  };

  const Ptr<JsManager> before = JsManager::Instance();
  play.Script("CS.GameGlobal.Instance.ResetGame()");
  // The old manager must be gone before the new one counts, or the wait could end on the game that
  // is still to be reset.
  play.Until([&] { return !before && JsManager::Instance() && GameGlobal::Instance()->IsReady; });
  play.Tap("Login", "Start");
  play.Reach("SceneLobby");
  expectAll();

  play.Stop();
  EXPECT_EQ(JSObjHolder::TotalJsInjectorCount, 0);
  EXPECT_EQ(AssetBundle::OpenCount(), 0u);
  EXPECT_FALSE(JsManager::Instance());
  play.Start();
  play.Tap("Login", "Start");
  play.Reach("SceneLobby");
  expectAll();
}

}  // namespace
}  // namespace zarn
