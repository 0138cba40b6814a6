#include "app/ui/groups/input_group.h"

namespace zarn {

void InputGroupRoot::PushSortOrder(int32_t) {}
void InputGroupRoot::PopSortOrder() {}

void InputGroup::SetCurrentSelectable(Ptr<Selectable> selectable, bool, bool) { SetCurrentSelectable(selectable); }
bool InputGroup::UsePointer() { return false; }
void InputGroup::AddInputAction(Ptr<InputAction>) {}
void InputGroup::RemoveInputAction(Ptr<InputAction>) {}
void InputGroup::SetActionDirty() {}
bool InputGroup::IsActionAllowed(Ptr<InputAction>) const { return true; }
void InputGroup::SetNavigationDirty() {}
void InputGroup::SetSelectableDirty() {}
void InputGroup::SetDirectionOrDistance(float) {}
void InputGroup::HandleButtonAction(int32_t, int32_t, bool, bool) {}
void InputGroup::HandleAxisAction(const OrderedMap<int32_t, float>&, const OrderedMap<int32_t, float>&, bool) {}
void InputGroup::ProcessNavigation(bool) {}
void InputGroup::ResetActionStatus() {}
int32_t InputGroup::CompareTo(const IInputGroup&) const { return 0; }

}  // namespace zarn
