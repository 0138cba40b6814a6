#pragma once

#include <string>

#include "app/ui/window/ui_style_sheet.h"
#include "engine/core/list.h"
#include "engine/ui/rect_transform.h"

namespace zarn {

class GridLayoutGroup;
class Label;

// Scales its rectangle, or sets the size of its text, by the size of the screen. Below another one it does nothing.
class DpiAdapter : public Component {
 public:
  bool m_isScaleAdapter = false;
  bool m_scaleFollowStyleSheet = true;  // with the tiers of the style sheet, not its own
  List<Moxa::UI::ScaleTireConfig> m_scaleTierConfigs;
  bool m_isFontAdapter = false;
  List<Moxa::UI::FontSizeTireConfig> m_fontTierConfigs;

  void ScaleAdapt();
  void FontAdapt();

  HIDDEN void Awake() override;
  HIDDEN void OnDestroy() override;

 private:
  Ptr<RectTransform> m_rect;
  Vector3 m_originScale;
  Ptr<Label> m_text;
  float m_originFontSize = 0;
  bool m_parentAdapted = false;
};

class SinglePlatformScaleSwitcher : public Object {
 public:
  Ptr<RectTransform> m_target;
  float m_standaloneScaleMultiply = 1, m_mobileScaleMultiply = 1;

  void Init() { RecordOriginSize(); }
  void RecordOriginSize();  // once
  void Refresh();           // for the layout that is in use
  void SwitchToMobileSize() { Scale(m_mobileScaleMultiply); }
  void SwitchToStandaloneSize() { Scale(m_standaloneScaleMultiply); }
  void SwitchToOriginScale();

 private:
  void Scale(float factor);

  Vector3 m_originScale{-1, -1, -1};
  bool m_recorded = false;
};

// Scales rectangles by one factor on touch screens, and by another one on desktops.
class PlatformScaleSwitcher : public Component {
 public:
  List<Ref<SinglePlatformScaleSwitcher>> m_switcherList;

  void RefreshAll();
  void SwitchToMobileSize();
  void SwitchToStandaloneSize();
  void SwitchToOriginScale();

  HIDDEN void Start() override;
};

// Leaves its object switched on in one of both layouts only.
class UIAutoToggle : public Component {
 public:
  enum class UIType : int32_t { Mobile = 0, Standalone = 1 };
  UIType targetType = UIType::Mobile;

  HIDDEN void Start() override;
};

struct FontRectPair {
  float FontScale = 0;
  Vector2 RectSize;
};
struct LanguageAdapterConfig {
  bool foldout = true;   // for authors
  std::string Language;  // "default": for all that have none of their own
  bool IsLinear = false;
  List<FontRectPair> FontScaleShifts;
};

// Makes its rectangle, or the cells of its grid, larger when the player wants larger texts.
class RectTransformAdapter : public Component {
 public:
  List<LanguageAdapterConfig> m_adapterConfigs;
  std::string m_textStyle;  // whose size decides
  bool m_isLayoutGroup = true;
  Vector2 GizmoSize;  // for authors

  void OnFontChange() { UpdateRectByFont(); }
  bool UpdateRectByFont();
  void SetRectSize(float width, float height);
  bool GetCurScaleAndLanguage(float& scale, std::string& language) const;
  bool LinearRectAdapt(const LanguageAdapterConfig& config, float scale);
  bool SwitchScaleRectAdapt(const LanguageAdapterConfig& config, float scale);

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override { UpdateRectByFont(); }
  HIDDEN void OnDisable() override { SetRectSize(m_originalSize.x, m_originalSize.y); }

 private:
  Vector2 m_originalSize;
  Ptr<RectTransform> m_rectTransform;
  Ptr<GridLayoutGroup> m_gridLayoutGroup;
};

}  // namespace zarn
