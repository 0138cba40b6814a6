/*
 * Gets and renews two identities: the account's, kept in AccountCache, and the world's, shared by
 * the services in RestManager. AccountAuthAsync looks for the least troublesome way to the first:
 * a token that still lasts, a renewal, a saved reply, a store's ticket, and at last the login
 * window. WorldAuthAsync then trades the account identity for the world identity, and goes back to
 * signing in when the account token is refused. The stored login channel decides which saved reply
 * is tried next time, so it is written after a sign-in has succeeded.
 */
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
#include "engine/core/number.h"
#include "net/rest/http_handles.h"
#include "orvane/orvservice/account/account.pb.h"
#include "orvane/zarn/public/world/world.pb.h"

// How the player comes by an identity, and how it is kept fresh.
namespace zarn {

namespace account = ::orvane::orvservice::account;
namespace world = ::orvane::zarn::world;
using Engine::Network::Rest::RestRequestExtension;
using GamePlay::Account::AccountCache;
using GamePlay::Account::AccountRequest;
using GamePlay::Account::AccountUtility;
using GamePlay::Account::Post;
using GamePlay::Account::ReplyIn;
using Moxa::Native::NativeInterface;
using Moxa::Network::DelegatedBehaviourHttpEx;
using Moxa::Network::Identity;
using Moxa::Network::Rest::RestAsyncResult;
using Moxa::Network::Rest::RestManager;

namespace {

constexpr const char* accountFailure = "Failed to authenticate account.";
constexpr const char* worldFailure = "Failed to authenticate world.";

// May give null. Post, AskForWorldIdentity and RenewTokenAsync each check for that and throw
// IoError.
Ref<Moxa::Network::Rest::RestRequest> Request(const char* service, const char* resource, bool hasBearer = false) {
  return DelegatedBehaviourHttpEx::Request(*CommunicationManager::Instance(), service, resource, hasBearer);
}

// A missing identity counts as not fresh. With `seconds` at 600, a valid token that expires in 300
// seconds isn't fresh either.
bool IsFresh(const Ref<Identity>& identity, int64_t seconds) {
  return identity && identity->IsTokenValid() && !identity->IsTokenExpireInTime(seconds);
}

// A token that the services refuse would be refused for ever; without it the player can sign in again.
bool ForgetRefused(const RestAsyncResult& result) {
  // Just this status makes the cache forget. A 500 or a lost connection gives false and keeps the
  // identity for another try.
  constexpr int32_t unauthorized = 401;
  const bool isRefused = result.Error && result.Error->Status == unauthorized;
  if (isRefused) AccountCache::Forget();
  return isRefused;
}

// The request goes to the world service but carries the account's identity, which is what gets
// traded. The raw result is returned, so that WorldAuthAsync can look for a refusal before ReplyIn
// turns it into an exception.
Task<RestAsyncResult> AskForWorldIdentity() {
  const auto request = Request("world", "Auth", true);
  if (!request) throw IoError(worldFailure);
  return RestRequestExtension::GetAsync(request->SetBackground(true)->SetIdentity(AccountCache::Identity()));
}

}  // namespace

// ---- At the account service

Task<> SdkManager::AccountAuthAsync(CancellationToken token) {
  const Self self(this);
  const auto manager = CommunicationManager::Instance();
  // Chosen through SetSelectAuthChannel, this comes before any look at the known token.
  if (self->authChannel == "guest") {
    co_await self->GuestAuthAsync(token);
    co_return;
  }
  // Two thresholds make three cases. Say reauthentication is set at 1 hour and renewal at 24: a
  // token with 48 hours left is used as it is, one with 5 hours is renewed, and one with 10
  // minutes goes straight to signing in.
  if (const auto known = AccountCache::Identity(); IsFresh(known, manager->AccountReauthThreshold())) {
    if (IsFresh(known, manager->TokenRenewThreshold())) co_return;
    // False means that the token was refused and is already forgotten, so the player signs in
    // below. Other failures of the renewal throw and end the call here.
    if (co_await RenewTokenAsync(known->AccessToken, token)) co_return;
    if (self->IsGuest) co_return co_await self->GuestAuthAsync(token);
  }
  // There is no default: other publishers go on below the switch.
  switch (NativeInterface::Publisher()) {
    case NativeInterface::Publisher_Huawei: co_return co_await self->SignInByStore(LoginChannel::Huawei, token);
    case NativeInterface::Publisher_Bilibili: co_return co_await self->SignInByStore(LoginChannel::Bilibili, token);
    case NativeInterface::Publisher_Google:
      // A saved reply spares the player the store's ticket.
      if (!AccountCache::Restore<account::ApiOauthResponse>()) co_await self->SignInByStore(LoginChannel::Google, token);
      co_return;
  }
  // Without accounts of our own or of TapTap there is nothing to trade afterwards, so the text
  // from AuthAsync is dropped.
  if (!self->IsStoreOurs()) {
    co_await self->AuthAsync(token);
    SetLoginChannel(LoginChannel::Official);
    co_return;
  }
  if (GetLoginChannel() == LoginChannel::Taptap && co_await self->TrySignInByTapTap(token)) co_return;
  const std::string credential = co_await self->AuthAsync(token);
  // A text from the window is a credential that the account service must still exchange. An empty
  // one means that this step isn't needed.
  if (!credential.empty()) co_await self->OAuthAsync(credential, token);
  SetLoginChannel(credential.empty() ? LoginChannel::Official : LoginChannel::Taptap);
  // Comes last because it needs the access token that the steps above have put in the cache.
  co_await self->ReadProfile(token);
}

Task<> SdkManager::SignInByStore(LoginChannel channel, CancellationToken token) {
  const Self self(this);
  const std::string ticket = co_await self->GetAuthTicketAsync(token);
  // Checked before the ticket, so that a cancelled call ends as cancelled and not as a missing
  // ticket.
  token.ThrowIfCancelled();
  if (ticket.empty()) throw IoError("Failed to get auth ticket.");
  co_await self->OAuthAsync(ticket, token);
  SetLoginChannel(channel);
}

Task<std::string> SdkManager::GetAuthTicketAsync(CancellationToken token) {
  switch (NativeInterface::Publisher()) {
    case NativeInterface::Publisher_Huawei: return HuaweiSdkHelper::Instance()->GetAuthTicketAsync(token);
    case NativeInterface::Publisher_Bilibili: return BilibiliManager::Instance()->GetAuthTicketAsync(token);
    case NativeInterface::Publisher_Google: return GoogleSdkHelper::Instance()->GetAuthTicketAsync(token);
    default: return FinishedTask(std::string());
  }
}

// Without any window, as long as TapTap still knows the player.
Task<bool> SdkManager::TrySignInByTapTap(CancellationToken token) {
  const Self self(this);
  try {
    const std::string ticket = co_await TapTapHelper::Instance()->GetAuthTicketAsync(token);
    co_await AccountUtility::ValidateAccountAsync(self, "taptap", ticket, token);
    co_await self->OAuthAsync(ticket, token);
    co_await self->ReadProfile(token);
    co_return true;
  } catch (const std::exception&) {
    // The player signs in by hand.
  }
  // The catch above swallows a cancellation too. Without this line AccountAuthAsync would take it
  // for a failed try and open the login window.
  token.ThrowIfCancelled();
  co_return false;
}

Task<std::string> SdkManager::AuthAsync(CancellationToken token) {
  // The last channel tells which type of saved reply to restore. For any other channel, or when
  // nothing can be restored, the window opens.
  const LoginChannel last = GetLoginChannel();
  if (last == LoginChannel::Official && AccountCache::Restore<account::ApiAuthSMSResponse>())
    return FinishedTask(std::string());
  if (last == LoginChannel::Guest && AccountCache::Restore<account::ApiGuestResponse>()) return FinishedTask(std::string());
  return LoginAsync(token);
}

Task<std::string> SdkManager::LoginAsync(CancellationToken token) {
  const Any result = co_await AccountUtility::AskByWindow("AccountAuthUI", token);
  // Anything but a text counts as giving up. An empty text is a valid result, which
  // AccountAuthAsync handles.
  if (result.GetKind() != Any::Kind::Text) throw AuthCancelledException();
  co_return result.ToText();
}

Task<> SdkManager::GuestAuthAsync(CancellationToken token) {
  // A restored reply ends the call without a request, and leaves the stored name and channel as
  // they are.
  if (AccountCache::Restore<account::ApiGuestResponse>()) co_return;
  account::ApiGuestRequest guest;
  guest.set_guestid(AccountCache::GuestId());
  const auto reply = co_await Post<account::ApiGuestResponse>(Request("account", "guest"), guest, accountFailure, token);
  AccountCache::SignIn(*reply);
  GameGlobal::Instance()->DataService->Set(AccountNameKey, AccountCache::Mask(reply->guestid()));
  SetLoginChannel(LoginChannel::Guest);
}

Task<> SdkManager::OAuthAsync(std::string credential, CancellationToken token) {
  account::ApiOauthRequest proof;
  // The provider comes from the build, not from the caller, so the credential must belong to the
  // provider that AuthProvider names.
  proof.set_provider(AuthProvider());
  proof.set_credential(credential);
  const auto reply = co_await Post<account::ApiOauthResponse>(Request("account", "oauth"), proof, accountFailure, token);
  // Checked before SignIn, so that an incomplete reply doesn't replace the cached identity.
  if (!reply->has_oauth()) throw FormatError(accountFailure);
  AccountCache::SignIn(*reply);
}

Task<> SdkManager::ReadProfile(CancellationToken token) {
  const Self self(this);
  self->accountProfile = co_await AccountRequest::GetAccountProfileAsync(self, AccountCache::Identity()->AccessToken, token);
}

Task<bool> SdkManager::RenewTokenAsync(std::string accessToken, CancellationToken token) {
  account::ApiRenewRequest old;
  old.set_token(accessToken);
  const auto request = Request("account", "renew");
  if (!request) throw IoError("Failed to renew account token.");
  // Post isn't used here, since it would throw on a refusal before ForgetRefused could see it.
  // SetSecureOnly keeps its rule against plain HTTP.
  const RestAsyncResult result =
      co_await RestRequestExtension::PostAsync(request->SetBackground(true)->SetSecureOnly(), old);
  token.ThrowIfCancelled();
  if (ForgetRefused(result)) co_return false;
  AccountCache::TakeIdentity(*ReplyIn<account::ApiRenewResponse>(result, "Failed to renew account token."));
  co_return true;
}

// ---- At the world service

Task<> SdkManager::WorldAuthAsync(CancellationToken token) {
  const Self self(this);
  const auto services = RestManager::Instance();
  // Without an account identity this gives worldAccount itself, so the comparison below holds and
  // a fresh world token is enough.
  const auto accountId = [&] {
    const Ref<Identity> account = AccountCache::Identity();
    return account ? account->AccountId : self->worldAccount;
  };
  const bool isFresh =
      IsFresh(services->GetService("world")->Identity, CommunicationManager::Instance()->TokenRenewThreshold());
  // A fresh token isn't enough when the account has changed: if worldAccount is "7" and the
  // account is now "9", a new identity is fetched.
  if (isFresh && accountId() == self->worldAccount) co_return;
  RestAsyncResult result = co_await AskForWorldIdentity();
  token.ThrowIfCancelled();
  if (ForgetRefused(result)) {  // the services don't know the player any more: he signs in anew
    co_await (self->IsGuest ? self->GuestAuthAsync(token) : self->AccountAuthAsync(token));
    // The second and last try. If it is refused too, the new identity is forgotten as well, and no
    // further sign-in is started.
    result = co_await AskForWorldIdentity();
    token.ThrowIfCancelled();
    ForgetRefused(result);
  }
  const auto reply = ReplyIn<world::ApiAuth_get_res>(result, worldFailure);
  // The id arrives as text. It must be a number other than 0, which stands for a player who has
  // signed out, and it is checked before any identity is touched.
  const auto id = ParseNumber<uint64_t>(reply->userid());
  if (!id || *id == 0) throw FormatError(worldFailure);
  Ref<Identity> identity = services->GetService("world")->Identity;
  if (!identity) identity = MakeRef<Identity>();
  identity->AccountId = reply->userid();
  identity->AccessToken = reply->accesstoken();
  identity->TokenExpire = reply->expire();
  // All three services hold the same object, so a token written into it later through "world" also
  // reaches "connect" and "lobby".
  for (const char* name : {"world", "connect", "lobby"}) services->GetService(name)->Identity = identity;
  // Asked anew, because signing in again above may have changed the account. This is the account
  // service's id, not the world's `userid`.
  self->worldAccount = accountId();
  self->UpdateAccountID(*id);
  self->IsLoggedIn = true;
}

}  // namespace zarn
