#pragma once

#include "engine/ui/events/event_handlers.h"
#include "engine/ui/rect_transform.h"

namespace zarn {
namespace Moxa::UI {
class UIChildrenSwitcher;
}

// A stick that needs no window around it: it moves the hero itself. A second tap to the same side makes him dash.
class OnScreenFreeStick : public Component, public IPointerDownHandler, public IPointerUpHandler, public IDragHandler {
 public:
  Ptr<RectTransform> m_FreePositioner, HandlePos;  // its base and its knob
  bool FixStickOrigin = true;  // otherwise its middle follows the finger
  bool DoubleTapDash = true;
  float DragValidOffsetThreshold = 20;
  float DragOffsetLimit = 40;    // that far the middle stays behind
  float UIHandleOffsetLimit = 70;
  float DoubleTapToDash = 0.2f;  // seconds
  bool EnableAxisX = true, EnableAxisY = true;
  Ptr<Moxa::UI::UIChildrenSwitcher> SwitchPressing, SwitchOutput;  // touched; nowhere, right, left

  void OnInputSettingsChanged(bool fixStickOrigin, bool doubleTapDash);
  void ForceReset();

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override { ForceReset(); }

 private:
  static constexpr int32_t nobody = -1;

  void Update() override;
  Vector2 PointOf(const PointerEvent& event) const;
  Vector2 Masked(Vector2 offset) const;
  void Output(Vector2 offset);
  void Show(Vector2 offset);

  Vector2 m_OriDragRefStart, m_DragRef, m_LastOutputNormalized;
  int32_t m_pressingTouchID = nobody;
  float m_lastTapEllaps = 999, m_lastTapDir = 0;
};

}  // namespace zarn
