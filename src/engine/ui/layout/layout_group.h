#pragma once

#include <optional>
#include <vector>

#include "engine/scene/component.h"
#include "engine/ui/layout/layout.h"

namespace zarn {

struct Padding {
  int left = 0, right = 0, top = 0, bottom = 0;
  int Begin(int axis) const { return axis == 0 ? left : top; }
  int Total(int axis) const { return axis == 0 ? left + right : top + bottom; }
  bool operator==(const Padding&) const = default;
};

enum class Alignment {
  UpperLeft,
  UpperCenter,
  UpperRight,
  MiddleLeft,
  MiddleCenter,
  MiddleRight,
  LowerLeft,
  LowerCenter,
  LowerRight,
};

// Base of the components that place the children of their object. Places are measured from the upper left.
//
// A group of its own kind computes what it wants in CalculateLayoutInputHorizontal (after the base's, which
// collects the children) and CalculateLayoutInputVertical, and places the children in SetLayoutHorizontal and
// SetLayoutVertical.
class LayoutGroup : public Component, public ILayoutElement, public ILayoutGroup {
 public:
  using Children = std::vector<Ptr<RectTransform>>;
  // All children that are rectangles, but for those that every one of their ignorers wants to be left alone.
  HIDDEN static Children FindChildren(const RectTransform& rect, bool includeInactive);

  SAVED PROPERTY Padding padding() const { return ownPadding; }
  void SetPadding(const Padding& padding) { Write(ownPadding, padding); }
  SAVED PROPERTY Alignment childAlignment() const { return alignment; }
  void SetChildAlignment(Alignment value) { Write(alignment, value); }

  PROPERTY float minWidth() const { return wanted[0].min; }
  PROPERTY float preferredWidth() const { return wanted[0].preferred; }
  PROPERTY float flexibleWidth() const { return wanted[0].flexible; }
  PROPERTY float minHeight() const { return wanted[1].min; }
  PROPERTY float preferredHeight() const { return wanted[1].preferred; }
  PROPERTY float flexibleHeight() const { return wanted[1].flexible; }

  void SetDirty() const;  // lays out anew in this frame

  HIDDEN void CalculateLayoutInputHorizontal() override { CollectChildren(); }
  HIDDEN float MinSize(int axis) const override { return wanted[axis].min; }
  HIDDEN float PreferredSize(int axis) const override { return wanted[axis].preferred; }
  HIDDEN float FlexibleSize(int axis) const override { return wanted[axis].flexible; }

  HIDDEN void OnEnable() override { SetDirty(); }
  HIDDEN void OnDisable() override { SetDirty(); }
  HIDDEN void OnChildrenChanged() override { SetDirty(); }
  HIDDEN void OnSizeChanged() override;

 protected:
  virtual void CollectChildren();

  RectTransform& OwnRect() const;
  float OwnSize(int axis) const { return Along(OwnRect().rect().size(), axis); }
  float InnerSize(int axis) const { return OwnSize(axis) - static_cast<float>(ownPadding.Total(axis)); }
  float AlignmentOn(int axis) const;  // 0 for left and upper, 1 for right and lower
  // Where content of this extent begins.
  float StartOffset(int axis, float required) const;
  // How children in a line share the space along it.
  struct LineShares {
    float distance = 0;  // where the first begins
    float share = 0;     // of the surplus, for each flexible unit
    float grown = 0;     // from the minimum towards the preferred size
  };
  LineShares ShareLine(int axis) const;
  void SetWanted(int axis, LayoutExtent extent) { wanted[axis] = extent; }
  // Puts a child at a distance from the left or upper edge. Without a size it keeps its own.
  static void PlaceChild(RectTransform& child, int axis, float distance, std::optional<float> size = {}, float scale = 1);

  template <class T> void Write(T& field, T value) {
    if (field == value) return;
    field = value;
    SetDirty();
  }

  Children rectChildren;

 private:
  Padding ownPadding;
  Alignment alignment = Alignment::UpperLeft;
  LayoutExtent wanted[2];
  Vector2 sizeBefore{-1, -1};
};

}  // namespace zarn
