/*
 * Answers questions about the ground by casting rays downwards: how far below it lies, where an
 * actor would stand on it, and how far one can walk along it. The casts go through RayCastGround
 * or BoxCastGround, where a layer mask of 0 means the default ground layers. Walking checks split
 * by distance into a long one that samples the way and a short one that looks only at the
 * destination.
 */
#include "app/battle/actor/actor_define.h"
#include "app/battle/core/battle_utils.h"
#include "math/physics/physics_utility.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

using ResType = BattleUtils::CheckGroundHeightContinuityResult::ResType;

constexpr Fp2 down{0, -1};

int32_t GroundMask(int32_t layerMask) {
  using Mask = LayerHelper::LayerMaskEx;
  return layerMask != 0 ? layerMask : static_cast<int32_t>(Mask::Solid | Mask::Passable | Mask::AirWall);
}

Fp SnapToGrid(Fp x) {
  constexpr Fp density = BattleUtils::PlatformMoveCheckSnapToGridDensity;
  return MathFp::round(x * density) / density;
}

struct Sample {
  bool isMovable;
  Fp distance;
};

}  // namespace

RaycastHit2DWarp BattleUtils::RayCastGround(Fp2 from, Fp2 dir, Fp dist, int32_t layerMask, bool defaultPhysics) {
  FSP_TRACK(304, from, dir, dist, layerMask);
  return PhysicsUtility::Raycast(from, dir, dist, GroundMask(layerMask), defaultPhysics);
}

RaycastHit2DWarp BattleUtils::BoxCastGround(Fp2 from, Fp2 size, Fp angle, Fp2 dir, Fp dist, int32_t layerMask) {
  FSP_TRACK(305, from, size, angle, dir, dist, layerMask);
  return PhysicsUtility::BoxCast(from, size, angle, dir, dist, GroundMask(layerMask));
}

// A miss returns maxDist, so a caller that must notice missing ground has to pass a maxDist above
// the largest height it accepts.
Fp BattleUtils::GroundHeight(Fp2 pos, Fp maxDist, bool defaultPhysics) {
  FSP_TRACK(306, pos, maxDist);
  const RaycastHit2DWarp hit = RayCastGround(pos, down, maxDist, 0, defaultPhysics);
  return hit ? hit.distance : maxDist;
}

// Places pos ActorGroudMargin above the surface rather than on it. On a miss pos stays as it was.
bool BattleUtils::SnapToGround(Fp2& pos, Fp maxDist, int32_t layerMask, bool defaultPhysics) {
  FSP_TRACK(307, pos, maxDist, layerMask);
  const RaycastHit2DWarp hit = RayCastGround(pos, down, maxDist, layerMask, defaultPhysics);
  if (hit) pos.y = pos.y - hit.distance + ActorDefine::ActorGroudMargin;
  return static_cast<bool>(hit);
}

bool BattleUtils::SnapToGround(Vector2& pos, float maxDist) {
  Fp2 exact = PvpDefine::GetFp2Unknown(pos);
  const bool isFound = SnapToGround(exact, PvpDefine::GetFpEditor(maxDist), 0, true);
  if (isFound) pos = PvpDefine::GetVec2Unknown(exact);
  return isFound;
}

// A miss within 100 units is not reported: addHeight is then added to the height that came in.
Fp2 BattleUtils::SnapToGroundSimple(Fp2 pos, Fp addHeight, bool defaultPhysics) {
  FSP_TRACK(308, pos, addHeight);
  SnapToGround(pos, 100, 0, defaultPhysics);
  return {pos.x, pos.y + addHeight};
}

// Walks outwards from startPos on both sides and stops each side at its first bad probe, so a
// range never spans a gap that a probe has met. Heights are measured against the ground under the
// start, not against the previous probe, so a long slope also ends the range. With an interval of
// 1 and a maxDistance of 3, the probes fall at 1 and 2.
BattleUtils::GroundRangeQuery BattleUtils::QueryMovableRangeX(Fp2 startPos, Fp checkIntervalX, Fp maxDistance) {
  FSP_TRACK(309, startPos, checkIntervalX, maxDistance);
  const Fp up = ActorDefine::ActorStepUpHeight, tolerance = up + ActorDefine::ActorStepDownHeight;
  GroundRangeQuery found;
  found.GroundY = startPos.y - GroundHeight(startPos);
  found.GroundX.Min = found.GroundX.Max = startPos.x;
  // Without this lower bound an interval of 0 would keep the loops below from ending.
  const Fp interval = MathFp::max(checkIntervalX, Fp::Point1);
  const auto explore = [&](Fp side, Fp& end) {
    for (Fp distance = interval; distance < maxDistance; distance += interval) {
      const Fp x = startPos.x + side * distance;
      // The ray is 1 longer than the tolerance, so a miss reads as too deep. A height near 0 means
      // the ground rises by the full step up or more.
      const Fp height = GroundHeight({x, found.GroundY + up}, tolerance + Fp::One);
      if (height > tolerance || height <= Fp::Point01) return;
      end = x;
    }
  };
  explore(1, found.GroundX.Max);
  explore(-1, found.GroundX.Min);
  return found;
}

