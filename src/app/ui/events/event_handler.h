#pragma once

#include <string>

#include "engine/ui/events/event_handlers.h"

// Components that call back on one kind of event. Bind them with UIExtensions, or place them in templates.
namespace zarn::Moxa::UI {

class EventHandler : public Component {
 public:
  UNSAVED Delegate<void(Ptr<UIEvent>)> Callback;
  std::string PassEventTag;  // with one, everything under the pointer that has a captor of this tag gets the event too

 protected:
  void Handle(UIEvent& event) const { Callback(&event); }
  void HandleAndPass(PointerEvent& event, UIEventKind kind);
  // The same at the end of the object's animation of this id, if it has one.
  void HandleAfter(const std::string& animation, PointerEvent& event, UIEventKind kind);

 private:
  void PassEvent(PointerEvent& event, UIEventKind kind) const;
};

class EventCaptor : public Component {
 public:
  std::string PassEventTag;
};

class PointerDownHandler : public EventHandler, public IPointerDownHandler {
 public:
  HIDDEN void OnPointerDown(PointerEvent& event) override { HandleAfter("press", event, UIEventKind::Down); }
};

class PointerUpHandler : public EventHandler, public IPointerUpHandler {
 public:
  HIDDEN void OnPointerUp(PointerEvent& event) override { HandleAfter("release", event, UIEventKind::Up); }
};

class PointerClickHandler : public EventHandler, public IPointerClickHandler {
 public:
  HIDDEN void OnPointerClick(PointerEvent& event) override { HandleAndPass(event, UIEventKind::Click); }
};

// Only who takes drags is asked about their begin and end.
class BeginDragHandler : public EventHandler, public IBeginDragHandler, public IDragHandler {
 public:
  HIDDEN void OnBeginDrag(PointerEvent& event) override { HandleAndPass(event, UIEventKind::BeginDrag); }
  HIDDEN void OnDrag(PointerEvent&) override {}
};

class DragHandler : public EventHandler, public IDragHandler {
 public:
  HIDDEN void OnDrag(PointerEvent& event) override { HandleAndPass(event, UIEventKind::Drag); }
};

class EndDragHandler : public EventHandler, public IEndDragHandler, public IDragHandler {
 public:
  HIDDEN void OnEndDrag(PointerEvent& event) override { HandleAndPass(event, UIEventKind::EndDrag); }
  HIDDEN void OnDrag(PointerEvent&) override {}
};

class PointerEnterHandler : public EventHandler, public IPointerEnterHandler {
 public:
  HIDDEN void OnPointerEnter(PointerEvent& event) override { Handle(event); }
};

class PointerExitHandler : public EventHandler, public IPointerExitHandler {
 public:
  HIDDEN void OnPointerExit(PointerEvent& event) override { Handle(event); }
};

class SelectHandler : public EventHandler, public ISelectHandler {
 public:
  HIDDEN void OnSelect(UIEvent& event) override { Handle(event); }
};

class DeselectHandler : public EventHandler, public IDeselectHandler {
 public:
  HIDDEN void OnDeselect(UIEvent& event) override { Handle(event); }
};

// Calls back on keys and sticks that confirm, and on a click that began when its object was selected already.
class PointerSubmitHandler : public EventHandler,
                             public IPointerDownHandler,
                             public ISelectHandler,
                             public IDeselectHandler,
                             public IPointerClickHandler,
                             public ISubmitHandler {
 public:
  HIDDEN void OnPointerDown(PointerEvent&) override { wasSelected = selected; }
  HIDDEN void OnSelect(UIEvent&) override { selected = true; }
  HIDDEN void OnDeselect(UIEvent&) override { selected = false; }
  HIDDEN void OnPointerClick(PointerEvent& event) override;
  HIDDEN void OnSubmit(UIEvent& event) override { Handle(event); }

 private:
  bool wasSelected = false, selected = false;
};

}  // namespace zarn::Moxa::UI
