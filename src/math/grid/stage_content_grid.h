#pragma once

#include "fixed/rect_fp.h"
#include "math/grid/cell_grid.h"

#include "engine/scene/game_object.h"

namespace zarn {

struct StageContentGridDef {
  static constexpr int32_t GridsPerUnit = 2;
  static constexpr const char* GrassTriggerRegionPrefix = "EnterGrass";
  static constexpr float GridToFloat(int32_t grid) { return static_cast<float>(grid) / GridsPerUnit; }
};

// Which patch of grass covers each cell of a room; 0 is none. Authored as a picture: '.' for none, '1' to '9'
// and 'a' to 'z' for patches.
class GrassGrid : public CellGrid<uint16_t> {
 public:
  HIDDEN void ReadJson(const Json& rows);
  HIDDEN Json WriteJson() const;
};

// On the logic object of an arena's room.
class StageContentGridData : public Component {
 public:
  GrassGrid Grass;
};

// The grass of the whole arena, in which players hide. Who stands in the same patch sees each other. Patches of
// different rooms have different ids.
class StageContentGridRuntime : public Object {
 public:
  RectFp GrassBounds;

  void InitStartParams(int32_t gridCountX, int32_t gridCountY);
  // Takes over the grass of a room, if it has any.
  void ReadFromStageModel(const GameObject& stageModel, Fp2 stageModelPos, int32_t roomIndex);
  uint16_t GetGrassId(Fp2 pos) const { return grid.Get(PositionToGrid(pos), 0); }

  PROPERTY static constexpr Fp UnitPerGrid() { return Fp(1) / StageContentGridDef::GridsPerUnit; }
  PROPERTY static constexpr Fp UnitPerHalfGrid() { return UnitPerGrid() / 2; }
  static int32_t PositionToGrid(Fp pos) { return static_cast<int32_t>(Fp::FastMul(pos, StageContentGridDef::GridsPerUnit)); }
  HIDDEN static int2 PositionToGrid(Fp2 pos) { return {PositionToGrid(pos.x), PositionToGrid(pos.y)}; }

 private:
  CellGrid<uint16_t> grid;
};

}  // namespace zarn
