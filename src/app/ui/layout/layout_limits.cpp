/*
 * Small components that each adjust a size, scale or place on their own, by a limit, by content,
 * by the screen's shape or by the kind of interface, or that pass a size change on to others.
 */
#include "app/ui/layout/layout_limits.h"

#include <algorithm>

#include "engine/gfx/camera.h"
#include "framework/native/criteria.h"

namespace zarn::Moxa::UI {

void LayoutLimit::SetLayoutHorizontal() {
  const Ptr<RectTransform> rect = RectOf(*this);
  if (controlWidth) rect->SetSize(0, std::min(Layout::Preferred(*rect, 0), maxWidth));
}

void LayoutLimit::SetLayoutVertical() {
  const Ptr<RectTransform> rect = RectOf(*this);
  if (controlHeight) rect->SetSize(1, std::min(Layout::Preferred(*rect, 1), maxHeight));
}

float LayoutPreferred::MinSize(int axis) const {
  return (axis == 0 ? width : height) ? Layout::PreferredAlone(*RectOf(*this), axis) : 0;
}

void LayoutNotifier::OnSizeChanged() {
  // The size is read anew each turn, as a rebuild may change the list.
  for (size_t i = 0; i < listeners.size(); ++i) {
    if (const Ptr<RectTransform> listener = listeners[i]) Layout::RebuildImmediate(*listener);
  }
}

void ScreenFitter::OnEnable() {
  const Ptr<Camera> camera = Camera::main();
  if (!camera || !(RequireWidth > 0)) return;
  const float ratio = camera->aspect() / (RequireWidth / RequireHeight);
  transform().SetLocalScale({ratio, ratio, ratio});
  // A ratio of 1 gives BasePoint, 0.75 a place three quarters of the way from Point to it.
  const Vector3 place = Point + (BasePoint - Point) * ratio;
  transform().SetPosition({place.x, place.y, 0});
}

void ModifyScaleInStandaloneUI::Awake() {
  if (!Moxa::Criteria::UseMobileUI) transform().SetLocalScale(transform().localScale() * ratio);
}

}  // namespace zarn::Moxa::UI
