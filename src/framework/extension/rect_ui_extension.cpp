/*
 * Changes the colours, materials and layout of UI elements. The methods for children apply one
 * change to the graphics that ForGraphics finds. The smart layout methods change a pivot or an
 * anchor and then correct position and size, so that the rectangle stays where it was on the
 * screen. They work on one axis at a time, 0 for x and 1 for y, and refuse other numbers with an
 * IndexError.
 */
#include "framework/extension/rect_ui_extension.h"

#include <cmath>

#include "engine/core/log.h"
#include "engine/gfx/html_color.h"

namespace zarn::Moxa {

namespace {

// Halves go up, also below zero: -2.5 gives -2, where std::round would give -3.
float Round(float value) { return std::floor(value + 0.5f); }

void CheckAxis(int32_t axis) {
  if (axis != 0 && axis != 1) throw IndexError("Invalid Vector2 index!");
}

// The lower left corner as the parent sees it.
Vector3 GetRectReferenceCorner(const RectTransform& self, bool worldSpace) {
  // Adds the offset of the corner from the pivot to the local position; the element's own rotation
  // and scale don't enter into it, as they do below.
  if (!worldSpace) return Vector3(self.rect().min()) + self.localPosition();
  const Vector3 corner = self.GetWorldCorners()[0];
  const Ptr<Transform> parent = self.parent();
  return parent ? parent->InverseTransformPoint(corner) : corner;
}

bool ShouldDoIntSnapping(const RectTransform& self) {
  const Ptr<Canvas> canvas = self.GetComponentInParent<Canvas>(true);
  // Under a canvas in the world, or without a canvas, units needn't match pixels, so nothing is
  // snapped.
  return canvas && canvas->rootCanvas()->mode() != CanvasMode::World;
}

template <class F> void ForGraphics(const RectTransform& self, F&& change) {
  for (const Ptr<Graphic>& graphic : self.GetComponentsInChildren<Graphic>(true)) change(*graphic);
}

}  // namespace

void RectUIExtension::SetHTMLColor(Graphic& graphic, const std::string& text) {
  const std::optional<Color> color = ParseHtmlColor(text);
  if (!color) Log(LogLevel::Error, graphic.name(), "can not parse color string:" + text);
  // A text that can't be parsed still sets a colour, white, after the error is logged.
  graphic.SetColor(color.value_or(Color::White()));
}

void RectUIExtension::SetColor32(Graphic& graphic, uint32_t val) {
  // The highest byte becomes the first channel and the lowest the last. The factor is about 1/255,
  // so 0x80 gives 128 * 0.003921569, about 0.502.
  const auto channel = [val](int shift) { return static_cast<float>(val >> shift & 0xFF) * 0.003921569f; };
  graphic.SetColor({channel(24), channel(16), channel(8), channel(0)});
}

void RectUIExtension::SetChildrenColor(RectTransform& self, const std::string& text) {
  // The text is parsed for each graphic, so a bad one is logged once for each.
  ForGraphics(self, [&](Graphic& graphic) { SetHTMLColor(graphic, text); });
}
void RectUIExtension::SetChildrenColor(RectTransform& self, Color color) {
  ForGraphics(self, [&](Graphic& graphic) { graphic.SetColor(color); });
}
void RectUIExtension::SetChildrenMaterial(RectTransform& self, Ref<Material> material) {
  ForGraphics(self, [&](Graphic& graphic) { graphic.SetMaterial(material); });
}

void RectUIExtension::CopySizeAndPos(RectTransform& self, const RectTransform& target) {
  const List<Vector3> corners = target.GetWorldCorners();
  const Vector3 scale = self.lossyScale(), size = corners[2] - corners[0];
  self.Transform::SetPosition((corners[0] + corners[2]) * 0.5f);
  // The corners are in world units but the size delta is local, so the scale is divided out: a
  // width of 200 under a scale of 2 becomes 100.
  self.SetSizeDelta({size.x / scale.x, size.y / scale.y});
}

void RectUIExtension::SetMargin(RectTransform& self, float left, float right, float top, float bottom) {
  self.SetOffsetMin({left, bottom});
  // Offsets grow to the right and upwards, so an inward margin of 10 at the right or top is -10.
  self.SetOffsetMax({-right, -top});
}

void RectUIExtension::SetPivot(RectTransform& self, Vector2 pivot) {
  if (self.pivot() == pivot) return;
  // Must come before the new pivot is set, as it needs the old one. From 0.5 to 0 with a size of
  // 100, the position moves by -50 and the left edge stays.
  self.SetAnchoredPosition(self.anchoredPosition() - (self.pivot() - pivot) * self.sizeDelta());
  self.SetPivot(pivot);
}

void RectUIExtension::SetPivotSmart(RectTransform& self, float value, int32_t axis, bool smart, bool parentSpace) {
  CheckAxis(axis);
  // Taken before the pivot changes; the same corner is measured again afterwards, and the
  // difference is what has to be undone.
  const Vector3 before = GetRectReferenceCorner(self, !parentSpace);
  Vector2 pivot = self.pivot();
  Along(pivot, axis) = value;
  self.SetPivot(pivot);
  if (!smart) return;
  const Vector3 moved = GetRectReferenceCorner(self, !parentSpace) - before;
  self.SetAnchoredPosition(self.anchoredPosition() - moved.XY());
  // The anchored position holds only x and y, so the shift in depth is undone through the
  // position.
  self.Transform::SetPosition(self.position() - Vector3(0, 0, moved.z));
}

void RectUIExtension::SetAnchorMinSmart(RectTransform& self, Vector2 value) {
  if (self.anchorMin() == value) return;
  // One axis after the other; the second call reads the anchor that the first has written.
  SetAnchorSmart(self, value.x, 0, false);
  SetAnchorSmart(self, value.y, 1, false);
}
void RectUIExtension::SetAnchorMaxSmart(RectTransform& self, Vector2 value) {
  if (self.anchorMax() == value) return;
  SetAnchorSmart(self, value.x, 0, true);
  SetAnchorSmart(self, value.y, 1, true);
}

void RectUIExtension::SetAnchorSmart(RectTransform& rect, float value, int32_t axis, bool isMax, bool smart,
                                     bool enforceExactValue, bool enforceMinNoLargerThanMax) {
  CheckAxis(axis);
  const Ptr<RectTransform> parent = rect.parentRect();
  const auto clamp = [&] {
    if (!enforceMinNoLargerThanMax) return;
    // A minimum can't pass the maximum, nor the reverse: with the minimum at 0.4, a maximum of 0.3
    // becomes 0.4.
    value = isMax ? std::max(value, Along(rect.anchorMin(), axis)) : std::min(value, Along(rect.anchorMax(), axis));
  };
  Vector2 anchor = isMax ? rect.anchorMax() : rect.anchorMin();
  const float old = Along(anchor, axis);
  // Captures by reference, so it writes the value as it stands when called, after clamping and
  // snapping.
  const auto write = [&] {
    Along(anchor, axis) = value;
    if (isMax) rect.SetAnchorMax(anchor);
    else rect.SetAnchorMin(anchor);
  };
  // Clamped before the offset is computed, so that the correction fits the anchor that is really
  // set.
  clamp();
  // Without a parent there is no size to turn the change into units, so only the anchor is
  // written.
  if (!smart || !parent) return write();

  const float size = Along(parent->rect().size(), axis);
  // How far the anchor travels, in the parent's units: from 0 to 0.25 in a width of 200 is 50.
  float offset = (value - old) * size;
  const float snap = ShouldDoIntSnapping(rect) ? std::nearbyint(offset) - offset : 0;
  if (!enforceExactValue && size != 0) {
    // Brings the anchor to a whole unit: an offset of 50.3 has a snap of -0.3, which in a width of
    // 200 lowers the value by 0.0015.
    value += snap / size;
    const float thousandths = value * 1000;
    // Tidies a value that is within 0.0001 of three decimals: 0.24996 becomes 0.25.
    if (std::abs(Round(thousandths) - thousandths) < 0.1f) value = Round(thousandths) * 0.001f;
    // Snapping and rounding may have carried the value past the other anchor.
    clamp();
  }
  offset += snap;
  write();

  // The edges stay where they were.
  const float pivot = Along(rect.pivot(), axis);
  Vector2 position = rect.anchoredPosition(), sizeDelta = rect.sizeDelta();
  // The position counts from a point between the anchors, placed by the pivot, so it makes up only
  // for that share. Moving the minimum by 50 with a pivot of 0.5 takes 25 off.
  Along(position, axis) -= offset * (isMax ? pivot : 1 - pivot);
  // Raising the minimum narrows the span between the anchors, and the size delta makes up for it
  // with +50; raising the maximum widens it and needs the opposite sign.
  Along(sizeDelta, axis) += isMax ? -offset : offset;
  rect.SetAnchoredPosition(position);
  rect.SetSizeDelta(sizeDelta);
}

}  // namespace zarn::Moxa
