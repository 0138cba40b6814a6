#pragma once

#include <string>

#include "app/account/windows/account_window.h"

namespace zarn::GamePlay::Account {

// Gives the player of a store an account of ours, by phone. Its result is true once that is done.
class BindPhone : public AccountWindow {
 public:
  Ptr<InputField> inputPhoneNumber;
  Ptr<Button> buttonBind;

  // Before the player sees it.
  void SetBindInfo(const std::string& newProvider, const std::string& newCredential);
  void OnSetup() override;
  void OnGetAuthCodeClick();
  void OnBindClick();

 protected:
  void OnUninit() override;

 private:
  Task<> Bind(std::string phoneNumber, std::string authCode);

  std::string provider, credential;
};

}  // namespace zarn::GamePlay::Account
