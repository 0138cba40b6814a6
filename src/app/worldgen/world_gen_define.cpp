/*
 * Does the arithmetic of directions, grid snapping and gate cells for world generation. Up is +y
 * and right is +x throughout, and the functions keep no state. A gate builds on the direction
 * helpers to find which wall it is in and which cells it covers.
 */
#include "app/worldgen/world_gen_define.h"

#include "engine/core/number.h"

namespace zarn {

using enum WorldGenAxisDirection;

Vector2Int WorldGenDefine::AxisDir2VectorInt(WorldGenAxisDirection direction) {
  switch (direction) {
    case Up: return {0, 1};
    case Down: return {0, -1};
    case Left: return {-1, 0};
    case Right: return {1, 0};
  }
  // Reached only by a value outside the enum, which gives no step.
  return {};
}

Vector2 WorldGenDefine::AxisDir2Vector(WorldGenAxisDirection direction) {
  const Vector2Int step = AxisDir2VectorInt(direction);
  return {static_cast<float>(step.x), static_cast<float>(step.y)};
}

WorldGenAxisDirection WorldGenDefine::AxisDirNegative(WorldGenAxisDirection direction) {
  switch (direction) {
    case Up: return Down;
    case Down: return Up;
    case Left: return Right;
    default: return Left;
  }
}

WorldGenAxisDirection WorldGenDefine::AxisDirRotateCW(WorldGenAxisDirection direction) {
  switch (direction) {
    case Up: return Right;
    case Right: return Down;
    case Left: return Up;
    default: return Left;
  }
}

float WorldGenDefine::SnapToWorldCell(float position) { return std::nearbyint(position / WorldCellSize) * WorldCellSize; }
// Gives the same as the float version for cells of size 2: 3 becomes 1.5, then 2, then 4, and 5
// becomes 2.5, then 2, then 4 as well. The 0.5 and 2 are fixed here, so they have to change
// together with WorldCellSize.
int32_t WorldGenDefine::SnapToWorldCell(int32_t position) { return RoundHalfEven(position * 0.5) * 2; }

Vector2Int WorldGenRoomPathGate::ExtendVector() const {
  // An exit to the left or right lies in a vertical wall, so the gate widens upwards.
  return WorldGenDefine::IsAxisDirHorizontal(ExitDirection) ? Vector2Int(0, 1) : Vector2Int(1, 0);
}

void WorldGenRoomPathGate::GetCellPos(int32_t cellCountX, int32_t cellCountY, Vector2Int& cellStart,
                                      Vector2Int& cellEnd) const {
  cellStart = cellEnd = {};
  switch (ExitDirection) {
    // In a room 8 cells high, column 3 with depth 2 runs from (3, 7) to (3, 5). Both ends count,
    // so depth 0 is a single cell. Nothing is clipped: CellDepth has to stay below the size of the
    // room.
    case Up: cellStart = {CellPosAlongWall, cellCountY - 1}, cellEnd = {CellPosAlongWall, cellCountY - CellDepth - 1}; break;
    case Down: cellStart = {CellPosAlongWall, 0}, cellEnd = {CellPosAlongWall, CellDepth}; break;
    case Left: cellStart = {0, CellPosAlongWall}, cellEnd = {CellDepth, CellPosAlongWall}; break;
    case Right:
      cellStart = {cellCountX - 1, CellPosAlongWall};
      cellEnd = {cellCountX - CellDepth - 1, CellPosAlongWall};
      break;
  }
}

}  // namespace zarn
