/*
 * Moves the selection within a group of controls. `ProcessNavigation` takes a step from the move
 * state, `Navigate` looks for the next control by explicit links or by position, and
 * `SetSelectable` makes the change: it sends deselect and select, raises `OnSelectableChanged` and
 * scrolls the control into view. `CollectSelectables` supplies the candidates, and
 * `UpdateNavigation` repairs the selection when a control is hidden or destroyed. At the end,
 * `NavigationSnap` does the scrolling, and `NavigationBind` turns steps into axis events instead
 * of moving a selection.
 */
#include <algorithm>
#include <cmath>
#include <limits>
#include <vector>

#include "app/audio/sonavox_audio_assist.h"
#include "app/input/exclude_input_direction.h"
#include "app/input/game_input_manager.h"
#include "app/ui/groups/input_group.h"
#include "engine/core/wait.h"
#include "engine/ui/events/event_system.h"

// How a group leads the selection from control to control.
namespace zarn {

using Moxa::Sonavox::SonavoxAudioAssist;

namespace {

// The larger component picks the link, and a tie counts as vertical. Null if the control has no
// config or no link that way.
Ptr<Selectable> FollowLink(const Selectable& from, Vector2 direction) {
  const auto config = from.GetComponent<NavigationConfig>();
  if (!config) return nullptr;
  const Navigation& links = config->Navigation();
  if (std::abs(direction.x) > std::abs(direction.y)) return direction.x > 0 ? links.selectOnRight : links.selectOnLeft;
  return direction.y > 0 ? links.selectOnUp : links.selectOnDown;
}

// Only a dominant forbidden axis is removed. In vertical mode (0.9, 0.3) becomes (0, 0.3), but
// (0.3, 0.9) keeps its slant. `None` is treated like `Horizontal`.
Vector2 AllowedPart(Vector2 direction, Navigation::Mode mode) {
  const float x = std::abs(direction.x), y = std::abs(direction.y);
  if (mode == Navigation::Mode::Vertical && x > y) direction.x = 0;
  if ((mode == Navigation::Mode::Horizontal || mode == Navigation::Mode::None) && y > x) direction.y = 0;
  return direction;
}

// The one that lies best: near, and in the direction, of which `weight` says how much the first counts.
Ptr<Selectable> FindBest(const List<Ptr<Selectable>>& controls, Vector2 from, Vector2 direction, float weight) {
  struct Candidate {
    Ptr<Selectable> control;
    float dot, distance;
  };
  std::vector<Candidate> ahead;
  float smallest = std::numeric_limits<float>::max();
  for (const Ptr<Selectable>& control : controls) {
    const Vector2 offset = control->transform().position().XY() - from;
    const float distance = offset.Magnitude();
    // Controls at practically the same spot have no direction, and the division below would blow
    // up.
    if (distance < 0.001f) continue;
    const float dot = direction.Dot(offset / distance);
    // At right angles or behind does not count as ahead, however near it is.
    if (dot <= 0) continue;
    ahead.push_back({control, dot, distance});
    smallest = std::min(smallest, distance);
  }
  const float shift = std::max(1 - smallest, 0.0f);  // the nearest one's distance counts 1 at most
  // With weight 0.5, a control straight ahead at distance 4 scores 0.5 + 0.125 = 0.625, and one
  // with dot 0.6 at distance 1 scores 0.3 + 0.5 = 0.8 and wins. With weight 0.1 it is 0.925
  // against 0.64, and the straight one wins.
  const auto score = [&](const Candidate& one) { return (1 - weight) * one.dot + weight / (one.distance + shift); };
  const auto best = std::ranges::max_element(ahead, {}, score);
  return best == ahead.end() ? nullptr : best->control;
}

}  // namespace

// Kept off 0 and 1 so that both direction and distance always have some say in the score.
void InputGroup::SetDirectionOrDistance(float weight) { m_directionOrDistance = std::clamp(weight, 0.001f, 0.999f); }

bool InputGroup::CanBeSelected(const Ptr<Selectable>& selectable) {
  return selectable && selectable->interactable() && selectable->gameObject().activeInHierarchy();
}

void InputGroup::CollectSelectables() {
  m_selectableList.clear();
  for (const Ptr<Selectable>& selectable : GetComponentsInChildren<Selectable>(true)) {
    if (selectable->GetComponentInParent<NavigationBlocker>(true)) continue;
    // The nearest group above must be this one, so controls of a nested group are left to that
    // group.
    if (selectable->GetComponentInParent<InputGroup>(true).Get() != this) continue;
    // The control's own navigation is moved into a config once. On later runs the config exists,
    // so the `None` written below is not mistaken for a control that opted out.
    if (!selectable->GetComponent<NavigationConfig>()) {
      if (selectable->navigation.mode == Navigation::Mode::None) continue;
      selectable->gameObject().AddComponent<NavigationConfig>()->SetNavigation(selectable->navigation);
      selectable->navigation = {.mode = Navigation::Mode::None};  // the selection moves by the group alone
    }
    m_selectableList.push_back(selectable);
  }
}

// Returns the group's one shared event, so the result holds only until the next call. Equal
// components count as vertical.
MoveEvent& InputGroup::GetAxisEventData(float x, float y, float deadZone) {
  MoveDirection& direction = m_axisEventData->direction;
  if (Vector2(x, y).Magnitude() < deadZone) direction = MoveDirection::None;
  else if (std::abs(x) > std::abs(y)) direction = x > 0 ? MoveDirection::Right : MoveDirection::Left;
  else direction = y > 0 ? MoveDirection::Up : MoveDirection::Down;
  return *m_axisEventData;
}

void InputGroup::SetSelectable(Ptr<Selectable> selectable, bool enableSnap, bool force) {
  // Without `force`, null and the present selection are ignored. With it, null clears the
  // selection and the same control is selected anew.
  if (!force && (!selectable || selectable == currentSelectable)) return;
  if (const Ptr<Selectable> old = currentSelectable) {
    // An inactive control is not told now; it waits in the list until `UpdateNavigation` finds it
    // active again.
    if (old->gameObject().activeInHierarchy())
      EventSystem::Execute(&old->gameObject(), UIEventKind::Deselect, GetBaseEventData());
    else m_pendingDisabledSelectables.push_back(old);
  }
  // Set before the select event goes out, so handlers that ask the group already see the new
  // control.
  currentSelectable = selectable;
  if (selectable) EventSystem::Execute(&selectable->gameObject(), UIEventKind::Select, GetBaseEventData());
  if (const auto input = GameInputManager::Instance()) {
    if (const auto pointer = input->VirtualPointer()) pointer->AttachTo(Self());
  }
  OnSelectableChanged.Raise();
  if (!enableSnap || !selectable) return;
  // All snaps above the control are tried, so nested scroll views each do their part. A view whose
  // content does not contain the control is left alone.
  for (const Ptr<NavigationSnap>& snap : selectable->GetComponentsInParent<NavigationSnap>(true)) {
    const Ptr<ScrollView> view = snap->View();
    if (view && view->content && selectable->transform().IsChildOf(view->content))
      snap->SnapTo(selectable->GetComponent<RectTransform>());
  }
}

// Before the group is initialized the request is put off, not dropped.
void InputGroup::SetCurrentSelectable(Ptr<Selectable> selectable, bool enableSnap, bool force) {
  if (m_initialized) SetSelectable(selectable, enableSnap, force);
  else StartCoroutine(SelectLater(selectable, enableSnap, force));
}

// The arguments are taken by value because the coroutine goes on after the caller has returned.
Routine InputGroup::SelectLater(Ptr<Selectable> selectable, bool enableSnap, bool force) {
  co_await WaitUntil([this] { return m_initialized; });
  SetSelectable(selectable, enableSnap, force);
}

// The default control comes first if it is usable, otherwise the first usable one in collected
// order.
Ptr<Selectable> InputGroup::GetFirstAvailableSelectable() const {
  if (CanBeSelected(m_defaultSelectable)) return m_defaultSelectable;
  const auto found = std::ranges::find_if(m_selectableList, CanBeSelected);
  return found == m_selectableList.end() ? nullptr : *found;
}

// A selection that is still visible gets its select event again; only without one is a default
// chosen, and then only if the group wants it.
void InputGroup::StartNavigation() {
  if (!m_navigationMove) return;
  const bool isSeen =
      currentSelectable && currentSelectable->gameObject().activeInHierarchy();  // it may have gone while the group slept
  if (isSeen) EventSystem::Execute(&currentSelectable->gameObject(), UIEventKind::Select, GetBaseEventData());
  else if (m_needDefaultSelect) SetSelectable(GetFirstAvailableSelectable(), true, false);
  if (const auto input = GameInputManager::Instance()) {
    if (const auto pointer = input->VirtualPointer()) pointer->AttachTo(Self());
  }
}

void InputGroup::UpdateNavigation() {
  // Destroyed controls are dropped and inactive ones kept. One that is active again gets its late
  // deselect, unless it has become the selection in the meantime.
  std::erase_if(m_pendingDisabledSelectables, [&](const Ptr<Selectable>& old) {
    if (!old) return true;
    if (!old->gameObject().activeInHierarchy()) return false;
    if (old != currentSelectable) EventSystem::Execute(&old->gameObject(), UIEventKind::Deselect, GetBaseEventData());
    return true;
  });
  // The hidden control is owed a deselect, so it joins the waiting list before the selection is
  // cleared. Listeners hear of the empty selection before a replacement is sought below.
  if (currentSelectable && !currentSelectable->gameObject().activeInHierarchy()) {
    m_pendingDisabledSelectables.push_back(currentSelectable);
    currentSelectable = nullptr;
    OnSelectableChanged.Raise();
  }
  if (!currentSelectable) StartNavigation();
}

void InputGroup::ProcessNavigation(bool updateStatusOnly) {
  if (!m_navigationMove || m_selectableList.empty()) return;
  // `TakeStep` stands first on purpose: it is called even when only the status is updated, and the
  // step is then used up without moving.
  if (m_move.TakeStep() && !updateStatusOnly) Navigate(m_move.direction);
}

void InputGroup::Navigate(Vector2 direction) {
  // With nothing selected, the first usable control is chosen and the same step then moves on from
  // it.
  if (!currentSelectable) SetSelectable(GetFirstAvailableSelectable(), true, false);
  if (!currentSelectable) return;
  if (const auto excluded = currentSelectable->GetComponent<ExcludeInputDirection>();
      excluded && !excluded->CheckCanMove(direction))
    return;
  const Vector2 steps = Digitized(direction);
  // Only straight steps are sent as move events. A diagonal such as (1, 1) skips this but still
  // takes part in the search below.
  if (steps.x == 0 || steps.y == 0) {
    MoveEvent& event = GetAxisEventData(steps.x, steps.y, stickThreshold);
    if (event.direction != MoveDirection::None)
      EventSystem::Execute(&currentSelectable->gameObject(), UIEventKind::NavMove, event);
  }
  if (!currentSelectable) return;  // it went when it heard of it
  if (const Ptr<Selectable> next = FindSelectable(direction)) {
    SetCurrentSelectable(next, true, false);
    PlayNavigationSound();
  }
}

void InputGroup::PlayNavigationSound() const {
  // The group's own sound goes before the one on the input manager; with neither, it is silent.
  Ptr<SonavoxAudioAssist> sound = GetComponent<SonavoxAudioAssist>();
  const auto input = GameInputManager::Instance();
  if (!sound && input) sound = input->GetComponent<SonavoxAudioAssist>();
  if (sound) sound->PlaySound("NavigationSelect");
}

Ptr<Selectable> InputGroup::FindSelectable(Vector2 direction) const {
  if (direction.Magnitude() <= stickThreshold) return nullptr;
  const auto config = currentSelectable->GetComponent<NavigationConfig>();
  const Navigation::Mode mode = config ? config->Navigation().mode : Navigation::Mode::Automatic;
  // Explicit links need one component to be exactly 0. A slanted direction falls through to the
  // search by position.
  if (mode == Navigation::Mode::Explicit && direction.x * direction.y == 0) {
    // The count bounds the loop below, as links may form a ring. With 3 collected controls at most
    // 3 further links are followed, then the result is null.
    Ptr<Selectable> linked = FollowLink(*currentSelectable, direction);
    // Past those that are hidden or switched off
    for (int i = m_selectableList.Count(); linked && !CanBeSelected(linked); --i)
      linked = i > 0 ? FollowLink(*linked, direction) : nullptr;
    return linked;
  }
  direction = AllowedPart(direction, mode);
  // Checked again since the mode may have cut the larger part: (0.9, 0.1) in vertical mode leaves
  // only 0.1.
  if (direction.Magnitude() <= stickThreshold) return nullptr;
  List<Ptr<Selectable>> others;
  for (const Ptr<Selectable>& selectable : m_selectableList) {
    if (CanBeSelected(selectable) && selectable != currentSelectable) others.push_back(selectable);
  }
  return FindBest(others, currentSelectable->transform().position().XY(), direction.Normalized(), m_directionOrDistance);
}

void InputGroup::Submit() {
  if (currentSelectable) EventSystem::Execute(&currentSelectable->gameObject(), UIEventKind::Submit, GetBaseEventData());
  // The click effect is played even if nothing is selected.
  if (const auto input = GameInputManager::Instance()) {
    if (const auto pointer = input->VirtualPointer()) pointer->PlayClickEffect(Self());
  }
}

Ptr<ScrollView> NavigationSnap::View() {
  if (!m_scrollRect) m_scrollRect = GetComponent<ScrollView>();
  return m_scrollRect;
}

void NavigationSnap::SnapTo(Ptr<RectTransform> target) {
  const Ptr<ScrollView> scroll = View();
  if (!scroll || !scroll->content || !target) return;
  // Without a viewport the rectangle of this object serves as the visible area.
  const Ptr<RectTransform> viewport = scroll->viewport ? scroll->viewport : GetComponent<RectTransform>();
  const Rect view = viewport->rect(), own = target->rect();
  // Corners are brought into the viewport's space, so both rectangles can be compared directly.
  const auto inView = [&](Vector2 corner) { return viewport->InverseTransformPoint(target->TransformPoint(corner)).XY(); };
  Vector2 max = inView(own.max() + RightTopExtraSpace), min = inView(own.min() + LeftBottomExtraSpace);
  if (layoutGroup) {
    const Padding padding = layoutGroup->padding();
    // Counting the padding as part of the control brings the margin into view along with an edge
    // item.
    min -= Vector2(static_cast<float>(padding.left), static_cast<float>(padding.bottom));
    max += Vector2(static_cast<float>(padding.right), static_cast<float>(padding.top));
  }
  // For a view from 0 to 100, a target from 90 to 120 gives -20, one from -30 to 10 gives 30, and
  // one inside gives 0. If it sticks out on both sides the upper bound wins, so its top or right
  // edge is aligned.
  const auto shift = [](float viewMin, float viewMax, float min, float max) {
    return max > viewMax ? viewMax - max : min < viewMin ? viewMin - min : 0;
  };
  const Vector2 move(shift(view.x, view.xMax(), min.x, max.x), shift(view.y, view.yMax(), min.y, max.y));
  scroll->content->SetAnchoredPosition(scroll->content->anchoredPosition() + move);
}

void NavigationBind::Awake() {
  const auto action = navigation ? navigation->GetComponent<Axis2DAction>() : nullptr;
  if (!action) return;
  // Drops whatever handlers the action had, so this one is the only one left.
  action->OnChange.Clear();
  action->OnChange.Add({this, &NavigationBind::OnMove});
}

void NavigationBind::Update() {
  const auto input = GameInputManager::Instance();
  // While the UI lock is on, `TakeStep` is not even called, unlike in `ProcessNavigation`.
  if ((input && input->UIActionLock()) || !m_move.TakeStep()) return;
  const Vector2 step = m_move.direction;
  // Expects a value other than 0, which the checks below ensure. -0.4 raises -0.4 on the raw event
  // and -1 on the other.
  const auto tell = [](float value, const Event<float>& raw, const Event<float>& sign) {
    raw.Raise(value);
    sign.Raise(value > 0 ? 1.0f : -1.0f);
  };
  // The axes are independent, so a diagonal step raises the events of both.
  if (step.x != 0 && useAxisX) tell(step.x, OnAxisXRaw, OnAxisX);
  if (step.y != 0 && useAxisY) tell(step.y, OnAxisYRaw, OnAxisY);
}

}  // namespace zarn
