#pragma once

#include "engine/anim/curve/animation_curve.h"
#include "engine/core/event.h"
#include "engine/ui/rect_transform.h"

// Large pictures that fingers move and zoom.
namespace zarn::Moxa::UI {

// One finger drags, two drag and scale.
class ScaleAndDragHandler : public Component {
 public:
  enum class HandlerStatus : int32_t { Stop = 0, Dragging = 1, Scaling = 2 };
  enum class RestrictType : int32_t { None = 0, RestrictInRect = 1, RestrictMovement = 2 };

  RestrictType RestrictBoundsType = RestrictType::None;
  Ptr<RectTransform> RestrictRect;  // covered by the target, or around it when that is smaller
  Vector2 RestrictLocalBottomLeft, RestrictLocalUpperRight;  // for the target's position
  bool RestrictScaleRange = false;
  float MinScale = 0, MaxScale = 0;
  float ScaleSpeed = 1;
  Ptr<RectTransform> TargetMoveRect, TargetScaleRect;
  Event<> onScaleAction;

  void SetRestrictCorners(Vector2 bottomLeft, Vector2 upperRight);
  void RegisterOnScaleAction(Delegate<void()> callback) { onScaleAction.Add(std::move(callback)); }
  PROPERTY bool EnableDrag() const { return m_enableDrag; }
  void SetEnableDrag(bool enable);

  HIDDEN void OnEnable() override { status = HandlerStatus::Stop; }
  HIDDEN void OnDisable() override { status = HandlerStatus::Stop; }

 private:
  void Update() override;
  void Begin(HandlerStatus gesture, Vector2 point);
  void DragTo(Vector2 point) const;
  void Scale(float portion);
  void ApplyBounds() const;

  HandlerStatus status = HandlerStatus::Stop;
  bool m_enableDrag = true;
  Vector3 m_originTargetScreenPos;
  Vector2 m_originClickScreenPos;
  float originDistance = 0;  // between the fingers
  float m_originScale = 1;
};

// Two fingers scale the target around their middle. It always covers its parent.
class ScaleEventHandler : public Component {
 public:
  Ptr<Transform> Target;
  Ptr<RectTransform> Parent;  // may be missing
  float ScaleSpeed = 1;
  bool LimitScaleRange = false;
  float MaxScale = 1, MinScale = 1;
  AnimationCurve SimulateEnlarge = AnimationCurve::Linear(0, 0, 1, 1), SimulateLessen = AnimationCurve::Linear(0, 0, 1, 1);
  Event<> OnScaling, OnScaleStart, OnScaleEnd, OnScaleReachLimit;

  void SimulateScale(Vector3 center, float scale, float duration);  // a zoom by itself; nothing while one runs

  HIDDEN void Start() override;
  HIDDEN void OnDisable() override;

 private:
  void Update() override;
  void Simulate();
  void Pinch();
  void Begin(Vector3 center);
  void ApplyScale(float scale);

  bool m_scaleOn = false;
  float startDistance = 0;  // between the fingers, in the world
  Vector3 m_oriTargetPos, m_posToTouchCenter;
  float m_oriScale = 1;
  Vector2 m_parentMin, m_parentMax, m_childSize;
  bool m_simulating = false;
  float m_simuFrom = 1, m_simuTo = 1, m_simuDuration = 0, m_simuPass = -1;
};

}  // namespace zarn::Moxa::UI
