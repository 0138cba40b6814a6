// The quality record of the pipeline's asset.
#include <algorithm>

#include "app/render/pipeline/render_manager.h"
#include "app/render/pipeline/zarn_render_asset.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/core/number.h"
#include "engine/core/text.h"
#include "engine/gfx/graphics.h"
#include "engine/gfx/screen.h"

namespace zarn {

namespace {

using Settings = ZarnRenderAsset::Settings;
using RefreshRate = ZarnRenderAsset::RefreshRate;

// A program that doesn't draw misses nothing.
bool CanDrawFourTargets() {
  Graphics* graphics = Graphics::Current();
  return graphics == nullptr || graphics->GetDevice().Info().maxTargets >= 4;
}

// A denominator of 0 counts as 1, so such a rate doesn't divide by zero.
double ToHertz(RefreshRate rate) { return static_cast<double>(rate.numerator) / std::max(rate.denominator, 1); }

ResolutionSize SystemSize() {
  const Screen::Display& display = Screen::GetDisplay();
  return {display.width, display.height};
}

}  // namespace

// Fits the settings to this device and then hands them on. The lighting goes through its own
// setter, which drops it to None where four targets can't be drawn. ReadDisplay appends to
// Resolutions without clearing it, so it runs only while the list is empty; otherwise each size
// would be listed again. The manager comes last, when the fields are settled.
void Settings::Init(Ptr<ZarnRenderAsset> renderAsset) {
  SetMRTLighting(m_MRTLighting);
  if (Resolutions.empty() && renderAsset) ReadDisplay(*renderAsset);
  ScreenResolution = SystemSize();
  if (ActorBilinear) Shader::EnableKeyword("ENABLEACTORSMOOTH");
  else Shader::DisableKeyword("ENABLEACTORSMOOTH");
  ApplyVsyncAndFrameRate();
  if (const auto manager = RenderManager::Instance()) manager->ApplySettings(Ref<Settings>(this));
}

void Settings::ReadDisplay(const ZarnRenderAsset& renderAsset) {
  const zarn::Resolution present = Screen::currentResolution();
  MaxRenderSize = {present.width, present.height};
  AvaliableRefreshRates.clear();
  for (const zarn::Resolution& mode : Screen::resolutions()) {
    // Only widths are compared: beside a present 1920x1080, a mode of 1920x1200 changes nothing.
    if (mode.width > MaxRenderSize.width) MaxRenderSize = {mode.width, mode.height};
    const RefreshRate rate{mode.refreshRate, 1};
    if (std::find(AvaliableRefreshRates.begin(), AvaliableRefreshRates.end(), rate) == AvaliableRefreshRates.end()) {
      AvaliableRefreshRates.push_back(rate);
    }
  }
  // Slowest first, since MaxRefreshRate takes the last one.
  std::sort(AvaliableRefreshRates.begin(), AvaliableRefreshRates.end(),
            [](RefreshRate a, RefreshRate b) { return ToHertz(a) < ToHertz(b); });
  // Too wide a size shrinks in its own shape: 3840x2160 with a limit of 1920 gives 0.5625 * 1920 =
  // 1080 lines.
  if (MaxRenderSize.width > renderAsset.MaxScreenWidth) {
    const float shape = static_cast<float>(MaxRenderSize.height) / static_cast<float>(MaxRenderSize.width);
    MaxRenderSize = {renderAsset.MaxScreenWidth,
                     TruncToInt32(static_cast<double>(shape * static_cast<float>(renderAsset.MaxScreenWidth)))};
  }
  std::vector<std::string> names;
  // Sizes keep the order of the tiers, because a resolution level is an index into this list. A
  // tier of 0.5 makes 960x540 of 1920x1080.
  for (const float scale : renderAsset.ResolutionTiers) {
    const auto scaled = [scale](int32_t size) { return Floor(static_cast<double>(scale * static_cast<float>(size))); };
    Resolutions.push_back({scaled(MaxRenderSize.width), scaled(MaxRenderSize.height)});
    names.push_back(Resolutions.back().ToString());
  }
  Log(LogLevel::Info, "Render", "Current Device Resolution list: " + Join(names, "\n"));
}

void Settings::ApplyVsyncAndFrameRate() {
  VSync = false;
  Screen::vSyncCount = 0;
  constexpr int frameRates[] = {31, 75, 145};
  // Level 1 asks for 75; a level outside 0 to 2 leaves the rate as it was.
  if (TargetFpsLevel >= 0 && TargetFpsLevel < 3) Screen::targetFrameRate = frameRates[TargetFpsLevel];
}

int32_t Settings::ResolutionLevel() const {
  if (Resolutions.empty()) return std::max(m_resolutionLevel, 0);
  // The stored level itself stays: 5 among three sizes reads as 2.
  return std::clamp(m_resolutionLevel, 0, static_cast<int32_t>(Resolutions.size()) - 1);
}

// Before the levels are known a saved one is taken as it is; reading it clamps it later.
void Settings::SetResolutionLevel(int32_t level) {
  if (level >= 0 && (Resolutions.empty() || level < static_cast<int32_t>(Resolutions.size()))) m_resolutionLevel = level;
}

void Settings::SetMRTLighting(MRTType type) { m_MRTLighting = CanDrawFourTargets() ? type : MRTType::None; }

double Settings::MaxRefreshRate() { return AvaliableRefreshRates.empty() ? 60 : ToHertz(AvaliableRefreshRates.back()); }

ResolutionSize Settings::GetRenderSizeMobile() const {
  return Resolutions.empty() ? ResolutionSize{2400, 1080} : Resolutions[static_cast<size_t>(ResolutionLevel())];
}

ResolutionSize Settings::GetPcRenderSize(Vector2& screenScale, Vector2& screenOffset) const {
  return StrictResolution(Resolution, 1111, 16.0f / 9, screenScale, screenOffset);
}

// Fits the picture between two aspect ratios. The size comes back unchanged: the scale is the
// share of it that is used, and the offset, in pixels, centres that share. For 1600x1200 and a
// lowest ratio of 16:9, scale y is 900 / 1200 = 0.75 and offset y is 0.25 * 1200 / 2 = 150. Sides
// below 1 count as 1 in the ratio, which avoids a division by zero.
ResolutionSize Settings::StrictResolution(ResolutionSize size, float maxRatio, float minRatio, Vector2& screenScale,
                                          Vector2& screenOffset) {
  screenScale = {1, 1};
  screenOffset = {};
  const auto width = static_cast<float>(std::max(size.width, 1)), height = static_cast<float>(std::max(size.height, 1));
  const float aspect = width / height;
  if (aspect > maxRatio) {
    screenScale.x = height * maxRatio / width;
    screenOffset.x = (1 - screenScale.x) * width * 0.5f;
  } else if (aspect < minRatio) {
    screenScale.y = width / minRatio / height;
    screenOffset.y = (1 - screenScale.y) * height * 0.5f;
  }
  return size;
}

Ref<Settings> Settings::Clone() const { return MakeRef<Settings>(*this); }

}  // namespace zarn
