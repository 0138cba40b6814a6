/*
 * Switches a value on and off and, through a group, keeps other toggles in step. Set is the one
 * way to a new value: it asks the group whether switching off is allowed, stores the value, has
 * the group switch the others off, then fades the graphic and notifies. A toggle belongs to its
 * group's members only while enabled, and a disabled one changes without asking.
 */
#include "engine/ui/controls/toggle.h"

#include <algorithm>
#include <utility>

namespace zarn {

void Toggle::Set(bool on, bool notify) {
  if (on == isSetOn) return;
  const Ptr<ToggleGroup> group = isActiveAndEnabled() ? ownGroup : nullptr;
  if (!on && group && !group->MayGoOff(*this)) return;
  isSetOn = on;
  // Comes after the value is stored: the others ask MayGoOff, which may let them go only because
  // this one is already on.
  if (on && group) group->SwitchOthersOff(*this, notify);
  ShowGraphic(false);
  if (notify) RaiseWired(wiredValueChanged, onValueChanged, on);
}

void Toggle::Flip() {
  if (CanWork()) SetIsOn(!isSetOn);
}
void Toggle::OnPointerClick(PointerEvent& event) {
  if (event.button == PointerButton::Left) Flip();
}
void Toggle::OnSubmit(UIEvent&) { Flip(); }

void Toggle::ShowGraphic(bool instant) {
  if (graphic) graphic->CrossFadeAlpha(isSetOn ? 1 : 0, instant ? 0 : colors.fadeDuration);
}

void Toggle::SetGroup(Ptr<ToggleGroup> group) {
  if (ownGroup) ownGroup->Remove(*this);
  ownGroup = group;
  if (ownGroup && isActiveAndEnabled()) ownGroup->Add(*this);
}

void Toggle::OnEnable() {
  Selectable::OnEnable();
  ShowGraphic(true);
  if (ownGroup) ownGroup->Add(*this);
}

void Toggle::OnDisable() {
  if (ownGroup) ownGroup->Remove(*this);
  Selectable::OnDisable();
}

List<Ptr<Toggle>> ToggleGroup::toggles() const { return members; }

Ptr<Toggle> ToggleGroup::activeToggle() const {
  for (const Ptr<Toggle>& toggle : members)
    if (toggle && toggle->isOn()) return toggle;
  return nullptr;
}

void ToggleGroup::Add(Toggle& toggle) {
  if (!members.Contains(&toggle)) members.push_back(&toggle);
  // A toggle that arrives switched on wins over the one that was on.
  if (toggle.isOn()) SwitchOthersOff(toggle, true);
}

void ToggleGroup::Remove(Toggle& toggle) { members.Remove(&toggle); }

bool ToggleGroup::MayGoOff(const Toggle& toggle) const {
  return allowSwitchOff || std::any_of(members.begin(), members.end(),
                                       [&](const Ptr<Toggle>& other) { return other && other != &toggle && other->isOn(); });
}

void ToggleGroup::SwitchOthersOff(const Toggle& toggle, bool notify) {
  // A copy, since handlers called in the loop may enable or disable toggles and so change the
  // members.
  const List<Ptr<Toggle>> others = members;
  for (const Ptr<Toggle>& other : others) {
    if (!other || other == &toggle) continue;
    if (notify) other->SetIsOn(false);
    else other->SetIsOnWithoutNotify(false);
  }
}

void ToggleGroup::SetAllTogglesOff(bool sendCallback) {
  // Lifted for the loop, or the last toggle that is on would refuse; the old setting comes back
  // after it.
  const bool before = std::exchange(allowSwitchOff, true);
  const List<Ptr<Toggle>> all = members;
  for (const Ptr<Toggle>& toggle : all) {
    if (!toggle) continue;
    if (sendCallback) toggle->SetIsOn(false);
    else toggle->SetIsOnWithoutNotify(false);
  }
  allowSwitchOff = before;
}

}  // namespace zarn
