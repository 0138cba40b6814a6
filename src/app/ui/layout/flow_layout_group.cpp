/*
 * Breaks children into lines, like words in a text. SetLayout forms the lines in both phases, so
 * that measuring and placing agree on the breaks, and LayoutLine places one finished line on one
 * axis. The horizontal input has to come first because it collects the children, and measuring has
 * to precede placing because linesSize is needed to centre the lines.
 */
#include "app/ui/layout/flow_layout_group.h"

#include <algorithm>

namespace zarn::Moxa::UI {

float FlowLayoutGroup::GetGreatestMinimumChildSize(int axis) const {
  float greatest = 0;
  for (const Ptr<RectTransform>& child : rectChildren) {
    if (child) greatest = std::max(greatest, Layout::Min(*child, axis));
  }
  return greatest;
}

void FlowLayoutGroup::CalculateLayoutInputHorizontal() {
  CollectChildren();
  CalculateInput(0);
}

void FlowLayoutGroup::CalculateLayoutInputVertical() { CalculateInput(1); }

void FlowLayoutGroup::CalculateInput(int axis) {
  // Along the flow it is enough that the child with the greatest minimum fits, since the others
  // can wrap. Across it, the total is known only after the lines are formed.
  if (axis == Flow())
    SetWanted(axis, {GetGreatestMinimumChildSize(axis) + static_cast<float>(padding().Total(axis)), -1, -1});
  else linesSize = SetLayout(axis, true);
}

float FlowLayoutGroup::SetLayout(int axis, bool isMeasuring) {
  const int flow = Flow(), across = 1 - flow;
  const float room = InnerSize(flow);
  // Lines are counted from the edge that they are aligned to.
  const bool isFromEnd = AlignmentOn(across) == 1;
  const float begin = static_cast<float>(padding().Begin(across)), both = static_cast<float>(padding().Total(across));
  // When counted from the end, the end padding comes first and counterOffset adds the other:
  // paddings of 10 and 20 start at 20 and close with 10.
  float offset = isFromEnd ? both - begin : begin;
  const float counterOffset = both - offset;
  float length = 0, thickness = 0;
  const auto endLine = [&] {
    // Each child added its spacing to length, so the last one is taken off again.
    if (!isMeasuring && !line.empty()) LayoutLine(axis, length - Spacing(flow), thickness, offset);
    line.clear();
  };
  line.clear();
  const size_t count = rectChildren.size();
  for (size_t i = 0; i < count; ++i) {
    // LayoutLine reverses each line that is aligned to the end, so walking the list backwards here
    // leaves the children within a line in list order.
    RectTransform* child = rectChildren[invertOrder && isFromEnd ? count - 1 - i : i].Get();
    if (child == nullptr) continue;
    const float size = std::min(Layout::Preferred(*child, flow), room);
    // Length already includes the gap before this child: with a room of 300, a spacing of 10 and
    // children of 100, the third gives 220 + 100 and wraps. A child as wide as the room still gets
    // a line, as an empty line never breaks.
    if (length + size > room && !line.empty()) {
      // Must run before offset moves on, as the finished line is placed at the old one.
      endLine();
      offset += thickness + Spacing(across);
      length = thickness = 0;
    }
    line.push_back(child);
    length += size + Spacing(flow);
    thickness = std::max(thickness, Layout::Preferred(*child, across));
  }
  endLine();
  offset += thickness + counterOffset;
  if (isMeasuring) SetWanted(axis, {offset, offset, -1});
  return offset;
}

void FlowLayoutGroup::LayoutLine(int axis, float length, float thickness, float offset) {
  const int flow = Flow(), across = 1 - flow;
  const float room = InnerSize(flow), left = room - length;
  const float alignment = AlignmentOn(flow), acrossAlignment = AlignmentOn(across);
  float lineOffset = offset;
  // Turns a distance from the end into one from the start: 200 - 20 - 50 = 130.
  if (acrossAlignment == 1) lineOffset = OwnSize(across) - offset - thickness;
  else if (acrossAlignment == 0.5f) lineOffset = (OwnSize(across) - linesSize) / 2 + offset;

  const auto count = static_cast<float>(line.size());
  float distance = static_cast<float>(padding().Begin(flow));
  float extraSize = 0, extraSpacing = 0;
  // The rest of the line goes to one use. With 90 left and two children, each grows by 45, or the
  // gap grows by 90, or a centred line starts 45 later. A single child has no gap and is aligned.
  if (ForcesExpand(flow)) {
    extraSize = left / count;
  } else if (ExpandHorizontalSpacing && line.size() > 1) {
    extraSpacing = left / (count - 1);  // the line fills all the room, wherever it is aligned to
  } else {
    distance += left * alignment;
  }
  for (size_t i = 0; i < line.size(); ++i) {
    RectTransform& child = *line[acrossAlignment == 1 ? line.size() - 1 - i : i];
    const float size = std::min(Layout::Preferred(child, flow) + extraSize, room);
    const float ownThickness = ForcesExpand(across) ? thickness : Layout::Preferred(child, across);
    if (axis == flow) PlaceChild(child, axis, distance, size);
    else PlaceChild(child, axis, lineOffset + (thickness - ownThickness) * acrossAlignment, ownThickness);
    distance += size + Spacing(flow) + extraSpacing;
  }
}

}  // namespace zarn::Moxa::UI
