#pragma once

#include "engine/core/list.h"
#include "engine/scene/component.h"
#include "engine/ui/layout/layout.h"

namespace zarn::Moxa::UI {

// Grows with its content, up to a limit.
class LayoutLimit : public Component, public ILayoutController {
 public:
  float maxHeight = 0;
  bool controlHeight = true;
  float maxWidth = 0;
  bool controlWidth = true;

  HIDDEN void SetLayoutHorizontal() override;
  HIDDEN void SetLayoutVertical() override;
};

// Never gets smaller in a layout group than its content asks for.
class LayoutPreferred : public Component, public ILayoutElement {
 public:
  bool width = false, height = false;

  HIDDEN float MinSize(int axis) const override;
};

// Lays out others at once whenever its rectangle changes its size.
class LayoutNotifier : public Component {
 public:
  List<Ptr<RectTransform>> listeners;

  HIDDEN void OnSizeChanged() override;
};

// Scaled and placed by how the screen's shape compares to that of the design.
class ScreenFitter : public Component {
 public:
  float RequireWidth = 2400, RequireHeight = 1080;
  Vector3 Point, BasePoint;  // its places in the world on an endlessly narrow screen, and on that of the design

  HIDDEN void OnEnable() override;
};

// Larger where the interface isn't that of phones.
class ModifyScaleInStandaloneUI : public Component {
 public:
  float ratio = 2;

  HIDDEN void Awake() override;
};

}  // namespace zarn::Moxa::UI
