/*
 * Small rules that turn stage cells and stripe segments into other forms: a shape, a cost, a
 * colour, or the finer boundary grid. They keep no state, and results depend on the arguments or
 * the segment's own fields.
 */
#include "app/worldgen/stage/stage_boundary_gen.h"

#include "app/worldgen/stage/stage_info_store.h"

namespace zarn {

DecorateStripeSegmentType DecorateStripeSegment::SegType() const {
  using enum WorldGenAxisDirection;
  using enum DecorateStripeSegmentType;
  const auto flows = [this](WorldGenAxisDirection direction) { return FlowIn == direction || FlowOut == direction; };
  // The flows name sides of the cell, so opposite ones make a straight piece. With the normal Up,
  // Left and Up give CornerInGround, while Left and Down give CornerOutGround.
  if (FlowIn == WorldGenDefine::AxisDirNegative(FlowOut)) return Line;
  if (flows(SurfaceNormal)) return flows(Up) ? CornerInGround : CornerInCeiling;
  return flows(Down) ? CornerOutGround : CornerOutCeiling;
}

int32_t StageBoundaryGen::cellTypeToConnectCost(StageCellType type) {
  if (type == StageCellType::Undefined) return 1;
  return IsOpenSpace(type) ? 0 : -1;
}

Color StageBoundaryGen::CellTypeToColor(StageCellType type) {
  switch (type) {
    case StageCellType::GatePath: return {1, 0.92156863f, 0.015686275f, 1};
    case StageCellType::FixWall: return {0, 0, 0, 1};
    case StageCellType::Wall: return {0.4f, 0.4f, 0.4f, 1};
    default: return {1, 1, 1, 1};
  }
}

void StageBoundaryGen::logicalCellToBoundaryCollisionField(const StageCellField& srcField,
                                                           Field2D<int32_t>& boundaryColField) {
  // Throws when the source has no cells, as Allocate refuses a size below 1.
  boundaryColField.Allocate(srcField.Width * 2, srcField.Height * 2);
  boundaryColField.ForeachPixelModify([&](int32_t x, int32_t y, int32_t) {
    // Halving the place copies a source cell to a block of 2 x 2: cell (1, 0) fills x 2 to 3 and y
    // 0 to 1.
    return static_cast<int32_t>(srcField.Get(x / 2, y / 2, StageCell::Zero).CellType);
  });
}

List<MapObjectData> StageBoundaryGen::generateObjsData(Ptr<MapCellData>, Ptr<MapLogicalRoot>) { return {}; }

}  // namespace zarn
