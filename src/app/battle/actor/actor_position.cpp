/*
 * Moves an actor through the stage frame by frame, under gravity, friction and solid colliders.
 * FrameStart pushes it out of overlaps and looks for ground, Update turns velocity into a move and
 * carries it out, and FrameEnd records what came of it; each relies on what the one before has
 * left. AddMove only sums up displacement, which ApplyRemainingMoveAccumulated spends by means of
 * box casts. The velocity in m_gravitySpeed is the actor's whole velocity, sideways too. The
 * position itself lives in the owner, measured at the feet.
 */
#include "app/battle/actor/actor_position.h"

#include <array>

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_define.h"
#include "app/battle/map/scene_carry_platform.h"
#include "engine/core/format.h"
#include "fixed/fp_math.h"
#include "math/physics/physics_utility.h"

namespace zarn {
namespace {

constexpr Fp groundMargin = ActorDefine::ActorGroudMargin;                      // of feet that stand
constexpr Fp wallMargin = ActorDefine::ActorCharactorControllerGenericMargin;  // of everything that moves
constexpr Fp2 down{0, -1};

// Of casts down. What the feet are in already lifts them; the fixed-point world names either side of it then.
bool IsGround(const RaycastHit2DWarp& hit) {
  const bool isInside = PhysicsUtility::PhysicsType != 0 && hit.distance == Fp::Zero;
  // The limit is 0.8, the cosine of about 36.9 degrees: a steeper slope is no ground.
  return (isInside ? MathFp::abs(hit.normal.y) : hit.normal.y) > Fp::FastAdd(Fp::Point5, Fp::Point3);
}

bool IsAny(Fp2 v) { return MathFp::maxabscomponent(v) > Fp::Zero; }

// Towards 0, and no further.
Fp Slowed(Fp speed, Fp by) {
  // A negative amount makes it faster instead: 2 slowed by -1 is 3.
  if (speed > Fp::Zero) return MathFp::max(speed - by, Fp::Zero);
  if (speed < Fp::Zero) return MathFp::min(speed + by, Fp::Zero);
  return speed;
}

std::string Text(Fp2 v) { return Format("<{0}, {1}>", v.x, v.y); }

}  // namespace

// ---- One move

void ActorPosition::MoveRequest::SetInit(Fp2 delta, Fp roleHeight, Fp stepUpHeight, int32_t lmask) {
  FSP_TRACK(2633, delta, roleHeight, stepUpHeight, lmask);
  // The step must stay lower than the body, or the box that deltaMoveOneIterate casts would have
  // no height left. A body 1.8 high with a step of 2 gets a step of 1.799.
  const Fp highestStep = roleHeight - Fp::Point001;
  TargetDelta = Remain = delta;
  RoleBoxHeight = roleHeight;
  StepUpHeight = stepUpHeight < highestStep ? stepUpHeight : highestStep;
  ColLayers = lmask;
}

bool ActorPosition::MoveRequest::Arrived() const { return MathFp::maxabscomponent(Remain) < Fp::Point0001; }

void ActorPosition::MoveRequest::RemoveDeltaByNormal(Fp2 normal) {
  FSP_TRACK(2632, normal);
  // How far the move presses into the surface. (3, -2) against a floor with normal (0, 1) gives 2
  // and leaves (3, 0); a move away from the surface gives a negative number and stays whole.
  const Fp into = -MathFp::dot(Remain, normal);
  if (into > Fp::Zero) Remain += normal * Fp2(into);
}

// ---- State

ActorPosition::ActorPosition(Ptr<ActorBase> owner) : Owner(owner) {
  FSP_TRACK(2631, owner);
  ClearAll();
}

void ActorPosition::ClearAll() {
  FSP_TRACK(2630);
  IsOffGround = m_isLastFrameOffGround = m_isOffGroundOnMainUpdate = false;
  SceneSolidLayerMask = DefaultSolidLayers;
  SceneSolidAndPassableLayerMask = DefaultGroundLayers;
  m_lastFramePos = Position();
  m_gravitySpeed = m_LastFlyingVelocity = m_DeltaPosFromLastFrame = m_RealVelocityByDeltaPos = {};
  m_deltaMoveAccumulatedInCurFrame = {};
  m_lastOnGroundTimeStamp = m_lastOffGroundTimeStamp = {};
  CurrentCarryPlatform = nullptr;
  SkipFuncs = ActorPositionSkipFunctions::None;
  GravityRatio = 1;
}

void ActorPosition::ClearInterframeStatusCached() {
  // Makes the present place the start of the frame, so that FrameEnd does not count a jump made
  // before this as movement.
  FSP_TRACK(2629);
  m_lastFramePos = Position();
  m_DeltaPosFromLastFrame = {};
}

void ActorPosition::AddMove(Fp2 delta) {
  FSP_TRACK(2628, delta);
  m_deltaMoveAccumulatedInCurFrame += delta;
}

// Unlike the displacement of AddMove, which is spent once, this lasts from frame to frame until
// gravity, friction or a new velocity changes it.
void ActorPosition::AddVelocity(Fp2 velocity) {
  FSP_TRACK(2627, velocity);
  m_gravitySpeed += velocity;
}

void ActorPosition::ForceSetCurrentPhysicsVelocity(Fp2 velocity) {
  FSP_TRACK(2626, velocity);
  m_gravitySpeed = velocity;
}

// Casts nothing, so the caller answers for the place. Displacement already summed up by AddMove is
// still applied on top of it later.
void ActorPosition::TeleportForce(Fp2 position) {
  FSP_TRACK(2625, position);
  Owner->SetPositionFp(position);
}

Fp ActorPosition::LastOnGroundTimeEllaps() const { return Owner->Time - m_lastOnGroundTimeStamp; }

Fp ActorPosition::LastOffGroundTimeEllaps() const { return Owner->Time - m_lastOffGroundTimeStamp; }

Fp2 ActorPosition::Position() const { return Owner->PositionFp(); }

bool ActorPosition::IsSkipped(ActorPositionSkipFunctions function) const { return Has(SkipFuncs, function); }

// For a ghost, deltaMove goes the full way without a cast, and Update leaves out the ground
// corrections.
bool ActorPosition::IsGhost() const { return Owner->Attr->GetResistance(ActorAttrResistance::NoSolidCollision); }

bool ActorPosition::HasFakeGround() const { return Owner->BuffMgr && Owner->BuffMgr->BuffAttr.FakeGround; }

// Where this is false, Update uses the velocity as it stands and slows it by air friction, even on
// the ground.
bool ActorPosition::FeelsGravity() const {
  const Ptr<GameActionLogic> action = Owner->ActionMgr ? Owner->ActionMgr->CurrentAction : nullptr;
  return !action || action->Flyin == FlyinType::None || action->Flyin == FlyinType::GNoDropEnd;
}

std::string ActorPosition::WayTo(Fp2 target) const { return Text(Position()) + ": to " + Text(target); }

// Takes a function instead of a text, so that the text is only built when a logger wants it.
template <class Line> void ActorPosition::Log(const Line& line) const {
  if (ActorPositionUseLogger && Owner->Logger) Owner->Logger->LogMove(line());
}

// ---- The frame begins: is there ground?

void ActorPosition::FrameStart(Fp deltaTime) {
  FSP_TRACK(2624, deltaTime);
  // Others may have moved it since its last move: who was updated earlier, and all who act after the moves of a frame.
  ApplyRemainingMoveAccumulated(false);
  // Taken after the leftover moves but before the push out of overlaps, so FrameEnd's difference
  // holds the push and not those moves.
  m_lastFramePos = Position();
  overlapColliderRepell();
  // Counts as off the ground until a cast finds some. Fake ground from a buff needs no cast, and
  // the carrying platform then stays as it was.
  IsOffGround = !HasFakeGround();
  if (IsOffGround) {
    CurrentCarryPlatform = nullptr;
    // Not while it rises: a jump would otherwise be caught in its first frames, with the floor
    // still in reach of the feet.
    if (m_gravitySpeed.y <= Fp::Zero) checkOnGroundWithNoMove();
  }
  lastIsOffGround = IsOffGround;
  const bool drops = Owner->ActionMgr && Owner->ActionMgr->CurrentActionType() == ActionType::Drop;
  // Holds until the next FrameStart; the leftover move and the ground check above still used the
  // height of the frame before.
  m_stepUpHeightCached = drops ? StepUpHeightWhenDrop : StepUpHeightDefault;
  Log([&] { return Format("Move:FrameStart offground={0}", IsOffGround); });
  Log([&] {
    const std::string action = Owner->ActionMgr ? Owner->ActionMgr->CurrentActionName() : std::string();
    return Format("Move:FrameStart dt={0} Position={1} action={2}", deltaTime, Text(Position()), action);
  });
}

void ActorPosition::overlapColliderRepell() {
  if (IsSkipped(ActorPositionSkipFunctions::SkipOverlapCheck) || SceneSolidLayerMask == 0) return;
  FSP_TRACK(2623);
  // Positions are at the feet but boxes are given by their centre, so half the height is added for
  // the query and taken off the answer.
  const Fp2 size = Owner->SceneCollideSize, toCenter{0, size.y * Fp::Point5};
  BoxOverlapResolve resolve;
  const Fp2 center = Position() + toCenter;
  if (!PhysicsUtility::OverlapBoxAndResolve(center, size, Fp::Zero, SceneSolidLayerMask, resolve)) return;
  Log([&] { return "Move:Col push:" + WayTo(resolve.PushDestPos - toCenter); });
  TeleportForce(resolve.PushDestPos - toCenter);
}

void ActorPosition::checkOnGroundWithNoMove() {
  if (IsSkipped(ActorPositionSkipFunctions::SkipGrounCheck) || SceneSolidAndPassableLayerMask == 0) return;
  FSP_TRACK(2622);
  // Room for several hits, as one that is too steep must not hide the ground beside it.
  std::array<RaycastHit2DWarp, 5> hits;
  const Fp height = m_stepUpHeightCached;
  // The box stands on the feet and is let down by the margin and StepDownHeight, so ground a small
  // step below still counts as standing.
  const Fp2 center = Position() + Fp2(0, height * Fp::Point5);
  const int32_t count = PhysicsUtility::BoxCastNonAlloc(center, {Owner->SceneCollideSize.x, height}, Fp::Zero, down, hits,
                                                        groundMargin + StepDownHeight, SceneSolidAndPassableLayerMask);
  for (int32_t i = 0; i < count; ++i) {
    const RaycastHit2DWarp& hit = hits[static_cast<size_t>(i)];
    if (!IsGround(hit)) continue;
    m_castResultCached = hit;
    IsOffGround = false;
    if (hit.collider) CurrentCarryPlatform = hit.collider->gameObject().GetComponentInParent<SceneCarryPlatform>(true);
    return;
  }
}

// ---- The frame's move

void ActorPosition::Update(Fp deltaTime) {
  FSP_TRACK(2621, deltaTime);
  // The moves below revise this flag, which at the end chooses between air and ground friction.
  m_isOffGroundOnMainUpdate = IsOffGround;
  const Fp2 oldVelocity = m_gravitySpeed;
  const bool feelsGravity = FeelsGravity();
  // Gravity rests on the ground, except when the actor is already rising, as at the start of a
  // jump.
  if (feelsGravity && (IsOffGround || m_gravitySpeed.y > Fp::Zero)) updateGravity(deltaTime);
  if (IsOffGround) m_LastFlyingVelocity = m_gravitySpeed;

  // The mean of the velocities before and after gravity, so that a fall hardly depends on the
  // length of frames. From rest, with a gravity of -10 and 0.1 seconds, the velocity becomes -1
  // and the move -0.05; the new velocity alone would give -0.1.
  const Fp2 move =
      feelsGravity ? (m_gravitySpeed + oldVelocity) * Fp2(Fp::Point5) * Fp2(deltaTime) : m_gravitySpeed * Fp2(deltaTime);
  if (IsAny(move)) {
    Log([&] {
      return "Move:AddMove move=" + Text(move) + ", oldgrav=" + Text(oldVelocity) + ", g=" + Text(m_gravitySpeed);
    });
    AddMove(move);
  }
  if (IsAny(m_deltaMoveAccumulatedInCurFrame)) {
    ApplyRemainingMoveAccumulated(true);
    if (!IsOffGround && !IsGhost()) keepGroundMargin();
  } else if (!IsGhost() && !IsSkipped(ActorPositionSkipFunctions::SkipOverlapCheck)) {
    // An actor that does not move is checked too, since the floor may have moved or gone.
    m_isOffGroundOnMainUpdate = tryStepUpOrDown(true, true);
  }
  // Fake ground overrules the casts, so that ground friction applies.
  if (HasFakeGround()) m_isOffGroundOnMainUpdate = false;
  if (deltaTime <= Fp::Zero) return;

  if (m_isOffGroundOnMainUpdate || !feelsGravity) return updateAirFriction(deltaTime);
  // Ground ends the fall. If the speed were kept, the actor would drop with it at once on leaving
  // an edge.
  if (m_gravitySpeed.y < Fp::Zero) {
    if (Owner->Logger) Owner->Logger->Log({}, Format("set m_LastTouchGroundVelocity {0}", m_gravitySpeed));
    m_gravitySpeed.y = 0;
  }
  updateGroundFriction(deltaTime);
}

void ActorPosition::updateGravity(Fp deltaTime) {
  FSP_TRACK(2719, deltaTime);
  m_gravitySpeed.y += deltaTime * getGravity();
  Log([&] { return "Move:m_gravitySpeed=" + Text(m_gravitySpeed); });
}

// Buffs go before the action: NoGravity beats a buff's override, and either beats the action's
// value. The buff's number multiplies the usual gravity, while the action's number replaces it,
// with 0 meaning that it has none.
Fp ActorPosition::getGravity() const {
  FSP_TRACK(2720);
  if (Owner->BuffMgr) {
    const PlayerBuffAttr& buffs = Owner->BuffMgr->BuffAttr;
    if (buffs.NoGravity) return {};
    if (buffs.HasGravityOverride) return buffs.GravityROverride * GravityRatio * BattleDefine::GRAVITY;
  }
  const Ptr<ActionOverridePhysics> own = Owner->ActionMgr ? Owner->ActionMgr->Attr.OverridePhysics : nullptr;
  const bool hasOwn = own && own->OverrideGravityValue != Fp::Zero;
  return (hasOwn ? own->OverrideGravityValue : BattleDefine::GRAVITY) * GravityRatio;
}

void ActorPosition::updateGroundFriction(Fp deltaTime) {
  FSP_TRACK(2620, deltaTime);
  Fp friction = BattleDefine::FRICTION_X;
  if (Owner->ActionMgr) {
    const ActionMgrAttr& action = Owner->ActionMgr->Attr;
    // Zero is a valid override and makes the ground frictionless; a negative number means there is
    // none. The acceleration of StartSpeed, in contrast, counts only when it is not 0.
    if (action.OverridePhysics && action.OverridePhysics->OverrideGroundFriction >= Fp::Zero) {
      friction = action.OverridePhysics->OverrideGroundFriction;
    } else if (action.StartSpeed && action.StartSpeed->Accelerate.x != Fp::Zero) {
      friction = action.StartSpeed->Accelerate.x;
    }
  }
  m_gravitySpeed.x = Slowed(m_gravitySpeed.x, friction * deltaTime);
}

void ActorPosition::updateAirFriction(Fp deltaTime) {
  FSP_TRACK(2619, deltaTime);
  // Two brakes work in turn: drag takes a fixed amount per second off each axis and can stop it,
  // then damping takes a share of what is left.
  Fp2 drag;
  Fp damping = BattleDefine::AirFrictionFactor;
  if (Owner->ActionMgr) {
    const ActionMgrAttr& action = Owner->ActionMgr->Attr;
    if (action.OverridePhysics && IsAny(action.OverridePhysics->OverrideAirDrag)) {
      drag = action.OverridePhysics->OverrideAirDrag;
    } else if (action.StartSpeed) {
      drag = action.StartSpeed->Accelerate;
    }
    // Zero turns damping off by the return below; a negative number leaves the usual factor in
    // force.
    if (action.OverridePhysics && action.OverridePhysics->OverrideAirFriction >= Fp::Zero) {
      damping = action.OverridePhysics->OverrideAirFriction;
    }
  }
  m_gravitySpeed = {Slowed(m_gravitySpeed.x, drag.x * deltaTime), Slowed(m_gravitySpeed.y, drag.y * deltaTime)};
  if (damping <= Fp::Zero) return;

  // In steps, so that it hardly depends on the length of frames
  static constexpr Fp step = Fp::Point03;
  // Takes off the share seconds * damping. In one long step that share could pass 1 and turn the
  // velocity round.
  const auto damp = [&](Fp seconds) {
    const Fp part = Fp::FastMul(seconds, damping);
    m_gravitySpeed.x = Fp::FastSub(m_gravitySpeed.x, Fp::FastMul(m_gravitySpeed.x, part));
    m_gravitySpeed.y = Fp::FastSub(m_gravitySpeed.y, Fp::FastMul(m_gravitySpeed.y, part));
  };
  // A frame of 0.07 seconds is damped twice for 0.03 and once for about 0.01. Time beyond one
  // second is not damped, which keeps the loop to some 33 rounds.
  Fp left = deltaTime < Fp::One ? deltaTime : Fp::One;
  for (; left >= step; left = Fp::FastSub(left, step)) damp(step);
  if (left > Fp::Zero) damp(left);
}

void ActorPosition::FrameEnd(Fp deltaTime) {
  FSP_TRACK(2618, deltaTime);
  // The stamp of the present state is renewed with each frame, so LastOnGroundTimeEllaps tells how
  // long the actor has been in the air, and LastOffGroundTimeEllaps how long it has stood.
  m_isLastFrameOffGround = IsOffGround;
  (IsOffGround ? m_lastOffGroundTimeStamp : m_lastOnGroundTimeStamp) = Owner->Time;
  m_DeltaPosFromLastFrame = Position() - m_lastFramePos;
  // A frame without time keeps the last velocity instead of dividing by 0.
  if (deltaTime > Fp::Zero) m_RealVelocityByDeltaPos = m_DeltaPosFromLastFrame / Fp2(deltaTime);
}

// ---- Moves against the stage

void ActorPosition::ApplyRemainingMoveAccumulated(bool autoApplyStepUpDown) {
  // The direction decides how it is carried out. Upwards it goes in one piece; otherwise down and
  // aside are split. Ghosts, and actors that skip staying on the ground and do not rise, also go
  // in one piece and then count as off the ground.
  const Fp2 move = m_deltaMoveAccumulatedInCurFrame;
  if (!IsAny(move)) return;
  Log([&] { return "Move:ApplyRemainingMoveAccumulated:" + Text(move); });
  const Fp height = Owner->SceneCollideSize.y, stepUp = m_stepUpHeightCached;
  MoveRequest request;
  const bool isGhost = IsGhost();
  if (!isGhost && move.y > Fp::Zero) {
    m_isOffGroundOnMainUpdate = true;
    request.SetInit(move, height, stepUp, SceneSolidLayerMask);
    deltaMove(request);
  } else if (!isGhost && !IsSkipped(ActorPositionSkipFunctions::SkipStayOnGround)) {
    // Down with the feet alone, so that they land on what can be passed; aside with all that is above steps.
    if (move.y < Fp::Zero) {
      // Down comes first, so that the move aside starts from the height at which it has landed.
      request.SetInit({0, move.y}, stepUp, 0, SceneSolidAndPassableLayerMask);
      m_isOffGroundOnMainUpdate = moveDownAndTryStayOnGround(request);
    }
    if (move.x != Fp::Zero) {
      request.SetInit({move.x, 0}, height, stepUp, SceneSolidLayerMask);
      deltaMove(request);
    }
    // FrameStart leaves this out and goes on to its own ground check. Update needs it, so that the
    // feet follow slopes and steps along the way just walked.
    if (autoApplyStepUpDown && stepUp > Fp::Zero) m_isOffGroundOnMainUpdate = tryStepUpOrDown(true, true);
  } else {
    IsOffGround = true;
    request.SetInit(move, height, 0, SceneSolidLayerMask);
    deltaMove(request);
  }
  // Spent as a whole, even the part that an obstacle has stopped, so nothing presses on in the
  // next frame.
  m_deltaMoveAccumulatedInCurFrame = {};
}

void ActorPosition::deltaMove(MoveRequest& request) {
  FSP_TRACK(2617);
  if (IsGhost()) return TeleportForce(Position() + request.TargetDelta);
  // Two passes at most: what a second surface still stops, as in a corner, is given up.
  deltaMoveOneIterate(request);
  if (!request.Arrived()) deltaMoveOneIterate(request);  // along what it has met
}

void ActorPosition::deltaMoveOneIterate(MoveRequest& request) {
  FSP_TRACK(2616);
  if (request.Arrived()) {
    request.Remain = {};
    return;
  }
  const Fp length = MathFp::length(request.Remain);
  const Fp2 way = request.Remain / Fp2(length);
  // The lowest StepUpHeight is left out, so that small ledges do not stop the move. For a body 2
  // high and a step of 0.4 the box is 1.6 high with its centre at 1.2, and so spans 0.4 to 2.
  const Fp2 size{Owner->SceneCollideSize.x, request.RoleBoxHeight - request.StepUpHeight};
  const Fp2 center = Position() + Fp2(0, request.RoleBoxHeight * Fp::Point5 + request.StepUpHeight * Fp::Point5);
  // Looks wallMargin beyond the move, to notice a wall that it would not hit but come too close
  // to.
  const RaycastHit2DWarp hit = PhysicsUtility::BoxCast(center, size, Fp::Zero, way, length + wallMargin, request.ColLayers);
  m_castResultCached = hit;
  if (!hit) {
    Log([&] { return "Move:deltaMoveOneIterate:" + WayTo(Position() + request.Remain); });
    TeleportForce(Position() + request.Remain);
    request.Remain = {};
  } else if (hit.distance >= wallMargin) {
    // Stops while wallMargin is still left along the way; of the rest only the part along the
    // surface remains for another pass.
    const Fp2 done = way * Fp2(MathFp::min(length, hit.distance - wallMargin));
    Log([&] { return "Move:deltaMoveOneIterate W slide:" + WayTo(Position() + done); });
    TeleportForce(Position() + done);
    request.Remain -= done;
    request.RemoveDeltaByNormal(hit.normal);
    TellCollision(hit, true);
  } else if (MathFp::dot(hit.normal, way) > Fp::Zero) {  // it touches, but moves away
    const Fp2 to = Position() + way * Fp2(request.StepUpHeight);
    Log([&] { return "Move:Reverse RayCol A:" + WayTo(to); });
    TeleportForce(to);
  } else {
    // Already closer than the margin and heading in: it is pushed out along the normal until the
    // margin is restored, by at least 0.001 so that it does come free.
    const Fp2 to = Position() + hit.normal * Fp2(MathFp::max(wallMargin - hit.distance, Fp::Point001));
    Log([&] { return "Move:Reverse RayCol B:" + WayTo(to); });
    TeleportForce(to);
    request.RemoveDeltaByNormal(hit.normal);
  }
}

void ActorPosition::TellCollision(const RaycastHit2DWarp& hit, bool isHard) {
  // Update clears the speed of a fall only after the moves, so a hard landing is told here with
  // the speed of the impact.
  if (isHard) Owner->NotifyHitWallOrGround(hit, m_gravitySpeed);
  if (Owner->ActionMgr) Owner->ActionMgr->NotifyActorCollision(hit);
}

// ---- The ground below. All casts let the lowest part of the body down from a height above the feet.

RaycastHit2DWarp ActorPosition::CastFeet(Fp from, Fp length) {
  // The lower edge of the box starts "from" above the feet, so "from" less the distance of the hit
  // is the height of the ground over the feet: from 0.5, a hit at 0.3 means ground 0.2 above them,
  // and one at 0.6 means 0.1 below.
  const Fp height = m_stepUpHeightCached;
  const Fp2 center = Position() + Fp2(0, from + height * Fp::Point5);
  return m_castResultCached = PhysicsUtility::BoxCast(center, {Owner->SceneCollideSize.x, height}, Fp::Zero, down, length,
                                                      SceneSolidAndPassableLayerMask);
}

// Falls as far as the way is free, then puts the feet on ground within reach. The answer is
// whether the actor is still off the ground, which is also true on a slope too steep to stand on.
bool ActorPosition::moveDownAndTryStayOnGround(MoveRequest& request) {
  FSP_TRACK(2615);
  deltaMove(request);
  if (IsSkipped(ActorPositionSkipFunctions::SkipStayOnGround)) return false;
  const Fp height = m_stepUpHeightCached;
  // From a step above the feet down to StepDownHeight below them.
  const RaycastHit2DWarp hit = CastFeet(height, height + StepDownHeight);
  if (!hit) return true;
  const bool canStand = IsGround(hit);
  if (canStand) {
    const Fp2 to = Position() + Fp2(0, height - hit.distance + wallMargin);
    Log([&] { return "Move:Move down to ground dest=:" + WayTo(to); });
    TeleportForce(to);
    request.Remain = {};
  } else {
    AddVelocity(hit.normal * Fp2(Fp::Point1));  // it slides off
  }
  TellCollision(hit, canStand);
  return !canStand;
}

// True when nothing is in reach, as m_isOffGroundOnMainUpdate expects. Steepness is not asked
// here, unlike in moveDownAndTryStayOnGround: any hit counts as ground.
bool ActorPosition::tryStepUpOrDown(bool stepUp, bool stepDown) {
  FSP_TRACK(2614, stepUp, stepDown);
  updateLastFlyingout = 0;
  const Fp up = stepUp ? m_stepUpHeightCached : Fp::Zero, below = stepDown ? StepDownHeight : Fp::Zero;
  const RaycastHit2DWarp hit = CastFeet(up, Fp::FastAdd(Fp::FastAdd(up, groundMargin), below));
  lastFlyingOut = !hit;
  if (!hit) return true;
  // How far the feet must rise, or sink when negative, to stand wallMargin above what was hit.
  // Changes within that margin are left alone, so that the actor does not tremble and only real
  // steps are told as hard collisions.
  const Fp change = Fp::FastAdd(Fp::FastSub(up, hit.distance), wallMargin);
  const bool isStep = Fp::FastAbs(change) > wallMargin;
  if (isStep) {
    Log([&] { return "Move:Step U/D:" + WayTo(Position() + Fp2(0, change)); });
    TeleportForce(Position() + Fp2(0, change));
  }
  TellCollision(hit, isStep);
  return false;
}

void ActorPosition::keepGroundMargin() {
  FSP_TRACK(2613);
  const Fp up = m_stepUpHeightCached;
  // Reaches only groundMargin below the feet, so it corrects the gap to the floor but does not
  // pull the actor down a step.
  const RaycastHit2DWarp hit = CastFeet(up, up + groundMargin);
  if (!hit) return;
  const Fp change = up - hit.distance + groundMargin;
  // Differences of up to 0.01 stay, to spare a correction in every frame.
  if (MathFp::abs(change) > Fp::Point01) {
    Log([&] { return "Move:keepGroundMargin U/D:" + WayTo(Position() + Fp2(0, change)); });
    TeleportForce(Position() + Fp2(0, change));
  }
  TellCollision(hit, false);
}

RaycastHit2DWarp ActorPosition::CheckCollideWithNoMove(Fp2 dirNormalized, Fp len, int32_t lmask, bool defaultPhysics) {
  FSP_TRACK(2612, dirNormalized, len, lmask, defaultPhysics);
  const Fp2 size = Owner->SceneCollideSize;
  // Cut off at the bottom while the top stays, so that the floor under the feet does not count as
  // an obstacle. A body lower than two margins still keeps a box of groundMargin: with a margin of
  // 0.05, one of 0.08 loses 0.03.
  const Fp lifted = size.y - groundMargin < groundMargin ? size.y - groundMargin : groundMargin;
  const Fp2 center = Owner->GlobalSceneColliderRect().center() + Fp2(0, lifted * Fp::Point5);
  // Nothing moves, but the cached result of the last cast is replaced.
  return m_castResultCached =
             PhysicsUtility::BoxCast(center, {size.x, size.y - lifted}, Fp::Zero, dirNormalized, len, lmask, defaultPhysics);
}

void ActorPosition::DebugDump(std::string&) { FSP_TRACK(2721); }

}  // namespace zarn
