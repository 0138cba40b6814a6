#pragma once

#include "engine/core/pointers.h"
#include "engine/gfx/camera.h"
#include "engine/scene/game_object.h"

namespace zarn {

class CanvasItem;

// What happens to an object of the user interface. Handlers get it, and may pass it on to other objects or keep
// it in a Ref.
class UIEvent : public Object {};

enum class PointerButton { Left, Right, Middle };  // a finger counts as the left one

// Where a pointer meets an object.
struct PointerHit {
  Ptr<GameObject> gameObject;
  Ptr<Camera> camera;  // through which it was hit; null on an overlay
  Vector3 world;
  explicit operator bool() const { return static_cast<bool>(gameObject); }
};

// One of these accompanies a pointer's button from press to release, and the pointer's way between them. A
// fresh one has nothing in it.
class PointerEvent : public UIEvent {
 public:
  int id = -1;  // fingers count from 0
  PointerButton button = PointerButton::Left;
  Vector2 position;     // in pixels from the lower left, like all of these
  Vector2 delta;        // since the event before
  Vector2 pressPosition;
  Vector2 scrollDelta;  // of a wheel; up and right are positive
  bool dragging = false;

  PointerHit currentHit;
  PointerHit pressHit;
  PROPERTY Ptr<Camera> enterCamera() const { return currentHit.camera; }
  PROPERTY Ptr<Camera> pressCamera() const { return pressHit.camera; }

  // Who gets what follows. A handler that sets one to null keeps it from happening.
  Ptr<GameObject> pressTarget;  // up
  Ptr<GameObject> clickTarget;  // click, if the pointer is over it then
  Ptr<GameObject> dragTarget;   // the events of a drag
  bool useDragThreshold = true; // false: the first move begins the drag
};

enum class MoveDirection { Left, Up, Right, Down, None };

// A key or stick that leads from one control to the next.
class MoveEvent : public UIEvent {
 public:
  MoveEvent() = default;
  explicit MoveEvent(MoveDirection direction) : direction(direction) {}
  MoveDirection direction = MoveDirection::Left;
};

}  // namespace zarn
