#pragma once

#include "engine/core/list.h"
#include "engine/core/routine.h"
#include "engine/scene/component.h"
#include "engine/ui/layout/layout.h"

namespace zarn {
class GridLayoutGroup;
class MeshText;
}

// Components that take their size from what is in them.
namespace zarn::Moxa::UI {

class DynamicGrid;

enum class SizeCalc : int32_t { Add = 0, Max = 1, Min = 2 };

// Prefers a size that its monitored rectangles want together.
class DynamicContainer : public Component, public ILayoutElement, public ILayoutController {
 public:
  List<Ptr<RectTransform>> widthMonitoreds;
  float widthPadding = 40;
  SizeCalc widthCalc = SizeCalc::Add;
  float initialWidth = 0;  // the least
  List<Ptr<RectTransform>> heightMonitoreds;
  float heightPadding = 40;
  SizeCalc heightCalc = SizeCalc::Add;
  float initialHeight = 0;
  bool constrainHeight = false;
  float maxHeight = 0;
  bool controlHeight = true;
  UNSAVED Ptr<DynamicGrid> dynamicGrid;  // the nearest one, which is told of changes

  PROPERTY float Width() const { return m_preferWidth; }
  void SetWidth(float width) { Store(m_preferWidth, width); }
  PROPERTY float Height() const { return m_preferHeight; }
  void SetHeight(float height) { Store(m_preferHeight, height); }

  HIDDEN void Awake() override;
  HIDDEN void CalculateLayoutInputHorizontal() override;
  HIDDEN void CalculateLayoutInputVertical() override;
  HIDDEN float MinSize(int) const override { return 0; }
  HIDDEN float PreferredSize(int axis) const override;
  HIDDEN void SetLayoutHorizontal() override;
  HIDDEN void SetLayoutVertical() override;

 private:
  void Store(float& field, float value);

  float m_preferWidth = 0, m_preferHeight = 0;
};

// Grows the cells of a grid until its largest child fits. They never shrink.
class DynamicGrid : public Component, public ILayoutController {
 public:
  Ptr<GridLayoutGroup> grid;
  Vector2 init;            // the least
  UNSAVED Vector2 prefer;  // as last computed

  void SetDirty();  // once for all changes of a frame

  HIDDEN void Awake() override;
  HIDDEN void OnDisable() override;
  HIDDEN void SetLayoutHorizontal() override { Grow(0); }
  HIDDEN void SetLayoutVertical() override { Grow(1); }

 private:
  Routine Rebuild();
  void Grow(int axis);

  bool layoutDirty = false;
};

// A badge as wide as its text, up to a width at which the text shrinks instead.
class DynamicWidth : public Component, public ILayoutElement, public ILayoutController {
 public:
  float maxWidth = 0, initialWidth = 0;
  float padding = 0;  // not used: the margin is always the same

  HIDDEN void Awake() override;
  HIDDEN void CalculateLayoutInputHorizontal() override;
  HIDDEN float MinSize(int) const override { return 0; }
  HIDDEN float PreferredSize(int axis) const override;
  HIDDEN void SetLayoutHorizontal() override;
  HIDDEN void SetLayoutVertical() override {}

 private:
  float m_preferWidth = 0;
  Ptr<MeshText> monitored;
};

// As large as its text wants, up to a size; the text shrinks when that is reached.
class DynamicAutosize : public Component, public ILayoutController {
 public:
  int32_t MaxWidth = 0, MaxHeight = 0;
  PROPERTY Ptr<MeshText> text();

  void SetDirty();
  HIDDEN void SetLayoutHorizontal() override { Fit(0, MaxWidth); }
  HIDDEN void SetLayoutVertical() override { Fit(1, MaxHeight); }
  HIDDEN void OnSizeChanged() override;

 private:
  void Fit(int axis, int32_t most);

  Ptr<MeshText> m_text;
};

// Lies around its children, which stay where they are on the screen.
class ContentSizeWrapper : public Component {
 public:
  void UpdateContentSize();
  HIDDEN void OnEnable() override { UpdateContentSize(); }
};

}  // namespace zarn::Moxa::UI
