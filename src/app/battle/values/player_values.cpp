/*
 * Sets the bounds of a scan range from a center with radii, a center with full sizes, or direct
 * limits. The setters all end in SetMinMax and leave Shape alone.
 */
#include "app/battle/values/player_values.h"

#include "engine/core/format.h"

namespace zarn {

BattleTargetScanRange::BattleTargetScanRange(BattleTargetScanShape shape, Fp centerX, Fp centerY, Fp radiusX, Fp radiusY)
    : Shape(shape) {
  SetCenterRadius(centerX, centerY, radiusX, radiusY);
}

void BattleTargetScanRange::SetCenterRadius(Fp centerX, Fp centerY, Fp radiusX, Fp radiusY) {
  SetMinMax(centerX - radiusX, centerY - radiusY, centerX + radiusX, centerY + radiusY);
}

// Centers the range on zero: radii 3 and 1 give x from -3 to 3 and y from -1 to 1.
void BattleTargetScanRange::SetRadius(Fp radiusX, Fp radiusY) { SetMinMax(-radiusX, -radiusY, radiusX, radiusY); }

void BattleTargetScanRange::SetMinMax(Fp minX, Fp minY, Fp maxX, Fp maxY) {
  RangeX = {minX, maxX};
  RangeY = {minY, maxY};
}

void BattleTargetScanRange::SetCenterSize2(Fp centerX, Fp centerY, Fp sizeX, Fp sizeY) {
  // Sizes are full extents, hence the halving: center 5 with size 4 spans 3 to 7.
  SetCenterRadius(centerX, centerY, sizeX * Fp::Point5, sizeY * Fp::Point5);
}

std::string BattleTargetScanRange::ToString() const {
  return Format("{0}: x=[{1},{2}], y=[{3},{4}]", Shape, RangeX.Min, RangeX.Max, RangeY.Min, RangeY.Max);
}

}  // namespace zarn
