/*
 * Describes places that pull on the camera and the sums in which their pulls meet. A point offers
 * a place, a priority and a weight; BlendPointMgr feeds the points in effect to a BlendInfoV3,
 * which keeps one BlendInfo for each axis. Dirty tells whether that has to be done again, and it
 * stays true while a dynamic point is in the list.
 */
#pragma once

#include "app/battle/camera/camera_params.h"
#include "app/battle/fwd.h"
#include "engine/anim/curve/animation_curve.h"
#include "engine/scene/game_object.h"

namespace zarn {

class ICameraPlace {
 public:
  virtual ~ICameraPlace() = default;
  virtual Vector3 GetLookPos() const = 0;
  virtual int32_t GetPriority() const = 0;
  virtual float GetBlendWeight() const = 0;
};

// Draws the camera, or what it looks at, towards a place. Of all such points only those with the highest priority
// count, each by its weight.
class CameraBlendPoint : public Component, public ICameraPlace {
 public:
  int32_t Priority = 0;
  float BlendWeight = 1;
  BlendTargetType BlendTarget = BlendTargetType::FocusPoint;
  bool EnableX = true, EnableY = true, EnableZ = true;
  // Has to be false for a point that moves or changes its weight. Otherwise such a change alone
  // does not make BlendPointMgr dirty, and the old result stays in use.
  bool m_staticPoint = true;

  PROPERTY bool BlendFocus() const { return BlendTarget == BlendTargetType::FocusPoint; }
  Vector3 GetLookPos() const override { return transform().position(); }
  // BlendInfoV3::UpdateInfo reads the fields Priority and BlendWeight directly, so overriding
  // these getters does not change the blend. GetLookPos does count there.
  int32_t GetPriority() const override { return Priority; }
  float GetBlendWeight() const override { return BlendWeight; }
  PROPERTY virtual bool StaticPoint() const { return m_staticPoint; }
  PROPERTY virtual bool IsEffect() const { return isActiveAndEnabled(); }
  virtual void ForceUpdate() {}

  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;
};

// Only while the followed player is near, and the more so the nearer.
class CameraRegionBlendPoint : public CameraBlendPoint {
 public:
  UNSAVED bool m_playerInRange = false;
  bool BlendPosRelativeToTransPos = false;
  Vector3 BlendPos, RelativePos;
  Vector2 Align{0.5f, 0.5f};  // where the place lies in the view
  bool AdvanceConfig = false;
  bool DependOnXDistance = false;
  float SidePart1 = 0, SidePart2 = 0, SidePart3 = 0;  // along the way: in, full weight, out
  float SideOther = 0;                                // across it
  AnimationCurve MinDistanceWeight, MaxDistanceWeight;
  UNSAVED Rect m_rect;
  UNSAVED Vector3 m_realBlendPos;

  Vector3 GetLookPos() const override { return m_realBlendPos; }
  // The weight follows the player, so the blend has to be worked out again each time.
  PROPERTY bool StaticPoint() const override { return false; }
  // A player out of range takes the point out altogether. Counted with weight 0 it would still
  // lower the mean weight of the others.
  PROPERTY bool IsEffect() const override { return isActiveAndEnabled() && m_playerInRange; }
  void ForceUpdate() override { UpdateWeight(); }

  HIDDEN void Awake() override;

 private:
  void Update() override { UpdateWeight(); }
  void UpdateWeight();
  Vector3 CenterOfView() const;
};

// Not a CameraBlendPoint, so BlendPointMgr cannot hold it.
class CameraFocusPoint : public Component, public ICameraPlace {
 public:
  int32_t Priority = 0;
  float BlendWeight = 1;
  bool LimitByBounds = true;
  bool EnableX = true, EnableY = true, EnableZ = true;

  Vector3 GetLookPos() const override { return transform().position(); }
  int32_t GetPriority() const override { return Priority; }
  float GetBlendWeight() const override { return BlendWeight; }
};

// What the points come to, along one axis.
struct BlendInfo {
  int32_t m_count = 0;
  // Both are sums: m_pos adds up each place times its weight, and becomes a place only when Pos
  // divides it.
  float m_pos = 0, m_weight = 0;
  int32_t Priority = 0;

  PROPERTY bool Enable() const { return m_count > 0; }
  // The 0 for a missing weight has no effect on the result, because Weight is then 0 as well.
  PROPERTY float Pos() const { return m_weight != 0 ? m_pos / m_weight : 0; }
  // The mean and not the sum: two points with weights 1 and 0 pull with 0.5.
  PROPERTY float Weight() const { return m_count != 0 ? m_weight / static_cast<float>(m_count) : 0; }
  void Blend(int32_t priority, float pos, float weight);
  void Reset() { *this = {}; }
};

// Each axis keeps its own priority. A point of high priority that has only EnableX set leaves Y
// and Z to points of lower priority.
struct BlendInfoV3 {
  BlendInfo X, Y, Z;

  void UpdateInfo(const CameraBlendPoint& point);
  Vector3 Blend(Vector3 position) const;
  void Reset() { *this = {}; }
};

class BlendPointMgr : public CameraPartMgr<CameraBlendPoint> {
 public:
  BlendInfoV3 Value;
  bool HasDynamicElement = false;

  bool Dirty() const override { return m_dirty || HasDynamicElement; }
  void Register(Ptr<CameraBlendPoint> point) override;
  void Unregister(Ptr<CameraBlendPoint> point) override;
  void Update() override;
  void Reset() override;

 private:
  void LookForDynamicOnes();
};

}  // namespace zarn
