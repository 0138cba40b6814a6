#pragma once

#include "engine/ui/controls/scroll_view.h"

namespace zarn::Moxa::UI {

// Stands on the content of a scroll view. Content that hardly fits gets a larger viewport, and needs no scrolling.
class FlexibleViewport : public Component {
 public:
  bool HorizontalFlexible = false;
  float MaxHorizontalOffset = 0;  // how much larger
  bool VerticalFlexible = false;
  float MaxVerticalOffset = 0;
  Ptr<ScrollView> m_scrollRect;

  void UpdateSize();

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  void Update() override { UpdateSize(); }
  void Evaluate(int axis);

  Ptr<RectTransform> m_viewPortRect;
  Vector2 m_originalSize, m_flexibleSize, m_prevSelfSize;
  bool isGrown[2] = {false, false};
};

}  // namespace zarn::Moxa::UI
