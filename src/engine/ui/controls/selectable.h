#pragma once

#include "engine/ui/canvas_group.h"
#include "engine/ui/canvas_item.h"
#include "engine/ui/events/event_handlers.h"

namespace zarn {

class Selectable;

// Where keys and sticks lead from a control.
struct Navigation {
  enum class Mode { None, Horizontal, Vertical, Automatic, Explicit };
  Mode mode = Mode::Automatic;
  bool wrapAround = false;
  // Followed in the explicit mode.
  Ptr<Selectable> selectOnUp, selectOnDown, selectOnLeft, selectOnRight;
};

struct ColorBlock {
  Color normalColor{1, 1, 1, 1};
  Color highlightedColor{0.96f, 0.96f, 0.96f, 1};
  Color pressedColor{0.78f, 0.78f, 0.78f, 1};
  Color selectedColor{0.96f, 0.96f, 0.96f, 1};
  Color disabledColor{0.78f, 0.78f, 0.78f, 0.5f};
  float colorMultiplier = 1;
  float fadeDuration = 0.1f;
};

// Base of the controls: takes part in selection, and shows in colours what goes on.
class Selectable : public Component,
                   public IInteractableListener,
                   public IPointerEnterHandler,
                   public IPointerExitHandler,
                   public IPointerDownHandler,
                   public IPointerUpHandler,
                   public ISelectHandler,
                   public IDeselectHandler,
                   public IMoveHandler {
 public:
  enum class State { Normal, Highlighted, Pressed, Selected, Disabled };

  SAVED PROPERTY bool interactable() const { return isInteractable; }
  void SetInteractable(bool interactable);
  bool IsInteractable() const;  // also by the groups above

  Ptr<CanvasItem> targetGraphic;  // takes the colours; by default the first item of the object
  ColorBlock colors;
  // A press selects the control unless the mode is None.
  Navigation navigation;

  Ptr<Selectable> FindNeighbour(MoveDirection direction) const;
  void Select();

  PROPERTY State state() const;

  HIDDEN void OnPointerEnter(PointerEvent& event) override;
  HIDDEN void OnPointerExit(PointerEvent& event) override;
  HIDDEN void OnPointerDown(PointerEvent& event) override;
  HIDDEN void OnPointerUp(PointerEvent& event) override;
  HIDDEN void OnSelect(UIEvent& event) override;
  HIDDEN void OnDeselect(UIEvent& event) override;
  HIDDEN void OnMove(MoveEvent& event) override;
  HIDDEN void OnInteractableChanged() override { ShowState(false); }

  // A kind that overrides these calls them here too.
  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;
  HIDDEN void OnParentChanged() override { ShowState(false); }

 protected:
  virtual void DoStateTransition(State state, bool instant);
  bool CanWork() const { return isActiveAndEnabled() && IsInteractable(); }

 private:
  void ShowState(bool instant);

  bool isInteractable = true;
  bool isHovered = false;
  bool isPressed = false;
  bool isSelected = false;
  State shown = State::Normal;
};

}  // namespace zarn
