/*
 * Takes the sprite and texture off the viewport's SoftMask once the scroll view nears its end and
 * puts them back when it moves away. FindMask remembers both beforehand, because ShowMask
 * overwrites them on the mask with null.
 */
#include "app/ui/widgets/scroll_rect_mask_switcher.h"

namespace zarn::Moxa::UI {

void ScrollRectMaskSwitcher::Awake() {
  if (!m_target) return;
  FindMask();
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

void ScrollRectMaskSwitcher::OnScrolled(Vector2 position) {
  // Position x grows to the right and y upwards, so x = 0.96 or y = 0.04 counts as the end.
  ShowMask((m_target->horizontal && IsLonger(0) && position.x < 0.95f) ||
           (m_target->vertical && IsLonger(1) && position.y > 0.05f));
}

void ScrollRectMaskSwitcher::ShowMask(bool on) const {
  if (!mask) return;
  mask->sprite = on ? maskSprite : nullptr;
  mask->texture = on ? maskTexture : nullptr;
}

}  // namespace zarn::Moxa::UI
