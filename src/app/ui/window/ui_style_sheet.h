#pragma once

#include <string>

#include "engine/core/list.h"
#include "engine/core/ordered_map.h"
#include "engine/scene/component.h"
#include "engine/text/text_style.h"

namespace zarn::Moxa::UI {

// What holds up to a size of the screen, in inches.
struct ScaleTireConfig {
  float screenLengthUpperbound = 0;
  float scale = 1;
};
struct FontSizeTireConfig {
  float screenLengthUpperbound = 0;
  float fontSize = 0;
};

// Text styles in several sizes, among which the player chooses, and sizes that depend on the screen.
class UIStyleSheet : public Component {
 public:
  List<Ref<TextStyleSheet>> m_styleSheetList;  // the k-th one with a style holds its tier k
  Ref<TextStyleSheet> m_mobileDefaultStyle;
  int32_t m_mobileSLModeDefaultIdx = 0;        // the tier of styles for which nothing was chosen
  List<ScaleTireConfig> m_scaleTierConfigs;
  static inline float EstimatedScreenSize = 0;  // in inches; 0 while it isn't known

  HIDDEN void Init();
  void LoadStyleSettings();  // applies what the player chose
  void ApplyStyle(const TextStyle& style);
  List<std::string> GetStyleNames() const;
  List<TextStyle> GetStyleTiers(const std::string& styleName) const;  // empty for a style without tiers
  PROPERTY const List<ScaleTireConfig>& ScaleTierConfigs() const { return m_scaleTierConfigs; }

  // Of the first tier that the screen fits into. These sort the list.
  static float GetScale(List<ScaleTireConfig>& tiers);
  static float GetFontSize(List<FontSizeTireConfig>& tiers);  // 0: none fits

 private:
  void EstimateScreenSize();
  void CollectTiers();

  OrderedMap<std::string, List<TextStyle>> m_styleTiersDict;
  List<TextStyle> m_currentStyleList;
};

}  // namespace zarn::Moxa::UI
