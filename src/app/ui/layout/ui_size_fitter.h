#pragma once

#include "engine/scene/component.h"

namespace zarn::Moxa::UI {

// Gives its rectangle the size of what it holds, within bounds.
class UISizeFitter : public Component {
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

 private:
  float m_preferredWidth = 0, m_preferredHeight = 0;
};

}  // namespace zarn::Moxa::UI
