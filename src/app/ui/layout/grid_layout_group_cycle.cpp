/*
 * Lays out a grid for m_Size items and shows the part in view with the children there are. A
 * layout pass measures the whole list, fits the cells in ArrangeAllCells and puts the children on
 * the visible items. Scrolling then moves only those children whose item changes, and LateUpdate
 * has them filled. Lookups and jumps go by arrangedSize, the number of items the cells were last
 * computed for.
 */
#include "app/ui/layout/grid_layout_group_cycle.h"

#include <algorithm>

#include "app/ui/layout/ui_size_fitter.h"
#include "engine/core/log.h"
#include "engine/core/number.h"

namespace zarn::Moxa::UI {

void GridLayoutGroupCycle::Awake() {
  m_ScrollRect = ListScroll::Enter(*this, m_ScrollRect, "GridLayoutGroupCycle");
  if (!m_ScrollRect) return;
  m_ScrollRect->onValueChanged.Add({this, &GridLayoutGroupCycle::OnScrolling});
  // True when both directions are on as well as when both are off. The choice made here lasts
  // until UpdateChildrenPositions sets the directions from ScrollAxis.
  if (m_ScrollRect->horizontal != m_ScrollRect->vertical) return;
  Log(LogLevel::Error, "Layout",
      "ScrollRect should have only one scroll dimension enabled while used with GridLayoutGroupCycle.");
  m_ScrollRect->horizontal = false;
  m_ScrollRect->vertical = true;
}

void GridLayoutGroupCycle::OnDestroy() {
  if (m_ScrollRect) m_ScrollRect->onValueChanged.Remove({this, &GridLayoutGroupCycle::OnScrolling});
}

void GridLayoutGroupCycle::SetSize(uint32_t count) {
  // Holds back a pending jump until SetLayoutVertical has run for the new list; otherwise the
  // cells of the old one could satisfy it.
  m_layoutDirty = true;
  m_Size = count;
  Populate();
}

void GridLayoutGroupCycle::Populate() {
  views.Forget();
  Layout::RebuildImmediate(OwnRect());
  LateUpdate();
}

std::optional<Rect> GridLayoutGroupCycle::GetCellRect(int32_t index) const {
  if (index < 0 || index >= arrangedSize) return {};
  const Vector2 place = CellPlace(cells, index);
  // Places count downwards from the top, a Rect upwards from its lower edge: a cell of height 50
  // at 100 begins at -150.
  return Rect(place.x, -place.y - cellSize().y, cellSize().x, cellSize().y);
}

void GridLayoutGroupCycle::OnSizeChanged() {
  GridLayoutGroup::OnSizeChanged();
  onRectTransformDimensionsChange(OwnSize(0), OwnSize(1));
}

void GridLayoutGroupCycle::CollectChildren() {
  rectChildren = FindChildren(OwnRect(), true);
  views.SetCount(rectChildren.size());
}

void GridLayoutGroupCycle::CalculateLayoutInputHorizontal() {
  if (const auto fitter = GetComponent<UISizeFitter>())
    (ScrollAxis() == 0 ? fitter->m_fitHorizontal : fitter->m_fitVertival) = true;
  CollectChildren();
  CalculateWanted(0, Count());
}

void GridLayoutGroupCycle::CalculateLayoutInputVertical() { CalculateWanted(1, Count()); }

void GridLayoutGroupCycle::SetLayoutVertical() {
  ArrangeAllCells();
  UpdateChildrenPositions(false);
  m_layoutDirty = false;
}

// Unlike a grid of real children, a short last line counts as a whole one.
void GridLayoutGroupCycle::ArrangeAllCells() {
  const auto linesOf = [this](int perLine) { return Count() / perLine + (Count() % perLine != 0 ? 1 : 0); };
  int counts[2];
  if (constraint() == Constraint::Flexible) {
    // Without a width or a step to the side nothing can be counted; cells and arrangedSize keep
    // their last values.
    if (OwnSize(0) == 0 || cellSize().x + spacing().x <= 0) return;
    for (int axis : {0, 1}) counts[axis] = CountThatFits(axis);
  } else {
    const int fixed = constraint() == Constraint::FixedColumnCount ? 0 : 1;
    counts[fixed] = constraintCount();
    // At least 1 even for an empty list, since linesOf may divide by it below.
    counts[1 - fixed] = std::max(1, linesOf(constraintCount()));
  }
  const int along = ScrollAxis();
  // Drops lines the items don't need: 7 items with 5 fixed rows take 2 columns, and if the list
  // scrolls vertically, 4 rows of 2 are enough.
  counts[along] = std::min(counts[along], linesOf(counts[1 - along]));
  cells.columns = counts[0];
  cells.rows = counts[1];
  for (int axis : {0, 1}) {
    const auto lines = static_cast<float>(counts[axis]);
    Along(cells.start, axis) = StartOffset(axis, Along(cellSize(), axis) * lines + Along(spacing(), axis) * (lines - 1));
  }
  arrangedSize = Count();
}

void GridLayoutGroupCycle::UpdateChildrenPositions(bool cycling) {
  if (arrangedSize < 0 || !m_ScrollRect || rectChildren.empty()) return;
  const int axis = ScrollAxis();
  m_ScrollRect->horizontal = axis == 0;
  m_ScrollRect->vertical = axis == 1;
  // Measured from the end at which the first item stands.
  const bool isFromEnd = axis == 0 ? startCorner() == Corner::UpperRight || startCorner() == Corner::LowerRight
                                   : startCorner() == Corner::UpperLeft || startCorner() == Corner::UpperRight;
  const float position = Along(m_ScrollRect->normalizedPosition(), axis);
  // With 1000 out of view and the first item at the top, a position of 0.75 gives an offset of
  // 250.
  const float offset = (isFromEnd ? 1 - position : position) * ListScroll::Hidden(OwnRect(), m_ScrollRect, axis);
  const float step = Along(cellSize() + spacing(), axis);
  const int line = step > 0 ? Floor(std::max(offset - Along(cells.start, axis), 0.0f) / step) : 0;
  const int start = line * (axis == 0 ? cells.rows : cells.columns);
  // A scroll within the same line changes nothing. A layout goes on regardless, since the cells
  // may have moved.
  if (cycling && start == views.First()) return;
  views.ShowFrom(start, arrangedSize, rectChildren, cycling, [this](RectTransform& child, int item) {
    const Vector2 place = CellPlace(cells, item);
    PlaceChild(child, 0, place.x, cellSize().x);
    PlaceChild(child, 1, place.y, cellSize().y);
  });
}

void GridLayoutGroupCycle::OnScrolling(Vector2) { UpdateChildrenPositions(true); }

void GridLayoutGroupCycle::LateUpdate() { views.Apply(rectChildren, onPopulateChild); }

void GridLayoutGroupCycle::JumpToItem(int32_t index) {
  if (!m_ScrollRect) return;
  if (m_jumpCoroutine) StopCoroutine(std::exchange(m_jumpCoroutine, nullptr));
  if (m_Size == 0) throw ArgumentError("an empty list has no item to jump to");
  index = std::max(0, std::min(index, Count() - 1));
  m_jumpCoroutine = StartCoroutine(ListScroll::JumpLater([this, index] { return index < arrangedSize && !m_layoutDirty; },
                                                         [this, index] { BringIntoView(index); },
                                                         [this, index] {
                                                           LateUpdate();
                                                           // Cleared before the report, so that a listener may
                                                           // start another jump without stopping this routine.
                                                           m_jumpCoroutine = nullptr;
                                                           onJumpItemEnd(index);
                                                         }));
}

void GridLayoutGroupCycle::BringIntoView(int32_t index) {
  const int axis = ScrollAxis();
  const auto endOf = [&](int item) { return Along(CellPlace(cells, item) + cellSize(), axis); };
  // Depending on the start corner, item 0 may stand at the far end, so the list ends at the
  // greater of the two.
  ListScroll::BringIntoView(m_ScrollRect, axis, endOf(index), std::max(endOf(0), endOf(arrangedSize - 1)));
  UpdateChildrenPositions(true);
}

}  // namespace zarn::Moxa::UI
