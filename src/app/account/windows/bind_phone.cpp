/*
 * Ties a store's credential to an account that the player proves by phone. SetBindInfo supplies
 * the provider and credential, and a click on the bind button starts Bind. That signs in by the
 * code, looks at what the account is already tied to and only then binds. The token from the
 * sign-in stays local to Bind and is not written to AccountCache here.
 */
#include "app/account/windows/bind_phone.h"

#include <algorithm>

#include "app/account/account_utility.h"
#include "orvane/orvservice/account/account.pb.h"

namespace zarn::GamePlay::Account {

void BindPhone::SetBindInfo(const std::string& newProvider, const std::string& newCredential) {
  provider = newProvider;
  credential = newCredential;
}

void BindPhone::OnSetup() {
  AccountWindow::OnSetup();
  // The base class rests this button but does not listen to it, so each window connects its own
  // handler.
  buttonGetAuthCode->onClick.Add({this, &BindPhone::OnGetAuthCodeClick});
  buttonBind->onClick.Add({this, &BindPhone::OnBindClick});
}

void BindPhone::OnUninit() {
  AccountWindow::OnUninit();
  // The credential serves one opening only, so SetBindInfo has to be called again before the next.
  credential.clear();
}

void BindPhone::OnGetAuthCodeClick() {
  std::string phoneNumber;
  if (AccountUtility::TryGetPhoneNumber(inputPhoneNumber, phoneNumber))
    Run(GetAuthCode(phoneNumber), "Account_GetAuthCodeFailed");
}

void BindPhone::OnBindClick() {
  std::string phoneNumber, authCode;
  const bool isFilled = AccountUtility::TryGetPhoneNumber(inputPhoneNumber, phoneNumber) &&
                        AccountUtility::TryGetAuthCode(inputAuthCode, authCode);
  if (isFilled) Run(Bind(phoneNumber, authCode), "Account_BindPhoneFailed");
}

Task<> BindPhone::Bind(std::string phoneNumber, std::string authCode) {
  const Ref<BindPhone> self(this);
  const CancellationToken token = Opening();
  const std::string accountToken = (co_await AccountRequest::AuthSmsAsync(self, phoneNumber, authCode, token))->token();
  const auto profile = co_await AccountRequest::GetAccountProfileAsync(self, accountToken, token);
  // An account that already has a login of this provider is refused. If provider is "taptap" and
  // the profile lists "taptap", the tip appears and the window stays open, so another phone can be
  // tried.
  const auto isOurs = [&](const auto& oauth) { return oauth.provider() == self->provider; };
  if (std::ranges::any_of(profile->oauths(), isOurs)) {
    AccountUtility::ShowTip("Account_PhoneAlreadyBound");
    co_return;
  }
  co_await AccountRequest::BindAccountAsync(self, self->provider, self->credential, accountToken, token);
  AccountUtility::ShowTip("Account_BindPhoneSucceed");
  // Reached only when every request succeeded, since a failed one throws past it.
  self->Close(true);
}

}  // namespace zarn::GamePlay::Account
