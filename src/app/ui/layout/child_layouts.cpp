/*
 * Holds three independent components that derive sizes or positions from the direct children of
 * their object. One reports the merged rectangle of the children and asks for a new layout when a
 * child's size changes. Another sets the children in a row and does so again when its own size or
 * the list of children changes. The last waits a frame after it is enabled, then writes the
 * largest preferred size into the cells of a grid.
 */
#include "app/ui/layout/child_layouts.h"

#include <algorithm>

#include "engine/core/wait.h"
#include "engine/ui/graphics/mask.h"
#include "engine/ui/layout/grid_layout_group.h"
#include "framework/debug/log_tool.h"
#include "framework/extension/rect_ui_extension.h"
#include "host/utility/extension.h"

namespace zarn {

Rect FitChildren::GetRect() const {
  const Transform& own = transform();
  Rect whole;
  for (int i = 0; i < own.childCount(); ++i) {
    const auto child = Cast<RectTransform>(own.GetChild(i));
    if (child) whole = i == 0 ? child->rect() : Extension::MergeRect(whole, child->rect());
  }
  return whole;
}

// Layout reads the preferred size on request, so a change in a child has to be noticed here.
// m_Sizes holds one entry per child, by index; a different count alone is a change too.
void FitChildren::Update() {
  const Transform& own = transform();
  const auto count = static_cast<size_t>(own.childCount());
  bool hasChanged = m_Sizes.size() != count;
  m_Sizes.resize(count);
  for (size_t i = 0; i < count; ++i) {
    const auto child = Cast<RectTransform>(own.GetChild(static_cast<int>(i)));
    if (!child || m_Sizes[i] == child->sizeDelta()) continue;
    m_Sizes[i] = child->sizeDelta();
    hasChanged = true;
  }
  const Ptr<RectTransform> rect = RectOf(*this);
  if (hasChanged && rect) Layout::MarkForRebuild(*rect);
}

// ---- Side by side

void FlexibleVerticalLayout::OnEnable() {
  m_spacing = m_maxSpacing;
  UpdateChildren();
}

List<Ptr<RectTransform>> FlexibleVerticalLayout::FindChildren() const {
  List<Ptr<RectTransform>> children;
  for (int i = 0; i < transform().childCount(); ++i) {
    if (const auto child = Cast<RectTransform>(transform().GetChild(i))) children.push_back(child);
  }
  return children;
}

// Measures first and then places, since Rearrange relies on m_childSize and m_spacing. Update
// doesn't watch the widths of the children, so call this after changing one.
void FlexibleVerticalLayout::UpdateChildren() {
  const Ptr<RectTransform> own = RectOf(*this);
  if (!own) return;
  m_size = own->rect().size();
  m_children = FindChildren();
  if (m_children.empty()) return;
  m_childSize = m_children[0]->rect().size();
  // Each child gets an equal share of the width, and its gap is what the child leaves of it. With
  // a width of 500, four children of 100 and a maximum of 40, that is 500 / 4 - 100 = 25. When the
  // share is too small the gap is 0, and the row may run past the right edge.
  m_spacing = std::min(m_maxSpacing, std::max(0.0f, m_size.x / childCount() - m_childSize.x));
  Rearrange();
}

void FlexibleVerticalLayout::Rearrange() {
  // With anchors and pivot at the middle of the left edge, the anchored x is the distance between
  // the left edges of parent and child.
  const Vector2 left{0, 0.5f};
  for (int32_t i = 0; i < m_children.Count(); ++i) {
    RectTransform& child = *m_children[i];
    child.SetAnchorMin(left);
    child.SetAnchorMax(left);
    child.SetPivot(left);
    child.SetAnchoredPosition({CalAnchoredPosX(i), 0});
  }
}

// Counts no gap after the last child: for 500, four children of 100 and a high maximum, (500 -
// 100) / 3 - 100 = 33.3. It moves nothing; Rearrange has to follow.
float FlexibleVerticalLayout::CalSpacing() {
  m_spacing = childCount() <= 1
                  ? m_maxSpacing
                  : std::min(m_maxSpacing, std::max(0.0f, (m_size.x - m_childSize.x) / (childCount() - 1) - m_childSize.x));
  return m_spacing;
}

void FlexibleVerticalLayout::Update() {
  const Ptr<RectTransform> own = RectOf(*this);
  if (own && (own->rect().size() != m_size || FindChildren() != m_children)) UpdateChildren();
}

// ---- Cells

void GridCellAdapter::Awake() {
  m_layout = GetComponent<GridLayoutGroup>();
  if (!m_layout) Moxa::Debug::LogTool::LogError("GridCellAdapter", "Grid Layout Group not found");
}

void GridCellAdapter::OnEnable() {
  if (ViewPortRectMask) {
    RectTransform& viewport = *RectOf(*ViewPortRectMask);
    // Must be read before the viewport is collapsed, because Adapt and OnDisable both restore this
    // value.
    m_originViewportSize = viewport.sizeDelta();
    viewport.SetSize(0, 0);
    viewport.SetSize(1, 0);
  }
  StartCoroutine(Adapt());
}

void GridCellAdapter::OnDisable() {
  // Covers being disabled before Adapt has run, which would leave the viewport collapsed.
  if (ViewPortRectMask) RectOf(*ViewPortRectMask)->SetSizeDelta(m_originViewportSize);
}

Routine GridCellAdapter::Adapt() {
  co_await WaitNextFrame();
  CalculateSize();
  if (ViewPortRectMask) RectOf(*ViewPortRectMask)->SetSizeDelta(m_originViewportSize);
}

void GridCellAdapter::CalculateHorizontal() {
  // Writes one axis and keeps the other as it is, so that both calculations can run one after the
  // other.
  if (HorizontalAdapt && m_layout) m_layout->SetCellSize({Largest(0, MinWidth), m_layout->cellSize().y});
}
void GridCellAdapter::CalculateVertical() {
  if (VerticalAdapt && m_layout) m_layout->SetCellSize({m_layout->cellSize().x, Largest(1, MinHeight)});
}

float GridCellAdapter::Largest(int axis, float least) const {
  for (int i = 0; i < transform().childCount(); ++i) {
    const auto child = Cast<RectTransform>(transform().GetChild(i));
    if (child) least = std::max(least, Layout::Preferred(*child, axis));
  }
  return least;
}

}  // namespace zarn
