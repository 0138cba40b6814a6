/*
 * Opens and closes explanations for what is pointed at or selected, and has UIManager display
 * them. s_curPrompter is shared and holds the one regarded as open; ManuallyClose acts only for
 * that one. Show and Close also broadcast events, on which AutoClosePrompter starts and stops its
 * countdown. When that runs out, it broadcasts ClosePrompter, to which enabled prompters listen.
 */
#include "app/ui/widgets/prompter.h"

#include "app/input/game_input_manager.h"
#include "app/ui/window/ui_manager.h"
#include "engine/core/json.h"
#include "engine/core/wait.h"
#include "framework/event/event_service.h"
#include "framework/native/criteria.h"

namespace zarn::Moxa::UI {
namespace {

using Events = EventService::EventService;

// Tells the others that an explanation opens or closes; the cursor stays while there is one.
void TellPrompt(bool isOpen) {
  if (const Ptr<Events> events = Events::Current) events->Broadcast(isOpen ? "OnPrompterOpen" : "OnPrompterClose");
  if (const auto input = GameInputManager::Instance()) input->SetAutoHideCursor(!isOpen);
}

}  // namespace

void Prompter::InitPrompter(int32_t type, const std::string& json) {
  m_type = type;
  m_json = json;
  const auto windows = UIManager::Instance();
  // An explanation that is already open shows the new content at once.
  if (m_isShow && windows) windows->ShowPrompt(m_type, m_json, &transform());
}

void Prompter::InitText(const std::string& name, const std::string& desc) {
  constexpr int32_t plainText = 6;
  // Writing the values through Json escapes quotes and line breaks in them.
  InitPrompter(plainText, "{\"name\":" + Json(name).Write() + ", \"desc\":" + Json(desc).Write() + "}");
}

void Prompter::ClearPrompter() {
  m_type = 0;
  m_json.clear();
}

void Prompter::Open(bool manually) {
  const auto windows = UIManager::Instance();
  if (m_json.empty() || !windows) return;
  m_isShow = true;
  m_manuallyShow = manually;
  s_curPrompter = this;
  windows->ShowPrompt(m_type, m_json, &transform());
}

void Prompter::ManuallyShowPrompt() {
  // The current one must close first: Open overwrites s_curPrompter, and ManuallyClose would then
  // refuse the old one.
  if (const Ptr<Prompter> current = s_curPrompter) current->CloseForGood();
  Open(true);
}

// What is open is closed though its content has been cleared meanwhile.
void Prompter::ManuallyClose() {
  if (!m_isShow || s_curPrompter != this) return;
  m_isShow = m_manuallyShow = false;
  s_curPrompter = nullptr;
  if (const auto windows = UIManager::Instance()) windows->ClosePrompt(m_type);
}

void Prompter::Show() {
  if (Criteria::UseMobileUI) return;
  TellPrompt(true);
  if (const Ptr<Prompter> current = s_curPrompter) current->Close();
  if (!m_isShow) Open(false);
  onEnter.Raise();
}

void Prompter::Close() {
  if (Criteria::UseMobileUI) return;
  TellPrompt(false);
  ManuallyClose();
  onExit.Raise();
}

// With the interface of phones, only this closes one that was opened by hand.
void Prompter::CloseForGood() {
  Close();
  // Without that interface, Close has normally cleared m_isShow already, and this returns at once.
  ManuallyClose();
}

void Prompter::Click() const {
  const auto windows = UIManager::Instance();
  if (Criteria::UseMobileUI && windows) windows->ShowPrompt(m_type, m_json, &transform());
}

void Prompter::OnPointerEnter(PointerEvent& event) {
  // One opened by hand stays as it is when the pointer comes over it.
  if (CanWork() && !m_manuallyShow) Show();
  else Selectable::OnPointerEnter(event);
}

void Prompter::OnPointerExit(PointerEvent& event) {
  if (CanWork()) Close();
  else Selectable::OnPointerExit(event);
}

void Prompter::OnSelect(UIEvent& event) {
  Selectable::OnSelect(event);
  Show();
}

void Prompter::OnDeselect(UIEvent& event) {
  Selectable::OnDeselect(event);
  Close();
}

void Prompter::OnEnable() {
  Selectable::OnEnable();
  // Every enabled prompter hears this, but only the one in s_curPrompter closes.
  if (const Ptr<Events> events = Events::Current) events->AddListener("ClosePrompter", {this, &Prompter::ManuallyClose});
}

void Prompter::OnDisable() {
  // Otherwise s_curPrompter would go on naming a disabled prompter.
  if (m_isShow) CloseForGood();
  if (const Ptr<Events> events = Events::Current) events->RemoveListener("ClosePrompter", {this, &Prompter::ManuallyClose});
  Selectable::OnDisable();
}

// ---- Closing by itself

void AutoClosePrompter::OnEnable() {
  const Ptr<Events> events = Events::Current;
  if (!events) return;
  events->AddListener("OnPrompterOpen", {this, &AutoClosePrompter::OnPrompterOpen});
  events->AddListener("OnPrompterClose", {this, &AutoClosePrompter::OnPrompterClose});
}

void AutoClosePrompter::OnDisable() {
  // A countdown mustn't outlast the listeners that could stop it.
  OnPrompterClose();
  const Ptr<Events> events = Events::Current;
  if (!events) return;
  events->RemoveListener("OnPrompterOpen", {this, &AutoClosePrompter::OnPrompterOpen});
  events->RemoveListener("OnPrompterClose", {this, &AutoClosePrompter::OnPrompterClose});
}

void AutoClosePrompter::OnPrompterOpen() {
  // Each opening starts the five seconds anew.
  OnPrompterClose();
  // The lambda must not capture anything: it is a temporary, gone before the wait ends, while the
  // routine runs on.
  Timer = StartCoroutine([]() -> Routine {
    constexpr double secondsOpen = 5;
    co_await WaitSeconds(secondsOpen);
    // This leads to ManuallyClose, which sends no OnPrompterClose, so the routine isn't stopped
    // from within itself.
    if (const Ptr<Events> events = Events::Current) events->Broadcast("ClosePrompter");
  }());
}

void AutoClosePrompter::OnPrompterClose() {
  if (Timer) StopCoroutine(std::exchange(Timer, nullptr));
}

}  // namespace zarn::Moxa::UI
