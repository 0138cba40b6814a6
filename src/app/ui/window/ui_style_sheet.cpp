/*
 * Sorts text styles into size tiers by style name and puts the tier chosen for each name into the
 * default style sheet. Init() measures the screen, gathers the tiers and applies the settings, in
 * that order. A tier's number is its place in the list gathered for its style, so the order of the
 * source sheets gives the saved numbers their meaning. The lookups for scales and font sizes share
 * the measured screen size but are otherwise independent of the styles.
 */
#include "app/ui/window/ui_style_sheet.h"

#include <algorithm>
#include <cmath>

#include "app/ui/window/ui_manager.h"
#include "engine/gfx/screen.h"
#include "engine/ui/graphics/mesh_text.h"
#include "framework/debug/log_tool.h"
#include "framework/native/criteria.h"
#include "host/settings/settings_manager.h"

namespace zarn::Moxa::UI {

namespace {

// The first tier that the screen fits into; null when it is larger than all. Sorts them.
template <class T> const T* FindTier(List<T>& tiers) {
  // Stable, so tiers with equal bounds keep their order in the list. After sorting, the first tier
  // that fits is also the tightest: with bounds 13 and 7, a 6 inch screen gets 7 and a 10 inch one
  // gets 13.
  const auto order = [](const T& a, const T& b) { return a.screenLengthUpperbound < b.screenLengthUpperbound; };
  std::ranges::stable_sort(tiers, order);
  const auto fits = [](const T& tier) { return tier.screenLengthUpperbound >= UIStyleSheet::EstimatedScreenSize; };
  const auto found = std::ranges::find_if(tiers, fits);
  return found == tiers.end() ? nullptr : &*found;
}

}  // namespace

void UIStyleSheet::Init() {
  EstimateScreenSize();
  CollectTiers();
  LoadStyleSettings();
}

// The mean of width and height, by which both grow.
void UIStyleSheet::EstimateScreenSize() {
  const Screen::Display& display = Screen::GetDisplay();
  // 1920 by 1080 gives 1440 pixels, which at 96 dpi makes 15 inches. The cast comes before the
  // product, so that is computed in double.
  const double pixels = std::sqrt(static_cast<double>(display.width) * display.height);
  EstimatedScreenSize = display.dpi > 0 ? static_cast<float>(pixels / static_cast<double>(display.dpi)) : 0;
}

void UIStyleSheet::CollectTiers() {
  // Without this a second Init() would append every style again and shift the meaning of the tier
  // numbers.
  m_styleTiersDict.clear();
  for (const Ref<TextStyleSheet>& sheet : m_styleSheetList) {
    if (!sheet) {
      Debug::LogTool::LogError("UI", "Invalid style sheet encountered!");
      continue;
    }
    for (const TextStyle& style : sheet->styles) {
      // "Normal" gets no tiers, so it is neither listed nor replaced through the settings.
      if (style.name != "Normal") m_styleTiersDict[style.name].push_back(style);
    }
  }
}

void UIStyleSheet::LoadStyleSettings() {
  const auto manager = SettingsManager::Instance();
  const auto settings = manager ? manager->MiscSettings : nullptr;
  bool isAnyNew = false;
  for (const auto& [name, tiers] : m_styleTiersDict) {
    // The mobile interface has one fixed sheet; saved choices are neither read nor filled in here.
    if (Criteria::UseMobileUI) {
      const TextStyle* style = m_mobileDefaultStyle ? m_mobileDefaultStyle->Find(name) : nullptr;
      if (style != nullptr) ApplyStyle(*style);
      continue;
    }
    if (!settings) continue;
    if (settings->styleSettings.Find(name) == nullptr) {
      settings->styleSettings[name] = m_mobileSLModeDefaultIdx;
      isAnyNew = true;
    }
    const int32_t tier = settings->styleSettings[name];
    // A saved number can lie beyond the tiers there are, such as 3 with only two sheets. The style
    // then stays as it is.
    if (tier >= 0 && tier < tiers.Count()) ApplyStyle(tiers[tier]);
  }
  // One save covers all the names added in the loop. The flag is only set when settings were
  // found, so manager is not null here.
  if (isAnyNew) manager->GameSettings->Save();
}

void UIStyleSheet::ApplyStyle(const TextStyle& style) {
  const Ref<TextStyleSheet> sheet = TextSettings::Current()->defaultStyleSheet;
  if (!sheet) return;
  // Filled only while empty, so replacements from earlier calls are still in the list when it is
  // handed over whole.
  if (m_currentStyleList.empty()) m_currentStyleList = sheet->styles;
  const auto old = std::ranges::find(m_currentStyleList, style.name, &TextStyle::name);
  // A style that the default sheet lacks is not added to it.
  if (old == m_currentStyleList.end()) return;
  *old = style;
  sheet->UseStyles(m_currentStyleList);
  const auto windows = UIManager::Instance();
  if (!windows || !windows->CanvasRoot()) return;
  for (const Ptr<MeshText>& text : windows->CanvasRoot()->GetComponentsInChildren<MeshText>()) text->SetLayoutDirty();
}

List<std::string> UIStyleSheet::GetStyleNames() const {
  List<std::string> names;
  for (const auto& [name, tiers] : m_styleTiersDict) names.push_back(name);
  return names;
}

List<TextStyle> UIStyleSheet::GetStyleTiers(const std::string& styleName) const {
  const List<TextStyle>* tiers = m_styleTiersDict.Find(styleName);
  return tiers == nullptr ? List<TextStyle>() : *tiers;
}

// A screen beyond all tiers needs no scale.
float UIStyleSheet::GetScale(List<ScaleTireConfig>& tiers) {
  // Written as a negation so that a NaN size ends here too.
  if (!(EstimatedScreenSize > 0) || tiers.empty()) return 1;
  const ScaleTireConfig* tier = FindTier(tiers);
  return tier == nullptr ? 1 : tier->scale;
}

float UIStyleSheet::GetFontSize(List<FontSizeTireConfig>& tiers) {
  if (!(EstimatedScreenSize > 0)) return 1;
  const FontSizeTireConfig* tier = FindTier(tiers);
  // An empty list also gives 0, since no tier is found in it.
  return tier == nullptr ? 0 : tier->fontSize;
}

}  // namespace zarn::Moxa::UI
