/*
 * Adapts rectangles and texts to the screen, the platform and the font size that the player has
 * chosen. Each component first records the original value and derives the new one from it, so the
 * order of recording and changing matters. The components don't depend on one another, except that
 * a DpiAdapter leaves the work to one above it. The font adapter picks a configuration by language
 * and then interpolates or steps between sizes.
 */
#include "app/ui/layout/device_adapters.h"

#include <algorithm>

#include "app/ui/binding/ui_utility.h"
#include "app/ui/window/ui_manager.h"
#include "engine/ui/graphics/label.h"
#include "engine/ui/layout/grid_layout_group.h"
#include "framework/debug/log_tool.h"
#include "framework/native/criteria.h"

namespace zarn {

using Moxa::Criteria;
using Moxa::UI::UIManager;
using Moxa::UI::UIStyleSheet;
using Moxa::UI::UIUtility;

// ---- By the size of the screen

void DpiAdapter::Awake() {
  m_rect = RectOf(*this);
  m_text = GetComponent<Label>();
  const Ptr<Transform> parent = transform().parent();
  // The search starts at the parent, so that this component can't find itself. A scale on an
  // ancestor already reaches this object, and a second one would multiply with it.
  m_parentAdapted = parent && parent->GetComponentInParent<DpiAdapter>(true);
  if (m_parentAdapted) return;
  ScaleAdapt();
  FontAdapt();
}

void DpiAdapter::ScaleAdapt() {
  if (!m_rect || !m_isScaleAdapter) return;
  const auto windows = m_scaleFollowStyleSheet ? UIManager::Instance() : nullptr;
  const Ptr<UIStyleSheet> sheet = windows ? windows->StyleSheet() : nullptr;
  // Each call takes the current scale as the original. With a factor of 1.5, a second call would
  // turn 3 into 4.5 and make OnDestroy return to 3 instead of 2.
  m_originScale = m_rect->localScale();
  m_rect->SetLocalScale(m_originScale * UIStyleSheet::GetScale(sheet ? sheet->m_scaleTierConfigs : m_scaleTierConfigs));
}

void DpiAdapter::FontAdapt() {
  if (!m_text || !m_isFontAdapter) return;
  m_originFontSize = m_text->fontSize();
  const float size = UIStyleSheet::GetFontSize(m_fontTierConfigs);
  // A size of 0 or less leaves the text as it is.
  if (size > 0) m_text->SetFontSize(size);
}

// Only ScaleAdapt and FontAdapt record the values restored here, so the two flags must still stand
// as they did when those ran.
void DpiAdapter::OnDestroy() {
  if (m_parentAdapted) return;
  if (m_rect && m_isScaleAdapter) m_rect->SetLocalScale(m_originScale);
  if (m_text && m_isFontAdapter) m_text->SetFontSize(m_originFontSize);
}

// ---- By the platform

void SinglePlatformScaleSwitcher::RecordOriginSize() {
  // Without a target nothing is recorded, and a later call tries again.
  if (m_recorded || !m_target) return;
  m_originScale = m_target->localScale();
  m_recorded = true;
}

void SinglePlatformScaleSwitcher::Refresh() {
  if (Criteria::UseMobileUI) SwitchToMobileSize();
  else SwitchToStandaloneSize();
}

void SinglePlatformScaleSwitcher::SwitchToOriginScale() {
  if (m_recorded) Scale(1);
}

// Multiplies the recorded scale and not the current one, so switching back and forth doesn't add
// up: from 2, factors of 1.5 and then 1 give 3 and then 2.
void SinglePlatformScaleSwitcher::Scale(float factor) {
  RecordOriginSize();
  if (m_target) m_target->SetLocalScale(m_originScale * factor);
}

void PlatformScaleSwitcher::Start() {
  // All are recorded before any is scaled. If two entries share a target, the second would
  // otherwise record what the first has made of it.
  for (const auto& switcher : m_switcherList) switcher->RecordOriginSize();
  RefreshAll();
}
void PlatformScaleSwitcher::RefreshAll() {
  for (const auto& switcher : m_switcherList) switcher->Refresh();
}
void PlatformScaleSwitcher::SwitchToMobileSize() {
  for (const auto& switcher : m_switcherList) switcher->SwitchToMobileSize();
}
void PlatformScaleSwitcher::SwitchToStandaloneSize() {
  for (const auto& switcher : m_switcherList) switcher->SwitchToStandaloneSize();
}
void PlatformScaleSwitcher::SwitchToOriginScale() {
  for (const auto& switcher : m_switcherList) switcher->SwitchToOriginScale();
}

void UIAutoToggle::Start() {
  // Runs once and can only switch off, so a later change of UseMobileUI has no effect here. A
  // Standalone object under the mobile UI compares false with true and goes off.
  if ((targetType == UIType::Mobile) != Criteria::UseMobileUI) gameObject().SetActive(false);
}

// ---- By the size of texts

void RectTransformAdapter::Awake() {
  m_rectTransform = RectOf(*this);
  if (!m_rectTransform) return;
  m_originalSize = m_rectTransform->rect().size();
  if (!m_isLayoutGroup) return;
  m_gridLayoutGroup = GetComponent<GridLayoutGroup>();
  // For a grid the original is the size of a cell, as that is what SetRectSize changes and
  // OnDisable restores.
  m_originalSize = m_gridLayoutGroup ? m_gridLayoutGroup->cellSize() : Vector2();
  if (!m_gridLayoutGroup)
    Moxa::Debug::LogTool::LogError("RectTransformAdapter", "can't find grid layout group in " + name());
}

void RectTransformAdapter::SetRectSize(float width, float height) {
  if (m_isLayoutGroup) {
    if (m_gridLayoutGroup) m_gridLayoutGroup->SetCellSize({width, height});
  } else if (m_rectTransform) {
    m_rectTransform->SetSize(0, width);
    m_rectTransform->SetSize(1, height);
  }
}

bool RectTransformAdapter::GetCurScaleAndLanguage(float& scale, std::string& language) const {
  scale = 0;
  language = UIUtility::CurLanguage();
  return !language.empty() && UIUtility::TryGetCurFontScale(m_textStyle, scale);
}

// Returns false when the language, the scale or a configuration can't be found. A scale below 1
// counts as handled and changes nothing.
bool RectTransformAdapter::UpdateRectByFont() {
  float scale;
  std::string language;
  if (!m_rectTransform || !GetCurScaleAndLanguage(scale, language)) return false;
  if (scale < 1) return true;
  const auto find = [this](const std::string& name) {
    return std::ranges::find(m_adapterConfigs, name, &LanguageAdapterConfig::Language);
  };
  auto config = find(language);
  if (config == m_adapterConfigs.end()) config = find("default");
  if (config == m_adapterConfigs.end()) return false;
  return config->IsLinear ? LinearRectAdapt(*config, scale) : SwitchScaleRectAdapt(*config, scale);
}

// Uses just the last pair, whose FontScale must be above 1 because FontScale - 1 is the divisor.
// From 100 by 40 to a last pair of 2 and 160 by 60, a scale of 1.5 is half the way: 130 by 50.
// Larger scales than the last stay at its size.
bool RectTransformAdapter::LinearRectAdapt(const LanguageAdapterConfig& config, float scale) {
  if (config.FontScaleShifts.empty() || config.FontScaleShifts.back().FontScale <= 1) return false;
  const FontRectPair& last = config.FontScaleShifts.back();
  const float way = std::clamp((scale - 1) / (last.FontScale - 1), 0.0f, 1.0f);
  const Vector2 size = m_originalSize + (last.RectSize - m_originalSize) * way;
  SetRectSize(size.x, size.y);
  return true;
}

// These stand in ascending order.
bool RectTransformAdapter::SwitchScaleRectAdapt(const LanguageAdapterConfig& config, float scale) {
  const List<FontRectPair>& steps = config.FontScaleShifts;
  if (steps.empty()) return false;
  // Takes the first step that is not smaller than the scale, so the room is never chosen for a
  // smaller text. With steps 1, 1.25 and 1.5, a scale of 1.3 takes 1.5, and a scale of 2 falls
  // back to the last.
  const auto found = std::ranges::lower_bound(steps, scale, {}, &FontRectPair::FontScale);
  const Vector2 size = (found != steps.end() ? *found : steps.back()).RectSize;
  SetRectSize(size.x, size.y);
  return true;
}

}  // namespace zarn
