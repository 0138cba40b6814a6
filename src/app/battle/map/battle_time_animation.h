#pragma once

#include <string>

#include "app/battle/core/battle_manual_update_time_mgr.h"
#include "engine/anim/curve/animation_curve.h"
#include "engine/scene/game_object.h"
#include "fixed/curve_fp.h"

namespace zarn {

class Animation;
class AnimationState;
class Animator;

// Lets all that is animated below an object keep the battle's time instead of the game's. Online only the colliders
// do so, by components of their own.
class AnimationUpdateByBattleTime : public Component, public IUpdateByBattleTime {
 public:
  bool LogicalAnimation = false;  // actors notice it
  UNSAVED List<Ptr<Animation>> m_animations;
  UNSAVED List<Ptr<Animator>> m_animators;
  UNSAVED bool register_ = false;

  PROPERTY ManualUpdateCategory Category() const override {
    return LogicalAnimation ? ManualUpdateCategory::LogicalAnimation : ManualUpdateCategory::Visual;
  }
  void ManualUpdate(DeltaTimeAndScale time) override;
  void RenderUpdate(float) override {}

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;
};

// Moves a part of a stage between places that have names. Online its fixed-point twin moves, and what is seen follows.
class TweenByBattleTime : public Component, public IUpdateByBattleTime {
 public:
  struct NameAndPosition {
    std::string Name;
    Vector3 LocalPos;
    Fp3 LocalPosFp;
  };
  struct ChildAndMatrix {
    Ptr<Transform> Child;
    Fp4x4 Matrix;
  };

  List<NameAndPosition> Positions;
  AnimationCurve Curve01 = AnimationCurve::EaseInOut(0, 0, 1, 1);
  AnimationCurveFp Curve01Fp{AnimationCurveFp::KeyList{{0, 0}, {1, 1}}};
  float DefaultDuration = 2;
  Fp NewDefaultDurationFp;  // of online battles
  bool AutoReplay = false;
  Fp4x4 localToGlobalMatrix = Fp4x4::identity;
  List<ChildAndMatrix> childKeyMatrixMap;  // those with colliders of their own

  UNSAVED bool IsPaused = false;  // until it is resumed, or moves somewhere else
  UNSAVED float Time = 0, SingleMoveDuration = 0;
  UNSAVED Fp TimeFp, SingleMoveDurationFp;

  PROPERTY ManualUpdateCategory Category() const override {
    return m_IsLogicalAnimation ? ManualUpdateCategory::LogicalAnimation : ManualUpdateCategory::Visual;
  }
  void TweenMoveByName(const std::string& name, Fp duration);  // a duration of 0 is the usual one
  void ManualUpdate(DeltaTimeAndScale time) override;
  void RenderUpdate(float deltaTime) override;
  Fp GetTotalDuration() const;
  Fp EstimateMoveDistance(const std::string& destPos) const;
  Fp3 LocalToGlobalPosition(Fp3 local) const;

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  const NameAndPosition* Find(const std::string& name) const;
  Fp UsualDuration(const char* warning) const;
  void Place(float time);
  void PlaceFixed();
  Fp3 PlaceFp() const;

  Vector3 m_startMovePosition, m_destPosition;
  Fp3 m_startMovePositionFp, m_destPositionFp;
  bool m_IsLogicalAnimation = false, register_ = false;
};

// A lift with two stops, for battles on this device only.
class DMElevatorTween : public Component, public IUpdateByBattleTime {
 public:
  Fp2 LocalPosUp, LocalPosDown;
  AnimationCurve Curve01 = AnimationCurve::EaseInOut(0, 0, 1, 1);
  Fp DefaultDuration = 2;

  UNSAVED bool register_ = false;
  UNSAVED bool IsPaused = false;  // until it is resumed, or moves to another stop
  UNSAVED Fp Time, SingleMoveDuration;

  PROPERTY ManualUpdateCategory Category() const override { return ManualUpdateCategory::LogicalAnimation; }
  void TweenMoveByName(const std::string& name, Fp duration);  // "up", anything else is down; 0 is the usual duration
  Fp2 GetDestPosByName(const std::string& name) const { return name == "up" ? LocalPosUp : LocalPosDown; }
  void ManualUpdate(DeltaTimeAndScale time) override;
  void RenderUpdate(float) override {}
  Fp GetTotalDuration() const { return SingleMoveDuration; }
  Fp EstimateMoveDistance(const std::string& name) const;

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  Fp2 Place() const;

  Fp2 m_startMovePosition, m_destPosition;
};

}  // namespace zarn
