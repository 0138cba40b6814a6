/*
 * Counts the handlers on events that live longer than a battle, and checks that a battle left
 * halfway leaves none behind. The test goes from the lobby into one place after another, lets it
 * run for a second and has a script switch back to the lobby. Then `CountListeners` reads the
 * numbers anew, and they must equal those after the place before. A handler that isn't taken off
 * shows as a number that has grown.
 */
#include <map>

#include "app/battle/core/battle_js_object.h"
#include "app/client/play.h"
#include "app/input/game_input_manager.h"
#include "app/render/pipeline/render_manager.h"
#include "app/root/game_global.h"
#include "app/root/scene_manager.h"
#include "framework/locale/localization_manager.h"

namespace zarn {
namespace {

using Moxa::Scene::SceneManager;

// Who listens to what outlives a battle
std::map<std::string, size_t> CountListeners() {
  const GameGlobal& root = *GameGlobal::Instance();
  const RenderManager& picture = *RenderManager::Instance();
  const GameInputManager& input = *GameInputManager::Instance();
  const Moxa::UI::UIManager& windows = *Moxa::UI::UIManager::Instance();
  // Some events share a key, and their counts are added up. A failure prints both maps, so the key
  // tells where to search.
  return {{"pause", root.OnPause.Count()},
          {"focus", root.OnFocusChange.Count()},
          {"scene ends", SceneManager::PreSceneUnload.Count() + SceneManager::PostSceneUnload.Count()},
          {"scene begins", SceneManager::PreSceneLoad.Count() + SceneManager::PostSceneLoad.Count()},
          {"picture settings", RenderManager::OnSettingsApplied.Count()},
          {"screen", picture.OnScreenResolutionChange.Count() + picture.OnScreenAspectRatioChange.Count()},
          {"camera", picture.OnBattleCameraViewportChange.Count() + picture.OnBattleCameraAspectRatioChange.Count()},
          {"commands", input.EventActorCmdChanged.Count() + input.EventActorDirChanged.Count()},
          {"locks", input.OnUILockFlagChange.Count() + input.OnActorLockFlagChange.Count()},
          {"devices", input.OnControllerConnectedEvent.Count() + input.OnControllerDisconnectedEvent.Count()},
          {"input source", input.OnInputSourceChanged.Count() + input.OnPlayerInputSourceChanged.Count()},
          {"windows", windows.OnWindowInited.Count() + windows.OnWindowUninited.Count() + windows.OnTopWindowChange.Count()},
          {"battle", BattleListener::BattleStateChange.Count() + BattleListener::PlayerDie.Count()},
          {"stage", BattleListener::StageChange.Count()},
          {"language", Localization::LocalizationManager::LanguageChanged.Count()},
          {"events of scripts", JsManager::Instance()->OnCsEvent.Count()}};
}

// Whoever leaves in the middle, too, finds the lobby as it was.
TEST(Leaving, TakesAllOfTheBattleAlong) {
  Play play;
  play.Tap("Login", "Start");
  // Empty until the first return, so the first place has nothing to be compared with and sets the
  // measure for the second.
  std::map<std::string, size_t> before;
  for (const char* place : {"Fight", "Fens", "Stairwell", "Bosses"}) {
    play.Enter(std::string("Menu/") + place);
    Play::Step(60);
    play.Script("require('lib/flow').enter('SceneLobby')");
    play.Reach("SceneLobby");
    Play::Step(60);
    EXPECT_FALSE(GameInputManager::Instance()->IsInBattle()) << place << ": the pointer stays hidden";
    EXPECT_FALSE(GameInputManager::Instance()->ActorActionLock()) << place;
    const std::map<std::string, size_t> now = CountListeners();
    if (!before.empty()) EXPECT_EQ(now, before) << place;
    // Each place is measured against the one before, so a handler left in the second is blamed on
    // the second and not again on the third.
    before = now;
  }
}

}  // namespace
}  // namespace zarn
