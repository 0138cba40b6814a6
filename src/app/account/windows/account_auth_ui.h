#pragma once

#include <string>

#include "app/account/windows/account_window.h"
#include "app/ui/text/text_parts.h"
#include "engine/ui/controls/toggle.h"

namespace orvane::orvservice::account {
class ApiAuthSMSResponse;
}

namespace zarn::GamePlay::Account {

// Signs a player in: by a code that comes to their phone, as a guest, or with an account of TapTap. Its result is the
// proof of that account, or empty when the player is signed in already.
class AccountAuthUI : public AccountWindow {
 public:
  static inline bool JustLoggedIn = false;  // scripts reset it
  static void ResetStatics() { JustLoggedIn = false; }

  Ptr<InputField> inputPhoneNumber;
  Ptr<Button> buttonAuth, buttonGuest, buttonTapTap;
  Ptr<Toggle> toggleAgreements;
  Ptr<Moxa::UI::RunetextLinkHandler> tmpLinkHandler;
  Ptr<GameObject> NodeAlternative;  // ways for players of our own builds and those of TapTap
  Ptr<GameObject> windowBack;
  Ptr<Button> buttonChangeBind;

  void OnSetup() override;

  void OnGetAuthCodeClick();
  void OnAuthClick();
  void OnGuestClick();
  void OnOpenHarmonyClick();
  void OnTapTapClick();
  void OnChangeBindButtonClick();
  bool CheckAgreements() const;
  void OnAgreementsToggle(bool) {}
  void OnHyperLinkClick(LinkInfo linkInfo);
  HIDDEN static void UpdateAccountInfo(const ::orvane::orvservice::account::ApiAuthSMSResponse& response,
                                       const std::string& phoneNumber);

 protected:
  void OnInit() override;
  void OnUninit() override;

 private:
  Task<> SignInByPhone(std::string phoneNumber, std::string authCode);
  Task<> SignInAsGuest();
  Task<> SignInByTapTap();
};

}  // namespace zarn::GamePlay::Account
