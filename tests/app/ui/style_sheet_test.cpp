/*
 * Tests how text styles are chosen from tiers by the player's settings and by whether the mobile
 * UI is on, and how sizes are chosen by the estimated screen size. Style sheets hold their title
 * as the text of a style, so looking a style up tells which sheet it came from.
 */
#include "app/ui/window/ui_style_sheet.h"

#include <gtest/gtest.h>

#include "engine/bench.h"
#include "engine/gfx/screen.h"
#include "framework/native/criteria.h"
#include "host/settings/settings_manager.h"

namespace zarn {
namespace {

using namespace Moxa::UI;

Ref<TextStyleSheet> Sheet(const std::string& title) {
  const auto sheet = MakeRef<TextStyleSheet>();
  sheet->styles = {{"Normal", "<" + title + ">"}, {"Title", title}};
  return sheet;
}

class StyleSheets : public testing::Test {
 protected:
  StyleSheets() {
    texts->defaultStyleSheet = Sheet("plain");
    TextSettings::SetCurrent(texts);
    Moxa::Criteria::UseMobileUI = false;
  }
  // These values are static, so they are put back for later tests while the members still exist.
  ~StyleSheets() override {
    TextSettings::SetCurrent(nullptr);
    UIStyleSheet::EstimatedScreenSize = 0;
    Moxa::Criteria::UseMobileUI = true;
  }
  std::string Shown(const char* style) const { return texts->defaultStyleSheet->Find(style)->openingDefinition; }

  Bench bench;
  const Ref<TextSettings> texts = MakeRef<TextSettings>();
  const Ptr<SettingsManager> settings = GameObject::Create("Settings")->AddComponent<SettingsManager>();
  const Ptr<UIStyleSheet> styles = GameObject::Create("Styles")->AddComponent<UIStyleSheet>();
};

TEST_F(StyleSheets, ShowTheTierThatThePlayerChose) {
  styles->m_styleSheetList = {Sheet("small"), nullptr, Sheet("large")};
  styles->m_mobileDefaultStyle = Sheet("phone");
  styles->m_mobileSLModeDefaultIdx = 1;
  styles->Init();
  EXPECT_EQ(bench.TakeErrors(), "Invalid style sheet encountered!\n");
  EXPECT_EQ(styles->GetStyleNames(), List<std::string>{"Title"});
  // The empty entry is reported and left out, so "large" moves up to tier 1, which is also the
  // default.
  EXPECT_EQ(styles->GetStyleTiers("Title").Count(), 2);
  EXPECT_EQ(Shown("Title"), "large");
  EXPECT_EQ(settings->MiscSettings->styleSettings["Title"], 1);
  settings->MiscSettings->SetStyleTier("Title", 0);
  styles->LoadStyleSettings();
  EXPECT_EQ(Shown("Title"), "small");
  settings->MiscSettings->SetStyleTier("Title", 7);
  styles->LoadStyleSettings();
  EXPECT_EQ(Shown("Title"), "small") << "there is no such tier";
  // The mobile sheet is used whatever tier is stored, here still 7. It changes Title alone.
  Moxa::Criteria::UseMobileUI = true;
  styles->LoadStyleSettings();
  EXPECT_EQ(Shown("Title"), "phone");
  EXPECT_EQ(Shown("Normal"), "<plain>");
  EXPECT_EQ(texts->defaultStyleSheet->styles[1].openingDefinition, "plain") << "its own data stays";
}

TEST_F(StyleSheets, ChooseSizesByTheScreen) {
  List<ScaleTireConfig> scales{{7, 1.2f}, {5, 1}};
  List<FontSizeTireConfig> fonts{{7, 30}, {5, 24}};
  const struct {
    float inches, scale, font;
  } cases[] = {{0, 1, 1}, {4, 1, 24}, {5.5f, 1.2f, 30}, {20, 1, 0}};
  // The smallest limit that isn't below the screen size decides, so 5.5 takes the entry for 7.
  // Above all limits the scale is 1 and the font size 0, and a size of 0 gives 1 for both.
  for (const auto& c : cases) {
    UIStyleSheet::EstimatedScreenSize = c.inches;
    EXPECT_EQ(UIStyleSheet::GetScale(scales), c.scale) << c.inches;
    EXPECT_EQ(UIStyleSheet::GetFontSize(fonts), c.font) << c.inches;
  }
  Screen::Display display;
  display.width = 1600;
  display.height = 900;
  display.dpi = 240;
  Screen::SetDisplay(display);
  styles->Init();
  // This isn't the diagonal, which would be about 7.6; it matches the root of 1600 * 900, which is
  // 1200, over 240.
  EXPECT_FLOAT_EQ(UIStyleSheet::EstimatedScreenSize, 5);
  Screen::SetDisplay({});
}

}  // namespace
}  // namespace zarn
