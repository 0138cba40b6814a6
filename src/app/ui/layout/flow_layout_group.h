#pragma once

#include "engine/ui/layout/layout_group.h"

namespace zarn::Moxa::UI {

// Places its children like words: what doesn't fit into a line begins the next one.
class FlowLayoutGroup : public LayoutGroup {
 public:
  enum class Axis : int32_t { Horizontal = 0, Vertical = 1 };

  float SpacingX = 0, SpacingY = 0;
  bool ExpandHorizontalSpacing = false;  // the gaps of a line take what is left over
  bool ChildForceExpandWidth = false, ChildForceExpandHeight = false;
  bool invertOrder = false;  // begins with the last child, where lines begin at the lower or right edge
  SAVED PROPERTY Axis StartAxis() const { return m_StartAxis; }
  void SetStartAxis(Axis axis) { Write(m_StartAxis, axis); }

  PROPERTY bool IsCenterAlign() const { return AlignmentOn(0) == 0.5f; }
  PROPERTY bool IsRightAlign() const { return AlignmentOn(0) == 1; }
  PROPERTY bool IsMiddleAlign() const { return AlignmentOn(1) == 0.5f; }
  PROPERTY bool IsLowerAlign() const { return AlignmentOn(1) == 1; }

  HIDDEN void CalculateLayoutInputHorizontal() override;
  HIDDEN void CalculateLayoutInputVertical() override;
  HIDDEN void SetLayoutHorizontal() override { SetLayout(0, false); }
  HIDDEN void SetLayoutVertical() override { SetLayout(1, false); }

 private:
  using Line = std::vector<RectTransform*>;

  int Flow() const { return static_cast<int>(m_StartAxis); }  // the axis along a line
  float Spacing(int axis) const { return axis == 0 ? SpacingX : SpacingY; }
  bool ForcesExpand(int axis) const { return axis == 0 ? ChildForceExpandWidth : ChildForceExpandHeight; }
  float GetGreatestMinimumChildSize(int axis) const;
  void CalculateInput(int axis);
  float SetLayout(int axis, bool isMeasuring);  // returns the size of all lines across the flow
  void LayoutLine(int axis, float length, float thickness, float offset);

  float linesSize = 0;  // as last measured
  Axis m_StartAxis = Axis::Horizontal;
  Line line;
};

}  // namespace zarn::Moxa::UI
