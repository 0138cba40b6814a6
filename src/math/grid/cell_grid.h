#pragma once

#include <algorithm>
#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/marks.h"
#include "fixed/fp_vector.h"

namespace zarn {

using Detmath::FixedPoint::int2;

// Cells in rows from the bottom up, each from left to right.
template <class T> class CellGrid {
 public:
  int32_t Width() const { return width; }
  int32_t Height() const { return height; }

  void Allocate(int32_t newWidth, int32_t newHeight) {  // all cells become 0
    width = std::max(newWidth, 0);
    height = std::max(newHeight, 0);
    cells.assign(static_cast<size_t>(width) * static_cast<size_t>(height), T{});
  }
  bool IsInside(int2 cell) const { return cell.x >= 0 && cell.x < width && cell.y >= 0 && cell.y < height; }
  T Get(int2 cell, T outsideReturn) const { return IsInside(cell) ? cells[IndexOf(cell)] : outsideReturn; }
  void Set(int2 cell, T value) {  // nothing outside
    if (IsInside(cell)) cells[IndexOf(cell)] = value;
  }

  // Everything in one row after the other, for those who step over the edge.
  const std::vector<T>& Cells() const { return cells; }

  // Puts another grid into this one: `merge(old, new)` is what becomes of a cell. A grid that doesn't fit is
  // left out whole.
  template <class F> HIDDEN void Blit(int2 start, const CellGrid& source, F&& merge) {
    const bool fits = start.x >= 0 && start.y >= 0 && int64_t{start.x} + source.width <= width &&
                      int64_t{start.y} + source.height <= height;
    if (!fits) return Log(LogLevel::Error, "PVP", "BlitContent invalid bounds");
    for (int32_t y = 0; y < source.height; ++y) {
      for (int32_t x = 0; x < source.width; ++x) {
        T& cell = cells[IndexOf({start.x + x, start.y + y})];
        cell = merge(cell, source.cells[source.IndexOf({x, y})]);
      }
    }
  }

 protected:
  // Authored as a picture: a text for each row, the highest first, with a letter for each cell.
  template <class F> void ReadRows(const Json& rows, F&& cellOf) {
    const auto lengthOf = [](const Json& row) { return static_cast<int32_t>(row.ToText().size()); };
    const int32_t count = static_cast<int32_t>(rows.Size());
    Allocate(count > 0 ? lengthOf(rows[0]) : 0, count);
    for (int32_t y = 0; y < height; ++y) {
      const Json& row = rows[height - 1 - y];
      if (lengthOf(row) != width) row.Fail("this row has another length than the first");
      for (int32_t x = 0; x < width; ++x) Set({x, y}, cellOf(row.ToText()[static_cast<size_t>(x)], row));
    }
  }
  template <class F> Json WriteRows(F&& letterOf) const {
    Json rows = Json::List();
    for (int32_t y = height - 1; y >= 0; --y) {
      std::string row;
      for (int32_t x = 0; x < width; ++x) row += letterOf(Get({x, y}, T{}));
      rows.Add(row);
    }
    return rows;
  }

 private:
  size_t IndexOf(int2 cell) const {
    return static_cast<size_t>(cell.x) + static_cast<size_t>(cell.y) * static_cast<size_t>(width);
  }

  int32_t width = 0, height = 0;
  std::vector<T> cells;
};

}  // namespace zarn
