/*
 * Connects elements with the input group above them: monitors tell the group that its elements or
 * its navigation changed, the handler turns selecting and deselecting into events, and the pointer
 * components move the group's selection.
 */
#include "app/ui/groups/selection_helpers.h"

namespace zarn {

void SelectableCreatedMonitor::MarkDirty() const {
  if (const auto group = GetComponentInParent<InputGroup>(true)) group->SetSelectableDirty();
}

void SelectableToggledMonitor::MarkDirty() const {
  if (const auto group = GetComponentInParent<InputGroup>(true)) group->SetNavigationDirty();
}

void SelectionChangeHandler::OnSelect(UIEvent&) {
  OnSelectEvent.Raise();
  OnSelectionChanged.Raise(true);
}

void SelectionChangeHandler::OnDeselect(UIEvent&) {
  OnDeselectEvent.Raise();
  OnSelectionChanged.Raise(false);
}

Ptr<zarn::Selectable> SelectByPointer::Selectable() {
  if (!m_selectable) m_selectable = GetComponent<zarn::Selectable>();
  return m_selectable;
}

void SelectByPointer::Select() {
  const auto selectable = Selectable();
  // An element without a NavigationConfig beside it leaves the group's selection as it is.
  if (!selectable || !selectable->interactable() || !GetComponent<NavigationConfig>()) return;
  if (const auto group = GetComponentInParent<InputGroup>(true)) group->SetCurrentSelectable(selectable, true, false);
}

}  // namespace zarn
