/*
 * Decides after signing in whether the player may go on, and binds a TapTap account to the present
 * one. OnPostAuthAsync asks the world service first whether the account was cancelled, then about
 * the play time of minors. PreStartGame repeats the second question during play through the same
 * AntiAddictionAsync, and antiAddictionPollingCts marks that this loop is running. A refusal
 * travels as an exception, which each of the two callers answers in its own way.
 */
#include <algorithm>

#include "app/account/account_cache.h"
#include "app/account/account_errors.h"
#include "app/account/account_request.h"
#include "app/account/account_utility.h"
#include "app/account/communication_manager.h"
#include "app/account/publishers/bilibili_manager.h"
#include "app/account/publishers/store_helpers.h"
#include "app/account/sdk_manager.h"
#include "app/account/service_call.h"
#include "app/root/game_global.h"
#include "app/ui/window/ui_manager.h"
#include "engine/core/wait.h"
#include "framework/data/data_binding.h"
#include "framework/locale/localization_manager.h"
#include "net/rest/http_handles.h"
#include "orvane/orvservice/account/account.pb.h"
#include "orvane/zarn/public/world/world.pb.h"

// Whether the player may play, and which other accounts are theirs.
namespace zarn {

namespace world = ::orvane::zarn::world;
using GamePlay::Account::AccountCache;
using GamePlay::Account::AccountRequest;
using GamePlay::Account::AccountUtility;
using Moxa::Core::DataBinding;
using Moxa::Native::NativeInterface;
using Moxa::Network::DelegatedBehaviourHttpEx;
using Moxa::UI::UIManager;

namespace {

void ShowDialog(const char* key, Delegate<void()> onOk = nullptr) {
  UIManager::Instance()->ShowDialogOk(Localization::LocalizationManager::Instance()->GetString(key), std::move(onOk));
}

// These stores look after the play time of minors themselves.
bool IsStoresDuty(int32_t publisher) {
  return publisher == NativeInterface::Publisher_Huawei || publisher == NativeInterface::Publisher_Bilibili ||
         publisher == NativeInterface::Publisher_Google;
}

}  // namespace

// ---- Before the game begins

Task<bool> SdkManager::OnPostAuthAsync(CancellationToken token) {
  const Self self(this);
  // Comes first because its exception ends the whole sequence: a cancelled account reaches neither
  // the store helpers nor the play time check.
  co_await self->ValidateAccountCancellationAsync(token);
  const int32_t publisher = NativeInterface::Publisher();
  if (publisher == NativeInterface::Publisher_Huawei) HuaweiSdkHelper::Instance()->PostAuth();
  if (publisher == NativeInterface::Publisher_Bilibili) BilibiliManager::Instance()->PostAuth();
  if (!IsStoresDuty(publisher) && publisher != NativeInterface::Publisher_iOSGlobal && self->HasPlayTimeRules()) {
    try {
      // A ban on playing doesn't fail the sign-in. AntiAddictionAsync has stored
      // AntiAddiction.Forbid before it throws.
      co_await self->AntiAddictionAsync(token);
    } catch (const NppaForbiddenException&) {
      // The menus know it.
    }
  }
  // Reached just when no check let an exception out. Otherwise the flag stays as it was, and the
  // account still counts as not let in.
  self->hasTakenOver = false;
  co_return true;
}

Task<> SdkManager::ValidateAccountCancellationAsync(CancellationToken token) {
  // The null check below guards SetBackground alone. Post still gets the null request and throws
  // IoError, so a service without an address doesn't pass for an account that wasn't cancelled.
  const auto request = DelegatedBehaviourHttpEx::Request(*this, "world", "UserCanceled", true);
  if (request) request->SetBackground(true);  // a lost connection may come back during a fight
  const auto reply = co_await GamePlay::Account::Post<world::ApiUserCanceled_post_res>(
      request, world::ApiUserCanceled_post_req(), "Failed to identify account cancel state.", token);
  if (reply->canceled()) throw AccountAlreadyCancelledException();
}

// ---- The play time of minors

bool SdkManager::HasPlayTimeRules() const { return !IsGuest && CommunicationManager::Instance()->GetServerSwitcher("nppa"); }

void SdkManager::PreStartGame() {
  // An existing source means that the loop is running, so a second call does nothing.
  if (IsStoresDuty(NativeInterface::Publisher()) || !HasPlayTimeRules() || antiAddictionPollingCts) return;
  StartAntiAddictionPollingAsync(antiAddictionPollingCts.emplace().Token()).Forget();
}

Task<> SdkManager::StartAntiAddictionPollingAsync(CancellationToken token) {
  constexpr double interval = 60;
  const Self self(this);
  const auto manager = CommunicationManager::Instance();
  try {
    // One check, then 60 seconds of waiting, for as long as the connection is alive. If it is down
    // when the next turn comes the loop ends, and a later PreStartGame can begin a new one.
    while (!token.IsCancelled() && manager && manager->ConnectService()->Alive()) {
      co_await self->AntiAddictionAsync(token);
      co_await WaitRealSeconds(interval, token);
    }
  } catch (const NppaForbiddenException&) {
    // Here, unlike in OnPostAuthAsync, the ban comes in the middle of play, so confirming the
    // dialog resets the game.
    ShowDialog("NppaForceOffline", [] { GameGlobal::Instance()->ResetGame(); });
  } catch (const std::exception&) {
    // The next start of the game asks again.
  }
  // Clearing the source lets PreStartGame start the loop again. After a cancellation the member is
  // left alone.
  if (!token.IsCancelled()) self->antiAddictionPollingCts.reset();
}

// Without an answer the player goes on.
Task<> SdkManager::AntiAddictionAsync(CancellationToken token) {
  const Self self(this);
  std::shared_ptr<world::ApiNppaCheckStatus_get_res> status;
  // A finished window isn't taken as proof: after `true` the loop asks the service again, and
  // `verified` has to come from there.
  while (!status || !status->verified()) {
    const auto request = DelegatedBehaviourHttpEx::Request(*self, "world", "NppaCheckStatus", true);
    if (!request) co_return;
    const auto result = co_await Engine::Network::Rest::RestRequestExtension::GetAsync(request->SetBackground(true));
    token.ThrowIfCancelled();
    // AntiAddiction.Forbid keeps its last value here. A response without a readable message is
    // another matter: ReplyIn throws.
    if (!result.Response) co_return;
    status = GamePlay::Account::ReplyIn<world::ApiNppaCheckStatus_get_res>(result, "The play time isn't known. {0}");
    if (status->verified()) break;
    const Any isDone = co_await AccountUtility::AskByWindow("Identification", token);
    if (isDone.GetKind() != Any::Kind::Bool || !isDone.ToBool()) throw IdentificationCancelledException();
  }
  // Being an adult outweighs `forbid`: both set give false, `forbid` alone gives true. The value
  // is stored before the throw, so whoever catches the exception can already read it, and a later
  // check that allows playing sets it back to false.
  const bool isForbidden = status->forbid() && !status->adult();
  DataBinding::SetData("AntiAddiction.Forbid", isForbidden);
  if (isForbidden) throw NppaForbiddenException();
  if (!status->remind()) co_return;
  DataBinding::TriggerEvent("Battle.Pause", {});
  ShowDialog("NppaTimeoutSoon");
}

// ---- Other accounts of the player

bool SdkManager::IsProviderBound(const std::string& provider) const {
  // Also false while no profile has been read; ReadProfile fills accountProfile.
  return accountProfile &&
         std::ranges::any_of(accountProfile->oauths(), [&](const auto& oauth) { return oauth.provider() == provider; });
}

Task<bool> SdkManager::BindProviderAsync(std::string provider) {
  const Self self(this);
  if (provider != "taptap" || !self->IsStoreOurs()) co_return false;
  const CancellationToken token;
  try {
    const std::string ticket = co_await TapTapHelper::Instance()->GetAuthTicketAsync(token);
    // Asked before binding, since a ticket that already belongs to an account isn't bound to this
    // one.
    if (co_await AccountRequest::CheckAccountExistAsync(self, provider, ticket, token)) {
      AccountUtility::ShowTip("Account_BindTapTapAccountBound");
      TapTapHelper::Instance()->Logout();
      co_return false;
    }
    co_await AccountRequest::BindAccountAsync(self, provider, ticket, AccountCache::Identity()->AccessToken, token);
    AccountUtility::ShowTip("Account_BindTapTapSucceed");
    // IsProviderBound looks at the stored profile, which without this would still lack the new
    // binding.
    co_await self->ReadProfile(token);
    co_return true;
  } catch (const std::exception&) {
    // A cancellation shows no tip, but gives false like a failure.
    if (!IsCancellation(std::current_exception())) AccountUtility::ShowTip("Account_BindTapTapFailed");
  }
  co_return false;
}

}  // namespace zarn
