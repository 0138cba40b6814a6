#pragma once

#include <cstdint>
#include <string>

#include "engine/core/marks.h"
#include "engine/scene/vectors.h"
#include "fixed/fp.h"

namespace zarn {

// A place in a grid, or a step in it.
struct Vector2Int {
  int32_t x = 0, y = 0;

  Vector2Int() = default;
  constexpr Vector2Int(int32_t x, int32_t y) : x(x), y(y) {}
  constexpr Vector2Int operator+(Vector2Int o) const { return {x + o.x, y + o.y}; }
  constexpr bool operator==(const Vector2Int&) const = default;
  std::string ToString() const { return "(" + std::to_string(x) + ", " + std::to_string(y) + ")"; }
};

enum class WorldGenAxisDirection : int32_t { Up = 0, Down = 1, Left = 2, Right = 3 };

// Worlds are measured in cells: squares on a grid whose lines pass through the origin.
struct WorldGenDefine {
  static constexpr float WorldCellSize = 2, HalfWorldCellSize = 1, QuarterWorldCellSize = 0.5f;
  static constexpr Fp WorldCellSizeFp = 2;
  static constexpr float BoundaryCellColliderShrink = 0.15f, WorldCellUISize = 20;
  static constexpr int32_t GateCell = 2;

  static Vector2 AxisDir2Vector(WorldGenAxisDirection direction);
  static Vector2Int AxisDir2VectorInt(WorldGenAxisDirection direction);
  static WorldGenAxisDirection AxisDirNegative(WorldGenAxisDirection direction);
  static WorldGenAxisDirection AxisDirRotateCW(WorldGenAxisDirection direction);
  static bool IsAxisDirHorizontal(WorldGenAxisDirection direction) {
    return direction == WorldGenAxisDirection::Left || direction == WorldGenAxisDirection::Right;
  }

  // To the nearest line of the grid; halves go to the even one.
  static float SnapToWorldCell(float position);
  static Vector2 SnapToWorldCell(Vector2 position) { return {SnapToWorldCell(position.x), SnapToWorldCell(position.y)}; }
  static int32_t SnapToWorldCell(int32_t position);
  static float SnapToWorldCellCenter(float position) { return SnapToWorldCell(position) + HalfWorldCellSize; }
  static Vector2 SnapToWorldCellCenter(Vector2 position) {
    return {SnapToWorldCellCenter(position.x), SnapToWorldCellCenter(position.y)};
  }
};

// Where a passage leaves a room.
struct WorldGenRoomPathGate {
  static constexpr float GateExtent = 1;

  int32_t CellPosAlongWall = 1;  // a column for exits up and down, a row for the others
  int32_t CellDepth = 0;         // how many cells it reaches inwards
  WorldGenAxisDirection ExitDirection = WorldGenAxisDirection::Right;

  PROPERTY Vector2 ExitVector() const { return WorldGenDefine::AxisDir2Vector(ExitDirection); }
  PROPERTY Vector2Int ExtendVector() const;  // along the wall
  // Its outermost and its innermost cell; (0, 0) is the room's lower left one.
  void GetCellPos(int32_t cellCountX, int32_t cellCountY, Vector2Int& cellStart, Vector2Int& cellEnd) const;
};

}  // namespace zarn
