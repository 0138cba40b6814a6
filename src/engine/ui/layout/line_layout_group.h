#pragma once

#include "engine/ui/layout/layout_group.h"

namespace zarn {

// Places its children in a line. Where it controls an axis, children get at least their minimum, then up to
// their preferred size as far as there is room, then a share of the rest; elsewhere they keep their size.
class HorizontalOrVerticalLayoutGroup : public LayoutGroup {
 public:
  SAVED PROPERTY float spacing() const { return gap; }
  void SetSpacing(float spacing) { Write(gap, spacing); }
  SAVED PROPERTY bool childControlWidth() const { return controls[0]; }
  void SetChildControlWidth(bool control) { Write(controls[0], control); }
  SAVED PROPERTY bool childControlHeight() const { return controls[1]; }
  void SetChildControlHeight(bool control) { Write(controls[1], control); }
  // Every child takes a share of what is left over.
  SAVED PROPERTY bool childForceExpandWidth() const { return expands[0]; }
  void SetChildForceExpandWidth(bool expand) { Write(expands[0], expand); }
  SAVED PROPERTY bool childForceExpandHeight() const { return expands[1]; }
  void SetChildForceExpandHeight(bool expand) { Write(expands[1], expand); }
  // Children take as much room as they show with their own scale.
  SAVED PROPERTY bool childScaleWidth() const { return scales[0]; }
  void SetChildScaleWidth(bool scale) { Write(scales[0], scale); }
  SAVED PROPERTY bool childScaleHeight() const { return scales[1]; }
  void SetChildScaleHeight(bool scale) { Write(scales[1], scale); }

 protected:
  // What a child wants, without its scale, and the scale to count with.
  struct Cell {
    LayoutExtent extent;
    float scale = 1;
  };
  Cell MeasureChild(const RectTransform& child, int axis) const;

  void CalculateAlong(int axis, bool isVertical);
  void PlaceAlong(int axis, bool isVertical);
  // Gives the child the size of the cell, or aligns it there with its own.
  void PlaceInCell(RectTransform& child, int axis, float distance, float cellSize, float scale) const;

 private:
  void PlaceInLine(int axis);
  void PlaceAcross(int axis);

  float gap = 0;
  bool controls[2] = {false, false};
  bool expands[2] = {true, true};
  bool scales[2] = {false, false};
  std::vector<Cell> cells[2];  // of rectChildren
};

class HorizontalLayoutGroup : public HorizontalOrVerticalLayoutGroup {
 public:
  HIDDEN void CalculateLayoutInputHorizontal() override;
  HIDDEN void CalculateLayoutInputVertical() override { CalculateAlong(1, false); }
  HIDDEN void SetLayoutHorizontal() override { PlaceAlong(0, false); }
  HIDDEN void SetLayoutVertical() override { PlaceAlong(1, false); }
};

class VerticalLayoutGroup : public HorizontalOrVerticalLayoutGroup {
 public:
  HIDDEN void CalculateLayoutInputHorizontal() override;
  HIDDEN void CalculateLayoutInputVertical() override { CalculateAlong(1, true); }
  HIDDEN void SetLayoutHorizontal() override { PlaceAlong(0, true); }
  HIDDEN void SetLayoutVertical() override { PlaceAlong(1, true); }
};

}  // namespace zarn
