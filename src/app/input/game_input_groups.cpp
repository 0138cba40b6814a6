/*
 * Keeps the groups sorted, the last one that isn't null being the current one, which gets
 * navigation, buttons and axes. When a group registers or the order changes, the former current
 * group is noted before sorting and reset if it lost its place. OnInputGroupChanged then tells the
 * instruction bar and the virtual pointer. Presses that find no group are kept for one more try.
 */
#include <algorithm>

#include "app/input/game_input_manager.h"
#include "framework/native/criteria.h"

// Input for the interface: of all groups that want it, one gets it.
namespace zarn {
namespace {

// What was held when another group took over isn't held any more.
void LetGo(const Ptr<IInputGroup>& old, const Ptr<IInputGroup>& current) {
  if (old && old != current) old->ResetActionStatus();
}

}  // namespace

void GameInputManager::RegisterInputGroup(Ptr<IInputGroup> group) {
  if (m_inputGroupList.Contains(group)) return;
  // Read before the list changes, or there would be nothing to compare the new current group with.
  const Ptr<IInputGroup> old = CurInputGroup();
  m_inputGroupList.push_back(group);
  SortInputGroups();
  LetGo(old, CurInputGroup());
  OnInputGroupChanged();
}

void GameInputManager::UnregisterInputGroup(Ptr<IInputGroup> group) {
  // Removing one leaves the others in order, so nothing is sorted.
  if (m_inputGroupList.Remove(group)) OnInputGroupChanged();
}

void GameInputManager::OnInputGroupRootChanged() {
  const Ptr<IInputGroup> old = CurInputGroup();
  SortInputGroups();
  LetGo(old, CurInputGroup());
  OnInputGroupChanged();
}

void GameInputManager::SortInputGroups() {
  // Null groups must go first, as the comparison dereferences both sides. The sort is stable, so
  // of equal groups the one registered last stays last and is the current one.
  std::erase_if(m_inputGroupList, [](const Ptr<IInputGroup>& one) { return !one; });
  std::ranges::stable_sort(m_inputGroupList,
                           [](const Ptr<IInputGroup>& a, const Ptr<IInputGroup>& b) { return a->CompareTo(*b) < 0; });
}

void GameInputManager::OnInputGroupChanged() {
  const Ptr<IInputGroup> current = CurInputGroup();
  if (m_instruction) m_instruction->UpdateInputGroup(current);
  if (!current) return;
  if (const Ptr<IVirtualPointer> pointer = VirtualPointer()) pointer->AttachTo(current);
}

Ptr<IInputGroup> GameInputManager::CurInputGroup() const {
  // Goes from the end and skips groups that became null since the last sort.
  for (size_t i = m_inputGroupList.size(); i-- > 0;) {
    if (m_inputGroupList[i]) return m_inputGroupList[i];
  }
  return nullptr;
}

void GameInputManager::ProcessNavigation() {
  if (const auto group = CurInputGroup()) group->ProcessNavigation(UIActionLock());
}

void GameInputManager::ResolveUIButton(int32_t playerId, int32_t actionId, bool pressed) {
  if (const auto group = CurInputGroup()) return group->HandleButtonAction(playerId, actionId, pressed, UIActionLock());
  // Only presses are kept; a release without a group has nothing to end.
  if (pressed) m_earlyPresses.emplace_back(playerId, actionId);
}

// A window can be seen one frame before its group takes input.
void GameInputManager::RepeatEarlyPresses() {
  // Emptied before the check, so a press that finds no group this time either is dropped and can't
  // surface much later.
  const auto presses = std::exchange(m_earlyPresses, {});
  if (!CurInputGroup()) return;
  for (const auto& [playerId, actionId] : presses) ResolveUIButton(playerId, actionId, true);
}

void GameInputManager::ResolveUIAxis(const OrderedMap<int32_t, float>& player1, const OrderedMap<int32_t, float>& player2) {
  if (const auto group = CurInputGroup()) group->HandleAxisAction(player1, player2, UIActionLock());
}

void GameInputManager::RegisterInstructionWindow(Ptr<IInstructions> bar) {
  m_instruction = bar;
  if (!bar) return;
  // The bar may arrive after the groups, so it is given the current one at once.
  bar->UpdateInputGroup(CurInputGroup());
  bar->SetVisible(!Moxa::Criteria::UseMobileUI);
}

void GameInputManager::SetInstructionsVisible(bool isVisible) {
  if (m_instruction) m_instruction->SetVisible(isVisible);
}

Ptr<IVirtualPointer> GameInputManager::VirtualPointer() {
  // Made on first use. Until there is a prefab and this component is active, callers get null and
  // have to check for it.
  if (virtualPointer || !virtualPointerPrefab || !isActiveAndEnabled()) return virtualPointer;
  const Ptr<GameObject> made = Instantiate(virtualPointerPrefab, virtualPointerRoot);
  made->SetName("VirtualPointer");
  virtualPointer = made->GetComponent<IVirtualPointer>();
  if (virtualPointer) virtualPointer->SetVisible(IsPointerWanted());
  return virtualPointer;
}

}  // namespace zarn
