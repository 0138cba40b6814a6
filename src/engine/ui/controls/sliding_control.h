#pragma once

#include "engine/ui/controls/selectable.h"
#include "engine/ui/controls/wired_call.h"

namespace zarn {

// Base of controls whose handle slides along a line: the rectangle that the handle stands in.
class SlidingControl : public Selectable, public IInitPotentialDragHandler, public IDragHandler {
 public:
  enum class Direction { LeftToRight, RightToLeft, BottomToTop, TopToBottom };  // in which the value grows

  SAVED PROPERTY Direction direction() const { return ownDirection; }
  void SetDirection(Direction direction);
  SAVED PROPERTY Ptr<RectTransform> handleRect() const { return handle; }
  void SetHandleRect(Ptr<RectTransform> rect);

  HIDDEN void OnInitPotentialDrag(PointerEvent& event) override { event.useDragThreshold = false; }
  HIDDEN void OnPointerDown(PointerEvent& event) override;
  HIDDEN void OnDrag(PointerEvent& event) override;
  HIDDEN void OnMove(MoveEvent& event) override;
  HIDDEN void OnEnable() override;

 protected:
  virtual void Show() = 0;                  // places the handle
  virtual void SetPortion(float start) = 0;  // the user wants the handle to begin here, from 0 to 1 of the line
  virtual void MoveBy(int steps) = 0;       // a key leads along the line

  int Axis() const { return ownDirection <= Direction::RightToLeft ? 0 : 1; }
  bool IsReversed() const { return ownDirection == Direction::RightToLeft || ownDirection == Direction::TopToBottom; }
  // Stretches a rectangle from one place of the line to another.
  void Stretch(const Ptr<RectTransform>& rect, float from, float to) const;

 private:
  void Follow(const PointerEvent& event);

  Direction ownDirection = Direction::LeftToRight;
  Ptr<RectTransform> handle;
  float grip = 0;  // from the handle's middle to where it was taken
};

}  // namespace zarn
