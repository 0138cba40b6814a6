/*
 * Fits UI rectangles to the space they get, in three independent components. One listens to the
 * render manager while enabled and turns each device layout it is sent into margins. One compares
 * its size with its parent's, on size events and in a check each frame, and changes only its local
 * scale. The last acts when SetTarget is called: it turns rectangles into world borders and moves
 * to the first candidate place it accepts.
 */
#include "app/ui/layout/screen_fitters.h"

#include <algorithm>

#include "app/render/pipeline/render_manager.h"
#include "framework/extension/rect_ui_extension.h"

namespace zarn::Moxa::UI {

void UISafeAreaFitter::OnEnable() {
  if (const auto render = RenderManager::Instance())
    render->AddOnDeviceLayoutChanged({this, &UISafeAreaFitter::OnDeviceLayoutChanged});
}

void UISafeAreaFitter::OnDisable() {
  if (const auto render = RenderManager::Instance())
    render->RemoveOnDeviceLayoutChanged({this, &UISafeAreaFitter::OnDeviceLayoutChanged});
}

void UISafeAreaFitter::OnDeviceLayoutChanged(Ref<DeviceLayout> layout) {
  const Ptr<RectTransform> rect = RectOf(*this);
  if (!rect) return;
  const auto margin = [&](bool isFitted, int32_t DeviceLayout::*side) {
    return isFitted && layout ? static_cast<float>((*layout).*side) : 0;
  };
  float left = margin(m_fitLeft, &DeviceLayout::marginLeft), right = margin(m_fitRight, &DeviceLayout::marginRight);
  float top = margin(m_fitTop, &DeviceLayout::marginTop), bottom = margin(m_fitBottom, &DeviceLayout::marginBottom);
  // Comes after sides that aren't fitted became 0, so such a side still takes its opposite's
  // margin: left 40 and right 0 give 40 on both.
  if (symmetricX) left = right = std::max(left, right);
  if (symmetricY) top = bottom = std::max(top, bottom);
  RectUIExtension::SetMargin(*rect, left, right, top, bottom);
}

void AutoScaleFitter::OnSizeChanged() {
  const Ptr<RectTransform> own = RectOf(*this);
  const Ptr<RectTransform> parent = Cast<RectTransform>(transform().parent());
  if (!own || !parent) return;
  // The parent's size is noted before the test for an empty rectangle, so Update doesn't try again
  // each frame while this rectangle has no size.
  const Vector2 space = fittedInto = parent->rect().size(), size = own->rect().size();
  if (!(size.x > 0) || !(size.y > 0)) return;
  float x = std::min(space.x / size.x, 1.0f), y = std::min(space.y / size.y, 1.0f);
  // With just one direction off, it follows the other if keepAspectRatio is set, else it stays at
  // 1. With both on, 400 x 200 in 200 x 150 gives 0.5 and 0.75, and 0.5 is used for both.
  if (!horizontal) x = keepAspectRatio ? y : 1;
  else if (!vertical) y = keepAspectRatio ? x : 1;
  else if (keepAspectRatio) x = y = std::min(x, y);
  own->SetLocalScale({x, y, own->localScale().z});
}

// Nobody tells it when only the parent gets another size, nor of the size that its template gives it.
void AutoScaleFitter::Update() {
  const Ptr<RectTransform> parent = Cast<RectTransform>(transform().parent());
  if (parent && parent->rect().size() != fittedInto) OnSizeChanged();
}

namespace {

// In the world, as far as it isn't turned.
struct Borders {
  explicit Borders(const RectTransform& rect) {
    const Vector3 scale = rect.lossyScale();
    const Vector2 size = rect.rect().size() * Vector2(scale.x, scale.y);
    // The position is that of the pivot. Pivot (0, 0) and size 100 x 50 at (10, 10) give the
    // center (60, 35).
    const Vector2 center = rect.position().XY() - (rect.pivot() - Vector2(0.5f, 0.5f)) * size;
    min = center - size / 2;
    max = center + size / 2;
  }
  Borders(Vector2 min, Vector2 size) : min(min), max(min + size) {}

  Vector2 Size() const { return max - min; }
  Vector2 Center() const { return (min + max) / 2; }
  bool Contains(const Borders& other) const {
    return other.min.x >= min.x && other.min.y >= min.y && other.max.x <= max.x && other.max.y <= max.y;
  }

  Vector2 min, max;
};

// Offsets are added along the world's axes whichever side is chosen, so a positive StickOffset
// moves right or up. For a target from (0, 0) to (100, 50), size 40 x 20 and StickOffset 5,
// AlignTopStickRight gives (105, 30) to (145, 50).
Borders Candidate(const AlignTargetInBox::PositionSetting& setting, const Borders& target, Vector2 size) {
  const float align = setting.AlignOffset, stick = setting.StickOffset;
  const float left = target.min.x - size.x + stick, right = target.max.x + stick;    // beside it
  const float above = target.max.y + stick, below = target.min.y - size.y + stick;
  const float topInLine = target.max.y + align - size.y, bottomInLine = target.min.y + align;
  const float leftInLine = target.min.x + align, rightInLine = target.max.x + align - size.x;
  switch (setting.Type) {
    case AlignPosition::AlignTopStickLeft: return {{left, topInLine}, size};
    case AlignPosition::AlignTopStickRight: return {{right, topInLine}, size};
    case AlignPosition::AlignBottomStickLeft: return {{left, bottomInLine}, size};
    case AlignPosition::AlignBottomStickRight: return {{right, bottomInLine}, size};
    case AlignPosition::AlignLeftStickTop: return {{leftInLine, above}, size};
    case AlignPosition::AlignLeftStickBottom: return {{leftInLine, below}, size};
    case AlignPosition::AlignRightStickTop: return {{rightInLine, above}, size};
    case AlignPosition::AlignRightStickBottom: return {{rightInLine, below}, size};
    case AlignPosition::AlignCenter: break;
  }
  return {target.Center() + Vector2(stick, stick) - size / 2, size};
}

}  // namespace

void AlignTargetInBox::SetTarget(Ptr<RectTransform> target) {
  const Ptr<RectTransform> own = RectOf(*this);
  if (!own || !target || !Box) return;
  const Borders box(*Box), aim(*target);
  const Vector2 size = Borders(*own).Size();
  // Positions are tried in order of preference. AlignCenter skips the box test, so settings after
  // it are never reached. If none is accepted, the rectangle stays where it is.
  for (const PositionSetting& setting : Positions) {
    const Borders place = Candidate(setting, aim, size);
    if (setting.Type != AlignPosition::AlignCenter && !box.Contains(place)) continue;
    // Reverses the center calculation in Borders, as SetPosition takes the pivot's place.
    const Vector2 pivot = place.Center() + (own->pivot() - Vector2(0.5f, 0.5f)) * size;
    return own->SetPosition({pivot.x, pivot.y, own->position().z});
  }
}

}  // namespace zarn::Moxa::UI
