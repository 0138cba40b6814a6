/*
 * Runs the sign-in window. A click handler reads the fields it needs, then passes a coroutine to
 * Run, which shows a tip if one was named and the work fails. The coroutine asks a service under
 * the token of this opening, sets the login channel and closes the window with its result. Signing
 * in by phone or TapTap needs the agreements ticked first, while the guest way does not ask for
 * them.
 */
#include "app/account/windows/account_auth_ui.h"

#include "app/account/account_cache.h"
#include "app/account/account_utility.h"
#include "app/account/communication_manager.h"
#include "app/account/publishers/store_helpers.h"
#include "app/account/sdk_manager.h"
#include "app/root/game_global.h"
#include "app/ui/window/ui_manager.h"
#include "framework/web_view/web_view_manager.h"
#include "host/script/js_manager.h"
#include "orvane/orvservice/account/account.pb.h"

namespace zarn::GamePlay::Account {

using Moxa::Native::NativeInterface;

void AccountAuthUI::OnSetup() {
  AccountWindow::OnSetup();
  const auto bind = [this](const Ptr<Button>& button, void (AccountAuthUI::*click)()) {
    // A layout may lack some of these buttons, and those are skipped. toggleAgreements has no such
    // check and must be present.
    if (button) button->onClick.Add({this, click});
  };
  bind(buttonGetAuthCode, &AccountAuthUI::OnGetAuthCodeClick);
  bind(buttonAuth, &AccountAuthUI::OnAuthClick);
  bind(buttonGuest, &AccountAuthUI::OnGuestClick);
  bind(buttonTapTap, &AccountAuthUI::OnTapTapClick);
  bind(buttonChangeBind, &AccountAuthUI::OnChangeBindButtonClick);
  Show(buttonChangeBind, false);
  toggleAgreements->onValueChanged.Add({this, &AccountAuthUI::OnAgreementsToggle});
  if (tmpLinkHandler) tmpLinkHandler->onPointerClick.Add({this, &AccountAuthUI::OnHyperLinkClick});
  // The server's switch is read during setup and not again in OnInit, so a later change of it does
  // not reach a window that is merely opened again.
  Show(buttonGuest, CommunicationManager::Instance()->GetServerSwitcher("guest"));
  const int32_t publisher = NativeInterface::Publisher();
  if (windowBack) windowBack->SetActive(false);
  if (NodeAlternative) {
    NodeAlternative->SetActive(publisher == NativeInterface::Publisher_Orvane ||
                               publisher == NativeInterface::Publisher_Taptap);
  }
}

void AccountAuthUI::OnInit() {
  AccountWindow::OnInit();
  // The window is reused, so the consent of one player must not carry over to the next. Each
  // opening starts unticked.
  toggleAgreements->SetIsOn(false);
}
void AccountAuthUI::OnUninit() {
  AccountWindow::OnUninit();
  // Any closing sets this, and it stays true until ResetStatics or a script clears it.
  JustLoggedIn = true;
}

// ---- By phone

void AccountAuthUI::OnGetAuthCodeClick() {
  std::string phoneNumber;
  if (AccountUtility::TryGetPhoneNumber(inputPhoneNumber, phoneNumber))
    Run(GetAuthCode(phoneNumber), "Account_GetAuthCodeFailed");
}

void AccountAuthUI::OnAuthClick() {
  std::string phoneNumber, authCode;
  // Reading stops at the first field that fails, so the code is not looked at while the phone
  // number is unusable.
  const bool isFilled = AccountUtility::TryGetPhoneNumber(inputPhoneNumber, phoneNumber) &&
                        AccountUtility::TryGetAuthCode(inputAuthCode, authCode);
  // CheckAgreements comes last because it shows a tip itself: the player hears about the
  // agreements only once both fields can be read.
  if (isFilled && CheckAgreements()) Run(SignInByPhone(phoneNumber, authCode), "Account_AuthFailed");
}

// The strings are taken by value because the handler's locals are gone by the time the reply
// arrives.
Task<> AccountAuthUI::SignInByPhone(std::string phoneNumber, std::string authCode) {
  const Ref<AccountAuthUI> self(this);
  const auto reply = co_await AccountRequest::AuthSmsAsync(self, phoneNumber, authCode, Opening());
  UpdateAccountInfo(*reply, phoneNumber);
  self->Close("");
}

void AccountAuthUI::UpdateAccountInfo(const ::orvane::orvservice::account::ApiAuthSMSResponse& response,
                                      const std::string& phoneNumber) {
  AccountCache::SignIn(response);
  // What is stored as the account's name is the masked number, not the one that was typed.
  GameGlobal::Instance()->DataService->Set(SdkManager::AccountNameKey, AccountCache::Mask(phoneNumber));
  SdkManager::SetLoginChannel(LoginChannel::Official);
}

bool AccountAuthUI::CheckAgreements() const {
  if (!toggleAgreements->isOn()) AccountUtility::ShowTip("Account_CheckAgreements");
  return toggleAgreements->isOn();
}

void AccountAuthUI::OnHyperLinkClick(LinkInfo linkInfo) {
  if (const auto pages = Moxa::WebView::WebViewManager::Instance()) pages->OpenUrl(linkInfo.linkID);
}

// ---- Other ways

void AccountAuthUI::OnGuestClick() { Run(SignInAsGuest(), "Account_AuthFailed"); }

Task<> AccountAuthUI::SignInAsGuest() {
  const Ref<AccountAuthUI> self(this);
  const CancellationToken token = Opening();
  co_await SdkManager::Instance()->GuestAuthAsync(token);
  // The window may have closed during the wait. Stopping here keeps a late reply from setting the
  // channel or closing a window that has since been opened for someone else.
  token.ThrowIfCancelled();
  SdkManager::SetLoginChannel(LoginChannel::Guest);
  self->Close("");
}

void AccountAuthUI::OnTapTapClick() {
  // No tip is named here, so Run shows nothing when this way fails.
  if (CheckAgreements()) Run(SignInByTapTap());
}

Task<> AccountAuthUI::SignInByTapTap() {
  const Ref<AccountAuthUI> self(this);
  const CancellationToken token = Opening();
  const std::string ticket = co_await TapTapHelper::Instance()->GetAuthTicketAsync(token);
  // The ticket has to pass validation before the channel is set. If this throws, the window stays
  // open.
  co_await AccountUtility::ValidateAccountAsync(self, "taptap", ticket, token);
  token.ThrowIfCancelled();
  SdkManager::SetLoginChannel(LoginChannel::Taptap);
  self->Close(ticket);
}

void AccountAuthUI::OnOpenHarmonyClick() {
  // This does not go through Close, so no result is set. The scripts learn of the choice from the
  // broadcast instead.
  Moxa::UI::UIManager::Instance()->RecycleWindow(Ptr(&gameObject()));
  JsManager::Broadcast("Login", "OpenHarmony");
}

void AccountAuthUI::OnChangeBindButtonClick() { Moxa::UI::UIManager::Instance()->AcquireWindow("ChangeBindPhone"); }

}  // namespace zarn::GamePlay::Account
