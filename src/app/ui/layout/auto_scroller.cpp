/*
 * Moves content that is longer than its mask through a cycle of waiting, scrolling and waiting.
 * OnEnable joins the group above and starts a coroutine that measures one frame later; until then
 * Update does nothing. Afterwards SelfUpdate compares the sizes in each frame, begins anew when
 * they changed, and lets Scroll advance the state by the elapsed time. In a group, a scroller at
 * its end raises finishedFlag and holds still until the group's LateUpdate restarts all of them
 * together.
 */
#include "app/ui/layout/auto_scroller.h"

#include <algorithm>

#include "app/render/animation/comparer.h"
#include "engine/core/frame_time.h"
#include "engine/core/wait.h"
#include "engine/ui/graphics/mask.h"

namespace zarn {

using Moxa::VFXInterpolator::Comparer;

namespace {

Vector3 CornerOf(const Ptr<RectTransform>& place, int corner) {
  return place ? place->GetWorldCorners()[corner] : Vector3();
}
constexpr int upperLeft = 1, lowerRight = 3;

}  // namespace

void AutoScroller::OnEnable() {
  controlGroup = GetComponentInParent<AutoScrollerGroup>();
  if (controlGroup) controlGroup->TryAddScroller(this);
  // Stays null without a mask, which keeps the other methods from moving anything.
  m_rectTransform = m_rectMask ? RectOf(*this) : nullptr;
  if (!m_rectTransform) return;
  m_needScroll = inited = false;
  m_timeElapsed = 0;
  m_scrollState = ScrollState::WaitStart;
  StartCoroutine(InitInNextFrame());
}

void AutoScroller::OnDisable() {
  // Before InitImpl has run, m_originPosition doesn't hold the present place.
  if (m_rectTransform && inited) m_rectTransform->SetAnchoredPosition(m_originPosition);
  if (controlGroup) controlGroup->TryRemoveScroller(this);
}

Routine AutoScroller::InitInNextFrame() {
  co_await WaitNextFrame();
  InitImpl();
}

// Without its width (or height), a mask that fits its content can't hide that this is too long.
void AutoScroller::InitImpl() {
  const Ptr<RectTransform> mask = MaskPlace();
  if (!mask || !m_rectTransform) return;
  // Taken before the mask is shrunk, to give it back its size at the end.
  const Vector2 size = MaskSize();
  m_timeElapsed = 0;
  m_scrollState = ScrollState::WaitStart;
  m_originPosition = m_rectTransform->anchoredPosition();
  mask->SetSize(1 - Axis(), 0);
  finishedFlag = false;
  if (CheckNeedScroll()) {
    SetStartPosition();
    // Remembers the shrunken mask, so the next active SelfUpdate usually sees another rectangle
    // and measures again at full size.
    InitTransImpl();
  }
  mask->SetSize(1, size.y);
  mask->SetSize(0, size.x);
  inited = true;
}

void AutoScroller::SetActivate(bool active) {
  if (active == m_activate) return;
  // Happens on switching off too, so content that has to scroll rests at its start while inactive.
  if (inited) Restart();
  m_activate = active;
}

void AutoScroller::Restart() {
  if (m_rectTransform && m_needScroll) m_rectTransform->SetAnchoredPosition(m_startPosition);
  m_scrollState = ScrollState::WaitIntervalStart;
  // Time beyond the interval counts for the next wait: 2.03 s with an interval of 2 leaves 0.03.
  // The bound of 0 is for calls from SetActivate, which can come before the interval is over.
  m_timeElapsed = std::max(0.0f, m_timeElapsed - m_scrollInterval);
  finishedFlag = false;
  // Raises finishedFlag again for content that fits, so that a group doesn't wait for it.
  CheckNeedScroll();
}

bool AutoScroller::CheckNeedScroll() {
  if (!m_rectMask || !m_rectTransform) return false;
  // Content exactly as long as the mask doesn't scroll.
  m_needScroll = Along(m_rectTransform->rect().size(), Axis()) > Along(MaskSize(), Axis());
  if (!m_needScroll) finishedFlag = true;
  return m_needScroll;
}

// The leading edge of the content meets that of the mask.
void AutoScroller::SetStartPosition() {
  // In the content's own space the difference of the edges is the way to go: with the content's
  // left edge at -100 and the mask's at -80, the place moves by 20 to the right.
  const Vector2 corner = m_rectTransform->InverseTransformPoint(GetWorldMaskUpperLeft()).XY();
  const Rect content = m_rectTransform->rect();
  Vector2 place = m_rectTransform->anchoredPosition();
  if (Axis() == 0) place.x -= content.x - corner.x;
  else place.y -= content.yMax() - corner.y;
  m_rectTransform->SetAnchoredPosition(place);
  m_startPosition = place;
}

void AutoScroller::InitTransImpl() {
  prevMaskRect = MaskRect();
  const Rect content = m_rectTransform->rect();
  prevSize = content.size();
  const Vector2 corner = m_rectTransform->InverseTransformPoint(GetWorldMaskLowerRight()).XY();
  const bool isHorizontal = Axis() == 0;
  // Measured from the start position, so SetStartPosition has to run first. A content that ends at
  // 300 under a mask that ends at 100 gets -200, a move to the left; vertical content moves up,
  // with a positive offset.
  m_maxOffset = isHorizontal ? Vector2(corner.x - content.xMax(), 0) : Vector2(0, corner.y - content.y);
  m_scrollSpeedVec2 = isHorizontal ? Vector2(-m_scrollSpeed, 0) : Vector2(0, m_scrollSpeed);
}

void AutoScroller::Update() {
  if (inited) SelfUpdate();
}

void AutoScroller::SelfUpdate() {
  if (!m_activate || !m_rectTransform || !m_rectMask) return;
  const bool wasNeeded = m_needScroll;
  CheckNeedScroll();
  // Also true when scrolling has only now become necessary, since no start or offset fits this
  // content yet.
  const bool isOther =
      !wasNeeded || !(MaskRect() == prevMaskRect) || !Comparer::Approximately(m_rectTransform->rect().size(), prevSize);
  if (wasNeeded && !m_needScroll) {
    m_rectTransform->SetAnchoredPosition(m_originPosition);
  } else if (m_needScroll && isOther) {
    m_rectTransform->SetAnchoredPosition(m_originPosition);
    m_timeElapsed = 0;
    m_scrollState = ScrollState::WaitStart;
    SetStartPosition();
    InitTransImpl();
  }
  if (m_needScroll && m_scrollSpeed > 0) Scroll();
}

void AutoScroller::Scroll() {
  m_timeElapsed += FrameTime::deltaTime;
  const auto beginAfter = [this](float delay) {
    if (m_timeElapsed < delay) return;
    // Keeps what exceeds the delay, so the scroll doesn't lose a part of a frame in each cycle.
    m_timeElapsed -= delay;
    m_scrollState = ScrollState::Scrolling;
  };
  switch (m_scrollState) {
    case ScrollState::WaitStart: return beginAfter(m_startScrollDelay);
    case ScrollState::WaitIntervalStart: return beginAfter(m_scrollIntervalWaitStart);
    case ScrollState::Scrolling: {
      // Computed from the whole time instead of being added up, so rounding errors don't gather.
      const Vector2 way = m_scrollSpeedVec2 * m_timeElapsed;
      // The axis that doesn't scroll has 0 on both sides and never counts. At a speed of 50 an
      // offset of -200 is passed after 4 seconds.
      const bool isAtEnd = way.x < m_maxOffset.x || way.y > m_maxOffset.y;
      m_rectTransform->SetAnchoredPosition(m_startPosition + (isAtEnd ? m_maxOffset : way));
      if (!isAtEnd) return;
      m_timeElapsed = 0;
      m_scrollState = ScrollState::WaitInterval;
      return;
    }
    case ScrollState::WaitInterval:
      if (m_timeElapsed < m_scrollInterval) return;
      if (!controlGroup) return Restart();
      // Takes back this frame's time; otherwise the wait for slower members would shorten the
      // delay after Restart.
      if (finishedFlag) m_timeElapsed -= FrameTime::deltaTime;  // until the others have finished
      finishedFlag = true;
      return;
  }
}

Ptr<RectTransform> AutoScroller::MaskPlace() const { return m_rectMask ? RectOf(*m_rectMask) : nullptr; }
Rect AutoScroller::MaskRect() const {
  const Ptr<RectTransform> mask = MaskPlace();
  return mask ? mask->rect() : Rect();
}
Vector3 AutoScroller::GetWorldMaskUpperLeft() const { return CornerOf(MaskPlace(), upperLeft); }
Vector3 AutoScroller::GetWorldMaskLowerRight() const { return CornerOf(MaskPlace(), lowerRight); }
Vector3 AutoScroller::GetWorldUpperLeft() const { return CornerOf(m_rectTransform, upperLeft); }
Vector3 AutoScroller::GetWorldLowerRight() const { return CornerOf(m_rectTransform, lowerRight); }

// ---- Groups

void AutoScrollerGroup::OnEnable() {
  for (const Ptr<AutoScroller>& scroller : GetComponentsInChildren<AutoScroller>()) TryAddScroller(scroller);
}

void AutoScrollerGroup::TryAddScroller(Ptr<AutoScroller> scroller) {
  // Scrollers also add themselves in their own OnEnable, so the same one can arrive twice.
  if (!m_scrollerList.Contains(scroller)) m_scrollerList.push_back(scroller);
}

void AutoScrollerGroup::TryRemoveScroller(Ptr<AutoScroller> scroller) { std::erase(m_scrollerList, scroller); }

void AutoScrollerGroup::LateUpdate() {
  // Has to come first, as the check below dereferences each entry.
  std::erase_if(m_scrollerList, [](const Ptr<AutoScroller>& scroller) { return !scroller; });
  // One unfinished scroller holds back the restart of all.
  if (!std::ranges::all_of(m_scrollerList, [](const auto& scroller) { return scroller->finishedFlag; })) return;
  for (const Ptr<AutoScroller>& scroller : List<Ptr<AutoScroller>>(m_scrollerList)) scroller->Restart();
}

}  // namespace zarn
