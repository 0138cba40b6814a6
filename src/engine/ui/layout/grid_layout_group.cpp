/*
 * Computes how much room a grid of equal cells wants and puts the children into it.
 * CalculateWanted turns a number of children into columns or rows and those into a size;
 * ArrangeCells settles both numbers for the rectangle as it is, and CellPlace turns an index into
 * a position. The horizontal pass gives the children their size, the vertical one their positions.
 * Null children are skipped but keep their cell.
 */
#include "engine/ui/layout/grid_layout_group.h"

#include <algorithm>
#include <cmath>

#include "engine/core/number.h"

namespace zarn {
namespace {

constexpr float nearlyNothing = 0.001f;  // a cell that is too large by this still fits

// The divisor can be INT32_MAX from CountThatFits, where the usual count + by - 1 would overflow.
int DivideUp(int count, int by) { return count / by + (count % by != 0 ? 1 : 0); }

}  // namespace

int GridLayoutGroup::CountThatFits(int axis) const {
  // A line of n cells has n - 1 gaps, so one gap is added to the room before dividing: with 320
  // inside, cells of 100 and gaps of 10, 330 / 110 gives 3.
  const float step = Along(cell, axis) + Along(gap, axis);
  if (step <= 0) return INT32_MAX;
  return std::max(1, Floor((InnerSize(axis) + Along(gap, axis) + nearlyNothing) / step));
}

void GridLayoutGroup::CalculateWanted(int axis, int count) {
  const Constraint fixedHere = axis == 0 ? Constraint::FixedColumnCount : Constraint::FixedRowCount;
  int lines;  // columns on the horizontal axis
  // In the flexible case the other axis decides. Widths come first in a rebuild, so the columns
  // are derived from the height as it still is, but the rows from the new width.
  if (limit == fixedHere) lines = limitCount;
  else lines = DivideUp(count, limit == Constraint::Flexible ? CountThatFits(1 - axis) : limitCount);
  // 7 children in 3 fixed columns take 3 rows: with cells of 100 and gaps of 10 that is 3 * 110 -
  // 10 = 320, plus padding.
  const float size = (Along(cell, axis) + Along(gap, axis)) * static_cast<float>(lines) - Along(gap, axis) +
                     static_cast<float>(padding().Total(axis));
  SetWanted(axis, {size, size, -1});
}

GridLayoutGroup::Cells GridLayoutGroup::ArrangeCells(int count) const {
  int columns, rows;
  if (limit == Constraint::FixedColumnCount) {
    columns = limitCount;
    rows = std::max(1, DivideUp(count, limitCount));
  } else if (limit == Constraint::FixedRowCount) {
    rows = limitCount;
    columns = std::max(1, DivideUp(count, limitCount));
  } else {
    columns = CountThatFits(0);
    rows = CountThatFits(1);
  }
  // No more than there is something for, so that alignment sees the cells that are used.
  if (firstAxis == Axis::Horizontal) {
    // 2 children where 3 columns fit leave 1 row and 2 columns. The rows must be computed from the
    // full column count, before that is cut down.
    rows = std::min(rows, DivideUp(count, columns));
    columns = std::min(columns, std::max(1, count));
  } else {
    columns = std::min(columns, DivideUp(count, rows));
    rows = std::min(rows, std::max(1, count));
  }

  Cells cells{columns, rows, {}};
  for (int axis : {0, 1}) {
    const auto lines = static_cast<float>(axis == 0 ? columns : rows);
    Along(cells.start, axis) = StartOffset(axis, Along(cell, axis) * lines + Along(gap, axis) * (lines - 1));
  }
  return cells;
}

Vector2 GridLayoutGroup::CellPlace(const Cells& cells, int index) const {
  const bool isByRow = firstAxis == Axis::Horizontal;
  // Without children the number of lines can be 0, and the division below needs at least 1.
  const int perLine = std::max(1, isByRow ? cells.columns : cells.rows);
  int column = isByRow ? index % perLine : index / perLine;
  int row = isByRow ? index / perLine : index % perLine;
  // The other corners mirror the index: in 3 columns and 2 rows, filled by row, child 3 has column
  // 0 and row 1; from the lower right that becomes column 2 and row 0.
  if (corner == Corner::UpperRight || corner == Corner::LowerRight) column = cells.columns - 1 - column;
  if (corner == Corner::LowerLeft || corner == Corner::LowerRight) row = cells.rows - 1 - row;
  return cells.start + (cell + gap) * Vector2(static_cast<float>(column), static_cast<float>(row));
}

void GridLayoutGroup::CalculateLayoutInputHorizontal() {
  LayoutGroup::CalculateLayoutInputHorizontal();
  CalculateWanted(0, static_cast<int>(rectChildren.size()));
}

void GridLayoutGroup::CalculateLayoutInputVertical() { CalculateWanted(1, static_cast<int>(rectChildren.size())); }

void GridLayoutGroup::SetLayoutHorizontal() {
  const Vector2 upperLeft(0, 1);
  for (const Ptr<RectTransform>& child : rectChildren) {
    if (child) child->SetPlace(upperLeft, upperLeft, child->anchoredPosition(), cell);
  }
}

// The number of columns depends on the height where a column is filled first, so all places wait for it.
void GridLayoutGroup::SetLayoutVertical() {
  const Cells cells = ArrangeCells(static_cast<int>(rectChildren.size()));
  for (size_t i = 0; i < rectChildren.size(); ++i) {
    if (!rectChildren[i]) continue;
    const Vector2 place = CellPlace(cells, static_cast<int>(i));
    PlaceChild(*rectChildren[i], 0, place.x, cell.x);
    PlaceChild(*rectChildren[i], 1, place.y, cell.y);
  }
}

}  // namespace zarn
