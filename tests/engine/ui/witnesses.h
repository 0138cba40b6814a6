/*
 * Components that tests put on objects to see or steer what the engine does with them. Some write
 * a note in the bench for each call and then run a reaction that the test may set; others answer
 * layout or raycast questions with fixed values. They keep no link to each other, so several can
 * sit on one object.
 */
#pragma once

#include <functional>
#include <string>

#include "engine/ui/canvas_item.h"
#include "engine/ui/events/event_system.h"
#include "engine/ui/layout/layout.h"

namespace zarn {

// Notes each event that reaches it as "Box.Down".
class EventWitness : public Component,
                     public IPointerEnterHandler,
                     public IPointerExitHandler,
                     public IPointerDownHandler,
                     public IPointerUpHandler,
                     public IPointerClickHandler,
                     public ISelectHandler,
                     public IDeselectHandler,
                     public ISubmitHandler,
                     public IScrollHandler {
 public:
  // Called after the note, with the bare event name such as "Down". May stay empty.
  HIDDEN std::function<void(std::string_view event)> reaction;

  void OnPointerEnter(PointerEvent&) override { Met("Enter"); }
  void OnPointerExit(PointerEvent&) override { Met("Exit"); }
  void OnPointerDown(PointerEvent&) override { Met("Down"); }
  void OnPointerUp(PointerEvent&) override { Met("Up"); }
  void OnPointerClick(PointerEvent&) override { Met("Click"); }
  void OnSelect(UIEvent&) override { Met("Select"); }
  void OnDeselect(UIEvent&) override { Met("Deselect"); }
  void OnSubmit(UIEvent&) override { Met("Submit"); }
  void OnScroll(PointerEvent&) override { Met("Scroll"); }

 private:
  // All handlers end here, so the notes have one form and a test needs only one reaction for all
  // events.
  void Met(std::string_view event);
};

// Notes the stages of a drag as "Box.Begin". It is apart from EventWitness, which handles no drag
// events, so a test chooses whether an object takes part in drags.
class DragWitness : public Component,
                    public IInitPotentialDragHandler,
                    public IBeginDragHandler,
                    public IDragHandler,
                    public IEndDragHandler {
 public:
  HIDDEN std::function<void(std::string_view event)> reaction;

  void OnInitPotentialDrag(PointerEvent&) override { Met("Init"); }
  void OnBeginDrag(PointerEvent&) override { Met("Begin"); }
  void OnDrag(PointerEvent&) override { Met("Drag"); }
  void OnEndDrag(PointerEvent&) override { Met("End"); }

 private:
  void Met(std::string_view event);
};

// Notes new sizes as "Box:40x20".
class SizeWitness : public Component {
 public:
  // Takes no arguments: a reaction that needs the new size reads it from the rect, which has
  // already changed.
  HIDDEN std::function<void()> reaction;
  HIDDEN void OnSizeChanged() override;
};

// Pointers reach only the left half of the screen.
class LeftHalfFilter : public Component, public IRaycastFilter {
 public:
  // 640 is half of UIBench's default width of 1280; on another screen the border does not move
  // along. A point at exactly 640 is refused.
  bool IsRaycastLocationValid(Vector2 point, Ptr<Camera>) const override { return point.x < 640; }
};

// Wants some room, and counts how often it is asked to compute that.
class Wish : public Component, public ILayoutElement {
 public:
  // x is for the width and y for the height. Tests overwrite the -1 in those that matter to them.
  Vector2 min{-1, -1}, preferred{-1, -1}, flexible{-1, -1};
  int priority = 0;
  int calculations = 0;

  // Only the horizontal pass is counted, so one rebuild does not count twice.
  void CalculateLayoutInputHorizontal() override { ++calculations; }
  float MinSize(int axis) const override { return Along(min, axis); }
  float PreferredSize(int axis) const override { return Along(preferred, axis); }
  float FlexibleSize(int axis) const override { return Along(flexible, axis); }
  int LayoutPriority() const override { return priority; }
};

// Answers the preferred size of the others as its minimum.
class PreferredIsMinimum : public Component, public ILayoutElement {
 public:
  // Asks the layout anew on each call and stores nothing, so it follows the other elements when
  // they change.
  float MinSize(int axis) const override { return Layout::PreferredAlone(*RectOf(*this), axis); }
};

// Makes its object wider and asks for another rebuild each time its width is computed.
class Restless : public Component, public ILayoutElement, public ILayoutSelfController {
 public:
  // Tells a test how many rounds the layout went through before it stopped.
  int turns = 0;
  void CalculateLayoutInputHorizontal() override;
  // Nothing to do here, as the width is already written while it is being computed.
  void SetLayoutHorizontal() override {}
  void SetLayoutVertical() override {}
};

}  // namespace zarn
