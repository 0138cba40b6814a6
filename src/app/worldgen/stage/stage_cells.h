#pragma once

#include <cstdint>
#include <string>

#include "app/worldgen/field2d.h"

enum StageGenBoundsModelType : int;

namespace zarn {

// Cells of a stage that is being generated. Those that have a type are equal when their types are.

enum class StageCellType : int32_t { Undefined = 0, GatePath = 1, FixWall = 2, Space = 3, Wall = 4 };

// One world cell.
struct StageCell {
  StageCellType CellType = StageCellType::Undefined;
  int32_t PathfindDistance = 0;
  Vector2Int PathfindFrom;

  static const StageCell Zero;
  bool operator==(const StageCell& other) const { return CellType == other.CellType; }
  std::string ToString() const;
};
inline const StageCell StageCell::Zero;

class StageCellField : public Field2D<StageCell> {};

enum class ModelFillStatus : int32_t { Dont = 0, Required = 1, Filled = 2 };

// A quarter of a world cell, at a wall that needs models.
struct BoundaryModelCell {
  ::StageGenBoundsModelType ModelType{};
  WorldGenAxisDirection SurfaceNormal{};
  bool ModelFilled = false;
  ModelFillStatus Airwall = ModelFillStatus::Dont;

  BoundaryModelCell() = default;
  BoundaryModelCell(::StageGenBoundsModelType type, WorldGenAxisDirection normal) : ModelType(type), SurfaceNormal(normal) {}
  static const BoundaryModelCell Zero;
  bool operator==(const BoundaryModelCell& other) const { return ModelType == other.ModelType; }
  std::string ToString() const;
};
inline const BoundaryModelCell BoundaryModelCell::Zero;

class BoundaryModelField : public Field2D<BoundaryModelCell> {};

enum class ArrivableCellType : int32_t { Space = 0, Blocker = 1, Standable = 2, AddLift = 3 };

// Whether somebody who walks and jumps can get there.
struct ArrivabilityCell {
  ArrivableCellType CellType = ArrivableCellType::Space;
  bool Arrivable = false;
  int32_t PathfindDistance = 0;
  Vector2Int PathfindFrom;

  ArrivabilityCell() = default;
  explicit ArrivabilityCell(ArrivableCellType type) : CellType(type) {}
  static const ArrivabilityCell Zero;
  bool operator==(const ArrivabilityCell& other) const { return CellType == other.CellType; }
  std::string ToString() const;
};
inline const ArrivabilityCell ArrivabilityCell::Zero;

class ArrivabilityField : public Field2D<ArrivabilityCell> {
 public:
  // False outside the field. A cost of -1: nobody can enter.
  bool GetCellAndMoveCost(Vector2Int pos, ArrivabilityCell& cell, int32_t& cost) const;
  void TryUpdateCellSmallerDistance(Vector2Int pos, int32_t newDistance, Vector2Int fromPos, bool& success);
};

}  // namespace zarn
