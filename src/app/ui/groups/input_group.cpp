/*
 * Registers input groups with the input manager, orders them and hands buttons and axes to their
 * actions. Enabling starts Register, which waits a frame, finds the group's place below its root
 * and only then registers it, because CompareTo needs that place. Added and removed actions go to
 * pending lists, which RefreshActions merges a frame later into the list that the handlers walk.
 * That list is sorted by channel, which decides who gets a button first and can thereby block the
 * others.
 */
#include "app/ui/groups/input_group.h"

#include <algorithm>

#include "app/input/game_input_manager.h"
#include "app/ui/window/scene_ui.h"
#include "app/ui/window/ui_window_base.h"
#include "engine/core/wait.h"
#include "framework/debug/log_tool.h"

// Which group takes input, and what its actions get of it.
namespace zarn {

using Moxa::Debug::LogTool;

void InputGroupRoot::SetSortOrder(int32_t order) {
  m_sortOrder = order;
  // Reported even if the order stays the same.
  if (const auto input = GameInputManager::Instance()) input->OnInputGroupRootChanged();
}

void InputGroupRoot::PushSortOrder(int32_t order) {
  // Keeps the order in force until now, so nested calls unwind: from 0, pushing 5 and 9 and
  // popping twice gives 5, then 0.
  m_sortOrderStack.push_back(m_sortOrder);
  SetSortOrder(order);
}

void InputGroupRoot::PopSortOrder() {
  if (m_sortOrderStack.empty()) return;
  const int32_t order = m_sortOrderStack.back();
  m_sortOrderStack.pop_back();
  SetSortOrder(order);
}

void InputGroup::OnEnable() {
  // A flag left from before would make Schedule ignore new requests of that kind.
  m_isDirty = {};
  StartCoroutine(Register());
  // Schedule drops requests while the group is inactive, so what was queued in the meantime is
  // asked for again here.
  if (!m_pendingAddInputActions.empty() || !m_pendingRemoveInputActions.empty()) SetActionDirty();
}

void InputGroup::Start() {
  // OnChangeInputGroup and not OnChange, so that m_move also follows the stick while only the
  // status is updated.
  if (m_navigationMove) m_navigationMove->OnChangeInputGroup.Add({this, &InputGroup::OnMove});
  if (m_navigationSubmit) m_navigationSubmit->OnClick.Add({this, &InputGroup::Submit});
}

void InputGroup::OnDisable() {
  if (const auto input = GameInputManager::Instance()) {
    input->UnregisterInputGroup(Self());
    if (const auto pointer = input->VirtualPointer()) pointer->DetachFrom(Self());
  }
  m_move.Reset();
  m_isDirty = {};
}

Routine InputGroup::Register() {
  m_initialized = false;
  co_await WaitNextFrame();
  // The group may have been disabled during the wait.
  if (!enabled()) co_return;
  CollectSelectables();
  StartNavigation();
  // Without a root the group is not registered and m_initialized stays false.
  if (!FindPlace()) co_return;
  if (const auto input = GameInputManager::Instance()) input->RegisterInputGroup(Self());
  m_initialized = true;
}

// Stores the sibling indices on the way from the root down to the group. If it is child 0 of the
// root's child 2, the loop collects 0, 2 and the reversal makes it 2, 0. A group on the root's own
// object gets an empty list.
bool InputGroup::FindPlace() {
  m_hierarchyIndices.clear();
  m_inputGroupRoot = GetComponentInParent<InputGroupRoot>(true);
  if (!m_inputGroupRoot) {
    LogTool::LogError("Input", "No InputGroupRoot was provided for InputGroup [" + name() + "]");
    return false;
  }
  for (Ptr<Transform> at = &transform(); at != &m_inputGroupRoot->transform(); at = at->parent()) {
    m_hierarchyIndices.push_back(at->siblingIndex());
  }
  std::ranges::reverse(m_hierarchyIndices);
  return true;
}

// Compares the orders of the roots first, a missing root counting as 0, then the paths index by
// index: {1} comes before {1, 0}, a parent before its child, and both before {2}. The other group
// must be an InputGroup too, or the cast throws.
int32_t InputGroup::CompareTo(const IInputGroup& other) const {
  const auto& group = dynamic_cast<const InputGroup&>(other);
  const auto orderOf = [](const InputGroup& one) { return one.m_inputGroupRoot ? one.m_inputGroupRoot->SortOrder() : 0; };
  if (orderOf(*this) != orderOf(group)) return orderOf(*this) < orderOf(group) ? -1 : 1;
  const auto order = m_hierarchyIndices <=> group.m_hierarchyIndices;
  return order < 0 ? -1 : order > 0 ? 1 : 0;
}

// Settled at the first call and then kept: the group's own setting goes first, then the window
// above, then the scene, else false. A later change of pointerSupport has no effect on a stored
// answer.
bool InputGroup::UsePointer() {
  if (usePointer) return *usePointer;
  if (pointerSupport != PointerSupport::FromUI) usePointer = pointerSupport == PointerSupport::Enabled;
  else if (const auto window = GetComponentInParent<Moxa::UI::UIWindowBase>(true)) usePointer = window->Config().UsePointer;
  else if (const auto scene = GetComponentInParent<Moxa::UI::SceneUI>(true)) usePointer = scene->usePointer;
  else usePointer = false;
  return *usePointer;
}

void InputGroup::Schedule(Refresh what) {
  // Further requests of the same kind in the meantime share the coroutine that is already waiting.
  if (!isActiveAndEnabled() || m_isDirty[what]) return;
  m_isDirty[what] = true;
  StartCoroutine(RefreshLater(what));
}

Routine InputGroup::RefreshLater(Refresh what) {
  co_await WaitNextFrame();
  // Cleared before the work, so a change made during it is scheduled for another frame and not
  // lost.
  m_isDirty[what] = false;
  // Stands before the check for activity, so the pending lists are merged even if the group has
  // just become inactive.
  if (what == Actions) RefreshActions();
  if (!isActiveAndEnabled()) co_return;
  if (what == Selection) UpdateNavigation();
  if (what == Selectables) CollectSelectables();
}

void InputGroup::SetActionDirty() { Schedule(Actions); }
void InputGroup::SetNavigationDirty() { Schedule(Selection); }
void InputGroup::SetSelectableDirty() { Schedule(Selectables); }

void InputGroup::AddInputAction(Ptr<InputAction> action) {
  // Adding takes back a removal that is still pending; an action in the list then simply stays
  // there.
  m_pendingRemoveInputActions.Remove(action);
  if (m_inputActionList.Contains(action) || m_pendingAddInputActions.Contains(action)) return;
  m_pendingAddInputActions.push_back(action);
  SetActionDirty();
}

void InputGroup::RemoveInputAction(Ptr<InputAction> action) {
  // An action that is still pending can go at once. One in the list waits for RefreshActions, so
  // that a handler walking by index doesn't skip its neighbour.
  m_pendingAddInputActions.Remove(action);
  if (!m_inputActionList.Contains(action) || m_pendingRemoveInputActions.Contains(action)) return;
  m_pendingRemoveInputActions.push_back(action);
  SetActionDirty();
}

void InputGroup::RefreshActions() {
  m_inputActionList.insert(m_inputActionList.end(), m_pendingAddInputActions.begin(), m_pendingAddInputActions.end());
  // Empty pointers have to go before the sort, which reads the channel of each action.
  std::erase_if(m_inputActionList,
                [&](const Ptr<InputAction>& action) { return !action || m_pendingRemoveInputActions.Contains(action); });
  m_pendingAddInputActions.clear();
  m_pendingRemoveInputActions.clear();
  // Stable, so actions of one channel keep the order in which they were added.
  std::ranges::stable_sort(m_inputActionList, {}, [](const Ptr<InputAction>& action) { return action->Channel(); });
  if (!isActiveAndEnabled()) return;
  if (const auto input = GameInputManager::Instance()) input->OnInputGroupChanged();
}

// One held action is enough to refuse. If it allows only Channel5, Channel5 passes (32 & 32) and
// Channel6 doesn't (32 & 64 is 0). Held actions that are unavailable don't count.
bool InputGroup::IsActionAllowed(Ptr<InputAction> action) const {
  const auto channel = static_cast<int32_t>(action->Channel());
  return std::ranges::none_of(m_inputActionList, [&](const Ptr<InputAction>& held) {
    return held && held->IsActuated() && held->IsAvailable() && (static_cast<int32_t>(held->AllowChannels()) & channel) == 0;
  });
}

void InputGroup::HandleButtonAction(int32_t playerId, int32_t actionId, bool isPressed, bool updateStatusOnly) {
  const Ptr<InputGroup> self(this);  // an action may end it
  // Does not stop at the first match, but a press is stored at once, and later actions ask
  // IsActionAllowed. An action of Channel0 that allows only Channel0 thus keeps the same button
  // from one of Channel5.
  for (size_t i = 0; self && i < m_inputActionList.size(); ++i) {
    const Ptr<InputAction> action = m_inputActionList[i];
    if (!action) continue;
    if (action->PlayerSource() != PlayerSource::AnyPlayer && static_cast<int32_t>(action->PlayerSource()) != playerId)
      continue;
    const Ptr<ButtonAction> button = dynamic_cast<ButtonAction*>(action.Get());
    if (!button || !button->CheckActionMatch(actionId)) continue;
    Guarded([&] { button->OnButton(isPressed, updateStatusOnly); });
  }
}

// Passes on values at rest too: an id missing from the maps counts as 0, which is how an action
// learns that its stick was let go.
void InputGroup::HandleAxisAction(const OrderedMap<int32_t, float>& player1, const OrderedMap<int32_t, float>& player2,
                                  bool updateStatusOnly) {
  const auto valueIn = [](const OrderedMap<int32_t, float>& values, int32_t id) {
    const auto found = values.find(id);
    return found == values.end() ? 0 : found->second;
  };
  const auto value = [&](PlayerSource source, int32_t id) {
    // For AnyPlayer both players are added up: 0.5 and 0.25 give 0.75, while 1 and -1 cancel out.
    return (source == PlayerSource::Player2 ? 0 : valueIn(player1, id)) +
           (source == PlayerSource::Player1 ? 0 : valueIn(player2, id));
  };
  const Ptr<InputGroup> self(this);
  for (size_t i = 0; self && i < m_inputActionList.size(); ++i) {
    const Ptr<InputAction> action = m_inputActionList[i];
    if (!action || action->PlayerSource() == PlayerSource::System) continue;
    const PlayerSource source = action->PlayerSource();
    if (const Ptr<AxisAction> axis = dynamic_cast<AxisAction*>(action.Get())) {
      Guarded([&] { axis->OnAxis(value(source, axis->ActionId()), updateStatusOnly); });
    } else if (const Ptr<Axis2DAction> stick = dynamic_cast<Axis2DAction*>(action.Get())) {
      Guarded([&] {
        stick->OnAxis2D({value(source, stick->XAxisActionId()), value(source, stick->YAxisActionId())}, updateStatusOnly);
      });
    }
  }
}

void InputGroup::ResetActionStatus() {
  // Cleared by hand, because the reset of the stick's action raises no event that would reach
  // OnMove.
  m_move.direction = {};
  // Walks a copy, so changes to the list meanwhile don't disturb the loop.
  for (const Ptr<InputAction>& action : List<Ptr<InputAction>>(m_inputActionList)) {
    if (action) action->ResetStatus();
  }
}

}  // namespace zarn
