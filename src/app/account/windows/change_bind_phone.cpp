/*
 * Moves an account to a new owner in two pages and a last question. Next sends the old owner's
 * data, and Apply keeps the application id that comes back and turns to the second page. There
 * SendCode asks for a code with that id, Confirm opens the dialog, and its yes button leads
 * through Transfer to FinishTransfer. The page shown follows currentState, which also decides what
 * the confirm and back buttons do.
 */
#include "app/account/windows/change_bind_phone.h"

#include "app/account/account_utility.h"
#include "app/ui/window/ui_manager.h"
#include "framework/locale/localization_manager.h"

namespace zarn::GamePlay::Account {

using Localization::LocalizationManager;
using Moxa::UI::UIManager;

namespace {

void ShowSignInWindow(bool isShown) {
  // The window may not exist, and then nothing happens. It is only switched off and on, not
  // closed.
  if (const auto window = UIManager::Instance()->FindWindow("AccountAuthUI")) window->gameObject().SetActive(isShown);
}

}  // namespace

void ChangeBindPhone::OnSetup() {
  AccountWindow::OnSetup();
  buttonGetAuthCode->onClick.Add({this, &ChangeBindPhone::OnGetAuthCodeClick});
  buttonConfirm->onClick.Add({this, &ChangeBindPhone::OnConfirmClick});
  buttonBack->onClick.Add({this, &ChangeBindPhone::OnBackClick});
  btnNo->onClick.Add({this, &ChangeBindPhone::HideDialog});
  btnYes->onClick.Add({this, &ChangeBindPhone::Transfer});
}

void ChangeBindPhone::OnInit() {
  AccountWindow::OnInit();
  // Whatever page was left last, an opening begins with the old owner.
  SetCurrentState(State::Old);
  SetConfirmText("Account_ChangeBindNext");
  dialogBox->SetActive(false);
  ShowSignInWindow(false);
}

void ChangeBindPhone::OnUninit() {
  AccountWindow::OnUninit();
  // The base class ends only the countdown of the code button. The dialog has its own, which must
  // be stopped here.
  EndDialog();
  // Every way out passes here, so the sign-in window comes back after success and after giving up
  // alike.
  ShowSignInWindow(true);
}

void ChangeBindPhone::SetConfirmText(const char* key) const {
  textConfirm->SetText(LocalizationManager::Instance()->GetString(key));
}

void ChangeBindPhone::SetCurrentState(State state) {
  currentState = state;
  const auto show = [](std::initializer_list<Ptr<Component>> parts, bool isShown) {
    for (const auto& part : parts) Show(part, isShown);
  };
  // Both lists are set on each change, so the page that is left gets hidden in the same call that
  // shows the other.
  show({oldPromptText, inputOldName, inputOldIdNumber, inputOldPhoneNumber}, state == State::Old);
  show({newPromptText, inputNewName, inputNewIdNumber, inputNewPhoneNumber, inputAuthCode, textAppId}, state == State::New);
  // The label is built from applicationId at this moment, so the id must be stored before the
  // state changes. An id of 42 reads "ID: 42".
  textAppId->SetText("ID: " + applicationId);
}

// Destroys the window, where Close would recycle it, and sets no result.
void ChangeBindPhone::Leave() { UIManager::Instance()->DestroyWindow(Ptr(&gameObject())); }

void ChangeBindPhone::OnBackClick() {
  // On the first page back means leaving. On the second it only turns the page, and the fields
  // keep what was typed.
  if (currentState == State::Old) return Leave();
  SetCurrentState(State::Old);
  SetConfirmText("Account_ChangeBindNext");
}

void ChangeBindPhone::OnConfirmClick() { currentState == State::Old ? Next() : Confirm(); }

// ---- The old owner

void ChangeBindPhone::Next() {
  std::string name, idNumber, phoneNumber;
  const bool isFilled = AccountUtility::TryGetName(inputOldName, name) &&
                        AccountUtility::TryGetIdNumber(inputOldIdNumber, idNumber) &&
                        AccountUtility::TryGetPhoneNumber(inputOldPhoneNumber, phoneNumber);
  if (isFilled) Run(Apply(name, idNumber, phoneNumber));
}

Task<> ChangeBindPhone::Apply(std::string name, std::string idNumber, std::string phoneNumber) {
  const Ref<ChangeBindPhone> self(this);
  // If the request fails, it throws before the lines below, so the first page stays with its text
  // and the old id is kept.
  self->applicationId = co_await AccountRequest::ApplyTransfer(self, phoneNumber, name, idNumber, Opening());
  self->SetConfirmText("Account_ChangeBindConfirm");
  self->SetCurrentState(State::New);
}

// ---- The new one

bool ChangeBindPhone::ReadNewOwner(std::string& name, std::string& idNumber, std::string& phoneNumber) const {
  // Stops at the first field that can't be read, so the later strings may still be empty when this
  // returns false.
  return AccountUtility::TryGetName(inputNewName, name) && AccountUtility::TryGetIdNumber(inputNewIdNumber, idNumber) &&
         AccountUtility::TryGetPhoneNumber(inputNewPhoneNumber, phoneNumber);
}

void ChangeBindPhone::OnGetAuthCodeClick() {
  std::string name, idNumber, phoneNumber;
  if (ReadNewOwner(name, idNumber, phoneNumber)) Run(SendCode(name, idNumber, phoneNumber));
}

Task<> ChangeBindPhone::SendCode(std::string name, std::string idNumber, std::string phoneNumber) {
  const Ref<ChangeBindPhone> self(this);
  const std::string code =
      co_await AccountRequest::SendTransferSmsAsync(self, phoneNumber, name, idNumber, self->applicationId, Opening());
  if (!code.empty()) self->inputAuthCode->SetText(code);
  // Reached only after a successful request. Unlike GetAuthCode of the base class, a failure
  // leaves the button ready for another try.
  self->StartCoolDown(self->textGetAuthCode, self->textCoolDown, self->buttonGetAuthCode, self->authCodeRequestCD);
}

void ChangeBindPhone::Confirm() {
  std::string name, idNumber, phoneNumber, authCode;
  // The values serve only as a check before the dialog opens. Transfer reads the fields again when
  // the player says yes.
  if (ReadNewOwner(name, idNumber, phoneNumber) && AccountUtility::TryGetAuthCode(inputAuthCode, authCode)) ShowDialog();
}

// ---- The last question

void ChangeBindPhone::ShowDialog() {
  std::string phoneNumber;
  if (!AccountUtility::TryGetPhoneNumber(inputNewPhoneNumber, phoneNumber)) return;
  // The dialog counts with its own CoolDown, so the wait for the next code goes on undisturbed.
  // With confirmCD at 5, yes can't be pressed for five seconds.
  AccountWindow::StartCoolDown(dialogCts, dialogTextConfirm, dialogTextCoolDown, btnYes, confirmCD);
  dialogTextTips->SetText(LocalizationManager::Instance()->GetStringFormat("Account_ChangeBindConfirmTip", {phoneNumber}));
  dialogBox->SetActive(true);
  if (cutsceneIntro) cutsceneIntro->ForcePlay();
}

void ChangeBindPhone::HideDialog() {
  // With a closing cutscene the dialog stays active until it has played, and EndDialog then runs
  // as its callback. Without one it ends at once.
  if (cutsceneOut) cutsceneOut->Play({this, &ChangeBindPhone::EndDialog});
  else EndDialog();
}

void ChangeBindPhone::EndDialog() {
  dialogBox->SetActive(false);
  // Stops a countdown that still runs, so it can't touch the button after the dialog has gone.
  EndCoolDown(dialogCts, dialogTextConfirm, dialogTextCoolDown, btnYes);
}

void ChangeBindPhone::Transfer() {
  std::string phoneNumber, authCode;
  const bool isFilled = AccountUtility::TryGetAuthCode(inputAuthCode, authCode) &&
                        AccountUtility::TryGetPhoneNumber(inputNewPhoneNumber, phoneNumber);
  if (isFilled) Run(FinishTransfer(phoneNumber, authCode));
}

Task<> ChangeBindPhone::FinishTransfer(std::string phoneNumber, std::string authCode) {
  const Ref<ChangeBindPhone> self(this);
  // The service gets the application id and the code. The phone number is not sent again and only
  // fills the tip below.
  co_await AccountRequest::Transfer(self, self->applicationId, authCode, Opening());
  AccountUtility::ShowTip("Account_ChangeBindSucceed", {phoneNumber});
  self->Leave();
}

}  // namespace zarn::GamePlay::Account
