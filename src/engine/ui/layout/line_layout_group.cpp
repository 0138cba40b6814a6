/*
 * Measures the children of a group into cells, one list for each axis, and later places them from
 * these cells without measuring again. Along the line the wanted sizes add up; across it the
 * largest one counts. The horizontal calculation must run first, as it collects the children that
 * both axes use.
 */
#include "engine/ui/layout/line_layout_group.h"

#include <algorithm>

namespace zarn {

HorizontalOrVerticalLayoutGroup::Cell HorizontalOrVerticalLayoutGroup::MeasureChild(const RectTransform& child,
                                                                                    int axis) const {
  Cell cell;
  if (controls[axis]) {
    cell.extent = Layout::Measure(child, axis);
  } else {
    // A child that keeps its size can't shrink or grow, so minimum and preferred are both what it
    // has now.
    cell.extent.min = cell.extent.preferred = Along(child.rect().size(), axis);
  }
  // This holds for children that keep their size too: their cell grows, and PlaceInCell aligns
  // them within it.
  if (expands[axis]) cell.extent.flexible = std::max(cell.extent.flexible, 1.0f);
  if (scales[axis]) cell.scale = Along(child.localScale().XY(), axis);
  return cell;
}

void HorizontalOrVerticalLayoutGroup::CalculateAlong(int axis, bool isVertical) {
  const float around = static_cast<float>(padding().Total(axis));
  // A vertical group has its line on axis 1, a horizontal one on axis 0; the other pairs are
  // across.
  const bool isLine = (axis == 1) == isVertical;
  LayoutExtent total{around, around, 0};
  cells[axis].clear();
  for (const Ptr<RectTransform>& child : rectChildren) {
    // A child that is gone still gets a cell, so that cells and rectChildren share their indices.
    const Cell cell = child ? MeasureChild(*child, axis) : Cell();
    cells[axis].push_back(cell);
    const float min = cell.extent.min * cell.scale, preferred = cell.extent.preferred * cell.scale;
    const float flexible = cell.extent.flexible * cell.scale;
    if (isLine) {
      total.min += min + gap;
      total.preferred += preferred + gap;
      total.flexible += flexible;
    } else {
      total.min = std::max(total.min, min + around);
      total.preferred = std::max(total.preferred, preferred + around);
      total.flexible = std::max(total.flexible, flexible);
    }
  }
  if (isLine && !rectChildren.empty()) {
    // The loop added a gap behind the last child too: 30 and 50 with gap 10 and padding 8 make
    // 108, less 10 is 98.
    total.min -= gap;
    total.preferred -= gap;
  }
  // Keeps preferred - min, by which ShareLine divides, from being negative.
  total.preferred = std::max(total.min, total.preferred);
  SetWanted(axis, total);
}

void HorizontalOrVerticalLayoutGroup::PlaceAlong(int axis, bool isVertical) {
  if ((axis == 1) == isVertical) PlaceInLine(axis);
  else PlaceAcross(axis);
}

void HorizontalOrVerticalLayoutGroup::PlaceInLine(int axis) {
  auto [distance, share, grown] = ShareLine(axis);

  // Both lengths are checked, since the children are collected in the horizontal pass but the
  // cells of an axis are renewed only when that axis is calculated.
  for (size_t i = 0; i < rectChildren.size() && i < cells[axis].size(); ++i) {
    const auto& [extent, scale] = cells[axis][i];
    // Minimum 20 and preferred 60 give 40 when grown is 0.5. When grown is 1, a share of 10 and 2
    // flexible units give 60 + 20 = 80.
    const float size = extent.min + grown * (extent.preferred - extent.min) + share * extent.flexible;
    if (rectChildren[i]) PlaceInCell(*rectChildren[i], axis, distance, size, scale);
    distance += size * scale + gap;
  }
}

void HorizontalOrVerticalLayoutGroup::PlaceAcross(int axis) {
  for (size_t i = 0; i < rectChildren.size() && i < cells[axis].size(); ++i) {
    const auto& [extent, scale] = cells[axis][i];
    // With an inner size of 180 and a preferred size of 120, a child gets 120, or 180 if flexible.
    // A minimum of 200 wins over both and sticks out.
    const float most = extent.flexible > 0 ? OwnSize(axis) : extent.preferred;
    const float size = std::max(extent.min, std::min(InnerSize(axis), most));
    if (rectChildren[i]) PlaceInCell(*rectChildren[i], axis, StartOffset(axis, size * scale), size, scale);
  }
}

void HorizontalOrVerticalLayoutGroup::PlaceInCell(RectTransform& child, int axis, float distance, float cellSize,
                                                  float scale) const {
  if (controls[axis]) return PlaceChild(child, axis, distance, cellSize, scale);
  // Negative when the child is larger than its cell; it then sticks out by the alignment.
  const float unused = cellSize - Along(child.rect().size(), axis);
  PlaceChild(child, axis, distance + unused * AlignmentOn(axis), std::nullopt, scale);
}

void HorizontalLayoutGroup::CalculateLayoutInputHorizontal() {
  LayoutGroup::CalculateLayoutInputHorizontal();
  CalculateAlong(0, false);
}

void VerticalLayoutGroup::CalculateLayoutInputHorizontal() {
  LayoutGroup::CalculateLayoutInputHorizontal();
  CalculateAlong(0, true);
}

}  // namespace zarn
