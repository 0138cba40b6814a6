#pragma once

#include "app/battle/camera/camera_blend.h"
#include "app/battle/camera/camera_follow.h"
#include "engine/core/list.h"

namespace zarn {

struct CameraClampRule {
  bool ForceMarginScreen = true;
  Vector2 MarginScreen;
};

// Frames several players, the first of them in any case.
class CameraFollowMultiPlayer : public CameraFollowTarget {
 public:
  UNSAVED List<Ptr<PlayerObj>> PlayerFollowing;
  AnimationCurve CurveRangeXToZ, CurveRangeXToYOffset;  // by how far they stand apart
  float MobileOffsetY = 0.7f;
  bool ForceFirstPlayerInScreen = true;
  bool ForceYNoMoreThanFirstPlayerInScreen = false;
  CameraClampRule ClampRule;
  bool UseGroundRule = false;

  PROPERTY Vector3 TargetPos() const override;
  void CalculateLookPos(float dt) override;
  void TestAllPlayersInBatle() {}

 protected:
  HIDDEN Vector2 PlaceOf(int index) const;
};

// Leaves room around every player, and follows them up and down with the ground.
class CameraFollowMultiPlayer_DualMode : public CameraFollowMultiPlayer {
 public:
  Vector2 BoundsDeadZoneSize{5, 3};
  Vector2 MarginForEachPlayer{4, 2};
  AnimationCurve CurveRangeYToZ, CurveRangeYToYOffset;
  AnimationCurve CurveGroundHeightToLiftY, CurveRangeYToLiftYRatio;
  float PlayerGroundCastDeadZoneDist = 2;
  float MinZ = -25;
  Vector2 m_groundCastFootBoxSize{1, 0.1f};
  UNSAVED List<Ptr<PlayerObj>> Others;  // seen too, as far as the players and the largest frame leave room for them
  Vector2 LargestFrame{26, 14};
  float SmoothTime = 0;
  float CurveAspect = 0;  // of pictures that CurveRangeXToZ is for; wider ones needn't go as far back

  void CalculateLookPos(float dt) override;
  PROPERTY std::string DebugInfo() const;

 private:
  void FindLookPos();
  void FrameAll();
  void KeepFirstInView();
  Vector2 Ahead(int index) const;
  float DistanceFor(float width) const;
  float HeightOf(Vector2 place, float liftRatio) const;

  Vector3 smoothed, speed;
};

// Frames players too, but only draws the camera there.
class CameraFollowPlayerFtg : public CameraBlendPoint {
 public:
  UNSAVED List<Ptr<PlayerObj>> PlayerFollowing;
  AnimationCurve CurveRangeXToZ;
  bool ForceFirstPlayerInScreen = true;
  float ForceFirstPlayerInScreenMargin = 2;
  float SmoothTime = 0.3f;
  UNSAVED Vector3 m_lookPos, m_lookTargetPos, m_smoothDampVelocity;

  void AddFollowTarget(Ptr<PlayerObj> player) { PlayerFollowing.push_back(player); }
  void ClearFollowTarget() { PlayerFollowing.clear(); }
  void UpdateLookPos(float dt);
  void Reset() { m_smoothDampVelocity = {}; }

 private:
  void Update() override;
};

}  // namespace zarn
