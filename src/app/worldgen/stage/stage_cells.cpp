/*
 * Gives the cell types readable names and holds the two steps a path search needs: the cost of
 * entering a cell, and recording a shorter way to it.
 */
#include "app/worldgen/stage/stage_cells.h"

#include "config/messages.h"
#include "engine/core/type.h"

namespace zarn {

std::string StageCell::ToString() const { return EnumName(CellType); }
std::string ArrivabilityCell::ToString() const { return EnumName(CellType); }
std::string BoundaryModelCell::ToString() const { return EnumText("StageGenBoundsModelType", ModelType); }

bool ArrivabilityField::GetCellAndMoveCost(Vector2Int pos, ArrivabilityCell& cell, int32_t& cost) const {
  // Set before the range check, so outside the field the caller gets the zero cell and -1.
  cell = Get(pos, ArrivabilityCell::Zero);
  cost = -1;
  if (!IsInside(pos)) return false;
  switch (cell.CellType) {
    case ArrivableCellType::Blocker: break;
    case ArrivableCellType::Standable:
    case ArrivableCellType::AddLift: cost = 0; break;
    default: cost = 1;
  }
  return true;
}

void ArrivabilityField::TryUpdateCellSmallerDistance(Vector2Int pos, int32_t newDistance, Vector2Int fromPos,
                                                     bool& success) {
  // On a tie the earlier predecessor stays. Fresh cells have distance 0, so a search must first
  // raise them.
  success = IsInside(pos) && newDistance < At(pos.x, pos.y).PathfindDistance;
  if (!success) return;
  ArrivabilityCell& cell = At(pos.x, pos.y);
  cell.PathfindDistance = newDistance;
  cell.PathfindFrom = fromPos;
}

}  // namespace zarn
