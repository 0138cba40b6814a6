/*
 * Enlarges the viewport of a scroll view while its content is as large or slightly larger.
 * m_originalSize is the size without that growth, m_flexibleSize the size last left behind.
 * UpdateSize evaluates both axes again only when the viewport or the content has changed, and
 * OnDisable takes the growth back.
 */
#include "app/ui/widgets/flexible_viewport.h"

#include "engine/core/log.h"

namespace zarn::Moxa::UI {
namespace {

bool IsSameSize(Vector2 a, Vector2 b) {
  const Vector2 way = a - b;
  // Compares squares, which spares the root: differences below about 0.00001 count as none.
  return way.x * way.x + way.y * way.y < 9.9999994e-11f;
}

}  // namespace

void FlexibleViewport::Awake() {
  if (!m_scrollRect) Log(LogLevel::Error, "FlexibleViewport", "No ScrollRect found");
  else if (m_scrollRect->content != RectOf(*this))
    Log(LogLevel::Error, "FlexibleViewport", "scroll rect's content is not this object");
}

void FlexibleViewport::OnEnable() {
  isGrown[0] = isGrown[1] = false;
  m_viewPortRect = m_scrollRect ? m_scrollRect->viewport : nullptr;
  if (!m_viewPortRect) return Log(LogLevel::Error, "FlexibleViewport", "viewport not found");
  m_originalSize = m_flexibleSize = m_viewPortRect->rect().size();
  m_prevSelfSize = RectOf(*this)->rect().size();
  Evaluate(1);
  Evaluate(0);
}

void FlexibleViewport::OnDisable() {
  for (int axis : {0, 1}) {
    if (m_viewPortRect && isGrown[axis]) m_viewPortRect->SetSize(axis, Along(m_originalSize, axis));
    isGrown[axis] = false;
  }
}

void FlexibleViewport::Evaluate(int axis) {
  if (!(axis == 0 ? HorizontalFlexible : VerticalFlexible)) return;
  const float content = Along(RectOf(*this)->rect().size(), axis), normal = Along(m_originalSize, axis);
  const float most = normal + (axis == 0 ? MaxHorizontalOffset : MaxVerticalOffset);
  // With a normal size of 300 and an offset of 40, content of 300 to 340 gives a viewport of 340,
  // other content one of 300.
  const bool shallGrow = content >= normal && content <= most;
  if (shallGrow != isGrown[axis]) m_viewPortRect->SetSize(axis, shallGrow ? most : normal);
  isGrown[axis] = shallGrow;
  Along(m_flexibleSize, axis) = Along(m_viewPortRect->rect().size(), axis);
}

void FlexibleViewport::UpdateSize() {
  if (!m_viewPortRect) return;
  const Vector2 view = m_viewPortRect->rect().size(), content = RectOf(*this)->rect().size();
  if (IsSameSize(view, m_flexibleSize)) {
    if (IsSameSize(content, m_prevSelfSize)) return;
  } else {
    // Somebody else has changed it: what this has added isn't part of the new normal size.
    const Vector2 grown = m_flexibleSize - m_originalSize;
    // A viewport grown from 300 to 340 and then set to 400 from outside becomes 360, the new
    // normal size.
    for (int axis : {0, 1}) {
      if (std::exchange(isGrown[axis], false)) m_viewPortRect->SetSize(axis, Along(view - grown, axis));
    }
    m_originalSize = m_flexibleSize = m_viewPortRect->rect().size();
  }
  // Measured before Evaluate: if the content follows the new size of the viewport, the next call
  // notices.
  m_prevSelfSize = content;
  Evaluate(1);
  Evaluate(0);
}

}  // namespace zarn::Moxa::UI
