#pragma once

#include "engine/ui/controls/scrollbar.h"

namespace zarn {

// Moves its content behind a smaller viewport.
class ScrollView : public Component,
                   public IInitPotentialDragHandler,
                   public IBeginDragHandler,
                   public IDragHandler,
                   public IEndDragHandler,
                   public IScrollHandler {
 public:
  enum class MovementType {
    Unrestricted,
    Elastic,  // can be pulled over its ends, and springs back
    Clamped,
  };

  Ptr<RectTransform> content;
  Ptr<RectTransform> viewport;  // by default the object itself
  bool horizontal = true;
  bool vertical = true;
  MovementType movementType = MovementType::Elastic;
  float elasticity = 0.1f;         // about how many seconds it takes to spring back
  bool inertia = true;             // goes on after a drag
  float decelerationRate = 0.135f; // what is left of the velocity after a second
  float scrollSensitivity = 20;    // units for one step of a wheel
  Ptr<Scrollbar> horizontalScrollbar;
  Ptr<Scrollbar> verticalScrollbar;

  UNSAVED Vector2 velocity;  // of the content, in units a second
  void StopMovement() { velocity = {}; }

  // (0, 0) shows the left and lower end, (1, 1) the right and upper one; 0 where all of the content is seen.
  PROPERTY Vector2 normalizedPosition() const;
  void SetNormalizedPosition(Vector2 position);

  // The new normalized position, once in each frame in which content or viewport have moved or changed their
  // size. It comes late in the frame, not from the call that moves them.
  Event<Vector2> onValueChanged;
  List<WiredCall> wiredValueChanged;

  HIDDEN void OnInitPotentialDrag(PointerEvent& event) override;
  HIDDEN void OnBeginDrag(PointerEvent& event) override;
  HIDDEN void OnDrag(PointerEvent& event) override;
  HIDDEN void OnEndDrag(PointerEvent& event) override;
  HIDDEN void OnScroll(PointerEvent& event) override;

  HIDDEN int Order() const override { return -100; }  // before lists that show what has come into view
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  // Both in the space of the viewport.
  struct Frame {
    Rect view;
    Rect content;
    bool operator==(const Frame&) const = default;
  };

  void LateUpdate() override;

  Ptr<RectTransform> View() const { return viewport ? viewport : RectOf(*this); }
  bool Scrolls(int axis) const { return axis == 0 ? horizontal : vertical; }
  Frame Measure() const;
  // What brings the content back between its ends after such a move.
  Vector2 WayBack(Vector2 move) const;
  void MoveContent(Vector2 move);  // on the axes that scroll
  void Glide(float seconds);
  void GlideAlong(int axis, float wayBack, float seconds, Vector2& move);
  void ShowScrollbars(const Frame& frame);
  void FollowScrollbar(int axis, float value);
  void FollowHorizontalBar(float value) { FollowScrollbar(0, value); }
  void FollowVerticalBar(float value) { FollowScrollbar(1, value); }

  bool isDragging = false;
  Vector2 dragStart;         // of the pointer, in the viewport
  Vector2 contentAtStart;
  Vector2 contentBefore;     // its position in the last frame
  Frame shown;
};

}  // namespace zarn
