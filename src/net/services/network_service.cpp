/*
 * Drives a service through its states by the events of its connection: from None to Starting, to
 * Running once connected, to Paused and back while the connection recovers, and to None at the
 * end. A derived class does its own work in the Impl methods. InitializeAsync may be called again
 * after Stop and then reuses the messenger.
 */
#include "net/services/network_service.h"

#include "net/rest/rest_manager.h"

namespace zarn::Engine::Network {

using Moxa::Network::Rest::RestManager;

// Nobody is left whom `StopImpl` could tell; the messenger ends with its last owner.
NetworkService::~NetworkService() {
  if (m_messenger) m_messenger->Stop();
}

void NetworkService::Listen(bool isOn) {
  // Removing needs the same object and method as adding, which is why one list serves both.
  const auto set = [isOn](auto& event, auto listener) { isOn ? event.Add(listener) : event.Remove(listener); };
  const auto strategy = m_messenger->ConnectionStrategy();
  using Listener = Delegate<void(Strategy)>;
  set(strategy->OnConnected, Listener(this, &NetworkService::OnConnected));
  set(strategy->OnRecovering, Listener(this, &NetworkService::OnRecovering));
  set(strategy->OnRecovered, Listener(this, &NetworkService::OnRecovered));
  set(strategy->OnDisconnected, Listener(this, &NetworkService::OnDisconnected));
}

Task<> NetworkService::InitializeAsync() {
  const Ref<NetworkService> self(this);
  if (m_status != Status::None) throw InvalidOperationError("Service is already initialized.");
  m_status = Status::Starting;
  const int32_t start = ++m_startNumber;
  if (m_messenger) m_messenger->Stop();  // what was sent since the last time was meant for that player
  else m_messenger = MakeRef<Network::Messenger>();
  m_serverTime = Moxa::ServerTime::Get(Name());
  const auto service = RestManager::Instance()->GetService(Name());
  m_messenger->ConnectionStrategy()->Identity = service->Identity;
  // Has to come before StartAsync, or the event that leads to Start could be missed.
  Listen(true);
  if (co_await m_messenger->StartAsync(service->Url)) co_return;
  // If Stop and another InitializeAsync ran during the wait, `start` is 1 but the member is 2, and
  // the newer start is left alone. The error is thrown either way.
  if (start == self->m_startNumber) self->Stop();  // unless it was started anew meanwhile
  throw IoError("Failed to start messenger for service [" + self->Name() + "]");
}

void NetworkService::Start() {
  if (m_status != Status::Starting) return;
  // Set before StartImpl, so that IsRunning already holds in there.
  m_status = Status::Running;
  StartImpl();
}

void NetworkService::Pause() {
  if (m_status != Status::Running) return;
  m_status = Status::Paused;
  PauseImpl();
}

void NetworkService::Resume() {
  if (m_status != Status::Paused) return;
  m_status = Status::Running;
  ResumeImpl();
}

void NetworkService::Stop() {
  const Ref<NetworkService> self(this);
  if (m_status == Status::None) return;
  // Set first: closing the connection may raise OnDisconnected, which calls Stop again, and that
  // call then returns at once.
  m_status = Status::None;
  m_messenger->Stop();
  Listen(false);
  StopImpl();
}

void NetworkService::Dispose() {
  if (std::exchange(m_disposed, true)) return;
  // Stop still uses the messenger, so it is given up only afterwards.
  Stop();
  if (const auto messenger = std::exchange(m_messenger, nullptr)) messenger->Dispose();
}

}  // namespace zarn::Engine::Network
