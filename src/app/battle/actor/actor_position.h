/*
 * Declares the state and methods by which one actor moves through the physics scene. Moves are
 * asked for as deltas, and what has not been carried out yet stands in one accumulator, apart from
 * the velocity kept in m_gravitySpeed. Ground contact is a flag with a copy for the last frame,
 * and comparing the two gives the moments of landing and of leaving the ground.
 */
#pragma once

#include <array>
#include <string>

#include "app/battle/actor/actor_define.h"
#include "engine/core/pointers.h"
#include "fixed/fp_vector.h"
#include "math/physics/layer_helper.h"
#include "math/physics/raycast_hit2d_warp.h"

namespace zarn {

// Where an actor stands and how it gets on: gravity, ground, steps, walls.
class ActorPosition : public Object {
 public:
  // deltaMove and deltaMoveOneIterate take this by non-const reference, so what one of them
  // changes in it is still there for whoever holds the request afterwards.
  struct MoveRequest {
    Fp2 TargetDelta, Remain;
    int32_t ColLayers = 0;
    Fp RoleBoxHeight, StepUpHeight;

    void SetInit(Fp2 delta, Fp roleHeight, Fp stepUpHeight, int32_t lmask);
    PROPERTY bool Arrived() const;
    void RemoveDeltaByNormal(Fp2 normal);  // what leads into the surface
  };

  // The ground mask is the solid mask plus Passable. A cast with the ground mask can therefore hit
  // a passable platform that a cast with the solid mask goes through.
  static constexpr int32_t DefaultSolidLayers = LayerHelper::LayerMaskEx::Solid | LayerHelper::LayerMaskEx::AirWall;
  static constexpr int32_t DefaultGroundLayers = DefaultSolidLayers | LayerHelper::LayerMaskEx::Passable;
  static inline bool ActorPositionUseLogger = false;

  Ptr<ActorBase> Owner;
  bool IsOffGround = false, lastIsOffGround = false;
  // Each actor has its own copy of both masks, so changing them here leaves other actors and the
  // two constants as they were.
  LayerHelper::LayerMaskEx SceneSolidLayerMask = DefaultSolidLayers;
  LayerHelper::LayerMaskEx SceneSolidAndPassableLayerMask = DefaultGroundLayers;
  Ptr<SceneCarryPlatform> CurrentCarryPlatform;
  Fp StepUpHeightDefault = ActorDefine::ActorStepUpHeight;
  Fp StepUpHeightWhenDrop = ActorDefine::ActorStepUpHeightWhenDrop;
  Fp StepDownHeight = ActorDefine::ActorStepDownHeight;
  // Begins equal to StepUpHeightDefault because both read the same constant, but it is a separate
  // value: setting one does not change the other.
  Fp m_stepUpHeightCached = ActorDefine::ActorStepUpHeight;
  Fp2 m_deltaMoveAccumulatedInCurFrame;  // asked for, not yet done
  ActorPositionSkipFunctions SkipFuncs = ActorPositionSkipFunctions::None;
  Fp GravityRatio = 1;
  Fp2 m_gravitySpeed;
  RaycastHit2DWarp m_castResultCached;
  Fp2 m_lastFramePos, m_DeltaPosFromLastFrame, m_RealVelocityByDeltaPos;
  bool m_isOffGroundOnMainUpdate = false, lastFlyingOut = false;
  int32_t updateLastFlyingout = 0;
  Fp m_lastOnGroundTimeStamp, m_lastOffGroundTimeStamp;
  bool m_isLastFrameOffGround = false;
  Fp2 m_LastFlyingVelocity;

  explicit ActorPosition(Ptr<ActorBase> owner);
  void ClearAll();
  void ClearInterframeStatusCached();

  void FrameStart(Fp deltaTime);
  void Update(Fp deltaTime);
  void FrameEnd(Fp deltaTime);

  void AddMove(Fp2 delta);
  void AddVelocity(Fp2 velocity);
  void ForceSetCurrentPhysicsVelocity(Fp2 velocity);
  void TeleportForce(Fp2 position);
  void ApplyRemainingMoveAccumulated(bool autoApplyStepUpDown);
  // What the actor would run into on this way.
  RaycastHit2DWarp CheckCollideWithNoMove(Fp2 dirNormalized, Fp len, int32_t lmask, bool defaultPhysics);

  // Returns the stored m_gravitySpeed, not a speed measured from the way covered; that one is
  // RealVelocityByDeltaPos, and the two may differ.
  PROPERTY Fp2 CurPhysicsVelocity() const { return m_gravitySpeed; }
  PROPERTY Fp2 PositionDeltaFromLastFrame() const { return m_DeltaPosFromLastFrame; }
  PROPERTY Fp2 RealVelocityByDeltaPos() const { return m_RealVelocityByDeltaPos; }
  PROPERTY Fp LastOnGroundTimeEllaps() const;
  PROPERTY Fp LastOffGroundTimeEllaps() const;
  // Needs both flags. Off ground last frame and on it now gives true here and false below; when
  // the flags are equal, both methods return false.
  PROPERTY bool IsOnGroundJustNow() const { return !IsOffGround && m_isLastFrameOffGround; }
  PROPERTY bool IsOffGroundJustNow() const { return IsOffGround && !m_isLastFrameOffGround; }
  PROPERTY Fp2 UnAppliedAccumulatedMoveInCurFrame() const { return m_deltaMoveAccumulatedInCurFrame; }
  PROPERTY Fp2 LastFlyingVelocity() const { return m_LastFlyingVelocity; }
  PROPERTY Fp2 Position() const;
  void DebugDump(std::string& sb);

 private:
  bool IsSkipped(ActorPositionSkipFunctions function) const;
  bool IsGhost() const;  // walls don't hold it
  bool HasFakeGround() const;
  bool FeelsGravity() const;
  Fp getGravity() const;
  void updateGravity(Fp deltaTime);
  template <class Line> void Log(const Line& line) const;
  std::string WayTo(Fp2 target) const;

  void overlapColliderRepell();
  void checkOnGroundWithNoMove();
  void updateGroundFriction(Fp deltaTime);
  void updateAirFriction(Fp deltaTime);

  void deltaMove(MoveRequest& request);
  void deltaMoveOneIterate(MoveRequest& request);
  void TellCollision(const RaycastHit2DWarp& hit, bool isHard);
  RaycastHit2DWarp CastFeet(Fp from, Fp length);
  // Both are true when there is no ground to stand on.
  bool moveDownAndTryStayOnGround(MoveRequest& request);
  bool tryStepUpOrDown(bool stepUp, bool stepDown);
  void keepGroundMargin();
};

}  // namespace zarn
