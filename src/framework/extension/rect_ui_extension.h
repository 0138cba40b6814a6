#pragma once

#include <string>

#include "engine/ui/graphics/graphic.h"

namespace zarn::Moxa {

// Short forms for what stands on a canvas.
struct RectUIExtension {
  EXTENSION static void SetHTMLColor(Graphic& graphic, const std::string& text);  // white when it is no colour
  EXTENSION static void SetColor32(Graphic& graphic, uint32_t val);  // red, green, blue, alpha, from the highest byte
  EXTENSION static void SetRGBKeepA(Graphic& graphic, Color color) { graphic.SetColor(color.WithAlpha(graphic.color().a)); }
  EXTENSION static void SetAlpha(Graphic& graphic, float alpha) { graphic.SetColor(graphic.color().WithAlpha(alpha)); }
  // Of everything in and below it, also of what is switched off.
  EXTENSION static void SetChildrenColor(RectTransform& self, const std::string& text);
  EXTENSION static void SetChildrenColor(RectTransform& self, Color color);
  EXTENSION static void SetChildrenMaterial(RectTransform& self, Ref<Material> material);

  EXTENSION static void CopySizeAndPos(RectTransform& self, const RectTransform& target);
  EXTENSION static List<Vector3> GetWorldCornersEx(RectTransform& self) { return self.GetWorldCorners(); }
  EXTENSION static void SetSizeDeltaX(RectTransform& self, float x) { self.SetSizeDelta({x, self.sizeDelta().y}); }
  EXTENSION static void SetSizeDeltaY(RectTransform& self, float y) { self.SetSizeDelta({self.sizeDelta().x, y}); }
  EXTENSION static void SetSizeDelta(RectTransform& self, float x, float y) { self.SetSizeDelta({x, y}); }
  EXTENSION static void SetAnchoredPosX(RectTransform& self, float x) {
    self.SetAnchoredPosition({x, self.anchoredPosition().y});
  }
  EXTENSION static void SetAnchoredPosY(RectTransform& self, float y) {
    self.SetAnchoredPosition({self.anchoredPosition().x, y});
  }
  EXTENSION static void SetAnchoredPos(RectTransform& self, float x, float y) { self.SetAnchoredPosition({x, y}); }
  EXTENSION static void SetWidth(RectTransform& self, float width) { self.SetSize(0, width); }
  EXTENSION static void SetHeight(RectTransform& self, float height) { self.SetSize(1, height); }
  // How far each edge stays away from the anchors.
  EXTENSION static void SetLeft(RectTransform& self, float left) { self.SetOffsetMin({left, self.offsetMin().y}); }
  EXTENSION static void SetRight(RectTransform& self, float right) { self.SetOffsetMax({-right, self.offsetMax().y}); }
  EXTENSION static void SetBottom(RectTransform& self, float bottom) { self.SetOffsetMin({self.offsetMin().x, bottom}); }
  EXTENSION static void SetTop(RectTransform& self, float top) { self.SetOffsetMax({self.offsetMax().x, -top}); }
  EXTENSION static void SetMargin(RectTransform& self, float left, float right, float top, float bottom);
  EXTENSION static void SetAnchorMaxX(RectTransform& self, float x) { self.SetAnchorMax({x, self.anchorMax().y}); }
  EXTENSION static void SetAnchorMinX(RectTransform& self, float x) { self.SetAnchorMin({x, self.anchorMin().y}); }

  // These leave the rectangle where it is on the screen. Axis 0 is horizontal, 1 vertical; any other is an
  // IndexError.
  EXTENSION static void SetPivot(RectTransform& self, Vector2 pivot);  // while its anchors are one point
  EXTENSION static void SetPivotX(RectTransform& self, float x) { SetPivot(self, {x, self.pivot().y}); }
  EXTENSION static void SetPivotY(RectTransform& self, float y) { SetPivot(self, {self.pivot().x, y}); }
  EXTENSION static void SetPivotSmart(RectTransform& self, float value, int32_t axis, bool smart = true,
                                      bool parentSpace = false);
  EXTENSION static void SetAnchorMinSmart(RectTransform& self, Vector2 value);
  EXTENSION static void SetAnchorMaxSmart(RectTransform& self, Vector2 value);
  // Without `enforceExactValue`, the anchor moves by whole pixels where the canvas has such.
  EXTENSION static void SetAnchorSmart(RectTransform& rect, float value, int32_t axis, bool isMax, bool smart = true,
                                       bool enforceExactValue = true, bool enforceMinNoLargerThanMax = false);

  EXTENSION static void SetRotation(Transform& self, float x, float y, float z) {
    self.SetRotation(Quaternion::Euler({x, y, z}));
  }
  EXTENSION static void SetLocalRotation(Transform& self, float x, float y, float z) {
    self.SetLocalRotation(Quaternion::Euler({x, y, z}));
  }
  EXTENSION static void SetPosition(Transform& self, float x, float y, float z) { self.SetPosition({x, y, z}); }
};

}  // namespace zarn::Moxa
