/*
 * Reads and checks what the player typed into account windows, and opens such windows as tasks
 * that can be awaited. The TryGet methods for phone number, code, name and id number each set up
 * an Input, whose TryGetContent trims, checks and shows the tip on failure. ValidateAccountAsync
 * asks the service first and leads to the binding window only when there is no account; that
 * window runs through AskByWindow, which ties its life to the cancellation token.
 */
#include "app/account/account_utility.h"

#include <algorithm>
#include <regex>

#include "app/account/windows/bind_phone.h"
#include "app/ui/text/characters.h"
#include "app/ui/window/ui_manager.h"
#include "engine/core/frame_time.h"
#include "engine/core/text.h"
#include "engine/core/wait.h"
#include "framework/locale/localization_manager.h"

namespace zarn::GamePlay::Account {

using Moxa::UI::UIManager;

// ---- What the player typed

namespace {

// Chinese keyboards have a space of their own.
std::string TrimTyped(const std::string& text) {
  const std::u32string typed = ToUtf32(text);
  const auto first = std::ranges::find_if_not(typed, Moxa::UI::IsWhiteSpace);
  // The search from the back stops at `first`, so text of nothing but spaces gives an empty range.
  // For "  ab " the range is 2 to 4.
  const auto end = std::find_if_not(typed.rbegin(), std::make_reverse_iterator(first), Moxa::UI::IsWhiteSpace).base();
  return ToUtf8(std::u32string_view(first, end));
}

}  // namespace

bool AccountUtility::Input::TryGetContent(std::string& content) const {
  // Set before the checks, so the caller has the trimmed text even when the answer is false.
  content = TrimTyped(input->text());
  // A tag replaces all that follows the prefix: a missing name shows "Identification_EmptyName", a
  // malformed one "Identification_InputRealName".
  const auto refuse = [&](const std::optional<std::string>& tag, const char* usual) {
    ShowTip(tipPrefix + "_" + tag.value_or(usual + tipSuffix), {}, tipDuring);
    return false;
  };
  if (content.empty()) return refuse(emptyTag, "Empty");
  if (validator.empty()) return true;
  // By characters, not by bytes.
  const auto wide = [](const std::string& text) {
    const std::u32string characters = ToUtf32(text);
    return std::wstring(characters.begin(), characters.end());
  };
  // The search is content with a match anywhere, so a validator needs ^ and $ to cover the whole
  // text.
  return std::regex_search(wide(content), std::wregex(wide(validator))) || refuse(invalidTag, "Invalid");
}

bool AccountUtility::TryGetPhoneNumber(Ptr<InputField> inputPhoneNumber, std::string& phoneNumber) {
  return Input::Init(inputPhoneNumber, "Account", "PhoneNumber").SetValidator("^1[3-9][0-9]{9}$").TryGetContent(phoneNumber);
}
bool AccountUtility::TryGetAuthCode(Ptr<InputField> inputAuthCode, std::string& authCode) {
  return Input::Init(inputAuthCode, "Account", "AuthCode").TryGetContent(authCode);
}
bool AccountUtility::TryGetName(Ptr<InputField> inputName, std::string& name) {
  // A dot may only stand between characters: "甲·乙" passes, "甲·" doesn't.
  return Input::Init(inputName, "Identification", "Name")
      .SetValidator("^[一-龥]+(·[一-龥]+)*$")
      .SetInvalid("InputRealName")
      .TryGetContent(name);
}
bool AccountUtility::TryGetIdNumber(Ptr<InputField> inputIdNumber, std::string& idNumber) {
  // Only the form is checked, and a small x at the end is refused.
  return Input::Init(inputIdNumber, "Identification", "IdNumber").SetValidator("^[0-9]{17}[0-9X]$").TryGetContent(idNumber);
}

// ---- Windows

void AccountUtility::ShowTip(const std::string& key, const AnyList& arguments, float seconds) {
  UIManager::Instance()->ShowTips(Localization::LocalizationManager::Instance()->GetStringFormat(key, arguments), seconds);
}

Task<Any> AccountUtility::AskByWindow(std::string name, CancellationToken token, Prepare prepare) {
  const Ptr<Moxa::UI::UIWindowBase> window = co_await UIManager::Instance()->AcquireWindowAsync(name);
  const auto close = [window] {  // the player may just have done so
    const auto manager = UIManager::Instance();
    if (window && manager && manager->gameObject().activeInHierarchy()) manager->RecycleWindow(&window->gameObject(), true);
  };
  // Cancelled while the window was being acquired: `close` isn't registered yet, so it is called
  // by hand, or the window would stay open with nobody waiting.
  if (token.IsCancelled()) close();
  token.ThrowIfCancelled();
  if (!window) co_return Any();
  if (prepare) prepare(*window);
  const uint64_t closing = token.OnCancel(close);
  const Any result = co_await window->CloseAsync(token);
  // A later cancel must not recycle a window that this call is done with. The check after it turns
  // a window closed by cancelling into a cancellation instead of an answer.
  token.Forget(closing);
  token.ThrowIfCancelled();
  co_return result;
}

Task<> AccountUtility::ValidateAccountAsync(AccountRequest::Owner behaviour, std::string provider, std::string credential,
                                            CancellationToken token) {
  const bool exists = co_await AccountRequest::CheckAccountExistAsync(behaviour, provider, credential, token);
  if (!exists) co_await BindOfficialAccountAsync(provider, credential, token);
}

Task<> AccountUtility::BindOfficialAccountAsync(std::string provider, std::string credential, CancellationToken token) {
  co_await AskByWindow("BindPhone", token, [=](Moxa::UI::UIWindowBase& window) {
    // The window's result is dropped, so closing it without binding ends this task normally, too.
    if (const auto binding = dynamic_cast<BindPhone*>(&window)) binding->SetBindInfo(provider, credential);
  });
}

Task<> AccountUtility::Repeat(float duration, float interval, std::function<void(float)> action, CancellationToken token) {
  // Unscaled time, so a slowed or halted game doesn't stretch it. With 3 seconds and an interval
  // of 1, `action` gets about 3, 2 and 1, but no closing 0; with a duration of 0 it isn't called.
  const double end = FrameTime::unscaledTime + duration;
  while (FrameTime::unscaledTime < end) {
    action(static_cast<float>(end - FrameTime::unscaledTime));
    co_await WaitRealSeconds(interval, token);
  }
}

}  // namespace zarn::GamePlay::Account
