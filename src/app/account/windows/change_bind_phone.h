#pragma once

#include <cstdint>
#include <string>

#include "app/account/windows/account_window.h"
#include "app/cutscene/cutscene.h"

namespace zarn::GamePlay::Account {

// Gives an account to another owner with another phone: the old one proves who they are on the first page, the new one
// on the second. The sign-in window, which leads here, is hidden meanwhile.
class ChangeBindPhone : public AccountWindow {
 public:
  enum class State : int32_t { Old = 0, New = 1 };

  Ptr<InputField> inputOldName, inputNewName, inputOldIdNumber, inputNewIdNumber, inputOldPhoneNumber, inputNewPhoneNumber;
  Ptr<Label> textConfirm, textAppId, oldPromptText, newPromptText;
  Ptr<Button> buttonConfirm, buttonBack;
  int32_t confirmCD = 5;  // seconds to think before yes can be said
  Ptr<GameObject> dialogBox;
  Ptr<Label> dialogTextTips, dialogTextCoolDown, dialogTextConfirm;
  Ptr<Button> btnNo, btnYes;
  Ptr<Vantor::Cutscene> cutsceneIntro, cutsceneOut;

  PROPERTY State CurrentState() const { return currentState; }
  void SetCurrentState(State state);

  void OnSetup() override;
  void OnGetAuthCodeClick();
  void OnConfirmClick();
  void OnBackClick();
  void Next();
  void Confirm();
  void ShowDialog();
  void HideDialog();
  void Transfer();

 protected:
  void OnInit() override;
  void OnUninit() override;

 private:
  bool ReadNewOwner(std::string& name, std::string& idNumber, std::string& phoneNumber) const;
  Task<> Apply(std::string name, std::string idNumber, std::string phoneNumber);
  Task<> SendCode(std::string name, std::string idNumber, std::string phoneNumber);
  Task<> FinishTransfer(std::string phoneNumber, std::string authCode);
  void EndDialog();
  void SetConfirmText(const char* key) const;
  void Leave();

  State currentState = State::Old;
  std::string applicationId;
  CoolDown dialogCts;
};

}  // namespace zarn::GamePlay::Account
