/*
 * Looks after what concerns the whole picture: side margins on wide screens, quality settings,
 * bloom and a clock for shaders. InitAsync restores the stored margins, waits for the pipeline,
 * and then applies its settings and starts to listen for changes. Update compares the screen and
 * two cameras with what it saw last and raises events for the differences. Margins are remembered
 * as a portion of the largest one, so a new aspect ratio leads to new margins in pixels.
 */
#include "app/render/pipeline/render_manager.h"

#include <algorithm>
#include <cmath>

#include "app/render/pipeline/half_rate_shading.h"
#include "app/render/pipeline/zarn_render_pipeline.h"
#include "app/render/postprocess/bloom.h"
#include "app/render/postprocess/color_effects.h"
#include "app/render/postprocess/post_process_stack.h"
#include "config/xlsx/device_layout.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/core/number.h"
#include "engine/core/wait.h"
#include "engine/gfx/graphics.h"
#include "framework/native/native_interface.h"
#include "framework/time/clocks.h"
#include "host/script/js_util.h"
#include "host/settings/settings_manager.h"
#include "host/values/config_data_manager.h"
#include "math/support/pvp_define.h"

namespace zarn {

namespace {

using Layout = Ref<zarn::DeviceLayout>;

constexpr float wideAspect = 1.78f;  // wider screens may have margins at their sides

bool IsWide() { return RenderManager::ScreenAspectRatio() >= wideAspect; }

// The tolerance absorbs rounding, so a resize that keeps the proportions doesn't count as a
// change.
bool HasChanged(float aspect, float before) { return std::abs(aspect - before) > 1e-5f; }

// Turns a portion into whole pixels, cutting off the rest. If the largest margin is 0.0995 of a
// width of 2400, a portion of 0.5 gives 119.4 and so 119. On a screen that isn't wide the result
// is 0.
int32_t MarginOf(float portion) {
  const auto width = static_cast<float>(ZarnRenderAsset::GetMainGameViewSize().width);
  return TruncToInt32(static_cast<double>(std::clamp(portion, 0.0f, 1.0f) * RenderManager::MaxMarginPortionX() * width));
}

float StoredPortion() {
  const auto settings = SettingsManager::Instance();
  return settings ? settings->MiscSettings->DeviceLayoutMarginPortionX() : 0;
}

Layout ToLayout(DeviceLayoutRow row) {
  if (!row) return nullptr;
  Layout layout = MakeRef<zarn::DeviceLayout>();
  layout->model = row.Model();
  layout->marginLeft = row.MarginLeft();
  layout->marginRight = row.MarginRight();
  layout->marginTop = row.MarginTop();
  layout->marginBottom = row.MarginBottom();
  return layout;
}

bool AreTablesLoaded() {
  const auto tables = ConfigDataManager::Instance();
  return tables && tables->Inited;
}

}  // namespace

Ptr<ZarnRenderPipeline> RenderManager::Pipeline() { return ZarnRenderPipeline::Current(); }

Task<> RenderManager::InitAsync() {
  const Ref<RenderManager> self(this);
  Graphics* graphics = Graphics::Current();
  const std::string device = graphics != nullptr ? graphics->GetDevice().Info().name : "";
  Log(LogLevel::Info, "Render", Format("Current Graphic API : {0}", device.empty() ? "None" : device));
  Shader::SetGlobalColor("_ActorAmbient", Color::White());
  Js::JsUtil::AddJsBehaviourWithScript(&gameObject(), "Manager/TsRenderManager");
  IsMaleoonGPU = device.find("Maleoon") != std::string::npos;
  const Layout stored = GetDeviceLayoutFromCache();
  // Without stored settings an empty layout is used, so that a wide screen gets margins of 0
  // instead of null.
  SetDeviceLayout(stored ? stored : MakeRef<zarn::DeviceLayout>());
  // There is one also in a program without a picture, unless it chose the plain one.
  if (PipelineAsset::current()) co_await WaitUntil([] { return static_cast<bool>(Pipeline()); });
  // The manager may be gone after the wait, and then none of its fields may be touched.
  if (!self) co_return;
  if (const auto pipeline = Pipeline()) ApplySettings(pipeline->Settings);
  // Must hold the present size before Update begins to check the screen, or the first check would
  // report a change that never happened.
  m_prevResolution = ZarnRenderAsset::GetMainGameViewSize();
  // The margins keep their part of the width. A narrow window has none, but they are there again in a wide one.
  m_prevLayoutPortionX = MaxMarginPortionX() > 0 ? DeviceLayoutPortionX() : StoredPortion();
  OnScreenAspectRatioChange.Add({this, [this](float) { SetDeviceLayoutPortionX(m_prevLayoutPortionX); }});
  Init();
}

float RenderManager::ScreenAspectRatio() {
  const ResolutionSize size = ZarnRenderAsset::GetMainGameViewSize();
  // A height of 0 counts as 1, so a window without height doesn't divide by zero.
  return static_cast<float>(size.width) / static_cast<float>(std::max(size.height, 1));
}

float RenderManager::MaxMarginPortionX() {
  const ResolutionSize size = ZarnRenderAsset::GetMainGameViewSize();
  if (static_cast<double>(ScreenAspectRatio()) < 1.78 || size.width <= 0) return 0;
  // What a picture of 1.78 to 1 leaves free, split between both sides. At 2400 by 1080 the picture
  // takes 1922.4 pixels, the rest is 0.199 of the width, and each side gets 0.0995.
  return (1 - wideAspect * static_cast<float>(size.height) / static_cast<float>(size.width)) * 0.5f;
}

// The layout itself is kept on a narrow screen and only hidden from callers, so it is there again
// when the screen becomes wide.
Layout RenderManager::DeviceLayout() const { return IsWide() ? m_deviceLayout : nullptr; }

void RenderManager::SetDeviceLayout(Layout layout) {
  if (layout == m_deviceLayout) return;
  m_deviceLayout = std::move(layout);
  m_onDeviceLayoutChanged.Raise(DeviceLayout());
}

void RenderManager::AddOnDeviceLayoutChanged(DeviceLayoutChangedDelegate handler) {
  // Called before it is added, because the next line moves the handler away.
  handler(DeviceLayout());
  m_onDeviceLayoutChanged.Add(std::move(handler));
}

void RenderManager::RemoveOnDeviceLayoutChanged(const DeviceLayoutChangedDelegate& handler) {
  m_onDeviceLayoutChanged.Remove(handler);
}

float RenderManager::DeviceLayoutPortionX() {
  if (!m_deviceLayout) m_deviceLayout = MakeRef<zarn::DeviceLayout>();
  const float portion = MaxMarginPortionX();
  // Rounded down as MarginOf does, so that the full margin reads as exactly 1. With a largest
  // margin of 238.8 pixels a portion of 1 is stored as 238, and 238 / 238 is 1 again.
  const float most = std::floor(portion * static_cast<float>(ZarnRenderAsset::GetMainGameViewSize().width));
  if (portion <= 0 || most <= 0) return 0;
  // The larger side counts if the two differ.
  return std::clamp(static_cast<float>(std::max(m_deviceLayout->marginLeft, m_deviceLayout->marginRight)) / most, 0.0f,
                    1.0f);
}

void RenderManager::SetDeviceLayoutPortionX(float portion) {
  portion = std::clamp(portion, 0.0f, 1.0f);
  // Remembered apart from the pixels, because these are 0 on a narrow screen and the portion
  // couldn't be won back from them.
  m_prevLayoutPortionX = portion;
  // Changes a copy, so whoever was given the former layout keeps its numbers. The model and the
  // margins at top and bottom are carried over.
  const Layout changed = m_deviceLayout ? MakeRef<zarn::DeviceLayout>(*m_deviceLayout) : MakeRef<zarn::DeviceLayout>();
  changed->marginLeft = changed->marginRight = MarginOf(portion);
  SetDeviceLayout(changed);
  if (const auto settings = SettingsManager::Instance()) settings->MiscSettings->SetDeviceLayoutMarginPortionX(portion);
}

Layout RenderManager::GetDeviceLayoutByPortionX(float portion) {
  Layout layout = MakeRef<zarn::DeviceLayout>();
  layout->marginLeft = layout->marginRight = MarginOf(portion);
  return layout;
}

Layout RenderManager::GetDeviceLayoutFromCache() {
  return SettingsManager::Instance() ? GetDeviceLayoutByPortionX(StoredPortion()) : nullptr;
}

std::string RenderManager::GetDeviceMode() { return Moxa::Native::NativeInterface::External_GetModel(); }

// Looks the device up by its model. Without a model or before the tables are loaded the default is
// used, but a model without a row gives null.
Layout RenderManager::GetDeviceLayout() {
  const std::string model = GetDeviceMode();
  if (model.empty() || !AreTablesLoaded()) return TryGetDeviceLayoutDefault();
  return ToLayout(Xlsx::DeviceLayout().Get(model, XlsxReader::ErrType::Silent));
}

Layout RenderManager::TryGetDeviceLayoutDefault() {
  using Native = Moxa::Native::NativeInterface;
  // A notch that the device reports goes before the table; a simulator counts as having none.
  if (const int32_t notch = Native::External_IsInSimulator() ? 0 : Native::External_GetNotch(); notch > 0) {
    Layout layout = MakeRef<zarn::DeviceLayout>();
    if (IsPortrait) layout->marginTop = notch;
    else layout->marginLeft = layout->marginRight = notch;
    return layout;
  }
  return AreTablesLoaded() ? ToLayout(Xlsx::DeviceLayout().Get("Default", XlsxReader::ErrType::Error)) : nullptr;
}

// Spreads one set of quality settings to the global switches and the effects. It can be called
// again whenever the settings change; null leaves everything as it is.
void RenderManager::ApplySettings(Ref<ZarnRenderAsset::Settings> settings) {
  if (!settings) return;
  PvpDefine::DeviceLevel = settings->PerformanceLevel;
  MapLODSwitcher::LOD = settings->MapLod;
  MapLODSwitcher::Platform = settings->MapPlatform == MapPlatform::None ? MapPlatform::Mobile : settings->MapPlatform;
  UpdateBloomSettings(settings);
  const Ref<PostProcessEntry> colors = GlobalPP ? GlobalPP->FindEntry<ColorControl>() : nullptr;
  if (colors) {
    const Ref<ColorControl> effect = GlobalPP->FindProcess<ColorControl>();
    effect->Brightness = static_cast<float>(settings->Brightness);
    effect->Saturation = static_cast<float>(settings->Saturation);
    effect->Contrast = static_cast<float>(settings->Contrast);
    effect->Gamma = static_cast<float>(settings->Gamma);
    // Asked after the four values are written, so that the answer belongs to the new ones.
    colors->Enable = effect->NeedRender();
  }
  // Raised last, so subscribers find everything applied already.
  OnSettingsApplied.Raise();
}

void RenderManager::UpdateBloomSettings(Ref<ZarnRenderAsset::Settings> settings) {
  if (!GlobalPP || !settings) return;
  // At most one of the two blooms is on: the setting must be at least 1 and the override must name
  // that bloom. With None both are off.
  const auto isOn = [&](EBloomOverride mode) { return settings->Bloom >= 1 && _bloomOverride == mode; };
  if (const auto quick = GlobalPP->FindEntry<QuickBloom>()) quick->Enable = isOn(EBloomOverride::QuickBloom);
  if (const auto full = GlobalPP->FindEntry<BloomV2>()) {
    full->Enable = isOn(EBloomOverride::BloomV2);
    GlobalPP->FindProcess<BloomV2>()->SetHQ(true);
  }
}

void RenderManager::SetBloomOverride(EBloomOverride mode) {
  // Stores the mode and leaves if it was the same before. Without an asset the mode is still kept,
  // and the next ApplySettings uses it.
  if (std::exchange(_bloomOverride, mode) == mode) return;
  if (const auto asset = ZarnRenderAsset::Current()) UpdateBloomSettings(asset->settings);
}

void RenderManager::EnabelGlobalPP(bool enabled) {
  if (GlobalPP) GlobalPP->gameObject().SetActive(enabled);
}

void RenderManager::EnableAntiAliasing(bool enabled) {
  if (AntiAliasing) AntiAliasing->SetActive(enabled);
}

bool RenderManager::IsInHalfRateShading() { return ProbeHalfRateShading(); }

void RenderManager::Update() {
  // Shaders count milliseconds of it exactly.
  constexpr float longest = 8388.608f;
  // Uses unscaled time, so slowing the game doesn't slow this clock, which has a scale of its own.
  m_renderTimeElapse += Moxa::GameTime::unscaledDeltaTime() * m_renderTimeScale;
  // Subtracting keeps what lies beyond the limit: 8388.7 goes on at about 0.09 instead of 0.
  if (m_renderTimeElapse > longest) m_renderTimeElapse -= longest;
  if (Inited) CheckScreen();
  // Until Inited the cameras are passed as missing, so their first real size is reported
  // afterwards.
  battleViewport.Check(Inited ? BattleCamera : nullptr, OnBattleCameraViewportChange, OnBattleCameraAspectRatioChange);
  uiViewport.Check(Inited ? UICamera : nullptr, OnUICameraViewportChange, OnUICameraAspectRatioChange);
}

void RenderManager::CheckScreen() {
  const ResolutionSize size = ZarnRenderAsset::GetMainGameViewSize(), before = m_prevResolution;
  if (size == before) return;
  OnScreenResolutionChange.Raise(size);
  const auto aspectOf = [](ResolutionSize of) { return static_cast<float>(of.width) / static_cast<float>(of.height); };
  // A size without height is reported and remembered too, but it has no aspect ratio. The next
  // size with a height then counts as a change of it.
  if (size.height >= 1 && (before.height < 1 || HasChanged(aspectOf(size), aspectOf(before)))) {
    OnScreenAspectRatioChange.Raise(aspectOf(size));
  }
  m_prevResolution = size;
}

void RenderManager::Viewport::Check(const Ptr<Camera>& camera, Event<Rect>& changed, Event<float>& aspectChanged) {
  if (!camera) {
    // Forgetting the size means that the next camera is reported even if it is as large as the
    // last one.
    known = {};
    return;
  }
  const Rect seen = camera->pixelRect(), before = known;
  // Only the size is compared, so a viewport that merely moves raises nothing.
  if (seen.height <= 0 || seen.size() == before.size()) return;
  known = seen;
  changed.Raise(seen);
  const float aspect = seen.width / seen.height;
  if (before.height <= 0 || HasChanged(aspect, before.width / before.height)) aspectChanged.Raise(aspect);
}

}  // namespace zarn
