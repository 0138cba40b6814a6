#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/event.h"
#include "engine/ui/events/event_handlers.h"

namespace zarn {

// Turns what pointers, keys and sticks do into events of the objects under them.
//
// Whoever reads the devices reports each change when it happens; all of them are worked off in their order,
// once in a frame, so that a tap that began and ended between two frames still is one.
class EventSystem : public Object {
 public:
  EventSystem();
  ~EventSystem() override;

  static Ptr<EventSystem> Current();  // null when there is no user interface

  static constexpr int mousePointer = -2;

  // Reports. Positions are pixels from the lower left.
  void MovePointer(int id, Vector2 position);
  void PressPointer(int id, Vector2 position, PointerButton button = PointerButton::Left);
  void ReleasePointer(int id, Vector2 position, PointerButton button = PointerButton::Left);
  void ScrollPointer(int id, Vector2 position, Vector2 delta);
  void RemovePointer(int id);   // a finger that was lifted, a mouse that left the window
  void Navigate(MoveDirection direction);
  void Submit();
  void EnterText(std::string text);  // typed characters; "\b" takes one back, "\n" ends

  // For an object that has changed, or has come under fingers: in the next frame those that are down, and that nothing
  // else holds, press it where they had gone down, and drag it from there.
  void AskForFingers(Ptr<GameObject> object) { asking.push_back(object); }

  float dragThreshold = 10;  // pixels
  // While closed, nothing new can be pressed, scrolled, moved to or submitted. What is held is released as usual.
  bool isOpen = true;
  // A finger or the left button has gone down, wherever that was.
  Event<Vector2> Pressed;

  // The object that keys and sticks act on.
  PROPERTY Ptr<GameObject> selected() const { return selectedObject; }
  void SetSelected(Ptr<GameObject> object) { Select(object, nullptr); }
  void Select(Ptr<GameObject> object, UIEvent* cause);  // both may be null; the cause stands on the heap

  // Everything at the event's position, the topmost first.
  std::vector<PointerHit> RaycastAll(const PointerEvent& event) const;
  // Whether a pointer is over something of the user interface.
  bool IsPointerOverObject(int id = mousePointer) const;

  // Gives an event to every enabled handler of its kind on the object, if that is active; false when there is none.
  static bool Execute(Ptr<GameObject> object, UIEventKind kind, UIEvent& event);
  // The same on the nearest object with such a handler, going upwards. Returns it, or null.
  static Ptr<GameObject> ExecuteUpwards(Ptr<GameObject> from, UIEventKind kind, UIEvent& event);
  static Ptr<GameObject> FindHandler(Ptr<GameObject> from, UIEventKind kind);

  HIDDEN void Process();

 private:
  struct Report;
  struct Pointer;

  Pointer* Find(int id) const;
  void Take(const Report& report);
  void TakePointer(const Report& report);
  void TakeKey(const Report& report);
  void MoveTo(Pointer& pointer, Vector2 position);
  void UpdateHover(Pointer& pointer);
  void Hover(Pointer& pointer, Ptr<GameObject> target);
  void Press(Pointer& pointer, PointerButton button);
  void Release(Pointer& pointer, PointerButton button);
  void Drag(PointerEvent& event);
  void GiveFingers(const Ptr<GameObject>& object);
  void Remove(int id);
  PointerHit FindTopmost(Vector2 point) const;
  static PointerHit FindHit(Vector2 point, const Ptr<GameObject>& object);
  void SendText(const std::string& text);

  std::vector<Report> reports;
  std::vector<std::unique_ptr<Pointer>> pointers;
  std::vector<Ptr<GameObject>> asking;  // for fingers
  Ptr<GameObject> selectedObject;
  bool isSelecting = false;
  bool isSelectionWaiting = false;  // somebody asked for another one while it was changing
  Ptr<GameObject> nextSelected;
};

}  // namespace zarn
