#pragma once

#include "engine/core/list.h"
#include "engine/core/routine.h"
#include "engine/ui/rect_transform.h"

namespace zarn {

class AutoScrollerGroup;
class RectMask;

// Shows content that is longer than its mask by moving it: waits, goes to the end, waits, begins anew. It stands on
// the content.
class AutoScroller : public Component {
 public:
  enum class ScrollType : int32_t { Vertical = 0, Horizontal = 1 };
  enum class ScrollState : int32_t { WaitStart = 0, Scrolling = 1, WaitInterval = 2, WaitIntervalStart = 4 };

  UNSAVED Ptr<AutoScrollerGroup> controlGroup;
  Ptr<RectMask> m_rectMask;
  ScrollType m_scrollType = ScrollType::Vertical;
  float m_startScrollDelay = 0;          // seconds, before the first time
  float m_scrollSpeed = 0;               // a second
  float m_scrollInterval = 0;            // seconds at the end
  float m_scrollIntervalWaitStart = 0;   // seconds at the beginning, from the second time on
  UNSAVED bool finishedFlag = false;     // at the end, or with nothing to scroll

  SAVED PROPERTY bool Activate() const { return m_activate; }
  void SetActivate(bool active);
  void Restart();
  PROPERTY Vector2 MaskSize() const { return MaskRect().size(); }
  PROPERTY Rect MaskRect() const;
  bool CheckNeedScroll();
  void SetStartPosition();
  void InitTransImpl();
  void InitImpl();
  void SelfUpdate();
  Vector3 GetWorldMaskUpperLeft() const;
  Vector3 GetWorldMaskLowerRight() const;
  Vector3 GetWorldUpperLeft() const;
  Vector3 GetWorldLowerRight() const;

  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  void Update() override;
  Routine InitInNextFrame();
  Ptr<RectTransform> MaskPlace() const;
  int Axis() const { return m_scrollType == ScrollType::Horizontal ? 0 : 1; }
  void Scroll();

  bool m_activate = true;
  Ptr<RectTransform> m_rectTransform;
  bool m_needScroll = false, inited = false;
  float m_timeElapsed = 0;
  ScrollState m_scrollState = ScrollState::WaitStart;
  Vector2 m_scrollSpeedVec2, m_maxOffset, m_startPosition, m_originPosition;
  Rect prevMaskRect;
  Vector2 prevSize;
};

// Lets the scrollers below it begin together.
class AutoScrollerGroup : public Component {
 public:
  List<Ptr<AutoScroller>> m_scrollerList;

  void TryAddScroller(Ptr<AutoScroller> scroller);
  void TryRemoveScroller(Ptr<AutoScroller> scroller);

  HIDDEN void OnEnable() override;

 private:
  void LateUpdate() override;
};

}  // namespace zarn
