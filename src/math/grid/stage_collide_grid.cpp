/*
 * Translates stage rows between letters and cell flags. Reading first fills the whole grid, then
 * marks the open sides of each collider, since that needs all neighbours. Writing leaves these
 * marks out, as reading derives them again.
 */
#include "math/grid/stage_collide_grid.h"

namespace zarn {

using Def = StageCollideGridDef;
using Flags = Def::GridFlags;

namespace {

uint8_t CellOf(char letter, const Json& row) {
  switch (letter) {
    case '.': return static_cast<uint8_t>(Flags::None);
    case '#': return static_cast<uint8_t>(Flags::Solid);
    case '=': return static_cast<uint8_t>(Flags::Platform);
    default: row.Fail(std::string("no cell is written as ") + letter);
  }
}

}  // namespace

void StageCollideGridBuffer::ReadJson(const Json& rows) {
  ReadRows(rows, &CellOf);
  constexpr std::pair<int2, Flags> sides[] = {
      {{-1, 0}, Flags::NormalL}, {{1, 0}, Flags::NormalR}, {{0, 1}, Flags::NormalU}, {{0, -1}, Flags::NormalD}};
  for (int32_t y = 0; y < Height(); ++y) {
    for (int32_t x = 0; x < Width(); ++x) {
      uint8_t cell = Get({x, y}, 0);
      if (!Def::GridIsCollider(cell)) continue;
      const bool isSolid = Def::GridGetFlag(cell, Flags::Solid);
      for (const auto& [step, normal] : sides) {
        // Outside counts as solid, so a cell at the border gets no normal towards it.
        const bool isFree = !Def::GridIsCollider(Get({x + step.x, y + step.y}, static_cast<uint8_t>(Flags::Solid)));
        // With free cells all round, '#' gets four normals and '=' only the upper one.
        if (isFree && (isSolid || normal == Flags::NormalU)) cell |= static_cast<uint8_t>(normal);
      }
      Set({x, y}, cell);
    }
  }
}

Json StageCollideGridBuffer::WriteJson() const {
  return WriteRows([](uint8_t cell) {
    return Def::GridGetFlag(cell, Flags::Solid) ? '#' : Def::GridGetFlag(cell, Flags::Platform) ? '=' : '.';
  });
}

}  // namespace zarn
