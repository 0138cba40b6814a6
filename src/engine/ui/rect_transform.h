#pragma once

#include <optional>
#include <vector>

#include "engine/core/list.h"
#include "engine/scene/transform.h"

namespace zarn {

class Camera;
struct Ray;

// Axes by number, where code does the same for both: 0 is horizontal, 1 vertical.
inline float Along(const Vector2& vector, int axis) { return axis == 0 ? vector.x : vector.y; }
inline float& Along(Vector2& vector, int axis) { return axis == 0 ? vector.x : vector.y; }

// A rectangle within the rectangle of its parent.
//
// The anchors are two points of the parent's rectangle, from (0, 0) at its lower left to (1, 1). The size is
// the distance between them plus `sizeDelta`; `anchoredPosition` leads from the place between the anchors to
// the pivot, which is the transform's position. A parent that is no rectangle counts as one without size.
//
// Whatever is written takes effect at once, and OnSizeChanged runs inside the call: on the object itself, then
// on those below it whose size changed too, enabled components only. Values that are no finite numbers are
// refused.
class RectTransform final : public Transform {
 public:
  SAVED PROPERTY Vector2 anchorMin() const { return ownAnchorMin; }
  void SetAnchorMin(Vector2 anchor) { Write(ownAnchorMin, anchor); }
  SAVED PROPERTY Vector2 anchorMax() const { return ownAnchorMax; }
  void SetAnchorMax(Vector2 anchor) { Write(ownAnchorMax, anchor); }
  SAVED PROPERTY Vector2 pivot() const { return ownPivot; }
  void SetPivot(Vector2 pivot) { Write(ownPivot, pivot); }
  SAVED PROPERTY Vector2 sizeDelta() const { return ownSizeDelta; }
  void SetSizeDelta(Vector2 size) { Write(ownSizeDelta, size); }
  SAVED PROPERTY Vector2 anchoredPosition() const { return anchored; }
  void SetAnchoredPosition(Vector2 position) { Write(anchored, position); }
  PROPERTY Vector3 anchoredPosition3D() const { return {anchored, localPosition().z}; }
  void SetAnchoredPosition3D(Vector3 position);

  // From the lower anchor to the lower left corner, and from the upper anchor to the upper right one. Writing
  // one leaves the other where it is.
  PROPERTY Vector2 offsetMin() const { return anchored - ownSizeDelta * ownPivot; }
  void SetOffsetMin(Vector2 offset);
  PROPERTY Vector2 offsetMax() const { return anchored + ownSizeDelta * (Vector2(1, 1) - ownPivot); }
  void SetOffsetMax(Vector2 offset);

  PROPERTY Rect rect() const { return own; }  // around the pivot
  void SetSize(int axis, float size);         // the anchors stay
  // All of it in one step, for those who place many.
  HIDDEN void SetPlace(Vector2 anchorMin, Vector2 anchorMax, Vector2 anchoredPosition, Vector2 sizeDelta);

  // Lower left, upper left, upper right, lower right.
  List<Vector3> GetLocalCorners() const;
  List<Vector3> GetWorldCorners() const;
  // The box around this rectangle and all below it, seen from another transform.
  Bounds GetBoundsIn(const Transform& space) const;

  // Where a point of the screen meets the plane of the rectangle; nothing when they don't meet. Without a
  // camera, the world is measured in pixels of the screen.
  std::optional<Vector2> ScreenToLocal(Vector2 point, Ptr<Camera> camera) const;
  std::optional<Vector3> ScreenToWorld(Vector2 point, Ptr<Camera> camera) const;
  bool ContainsScreenPoint(Vector2 point, Ptr<Camera> camera) const;
  // The same in two steps, for those who ask many rectangles.
  HIDDEN static Ray ScreenRay(Vector2 point, Ptr<Camera> camera);
  HIDDEN std::optional<Vector2> FindHit(const Ray& ray) const;  // in the plane, also beside the rectangle

  PROPERTY Ptr<RectTransform> parentRect() const;  // null below a plain transform

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;
  HIDDEN void OnChildrenChanged() override;

 private:
  using Changed = std::vector<RectTransform*>;  // they stay in memory until the frame ends

  void OnPositionWritten() override;
  void OnParentSet() override;

  void Write(Vector2& field, Vector2 value);
  void LogRefused() const;
  void Recompute();
  // Computes rectangle and position, then those below as far as they can have changed.
  void Compute(const Rect& outer, bool all, Changed& changed);
  Vector2 AnchorPlace(const Rect& outer) const;  // the point that anchoredPosition starts from
  Rect Outer() const;
  RectTransform* RectAbove() const;
  void TellSizeChanged();
  static void Tell(const Changed& changed);

  Vector2 ownAnchorMin{0.5f, 0.5f};
  Vector2 ownAnchorMax{0.5f, 0.5f};
  Vector2 ownPivot{0.5f, 0.5f};
  Vector2 ownSizeDelta{100, 100};
  Vector2 anchored;
  Rect own{-50, -50, 100, 100};
  int8_t tellings = 0;  // of its size, that are running
};

// The transform of an item of the user interface; null for others.
Ptr<RectTransform> RectOf(const SceneItem& item);

}  // namespace zarn
