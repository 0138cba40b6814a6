#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/core/cancellation.h"
#include "net/services/network_service.h"

namespace orvane::orvservice::connect {
class HeartbeatResponse;
class KickoutNotify;
}  // namespace orvane::orvservice::connect
namespace orvane::zarn::world {
class EnterFightNotify;
}

namespace zarn::Engine::Network {

// The connection that a signed-in player keeps: it shows that the services are there, keeps their clock, and brings
// what they have to say.
class ConnectService : public NetworkService {
 public:
  using EnterFightNotify = ::orvane::zarn::world::EnterFightNotify;

  int32_t m_heartbeatInterval = 10;      // seconds
  int32_t m_heartbeatTimeoutCycle = 2;   // so many may go unanswered

  Event<bool> OnStatusChanged;  // alive or not
  Event<> OnHeartbeat;          // after each answer

  PROPERTY std::string Name() const override { return "connect"; }
  PROPERTY int32_t HeartbeatInterval() const { return m_heartbeatInterval; }
  void SetHeartbeatInterval(int32_t seconds) { m_heartbeatInterval = seconds; }
  PROPERTY bool Alive() const { return m_alive; }
  void EnterFightImpl(std::shared_ptr<EnterFightNotify> arg, const std::string& tcpAddr);

 protected:
  void StartImpl() override;
  void PauseImpl() override;
  void ResumeImpl() override;
  void StopImpl() override;

 private:
  void HandleMessages(bool isOn);
  Task<> RunHeartbeat();
  void SendHeartbeat();
  void SetAlive(bool isAlive);
  void OnHeartbeatResponse(const ::orvane::orvservice::connect::HeartbeatResponse& answer);
  void OnKickout(const ::orvane::orvservice::connect::KickoutNotify& notice);
  void OnEnterFightNotify(const EnterFightNotify& notice);

  std::optional<CancellationSource> m_heartbeatCts;
  int32_t m_heartbeatPendingResponseCount = 0;
  bool m_alive = false;
};

}  // namespace zarn::Engine::Network
