/*
 * Answers rays, box casts, overlap tests and push-outs on one array of cell flags. InitStartParams
 * sizes the grid, BlitContent copies rooms into it, and the queries only read it. Each query turns
 * its layer mask into cell bits first. Rays and moving boxes then walk from cell to cell and
 * reckon the exact hit from the grid line they cross, while a stuck box is tried at shifted cell
 * ranges until one is free. GetColliderByGrid alone leads back to the engine's physics.
 */
#include "math/grid/stage_collide_grid_runtime_world.h"

#include <algorithm>

#include "engine/scene/game_object.h"
#include "fixed/fp_math.h"
#include "math/grid/grid_move_iterator.h"
#include "math/physics/layer_helper.h"

namespace zarn {

using Def = StageCollideGridDef;
using Flags = Def::GridFlags;

namespace {

// Only a backstop: with a direction of length one, 200 units at 5 cells each cross 1000 grid lines
// along an axis and about 1414 on a diagonal.
constexpr int longestWalk = 9999;  // steps

// The bits are those of GridFlags::Solid and Platform, so a mask with both layers gives 3. One
// with neither gives 0, which matches no cell.
uint8_t LayerMaskToGridFlag(int32_t layerMask) {
  const bool isSolid = (layerMask & LayerHelper::LayerMaskEx::Solid) != 0;
  const bool isPassable = (layerMask & LayerHelper::LayerMaskEx::Passable) != 0;
  return static_cast<uint8_t>(isSolid | isPassable << 1);
}

// The fraction of a hit refers to this shortened length: a cast over 500 that hits at 50 has the
// fraction 0.25, not 0.1.
Fp LengthOf(Fp distance) {
  constexpr Fp longest = StageCollideGridRuntimeWorld::MaxCastLen;
  return distance < longest ? distance : longest;
}

// Rounds up: a size of 0.5 takes 3 cells, a size of 1 takes 5.
int32_t CellsAcross(Fp size) { return static_cast<int32_t>(MathFp::ceil(size * Def::GridsPerUnit)); }

int2 operator+(int2 a, int2 b) { return {a.x + b.x, a.y + b.y}; }

}  // namespace

void StageCollideGridRuntimeWorld::InitStartParams(int32_t gridCountX, int32_t gridCountY) {
  grid.Allocate(gridCountX, gridCountY);
  WorldBounds = {0, 0, gridCountX * UnitPerGrid(), gridCountY * UnitPerGrid()};
}

void StageCollideGridRuntimeWorld::BlitContent(int32_t gridStartX, int32_t gridStartY,
                                               const StageCollideGridBuffer& source) {
  // Empty cells of the source replace the old ones too, so where rooms overlap, the last one
  // copied counts.
  grid.Blit({gridStartX, gridStartY}, source, [](uint8_t, uint8_t cell) { return cell; });
}

// Where a way crosses the side of a cell by which it leaves it.
StageCollideGridRuntimeWorld::Face StageCollideGridRuntimeWorld::FaceOfStep(int2 from, int2 step, Fp2 origin, Fp2 direction,
                                                                            Fp length) {
  const bool isColumn = step.x != 0;
  // A step right or up crosses the line at from + 1, a step left or down the line at from itself.
  const int32_t line = isColumn ? from.x + std::max(step.x, 0) : from.y + std::max(step.y, 0);
  const Fp start = isColumn ? origin.x : origin.y, speed = isColumn ? direction.x : direction.y;
  const Fp fraction = (line * UnitPerGrid() - start) / (speed * length);
  return {fraction, fraction * length, {-step.x, -step.y}};
}

CollideGridRaycastHit2D StageCollideGridRuntimeWorld::Raycast(Fp2 origin, Fp2 direction, Fp distance,
                                                              int32_t layerMask) const {
  const uint8_t mask = LayerMaskToGridFlag(layerMask);
  int2 cell = PositionToGrid(origin);
  // No side was crossed yet, so the normal is the reversed direction. Outside the grid the flags
  // are solid, and a mask of passable cells alone does not stop there.
  if (const uint8_t flags = Get(cell, DefaultBlockerGrid); flags & mask)
    return {true, cell, 0, -direction, origin, 0, flags};
  const Fp length = LengthOf(distance);
  GridMoveIterator walk(origin, origin + direction * Fp2(length));
  for (int i = 0; i < longestWalk; ++i) {
    const std::optional<int2> step = walk.Next();
    if (!step) break;
    const int2 next = cell + *step;
    if (const uint8_t flags = Get(next, DefaultBlockerGrid); flags & mask) {
      const Face face = FaceOfStep(cell, *step, origin, direction, length);
      return {true, next, face.distance, face.normal, origin + direction * Fp2(face.distance), face.fraction, flags};
    }
    cell = next;
  }
  return {};
}

// The cells of the mask in a part of one row or column. A part that sticks out of the grid is found at its end
// there, without flags.
std::optional<StageCollideGridRuntimeWorld::Found> StageCollideGridRuntimeWorld::FindCells(CellBox box, uint8_t mask) const {
  const auto [min, max] = box;
  // The edge is tested before any cell and ignores the mask. If several sides stick out, left
  // counts first, then right, below and above.
  if (min.x < 0) return Found{{min, {min.x, max.y}}};
  if (max.x >= Width()) return Found{{{max.x, min.y}, max}};
  if (min.y < 0) return Found{{min, {max.x, min.y}}};
  if (max.y >= Height()) return Found{{{min.x, max.y}, max}};
  std::optional<Found> found;
  for (int32_t y = min.y; y <= max.y; ++y) {
    for (int32_t x = min.x; x <= max.x; ++x) {
      const uint8_t flags = Get({x, y}, 0);
      if (!(flags & mask)) continue;
      // The first match can serve as min because the box is one cell wide or high. Matches at x 2
      // and 5 give the range 2 to 5, gap included.
      if (!found) found = Found{{{x, y}, {x, y}}};
      found->where.max = {std::max(found->where.max.x, x), std::max(found->where.max.y, y)};
      found->flags |= flags;
    }
  }
  return found;
}

CollideGridRaycastHit2D StageCollideGridRuntimeWorld::BoxCast(Fp2 center, Fp2 size, Fp2 direction, Fp distance,
                                                              int32_t layerMask) const {
  const uint8_t mask = LayerMaskToGridFlag(layerMask);
  const Fp length = LengthOf(distance);
  const Fp2 half = size * Fp2(Fp::Point5);
  const bool goesRight = direction.x >= Fp(), goesUp = direction.y >= Fp();
  // The corner that leads walks; the rest of the box lies behind it.
  const Fp2 corner{goesRight ? center.x + half.x : center.x - half.x, goesUp ? center.y + half.y : center.y - half.y};
  // Cells besides the corner's own. A box of width 1 that goes right has 4 columns behind it, so
  // behindMin.x is -4 and behindMax.x is 0.
  const int32_t columns = CellsAcross(size.x) - 1, rows = CellsAcross(size.y) - 1;
  const int2 behindMin{goesRight ? -columns : 0, goesUp ? -rows : 0};
  const int2 behindMax{goesRight ? 0 : columns, goesUp ? 0 : rows};

  int2 cell = PositionToGrid(corner);
  // Looks at the leading corner alone, and at the edge of the grid, not at the mask.
  if (!grid.IsInside(cell)) return {true, cell, 0, -direction, corner, 0, DefaultBlockerGrid};
  GridMoveIterator walk(corner, corner + direction * Fp2(length));
  for (int i = 0; i < longestWalk; ++i) {
    const std::optional<int2> step = walk.Next();
    if (!step) break;
    const int2 next = cell + *step;
    // A step in x brings the box into one new column, a step in y into one new row, so only that
    // strip has to be searched.
    const CellBox entered = step->x != 0 ? CellBox{{next.x, next.y + behindMin.y}, {next.x, next.y + behindMax.y}}
                                         : CellBox{{next.x + behindMin.x, next.y}, {next.x + behindMax.x, next.y}};
    if (const std::optional<Found> found = FindCells(entered, mask)) {
      const auto [min, max] = found->where;
      const Face face = FaceOfStep(cell, *step, corner, direction, length);
      // The cell is the middle of the range that was hit. The point is where the leading corner
      // stops, not the center; the distance holds for both.
      return {true,        {(min.x + max.x) / 2, (min.y + max.y) / 2}, face.distance,
              face.normal, corner + direction * Fp2(face.distance),    face.fraction,
              found->flags};
    }
    cell = next;
  }
  return {};
}

CollideGridOverlapResult StageCollideGridRuntimeWorld::OverlapBox(Fp2 origin, Fp2 size, int32_t layerMask) const {
  const Fp2 corner = origin - size * Fp2(Fp::Point5);
  // An upper edge right on a grid line takes in the cell beyond it: a box from 0 to 1 covers cells
  // 0 to 5.
  const int2 min = PositionToGrid(corner), max = PositionToGrid(corner + size);
  if (min.x < 0 || min.y < 0) return {true, min, GridMin(min), DefaultBlockerGrid};
  const Fp2 farCorner = GridMin(max) + Fp2(UnitPerGrid());
  if (max.x >= Width() || max.y >= Height()) return {true, max, farCorner, DefaultBlockerGrid};
  const uint8_t mask = LayerMaskToGridFlag(layerMask);
  for (int32_t y = min.y; y <= max.y; ++y) {
    for (int32_t x = min.x; x <= max.x; ++x) {
      // Cell and point give the upper right end of the covered range; only the flags are those of
      // the first matching cell.
      if (const uint8_t flags = Get({x, y}, 0); flags & mask) return {true, max, farCorner, flags};
    }
  }
  return {};
}

StageCollideGridRuntimeWorld::CellBox StageCollideGridRuntimeWorld::CellBox::Moved(int2 step) const {
  return {min + step, max + step};
}

// Joins the flags of all matching cells, so one cell with a free side opens that side to the whole
// box.
uint8_t StageCollideGridRuntimeWorld::MergeFlags(CellBox box, uint8_t mask) const {
  const std::optional<Found> found = FindCells(box, mask);
  return found ? found->flags : 0;
}

// A box that sticks out to the side meets the other end of the next row, and one that sticks out above or
// below is free there. All clients agree in this.
bool StageCollideGridRuntimeWorld::IsFree(CellBox box, uint8_t mask) const {
  const std::vector<uint8_t>& cells = grid.Cells();
  for (int32_t y = box.min.y; y <= box.max.y; ++y) {
    for (int32_t x = box.min.x; x <= box.max.x; ++x) {
      // Reckoned in 64 bits, so the product cannot overflow. The first index out of range ends the
      // search as free, whatever the later cells hold.
      const int64_t index = x + int64_t{y} * Width();
      if (index < 0 || index >= std::ssize(cells)) return true;
      if (cells[static_cast<size_t>(index)] & mask) return false;
    }
  }
  return true;
}

// An axis on which the box fits keeps its coordinate. If it sticks out at both ends, the right or
// upper one wins, being set last. With a half width of 0.5, a box beyond the left edge goes to x
// 0.51. The cells there are not looked at.
Fp2 StageCollideGridRuntimeWorld::PushInside(CellBox box, Fp2 point, Fp2 half) const {
  const Fp2 room = half + Fp2(Def::MarginFp);
  Fp2 dest = point;
  if (box.min.x < 0) dest.x = room.x;
  if (box.max.x >= Width()) dest.x = Width() * UnitPerGrid() - room.x;
  if (box.min.y < 0) dest.y = room.y;
  if (box.max.y >= Height()) dest.y = Height() * UnitPerGrid() - room.y;
  return dest;
}

void StageCollideGridRuntimeWorld::ResolveBoxOverlap(Fp2 point, Fp2 size, int32_t layerMask, bool& shouldPush,
                                                     Fp2& pushDest) const {
  struct Way {
    int2 step;
    uint8_t normals;
  };
  constexpr auto L = static_cast<uint8_t>(Flags::NormalL), R = static_cast<uint8_t>(Flags::NormalR);
  constexpr auto U = static_cast<uint8_t>(Flags::NormalU), D = static_cast<uint8_t>(Flags::NormalD);
  // The order decides between ways of equal length: up comes first, and straight ways come before
  // slanted ones, which need both of their sides.
  constexpr Way ways[] = {{{0, 1}, U},      {{0, -1}, D},      {{1, 0}, R},     {{-1, 0}, L},
                          {{-1, 1}, L | U}, {{-1, -1}, L | D}, {{1, 1}, R | U}, {{1, -1}, R | D}};

  const Fp2 half{size.x / 2, size.y / 2};
  // Floor takes -0.1 to cell -1, which the edge test below relies on; a plain cast could not be
  // trusted to. An upper edge at 1.0 ends in cell 4, so cells that are merely touched do not
  // count.
  const auto below = [](Fp x) { return static_cast<int32_t>(MathFp::floor(x * Def::GridsPerUnit)); };
  const CellBox box{{below(point.x - half.x), below(point.y - half.y)},
                    {CellsAcross(point.x + half.x) - 1, CellsAcross(point.y + half.y) - 1}};
  shouldPush = true;
  if (box.min.x < 0 || box.min.y < 0 || box.max.x >= Width() || box.max.y >= Height()) {
    pushDest = PushInside(box, point, half);
    return;
  }

  const uint8_t mask = LayerMaskToGridFlag(layerMask);
  const uint8_t flags = MergeFlags(box, mask);
  // Along an axis on which it is moved, the box ends a little beside the cells that it leaves.
  const auto moved = [](int32_t step, int32_t length, int32_t min, int32_t max, Fp at, Fp extent) {
    // A box of height 1 at y 1.5 covers rows 5 to 9. One cell up puts its center at about 6 * 0.2
    // + 0.5 + 0.01 = 1.71, one cell down at 9 * 0.2 - 0.5 - 0.01 = 1.29.
    if (step > 0) return (min + length) * UnitPerGrid() + extent + Def::MarginFp;
    if (step < 0) return (max + 1 - length) * UnitPerGrid() - extent - Def::MarginFp;
    return at;
  };
  // Tries every way at one length before the next, up to 10 cells, so a slanted way of 1 beats a
  // straight one of 2. A box on no matching cell has no flags, passes no way and ends with
  // shouldPush false.
  for (int32_t length = 1; length <= MaxResolvePushLen * Def::GridsPerUnit; ++length) {
    for (const auto& [step, normals] : ways) {
      if ((flags & normals) != normals || !IsFree(box.Moved({step.x * length, step.y * length}), mask)) continue;
      pushDest = {moved(step.x, length, box.min.x, box.max.x, point.x, half.x),
                  moved(step.y, length, box.min.y, box.max.y, point.y, half.y)};
      return;
    }
  }
  shouldPush = false;
  pushDest = {};
}

Ptr<BoxCollider2D> StageCollideGridRuntimeWorld::GetColliderByGrid(int2 grPos, uint8_t gridFlag) const {
  constexpr std::string_view name = "_StageCollideGridRuntimeWorld";
  if (!Def::GridIsCollider(gridFlag)) return nullptr;
  static Ptr<BoxCollider2D> collider;
  if (!collider) {
    const Ptr<GameObject> present = GameObject::Find(name);
    const Ptr<GameObject> object = present ? present : GameObject::Create(std::string(name));
    object->SetActive(false);
    collider = object->GetOrAddComponent<BoxCollider2D>();
  }
  const bool isSolid = Def::GridGetFlag(gridFlag, Flags::Solid);
  collider->gameObject().layer =
      static_cast<int>(isSolid ? LayerHelper::ObjectLayer::Solid : LayerHelper::ObjectLayer::Passable);
  const float size = static_cast<float>(UnitPerGrid());
  // The offset is the middle of the cell: cell (5, 0) gives about (1.1, 0.1).
  collider->SetOffset(Vector2(Def::GridToFloat(grPos.x), Def::GridToFloat(grPos.y)) + Vector2(size, size) * 0.5f);
  collider->SetSize({size, size});
  return collider;
}

}  // namespace zarn
