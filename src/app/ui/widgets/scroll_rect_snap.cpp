/*
 * Brings the content of a scroll view to rest with an item at a chosen point of the viewport.
 * Scroll events and the end of a drag lead to TrySnap, which predicts the inertia, looks for the
 * nearest item and hands an offset to SnapRelative. SnapTo and SnapToEdge work out their own
 * offset and go the same way. SnapRelative clamps it and starts the tween, while m_SnapTween,
 * m_Dragging and quietFrames hold TrySnap back until the content has settled. The last class
 * decides at the start of a drag whether the view or its ancestors get it.
 */
#include "app/ui/widgets/scroll_rect_snap.h"

#include <algorithm>
#include <cmath>

#include "app/ui/layout/grid_layout_group_cycle.h"
#include "app/ui/layout/line_layout_group_cycle.h"
#include "engine/anim/tween/tweens.h"
#include "engine/ui/events/event_system.h"

namespace zarn::Moxa::UI {
namespace {

constexpr int framesOfRest = 2;  // until the scroll view has told of the last move

float PartOfOne(float value) { return std::max(0.0f, std::min(value, 1.0f)); }

}  // namespace

Ptr<ScrollView> ScrollRectSnap::scrollRect() {
  // The listener is attached together with the first lookup, and once only. Code that reads
  // m_ScrollRect directly relies on an earlier call of scrollRect(), Content() or IsActive().
  if (!m_ScrollRect) {
    m_ScrollRect = GetComponent<ScrollView>();
    if (m_ScrollRect) m_ScrollRect->onValueChanged.Add({this, &ScrollRectSnap::OnScrolling});
  }
  return m_ScrollRect;
}

Ptr<RectTransform> ScrollRectSnap::Content() { return scrollRect() ? m_ScrollRect->content : nullptr; }
Ptr<RectTransform> ScrollRectSnap::View() { return ListScroll::ViewOf(scrollRect()); }

Ptr<RectTransform> ScrollRectSnap::targetParent() {
  if (!m_TargetParent) m_TargetParent = Content();
  return m_TargetParent;
}

void ScrollRectSnap::SetViewSnapPivot(float pivot) { m_ViewSnapPivot = PartOfOne(pivot); }
void ScrollRectSnap::SetTargetSnapPivot(float pivot) { m_TargetSnapPivot = PartOfOne(pivot); }

bool ScrollRectSnap::IsActive() { return isActiveAndEnabled() && scrollRect(); }

// Drags

void ScrollRectSnap::OnInitPotentialDrag(PointerEvent&) {
  if (!IsActive()) return;
  // A press alone already halts a running snap, so the content can be caught before the pointer
  // moves.
  StopSnap();
  m_Dragging = true;
}

void ScrollRectSnap::OnBeginDrag(PointerEvent& event) {
  if (event.button != PointerButton::Left || !IsActive()) return;
  m_Dragging = true;
  onDragBegin.Raise(&event);
}

void ScrollRectSnap::OnEndDrag(PointerEvent& event) {
  if (event.button != PointerButton::Left) return;
  // Has to be cleared before TrySnap, which returns at once while a drag is on.
  m_Dragging = false;
  onDragEnd.Raise(&event);
  TrySnap();
}

void ScrollRectSnap::OnDisable() {
  StopSnap();
  m_Dragging = false;
  quietFrames = 0;
}

void ScrollRectSnap::OnDestroy() {
  if (m_ScrollRect) m_ScrollRect->onValueChanged.Remove({this, &ScrollRectSnap::OnScrolling});
}

void ScrollRectSnap::LateUpdate() {
  if (quietFrames > 0) --quietFrames;
  // FinishSnap sets this to 2, so the second LateUpdate after it lets go of the finished tween.
  // Until then m_SnapTween isn't null and the scroll event caused by the last move can't start
  // another snap.
  if (settledFrames > 0 && --settledFrames == 0) StopSnap();
  if (m_distanceLimitForElasticMovement <= 0 || !Content() || !View() || !targetParent()) return;
  const float hidden = m_TargetParent->rect().width - View()->rect().width;
  // The range is symmetric around local x = 0. With items 500 wide, a view of 300 and a distance
  // of 50 the limit is 50 + 200 / 2 = 150, so x stays between -150 and 150.
  const float limit = m_distanceLimitForElasticMovement + hidden / 2;
  Vector3 place = Content()->localPosition();
  const float x = std::max(-limit, std::min(place.x, limit));
  if (x == place.x) return;
  place.x = x;
  Content()->SetLocalPosition(place);
}

// Finding the item

Vector2 ScrollRectSnap::SnapPoint(const Transform& node, const Rect& rect, float pivot, int32_t offset) {
  // A rectangle from -50 to 50 with pivot 0.5 and offset 10 gives the local point 10 on each axis.
  // Going through world space into the content's space makes points of the view and of items
  // comparable, whatever their parents are.
  const auto shift = static_cast<float>(offset);
  pivot = PartOfOne(pivot);
  const Vector2 point = rect.min() + rect.size() * pivot + Vector2(shift, shift);
  return Content()->InverseTransformPoint(node.TransformPoint(Vector3(point, 0))).XY();
}

Vector2 ScrollRectSnap::ViewPoint() { return SnapPoint(*View(), View()->rect(), m_ViewSnapPivot, viewSnapOffset); }
Vector2 ScrollRectSnap::TargetPoint(const RectTransform& item) {
  return SnapPoint(item, item.rect(), m_TargetSnapPivot, targetSnapOffset);
}

void ScrollRectSnap::TrySnap() {
  // The snap moves the content itself and so causes scroll events that come back here; the tween
  // and the quiet frames turn them away.
  if (!autoSnap || quietFrames > 0 || m_Dragging || m_SnapTween || !IsActive() || !Content()) return;
  const int axis = SnapAxis();
  if (m_ScrollRect->movementType == ScrollView::MovementType::Elastic) {
    const float position = Along(m_ScrollRect->normalizedPosition(), axis);
    // The small margin allows for rounding at the ends, and the negated test also refuses a NaN
    // position.
    if (!(position > -0.001f && position < 1.001f)) return;  // it springs back first
  }
  Vector2 inertia;
  const float velocity = Along(m_ScrollRect->velocity, axis), rate = m_ScrollRect->decelerationRate;
  if (velocity != 0 && m_ScrollRect->inertia && rate > 0) {
    // Takes the mean of the speed now and the speed after the predicted time, multiplied by that
    // time. With velocity 1000, rate 0.25 and 0.5 seconds the later speed is 500, and the way is
    // 0.5 * 1500 / 2 = 375.
    Along(inertia, axis) = inertialPredictTime * (velocity * std::pow(rate, inertialPredictTime) + velocity) / 2;
    m_ScrollRect->StopMovement();
  }
  SnapRelative(GetSnapOffsetToNearestTarget(inertia));
}

Ptr<RectTransform> ScrollRectSnap::GetSnappedTarget() {
  if (!Content() || !targetParent()) return nullptr;
  const int axis = SnapAxis();
  const float wanted = Along(ViewPoint(), axis);
  Ptr<RectTransform> nearest;
  float least = INFINITY;
  // Measures along the snap axis only and skips inactive children. Of two items equally far away
  // the first child wins; without a usable child the result is null.
  for (int i = 0; i < m_TargetParent->childCount(); ++i) {
    const Ptr<RectTransform> child = RectOf(*m_TargetParent->GetChild(i));
    if (!child || !child->gameObject().activeSelf()) continue;
    const float distance = std::abs(wanted - Along(TargetPoint(*child), axis));
    if (distance >= least) continue;
    least = distance;
    nearest = child;
  }
  return nearest;
}

Vector2 ScrollRectSnap::GetSnapOffsetToNearestTarget(Vector2 inertia) {
  const Ptr<RectTransform> content = Content();
  const Vector2 place = content->anchoredPosition();
  // The content is put where inertia would carry it, so that the nearest item is judged from
  // there, and goes back before the return because the tween has to start at the present place. If
  // inertia is 120 and the item found is then still 20 away, the offset is 140.
  content->SetAnchoredPosition(place + inertia);
  Ptr<RectTransform> item = GetSnappedTarget();
  // Without an item the parent's own rectangle is lined up instead.
  if (!item) item = targetParent();
  const int axis = SnapAxis();
  Vector2 offset = inertia;
  Along(offset, axis) += Along(ViewPoint() - TargetPoint(*item), axis);
  content->SetAnchoredPosition(place);
  return offset;
}

Vector2 ScrollRectSnap::GetSnapOffsetByIndex(int32_t index) {
  const Ptr<RectTransform> parent = targetParent();
  Vector2 point;
  // A cyclic list is asked for the cell's rectangle in the parent's space, so the index needs no
  // child object here. Otherwise the index counts what the layout group lists, or the active
  // children if there is no group.
  if (const auto list = parent->GetComponent<ILayoutGroupCycle>()) {
    const std::optional<Rect> cell = list->GetCellRect(index);
    if (!cell) return {};
    point = SnapPoint(*parent, *cell, m_TargetSnapPivot, targetSnapOffset);
  } else {
    LayoutGroup::Children items;
    if (parent->GetComponent<LayoutGroup>()) {
      items = LayoutGroup::FindChildren(*parent, false);
    } else {
      for (int i = 0; i < parent->childCount(); ++i) {
        const Ptr<RectTransform> child = RectOf(*parent->GetChild(i));
        if (child && child->gameObject().activeInHierarchy()) items.push_back(child);
      }
    }
    // An unknown index means a zero offset. SnapTo still passes it on, so movement stops, clamping
    // applies and onBeginSnap is raised.
    if (index < 0 || index >= static_cast<int>(items.size())) return {};
    point = TargetPoint(*items[static_cast<size_t>(index)]);
  }
  Vector2 offset;
  Along(offset, SnapAxis()) = Along(ViewPoint() - point, SnapAxis());
  return offset;
}

// Moving there

void ScrollRectSnap::SnapTo(int32_t index, Duration duration, EaseType ease) {
  if (IsActive() && Content()) SnapRelative(GetSnapOffsetByIndex(index), duration, ease);
}

void ScrollRectSnap::SnapTo(Ptr<RectTransform> item, Vector2 placement, Duration duration, EaseType ease) {
  if (!item || !IsActive() || !Content()) return;
  const Rect view = View()->rect(), target = item->rect();
  // The item's upper left corner in the view's space; y points up, hence min x and max y.
  const Vector2 corner = View()->InverseTransformPoint(item->TransformPoint({target.min().x, target.max().y, 0})).XY();
  const Vector2 room = view.size() - target.size();
  // In a view 300 high an item of 100 leaves room for 200, so placement 0.5 puts its top 100 below
  // the view's top. For an item larger than the view the room is negative and the distance becomes
  // 0, which aligns the upper left corners.
  const Vector2 from(std::max(0.0f, placement.x * room.x), std::max(0.0f, placement.y * room.y));
  SnapRelative({view.min().x + from.x - corner.x, view.max().y - from.y - corner.y}, duration, ease);
}

void ScrollRectSnap::SnapToEdge(bool start, Duration duration, EaseType ease) {
  if (!IsActive() || !Content() || !targetParent()) return;
  const bool sideways = m_ScrollRect->horizontal, upright = m_ScrollRect->vertical;
  // Where the list begins, as a part of the content.
  float beginX = 0, beginY = 0;
  using enum GridLayoutGroup::Corner;
  if (const auto grid = m_TargetParent->GetComponent<GridLayoutGroup>()) {
    const GridLayoutGroup::Corner corner = grid->startCorner();
    if (sideways) beginX = corner == UpperRight || corner == LowerRight ? 1 : 0;
    else if (upright) beginY = corner == LowerLeft || corner == LowerRight ? 0 : 1;
  } else if (m_TargetParent->GetComponent<VerticalLayoutGroup>()) {
    if (upright) beginY = 1;
  } else if (const auto row = m_TargetParent->GetComponent<HorizontalLayoutGroupCycle>()) {
    if (sideways && row->reversed()) beginX = 1;
  } else if (const auto column = m_TargetParent->GetComponent<HorizontalOrVerticalLayoutGroupCycle>()) {
    if (upright) beginY = column->reversed() ? 0 : 1;
  }
  const float begin = upright ? beginY : beginX;
  // A column that isn't reversed begins at the top, so begin is 1: its start uses pivot 1 and its
  // end pivot 0. Using one pivot for view and content brings the same edges together; the
  // configured pivots and offsets play no part.
  const float pivot = start ? begin : 1 - begin;
  const Vector2 viewPoint = SnapPoint(*View(), View()->rect(), pivot, 0);
  SnapRelative(viewPoint - SnapPoint(*Content(), Content()->rect(), pivot, 0), duration, ease);
}

// Content that is larger than the view leaves no gap at its ends, smaller content stays inside.
Vector2 ScrollRectSnap::ClampSnapOffset(Vector2 offset) {
  const Ptr<RectTransform> view = View(), content = Content();
  const Rect own = content->rect(), seen = view->rect();
  const auto toView = [&](Vector2 corner) {
    const Vector3 moved = Vector3(corner + offset, 0);
    return view->InverseTransformPoint(content->TransformPoint(moved)).XY();
  };
  // The content's corners as the view would see them after the move.
  const Vector2 low = toView(own.min()), high = toView(own.max());
  for (int axis : {0, 1}) {
    // Two negative values mean the content lies too far towards the maximum, two positive ones too
    // far the other way; the smaller correction is enough. In a view from 0 to 300, content from
    // 50 to 550 gives -50 and -250 and moves by -50, which closes the gap. Content from 250 to 350
    // gives -250 and -50 and also moves by -50, which brings it inside. With differing signs
    // nothing needs to change.
    const float below = Along(seen.min() - low, axis), above = Along(seen.max() - high, axis);
    if (below < 0 && above < 0) Along(offset, axis) += std::max(below, above);
    else if (below > 0 && above > 0) Along(offset, axis) += std::min(below, above);
  }
  return offset;
}

void ScrollRectSnap::SnapRelative(Vector2 offset, Duration duration, EaseType ease) {
  const Ptr<RectTransform> content = Content();
  if (!gameObject().activeInHierarchy() || !content) return;
  m_ScrollRect->StopMovement();
  StopSnap();
  if (clampWithinContent) offset = ClampSnapOffset(offset);
  // Set before listeners run and before the content moves, so scroll events in between can't start
  // an automatic snap while m_SnapTween is still null.
  quietFrames = framesOfRest;
  // Listeners get the offset after clamping.
  onBeginSnap.Raise(offset);
  const float seconds = duration.value_or(smoothTime);
  m_SnapTween = Tweens::AnimateVector2([content] { return content->anchoredPosition(); },
                                       [content](Vector2 place) { content->SetAnchoredPosition(place); },
                                       content->anchoredPosition() + offset, seconds);
  m_SnapTween->SetTarget(content);
  m_SnapTween->ease = ease.value_or(easeType);
  if (m_SnapTween->ease == Ease::Custom) m_SnapTween->SetEaseCurve(easeCurve);
  m_SnapTween->ignoresTimeScale = true;
  m_SnapTween->isKept = true;
  m_SnapTween->onComplete = {this, &ScrollRectSnap::FinishSnap};
  // Comes last because target, ease and callback must be in place before the tween is completed.
  // ResetToStart and ResetToEnd pass a duration of 0 and end up here.
  if (seconds <= 0) m_SnapTween->Complete();
}

void ScrollRectSnap::FinishSnap() {
  if (!IsActive()) return;
  settledFrames = framesOfRest;
  // The item is looked up afresh by its position, so after clamping or a snap to an edge it is the
  // one nearest to the snap point, not necessarily the one asked for.
  onEndSnap.Raise(GetSnappedTarget());
}

void ScrollRectSnap::StopSnap() {
  settledFrames = 0;
  // The member is emptied before Kill, so code that runs during the call finds no snap in
  // progress.
  if (const Ref<Tween> running = std::exchange(m_SnapTween, nullptr)) running->Kill();
}

void ScrollRectSnap::Scroll(float amount) {
  if (!scrollRect()) return;
  const auto event = MakeRef<PointerEvent>();
  // Only axes that the view scrolls get the amount: 2 becomes (0, 2) in a view that is vertical
  // only.
  event->scrollDelta = {m_ScrollRect->horizontal ? amount : 0, m_ScrollRect->vertical ? amount : 0};
  m_ScrollRect->OnScroll(*event);
}

// Nested views

void ScrollRectEx::OnInitPotentialDrag(PointerEvent& event) {
  // The direction isn't known yet, so the ancestors and this view both prepare for a drag.
  DoForParents(UIEventKind::InitPotentialDrag, event);
  ScrollView::OnInitPotentialDrag(event);
}

void ScrollRectEx::OnBeginDrag(PointerEvent& event) {
  // Turned into the view's own orientation, so that the comparison of x and y also holds for a
  // rotated view. The event itself is changed, and whoever receives it next sees the turned delta.
  event.delta = (transform().rotation().Inverse() * Vector3(event.delta, 0)).XY();
  const float x = std::abs(event.delta.x), y = std::abs(event.delta.y);
  // A vertical view leaves a delta of (8, 3) to its ancestors and keeps (3, 8); when both parts
  // are equal it keeps the drag.
  routeToParent = (!horizontal && x > y) || (!vertical && x < y);
  if (routeToParent) DoForParents(UIEventKind::BeginDrag, event);
  else ScrollView::OnBeginDrag(event);
}

void ScrollRectEx::OnDrag(PointerEvent& event) {
  if (routeToParent) DoForParents(UIEventKind::Drag, event);
  else ScrollView::OnDrag(event);
}

void ScrollRectEx::OnEndDrag(PointerEvent& event) {
  // The flag is reset here, so one drag's route doesn't outlast it.
  if (std::exchange(routeToParent, false)) DoForParents(UIEventKind::EndDrag, event);
  else ScrollView::OnEndDrag(event);
}

void ScrollRectEx::DoForParents(UIEventKind kind, PointerEvent& event) const {
  // Goes up to the root and offers the event to each ancestor, without stopping at the first that
  // handles it.
  for (Ptr<Transform> node = transform().parent(); node; node = node->parent()) {
    EventSystem::Execute(&node->gameObject(), kind, event);
  }
}

}  // namespace zarn::Moxa::UI
