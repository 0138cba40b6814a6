#pragma once

#include "engine/scene/component.h"
#include "engine/ui/layout/layout.h"

namespace zarn {

// Says how much room its object wants. Negative values say nothing.
class LayoutElement : public Component, public ILayoutElement, public ILayoutIgnorer {
 public:
  SAVED PROPERTY bool ignoreLayout() const { return isIgnoring; }  // a group above leaves the object alone
  void SetIgnoreLayout(bool ignore) { Write(isIgnoring, ignore); }
  SAVED PROPERTY float minWidth() const { return min.x; }
  void SetMinWidth(float width) { Write(min.x, width); }
  SAVED PROPERTY float minHeight() const { return min.y; }
  void SetMinHeight(float height) { Write(min.y, height); }
  SAVED PROPERTY float preferredWidth() const { return preferred.x; }
  void SetPreferredWidth(float width) { Write(preferred.x, width); }
  SAVED PROPERTY float preferredHeight() const { return preferred.y; }
  void SetPreferredHeight(float height) { Write(preferred.y, height); }
  SAVED PROPERTY float flexibleWidth() const { return flexible.x; }
  void SetFlexibleWidth(float width) { Write(flexible.x, width); }
  SAVED PROPERTY float flexibleHeight() const { return flexible.y; }
  void SetFlexibleHeight(float height) { Write(flexible.y, height); }
  // Above that of texts and images, so that these values count where they are given.
  SAVED PROPERTY int layoutPriority() const { return priority; }
  void SetLayoutPriority(int value) { Write(priority, value); }

  HIDDEN float MinSize(int axis) const override { return Along(min, axis); }
  HIDDEN float PreferredSize(int axis) const override { return Along(preferred, axis); }
  HIDDEN float FlexibleSize(int axis) const override { return Along(flexible, axis); }
  HIDDEN int LayoutPriority() const override { return priority; }
  HIDDEN bool IgnoresLayout() const override { return isIgnoring; }

  HIDDEN void OnEnable() override { MarkChanged(); }
  HIDDEN void OnDisable() override { MarkChanged(); }

 private:
  void MarkChanged() const;
  template <class T> void Write(T& field, T value) {
    if (field == value) return;
    field = value;
    MarkChanged();
  }

  Vector2 min{-1, -1}, preferred{-1, -1}, flexible{-1, -1};
  int priority = 1;
  bool isIgnoring = false;
};

// Gives its own object the size that the layout elements of the object prefer, on the axes that are on.
class ContentSizeFitter : public Component, public ILayoutSelfController {
 public:
  SAVED PROPERTY bool horizontalFit() const { return fitsWidth; }
  void SetHorizontalFit(bool fit);
  SAVED PROPERTY bool verticalFit() const { return fitsHeight; }
  void SetVerticalFit(bool fit);

  HIDDEN void SetLayoutHorizontal() override { Fit(0, fitsWidth); }
  HIDDEN void SetLayoutVertical() override { Fit(1, fitsHeight); }
  HIDDEN void OnEnable() override;

 private:
  void Fit(int axis, bool isOn);

  bool fitsWidth = false;
  bool fitsHeight = false;
};

}  // namespace zarn
