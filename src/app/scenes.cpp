#include "app/scenes.h"

#include "app/lockstep/host/pvp_match.h"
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
  co_await StageSceneController::Enter();
  self->gameObject().AddComponent<PvpMatch>()->Init();
}

Task<> SceneLobby::Exit() {
  if (const auto match = PvpMatch::Instance()) match->Uninit();
  return StageSceneController::Exit();
}

Task<> SceneFight::Exit() {
  const Ref<SceneFight> self(this);
  co_await SceneController::Exit();
  self->ExitBattle();
}

Ref<BattleBase> SceneFight::CreateBattleBase(Ref<BattleContextBase> context) {
  ExitBattle();
  return StartBattle(context);
}

void SceneFight::TryCreateDebugBattle() {
  if (GameGlobal::DebugMode) CreateBattleBase(GetDebugContext());
}

}  // namespace zarn
