#include "app/battle/actor/actor_position.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/items/motion_items.h"
#include "app/battle/actor/actor_base.h"
#include "fixed/fp_extra.h"
#include "math/physics/physics_utility.h"

namespace zarn {
namespace {

constexpr Fp margin = ActorDefine::ActorCharactorControllerGenericMargin;  // kept to walls
constexpr Fp gravity = 32, groundFriction = 48;  // per second, each second
constexpr int mostSlides = 3;                    // along a wall, then along what it meets

struct Physics {
  Fp gravity = zarn::gravity, friction = groundFriction, airFriction = 0;
  Fp2 airDrag;  // the part of the speed that is lost in a second
};

Physics PhysicsOf(const ActorBase& actor) {
  Physics physics;
  const Ptr<ActionOverridePhysics> own = actor.ActionMgr ? actor.ActionMgr->Attr.OverridePhysics : nullptr;
  if (!own) return physics;
  if (own->OverrideGravityValue != Fp::Zero) physics.gravity = own->OverrideGravityValue;
  if (own->OverrideGroundFriction >= Fp::Zero) physics.friction = own->OverrideGroundFriction;
  if (own->OverrideAirFriction >= Fp::Zero) physics.airFriction = own->OverrideAirFriction;
  physics.airDrag = own->OverrideAirDrag;
  return physics;
}

}  // namespace

void ActorPosition::MoveRequest::SetInit(Fp2 delta, Fp roleHeight, Fp stepUpHeight, int32_t lmask) {
  TargetDelta = Remain = delta;
  RoleBoxHeight = roleHeight;
  StepUpHeight = stepUpHeight;
  ColLayers = lmask;
}

bool ActorPosition::MoveRequest::Arrived() const { return MathFp::maxabscomponent(Remain) <= Fp::Point001; }

void ActorPosition::MoveRequest::RemoveDeltaByNormal(Fp2 normal) {
  const Fp into = MathFp::dot(Remain, normal);
  if (into < Fp::Zero) Remain -= normal * Fp2(into);
}

ActorPosition::ActorPosition(Ptr<ActorBase> owner) : Owner(owner) {}

void ActorPosition::ClearAll() {
  const Ptr<ActorBase> owner = Owner;
  *this = ActorPosition(owner);
}

void ActorPosition::ClearInterframeStatusCached() {
  m_lastFramePos = Position();
  m_DeltaPosFromLastFrame = m_RealVelocityByDeltaPos = m_deltaMoveAccumulatedInCurFrame = {};
  m_isLastFrameOffGround = IsOffGround;
}

void ActorPosition::FrameStart(Fp) {
  m_lastFramePos = Position();
  m_isLastFrameOffGround = lastIsOffGround = IsOffGround;
}

void ActorPosition::Update(Fp deltaTime) {
  if (deltaTime <= Fp::Zero) return;
  const Physics physics = PhysicsOf(*Owner);
  if (IsOffGround) {
    m_gravitySpeed.y -= physics.gravity * GravityRatio * deltaTime;
    m_gravitySpeed.x = MathFpExtra::MoveTowards(m_gravitySpeed.x, 0, physics.airFriction * deltaTime);
    const Fp2 kept = Fp2(Fp::One) - physics.airDrag * Fp2(deltaTime);
    m_gravitySpeed = m_gravitySpeed * MathFp::max(kept, Fp2::zero);
  } else {
    m_gravitySpeed.x = MathFpExtra::MoveTowards(m_gravitySpeed.x, 0, physics.friction * deltaTime);
  }
  AddMove(m_gravitySpeed * Fp2(deltaTime));
}

void ActorPosition::FrameEnd(Fp deltaTime) {
  ApplyRemainingMoveAccumulated(true);
  m_DeltaPosFromLastFrame = Position() - m_lastFramePos;
  if (deltaTime > Fp::Zero) m_RealVelocityByDeltaPos = m_DeltaPosFromLastFrame / Fp2(deltaTime);
  (IsOffGround ? m_lastOffGroundTimeStamp : m_lastOnGroundTimeStamp) = Owner->Time;
  if (IsOffGround) m_LastFlyingVelocity = m_RealVelocityByDeltaPos;
}

void ActorPosition::AddMove(Fp2 delta) { m_deltaMoveAccumulatedInCurFrame += delta; }

void ActorPosition::AddVelocity(Fp2 velocity) { ForceSetCurrentPhysicsVelocity(m_gravitySpeed + velocity); }

void ActorPosition::ForceSetCurrentPhysicsVelocity(Fp2 velocity) {
  m_gravitySpeed = velocity;
  if (velocity.y > Fp::Zero) IsOffGround = true;  // or the ground would hold it
}

void ActorPosition::TeleportForce(Fp2 position) {
  Owner->SetPositionFp(position);
  ClearInterframeStatusCached();
}

// The body goes first, lifted so far that it passes low steps; then the feet look for ground.
void ActorPosition::ApplyRemainingMoveAccumulated(bool autoApplyStepUpDown) {
  const Fp2 delta = std::exchange(m_deltaMoveAccumulatedInCurFrame, {});
  const Fp2 from = Position();
  m_stepUpHeightCached = IsOffGround ? StepUpHeightWhenDrop : StepUpHeightDefault;
  const Fp stepUp = autoApplyStepUpDown ? m_stepUpHeightCached : StepUpHeightWhenDrop;

  MoveRequest request;
  request.SetInit(delta, Owner->SceneCollideSize.y, stepUp, SceneSolidLayerMask);
  Fp2 position = from;
  for (int i = 0; i < mostSlides && !request.Arrived(); ++i) {
    const Fp length = MathFp::length(request.Remain);
    const Fp2 way = request.Remain / Fp2(length);
    const Fp2 size{Owner->SceneCollideSize.x, MathFp::max(request.RoleBoxHeight - stepUp, margin)};
    const Fp2 center = position + Fp2(0, stepUp + size.y * Fp::Point5);
    const RaycastHit2DWarp hit =
        request.ColLayers == 0 ? RaycastHit2DWarp()
                               : PhysicsUtility::BoxCast(center, size, Fp::Zero, way, length + margin, request.ColLayers);
    // What it stands in already doesn't hold it.
    if (!hit || hit.distance <= Fp::Zero) {
      position += request.Remain;
      break;
    }
    const Fp2 done = way * Fp2(MathFp::clamp(hit.distance - margin, Fp::Zero, length));
    position += done;
    request.Remain -= done;
    request.RemoveDeltaByNormal(hit.normal);
    m_castResultCached = hit;
    const Fp2 velocity = m_gravitySpeed;
    const Fp into = MathFp::dot(velocity, hit.normal);
    if (into < Fp::Zero) m_gravitySpeed -= hit.normal * Fp2(into);
    if (-into >= ActorDefine::ActorHitWallMinSpeed) Owner->NotifyHitWallOrGround(hit, velocity);
  }

  const bool mayStand = delta.y <= Fp::Zero && m_gravitySpeed.y <= Fp::Zero &&
                        !Has(SkipFuncs, ActorPositionSkipFunctions::SkipGrounCheck);
  RaycastHit2DWarp ground;
  if (mayStand && SceneSolidAndPassableLayerMask != 0) {
    const bool follows = autoApplyStepUpDown && !IsOffGround && !Has(SkipFuncs, ActorPositionSkipFunctions::SkipStayOnGround);
    const Fp top = MathFp::max(from.y, position.y) + stepUp;
    const Fp depth = top - position.y + (follows ? StepDownHeight : margin);
    const Fp2 feet{MathFp::max(Owner->SceneCollideSize.x - margin, margin), margin};
    const auto look = [&](int32_t layers) {
      return PhysicsUtility::BoxCast({position.x, top + feet.y * Fp::Point5}, feet, Fp::Zero, {0, -1}, depth, layers);
    };
    ground = look(SceneSolidAndPassableLayerMask);
    // Inside a platform that can be passed, it isn't standing on it.
    if (ground && ground.distance <= Fp::Zero) ground = look(SceneSolidLayerMask);
    if (ground && ground.distance > Fp::Zero) position.y = top - ground.distance;
  }
  IsOffGround = !ground;
  if (!IsOffGround) m_gravitySpeed.y = 0;
  if (!(position == from)) Owner->SetPositionFp(position);
}

RaycastHit2DWarp ActorPosition::CheckCollideWithNoMove(Fp2 dirNormalized, Fp len, int32_t lmask, bool defaultPhysics) {
  const Fp2 size = Owner->SceneCollideSize - Fp2(margin);
  const Fp2 center = Owner->GlobalSceneColliderRect().center();
  return PhysicsUtility::BoxCast(center, MathFp::max(size, Fp2(margin)), Fp::Zero, dirNormalized, len, lmask,
                                 defaultPhysics);
}

Fp ActorPosition::LastOnGroundTimeEllaps() const { return Owner->Time - m_lastOnGroundTimeStamp; }

Fp ActorPosition::LastOffGroundTimeEllaps() const { return Owner->Time - m_lastOffGroundTimeStamp; }

Fp2 ActorPosition::Position() const { return Owner->PositionFp(); }

}  // namespace zarn
