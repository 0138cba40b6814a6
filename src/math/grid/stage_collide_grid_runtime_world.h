#pragma once

#include "engine/physics2d/collider2d.h"
#include "fixed/rect_fp.h"
#include "math/grid/stage_collide_grid.h"

namespace zarn {

struct CollideGridRaycastHit2D {
  bool hasHit = false;
  HIDDEN int2 cell;
  Fp distance;
  Fp2 normal{0, 1};
  Fp2 point;
  Fp fraction;        // of the way, which ends after MaxCastLen
  uint8_t flags = 0;  // of the cells that were hit; 0 at the edge of the grid
};

struct CollideGridOverlapResult {
  bool hasHit = false;
  HIDDEN int2 cell;
  Fp2 point;
  uint8_t flags = 0;
};

// The arena's ground and walls: cells of a fifth of a unit, from the origin to the right and up. All boxes are
// upright. Layer masks select solid and passable cells.
//
// Where a cell begins is a multiple of UnitPerGrid, a hair less than a fifth; which cell a position lies in is
// reckoned in exact fifths. Players' clients must agree in this, too.
class StageCollideGridRuntimeWorld : public Object {
 public:
  static constexpr uint8_t DefaultBlockerGrid = 1, DefaultSpaceGrid = 0;  // solid, as all outside; empty
  static constexpr int32_t MaxCastLen = 200;      // casts end there
  static constexpr int32_t MaxResolvePushLen = 2; // how far boxes are pushed at most
  static constexpr Fp GridSnapMargin = Fp::Point0001;

  RectFp WorldBounds;

  void InitStartParams(int32_t gridCountX, int32_t gridCountY);
  // Copies a room with its lower left cell to the given one.
  void BlitContent(int32_t gridStartX, int32_t gridStartY, const StageCollideGridBuffer& source);

  PROPERTY int32_t Width() const { return grid.Width(); }
  PROPERTY int32_t Height() const { return grid.Height(); }
  PROPERTY static constexpr Fp UnitPerGrid() { return Fp(1) / StageCollideGridDef::GridsPerUnit; }
  PROPERTY static constexpr Fp UnitPerHalfGrid() { return UnitPerGrid() / 2; }
  HIDDEN uint8_t Get(int2 cell, uint8_t outsideReturn) const { return grid.Get(cell, outsideReturn); }
  static int32_t PositionToGrid(Fp pos) { return static_cast<int32_t>(Fp::FastMul(pos, StageCollideGridDef::GridsPerUnit)); }
  HIDDEN static int2 PositionToGrid(Fp2 pos) { return {PositionToGrid(pos.x), PositionToGrid(pos.y)}; }
  HIDDEN static Fp2 GridMin(int2 cell) { return {Fp::FastMul(cell.x, UnitPerGrid()), Fp::FastMul(cell.y, UnitPerGrid())}; }
  HIDDEN static Fp2 GridCenter(int2 cell) {
    const Fp2 min = GridMin(cell);
    return {Fp::FastAdd(min.x, UnitPerHalfGrid()), Fp::FastAdd(min.y, UnitPerHalfGrid())};
  }

  // What lies outside the grid is solid to rays. Boxes hit its edge whatever the mask.
  CollideGridRaycastHit2D Raycast(Fp2 origin, Fp2 direction, Fp distance, int32_t layerMask) const;
  // Only finds cells that the box comes to, not those that it covers at first.
  CollideGridRaycastHit2D BoxCast(Fp2 center, Fp2 size, Fp2 direction, Fp distance, int32_t layerMask) const;
  CollideGridOverlapResult OverlapBox(Fp2 origin, Fp2 size, int32_t layerMask) const;
  // The nearest place for a box that is stuck. `shouldPush` is false when there is none near.
  void ResolveBoxOverlap(Fp2 point, Fp2 size, int32_t layerMask, bool& shouldPush, Fp2& pushDest) const;

  // A collider in the place of a cell. There is one for all cells: it is good until the next call.
  HIDDEN Ptr<BoxCollider2D> GetColliderByGrid(int2 grPos, uint8_t gridFlag) const;

 private:
  // Cells from min to max, both included.
  struct CellBox {
    int2 min, max;

    CellBox Moved(int2 step) const;
  };
  struct Found {
    CellBox where;
    uint8_t flags = 0;  // of all
  };
  struct Face {
    Fp fraction, distance;
    Fp2 normal;
  };

  std::optional<Found> FindCells(CellBox box, uint8_t mask) const;
  uint8_t MergeFlags(CellBox box, uint8_t mask) const;
  bool IsFree(CellBox box, uint8_t mask) const;
  static Face FaceOfStep(int2 from, int2 step, Fp2 origin, Fp2 direction, Fp length);
  Fp2 PushInside(CellBox box, Fp2 point, Fp2 half) const;

  CellGrid<uint8_t> grid;
};

}  // namespace zarn
