#pragma once

#include <optional>

#include "engine/anim/tween/tween.h"
#include "engine/ui/controls/scroll_view.h"

namespace zarn::Moxa::UI {

// Lets the scroll view beside it come to rest with one of its items at a fixed point of the viewport.
//
// Pivots are parts of a rectangle, from 0 to 1 and the same on both axes; offsets are added to both coordinates. A view
// that scrolls both ways snaps up and down only.
class ScrollRectSnap : public Component,
                       public IInitPotentialDragHandler,
                       public IBeginDragHandler,
                       public IDragHandler,
                       public IEndDragHandler {
 public:
  using Duration = std::optional<float>;
  using EaseType = std::optional<Ease>;

  Event<Ptr<Transform>> onEndSnap;  // the item that stands there now, if any
  Event<Vector2> onBeginSnap;       // by how much the content will move
  Event<Ptr<PointerEvent>> onDragEnd, onDragBegin;

  Ptr<RectTransform> m_TargetParent;  // whose children are the items; by default the content
  PROPERTY Ptr<RectTransform> targetParent();
  void SetTargetParent(Ptr<RectTransform> parent) { m_TargetParent = parent; }
  SAVED PROPERTY float viewSnapPivot() const { return m_ViewSnapPivot; }
  void SetViewSnapPivot(float pivot);
  int32_t viewSnapOffset = 0;
  SAVED PROPERTY float targetSnapPivot() const { return m_TargetSnapPivot; }
  void SetTargetSnapPivot(float pivot);
  int32_t targetSnapOffset = 0;
  float smoothTime = 0.1f;
  Ease easeType = Ease::Linear;
  AnimationCurve easeCurve = AnimationCurve::Linear(0, 0, 1, 1);  // for Ease::Custom
  bool clampWithinContent = true;  // no gap at the ends
  bool autoSnap = true;            // after drags and whatever else moves the view
  float inertialPredictTime = 0.2f;
  float m_distanceLimitForElasticMovement = 0;  // above 0: how far the content can be pulled sideways
  PROPERTY Ptr<ScrollView> scrollRect();

  void SnapTo(int32_t index, Duration duration = {}, EaseType ease = {});
  // (0, 0) puts the item into the upper left corner of the view, (1, 1) into the lower right one.
  void SnapTo(Ptr<RectTransform> item, Vector2 placement, Duration duration = {}, EaseType ease = {});
  void SnapToStart(Duration duration = {}, EaseType ease = {}) { SnapToEdge(true, duration, ease); }
  void SnapToEnd(Duration duration = {}, EaseType ease = {}) { SnapToEdge(false, duration, ease); }
  void ResetToStart() { SnapToEdge(true, 0.0f, {}); }
  void ResetToEnd() { SnapToEdge(false, 0.0f, {}); }
  void SnapRelative(Vector2 offset, Duration duration = {}, EaseType ease = {});
  void Scroll(float amount);  // as a wheel does
  bool IsActive();

  HIDDEN int Order() const override { return -90; }  // after the scroll view, before lists
  HIDDEN void OnInitPotentialDrag(PointerEvent& event) override;
  HIDDEN void OnBeginDrag(PointerEvent& event) override;
  HIDDEN void OnDrag(PointerEvent&) override {}
  HIDDEN void OnEndDrag(PointerEvent& event) override;
  HIDDEN void OnDisable() override;
  HIDDEN void OnDestroy() override;

 private:
  void LateUpdate() override;

  Ptr<RectTransform> Content();
  Ptr<RectTransform> View();
  int SnapAxis() { return scrollRect()->vertical ? 1 : 0; }
  // In the content's space.
  Vector2 SnapPoint(const Transform& node, const Rect& rect, float pivot, int32_t offset);
  Vector2 ViewPoint();
  Vector2 TargetPoint(const RectTransform& item);

  void OnScrolling(Vector2) { TrySnap(); }
  void TrySnap();
  void StopSnap();
  void FinishSnap();
  Vector2 GetSnapOffsetToNearestTarget(Vector2 inertia);
  Ptr<RectTransform> GetSnappedTarget();
  Vector2 GetSnapOffsetByIndex(int32_t index);
  Vector2 ClampSnapOffset(Vector2 offset);
  void SnapToEdge(bool start, Duration duration, EaseType ease);

  float m_ViewSnapPivot = 0.5f, m_TargetSnapPivot = 0.5f;
  Ptr<ScrollView> m_ScrollRect;
  bool m_Dragging = false;
  Ref<Tween> m_SnapTween;  // held for two frames after it is complete
  int quietFrames = 0;     // no automatic snap before they are over
  int settledFrames = 0;
};

// A scroll view that leaves a drag to those around it when it runs along an axis that it doesn't scroll itself.
class ScrollRectEx : public ScrollView {
 public:
  HIDDEN void OnInitPotentialDrag(PointerEvent& event) override;
  HIDDEN void OnBeginDrag(PointerEvent& event) override;
  HIDDEN void OnDrag(PointerEvent& event) override;
  HIDDEN void OnEndDrag(PointerEvent& event) override;

 private:
  void DoForParents(UIEventKind kind, PointerEvent& event) const;
  bool routeToParent = false;
};

}  // namespace zarn::Moxa::UI
