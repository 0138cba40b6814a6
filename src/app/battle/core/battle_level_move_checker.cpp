/*
 * Answers how far an actor can walk towards an x and remembers the ground explored so far as
 * rectangles. A query casts a box down to find the ground, takes the platform that holds the hit
 * point or starts a new one there, widens it towards the goal if that side is still open, and cuts
 * the goal off at the platform's edge. The platforms stay until Clear, so later queries on the
 * same ground can skip the exploring.
 */
#include "app/battle/core/battle_level_move_checker.h"

#include "app/battle/actor/actor_define.h"
#include "app/battle/core/battle_utils.h"
#include "engine/core/format.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

using ResType = BattleUtils::CheckGroundHeightContinuityResult::ResType;

BattleUtils::CheckGroundHeightContinuityResult Explore(Fp from, const RectFp& rect, Fp destX) {
  // The probe starts at the middle height of the rectangle. For a platform made from a hit that is
  // the ground itself: ground at y 2 with a YStep of 0.5 gives a rectangle from 1.75 to 2.25,
  // middle 2.
  constexpr Fp step = ActorDefine::ActorStepUpHeight;
  return BattleUtils::CheckGroundHeightContinuity({from, rect.center().y}, destX, 1, step, step);
}

}  // namespace

std::string BattleLevelMoveChecker::MovablePlatform::ToString() const {
  return Format("{0},{1},{2}", Rect.ToString(), LeftOpen, RightOpen);
}

void BattleLevelMoveChecker::AddClosedRange(RectFp rect) {
  FSP_TRACK(249);
  auto platform = MakeRef<MovablePlatform>();
  // Both sides keep their default of not open, so queries never widen this range and its edges are
  // fixed limits.
  platform->Rect = rect;
  m_Platforms.push_back(platform);
}

Fp BattleLevelMoveChecker::QueryOneSideMove(Fp2 startPos, Fp colliderWidth, Fp destX) {
  FSP_TRACK(250, startPos, colliderWidth, destX);
  constexpr Fp up = ActorDefine::ActorStepUpHeight, down = ActorDefine::ActorStepDownHeight;
  // The box is `up` high with its centre 1.5 * up above the start, so its lower edge begins one
  // step up. Cast over up + down it ends one step down below the start, which finds ground within
  // a step either way.
  const RaycastHit2DWarp hit = BattleUtils::BoxCastGround({startPos.x, startPos.y + (Fp::One + Fp::Point5) * up},
                                                          {colliderWidth, up}, 0, {0, -1}, up + down, 0);
  if (!hit) return 0;
  Ref<MovablePlatform> platform = findMoveRangeByPos(hit.point);
  if (!platform) platform = addNewRangeByStartGroundPos(hit.point);
  // The side is chosen from the hit point, not from startPos. A goal equal to it takes the left
  // branch.
  if (destX > hit.point.x) {
    tryExpandMovePlatformRight(*platform, destX);
    return MathFp::min(destX, platform->Rect.xMax());
  }
  tryExpandMovePlatformLeft(*platform, destX);
  return MathFp::max(destX, platform->Rect.xMin());
}

void BattleLevelMoveChecker::Clear() {
  FSP_TRACK(251);
  m_Platforms.clear();
}

void BattleLevelMoveChecker::Release() {
  FSP_TRACK(252);
  Clear();
  Owner = nullptr;
}

Ref<BattleLevelMoveChecker::MovablePlatform> BattleLevelMoveChecker::findMoveRangeByPos(Fp2 point) const {
  for (const Ref<MovablePlatform>& platform : m_Platforms) {
    // Where platforms overlap, the one added first wins.
    if (platform->Rect.Contains(point)) return platform;
  }
  return {};
}

Ref<BattleLevelMoveChecker::MovablePlatform> BattleLevelMoveChecker::addNewRangeByStartGroundPos(Fp2 ground) {
  auto platform = MakeRef<MovablePlatform>();
  platform->Rect = RectFp(ground.x, ground.y - YStep * Fp::Point5, 0, YStep);
  platform->LeftOpen = platform->RightOpen = true;
  m_Platforms.push_back(platform);
  return platform;
}

void BattleLevelMoveChecker::tryExpandMovePlatformRight(MovablePlatform& platform, Fp destX) {
  // A goal inside the known part needs no probe: with a right edge at 8, a goal of 6 returns here
  // and the query answers 6.
  if (!platform.RightOpen || destX < platform.Rect.xMax()) return;
  const auto found = Explore(platform.Rect.xMax(), platform.Rect, destX);
  platform.Rect.SetXMax(found.LastMovableX);
  // Once a probe ends in anything but Movable, this side is closed and is not explored again until
  // Clear drops the platform.
  platform.RightOpen = found.Res == ResType::Movable;
}

// The part to the right is not kept: the platform then reaches from there to its old left edge.
void BattleLevelMoveChecker::tryExpandMovePlatformLeft(MovablePlatform& platform, Fp destX) {
  const Fp left = platform.Rect.xMin();
  if (!platform.LeftOpen || destX > left) return;
  const auto found = Explore(left, platform.Rect, destX);
  platform.Rect.SetXMin(MathFp::min(left, found.LastMovableX));
  platform.Rect.SetXMax(MathFp::max(left, found.LastMovableX));
  platform.LeftOpen = found.Res == ResType::Movable;
}

}  // namespace zarn
