#include "app/ui/groups/input_action.h"

#include "app/ui/groups/input_group.h"

namespace zarn {

void InputAction::SetInteractable(bool interactable) { m_interactable = interactable; }
void InputAction::SetVisualize(bool visualize) { m_visualize = visualize; }
void InputAction::SetInputTag(const std::string& tag) { m_inputTag = tag; }
void InputAction::SetInputName(const std::string& name) { m_inputName = name; }
void InputAction::SetSortOrder(int32_t order) { m_sortOrder = order; }
void InputAction::SetHighLight(bool highLight) { m_HighLight = highLight; }
Ptr<zarn::InputGroup> InputAction::InputGroup() {
  if (!m_inputGroup) m_inputGroup = GetComponentInParent<zarn::InputGroup>(true);
  return m_inputGroup;
}
void InputAction::NotifyDirty() {}
void InputAction::AddToGroup() {}
bool InputAction::IsAvailable() const { return m_interactable && isActiveAndEnabled(); }
bool InputAction::IsAllowed() { return true; }
void InputAction::OnToggle() {}

void ButtonAction::SetHoldInputTag(const std::string& tag) { m_holdInputTag = tag; }
void ButtonAction::OnButton(bool, bool) {}
void ButtonAction::ResetStatus() {}

void AxisAction::OnAxis(float, bool) {}
void Axis2DAction::OnAxis2D(Vector2, bool) {}

}  // namespace zarn
