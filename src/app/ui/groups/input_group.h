#pragma once

#include <array>
#include <optional>

#include "app/input/input_parts.h"
#include "app/ui/groups/input_action.h"
#include "app/ui/groups/stick_repeat.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/layout/layout_group.h"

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
  void SetSortOrder(int32_t order);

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
  // Selects it, or will as soon as the group takes part. `enableSnap` scrolls to it, `force` tells it again.
  void SetCurrentSelectable(Ptr<Selectable> selectable, bool enableSnap, bool force);
  PROPERTY const List<Ptr<InputAction>>& InputActionList() const { return m_inputActionList; }
  PROPERTY Ptr<Axis2DAction> NavigationMove() const { return m_navigationMove; }
  PROPERTY Ptr<ButtonAction> NavigationSubmit() const { return m_navigationSubmit; }
  PROPERTY bool UsePointer();

  void AddInputAction(Ptr<InputAction> action);
  void RemoveInputAction(Ptr<InputAction> action);
  bool IsActionAllowed(Ptr<InputAction> action) const;
  // Each of these has its effect a frame later, once.
  void SetActionDirty();      // other actions can be used
  void SetNavigationDirty();  // the selected control may be gone
  void SetSelectableDirty();  // there are other controls
  void SetDirectionOrDistance(float weight);

  HIDDEN UIEvent& GetBaseEventData() { return *m_baseEventData; }
  HIDDEN MoveEvent& GetAxisEventData(float x, float y, float deadZone);

  void HandleButtonAction(int32_t playerId, int32_t actionId, bool isPressed, bool updateStatusOnly) override;
  HIDDEN void HandleAxisAction(const OrderedMap<int32_t, float>& player1, const OrderedMap<int32_t, float>& player2,
                               bool updateStatusOnly) override;
  void ProcessNavigation(bool updateStatusOnly) override;
  void ResetActionStatus() override;
  int32_t CompareTo(const IInputGroup& other) const override;

  HIDDEN void OnEnable() override;
  HIDDEN void Start() override;
  HIDDEN void OnDisable() override;

 private:
  enum Refresh { Actions, Selection, Selectables, refreshCount };

  Ptr<IInputGroup> Self() { return {this, this}; }
  Routine Register();
  bool FindPlace();
  void Schedule(Refresh what);
  Routine RefreshLater(Refresh what);
  void RefreshActions();
  void UpdateNavigation();
  void CollectSelectables();

  static bool CanBeSelected(const Ptr<Selectable>& selectable);
  void SetSelectable(Ptr<Selectable> selectable, bool enableSnap, bool force);
  Routine SelectLater(Ptr<Selectable> selectable, bool enableSnap, bool force);
  Ptr<Selectable> GetFirstAvailableSelectable() const;
  void StartNavigation();
  void Navigate(Vector2 direction);
  Ptr<Selectable> FindSelectable(Vector2 direction) const;
  void PlayNavigationSound() const;
  void Submit();
  void OnMove(Vector2 direction) { m_move.direction = direction; }

  Ptr<InputGroupRoot> m_inputGroupRoot;
  List<int32_t> m_hierarchyIndices;  // where it stands below the root
  List<Ptr<InputAction>> m_inputActionList;
  List<Ptr<InputAction>> m_pendingAddInputActions, m_pendingRemoveInputActions;
  List<Ptr<Selectable>> m_selectableList;
  List<Ptr<Selectable>> m_pendingDisabledSelectables;  // lost the selection while they were inactive, and don't know it
  StickRepeat m_move;
  Ref<UIEvent> m_baseEventData = MakeRef<UIEvent>();
  Ref<MoveEvent> m_axisEventData = MakeRef<MoveEvent>();
  std::array<bool, refreshCount> m_isDirty{};
  std::optional<bool> usePointer;
  bool m_initialized = false;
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

// Scrolls the view of its object so that the selected element is seen.
class NavigationSnap : public Component {
 public:
  Ptr<LayoutGroup> layoutGroup;  // whose padding is to be seen too
  Vector2 RightTopExtraSpace, LeftBottomExtraSpace;  // added to the element's corners: a margin on the left is negative

  void SnapTo(Ptr<RectTransform> target);
  HIDDEN Ptr<ScrollView> View();

 private:
  Ptr<ScrollView> m_scrollRect;
};

// Makes steps of a stick for what is no control.
class NavigationBind : public Component {
 public:
  Ptr<GameObject> navigation;  // carries an Axis2DAction
  bool useAxisX = false, useAxisY = false;

  Event<float> OnAxisXRaw, OnAxisX, OnAxisYRaw, OnAxisY;  // raw: as far as it is pushed; the others 1 or -1

  HIDDEN void Awake() override;
  HIDDEN void OnDisable() override { m_move.Reset(); }

 private:
  void Update() override;
  void OnMove(Vector2 direction) { m_move.direction = direction; }

  StickRepeat m_move;
};

}  // namespace zarn
