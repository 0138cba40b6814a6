/*
 * Fills in the entering and leaving of the patch, login, lobby and fight scenes, reaching the
 * rooms above only through hooks. Battles start after the shared Enter and end after the shared
 * Exit.
 */
#include "app/scenes/scenes.h"

#include "app/root/game_global.h"
#include "app/root/root_hooks.h"
#include "host/values/config_data_manager.h"

namespace zarn {

Task<> ScenePatch::Enter() {
  co_await SceneController::Enter();
  CallHook(rootHooks.keepScreenOn);
  CallHook(rootHooks.loadLocale);
}

Task<> SceneLogin::Enter() {
  co_await SceneController::Enter();
  CallHook(rootHooks.loadServices);
}

Task<> SceneLobby::Enter() {
  const Ref<SceneLobby> self(this);
  GameGlobal::DebugMode = false;
  co_await SceneController::Enter();
  if (const auto values = ConfigDataManager::Instance()) self->battleContext->Stage = values->GetPlatformVal("MapF1");
  // The battle gets a clone, so the scene's own context stays a separate object for the next one.
  self->CreateBattleBase(self->battleContext->Clone());
  CallHook(rootHooks.setMatchmaking, true);
}

Task<> SceneLobby::Exit() {
  const Ref<SceneLobby> self(this);
  co_await SceneController::Exit();
  self->ExitBattle();
  // Turned off only after the battle has exited, the reverse of the order in Enter.
  CallHook(rootHooks.setMatchmaking, false);
}

Ref<BattleBase> SceneLobby::CreateBattleBase(Ref<BattleContextBase> context) { return StartBattle(context); }

Task<> SceneFight::Exit() {
  const Ref<SceneFight> self(this);
  co_await SceneController::Exit();
  self->ExitBattle();
}

Ref<BattleBase> SceneFight::CreateBattleBase(Ref<BattleContextBase> context) {
  // Without this the old battle would still be running when the new one starts.
  ExitBattle();
  return StartBattle(context);
}

void SceneFight::TryCreateDebugBattle() {
  if (GameGlobal::DebugMode) CreateBattleBase(nullptr);
}

}  // namespace zarn