BattleUtils::CheckGroundHeightContinuityResult BattleUtils::CheckGroundHeightContinuity(Fp2 startPos, Fp destX, Fp colliderW,
                                                                                        Fp minStepY, Fp maxStepY) {
  FSP_TRACK(310, startPos, destX, colliderW, minStepY, maxStepY);
  const Fp half = colliderW * Fp::Point5;
  return Fp::Abs(startPos.x - destX) >= half ? CheckLongMove(startPos, destX, half, minStepY, maxStepY)
                                             : CheckShortMove(startPos, destX, half, minStepY, maxStepY);
}

BattleUtils::CheckGroundHeightContinuityResult BattleUtils::CheckLongMove(Fp2 startPos, Fp destX, Fp half, Fp minStepY,
                                                                          Fp maxStepY) {
  constexpr Fp margin = ActorDefine::ActorGroudMargin;
  const Fp dir(Fp::Sign(destX - startPos.x));
  const Fp start = SnapToGrid(startPos.x + dir * half), fallback = start + half;
  if (GroundHeight({start, startPos.y}, 1) > ActorDefine::ActorStepDownHeight) return {ResType::InvalidReq, fallback};

  const Fp total = Fp::Abs(start - destX), step = MathFp::max(half, Fp::Point1);
  static List<Sample> samples;  // stays for its memory: actors that move ask every frame
  // The list is shared by all calls, so samples of the last one must go first, and two calls must
  // not overlap.
  samples.clear();
  Fp height = startPos.y;
  // Each probe starts maxStepY above the last good height. A hit at least margin below that start
  // means a rise of no more than maxStepY, and the length of the ray limits the drop to minStepY.
  // A bad probe leaves height alone, so the next is again compared with the last good ground.
  const auto probe = [&](Fp distance) {
    const RaycastHit2DWarp hit =
        RayCastGround({start + dir * distance, height + maxStepY}, down, maxStepY + minStepY + margin, 0, false);
    const bool isMovable = hit && hit.distance >= margin;
    samples.push_back({isMovable, distance});
    if (isMovable) height = hit.point.y + margin;
    return isMovable;
  };
  bool wasMovable = true;  // one bad step is walked over
  // Two bad probes in a row end the walk. With half 0.5 and total 1.7 the probes fall at 0.5, 1
  // and 1.5, and the destination itself is tried only if the one at 1.5 was good. Should it fail
  // there, the search backwards gives Blocked at 1.5.
  for (Fp distance = step; distance < total; distance += step) {
    const bool isMovable = probe(distance);
    if (!isMovable && !wasMovable) break;
    wasMovable = isMovable;
  }
  if (!samples.empty() && samples.back().isMovable) probe(total);

  for (int i = samples.Count(); i-- > 0;) {
    const Sample& last = samples[i];
    if (last.isMovable) return {last.distance >= total ? ResType::Movable : ResType::Blocked, start + dir * last.distance};
  }
  return {ResType::Movable, fallback};
}

BattleUtils::CheckGroundHeightContinuityResult BattleUtils::CheckShortMove(Fp2 startPos, Fp destX, Fp half, Fp minStepY,
                                                                           Fp maxStepY) {
  const Fp dir(Fp::Sign(destX - startPos.x)), range = maxStepY + minStepY;
  const Fp start = SnapToGrid(startPos.x - dir * half);
  if (GroundHeight({start, startPos.y}, 1) > ActorDefine::ActorStepDownHeight) return {ResType::InvalidReq, start + half};
  bool isGood = false, isBad = false;
  // Ground under either the destination or the leading edge is enough, so an actor may stand
  // partly over a drop. A ray that starts inside something, with distance 0, blocks the move
  // whatever the other one finds.
  for (const Fp x : {destX, destX + dir * half}) {
    const RaycastHit2DWarp hit =
        RayCastGround({x, startPos.y + maxStepY}, down, range + ActorDefine::ActorGroudMargin, 0, false);
    isGood |= hit && hit.distance < range;
    isBad |= hit && hit.distance <= Fp::Zero;
  }
  return isGood && !isBad ? CheckGroundHeightContinuityResult{ResType::Movable, destX}
                          : CheckGroundHeightContinuityResult{ResType::Blocked, startPos.x};
}

}  // namespace zarn
