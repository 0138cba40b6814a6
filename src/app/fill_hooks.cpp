#include "app/fill_hooks.h"

#include "app/account/local_account.h"
#include "app/audio/sonavox_audio_manager.h"
#include "app/battle/action/action_hooks.h"
#include "app/input/game_input_manager.h"
#include "app/input/input_hooks.h"
#include "app/render/pipeline/render_manager.h"
#include "app/root/game_global.h"
#include "app/root/logo_splash.h"
#include "app/root/root_hooks.h"
#include "app/ui/window/ui_manager.h"
#include "config/script_table.h"
#include "engine/anim/tween/tweens.h"
#include "engine/audio/audio_engine.h"
#include "framework/asset/asset_hooks.h"
#include "framework/asset/asset_manager.h"
#include "framework/scene/scene_hooks.h"
#include "host/host_hooks.h"
#include "host/script/js_manager.h"
#include "host/script/js_util.h"
#include "host/values/config_data_manager.h"
#include "host/values/xlsx_loader.h"
#include "math/support/game_utility.h"
#include "net/patch/patch_hooks.h"
#include "net/rest/rest_manager.h"

namespace zarn {

using Moxa::UI::UIManager;

namespace {

Task<> OpenWindowAsync(std::string window) {
  const auto windows = UIManager::Instance();
  if (!windows) co_return;
  co_await windows->AcquireWindowAsync(window);
  if (!UIManager::Instance()) throw CancelledError();  // the game ends, and no scene begins any more
}

void CountScriptObject(const std::string& name, bool isNew, int64_t creationTime) {
  const auto root = GameGlobal::Instance();
  if (!root) return;
  if (isNew) {
    ++root->JsObjNameMap[name];
  } else if (int32_t* count = root->JsObjNameMap.Find(name); count != nullptr && creationTime >= root->timestamp) {
    --*count;
  }
}

Task<> EndSplash() {
  const auto root = GameGlobal::Instance();
  return root && root->Splash ? root->Splash->FadeoutAndDestroy() : FinishedTask();
}

std::string TakeContextWindows(const std::string& sceneTypeName) {
  const auto values = ConfigDataManager::Instance();
  const std::string* windows = values ? values->MapSceneContext.Find(sceneTypeName) : nullptr;
  if (windows == nullptr) return "";
  std::string taken = *windows;
  values->MapSceneContext.erase(sceneTypeName);
  return taken;
}

}  // namespace

void FillHooks() {
  Moxa::Asset::XlsxLoader::Init();
  XlsxReader::ExposeTables();
  Moxa::Asset::getAccountId = &LocalAccount::Id;
  AudioEngine::findFile = [](std::string_view path) {
    const auto assets = Moxa::Asset::AssetManagerBase::Instance();
    return assets ? assets->FindRawFile(std::string(path)) : std::string(path);
  };
  hostHooks.countScriptObject = &CountScriptObject;
  rootHooks.endTweens = &Tweens::KillAll;
  rootHooks.seedRandom = &GameUtility::InitRandom;

  Moxa::Asset::patchHooks.broadcast = &JsManager::Broadcast;
  Moxa::Asset::patchHooks.attachScript = [](GameObject& object, const std::string& script) {
    Js::JsUtil::AddJsBehaviourWithScript(&object, script);
  };

  Moxa::Scene::SceneHooks& scenes = Moxa::Scene::sceneHooks;
  scenes.isRootReady = [] { return GameGlobal::Instance() && GameGlobal::Instance()->IsReady; };
  scenes.totalReset = [] { return GameGlobal::Instance()->TotalReset(); };
  scenes.releaseCache = [] { GameGlobal::Instance()->ReleaseCache(); };
  scenes.resetRenderClock = [] {
    if (const auto picture = RenderManager::Instance()) picture->ResetTime();
  };
  scenes.collectScripts = &Js::JsUtil::TriggerGC;
  scenes.endSplash = &EndSplash;
  scenes.beforeChange = [] {
    if (const auto audio = Moxa::Sonavox::SonavoxAudioManager::Instance()) audio->UnloadAllCueSheet();
  };
  scenes.openWindow = [](std::string window, bool silent) {
    if (const auto windows = UIManager::Instance()) windows->AcquireWindow(window, silent);
  };
  scenes.openWindowAsync = &OpenWindowAsync;
  scenes.takeContextWindows = &TakeContextWindows;
  scenes.lockUiInput = [](bool isLocked) {
    if (const auto input = GameInputManager::Instance()) input->SetUIActionLock(LockFlag::AsyncLoading, isLocked);
  };
  actionHooks.vibrate = [](int32_t playerId, const JoystickVibrationConfig& config, float strength) {
    const auto input = GameInputManager::Instance();
    if (input && input->VibrationRunner()) input->VibrationRunner()->Execute(playerId, &config, strength);
  };
  Moxa::Input::InputManager::listenToRequests = [](Delegate<void(bool)> listener) {
    if (const auto services = Moxa::Network::Rest::RestManager::Instance()) services->OnRestLoading.Add(std::move(listener));
  };
  inputHooks.openWindow = [](const std::string& name) -> Ptr<Component> {
    const auto windows = UIManager::Instance();
    return windows ? windows->AcquireWindow(name) : nullptr;
  };
  inputHooks.closeWindow = [](const std::string& name) {
    if (const auto windows = UIManager::Instance()) windows->RecycleWindow(name, true);
  };
}

}  // namespace zarn
