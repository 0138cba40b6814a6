#pragma once

#include "engine/ui/layout/layout.h"

namespace zarn::Moxa::UI {

// Scales a background until it covers its parent, whatever shape that has.
class BackgroundUIAdapter : public Component, public ILayoutSelfController {
 public:
  SAVED PROPERTY float aspectRatio() const { return m_AspectRatio; }  // width for a height of 1
  void SetAspectRatio(float ratio);
  PROPERTY Ptr<RectTransform> rectTransform() const { return RectOf(*this); }
  PROPERTY bool DoesParentExists() const { return m_DoesParentExist; }
  void SetDirty() { Apply(); }
  void AutoAspectRatio();  // that of its own rectangle

  HIDDEN void OnEnable() override { OnParentChanged(); }
  HIDDEN void Start() override;
  HIDDEN void OnDisable() override;
  HIDDEN void OnParentChanged() override;
  HIDDEN void OnSizeChanged() override { Apply(); }
  HIDDEN void SetLayoutHorizontal() override { Apply(); }
  HIDDEN void SetLayoutVertical() override { Apply(); }

 private:
  void Update() override;
  void Apply();
  bool IsValid() const;  // the topmost canvas can't be scaled

  float m_AspectRatio = 1;
  Vector2 coveredSize;  // of the parent
  bool m_DelayedSetDirty = false, m_DoesParentExist = false;
};

}  // namespace zarn::Moxa::UI
