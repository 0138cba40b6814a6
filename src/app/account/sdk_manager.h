#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "app/account/publishers/publisher_config.h"
#include "engine/core/cancellation.h"
#include "engine/core/task.h"
#include "framework/core/singleton_behaviour.h"

namespace orvane::orvservice::account {
class ApiProfileResponse;
}
namespace orvane::zarn {
class ClientInformation;
}

namespace zarn {

// How the player signed in last.
enum class LoginChannel : int32_t {
  None = 0,
  Official = 1,
  Bilibili = 2,
  Huawei = 3,
  OpenHarmony = 4,
  Taptap = 5,
  AppleSigninGL = 6,
  Google = 7,
  Guest = 8
};
enum class DistributePlatform : int32_t { None = 0, Steam = 1, Wegame = 2, SteamChina = 3, Mobile = 4, HarmonyPc = 5 };

// Knows who the player is: signs them in with the account service, by phone, as a guest, or with the account of the
// store that sold the game; gets their identity for the world service; and asks there whether they may play.
class SdkManager : public Moxa::Core::SingletonBehaviour<SdkManager> {
 public:
  // Of the values that the device keeps
  static constexpr const char* LoginChannelKey = "LoginChannel";
  static constexpr const char* AccountIDKey = "AccountID";
  static constexpr const char* AccountNameKey = "AccountName";
  static constexpr const char* AccountServiceUrlKey = "AccountServiceUrl";
  // Replies of the account service
  static constexpr const char* AccountCacheFileName = "AccountData";
  static constexpr const char* GuestCacheFileName = "GuestData";
  static constexpr const char* OAuthCacheFileName = "OAuthData";

  Ref<zarn::PublisherConfig> PublisherConfig;
  std::string secret;  // shared with the account service, which sends no codes without it
  UNSAVED bool IsGuest = false;
  UNSAVED bool IsLoggedIn = false;  // the world service knows the player
  UNSAVED std::shared_ptr<::orvane::orvservice::account::ApiProfileResponse> accountProfile;

  // ---- The account
  void SetSelectAuthChannel(const std::string& channel) { authChannel = channel; }
  // Each of these is done at once while there is a token that is good for some time. Otherwise it renews the token or
  // lets the player sign in, and throws when that fails.
  Task<> AccountAuthAsync(CancellationToken token);
  Task<> WorldAuthAsync(CancellationToken token);
  Task<> GuestAuthAsync(CancellationToken token);
  Task<> OAuthAsync(std::string credential, CancellationToken token);
  Task<std::string> GetAuthTicketAsync(CancellationToken token);  // from the store; empty where it has none
  static void ClearAccountEntry();  // signs out; the device forgets the player

  // Of the player who signed in last, also without a connection; 0 after signing out.
  uint64_t GetCurrentAccountID() { return GetAccountID(); }
  uint64_t GetAccountID();
  // Under which the present player's files are kept.
  HIDDEN static std::string PlayerFolder();
  void SetAccountName(const std::string& name);
  std::string GetAccountName();

  HIDDEN static void SetLoginChannel(LoginChannel channel);
  HIDDEN static LoginChannel GetLoginChannel();

  // ---- After signing in
  Task<bool> OnPostAuthAsync(CancellationToken token);
  void PreStartGame();  // looks after the play time of minors from now on
  bool IsProviderBound(const std::string& provider) const;
  Task<bool> BindProviderAsync(std::string provider);
  HIDDEN std::shared_ptr<::orvane::zarn::ClientInformation> GetClientInfo() const;

  // ---- The store
  PROPERTY std::string AuthProvider() const;
  PROPERTY DistributePlatform Platform() const { return DistributePlatform::Mobile; }
  PROPERTY std::string PlatformName() const { return "mobile"; }
  PROPERTY bool IsCN() const { return false; }
  bool IsInitialized() const;
  void PublisherUpdate();
  std::string GetCurrentGameLanguage() const;
  // Stores for desktops have friends and achievements, this one has none.
  uint64_t GetPlayerId() const { return 0; }
  std::string GetPlayerName() const { return "Guest"; }
  std::string GetFriendPersonaName(uint64_t) const { return "Invalid"; }
  bool IsPlayerIdValid(uint64_t) const { return false; }
  int32_t GetFriendCount() const { return 0; }
  uint64_t GetFriendIdByIndex(int32_t) const { return 0; }
  void LaunchSdkBrowser(int32_t, int32_t, const std::string&) {}
  void SetAchievementProgress(uint32_t, int32_t) {}

 protected:
  void InitSingleton() override;
  void UninitSingleton() override;

 private:
  using Self = Ref<SdkManager>;

  bool IsStoreOurs() const;  // players of this build have accounts of our own, or of TapTap
  Task<std::string> AuthAsync(CancellationToken token);
  static Task<std::string> LoginAsync(CancellationToken token);
  Task<> SignInByStore(LoginChannel channel, CancellationToken token);
  Task<bool> TrySignInByTapTap(CancellationToken token);
  Task<> ReadProfile(CancellationToken token);
  // False when the service doesn't know the token any more.
  static Task<bool> RenewTokenAsync(std::string accessToken, CancellationToken token);

  void UpdateAccountID(uint64_t id);
  static void ForgetIdentities();

  bool HasPlayTimeRules() const;
  Task<> ValidateAccountCancellationAsync(CancellationToken token);
  Task<> AntiAddictionAsync(CancellationToken token);
  Task<> StartAntiAddictionPollingAsync(CancellationToken token);

  std::optional<uint64_t> nullableAccountID;  // none: not read yet
  std::string authChannel, accountName;
  std::string worldAccount;  // whose identity the world service has given
  bool hasTakenOver = false;  // the local player's files, by an account that isn't let in yet
  std::optional<CancellationSource> antiAddictionPollingCts;
};

}  // namespace zarn
