/*
 * Turns a segment into single steps between cells. The constructor picks the main axis and finds
 * where the segment leaves its first column; Next then hands out the steps, a pending one across
 * before the next one along. From (0, 0) to (2, 1), with the row changing only in the last column,
 * it gives (1, 0), (1, 0), (0, 1).
 */
#include "math/grid/grid_move_iterator.h"

#include <cstdlib>
#include <utility>

#include "math/grid/stage_collide_grid_runtime_world.h"

namespace zarn {

using World = StageCollideGridRuntimeWorld;

GridMoveIterator::GridMoveIterator(Fp2 fromV, Fp2 toV)
    : toGrid(World::PositionToGrid(toV)), delta(Fp::FastSub(toV.x, fromV.x), Fp::FastSub(toV.y, fromV.y)) {
  const int2 fromGrid = World::PositionToGrid(fromV);
  const int2 cells{toGrid.x - fromGrid.x, toGrid.y - fromGrid.y};
  const bool isStraight = cells.x == 0 || cells.y == 0;
  isAlongX = cells.x != 0 && (cells.y == 0 || Fp::FastAbs(delta.x) > Fp::FastAbs(delta.y));
  if (isStraight) {
    straightSteps = std::abs(Along(cells));
    direction = Along(cells) > 0 ? 1 : -1;
    // Next hands out straightSteps before it looks at this. Within a single cell there are none,
    // and it returns nothing at once.
    isFinished = true;
    return;
  }
  direction = Along(delta) < Fp() ? -1 : 1;
  sideways = Across(delta) > Fp() ? 1 : -1;
  FindFirstExit(fromV, fromGrid);
}

void GridMoveIterator::FindFirstExit(Fp2 from, int2 fromGrid) {
  const Fp unit = World::UnitPerGrid();
  // No division by 0: the cells differ on both axes here.
  slope = Across(delta) / Along(delta);
  exit = from;
  // The margin keeps the point inside the column: from column 2 it lies just below 3 * unit going
  // up, just above 2 * unit going down.
  Along(exit) =
      direction < 0 ? Along(fromGrid) * unit + World::GridSnapMargin : (Along(fromGrid) + 1) * unit - World::GridSnapMargin;
  Across(exit) = Across(from) + slope * (Along(exit) - Along(from));
  const int2 cell = World::PositionToGrid(exit);
  column = Along(cell);
  row = Across(cell);
  stepsAcross = row != Across(fromGrid);
}

std::optional<int2> GridMoveIterator::Next() {
  if (straightSteps > 0) {
    --straightSteps;
    return StepAlong();
  }
  if (std::exchange(stepsAcross, false)) return StepAcross();
  if (isFinished) return std::nullopt;
  return GoOn();
}

// To the next column, and finds out where the segment leaves that.
int2 GridMoveIterator::GoOn() {
  column += direction;
  const int32_t last = Along(toGrid);
  isFinished = direction < 0 ? column <= last : column >= last;
  if (isFinished) {
    // In the last column the row of the target counts, not that of an exit.
    stepsAcross = Across(toGrid) != row;
    return StepAlong();
  }
  const Fp unit = World::UnitPerGrid();
  Along(exit) += direction * unit;
  Across(exit) += direction * (slope * unit);
  const int32_t newRow = static_cast<int32_t>(Across(exit) * StageCollideGridDef::GridsPerUnit);
  stepsAcross = std::exchange(row, newRow) != newRow;
  return StepAlong();
}

}  // namespace zarn
