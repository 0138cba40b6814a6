#pragma once

#include "app/input/input_parts.h"
#include "app/ui/groups/input_action.h"
#include "engine/ui/controls/selectable.h"

namespace zarn {

enum class PointerSupport : int32_t { FromUI = 0, Enabled = 1, Disabled = 2 };  // FromUI: as the window says

// Groups below it are sorted by its order first; the last one takes the input.
class InputGroupRoot : public Component {
 public:
  int32_t m_sortOrder = 0;

  PROPERTY int32_t SortOrder() const { return m_sortOrder; }
  void PushSortOrder(int32_t order);
  void PopSortOrder();

 private:
  List<int32_t> m_sortOrderStack;
};

// Makes a piece of the interface take input: passes it to the actions below, and leads the selection from control to
// control.
class InputGroup : public Component, public IInputGroup {
 public:
  Ptr<Axis2DAction> m_navigationMove;
  Ptr<ButtonAction> m_navigationSubmit;
  bool m_needDefaultSelect = true;
  Ptr<Selectable> m_defaultSelectable;
  float m_directionOrDistance = 0.5f;  // what counts more for the next control
  PointerSupport pointerSupport = PointerSupport::FromUI;

  Event<> OnSelectableChanged;
  PROPERTY Ptr<Selectable> DefaultSelectable() const { return m_defaultSelectable; }
  void SetDefaultSelectable(Ptr<Selectable> selectable) { m_defaultSelectable = selectable; }
  PROPERTY Ptr<Selectable> CurrentSelectable() const { return currentSelectable; }
  void SetCurrentSelectable(Ptr<Selectable> selectable) { currentSelectable = selectable; }  // nobody is told
  void SetCurrentSelectable(Ptr<Selectable> selectable, bool enableSnap, bool force);
  PROPERTY const List<Ptr<InputAction>>& InputActionList() const { return m_inputActionList; }
  PROPERTY Ptr<Axis2DAction> NavigationMove() const { return m_navigationMove; }
  PROPERTY Ptr<ButtonAction> NavigationSubmit() const { return m_navigationSubmit; }
  PROPERTY bool UsePointer();

  void AddInputAction(Ptr<InputAction> action);
  void RemoveInputAction(Ptr<InputAction> action);
  void SetActionDirty();
  bool IsActionAllowed(Ptr<InputAction> action) const;
  void SetNavigationDirty();
  void SetSelectableDirty();
  void SetDirectionOrDistance(float weight);

  void HandleButtonAction(int32_t playerId, int32_t actionId, bool isPressed, bool updateStatusOnly) override;
  HIDDEN void HandleAxisAction(const OrderedMap<int32_t, float>& player1, const OrderedMap<int32_t, float>& player2,
                               bool updateStatusOnly) override;
  void ProcessNavigation(bool updateStatusOnly) override;
  void ResetActionStatus() override;
  int32_t CompareTo(const IInputGroup& other) const override;

 private:
  List<Ptr<InputAction>> m_inputActionList;
  Ptr<Selectable> currentSelectable;
};

// What keys and sticks do at an element; taken over from its control.
class NavigationConfig : public Component {
 public:
  zarn::Navigation m_navigation;

  PROPERTY const zarn::Navigation& Navigation() const { return m_navigation; }
  void SetNavigation(const zarn::Navigation& navigation) { m_navigation = navigation; }
};

// Keeps everything below it out of the way of keys and sticks.
class NavigationBlocker : public Component {};

}  // namespace zarn
