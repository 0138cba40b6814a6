#pragma once

#include <string>

#include "app/account/windows/account_window.h"

namespace zarn::GamePlay::Account {

// Asks for the player's real name and the number of their identity card, which tell their age. Its result is whether
// they gave them.
class Identification : public AccountWindow {
 public:
  Ptr<InputField> inputName, inputIdNumber;
  Ptr<GameObject> buttonIdentify, buttonBack;

  void OnSetup() override;
  Task<> IdentifyAsync(std::string name, std::string idNumber, CancellationToken token);
  void OnIdentifyClick();
  void OnBackClick() { Close(false); }

 private:
  Task<> Identify(std::string name, std::string idNumber);
};

}  // namespace zarn::GamePlay::Account
