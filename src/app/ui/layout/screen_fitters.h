#pragma once

#include "engine/core/list.h"
#include "engine/scene/component.h"
#include "engine/ui/rect_transform.h"

namespace zarn {
class DeviceLayout;
}

namespace zarn::Moxa::UI {

// Keeps its rectangle clear of what the device's screen lacks at its edges.
class UISafeAreaFitter : public Component {
 public:
  bool symmetricX = false, symmetricY = false;  // opposite sides keep the larger of both margins
  bool m_fitLeft = true, m_fitRight = true, m_fitTop = true, m_fitBottom = true;

  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  void OnDeviceLayoutChanged(Ref<DeviceLayout> layout);
};

// Makes its rectangle smaller, never larger, so that it fits into its parent.
class AutoScaleFitter : public Component {
 public:
  bool horizontal = true, vertical = true, keepAspectRatio = true;

  HIDDEN void OnSizeChanged() override;

 private:
  void Update() override;

  Vector2 fittedInto{-1, -1};
};

// The first word tells the edges that are in line, the second the side of the target.
enum class AlignPosition : int32_t {
  AlignTopStickLeft = 1,
  AlignTopStickRight = 2,
  AlignBottomStickLeft = 3,
  AlignBottomStickRight = 4,
  AlignLeftStickTop = 5,
  AlignLeftStickBottom = 6,
  AlignRightStickTop = 7,
  AlignRightStickBottom = 8,
  AlignCenter = 9,
};

// Stands beside a target, at the first of its places that lies within the box.
class AlignTargetInBox : public Component {
 public:
  struct PositionSetting {
    AlignPosition Type = AlignPosition::AlignCenter;
    float AlignOffset = 0, StickOffset = 0;  // in units of the world
  };

  List<PositionSetting> Positions;
  Ptr<RectTransform> Box;

  void SetTarget(Ptr<RectTransform> target);
};

}  // namespace zarn::Moxa::UI
