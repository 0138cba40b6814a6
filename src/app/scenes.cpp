/*
 * Adds to the shared entering and leaving what single scenes need: the patch and login scenes
 * start loading the locale and services, the lobby sets up a match, and the fight ends its battle.
 * The shared Enter is awaited first, so these steps follow the default window.
 */
#include "app/scenes.h"

#include "app/account/communication_manager.h"
#include "app/lockstep/host/pvp_match.h"
#include "app/root/game_global.h"
#include "app/root/root_hooks.h"
#include "engine/core/frame_rate.h"

namespace zarn {

namespace {

// Where they are comes first.
Task<> LoadServices(Ref<CommunicationManager> manager) {
  co_await manager->LocaleLoader()->GetResultAsync();
  manager->ServiceLoader()->EnsureLoadAsync();
}

}  // namespace

Task<> ScenePatch::Enter() {
  co_await SceneController::Enter();
  CallHook(rootHooks.keepScreenOn);
  if (LocaleLoader::HasServices()) CommunicationManager::Instance()->LocaleLoader()->EnsureLoadAsync();
}

Task<> SceneLogin::Enter() {
  co_await SceneController::Enter();
  // Not awaited, so entering ends while the services still load; the manager is passed as a Ref
  // for that time.
  if (LocaleLoader::HasServices()) LoadServices(Ref(CommunicationManager::Instance())).Forget();
}

Task<> SceneLobby::Enter() {
  const Ref<SceneLobby> self(this);
  co_await StageSceneController::Enter();
  self->gameObject().AddComponent<PvpMatch>()->Init();
  FrameRate::isQuietPlace = true;
}

Task<> SceneLobby::Exit() {
  FrameRate::isQuietPlace = false;
  // The match may already be gone when the scene is left.
  if (const auto match = PvpMatch::Instance()) match->Uninit();
  return StageSceneController::Exit();
}

Task<> SceneFight::Exit() {
  const Ref<SceneFight> self(this);
  co_await SceneController::Exit();
  self->ExitBattle();
}

Ref<BattleBase> SceneFight::CreateBattleBase(Ref<BattleContextBase> context) {
  // StartBattle only overwrites the slot, so the running battle has to exit first.
  ExitBattle();
  return StartBattle(context);
}

void SceneFight::TryCreateDebugBattle() {
  if (GameGlobal::DebugMode) CreateBattleBase(GetDebugContext());
}

}  // namespace zarn
