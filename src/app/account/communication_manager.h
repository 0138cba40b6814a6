#pragma once

#include <cstdint>
#include <exception>
#include <optional>
#include <string>

#include "app/account/services/connect_service.h"
#include "app/account/services/locale_loader.h"
#include "app/account/services/ping_helper.h"
#include "app/account/services/service_loader.h"
#include "engine/core/cancellation.h"
#include "framework/core/singleton_behaviour.h"
#include "host/settings/settings_sections.h"

namespace zarn {

enum class ConnectionStatus : int32_t { Offline = 0, Connecting = 1, Online = 2 };

// Takes the player online: finds the services, signs the player in, and keeps the connection and the tokens alive.
class CommunicationManager : public Moxa::Core::SingletonBehaviour<CommunicationManager> {
 public:
  using ConnectServiceRef = Ref<Engine::Network::ConnectService>;

  Ptr<zarn::LocaleLoader> m_localeLoader;
  Ptr<zarn::ServiceLoader> m_serviceLoader;
  Ptr<Engine::Network::PingHelper> m_pingHelper;
  Ref<zarn::NetworkSettings> NetworkSettings = MakeRef<zarn::NetworkSettings>();
  Event<zarn::ConnectionStatus> OnConnectionStatusChanged;

  PROPERTY Ptr<zarn::LocaleLoader> LocaleLoader() const { return m_localeLoader; }
  PROPERTY Ptr<zarn::ServiceLoader> ServiceLoader() const { return m_serviceLoader; }
  PROPERTY Ptr<Engine::Network::PingHelper> PingHelper() const { return m_pingHelper; }
  PROPERTY ConnectServiceRef ConnectService() const { return m_connectService; }

  // Seconds that a token must have left: to be used at all, and not to be renewed.
  PROPERTY uint32_t AccountReauthThreshold() const { return 600; }
  PROPERTY uint32_t TokenRenewThreshold() const { return 86400; }
  PROPERTY uint32_t AuthTicketTimeout() const { return 20; }

  PROPERTY zarn::ConnectionStatus ConnectionStatus() const { return m_connectionStatus; }
  void SetConnectionStatus(zarn::ConnectionStatus status);

  void StartCommunicationAsync();
  // Whether the player is online in the end. Throws when the player refused, or can't be let in.
  Task<bool> JsStartCommunicationAsync();
  void StopCommunication();
  // For whom the services have refused although he is online: he signs in anew, without a window where that is possible.
  // Whether they know him again.
  Task<bool> SignInAnewAsync();
  void Cleanup() { m_connectService->Dispose(); }
  bool GetServerSwitcher(const std::string& name) const { return m_serviceLoader->GetSwitch(name); }

 protected:
  void InitSingleton() override;
  void UninitSingleton() override;

 private:
  static Task<> GoOnline(Ref<CommunicationManager> self, CancellationToken token);
  static Task<> RenewIdentities(Ref<CommunicationManager> self, CancellationToken token);
  void Listen(bool isOn);
  void OnServiceStatusChanged(bool isAlive);
  void ValidateIdentity();
  static void DoubtIdentity();
  void OnFailed(const std::exception_ptr& error);
  void StopWith(const std::exception_ptr& error);

  ConnectServiceRef m_connectService = MakeRef<Engine::Network::ConnectService>();
  std::optional<CancellationSource> m_cancellationTokenSource;  // from the start until it is stopped
  zarn::ConnectionStatus m_connectionStatus = zarn::ConnectionStatus::Offline;
  std::optional<TaskSource<bool>> m_connectTcs;
  Task<> validation;
  bool hasDeclined = false;  // to sign in again while playing
};

}  // namespace zarn
