#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/core/flags.h"
#include "engine/scene/transform.h"
#include "math/support/game_utility.h"

namespace zarn {

class ParentConstraint;
class RectTransform;

enum class FollowType : int32_t { None = 0, Keep = 1, OneTime = 2 };
enum class SnapToGroundType : int32_t { None = 0, Ground = 1, GroundAndPlatform = 2 };
enum class FollowAxis : int32_t { None = 0, X = 1, Y = 2, Z = 4, All = 7 };
FLAGS(FollowAxis)

// Keeps its object on another one: lights on actors, markers on parts of a stage, pieces of the interface.
//
// In fights of teams, whatever is no light is moved in fixed numbers instead, the same on all clients.
class Follow : public Component {
 public:
  Ptr<ParentConstraint> Constraint;  // made when there is none
  GameUtility::SpecialTargetType BindTarget = GameUtility::SpecialTargetType::None;
  std::string BindTargetName;
  zarn::SnapToGroundType SnapGroundType = zarn::SnapToGroundType::None;
  zarn::CollisionFilter CollisionFilter{};  // what counts as ground
  FollowAxis Position = FollowAxis::All;
  Vector3 PosOffset;
  FollowAxis Rotation = FollowAxis::All;
  Vector3 RotOffset;
  FollowType Scale = FollowType::None, LocalScale = FollowType::None, Size = FollowType::None;
  Vector2 SizeControl{1, 1}, SizeAdd;
  bool SizeRequireKeepSelfPivot = false;

  PROPERTY Ptr<Transform> Target() const { return m_target; }
  void SetTarget(Ptr<Transform> target);
  void AutoBind(bool force);
  void CheckLogic();
  void LogicUpdate();  // a step in fixed numbers, in fights of teams
  void ForceUpdateTranslationOffset();
  void Destroy() { m_target = nullptr; }
  PROPERTY bool IsLightObj() const;
  PROPERTY bool IsRenderObj() const { return IsLightObj(); }

  HIDDEN void Awake() override;

 private:
  void Update() override;
  void LateUpdate() override;
  bool IsMovedByLogic() const;
  void Copy(FollowType when);
  void CopyScale();
  void CopySize();
  void SnapToGround();

  Ptr<Transform> m_target;
  Vector3 m_lastScale, m_lastLocalScale;  // that were copied
  Vector2 m_lastSize;
  bool onlineCheck = false, needlogicUpdate = true;
};

}  // namespace zarn
