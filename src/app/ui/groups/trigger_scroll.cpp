/*
 * Turns a stick's value into wheel events for scroll views. Input only stores the value; the frame
 * update measures whether the content is larger than its view, scrolls, passes the value on to the
 * registered members and then refreshes the prompt. Members look up their group in Awake and are
 * registered with it while they are enabled.
 */
#include "app/ui/groups/trigger_scroll.h"

#include <algorithm>

#include "engine/core/nearly_equal.h"

namespace zarn {

void TriggleScrollBase::checkCanScroll() {
  canScroll = false;
  if (!isActiveAndEnabled() || !Target || !Target->content) return;
  // Without a viewport the scroll view's own rectangle is the room.
  const Ptr<RectTransform> view = Target->viewport ? Target->viewport : RectOf(*Target);
  const Vector2 content = Target->content->rect().size(), room = view->rect().size();
  if (Target->horizontal) canScroll = content.x > room.x;
  else if (Target->vertical) canScroll = content.y > room.y;
}

void TriggleScrollBase::Scroll(float value) {
  if (!canScroll || !Target) return;
  PointerEvent wheel;
  wheel.scrollDelta = {Target->horizontal ? MulSensitivity * value : 0, Target->vertical ? MulSensitivity * value : 0};
  Target->OnScroll(wheel);
}

void TriggleScroll::Awake() {
  if (!Input) return;
  Input->OnChange.Add({this, &TriggleScroll::OnNavigationMove});
  if (ShowButtonWhenCanScroll) Input->SetVisualize(false);
}

void TriggleScroll::OnDisable() {
  if (ShowButtonWhenCanScroll && Input) Input->SetVisualize(false);
}

void TriggleScroll::EachFrame() {
  checkCanScroll();
  // The stored value stays until the next OnChange, so a held stick scrolls in each frame.
  if (!AreNearlyEqual(m_moveVal, 0)) {
    Scroll(m_moveVal);
    // Goes over a copy, since a scroll that switches a member on or off would change m_children by
    // Register or Unregister.
    for (const Ptr<TriggleScrollElem>& member : List<Ptr<TriggleScrollElem>>(m_children)) {
      if (member) member->Scroll(m_moveVal);
    }
  }
  ShowPrompt();
}

void TriggleScroll::ShowPrompt() const {
  if (!ShowButtonWhenCanScroll || !enabled() || !Input) return;
  // With a Target of its own the prompt follows that one alone; members count only without it.
  const bool isWanted = Target ? InputShow() : std::any_of(m_children.begin(), m_children.end(), [](const auto& member) {
    return member && member->InputShow();
  });
  if (Input->Visualize() != isWanted) Input->SetVisualize(isWanted);
}

void TriggleScroll::Register(Ptr<TriggleScrollElem> member) {
  if (IsGroup && !m_children.Contains(member)) m_children.push_back(member);
}

void TriggleScroll::Unregister(Ptr<TriggleScrollElem> member) {
  if (IsGroup) m_children.Remove(member);
}

void TriggleScroll::ResetInput(Ptr<AxisAction> input) {
  // The old action would otherwise go on writing m_moveVal.
  if (Input) Input->OnChange.Remove({this, &TriggleScroll::OnNavigationMove});
  Input = input;
  if (!Input) return;
  Input->OnChange.Add({this, &TriggleScroll::OnNavigationMove});
  ShowPrompt();
}

void TriggleScrollElem::Awake() {
  for (const auto& scroll : GetComponentsInParent<TriggleScroll>(true)) {
    // Passes over scrollers that aren't groups; the first one that is gets this member.
    if (!scroll->IsGroup) continue;
    m_group = scroll;
    return;
  }
}

void TriggleScrollElem::OnEnable() {
  TriggleScrollBase::OnEnable();
  if (m_group) m_group->Register(this);
}

void TriggleScrollElem::OnDisable() {
  if (m_group) m_group->Unregister(this);
}

}  // namespace zarn
