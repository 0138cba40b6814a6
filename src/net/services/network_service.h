#pragma once

#include <string>

#include "framework/time/clocks.h"
#include "net/services/messenger.h"

namespace zarn::Engine::Network {

// A service that the player stays connected to. Its address and identity are those of the entry with its name at
// the RestManager.
class NetworkService : public Object {
 public:
  enum class Status : int32_t { None = 0, Starting = 1, Running = 2, Paused = 3 };

  ~NetworkService() override;

  PROPERTY virtual std::string Name() const = 0;
  PROPERTY Ref<Network::Messenger> Messenger() const { return m_messenger; }
  PROPERTY Ref<Moxa::ServerTime> ServerTime() const { return m_serverTime; }

  // Done once the service is running. Throws when it is already, and when no connection comes about.
  Task<> InitializeAsync();
  void Stop();
  // To be called by whoever owns it: the connection ends, and it can't be used again.
  virtual void Dispose();

 protected:
  using Strategy = Ptr<Messenger::Strategy>;

  void Start();
  void Pause();
  void Resume();
  bool IsRunning() const { return m_status == Status::Running; }

  virtual void StartImpl() = 0;
  virtual void PauseImpl() = 0;   // the connection broke, and is tried again
  virtual void ResumeImpl() = 0;
  virtual void StopImpl() = 0;    // the connection has ended

  virtual void OnConnected(Strategy) { Start(); }
  virtual void OnRecovering(Strategy) { Pause(); }
  virtual void OnRecovered(Strategy) { Resume(); }
  virtual void OnDisconnected(Strategy) { Stop(); }

 private:
  void Listen(bool isOn);

  bool m_disposed = false;
  Status m_status = Status::None;
  int32_t m_startNumber = 0;
  Ref<Network::Messenger> m_messenger;
  Ref<Moxa::ServerTime> m_serverTime;
};

}  // namespace zarn::Engine::Network
