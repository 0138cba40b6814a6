/*
 * Holds what groups have in common: picking the children that take part, turning wanted sizes into
 * shares of a line, and writing places into the children's rectangles. Sizes stored through
 * SetWanted are read back by ShareLine, so a group has to calculate an axis before it places along
 * it.
 */
#include "engine/ui/layout/layout_group.h"

#include <algorithm>
#include <utility>

#include "engine/scene/game_object.h"
#include "engine/ui/role.h"

namespace zarn {

void LayoutGroup::SetDirty() const {
  if (const Ptr<RectTransform> rect = RectOf(*this)) Layout::MarkForRebuild(*rect);
}

void LayoutGroup::OnSizeChanged() {
  const RectTransform& rect = OwnRect();
  // The new size is stored before anything is compared, so that a later telling is measured
  // against this one.
  const Vector2 before = std::exchange(sizeBefore, rect.rect().size());
  for (int axis : {0, 1}) {
    if (Along(before, axis) != Along(sizeBefore, axis) && !Layout::IsStillToCome(rect, axis)) return SetDirty();
  }
}

RectTransform& LayoutGroup::OwnRect() const { return *RectOf(*this); }

LayoutGroup::Children LayoutGroup::FindChildren(const RectTransform& rect, bool includeInactive) {
  Children found;
  for (int i = 0; i < rect.childCount(); ++i) {
    auto* child = RoleOf<RectTransform>(*rect.GetChild(i));
    if (child == nullptr || !(includeInactive || child->gameObject().activeSelf())) continue;
    // isIgnored starts as true and would stay so without ignorers, hence the second flag. One
    // ignorer that says no is enough to keep the child.
    bool hasIgnorer = false, isIgnored = true;
    child->VisitComponents(SearchIn::Self, true, [&](Component& component) {
      if (const auto* ignorer = RoleOf<ILayoutIgnorer>(component)) {
        hasIgnorer = true;
        isIgnored = isIgnored && ignorer->IgnoresLayout();
      }
      return false;
    });
    if (!(hasIgnorer && isIgnored)) found.push_back(child);
  }
  return found;
}

void LayoutGroup::CollectChildren() { rectChildren = FindChildren(OwnRect(), false); }

float LayoutGroup::AlignmentOn(int axis) const {
  const int number = static_cast<int>(alignment);
  // Relies on the order of the enum: MiddleRight is 5, so 5 % 3 = 2 gives 1 across and 5 / 3 = 1
  // gives 0.5 down.
  return static_cast<float>(axis == 0 ? number % 3 : number / 3) * 0.5f;
}

float LayoutGroup::StartOffset(int axis, float required) const {
  // Content that is too large sticks out by its alignment: 140 centred in an inner 100 begins 20
  // before the padding's end.
  return static_cast<float>(ownPadding.Begin(axis)) + (InnerSize(axis) - required) * AlignmentOn(axis);
}

LayoutGroup::LineShares LayoutGroup::ShareLine(int axis) const {
  const float min = MinSize(axis), preferred = PreferredSize(axis), flexible = FlexibleSize(axis);
  const float surplus = OwnSize(axis) - preferred;
  LineShares line{.distance = static_cast<float>(ownPadding.Begin(axis))};
  if (surplus > 0) {
    // StartOffset adds the padding itself, so it is taken out of the preferred size here.
    if (flexible > 0) line.share = surplus / flexible;
    else line.distance = StartOffset(axis, preferred - static_cast<float>(ownPadding.Total(axis)));
  }
  // With minimum 100, preferred 200 and own size 150, grown is 0.5. Equal sizes would divide by
  // zero; grown then stays 0.
  if (min != preferred) line.grown = std::max(0.0f, std::min((OwnSize(axis) - min) / (preferred - min), 1.0f));
  return line;
}

void LayoutGroup::PlaceChild(RectTransform& child, int axis, float distance, std::optional<float> size, float scale) {
  const Vector2 upperLeft(0, 1);
  Vector2 wholeSize = child.rect().size();
  if (size) Along(wholeSize, axis) = *size;
  Vector2 place = child.anchoredPosition();
  const Vector2 pivot = child.pivot();
  // Both anchors go to the upper left, where y points up: distance 10, height 40 and pivot 0.5
  // give y = -30.
  if (axis == 0) place.x = distance + wholeSize.x * pivot.x * scale;
  else place.y = -distance - wholeSize.y * (1 - pivot.y) * scale;
  child.SetPlace(upperLeft, upperLeft, place, wholeSize);
}

}  // namespace zarn
