/*
 * Moves an actor along with another one, in three ways. The first stores a bullet's place and
 * direction relative to a player's hit body and rebuilds both from the body's current box at each
 * update. The other two carry companions around their root caster on an ellipse or a pulsing
 * circle, with the caster's clock as shared time, so that they stay spaced without knowing of each
 * other. These two need Init, then StartFollow, before Update moves anything, and they report
 * arrival through a value in the actor's ExtParams.
 */
#include "app/battle/actor/modules/follow_modules.h"

#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_dir.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_obj.h"
#include "fixed/fp_math.h"

namespace zarn {
namespace {

// A quarter of a unit, compared with a plain distance and not with a squared one.
constexpr Fp arrivedWithin = Fp::FastMul(Fp::Point5, Fp::Point5);

// 0 of a count or duration that is 0
Fp Part(Fp value, Fp of) { return of == Fp::Zero ? Fp::Zero : value / of; }

// One full turn per duration, in radians. A duration of 0 gives the angle 0 instead of a division
// by zero.
Fp Angle(Fp time, Fp duration) { return Part(time, duration) * Fp::Pi * 2; }

Fp Lerp(Fp a, Fp b, Fp t) { return a + t * (b - a); }

// Beside the caster, on the side that it looks away from
Fp2 PlaceBeside(ActorBase& caster, Fp2 offset) {
  return caster.GetGlobalPosByBindPosType(ActorBindPos::Center) + Fp2(offset.x * caster.DirFp(), offset.y);
}

// The part of the way is not limited: long frames lead beyond the goal.
void Approach(ActorBase& actor, Fp2 goal, Fp part, const char* arrivedKey) {
  const Fp2 from = actor.PositionFp();
  const Fp2 position = from + Fp2(part) * (goal - from);
  actor.SetPositionFp(position);
  // Measured after the step. The mark is only set here, so it stays when the goal runs away again;
  // Init puts it back to 0.
  if (MathFp::length(goal - position) < arrivedWithin) actor.ExtParams->Set(arrivedKey, 1);
}

}  // namespace

// ---- On a body. What is kept counts from the lying body when it lies, and from the standing one when it stands.

void ActorBattleModule_BulletKeepSnapToModel::StartWithCurrentStatus(Ptr<PlayerObj> target) {
  FSP_TRACK(1368, Ptr<ActorBase>(target));
  // Off first, so that each early return below leaves the bullet unbound.
  Enable = false;
  const Ptr<ActorBase> actor = Actor();
  if (!actor || !target) return;
  const std::optional<RectFp> body = getBehitBoxRect(*target);
  if (!body) return;
  const bool looksLeft = target->DirFp() < Fp::Zero;
  const Fp2 position = actor->PositionFp();
  BindDir2Ori = actor->ActorDir->DirV();
  // Place and direction are stored as if the body looked right; updateBinding mirrors them back
  // for a body that looks left.
  if (looksLeft) BindDir2Ori.x = -BindDir2Ori.x;
  m_isBehitBoxVertical = body->m_Height > body->m_Width;
  const Fp up = (position.y - body->m_YMin) / body->m_Height;
  if (m_isBehitBoxVertical) {
    BindPosR = {(position.x - body->m_XMin) / body->m_Width, up};
    // A bullet a quarter of the width from the left edge of a body that looks left is stored as
    // 0.75, and updateBinding turns that into 1 - 0.75 = 0.25 again.
    if (looksLeft) BindPosR.x = Fp::One - BindPosR.x;
  } else {
    // The axes swap for a lying body: x holds the share of the height, y the share of the width
    // counted from the right edge. So a bullet stored at (1, 1) on a standing body that looks
    // right, its upper right corner, sits at the upper left corner once that body lies.
    BindPosR = {up, (body->m_Width + body->m_XMin - position.x) / body->m_Width};
    if (looksLeft) BindPosR.y = Fp::One - BindPosR.y;
    // A quarter turn clockwise, undone by the opposite turn in updateBinding. Mirroring comes
    // before the turn here and after it there, as the steps must be undone in reverse order.
    BindDir2Ori = {BindDir2Ori.y, -BindDir2Ori.x};
  }
  Enable = true;
}

void ActorBattleModule_BulletKeepSnapToModel::Stop() {
  FSP_TRACK(1372);
  Enable = false;
}

void ActorBattleModule_BulletKeepSnapToModel::Update(Fp dt) {
  FSP_TRACK(1369, dt);
  if (Enable) updateBinding();
}

void ActorBattleModule_BulletKeepSnapToModel::updateBinding() {
  FSP_TRACK(1370);
  const Ptr<ActorBase> actor = Actor();
  const Ptr<BulletObj> bullet = actor ? actor->AsBullet() : nullptr;
  // The body is looked up anew at each update as the bullet's default target; the player given at
  // the start isn't kept. Without such a player the binding merely waits, whereas a player without
  // a usable box ends it.
  const Ptr<ActorBase> target = bullet ? bullet->TargetMgr->GetDefaultTarget() : nullptr;
  if (!target || !target->AsPlayer()) return;
  const std::optional<RectFp> body = getBehitBoxRect(*target);
  if (!body) {
    Enable = false;
    return;
  }
  // Judged again each time, so a body that falls or gets up changes the formula while the stored
  // values stay. A square box counts as lying.
  m_isBehitBoxVertical = body->m_Height > body->m_Width;
  const bool looksLeft = target->DirFp() < Fp::Zero;
  const Fp right = body->m_XMin + body->m_Width, top = body->m_YMin + body->m_Height;
  Fp2 position, direction;
  if (m_isBehitBoxVertical) {
    position = {Lerp(body->m_XMin, right, looksLeft ? Fp::One - BindPosR.x : BindPosR.x),
                Lerp(body->m_YMin, top, BindPosR.y)};
    direction = BindDir2Ori;
  } else {
    position = {Lerp(body->m_XMin, right, looksLeft ? BindPosR.y : Fp::One - BindPosR.y),
                Lerp(body->m_YMin, top, BindPosR.x)};
    direction = {-BindDir2Ori.y, BindDir2Ori.x};
  }
  if (looksLeft) direction.x = -direction.x;
  bullet->SetPositionFp(position);
  bullet->ChangeDir2(direction);
}

std::optional<RectFp> ActorBattleModule_BulletKeepSnapToModel::getBehitBoxRect(ActorBase& target) const {
  FSP_TRACK(1371);
  const Ptr<BehitBox> body = target.BehitBoxMgr->GetFirstBehitBox();
  if (!body) return {};
  Fp2 center, size;
  body->GetCenterAndSize(center, size);
  // StartWithCurrentStatus divides by both sides, so they must be above zero.
  if (size.x <= Fp::Zero || size.y <= Fp::Zero) return {};  // nothing has a place on it
  return RectFp(center.x - size.x * Fp::Point5, center.y - size.y * Fp::Point5, size.x, size.y);
}

// ---- On an ellipse

void ActorBattleModule_CircleFollow::Init(int32_t id, Fp moveDuration, Fp radiusX, Fp radiusY, Fp centerOffsetX,
                                          Fp centerOffsetY, Fp rotation) {
  FSP_TRACK(1373, id, moveDuration, radiusX, radiusY, centerOffsetX, centerOffsetY, rotation);
  FollowingTarget = false;
  Id = id;
  // The smallest count that has room for this id, until ChangeSettings gives the count that the
  // companions share.
  TotalCount = id + 1;
  CircleMoveDuration = moveDuration;
  CircleRadiusX = radiusX;
  CircleRadiusY = radiusY;
  CenterOffset = {centerOffsetX, centerOffsetY};
  CircleRotation = rotation;
  m_followTargetPos = Actor()->PositionFp();
  Actor()->ExtParams->Set("follow_arrived", 0);
}

void ActorBattleModule_CircleFollow::ChangeSettings(int32_t id, int32_t totalCount) {
  FSP_TRACK(1374, id, totalCount);
  Id = id;
  TotalCount = totalCount;
}

void ActorBattleModule_CircleFollow::ChangeCircleMoveDuration(Fp duration) {
  FSP_TRACK(1375, duration);
  CircleMoveDuration = duration;
}

void ActorBattleModule_CircleFollow::StartFollow() {
  FSP_TRACK(1376);
  FollowingTarget = true;
}

void ActorBattleModule_CircleFollow::Update(Fp dt) {
  FSP_TRACK(1377, dt);
  if (!FollowingTarget) return;
  ActorBase &actor = *Actor(), &caster = *actor.RootCaster();
  m_followTargetPos = PlaceBeside(caster, CenterOffset);
  // Each id runs ahead by its share of a turn. With a turn of 2 seconds and 4 companions, id 1 is
  // 2 * 1 / 4 = 0.5 seconds ahead, a quarter turn. A count of 0 gives no lead.
  const Fp angle = Angle(caster.Time + Part(CircleMoveDuration * Id, TotalCount), CircleMoveDuration);
  // The tilt is mirrored with the caster, as its centre offset is.
  const Fp rotation = MathFp::radians(caster.DirFp() > Fp::Zero ? CircleRotation : -CircleRotation);
  const Fp x = CircleRadiusX * MathFp::cos(angle), y = CircleRadiusY * MathFp::sin(angle);
  const Fp cosine = MathFp::cos(rotation), sine = MathFp::sin(rotation);
  // The point on the ellipse is tilted first and then moved to the centre. With a strength of 5, a
  // frame of 0.1 seconds closes half of the remaining way, and one of 0.3 seconds goes half of it
  // too far.
  Approach(actor, m_followTargetPos + Fp2(x * cosine - y * sine, x * sine + y * cosine), LerpStrength * dt,
           "follow_arrived");
}

void ActorBattleModule_CircleFollow::Release() {
  FSP_TRACK(1378);
  FollowingTarget = false;
}

// ---- On a circle that swells and shrinks

void ActorBattleModule_SineWaveCircleFollow::Init(int32_t id, Fp moveDuration, Fp sineDuration, Fp coefficient, Fp radius) {
  FSP_TRACK(1428, id, moveDuration, sineDuration, coefficient, radius);
  FollowingTarget = false;
  Id = id;
  TotalCount = id + 1;
  CircleMoveDuration = moveDuration;
  SineWaveDuration = sineDuration;
  Coefficient = coefficient;
  CircleRadius = radius;
  m_followTargetPos = Actor()->PositionFp();
  Actor()->ExtParams->Set("morve_arrived", 0);
}

void ActorBattleModule_SineWaveCircleFollow::ChangeSettings(int32_t id, int32_t totalCount) {
  FSP_TRACK(1429, id, totalCount);
  Id = id;
  TotalCount = totalCount;
}

void ActorBattleModule_SineWaveCircleFollow::StartFollow() {
  FSP_TRACK(1430);
  FollowingTarget = true;
}

void ActorBattleModule_SineWaveCircleFollow::Update(Fp dt) {
  FSP_TRACK(1431, dt);
  if (!FollowingTarget) return;
  ActorBase &actor = *Actor(), &caster = *actor.RootCaster();
  // The single value fills both axes, so the centre sways along a diagonal by up to 0.2 on each.
  m_followTargetPos = PlaceBeside(caster, CenterOffset) + Fp2(MathFp::sin(caster.Time / 4) * Fp::Point2);
  // The lead is doubled here and shifts both the angle and the radius: with a turn of 2 seconds
  // and 4 companions, id 1 is 1 second ahead.
  const Fp phase = caster.Time + Part(CircleMoveDuration * Id, TotalCount) * 2;
  const Fp angle = Angle(phase, CircleMoveDuration);
  // The cosine also goes below zero, which puts the actor on the far side of the centre. At phase
  // 0.5, with a wave of 1 second, a turn of 2 seconds and a radius of 0.5, the radius is -0.5 at a
  // quarter turn, so the actor is 0.5 below the centre.
  const Fp radius = MathFp::cos(Angle(phase, SineWaveDuration)) * CircleRadius;
  Approach(actor, m_followTargetPos + Fp2(MathFp::cos(angle) * radius, MathFp::sin(angle) * radius), LerpStrength * dt,
           "morve_arrived");
}

void ActorBattleModule_SineWaveCircleFollow::Release() {
  FSP_TRACK(1432);
  FollowingTarget = false;
}

}  // namespace zarn
