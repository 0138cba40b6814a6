/*
 * Lays out a row or column whose items may differ in size, and shows the part in view with the
 * children there are. CollectChildren decides whether one cell can stand for all items,
 * CalcAlongAxisCycle measures, and PlaceInLine and PlaceAcross give out the places. CellOf then
 * answers for a single item in either case, and the search for the first visible item, the placing
 * and the jumps build on it.
 */
#include "app/ui/layout/line_layout_group_cycle.h"

#include <algorithm>

#include "engine/ui/layout/layout_element.h"

namespace zarn::Moxa::UI {

using LineCycle = HorizontalOrVerticalLayoutGroupCycle;

void LineCycle::Awake() {
  m_ScrollRect = ListScroll::Enter(*this, m_ScrollRect, "HorizontalOrVerticalLayoutGroupCycle");
  if (m_ScrollRect) m_ScrollRect->onValueChanged.Add({this, &LineCycle::OnScrolling});
}

void LineCycle::Start() {
  if (m_ScrollRect) {
    m_ScrollRect->horizontal = !IsVertical();
    m_ScrollRect->vertical = IsVertical();
  }
  if (const auto fitter = GetComponent<ContentSizeFitter>()) {
    if (IsVertical()) fitter->SetVerticalFit(true);
    else fitter->SetHorizontalFit(true);
  }
}

void LineCycle::OnDestroy() {
  if (m_ScrollRect) m_ScrollRect->onValueChanged.Remove({this, &LineCycle::OnScrolling});
  OnGetCellSizeSimple.clear();
}

void LineCycle::SetSize(uint32_t count) {
  m_Size = count;
  Populate();
}

void LineCycle::Populate() {
  views.Forget();
  Layout::RebuildImmediate(OwnRect());
  LateUpdate();
}

void LineCycle::CollectChildren() {
  rectChildren = FindChildren(OwnRect(), true);
  views.SetCount(rectChildren.size());
  areAlike = !onGetCellSize && OnGetCellSizeSimple.empty();
  const size_t count = areAlike ? std::min(m_Size, 1u) : m_Size;
  // The number of cells alone isn't enough: alike items keep a single cell whether there are 10 or
  // 20. The exchange comes first so that measuredSize is renewed in either case. After a change
  // arrangedSize is -1, and no places are given out until the next layout.
  if (std::exchange(measuredSize, Count()) == Count() && m_CellInfoMap.size() == count) return;
  m_CellInfoMap.assign(count, {});
  arrangedSize = -1;
}

// What items want

LineCycle::Cell LineCycle::Measure(int item, int axis) const {
  float told = 0;
  // Each handler overwrites the answer before it, also with 0. After a 0 the first child's size is
  // taken; onGetCellSize is asked only when there are no simple handlers.
  for (const CellSizeSimple& handler : OnGetCellSizeSimple) {
    if (handler) told = handler(item, axis);
  }
  if (told > 0) return {{told, told, 0}, 1};
  if (OnGetCellSizeSimple.empty() && onGetCellSize) {
    const bool controls = axis == 0 ? childControlWidth() : childControlHeight();
    const bool expands = axis == 0 ? childForceExpandWidth() : childForceExpandHeight();
    const List<float> answer = onGetCellSize(item, axis, controls, expands);
    return {{answer[0], answer[1], answer[2]}, answer[3]};
  }
  if (rectChildren.empty() || !rectChildren.front()) return {};
  return MeasureChild(*rectChildren.front(), axis);
}

void LineCycle::CalculateLayoutInputHorizontal() {
  CollectChildren();
  CalcAlongAxisCycle(0);
}

void LineCycle::CalcAlongAxisCycle(int axis) {
  const auto around = static_cast<float>(padding().Total(axis));
  const bool isLine = axis == MainAxis();
  // A single cell counts for the whole list: 100 items of 50 with spacing 10 add 100 * 60, and the
  // last gap is taken off below, which leaves 5990 and the padding.
  const float times = areAlike ? static_cast<float>(measuredSize) : 1;
  LayoutExtent total{around, around, 0};
  for (size_t i = 0; i < m_CellInfoMap.size(); ++i) {
    // Runs the owner's code, which may change the list and with it m_CellInfoMap, so a reference
    // into it is taken only afterwards.
    const Cell cell = Measure(static_cast<int>(i), axis);
    if (i >= m_CellInfoMap.size()) break;  // the owner has changed the list
    CellInfo& info = m_CellInfoMap[i];
    Along(info.min, axis) = cell.extent.min;
    Along(info.preferred, axis) = cell.extent.preferred;
    Along(info.flexible, axis) = cell.extent.flexible;
    const float scale = Along(info.scale, axis) = ScalesChildren(axis) ? cell.scale : 1;
    if (isLine) {
      total.min += (cell.extent.min * scale + spacing()) * times;
      total.preferred += (cell.extent.preferred * scale + spacing()) * times;
      total.flexible += cell.extent.flexible * scale * times;
    } else {
      total.min = std::max(total.min, cell.extent.min * scale + around);
      total.preferred = std::max(total.preferred, cell.extent.preferred * scale + around);
      total.flexible = std::max(total.flexible, cell.extent.flexible * scale);
    }
  }
  if (isLine && measuredSize > 0) {
    total.min -= spacing();
    total.preferred -= spacing();
  }
  total.preferred = std::max(total.min, total.preferred);
  SetWanted(axis, total);
}

// Where they stand

void LineCycle::CalcCellAlongAxisCycle(int axis) {
  if (axis == MainAxis()) PlaceInLine(axis);
  else PlaceAcross(axis);
}

void LineCycle::PlaceInLine(int axis) {
  if (m_CellInfoMap.empty()) return;
  auto [distance, share, grown] = ShareLine(axis);

  const size_t count = m_CellInfoMap.size();
  for (size_t i = 0; i < count; ++i) {
    CellInfo& info = m_CellInfoMap[m_Reversed ? count - 1 - i : i];
    const float least = Along(info.min, axis);
    // From minimum 20 to preferred 60, a grown of 0.5 gives 40; the flexible size then adds its
    // share.
    const float size = least + grown * (Along(info.preferred, axis) - least) + share * Along(info.flexible, axis);
    Along(info.size, axis) = size;
    Along(info.pos, axis) = distance;
    step = size * Along(info.scale, axis) + spacing();
    distance += step;
  }
}

void LineCycle::PlaceAcross(int axis) {
  for (CellInfo& info : m_CellInfoMap) {
    const float most = Along(info.flexible, axis) > 0 ? OwnSize(axis) : Along(info.preferred, axis);
    // With 300 inside the padding, an item that prefers 200 gets 200 and a flexible one 300; a
    // minimum of 350 still wins and sticks out.
    const float size = std::max(Along(info.min, axis), std::min(InnerSize(axis), most));
    Along(info.size, axis) = size;
    Along(info.pos, axis) = StartOffset(axis, size * Along(info.scale, axis));
  }
}

LineCycle::CellInfo LineCycle::CellOf(int item) const {
  if (!areAlike) return m_CellInfoMap[static_cast<size_t>(item)];
  CellInfo info = m_CellInfoMap.front();
  // The stored place is that of the item that comes first in line: with 10 reversed items, item 9
  // adds no steps and item 0 adds 9.
  Along(info.pos, MainAxis()) += step * static_cast<float>(m_Reversed ? arrangedSize - 1 - item : item);
  return info;
}

std::optional<Rect> LineCycle::GetCellRect(int32_t index) const {
  if (index < 0 || index >= arrangedSize) return {};
  const CellInfo info = CellOf(index);
  return Rect(info.pos.x, -info.pos.y - info.size.y, info.size.x, info.size.y);
}

// Showing them

// The lowest item in view. Items follow each other, so it is found by halving.
int LineCycle::FirstInView() const {
  const int axis = MainAxis();
  const float hidden = ListScroll::Hidden(OwnRect(), m_ScrollRect, axis);
  const float position = m_ScrollRect ? Along(m_ScrollRect->normalizedPosition(), axis) : 0;
  const float edge = (IsVertical() ? 1 - position : position) * hidden;  // of the view, the near one
  // With 1000 in all, 600 of it hidden and a position of 0.5, the view reaches from 300 to 700.
  const float farEdge = OwnSize(axis) - (hidden - edge);
  int low = 0, high = arrangedSize;
  // Item low is taken to be at or before the edge, high past it. An empty list or a single item
  // skips the loop and gives 0.
  while (high - low > 1) {
    const int middle = low + (high - low) / 2;
    const CellInfo info = CellOf(middle);
    const float place = Along(info.pos, axis);
    // Reversed, places fall as items rise, so the search runs against the far edge: the lowest
    // item in view is the one that reaches it.
    const bool isBefore = m_Reversed ? place + Along(info.size, axis) >= farEdge : place <= edge;
    (isBefore ? low : high) = middle;
  }
  return low;
}

void LineCycle::PlaceItem(RectTransform& child, int item, int axis) const {
  const CellInfo info = CellOf(item);
  PlaceInCell(child, axis, Along(info.pos, axis), Along(info.size, axis), Along(info.scale, axis));
}

// Widths first: heights may depend on them.
void LineCycle::SetLayoutHorizontal() {
  CalcCellAlongAxisCycle(0);
  // Not Count(): the owner may have changed it while measuring, and then SetChildrenCycle has to
  // see the difference.
  arrangedSize = measuredSize;
  // In a column the places along the line aren't renewed yet; SetLayoutVertical looks for the
  // first item again and places the children on both axes.
  const int first = FirstInView(), count = static_cast<int>(rectChildren.size());
  // Without children the range is empty, so the modulo never divides by 0.
  for (int item = first; item < std::min(first + count, arrangedSize); ++item) {
    if (const auto& child = rectChildren[static_cast<size_t>(item % count)]) PlaceItem(*child, item, 0);
  }
}

void LineCycle::SetLayoutVertical() {
  CalcCellAlongAxisCycle(1);
  SetChildrenCycle(false);
}

void LineCycle::SetChildrenCycle(bool cycling) {
  // Between a new size and its layout, the cells are those of the old one.
  if (arrangedSize != Count() || rectChildren.empty()) return;
  const int first = FirstInView();
  if (cycling && first == views.First()) return;
  views.ShowFrom(first, arrangedSize, rectChildren, cycling, [this](RectTransform& child, int item) {
    for (int axis : {0, 1}) PlaceItem(child, item, axis);
  });
}

void LineCycle::OnScrolling(Vector2) { SetChildrenCycle(true); }

void LineCycle::LateUpdate() { views.Apply(rectChildren, onPopulateChild); }

void LineCycle::JumpToItem(int32_t index) {
  if (!m_ScrollRect) return;
  if (m_jumpCoroutine) StopCoroutine(std::exchange(m_jumpCoroutine, nullptr));
  if (m_Size == 0) throw ArgumentError("an empty list has no item to jump to");
  index = std::max(0, std::min(index, Count() - 1));
  m_jumpCoroutine = StartCoroutine(ListScroll::JumpLater([this, index] { return index < arrangedSize; },
                                                         [this, index] { BringIntoView(index); },
                                                         [this, index] {
                                                           // Fills what is still waiting before the listener
                                                           // hears of the jump.
                                                           LateUpdate();
                                                           m_jumpCoroutine = nullptr;
                                                           onJumpItemEnd(index);
                                                         }));
}

float LineCycle::EndOf(int item) const {
  const CellInfo info = CellOf(item);
  return Along(info.pos + info.size, MainAxis());
}

void LineCycle::BringIntoView(int32_t index) {
  // In a reversed list it is item 0 that ends last.
  ListScroll::BringIntoView(m_ScrollRect, MainAxis(), EndOf(index), std::max(EndOf(0), EndOf(arrangedSize - 1)));
  SetChildrenCycle(true);
}

}  // namespace zarn::Moxa::UI
