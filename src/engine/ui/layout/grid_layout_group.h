#pragma once

#include "engine/ui/layout/layout_group.h"

namespace zarn {

// Places its children in cells of one size.
class GridLayoutGroup : public LayoutGroup {
 public:
  enum class Corner { UpperLeft, UpperRight, LowerLeft, LowerRight };
  enum class Axis { Horizontal, Vertical };
  enum class Constraint { Flexible, FixedColumnCount, FixedRowCount };  // flexible: as many as there is room for

  SAVED PROPERTY Corner startCorner() const { return corner; }  // of the first child
  void SetStartCorner(Corner value) { Write(corner, value); }
  SAVED PROPERTY Axis startAxis() const { return firstAxis; }   // horizontal: fills a row first
  void SetStartAxis(Axis value) { Write(firstAxis, value); }
  SAVED PROPERTY Vector2 cellSize() const { return cell; }
  void SetCellSize(Vector2 value) { Write(cell, value); }
  SAVED PROPERTY Vector2 spacing() const { return gap; }
  void SetSpacing(Vector2 value) { Write(gap, value); }
  SAVED PROPERTY Constraint constraint() const { return limit; }
  void SetConstraint(Constraint value) { Write(limit, value); }
  SAVED PROPERTY int constraintCount() const { return limitCount; }
  void SetConstraintCount(int count) { Write(limitCount, std::max(1, count)); }

  HIDDEN void CalculateLayoutInputHorizontal() override;
  HIDDEN void CalculateLayoutInputVertical() override;
  HIDDEN void SetLayoutHorizontal() override;
  HIDDEN void SetLayoutVertical() override;

 protected:
  // Where the cells of a number of items stand in the rectangle as it is now.
  struct Cells {
    int columns = 0;
    int rows = 0;
    Vector2 start;  // of the first cell, from the upper left
  };
  Cells ArrangeCells(int count) const;
  Vector2 CellPlace(const Cells& cells, int index) const;
  void CalculateWanted(int axis, int count);  // the size that all cells take
  int CountThatFits(int axis) const;          // at least 1

 private:
  Corner corner = Corner::UpperLeft;
  Axis firstAxis = Axis::Horizontal;
  Vector2 cell{100, 100};
  Vector2 gap;
  Constraint limit = Constraint::Flexible;
  int limitCount = 2;
};

}  // namespace zarn
