#include "app/battle/actor/modules/follow_modules.h"

#include "app/battle/actor/actor_base.h"
#include "app/battle/not_built.h"
#include "fixed/fp_extra.h"

namespace zarn {
namespace {

// Companions stand evenly on their circle.
Fp AngleOf(Fp time, Fp duration, int32_t id, int32_t count) {
  const Fp turns = duration > Fp::Zero ? time / duration : Fp::Zero;
  return (turns + (count > 0 ? Fp(id) / count : Fp::Zero)) * Fp::Pi * 2;
}

void Follow(ActorBase& actor, Fp2 offset, Fp part, Fp2& wish) {
  wish = actor.Caster()->TransformPointToGlobal(offset);
  actor.SetPositionFp(MathFpExtra::Lerp(actor.PositionFp(), wish, part));
}

}  // namespace

void ActorBattleModule_BulletKeepSnapToModel::StartWithCurrentStatus(Ptr<PlayerObj>) {
  ThrowNotBuilt("ActorBattleModule_BulletKeepSnapToModel.StartWithCurrentStatus");
}
void ActorBattleModule_BulletKeepSnapToModel::Update(Fp) {
  NOT_BUILT("ActorBattleModule_BulletKeepSnapToModel.Update");
}

void ActorBattleModule_CircleFollow::Init(int32_t id, Fp moveDuration, Fp radiusX, Fp radiusY, Fp centerOffsetX,
                                          Fp centerOffsetY, Fp rotation) {
  Id = id;
  CircleMoveDuration = moveDuration;
  CircleRadiusX = radiusX;
  CircleRadiusY = radiusY;
  CenterOffset = {centerOffsetX, centerOffsetY};
  CircleRotation = rotation;
}

void ActorBattleModule_CircleFollow::Update(Fp dt) {
  const Ptr<ActorBase> actor = Actor();
  if (!FollowingTarget || !actor || !actor->Caster()) return;
  const Fp angle = AngleOf(actor->Time, CircleMoveDuration, Id, TotalCount);
  const Fp2 onCircle{MathFp::cos(angle) * CircleRadiusX, MathFp::sin(angle) * CircleRadiusY};
  Follow(*actor, CenterOffset + MathFpExtra::Fp2Rotate(onCircle, MathFp::radians(CircleRotation)), LerpStrength * dt,
         m_followTargetPos);
}

void ActorBattleModule_SineWaveCircleFollow::Init(int32_t id, Fp moveDuration, Fp sineDuration, Fp coefficient,
                                                  Fp radius) {
  Id = id;
  CircleMoveDuration = moveDuration;
  SineWaveDuration = sineDuration;
  Coefficient = coefficient;
  CircleRadius = radius;
}

// The circle breathes.
void ActorBattleModule_SineWaveCircleFollow::Update(Fp dt) {
  const Ptr<ActorBase> actor = Actor();
  if (!FollowingTarget || !actor || !actor->Caster()) return;
  const Fp angle = AngleOf(actor->Time, CircleMoveDuration, Id, TotalCount);
  const Fp radius = CircleRadius * (Fp::One + MathFp::sin(AngleOf(actor->Time, SineWaveDuration, 0, 1)) * Fp::Point2);
  Follow(*actor, CenterOffset + Fp2(MathFp::cos(angle) * radius, MathFp::sin(angle) * radius), LerpStrength * dt,
         m_followTargetPos);
}

}  // namespace zarn
