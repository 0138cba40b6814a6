/*
 * Gives the account windows their shared life cycle, request handling and resting buttons. OnInit
 * creates a cancellation source for the opening and OnUninit cancels it, so coroutines that hold
 * its token can tell that their window has closed. Derived windows start their work through Run
 * and end through Close. A countdown belongs to a CoolDown that the caller passes in, so one
 * window can run several side by side.
 */
#include "app/account/windows/account_window.h"

#include "app/account/account_utility.h"
#include "app/ui/window/ui_manager.h"
#include "engine/core/format.h"
#include "orvane/orvservice/account/account.pb.h"

namespace zarn::GamePlay::Account {

void AccountWindow::OnInit() {
  // Opening() reads this source, so it may be called only after the first OnInit. A new source
  // each time leaves the tokens of earlier openings cancelled.
  opening.emplace();
  EndCoolDown(cts, textGetAuthCode, textCoolDown, buttonGetAuthCode);
  JsUIWindow::OnInit();
}

void AccountWindow::OnUninit() {
  JsUIWindow::OnUninit();
  opening->Cancel();
  EndCoolDown(cts, textGetAuthCode, textCoolDown, buttonGetAuthCode);
  for (const auto& field : GetComponentsInChildren<InputField>(true)) field->SetText("");
}

void AccountWindow::Close(const Any& result) {
  SetResult(result);
  Moxa::UI::UIManager::Instance()->RecycleWindow(Ptr(&gameObject()));
}

void AccountWindow::Run(Task<> task, const char* tip) {
  task.Then([tip](const Task<>& ended) {
    // Only the pointer to the tip is kept until the task ends, so it must point to text that lives
    // that long, as a literal does.
    if (ended.IsFailed() && ended.Error() && tip != nullptr) AccountUtility::ShowTip(tip);
  });
}

Task<> AccountWindow::GetAuthCode(std::string phoneNumber) {
  const Ref<AccountWindow> self(this);
  const CancellationToken token = Opening();
  // The failure is held back so that the button rests after a failed request too. It is thrown
  // again at the end, for Run to show.
  std::exception_ptr failure;
  try {
    const auto reply = co_await AccountRequest::SendSmsAsync(self, phoneNumber, token);
    if (!reply->code().empty()) self->inputAuthCode->SetText(reply->code());
  } catch (const Error&) {
    failure = std::current_exception();
  }
  // This comes before the countdown, or a closed window would get its button locked again.
  token.ThrowIfCancelled();
  self->StartCoolDown(self->textGetAuthCode, self->textCoolDown, self->buttonGetAuthCode, self->authCodeRequestCD);
  if (failure) std::rethrow_exception(failure);
}

// ---- Buttons that rest

void AccountWindow::Show(const Ptr<Component>& part, bool isShown) {
  if (part) part->gameObject().SetActive(isShown);
}

void AccountWindow::StartCoolDown(Ptr<Label> textActive, Ptr<Label> textCoolDown, Ptr<Button> button, int32_t cd) {
  StartCoolDown(cts, textActive, textCoolDown, button, cd);
}

void AccountWindow::StartCoolDown(CoolDown& coolDown, Ptr<Label> textActive, Ptr<Label> textCoolDown, Ptr<Button> button,
                                  int32_t cd) {
  constexpr float interval = 0.3f;
  // An earlier countdown has to stop first, or two would write to the same label.
  if (coolDown) coolDown->Cancel();
  const CancellationToken token = coolDown.emplace().Token();
  Show(textActive, false);
  Show(textCoolDown, true);
  if (button) button->SetInteractable(false);
  const auto count = [textCoolDown](float left) {
    // The cast drops the fraction: 59.7 seconds left reads "59 S".
    if (textCoolDown) textCoolDown->SetText(Format("{0} S", static_cast<int32_t>(left)));
  };
  AccountUtility::Repeat(static_cast<float>(cd), interval, count, token).Then([=](const Task<>& ended) {
    if (!ended.IsDone()) return;  // who cancelled it has shown the button again
    // The time ran out by itself, so nothing needs cancelling. An empty CoolDown makes EndCoolDown
    // restore just the labels and the button.
    CoolDown none;
    EndCoolDown(none, textActive, textCoolDown, button);
  });
}

// May be called with no countdown running, as OnInit does. It then only puts the button into its
// ready state.
void AccountWindow::EndCoolDown(CoolDown& coolDown, Ptr<Label> textActive, Ptr<Label> textCoolDown, Ptr<Button> button) {
  if (coolDown) coolDown->Cancel();
  coolDown.reset();
  Show(textActive, true);
  Show(textCoolDown, false);
  if (button) button->SetInteractable(true);
}

}  // namespace zarn::GamePlay::Account
