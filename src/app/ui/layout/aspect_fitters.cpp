/*
 * Fits rectangles by ratio, one component by scaling to the parent and the other by setting width
 * and height. Both remember the last size they saw and do nothing until it changes.
 */
#include "app/ui/layout/aspect_fitters.h"

#include <algorithm>

namespace zarn {

void UIFillParentByScale::OnEnable() { m_parentRectTransform = Cast<RectTransform>(transform().parent()); }

void UIFillParentByScale::Update() {
  if (!m_parentRectTransform || !m_rectTransform) return;
  const Vector2 parent = m_parentRectTransform->rect().size(), own = m_rectTransform->rect().size();
  if (parent == m_lastSize) return;
  m_lastSize = parent;
  if (own.x == 0) return;
  float width = BaseOnWidth ? parent.x : 0;
  if (BaseOnHeight && own.y != 0) {
    // An own size of 200 by 100 in a parent of 300 by 100 gives 200; with both flags the smaller
    // of 300 and 200 leads to a scale of 1.
    const float fitting = own.x / own.y * parent.y;
    width = BaseOnWidth ? std::min(parent.x, fitting) : fitting;
  }
  float scale = width / own.x;
  if (MinMax.x >= 0) scale = std::max(MinMax.x, scale);
  // Applied last, so the upper bound wins over a larger lower one.
  if (MinMax.y >= 0) scale = std::min(MinMax.y, scale);
  m_rectTransform->SetLocalScale({scale, scale, scale});
}

void UILockAspect::Update() {
  if (!m_rectTransform || SelfAspect == 0) return;
  const Vector2 own = m_rectTransform->rect().size();
  if (own == m_lastSize) return;
  m_lastSize = own;
  float width = BaseOnWidth ? own.x : 0;
  if (BaseOnHeight) {
    const float fitting = own.y * SelfAspect;
    width = BaseOnWidth ? std::min(own.x, fitting) : fitting;
  }
  m_rectTransform->SetSize(0, width);
  m_rectTransform->SetSize(1, width / SelfAspect);
}

}  // namespace zarn
