#include "app/scenes/scenes.h"

#include "app/root/game_global.h"
#include "app/root/root_hooks.h"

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
  self->CreateBattleBase(nullptr);
}

Task<> SceneLobby::Exit() {
  const Ref<SceneLobby> self(this);
  co_await SceneController::Exit();
  self->ExitBattle();
}

Ref<SceneBattle> SceneLobby::CreateBattleBase(Ref<Object> context) {
  return battle = makeBattle ? makeBattle(context) : nullptr;
}

Task<> SceneFight::Exit() {
  const Ref<SceneFight> self(this);
  co_await SceneController::Exit();
  self->ExitBattle();
}

Ref<SceneBattle> SceneFight::CreateBattleBase(Ref<Object> context) {
  ExitBattle();
  return battle = makeBattle ? makeBattle(context) : nullptr;
}

void SceneFight::TryCreateDebugBattle() {
  if (GameGlobal::DebugMode) CreateBattleBase(nullptr);
}

}  // namespace zarn
