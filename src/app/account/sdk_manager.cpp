/*
 * Keeps track of which account is playing, which folder holds that player's files, and what the
 * publisher of the build changes about signing in. The account id is stored in the game data and
 * cached in the manager; 0 means that nobody is signed in, and then the folder is that of
 * LocalAccount. UpdateAccountID changes the account and may take over the local player's files,
 * and ClearAccountEntry undoes both. Much of the rest chooses by publisher.
 */
#include "app/account/sdk_manager.h"

#include <sys/utsname.h>

#include <filesystem>

#include "app/account/account_cache.h"
#include "app/account/account_errors.h"
#include "app/account/local_account.h"
#include "app/account/publishers/store_helpers.h"
#include "app/root/game_global.h"
#include "engine/core/number.h"
#include "framework/asset/asset_manager.h"
#include "framework/asset/record_file.h"
#include "framework/data/config_utility.h"
#include "framework/data/data_binding.h"
#include "framework/debug/log_tool.h"
#include "framework/native/host_info.h"
#include "host/script/js_util.h"
#include "host/settings/settings_manager.h"
#include "net/rest/rest_manager.h"
#include "orvane/orvservice/account/account.pb.h"
#include "orvane/zarn/public/public.pb.h"

namespace zarn {

namespace fs = std::filesystem;
using GamePlay::Account::AccountCache;
using Moxa::Asset::AssetManagerBase;
using Moxa::Asset::RecordFile;
using Moxa::Core::ConfigDataProxy;
using Moxa::Debug::LogTool;
using Moxa::Native::HostInfo;
using Moxa::Native::NativeInterface;

namespace {

uint64_t StoredAccountId() {
  std::string id;
  ConfigUtility::TryGetGameData(SdkManager::AccountIDKey, id);
  // A missing id or one that is no number counts as 0, nobody.
  return ParseNumber<uint64_t>(id).value_or(0);
}

// Not over those of somebody who has played here already. Whether there was anything to move.
bool MovePlayer(const std::string& from, const std::string& to) {
  const fs::path before = AssetManagerBase::GetWritablePath(from), now = AssetManagerBase::GetWritablePath(to);
  std::error_code failure;
  // An existing folder wins: nothing is merged, and both folders stay as they are.
  if (fs::exists(now, failure) || !fs::exists(before, failure)) return false;
  // With an error code a failed move doesn't throw; it is logged, and the caller gets false.
  fs::rename(before, now, failure);
  if (failure) LogTool::LogError("Communication", "The player's files stay where they are: " + failure.message());
  else RecordFile::Follow(before, now);
  return !failure;
}

}  // namespace

void SdkManager::InitSingleton() { Js::JsUtil::AddJsBehaviourWithScript(&gameObject(), "Manager/TsSdkManager"); }

void SdkManager::UninitSingleton() {
  // The field is emptied before cancelling, so code that runs because of it finds no polling here.
  if (const auto polling = std::exchange(antiAddictionPollingCts, std::nullopt)) CancellationSource(*polling).Cancel();
}

// ---- Which account it is

uint64_t SdkManager::GetAccountID() {
  // A 0 is cached as well, so the stored id is read once until ClearAccountEntry resets it.
  if (!nullableAccountID) nullableAccountID = StoredAccountId();
  return *nullableAccountID;
}

std::string SdkManager::PlayerFolder() {
  const auto manager = Instance();
  // Works without a manager too, from the stored id. Account 42 has the folder "42".
  const uint64_t account = manager ? manager->GetAccountID() : StoredAccountId();
  return account != 0 ? std::to_string(account) : LocalAccount::Id();
}

void SdkManager::UpdateAccountID(uint64_t id) {
  const uint64_t previous = GetAccountID();
  // Looked up before the move, which would itself create this folder.
  const bool wasHere = fs::exists(AssetManagerBase::GetWritablePath(std::to_string(id)));
  const bool wasLocal = previous == 0 || std::to_string(previous) == LocalAccount::Id();
  // What was played before anybody signed in belongs to the first who does.
  hasTakenOver = wasLocal && MovePlayer(LocalAccount::Id(), std::to_string(id));
  ConfigDataProxy::SetGameData(AccountIDKey, std::to_string(id));
  nullableAccountID = id;
  const std::string name = GameGlobal::Instance()->DataService->Get<std::string>(AccountNameKey);
  if (!name.empty()) SetAccountName(name);
  // From nobody to 42 without a folder "42", the local files move and nothing is thrown. If "42"
  // exists, or the change is from 42 to 43, it throws; signing in as 42 again doesn't. It comes
  // last, so the new id is already stored and cached when the caller catches it.
  if (previous != id && (wasHere || !wasLocal)) throw AccountCacheFoundException();
}

void SdkManager::ClearAccountEntry() {
  const auto manager = Instance();
  // Must run before the id is cleared: afterwards PlayerFolder would already name the local
  // folder, and nothing would move. The flag is reset, so the files are given back once at most.
  if (manager && std::exchange(manager->hasTakenOver, false)) MovePlayer(PlayerFolder(), LocalAccount::Id());
  ConfigDataProxy::SetGameData(AccountIDKey, "");
  SetLoginChannel(LoginChannel::None);
  AccountCache::Forget();
  ForgetIdentities();
  // What is stored is cleared even without a manager; only the cached state below needs one.
  if (!manager) return;
  manager->nullableAccountID.reset();
  manager->accountProfile = nullptr;
  manager->accountName.clear();
  manager->authChannel.clear();
  manager->IsGuest = manager->IsLoggedIn = false;
  if (!manager->IsStoreOurs()) return;
  try {
    // Logout throws where the system has no TapTap code, which must not stop the sign-out.
    if (const auto store = TapTapHelper::Instance()) store->Logout();
  } catch (const Error& error) {
    LogTool::LogInfo("Communication", error.what());  // there is none to sign out of
  }
}

void SdkManager::ForgetIdentities() {
  const auto services = Moxa::Network::Rest::RestManager::Instance();
  // A service left out of this list would keep the identity of the player who signed out.
  for (const char* name : {"account", "world", "connect", "lobby"}) services->GetService(name)->Identity = nullptr;
}

void SdkManager::SetLoginChannel(LoginChannel channel) {
  ConfigDataProxy::SetGameData(LoginChannelKey, static_cast<int32_t>(channel));
}
LoginChannel SdkManager::GetLoginChannel() {
  int32_t channel = 0;
  // Stays 0 when nothing is stored.
  ConfigUtility::TryGetGameData(LoginChannelKey, channel);
  return static_cast<LoginChannel>(channel);
}

void SdkManager::SetAccountName(const std::string& name) {
  const int32_t publisher = NativeInterface::Publisher();
  // Depends on the numeric order of the publisher constants: one added between these two also
  // counts as naming its players itself.
  const bool isNamedByStore =
      publisher >= NativeInterface::Publisher_Huawei && publisher <= NativeInterface::Publisher_Taptap;
  if (!isNamedByStore) ConfigDataProxy::SetPlayerData(AccountNameKey, name);
}

std::string SdkManager::GetAccountName() {
  // Once found, the name is kept until ClearAccountEntry. Bilibili and TapTap builds find none
  // here, so it stays empty for them.
  if (!accountName.empty()) return accountName;
  switch (NativeInterface::Publisher()) {
    case NativeInterface::Publisher_Huawei: accountName = HuaweiSdkHelper::Instance()->AccountName(); break;
    case NativeInterface::Publisher_Bilibili:
    case NativeInterface::Publisher_Taptap: break;
    default: accountName = ConfigDataProxy::GetPlayerDataAs<std::string>(AccountNameKey);
  }
  return accountName;
}

// ---- The store, and what it is sold for

bool SdkManager::IsStoreOurs() const {
  const int32_t publisher = NativeInterface::Publisher();
  return publisher == NativeInterface::Publisher_Orvane || publisher == NativeInterface::Publisher_Taptap;
}

std::string SdkManager::AuthProvider() const {
  switch (NativeInterface::Publisher()) {
    case NativeInterface::Publisher_Orvane:
    // Our own builds sign in through TapTap as well, so both give the same provider.
    case NativeInterface::Publisher_Taptap: return "taptap";
    case NativeInterface::Publisher_Huawei: return "huawei";
    case NativeInterface::Publisher_Bilibili: return "bilibili";
    case NativeInterface::Publisher_Google: return "google";
    default: return "mobile";
  }
}

bool SdkManager::IsInitialized() const {
  // Only Huawei has a start to wait for. Its helper is asked for in its own builds alone, as
  // Instance logs an error where there is none.
  return NativeInterface::Publisher() != NativeInterface::Publisher_Huawei || HuaweiSdkHelper::Instance()->Inited();
}

void SdkManager::PublisherUpdate() {
  if (NativeInterface::Publisher() == NativeInterface::Publisher_Taptap) TapTapHelper::Instance()->ForceUpdate();
}

std::string SdkManager::GetCurrentGameLanguage() const { return HostInfo::systemLanguage; }

std::shared_ptr<::orvane::zarn::ClientInformation> SdkManager::GetClientInfo() const {
  // Zeroed, so that the texts are empty if uname fails.
  utsname system = {};
  uname(&system);
  const auto info = std::make_shared<::orvane::zarn::ClientInformation>();
  info->set_terminal("MobilexAndroid");
  info->set_os("Android");
  // A sysname of "Linux" and a release of "5.10.43" give "Linux 5.10.43".
  info->set_osversion(std::string(system.sysname) + " " + system.release);
  info->set_device(HostInfo::deviceModel);
  info->set_deviceid(HostInfo::deviceId);
  info->set_devicedetail(system.nodename);
  info->set_version(AssetManagerBase::Instance()->FullVersion());
  info->set_channel(std::to_string(NativeInterface::Publisher()));
  info->set_advertisingid(NativeInterface::External_GetIDFA());
  info->set_systemlanguage(HostInfo::systemLanguage);
  info->set_language(SettingsManager::Instance()->MiscSettings->Language());
  info->set_localecountrycode(NativeInterface::External_GetLocaleCountryCode());
  return info;
}

}  // namespace zarn
