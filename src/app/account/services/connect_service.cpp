/*
 * Keeps a connection under watch with regular heartbeats and passes on what the services send.
 * Starting or resuming runs a loop that sends a heartbeat and waits; answers clear the count of
 * pending ones, and too many pending ones mark the connection as not alive. Sending goes on after
 * that, so a late answer can bring it back to life.
 */
#include "app/account/services/connect_service.h"

#include "app/account/account_hooks.h"
#include "app/root/root_hooks.h"
#include "engine/core/wait.h"
#include "net/services/clock_sync.h"
#include "orvane/orvservice/connect/connect.pb.h"
#include "orvane/zarn/public/world/world.pb.h"

namespace zarn::Engine::Network {

using ::orvane::orvservice::connect::HeartbeatRequest;
using ::orvane::orvservice::connect::HeartbeatResponse;
using ::orvane::orvservice::connect::KickoutNotify;
using Moxa::GameTime;

// ---- How it goes

void ConnectService::HandleMessages(bool isOn) {
  // One list serves both adding and removing, so no handler is left behind on stopping.
  const auto set = [this, isOn]<class T>(void (ConnectService::*handle)(const T&)) {
    const Delegate<void(const T&)> handler(this, handle);
    if (isOn) Messenger()->AddHandler<T>(handler);
    else Messenger()->RemoveHandler<T>(handler);
  };
  set(&ConnectService::OnHeartbeatResponse);
  set(&ConnectService::OnKickout);
  set(&ConnectService::OnEnterFightNotify);
}

void ConnectService::StartImpl() {
  HandleMessages(true);
  RunHeartbeat().Forget();
}
void ConnectService::PauseImpl() {
  // Ends just the loop: the handlers stay, and the alive state is left as it was.
  if (m_heartbeatCts) m_heartbeatCts->Cancel();
}
void ConnectService::ResumeImpl() { RunHeartbeat().Forget(); }
void ConnectService::StopImpl() {
  HandleMessages(false);
  PauseImpl();
  SetAlive(false);
}

void ConnectService::SetAlive(bool isAlive) {
  // Raises the event on a change alone, with m_alive already holding the new value.
  if (std::exchange(m_alive, isAlive) != isAlive) OnStatusChanged.Raise(isAlive);
}

// ---- Heartbeats

Task<> ConnectService::RunHeartbeat() {
  const Ref<ConnectService> self(this);
  const CancellationToken token = m_heartbeatCts.emplace().Token();  // the next one has its own
  while (!token.IsCancelled() && self->IsRunning()) {
    self->SendHeartbeat();
    co_await WaitRealSeconds(self->m_heartbeatInterval, token);
  }
}

void ConnectService::SendHeartbeat() {
  // Compares before counting. With a limit of 2 and an interval of 10 seconds, unanswered
  // heartbeats at 0 and 10 seconds pass, and the third call, at 20, reports the loss.
  const bool isLate = m_heartbeatPendingResponseCount++ >= m_heartbeatTimeoutCycle;
  if (isLate) SetAlive(false);
  if (!IsRunning()) return;  // who was told has stopped it
  const auto heartbeat = std::make_shared<HeartbeatRequest>();
  heartbeat->set_sendunixmilli(GameTime::utcMs());
  Messenger()->SendMessage(heartbeat);
}

void ConnectService::OnHeartbeatResponse(const HeartbeatResponse& answer) {
  // One answer clears the whole count, however many were pending.
  m_heartbeatPendingResponseCount = 0;
  SynchronizeClock(*ServerTime(), answer.sendunixmilli(), answer.recvunixmilli());
  SetAlive(true);
  OnHeartbeat.Raise();
}

// ---- What the services say

void ConnectService::OnKickout(const KickoutNotify&) { Stop(); }

void ConnectService::OnEnterFightNotify(const EnterFightNotify& notice) { CallHook(accountHooks.enterFight, notice, ""); }

// `arg` must not be null, as it is dereferenced here.
void ConnectService::EnterFightImpl(std::shared_ptr<EnterFightNotify> arg, const std::string& tcpAddr) {
  CallHook(accountHooks.enterFight, *arg, tcpAddr);
}

}  // namespace zarn::Engine::Network
