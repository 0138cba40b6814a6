#pragma once

#include "engine/ui/rect_transform.h"

namespace zarn {

// Scales its rectangle to the width or height of its parent; with both it fits into it.
class UIFillParentByScale : public Component {
 public:
  Vector2 MinMax{-1, -1};  // of the scale; negative: no bound
  bool BaseOnWidth = false, BaseOnHeight = false;

  HIDDEN void Awake() override { m_rectTransform = RectOf(*this); }
  HIDDEN void OnEnable() override;

 private:
  void Update() override;

  Vector2 m_lastSize{-1, -1};
  Ptr<RectTransform> m_rectTransform, m_parentRectTransform;
};

// Keeps the ratio of its rectangle's width to its height.
class UILockAspect : public Component {
 public:
  float SelfAspect = 1;
  bool BaseOnWidth = false, BaseOnHeight = false;  // which one stays; with both, the smaller result

  HIDDEN void Awake() override { m_rectTransform = RectOf(*this); }

 private:
  void Update() override;

  Vector2 m_lastSize{-1, -1};
  Ptr<RectTransform> m_rectTransform;
};

}  // namespace zarn
