#pragma once

#include "engine/core/list.h"
#include "engine/core/routine.h"
#include "engine/scene/component.h"
#include "engine/ui/layout/layout.h"

namespace zarn {

class GridLayoutGroup;
class RectMask;

// Prefers the size of the rectangle around all its children, as if these stood in one place.
class FitChildren : public Component, public ILayoutElement {
 public:
  float minWidth = 0, flexibleWidth = 0, minHeight = 0, flexibleHeight = 0;
  int32_t layoutPriority = 0;

  PROPERTY float preferredWidth() const { return GetRect().width; }
  PROPERTY float preferredHeight() const { return GetRect().height; }
  float GetWidth() const { return preferredWidth(); }
  float GetHeight() const { return preferredHeight(); }
  Rect GetRect() const;

  HIDDEN float MinSize(int axis) const override { return axis == 0 ? minWidth : minHeight; }
  HIDDEN float PreferredSize(int axis) const override { return axis == 0 ? preferredWidth() : preferredHeight(); }
  HIDDEN float FlexibleSize(int axis) const override { return axis == 0 ? flexibleWidth : flexibleHeight; }
  HIDDEN int LayoutPriority() const override { return layoutPriority; }

 private:
  void Update() override;

  List<Vector2> m_Sizes;  // of the children
};

// Places its children side by side, from the left edge. The gap between them shrinks when there is little room. All
// count as wide as the first one.
class FlexibleVerticalLayout : public Component {
 public:
  float m_maxSpacing = 0;

  PROPERTY float childCount() const { return static_cast<float>(m_children.size()); }
  void UpdateChildren();
  void Rearrange();
  float CalAnchoredPosX(int32_t index) const { return (m_spacing + m_childSize.x) * static_cast<float>(index); }
  float CalSpacing();  // the gap with which the last child ends at the right edge

  HIDDEN void OnEnable() override;
  HIDDEN void OnSizeChanged() override { UpdateChildren(); }

 private:
  void Update() override;
  List<Ptr<RectTransform>> FindChildren() const;

  Vector2 m_size, m_childSize;
  List<Ptr<RectTransform>> m_children;
  float m_spacing = 0;
};

// Gives the cells of the grid beside it the size that the largest of its children prefers.
class GridCellAdapter : public Component {
 public:
  bool HorizontalAdapt = false, VerticalAdapt = false;
  float MinWidth = 0, MinHeight = 0;
  Ptr<RectMask> ViewPortRectMask;  // collapsed while the size is found

  void CalculateSize() { CalculateHorizontal(), CalculateVertical(); }
  void CalculateHorizontal();
  void CalculateVertical();

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  Routine Adapt();
  float Largest(int axis, float least) const;

  Ptr<GridLayoutGroup> m_layout;
  Vector2 m_originViewportSize;
};

}  // namespace zarn
