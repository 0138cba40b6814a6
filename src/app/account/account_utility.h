#pragma once

#include <functional>
#include <optional>
#include <string>

#include "app/account/account_request.h"
#include "engine/core/any.h"
#include "engine/ui/controls/input_field.h"

namespace zarn::Moxa::UI {
class UIWindowBase;
}

namespace zarn::GamePlay::Account {

// What the windows of accounts share.
struct HIDDEN AccountUtility {
  // How a text field is read, and what the player is told when something is wrong with it: the texts of the keys
  // "<tipPrefix>_Empty<tipSuffix>" and "<tipPrefix>_Invalid<tipSuffix>", unless tags are given.
  struct Input {
    Ptr<InputField> input;
    std::string validator;  // a regular expression; empty: anything will do
    std::optional<std::string> emptyTag, invalidTag;
    std::string tipPrefix, tipSuffix;
    float tipDuring = 2;

    Input(Ptr<InputField> input, std::string tipPrefix, std::string tipSuffix)
        : input(input), tipPrefix(std::move(tipPrefix)), tipSuffix(std::move(tipSuffix)) {}
    static Input Init(Ptr<InputField> input, const std::string& tipPrefix, const std::string& tipSuffix) {
      return {input, tipPrefix, tipSuffix};
    }
    Input SetTipDuring(float seconds) {
      tipDuring = seconds;
      return *this;
    }
    Input SetValidator(const std::string& expression) {
      validator = expression;
      return *this;
    }
    Input SetEmpty(const std::string& tag) {
      emptyTag = tag;
      return *this;
    }
    Input SetInvalid(const std::string& tag) {
      invalidTag = tag;
      return *this;
    }

    bool TryGetContent(std::string& content) const;
  };

  // Without spaces around it. False when it can't be what is asked for.
  static bool TryGetPhoneNumber(Ptr<InputField> inputPhoneNumber, std::string& phoneNumber);
  static bool TryGetAuthCode(Ptr<InputField> inputAuthCode, std::string& authCode);
  static bool TryGetName(Ptr<InputField> inputName, std::string& name);
  static bool TryGetIdNumber(Ptr<InputField> inputIdNumber, std::string& idNumber);

  // Done once the player of a store has an account, or doesn't want one.
  static Task<> ValidateAccountAsync(AccountRequest::Owner behaviour, std::string provider, std::string credential,
                                     CancellationToken token);
  static Task<> BindOfficialAccountAsync(std::string provider, std::string credential, CancellationToken token);

  // Calls `action` with the seconds that are left, until none are.
  static Task<> Repeat(float duration, float interval, std::function<void(float)> action, CancellationToken token);

  static void ShowTip(const std::string& key, const AnyList& arguments = {}, float seconds = 2);
  // What the player closed the window with. It goes by itself when nobody waits any more.
  using Prepare = std::function<void(Moxa::UI::UIWindowBase& window)>;
  static Task<Any> AskByWindow(std::string name, CancellationToken token, Prepare prepare = nullptr);
};

}  // namespace zarn::GamePlay::Account
