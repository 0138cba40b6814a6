#pragma once

#include "engine/scene/component.h"
#include "fixed/fp.h"
#include "math/grid/cell_grid.h"

namespace zarn {

struct StageCollideGridDef {
  enum class GridFlags : uint8_t {
    None = 0,
    Solid = 1,
    Platform = 2,
    // Through which sides of the cell a box may be pushed out.
    NormalL = 4,
    NormalR = 8,
    NormalU = 16,
    NormalD = 32,
  };

  static constexpr int32_t GridsPerUnit = 5;
  static constexpr float Margin = 0.01f;  // between a cell and what was pushed out of it
  static constexpr Fp MarginFp = Fp::Point01;

  static constexpr bool GridGetFlag(uint8_t grid, GridFlags flag) { return (grid & static_cast<uint8_t>(flag)) != 0; }
  static constexpr uint8_t GridSetFlag(uint8_t grid, GridFlags flag, bool setOne) {
    const int bit = static_cast<int>(flag);
    return static_cast<uint8_t>(setOne ? grid | bit : grid & ~bit);
  }
  static constexpr bool GridIsCollider(uint8_t grid) { return (grid & 3) != 0; }
  static constexpr float GridToFloat(int32_t grid) { return static_cast<float>(grid) / GridsPerUnit; }
};

// The cells of a room as flags. Authored as a picture: '#' is solid, '=' a platform, '.' nothing. Boxes leave
// a solid cell through each side that is free, a platform only upwards, and none out of the room.
class StageCollideGridBuffer : public CellGrid<uint8_t> {
 public:
  HIDDEN void ReadJson(const Json& rows);
  HIDDEN Json WriteJson() const;
};

// On the logic object of an arena's room.
class StageCollideGridData : public Component {
 public:
  StageCollideGridBuffer m_Content;
};

}  // namespace zarn
