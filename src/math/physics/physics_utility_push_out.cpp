/*
 * Finds where a box that overlaps a wall should move to, and tells whether there is such a place.
 * OverlapBoxAndResolve looks for one wall with the physics that PhysicsType selects; the grid of
 * type 3 resolves the overlap itself, while the other types go through a PushOut. There Stuck
 * first picks the nearest open side from the bounds of the wall, then a box cast from that side
 * back to the wall finds where its real shape begins. Type 0 does this in floats with the engine,
 * the others in fixed point with B2Physics2D.
 */
#include <array>
#include <optional>

#include "math/physics/physics_utility.h"
#include "math/physics/stage_markers.h"
#include "math/support/pvp_define.h"

// Out of what a box stands in, and to where: on the side to which the way is shortest, a little beside it.
namespace zarn {
namespace {

constexpr Fp margin = Fp::Point03;

// Fp and Fp2, or float and Vector2.
template <class N, class V> struct Stuck {
  V centre, size;          // of the box
  V wallMin, wallMax;
  V start{}, direction{};  // of the way back to the wall, from beside it
  N length{};

  // False when there is no way out.
  bool ChooseSide(const ColliderOverlapResolve* sides) {
    const N half(0.5), farthest(999);
    // Growing the wall by half the box lets the rest treat the box as its centre alone. A wall
    // over x 0 to 4 and a box 1 wide give left -0.5 and right 4.5; with the centre at x 3.5 the
    // depths are 4 and 1, so right wins over left.
    const V extent{size.x * half, size.y * half};
    const N width = wallMax.x - wallMin.x, height = wallMax.y - wallMin.y;
    const N left = wallMin.x - extent.x, right = wallMax.x + extent.x;
    const N top = wallMax.y + extent.y, bottom = wallMin.y - extent.y;
    struct Way {
      bool isOpen;
      N depth;
      V start, direction;
      N length;
    };
    const N none(0), one(1);
    const Way ways[] = {
        {!sides || sides->PushLeft, centre.x - left, {left, centre.y}, {one, none}, width},
        {!sides || sides->PushRight, right - centre.x, {right, centre.y}, {-one, none}, width},
        {!sides || sides->PushUp, top - centre.y, {centre.x, top}, {none, -one}, height},
        {!sides || sides->PushDown, centre.y - bottom, {centre.x, bottom}, {none, one}, height},
    };
    N least = farthest;
    for (const Way& way : ways) {
      // Strictly less, so on equal depths the earlier entry stays: left, right, up, down.
      if (!way.isOpen || !(way.depth < least)) continue;
      least = way.depth;
      start = way.start;
      direction = way.direction;
      length = way.length;
    }
    // Fails when no open side lies nearer than 999, and also when the least depth is zero or
    // below, as the box then doesn't reach into the bounds.
    return least > none && least < farthest;
  }

  // `hits` are what the box meets on its way back. It stops at a gap before the wall.
  template <class Hits> std::optional<V> StopAt(const Ptr<Component>& wall, const Hits& hits, N gap) const {
    for (const auto& hit : hits) {
      // The start already touches the bounds, so a wall that fills them is hit at about 0 and the
      // way becomes -0.03: a step back, away from the wall.
      const N way = hit.distance - gap;
      if (hit.collider == wall) return start + direction * V(way, way);
    }
    return std::nullopt;
  }
};

// Other colliders on the way take up places too; if the wall isn't among the hits stored, StopAt
// finds no place.
constexpr size_t hitCount = 5;

const ColliderOverlapResolve* SidesOf(const Component& wall) { return wall.GetComponent<ColliderOverlapResolve>().Get(); }

std::optional<Vector2> PushOut(Vector2 point, Vector2 size, float angle, int32_t layerMask, const Ptr<Collider2D>& wall) {
  FSP_TRACK(790, angle, layerMask);
  const Bounds bounds = wall->bounds();
  Stuck<float, Vector2> box{point, size, bounds.min().XY(), bounds.max().XY()};
  if (!box.ChooseSide(SidesOf(*wall))) return std::nullopt;
  std::array<RaycastHit2D, hitCount> hits;
  const int count = Physics2D::BoxCastNonAlloc(box.start, size, angle, box.direction, hits, box.length, layerMask);
  return box.StopAt(wall, std::span(hits).first(static_cast<size_t>(count)), PvpDefine::GetFloatSafe(margin));
}

std::optional<Fp2> PushOut(Fp2 point, Fp2 size, Fp angle, int32_t layerMask, uint32_t worldIdentify) {
  FSP_TRACK(791, point, size, angle, layerMask);
  const Ptr<Component> wall = PhysicsUtility::GetEngineCollider2D(worldIdentify);
  if (!wall) return std::nullopt;
  const Corvex::AABB bounds = PhysicsUtility::B2Physics2D.Find(worldIdentify)->bounds();
  Stuck<Fp, Fp2> box{point, size, bounds.LowerBound, bounds.UpperBound};
  if (!box.ChooseSide(SidesOf(*wall))) return std::nullopt;
  std::array<RaycastHit2DWarp, hitCount> hits;
  const int count = PhysicsUtility::BoxCastNonAlloc(box.start, size, angle, box.direction, hits, box.length, layerMask);
  return box.StopAt(wall, std::span(hits).first(static_cast<size_t>(count)), margin);
}

}  // namespace

bool PhysicsUtility::OverlapBoxAndResolve(Fp2 point, Fp2 size, Fp angle, int32_t layerMask, BoxOverlapResolve& resolve) {
  FSP_TRACK(783, point, size, angle, layerMask);
  // Set before anything can fail, so the caller reads the unmoved position whenever the result is
  // false.
  resolve.PushDestPos = point;
  if (PhysicsType == 3) {
    if (!CollideGridWorld->OverlapBox(point, size, layerMask).hasHit) return false;
    bool shouldPush;
    Fp2 dest;
    CollideGridWorld->ResolveBoxOverlap(point, size, layerMask, shouldPush, dest);
    if (shouldPush) resolve.PushDestPos = dest;
    return shouldPush;
  }
  std::optional<Fp2> dest;
  if (PhysicsType == 0) {
    const Vector2 place = PvpDefine::GetVec2Safe(point), extent = PvpDefine::GetVec2Safe(size);
    const float turn = PvpDefine::GetFloatSafe(angle);
    const Ptr<Collider2D> wall = Physics2D::OverlapBox(place, extent, turn, layerMask);
    const auto found = wall ? PushOut(place, extent, turn, layerMask, wall) : std::nullopt;
    if (found) dest = PvpDefine::GetFp2Safe(*found);
  } else {
    const uint32_t wall = B2Physics2D.OverlapBox(point, size, angle, static_cast<uint32_t>(layerMask));
    if (wall != 0) dest = PushOut(point, size, angle, layerMask, wall);
  }
  if (dest) resolve.PushDestPos = *dest;
  return dest.has_value();
}

}  // namespace zarn
