/*
 * Turns the toggles under one parent into tabs, and lets a toggle drive the look of other objects.
 * InitToggles collects the active direct children and subscribes OnToggle to each; a click and
 * SetSelection then take the same path, in which OnToggle settles the group and raises the change
 * events. m_silent is up while the group sets toggles itself, so that its own changes don't count
 * as choices. UIToggleObjects listens to the toggle beside it and passes the state on to its
 * lists.
 */
#include "app/ui/widgets/toggle_groups.h"

#include "app/audio/sonavox_audio_assist.h"

namespace zarn::Moxa::UI {

void UIToggleGroup::Forget() {
  for (const Ptr<Toggle>& toggle : m_toggles) {
    if (toggle) toggle->onValueChanged.Remove({this, &UIToggleGroup::OnToggle});
  }
  m_toggles.clear();
}

void UIToggleGroup::InitToggles() {
  m_silent = true;
  // Old subscriptions go first, or a toggle that stays in the group would be subscribed twice.
  Forget();
  for (int i = 0; i < transform().childCount(); ++i) {
    const Ptr<Transform> child = transform().GetChild(i);
    const Ptr<Toggle> toggle = child->gameObject().activeSelf() ? child->GetComponent<Toggle>() : nullptr;
    if (!toggle) continue;
    m_toggles.push_back(toggle);
    toggle->SetIsOn(false);
    toggle->SetEnabled(true);
    toggle->onValueChanged.Add({this, &UIToggleGroup::OnToggle});
  }
  m_silent = false;
}

void UIToggleGroup::OnDestroy() { Forget(); }

Ptr<Toggle> UIToggleGroup::Get(int32_t index) const { return index >= 0 && index < Count() ? m_toggles[index] : nullptr; }

void UIToggleGroup::SetSelection(Ptr<Toggle> toggle, bool force) {
  if (!toggle) return;
  // OnToggle does the rest, through the toggle's own event.
  if (toggle != m_curToggle) toggle->SetIsOn(true);
  else if (force) RaiseWired(wiredChange, OnChange);
}

// With A current, a click on B makes B the chosen one, puts A off and clickable again, and locks
// B.
void UIToggleGroup::OnToggle(bool) {
  if (m_silent) return;
  Ptr<Toggle> chosen;
  for (const Ptr<Toggle>& toggle : m_toggles) {
    if (toggle && toggle != m_curToggle && toggle->isOn()) chosen = toggle;
  }
  m_silent = true;
  if (!chosen) {
    if (m_curToggle) m_curToggle->SetIsOn(true);  // nobody takes its place
    m_silent = false;
    return;
  }
  m_curToggle = chosen;
  for (const Ptr<Toggle>& toggle : m_toggles) {
    if (!toggle || toggle == chosen) continue;
    toggle->SetIsOn(false);
    toggle->SetEnabled(true);
  }
  chosen->SetEnabled(false);  // it takes no clicks until another one is chosen
  // Lowered before the event, so that a listener can select another toggle at once.
  m_silent = false;
  RaiseWired(wiredChange, OnChange);
}

void UIToggleObjects::Awake() {
  m_toggle = GetComponent<Toggle>();
  if (!m_toggle) return;
  m_toggle->onValueChanged.Add({this, &UIToggleObjects::OnToggle});
  const Ptr<Transform> above = transform().parent();
  // The search begins at the parent, and a group that the toggle already has is kept.
  if (const Ptr<ToggleGroup> group = above ? above->GetComponentInParent<ToggleGroup>(true) : nullptr;
      group && !m_toggle->group()) {
    m_toggle->SetGroup(group);
  }
}

void UIToggleObjects::Start() {
  // Gives the first look without the click sound that OnToggle plays.
  if (m_toggle) ToggleSilent(m_toggle->isOn());
}

void UIToggleObjects::OnDestroy() {
  if (m_toggle) m_toggle->onValueChanged.Remove({this, &UIToggleObjects::OnToggle});
}

void UIToggleObjects::Sync() {
  if (m_toggle) OnToggle(m_toggle->isOn());
}

void UIToggleObjects::OnToggle(bool on) {
  if (!enabled()) return;
  if (const auto audio = GetComponent<Sonavox::SonavoxAudioAssist>()) audio->PlaySound("Click");
  ToggleSilent(on);
}

void UIToggleObjects::ToggleSilent(bool on) {
  if (!enabled()) return;
  for (const Ptr<GameObject>& object : m_activate) {
    if (object) object->SetActive(on);
  }
  for (const Ptr<GameObject>& object : m_deactivate) {
    if (object) object->SetActive(!on);
  }
  for (const Ptr<Graphic>& graphic : coloredGraphics) {
    if (graphic) graphic->SetColor(on ? m_activeColor : m_deactiveColor);
  }
}

}  // namespace zarn::Moxa::UI
