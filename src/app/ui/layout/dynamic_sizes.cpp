/*
 * Measures contents in the layout's input phase and hands out sizes in its set phase. A container
 * combines the preferred sizes of its monitored rectangles and tells the grid above it when the
 * result changes; the grid then asks for a rebuild in the next frame, in which its cells may grow.
 * The two text components cap the size and let the text shrink at the cap. The wrapper works
 * outside the layout phases, when it is enabled or called.
 */
#include "app/ui/layout/dynamic_sizes.h"

#include <algorithm>
#include <cmath>

#include "engine/core/log.h"
#include "engine/core/nearly_equal.h"
#include "engine/core/wait.h"
#include "engine/ui/graphics/mesh_text.h"
#include "engine/ui/layout/grid_layout_group.h"
#include "framework/extension/extension.h"

namespace zarn::Moxa::UI {
namespace {

// Used both for measuring the badge and for placing its text; the two must agree, or the text
// would not fit the badge.
constexpr float badgeMargin = 40;

float Combine(const List<Ptr<RectTransform>>& monitored, int axis, SizeCalc calc) {
  // Min starts at the largest float, so that the first active rectangle replaces it.
  float result = calc == SizeCalc::Min ? 3.4028235e38f : 0;
  for (const Ptr<RectTransform>& rect : monitored) {
    if (!rect || !rect->gameObject().activeInHierarchy()) continue;
    const float size = Layout::Preferred(*rect, axis);
    if (calc == SizeCalc::Add) result += size;
    else result = calc == SizeCalc::Max ? std::max(result, size) : std::min(result, size);
  }
  return result;
}

void GivePreferred(const List<Ptr<RectTransform>>& monitored, int axis) {
  for (const Ptr<RectTransform>& rect : monitored) {
    if (rect) rect->SetSize(axis, Layout::Preferred(*rect, axis));
  }
}

}  // namespace

void DynamicContainer::Awake() { dynamicGrid = GetComponentInParent<DynamicGrid>(true); }

void DynamicContainer::Store(float& field, float value) {
  // The difference is taken from the stored value, so small drifts count once they add up to more
  // than 0.1. The negated test also turns away NaN. An unchanged size must not reach SetDirty, as
  // the rebuild it causes could lead back here frame after frame.
  if (!(std::abs(field - value) > 0.1f)) return;
  field = value;
  if (dynamicGrid) dynamicGrid->SetDirty();
}

void DynamicContainer::CalculateLayoutInputHorizontal() {
  SetWidth(std::max(initialWidth, Combine(widthMonitoreds, 0, widthCalc) + widthPadding));
}

void DynamicContainer::CalculateLayoutInputVertical() {
  float height = Combine(heightMonitoreds, 1, heightCalc) + heightPadding;
  if (constrainHeight) height = std::min(height, maxHeight);
  // The least height comes last and wins over the cap: 300 + 40 = 340, capped at 250, still
  // becomes 280 if initialHeight is 280.
  SetHeight(std::max(initialHeight, height));
}

float DynamicContainer::PreferredSize(int axis) const {
  // With nothing to monitor, the present size is reported, so the layout has no reason to change
  // it.
  if ((axis == 0 ? widthMonitoreds : heightMonitoreds).empty()) return Along(RectOf(*this)->rect().size(), axis);
  return axis == 0 ? m_preferWidth : m_preferHeight;
}

void DynamicContainer::SetLayoutHorizontal() { GivePreferred(widthMonitoreds, 0); }

void DynamicContainer::SetLayoutVertical() {
  if (controlHeight) GivePreferred(heightMonitoreds, 1);
}

void DynamicGrid::Awake() {
  if (!grid) Log(LogLevel::Error, "DynamicGrid", "No Grid Attached");
}

void DynamicGrid::OnDisable() { layoutDirty = false; }

void DynamicGrid::SetDirty() {
  // The order matters: while disabled the flag must stay unset, since no Rebuild would start that
  // clears it. If it was already set, a Rebuild is waiting and covers this change too.
  if (!isActiveAndEnabled() || std::exchange(layoutDirty, true)) return;
  StartCoroutine(Rebuild());
}

Routine DynamicGrid::Rebuild() {
  // SetDirty can be called during a layout pass, through Store, so the mark waits until the next
  // frame.
  co_await WaitNextFrame();
  if (grid) Layout::MarkForRebuild(*RectOf(*grid));
  layoutDirty = false;
}

// Handles one axis and keeps the other. With a cell of 100 by 50 and a widest child of 130, the
// cell becomes 130 by 50; prefer is updated even if the cell is already large enough.
void DynamicGrid::Grow(int axis) {
  if (!grid) return;
  float largest = Along(init, axis);
  for (int i = 0; i < grid->transform().childCount(); ++i) {
    const Ptr<RectTransform> child = RectOf(*grid->transform().GetChild(i));
    if (child) largest = std::max(largest, Layout::Preferred(*child, axis));
  }
  Along(prefer, axis) = largest;
  Vector2 cell = grid->cellSize();
  if (largest <= Along(cell, axis)) return;
  Along(cell, axis) = largest;
  grid->SetCellSize(cell);
}

void DynamicWidth::Awake() { monitored = GetComponentInChildren<MeshText>(true); }

void DynamicWidth::CalculateLayoutInputHorizontal() {
  if (!monitored) return;
  const float width = Layout::Preferred(*RectOf(*monitored), 0) + badgeMargin;
  // With an initial width of 100 and a maximum of 200, a text of 50 gives 100, one of 120 gives
  // 160, and one of 180 gives 200 instead of 220.
  m_preferWidth = width <= initialWidth ? initialWidth : std::min(maxWidth, width);
}

float DynamicWidth::PreferredSize(int axis) const { return axis == 0 ? m_preferWidth : RectOf(*this)->rect().height; }

void DynamicWidth::SetLayoutHorizontal() {
  if (!monitored) return;
  const Ptr<RectTransform> rect = RectOf(*monitored);
  const float width = Layout::Preferred(*rect, 0);
  // The same sum as in the input phase: a text of 180 needs 220, so under a maximum of 200 it gets
  // 160 and has to shrink.
  const bool isTooWide = maxWidth < width + badgeMargin;
  monitored->SetEnableAutoSizing(isTooWide);
  rect->SetSize(0, isTooWide ? maxWidth - badgeMargin : width);
}

Ptr<MeshText> DynamicAutosize::text() {
  if (!m_text) m_text = GetComponent<MeshText>();
  return m_text;
}

void DynamicAutosize::SetDirty() {
  if (isActiveAndEnabled()) Layout::MarkForRebuild(*RectOf(*this));
}

void DynamicAutosize::Fit(int axis, int32_t most) {
  const Ptr<RectTransform> rect = RectOf(*this);
  rect->SetSize(axis, std::min(Layout::Preferred(*rect, axis), static_cast<float>(most)));
}

void DynamicAutosize::OnSizeChanged() {
  if (!isActiveAndEnabled() || !text()) return;
  const float width = RectOf(*this)->rect().width, most = static_cast<float>(MaxWidth);
  // Fit cuts the width to exactly MaxWidth, so a width nearly equal to it means that the text has
  // reached its limit. The height plays no part.
  m_text->SetEnableAutoSizing(AreNearlyEqual(width, most));
}

void ContentSizeWrapper::UpdateContentSize() {
  const Ptr<RectTransform> rect = RectOf(*this);
  std::vector<std::pair<Ptr<Transform>, Vector3>> places;
  Bounds bounds;
  for (int i = 0; i < rect->childCount(); ++i) {
    const Ptr<Transform> child = rect->GetChild(i);
    // World positions are kept before the parent moves, because moving or resizing it would carry
    // the children along.
    places.emplace_back(child, child->position());
    const Ptr<RectTransform> childRect = RectOf(*child);
    if (!childRect) continue;
    const Bounds own = Core::Extension::GetBounds(*childRect);
    if (places.size() == 1) bounds = own;
    bounds.Encapsulate(own.min());
    bounds.Encapsulate(own.max());
  }
  const Vector3 min = bounds.min(), size = bounds.size(), scale = rect->lossyScale();
  const Vector2 pivot = rect->pivot();
  // The position is that of the pivot: with min 100, a size of 300 and a pivot of 0.5, x becomes
  // 250. The bounds are in world units, so at a scale of 2 the width set below is 150. An axis
  // with a scale of 0 is skipped to avoid dividing by it.
  rect->SetPosition({min.x + size.x * pivot.x, min.y + size.y * pivot.y, min.z});
  if (scale.x != 0) rect->SetSize(0, size.x / scale.x);
  if (scale.y != 0) rect->SetSize(1, size.y / scale.y);
  for (const auto& [child, place] : places) {
    if (child) child->SetPosition(place);
  }
}

}  // namespace zarn::Moxa::UI
