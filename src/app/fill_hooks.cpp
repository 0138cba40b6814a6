/*
 * Connects lower layers to the application by filling hooks they call without knowing the classes
 * behind them. Loaders, level instructions, scripts and preload settings are set up first, then
 * the hooks are assigned. Most of the work happens later, when a hook is called.
 */
#include "app/fill_hooks.h"

#include "app/account/account_hooks.h"
#include "app/account/sdk_manager.h"
#include "app/battle/core/battle_cleaner.h"
#include "app/battle/core/battle_hooks.h"
#include "app/battle/preload/cs_script_preload_config.h"
#include "app/input/input_hooks.h"
#include "app/level/dynamic_map/dynamic_map_mgr.h"
#include "app/level/instructions/level_instructions.h"
#include "app/lockstep/driver/lock_step_manager.h"
#include "app/lockstep/host/fight_svr_manager.h"
#include "app/lockstep/host/pvp_match.h"
#include "app/scripts/fill_scripts.h"
#include "app/ui/window/ui_manager.h"
#include "config/script_table.h"
#include "config/xlsx_loader_center.h"
#include "engine/audio/audio_engine.h"
#include "framework/asset/asset_hooks.h"
#include "framework/asset/asset_manager.h"
#include "host/values/xlsx_loader.h"
#include "math/support/online_hooks.h"

namespace zarn {

using Moxa::UI::UIManager;

void FillHooks() {
  Moxa::Asset::XlsxLoader::Init();
  XlsxReader::ExposeTables();
  AddLevelInstructions();
  FillScripts();
  CsScriptPreloadConfig::InitPreLoadConfig();
  // Stores the function and not its result, so the folder is worked out at each call.
  Moxa::Asset::getAccountId = &SdkManager::PlayerFolder;
  // Drops the loaded tables and the battle data together, so neither outlives the content it came
  // from.
  Moxa::Asset::forgetContent = [] {
    XlsxReader::XlsxLoaderCenter::ForgetTables();
    BattleCleaner::ForgetData();
  };
  AudioEngine::findFile = [](std::string_view path) {
    // The manager is looked up at each call, so it need not exist yet. Until it does, the path is
    // returned unchanged.
    const auto assets = Moxa::Asset::AssetManagerBase::Instance();
    return assets ? assets->FindRawFile(std::string(path)) : std::string(path);
  };
  onlineHooks.addOnlineParts = [](GameObject& instance) {
    // Each part is initialized right after it is added, the lockstep manager before the fight
    // server manager.
    instance.AddComponent<LockStepManager>()->Init();
    instance.AddComponent<FightSvrManager>()->Init();
  };
  accountHooks.enterFight = &PvpMatch::EnterFight;
  // The caller owns the new map manager and sees it only as a MapMgr.
  battleHooks.createDynamicMapMgr = [](Ptr<BattleBase> battle) -> Own<MapMgr> { return MakeOwn<DynamicMapMgr>(battle); };
  inputHooks.openWindow = [](const std::string& name) -> Ptr<Component> {
    const auto windows = UIManager::Instance();
    // Without a UI manager the caller gets null and no window opens.
    return windows ? windows->AcquireWindow(name) : nullptr;
  };
  inputHooks.closeWindow = [](const std::string& name) {
    if (const auto windows = UIManager::Instance()) windows->RecycleWindow(name, true);
  };
}

}  // namespace zarn
