#include "app/ui/widgets/scroll_rect_mask_switcher.h"

namespace zarn::Moxa::UI {

void ScrollRectMaskSwitcher::Awake() {
  if (!m_target) return;
  FindMask();
  hScrollable = IsLonger(0);
  vScrollable = IsLonger(1);
  scrollToEnd = IsAtEnd();
  m_target->onValueChanged.Add({this, &ScrollRectMaskSwitcher::OnScrolled});
}

void ScrollRectMaskSwitcher::OnDestroy() {
  if (m_target) m_target->onValueChanged.Remove({this, &ScrollRectMaskSwitcher::OnScrolled});
}

void ScrollRectMaskSwitcher::FindMask() {
  if (mask || !m_target || !m_target->viewport) return;
  mask = m_target->viewport->GetComponent<SoftMask>();
  if (!mask) return;
  maskSprite = mask->sprite;
  maskTexture = mask->texture;
}

bool ScrollRectMaskSwitcher::IsLonger(int axis) const {
  if (!m_target->content || !m_target->viewport) return false;
  return Along(m_target->content->rect().size(), axis) > Along(m_target->viewport->rect().size(), axis);
}

bool ScrollRectMaskSwitcher::IsAtEnd() const {
  if (!m_target) return true;
  const Vector2 place = m_target->normalizedPosition();
  return (!m_target->horizontal || place.x >= 0.95f) && (!m_target->vertical || place.y <= 0.05f);
}

void ScrollRectMaskSwitcher::OnScrolled(Vector2) {
  const bool isWide = m_target->horizontal && IsLonger(0), isHigh = m_target->vertical && IsLonger(1);
  if (isWide != hScrollable || isHigh != vScrollable) {
    hScrollable = isWide;
    vScrollable = isHigh;
    ShowMask(isWide || isHigh);
  }
  if (!hScrollable && !vScrollable) return;
  const bool isAtEnd = IsAtEnd();
  if (isAtEnd == scrollToEnd) return;
  scrollToEnd = isAtEnd;
  ShowMask(!isAtEnd);
}

void ScrollRectMaskSwitcher::ShowMask(bool on) const {
  if (!mask) return;
  mask->sprite = on ? maskSprite : nullptr;
  mask->texture = on ? maskTexture : nullptr;
}

}  // namespace zarn::Moxa::UI
