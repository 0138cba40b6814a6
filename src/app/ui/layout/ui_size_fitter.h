#pragma once

#include "engine/core/list.h"
#include "engine/scene/component.h"
#include "engine/ui/layout/layout.h"

namespace zarn {
enum class KeyboardStatus;
class InputField;
}

namespace zarn::Moxa::UI {

// Gives its rectangle the size of what it holds, within bounds.
class UISizeFitter : public Component, public ILayoutElement, public ILayoutSelfController {
 public:
  enum class SizeCalcMethod : int32_t { PreferedSize = 0, ChildrenExtends = 1, ExtendBox = 2 };

  bool m_fitHorizontal = false;
  SizeCalcMethod WidthCalc = SizeCalcMethod::PreferedSize;
  float WidthAdd = 0;                       // for ExtendBox
  float m_maxWidth = 0, m_minWidth = 0;     // 0: no bound
  bool m_fitVertival = false;
  SizeCalcMethod HeightCalc = SizeCalcMethod::PreferedSize;
  float HeightAdd = 0;
  float m_maxHeight = 0, m_minHeight = 0;
  bool UpdateEveryFrame = false;

  PROPERTY float maxWidth() const { return m_maxWidth; }
  void SetMaxWidth(float width) { m_maxWidth = width; }
  PROPERTY float minWidth() const { return m_minWidth; }
  void SetMinWidth(float width) { m_minWidth = width; }
  PROPERTY float maxHeight() const { return m_maxHeight; }
  void SetMaxHeight(float height) { m_maxHeight = height; }
  PROPERTY float minHeight() const { return m_minHeight; }
  void SetMinHeight(float height) { m_minHeight = height; }
  PROPERTY float PreferredWidth() const { return m_preferredWidth; }
  PROPERTY float PreferredHeight() const { return m_preferredHeight; }

  void SetDirty();
  void ForceSetDirty() { SetDirty(); }

  HIDDEN void CalculateLayoutInputHorizontal() override;
  HIDDEN void CalculateLayoutInputVertical() override;
  HIDDEN float MinSize(int axis) const override { return axis == 0 ? m_minWidth : m_minHeight; }
  HIDDEN float PreferredSize(int) const override { return 0; }
  HIDDEN float FlexibleSize(int) const override { return 0; }
  HIDDEN void SetLayoutHorizontal() override {}  // the size is set while sizes are asked for, so that those above see it
  HIDDEN void SetLayoutVertical() override {}
  HIDDEN void OnEnable() override { SetDirty(); }
  HIDDEN void OnDisable() override;
  HIDDEN void OnSizeChanged() override { SetDirty(); }

 private:
  void Update() override;
  float Fit(int axis, SizeCalcMethod method, float add, float most, float least);

  float m_preferredWidth = 0, m_preferredHeight = 0;
};

// Scales others by the size of its rectangle, between scales that were designed for some resolutions.
class UISetScale : public Component {
 public:
  struct ScaleInfo {
    int32_t x = 0, y = 0;  // the resolution
    Vector3 scale{1, 1, 1};
  };
  List<ScaleInfo> m_designScale;  // at least two
  List<Ptr<Transform>> m_applyToList;

  HIDDEN void OnEnable() override { OnSizeChanged(); }
  HIDDEN void OnSizeChanged() override;

 private:
  bool isSorted = false;
};

// Each child stands at a part of this rectangle's width and height.
class UISetChildPositionByRatio : public Component {
 public:
  List<Vector2> m_childrenPositionRatio;

  void Refresh();
  HIDDEN void OnEnable() override { Refresh(); }
  HIDDEN void OnSizeChanged() override { Refresh(); }
};

// Lifts the target so far that the keyboard on the screen doesn't hide the field beside this.
class UISetPositionByKeyboardHeight : public Component {
 public:
  Ptr<Transform> m_target;
  float m_offset = 0;

  HIDDEN void Awake() override;
  HIDDEN void OnDestroy() override;

 private:
  void LateUpdate() override;
  void OnStatusChanged(KeyboardStatus status);

  Vector3 m_targetLocalPosition;
  Ptr<InputField> m_inputField;
  bool isKeyboardVisible = false;
};

}  // namespace zarn::Moxa::UI
