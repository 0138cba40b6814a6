/*
 * Limits what is seen to a rectangle by giving shaders matrices that lead from the world into the
 * visible part. Change() links an enabled mask to the one that the canvas setting held before.
 * Apply() then refreshes the mask, together with the active ones around it, at most once a frame,
 * and writes the result to a property sheet. Raycasts are tested separately, against the mask's
 * own rectangle.
 */
#include "engine/ui/graphics/mask.h"

#include <algorithm>

#include "engine/core/frame_time.h"
#include "engine/gfx/texture.h"
#include "engine/ui/canvas.h"

namespace zarn {

namespace {

const PropertyId masked = PropertyToID("_Masked");
const PropertyId maskPlace = PropertyToID("_MaskPlace");
const PropertyId maskTexture = PropertyToID("_MaskTexture");
const PropertyId maskTexturePlace = PropertyToID("_MaskTexturePlace");

// Leads from one rectangle to another.
Matrix4x4 Fit(const Rect& from, const Rect& to) {
  // From 10..30 to 0..1 this scales by 0.05 and shifts by -0.5. `from` needs a size above zero,
  // which Refresh() checks before both uses.
  const Vector2 scale(to.width / from.width, to.height / from.height);
  return Matrix4x4::Trs(to.min() - from.min() * scale, {}, {scale.x, scale.y, 1});
}

// The rectangle around another one that is seen from elsewhere.
Rect Moved(const Rect& rect, const Matrix4x4& way) {
  Bounds box(way.MultiplyPoint(rect.min()), {});
  // A rotation can make any corner the outermost, so two wouldn't be enough. For a tilted
  // rectangle the result is larger than the rectangle itself.
  for (const Vector2 corner : {rect.max(), Vector2(rect.x, rect.yMax()), Vector2(rect.xMax(), rect.y)}) {
    box.Encapsulate(way.MultiplyPoint(corner));
  }
  return {box.min().XY(), box.size().XY()};
}

Rect Common(const Rect& a, const Rect& b) {
  // Without an overlap the size gets negative: 0..10 and 15..20 give -5, which Refresh() treats as
  // empty.
  const Vector2 low(std::max(a.x, b.x), std::max(a.y, b.y));
  return {low, {std::min(a.xMax(), b.xMax()) - low.x, std::min(a.yMax(), b.yMax()) - low.y}};
}

}  // namespace

Rect RectMask::OwnRect() const {
  const Ptr<RectTransform> transform = RectOf(*this);
  if (!transform) return {};
  const Rect rect = transform->rect();
  return {rect.x + insets.x, rect.y + insets.y, rect.width - insets.x - insets.z, rect.height - insets.y - insets.w};
}

void RectMask::Refresh() {
  if (refreshedIn == FrameTime::frameCount) return;
  refreshedIn = FrameTime::frameCount;
  const Matrix4x4 toLocal = transform().worldToLocalMatrix();
  const Rect own = OwnRect();
  seen = own;
  texture = own.width > 0 && own.height > 0 ? ShapeTexture() : nullptr;
  if (texture) texturePlace = Fit(own, ShapePart()) * toLocal;
  if (outer && outer->isActiveAndEnabled()) {
    outer->Refresh();
    seen = Common(own, Moved(outer->seen, toLocal * outer->transform().localToWorldMatrix()));
    // Only one texture is passed on, and the mask's own comes first. The outer matrix starts in
    // world space, so it holds here unchanged.
    if (!texture) {
      texture = outer->texture;
      texturePlace = outer->texturePlace;
    }
  }
  const bool isEmpty = seen.width <= 0 || seen.height <= 0;
  // The scale of zero sends every point to -1, -1, outside 0..1.
  place = isEmpty ? Matrix4x4::Trs({-1, -1, 0}, {}, {}) : Fit(seen, {0, 0, 1, 1}) * toLocal;  // all of it is outside
}

void RectMask::Apply(const Ptr<RectMask>& mask, PropertySheet& properties) {
  if (!mask) {
    // `_Masked` is set whenever the others are, so without it there is nothing to remove.
    if (properties.FindOwn(masked) == nullptr) return;
    for (PropertyId id : {masked, maskPlace, maskTexture, maskTexturePlace}) properties.Remove(id);
    return;
  }
  mask->Refresh();
  properties.SetFloat(masked, 1);
  properties.SetMatrix(maskPlace, mask->place);
  if (mask->texture) {
    properties.SetTexture(maskTexture, mask->texture);
    properties.SetMatrix(maskTexturePlace, mask->texturePlace);
  } else {
    properties.Remove(maskTexture);
    properties.Remove(maskTexturePlace);
  }
}

bool RectMask::IsRaycastLocationValid(Vector2 screenPoint, Ptr<Camera> camera) const {
  const Ptr<RectTransform> rect = RectOf(*this);
  const std::optional<Vector2> point = rect ? rect->ScreenToLocal(screenPoint, camera) : std::nullopt;
  if (!point) return false;
  const Rect own = OwnRect();
  return point->x >= own.x && point->y >= own.y && point->x < own.xMax() && point->y < own.yMax();
}

void RectMask::Change(CanvasSetting& setting) {
  if (!enabled()) return;
  // The former mask must be read before it is replaced, or the chain is lost.
  outer = setting.mask;
  setting.mask = this;
}

void RectMask::OnEnable() { Canvas::MarkChanged(*this); }
void RectMask::OnDisable() { Canvas::MarkChanged(*this); }

}  // namespace zarn
