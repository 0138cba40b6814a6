/*
 * Takes the player online, keeps the identity fresh while connected, and takes everything down
 * again. A start creates m_cancellationTokenSource, whose presence marks a running communication
 * and whose token ends the steps of GoOnline and the renewals. The connect service then reports
 * back: its status makes the player Online or stops all, its heartbeats lead to RenewIdentities.
 * Failures of a start go to OnFailed, which chooses by the kind of error. Whoever awaits
 * JsStartCommunicationAsync hangs on m_connectTcs, which is taken out of the member before it is
 * completed.
 */
#include "app/account/communication_manager.h"

#include "app/account/account_errors.h"
#include "app/account/sdk_manager.h"
#include "app/root/game_global.h"
#include "app/ui/window/ui_manager.h"
#include "engine/core/format.h"
#include "framework/debug/log_tool.h"
#include "framework/locale/localization_manager.h"
#include "host/script/js_util.h"
#include "host/settings/settings_manager.h"
#include "net/rest/rest_manager.h"

namespace zarn {

using Moxa::Debug::LogTool;
using Moxa::Network::Rest::RestManager;
using Status = ConnectionStatus;

namespace {

constexpr const char* logTag = "Communication";

void ResetGame() { GameGlobal::Instance()->ResetGame(); }

}  // namespace

void CommunicationManager::InitSingleton() {
  SettingsManager::Instance()->GameSettings->SetNetworkSettings(NetworkSettings);
  if (GameGlobal::DebugMode) return;
  Js::JsUtil::AddJsBehaviourWithScript(&gameObject(), "Manager/TsCommunicationManager");
  m_pingHelper->Init();
}

void CommunicationManager::UninitSingleton() {
  // Taken out first, or StopCommunication would answer those who wait with false instead of
  // cancelling them.
  if (const auto waiting = std::exchange(m_connectTcs, std::nullopt)) waiting->TrySetCancelled();
  if (GameGlobal::DebugMode) return;
  StopCommunication();
  m_connectService->Dispose();
}

// ---- Starting

void CommunicationManager::StartCommunicationAsync() {
  // Either sign is enough to make a second start do nothing.
  if (m_cancellationTokenSource || m_connectionStatus != Status::Offline) return;
  hasDeclined = false;
  GoOnline(Ref(this), m_cancellationTokenSource.emplace().Token()).Forget();
}

Task<bool> CommunicationManager::JsStartCommunicationAsync() {
  StartCommunicationAsync();
  // The start may be over already, or have been made earlier; then there is nothing to wait for.
  if (m_connectionStatus != Status::Connecting) return FinishedTask(m_connectionStatus == Status::Online);
  // One that is still open is shared, so several callers get the same answer.
  if (!m_connectTcs || m_connectTcs->IsCompleted()) m_connectTcs.emplace();
  return m_connectTcs->GetTask();
}

// The first heartbeat after it shows that the player is online.
Task<> CommunicationManager::GoOnline(Ref<CommunicationManager> self, CancellationToken token) {
  std::exception_ptr failure;
  try {
    self->Listen(true);
    self->SetConnectionStatus(Status::Connecting);
    // Raising the status has run listeners, and one of them may have stopped the communication.
    // The later checks do the same for each wait, since a step can end normally after a cancel.
    token.ThrowIfCancelled();
    co_await self->m_localeLoader->LoadAsync(token);
    token.ThrowIfCancelled();
    co_await self->m_serviceLoader->LoadAsync(token);
    token.ThrowIfCancelled();
    const Ref<SdkManager> player(SdkManager::Instance());
    co_await player->AccountAuthAsync(token);
    token.ThrowIfCancelled();
    co_await player->WorldAuthAsync(token);
    token.ThrowIfCancelled();
    co_await player->OnPostAuthAsync(token);
    token.ThrowIfCancelled();
    co_await self->m_connectService->InitializeAsync();
  } catch (...) {
    failure = std::current_exception();
  }
  // Once it was stopped, all belongs to whoever starts next.
  if (failure && !token.IsCancelled()) self->OnFailed(failure);
}

void CommunicationManager::OnFailed(const std::exception_ptr& error) {
  try {
    // Thrown again so that the catch clauses can sort it by type.
    std::rethrow_exception(error);
  } catch (const AuthCancelledException&) {
    StopWith(error);
  } catch (const AccountCacheFoundException&) {
    StopWith(error);
    ResetGame();
  } catch (const AccountAlreadyCancelledException&) {
    StopWith(error);
    const std::string text = Localization::LocalizationManager::Instance()->GetString("EErrorCode_DeleteAccount");
    Moxa::UI::UIManager::Instance()->ShowDialogOk(text, [] {
      SdkManager::ClearAccountEntry();
      ResetGame();
    });
  } catch (const IdentificationCancelledException&) {
    // Comes before StopWith, which releases those who wait: a start they make at once must not
    // find the old entry.
    SdkManager::ClearAccountEntry();
    StopWith(error);
    ResetGame();
  } catch (...) {
    if (!IsCancellation(error)) {
      LogTool::LogError(logTag, Format("Failed to start communication with exception:\n {0}", Describe(error)));
    }
    // Those who wait get no error in this case: going Offline answers them with false.
    DoubtIdentity();
    StopCommunication();
  }
}

// Who waits may start again at once, so they hear of it last.
void CommunicationManager::StopWith(const std::exception_ptr& error) {
  // Taken out before the stop, because SetConnectionStatus would complete it with false and the
  // error would be lost.
  const auto waiting = std::exchange(m_connectTcs, std::nullopt);
  StopCommunication();
  if (waiting && !waiting->IsCompleted()) waiting->SetError(error);
}

// ---- Stopping

void CommunicationManager::StopCommunication() {
  if (!m_cancellationTokenSource && m_connectionStatus == Status::Offline) return;
  // First of all, so that what the service reports while it stops doesn't lead back here.
  Listen(false);
  // The member is empty before anything else runs. SetConnectionStatus(Offline) at the end relies
  // on it: with a source still there it would call this method again.
  if (auto source = std::exchange(m_cancellationTokenSource, std::nullopt)) source->Cancel();
  m_connectService->Stop();
  SetConnectionStatus(Status::Offline);
}

void CommunicationManager::SetConnectionStatus(zarn::ConnectionStatus status) {
  // Offline from outside means a full stop. StopCommunication then returns here without a source,
  // and the status changes below.
  if (status == Status::Offline && m_cancellationTokenSource) return StopCommunication();
  if (status == m_connectionStatus) return;
  m_connectionStatus = status;
  OnConnectionStatusChanged.Raise(status);
  // The member is read, not `status`: a listener may have changed it in the meantime.
  if (!m_connectTcs || m_connectionStatus == Status::Connecting) return;
  const auto waiting = std::exchange(m_connectTcs, std::nullopt);
  waiting->TrySetResult(m_connectionStatus == Status::Online);
}

// ---- While it runs

void CommunicationManager::Listen(bool isOn) {
  const Delegate<void(bool)> onStatus(this, &CommunicationManager::OnServiceStatusChanged);
  const Delegate<void()> onHeartbeat(this, &CommunicationManager::ValidateIdentity);
  if (isOn) {
    m_connectService->OnStatusChanged.Add(onStatus);
    m_connectService->OnHeartbeat.Add(onHeartbeat);
  } else {
    m_connectService->OnStatusChanged.Remove(onStatus);
    m_connectService->OnHeartbeat.Remove(onHeartbeat);
  }
}

void CommunicationManager::OnServiceStatusChanged(bool isAlive) {
  if (isAlive) return SetConnectionStatus(Status::Online);
  // Before the stop, whose status event may make somebody start again at once.
  DoubtIdentity();
  StopCommunication();
}

// A service that has forgotten the player refuses his token, however long it would be good for. So the next start asks for
// another one.
void CommunicationManager::DoubtIdentity() {
  // Not 0, which AccountCache takes for a token without an end. The token itself stays, as
  // SignInAnewAsync compares it.
  constexpr int64_t longAgo = 1;
  const auto identity = RestManager::Instance()->GetService("world")->Identity;
  if (identity) identity->TokenExpire = longAgo;
}

Task<bool> CommunicationManager::SignInAnewAsync() {
  const Ref<CommunicationManager> self(this);
  const auto identity = RestManager::Instance()->GetService("world")->Identity;
  if (!m_cancellationTokenSource || !identity) co_return false;
  // Success is measured by this: the token in the same identity object must differ in the end. Say
  // two calls are refused with token A. The first starts a renewal; the second waits for it, finds
  // B and returns true without another.
  const std::string refused = identity->AccessToken;
  if (const Task<> running = validation) co_await running;  // others may have been refused, too
  if (identity->AccessToken == refused && self->m_cancellationTokenSource) {
    DoubtIdentity();
    // The refusal is a new reason to ask, and with the flag set ValidateIdentity would do nothing.
    self->hasDeclined = false;
    self->ValidateIdentity();
    // A copy, since a heartbeat may put another task into the member during the wait.
    const Task<> renewal = self->validation;
    co_await renewal;
  }
  co_return identity->AccessToken != refused;
}

// Heartbeats go on while a renewal or the sign-in window takes its time.
void CommunicationManager::ValidateIdentity() {
  // Only one renewal runs at a time. Replacing a running one would also take it from
  // SignInAnewAsync, which finds it through this member.
  const bool isRunning = validation && !validation.IsCompleted();
  if (m_cancellationTokenSource && !isRunning && !hasDeclined)
    validation = RenewIdentities(Ref(this), m_cancellationTokenSource->Token());
}

Task<> CommunicationManager::RenewIdentities(Ref<CommunicationManager> self, CancellationToken token) {
  const Ref<SdkManager> player(SdkManager::Instance());
  try {
    // The same two steps as in GoOnline, in the same order, but the connection stays up meanwhile.
    co_await player->AccountAuthAsync(token);
    token.ThrowIfCancelled();
    co_await player->WorldAuthAsync(token);
  } catch (const AccountCacheFoundException&) {
    self->OnFailed(std::current_exception());  // somebody else has signed in, and can't go on with this player's game
  } catch (const AuthCancelledException&) {
    if (!token.IsCancelled()) self->hasDeclined = true;  // the next heartbeat would bring the window back
  } catch (...) {
    // Other errors are logged and the communication goes on. As hasDeclined stays false, the next
    // heartbeat tries again.
    if (IsCancellation(std::current_exception()) || token.IsCancelled()) co_return;
    LogTool::LogError(logTag, Format("Validate identity failed with exception: {0}", DescribeCurrentError()));
  }
}

}  // namespace zarn
