#pragma once

#include "engine/ui/events/pointer_event.h"

// A component takes part in events by deriving from the handlers of their kinds.
namespace zarn {

enum class UIEventKind {
  Enter,
  Exit,
  Move,
  Down,
  Up,
  Click,
  InitPotentialDrag,
  BeginDrag,
  Drag,
  EndDrag,
  Scroll,
  Select,
  Deselect,
  NavMove,
  Submit,
};

struct IPointerEnterHandler {
  virtual void OnPointerEnter(PointerEvent& event) = 0;
};
struct IPointerExitHandler {
  virtual void OnPointerExit(PointerEvent& event) = 0;
};
struct IPointerMoveHandler {
  virtual void OnPointerMove(PointerEvent& event) = 0;
};
struct IPointerDownHandler {
  virtual void OnPointerDown(PointerEvent& event) = 0;
};
struct IPointerUpHandler {
  virtual void OnPointerUp(PointerEvent& event) = 0;
};
struct IPointerClickHandler {
  virtual void OnPointerClick(PointerEvent& event) = 0;
};
struct IInitPotentialDragHandler {
  virtual void OnInitPotentialDrag(PointerEvent& event) = 0;
};  // at the press
struct IBeginDragHandler {
  virtual void OnBeginDrag(PointerEvent& event) = 0;
};
struct IDragHandler {
  virtual void OnDrag(PointerEvent& event) = 0;
};  // only who has this one is dragged
struct IEndDragHandler {
  virtual void OnEndDrag(PointerEvent& event) = 0;
};
struct IScrollHandler {
  virtual void OnScroll(PointerEvent& event) = 0;
};
struct ISelectHandler {
  virtual void OnSelect(UIEvent& event) = 0;
};
struct IDeselectHandler {
  virtual void OnDeselect(UIEvent& event) = 0;
};
struct IMoveHandler {
  virtual void OnMove(MoveEvent& event) = 0;
};
struct ISubmitHandler {
  virtual void OnSubmit(UIEvent& event) = 0;
};
// Typed text while its object is selected.
struct ITextHandler {
  virtual void OnText(const std::string& text) = 0;
};

// A component that takes parts of its object, and of everything below it, out of the reach of pointers.
struct IRaycastFilter {
  virtual bool IsRaycastLocationValid(Vector2 screenPoint, Ptr<Camera> camera) const = 0;
};

}  // namespace zarn
