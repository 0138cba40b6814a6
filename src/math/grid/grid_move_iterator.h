#pragma once

#include <optional>

#include "math/grid/cell_grid.h"

namespace zarn {

// Walks a segment cell by cell, in steps along one axis each: (1, 0), (-1, 0), (0, 1), (0, -1).
//
// It crosses the longer axis column by column (rows, when that is the y axis), and within each column steps
// up or down at most once, to the row in which the segment leaves it. Where that is, is sampled a little
// before the edge: a segment through the very corner of cells first goes on in its row.
class GridMoveIterator {
 public:
  GridMoveIterator(Fp2 fromV, Fp2 toV);

  std::optional<int2> Next();  // nothing once the last cell is reached

 private:
  int32_t Along(int2 cell) const { return isAlongX ? cell.x : cell.y; }
  int32_t Across(int2 cell) const { return isAlongX ? cell.y : cell.x; }
  Fp& Along(Fp2& v) const { return isAlongX ? v.x : v.y; }
  Fp& Across(Fp2& v) const { return isAlongX ? v.y : v.x; }
  int2 StepAlong() const { return isAlongX ? int2{direction, 0} : int2{0, direction}; }
  int2 StepAcross() const { return isAlongX ? int2{0, sideways} : int2{sideways, 0}; }

  void FindFirstExit(Fp2 from, int2 fromGrid);
  int2 GoOn();

  int2 toGrid;
  Fp2 delta;
  bool isAlongX;
  int32_t direction = 1, sideways = 1;  // or -1
  int32_t straightSteps = 0;    // left, when only one axis is walked
  Fp slope;
  Fp2 exit;                     // where the segment leaves the present column
  int32_t column = 0, row = 0;  // the cell of that point
  bool stepsAcross = false;     // before it leaves the column
  bool isFinished = false;
};

}  // namespace zarn
