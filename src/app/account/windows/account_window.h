#pragma once

#include <functional>
#include <optional>
#include <string>

#include "app/ui/window/js_ui_window.h"
#include "engine/core/cancellation.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/input_field.h"
#include "engine/ui/graphics/label.h"

namespace zarn::GamePlay::Account {

// Base of windows in which a player proves who they are, mostly by a code that comes to their phone.
//
// They are kept and opened again, for other players too: closing them clears all fields, and what was asked before
// can't change anything any more.
class AccountWindow : public JsUIWindow {
 public:
  int32_t authCodeRequestCD = 60;  // seconds until the next code can be asked for
  Ptr<InputField> inputAuthCode;
  Ptr<Button> buttonGetAuthCode;
  Ptr<Label> textGetAuthCode, textCoolDown;  // on that button

  // Lets a button rest, and counts the seconds in the place of its text.
  void StartCoolDown(Ptr<Label> textActive, Ptr<Label> textCoolDown, Ptr<Button> button, int32_t cd);

 protected:
  using CoolDown = std::optional<CancellationSource>;

  void OnInit() override;
  void OnUninit() override;

  CancellationToken Opening() const { return opening->Token(); }  // ends when the window closes
  void Close(const Any& result);
  // Failures of what a click starts end here; the player sees the text of `tip`, if there is one.
  static void Run(Task<> task, const char* tip = nullptr);
  // Asks for a code and shows it when the service gives it away.
  Task<> GetAuthCode(std::string phoneNumber);

  static void Show(const Ptr<Component>& part, bool isShown);
  static void StartCoolDown(CoolDown& coolDown, Ptr<Label> textActive, Ptr<Label> textCoolDown, Ptr<Button> button,
                            int32_t cd);
  static void EndCoolDown(CoolDown& coolDown, Ptr<Label> textActive, Ptr<Label> textCoolDown, Ptr<Button> button);

 private:
  CoolDown cts;
  std::optional<CancellationSource> opening;
};

}  // namespace zarn::GamePlay::Account
