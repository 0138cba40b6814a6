/*
 * Runs a frame from the first global value to the submit. Render passes the cameras to
 * ZarnCameraRenderer, copies the finished color target to the screen and releases the targets.
 * These are made on demand by BindMainRT and last until ReleaseRT, with _mainRtStatus telling
 * whether they exist and CurColorTargetID which of the color targets is current. The context is
 * set only while Render draws cameras, so methods that execute a buffer can be called only then.
 */
#include "app/render/pipeline/zarn_render_pipeline.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "app/render/pipeline/command_buffer_extensions.h"
#include "app/render/pipeline/custom_render_parameter.h"
#include "app/render/pipeline/render_manager.h"
#include "app/render/pipeline/shader_id.h"
#include "app/render/pipeline/zarn_camera_renderer.h"
#include "app/render/pipeline/zarn_render_context.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/core/number.h"
#include "engine/gfx/graphics.h"
#include "engine/gfx/screen.h"

namespace zarn {

const PropertyId ZarnRenderPipeline::ColorTexture = PropertyToID("_ColorTexture");
const PropertyId ZarnRenderPipeline::ColorTextureForPP = PropertyToID("_ColorTextureForPP");
const PropertyId ZarnRenderPipeline::ScreenParam2 = PropertyToID("_ScreenParam2");

namespace {

// Targets that hold more than white, where the device can draw into them.
TextureFormat ChooseFormat() {
  Graphics* graphics = Graphics::Current();
  // Without a graphics object there is nothing to ask, and support is assumed.
  const bool isSupported = graphics == nullptr || graphics->GetDevice().Supports(TextureFormat::RG11B10Float);
  return isSupported ? TextureFormat::RG11B10Float : TextureFormat::RGBA32;
}

// In seconds. Without a clock of its own the picture follows the time of day.
float ReadTick() {
  if (const auto manager = RenderManager::Instance()) return manager->Tick();
  using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
  const int64_t now = std::chrono::duration_cast<Ticks>(std::chrono::system_clock::now().time_since_epoch()).count();
  // Ticks are 100 ns, so 25,000,000 of them give 2500 ms and then 2.5 s. Only the low 32 bits are
  // kept, so the result runs from about -214.7 to 214.7 and starts over after some 429 seconds.
  return static_cast<float>(static_cast<int32_t>(now) / 10000) * 0.001f;
}

}  // namespace

ZarnRenderPipeline::ZarnRenderPipeline(ZarnRenderAsset& asset)
    : Format(ChooseFormat()),
      Settings(asset.settings),
      _asset(&asset),
      cameraRender(std::make_unique<ZarnCameraRenderer>(asset)) {}

// Defined here, where ZarnCameraRenderer is a complete type, which its unique_ptr needs to delete
// it.
ZarnRenderPipeline::~ZarnRenderPipeline() = default;

Ptr<ZarnRenderPipeline> ZarnRenderPipeline::Current() {
  const Ptr<ZarnRenderAsset> asset = ZarnRenderAsset::Current();
  return asset ? asset->Pipeline() : nullptr;
}

RenderTarget ZarnRenderPipeline::DepthStencil() const { return ShaderID::DepthTexture; }

void ZarnRenderPipeline::Execute(CommandBuffer& commands) { CommandBufferExtensions::Execute(commands, *context); }

void ZarnRenderPipeline::Render(RenderContext& renderContext, std::span<const Ptr<Camera>> cameras) {
  // Reset for each frame, so whoever wants to skip the copy must set this again while the frame is
  // drawn.
  SkipFinalBlit = false;
  if (cameras.empty()) {  // the splash comes before the first of them
    if (!HasOverlay()) return;
    DrawOverlay(renderContext, true);
    return renderContext.Submit();
  }
  context = &renderContext;
  const float tick = ReadTick();
  buffer.SetGlobal(ShaderID::Tick, tick);
  buffer.SetGlobal(ShaderID::ModTick, std::fmod(tick, 100.0f));
  UpdateResolution();

  // Held for the whole frame, so that the same object raises the three events even if a listener
  // calls CleanUp in between.
  const Ref<ZarnRenderContext> shared = ZarnRenderContext::Current();
  shared->BeforeCameraRender.Raise(renderContext, cameras);
  // The tick must reach the context before the first camera draws with it.
  Execute(buffer);
  cameraRender->Render(renderContext, cameras, *this);
  shared->AfterCameraRender.Raise(renderContext, cameras);
  if (!SkipFinalBlit) {
    // The old content needn't be loaded, since the copy or the clear below covers the whole
    // target.
    buffer.SetTarget(RenderTarget::Camera(), LoadAction::DontCare);
    if (_mainRtStatus.Alloced) CommandBufferExtensions::DrawFullScreen(buffer, ColorTarget());
    else buffer.Clear(false, true, Color::Black());  // no camera has drawn anything
  }
  // Recorded after the copy, which still reads the color target.
  ReleaseRT();
  Execute(buffer);
  // Drawn after the copy so that it lies on top, and also when the copy was skipped.
  if (HasOverlay()) DrawOverlay(renderContext, false);
  renderContext.Submit();
  shared->AfterSubmit.Raise(renderContext, cameras);
  context = nullptr;
}

void ZarnRenderPipeline::UpdateResolution() {
  const ResolutionSize size = ZarnRenderAsset::GetMainGameViewSize();
  const ResolutionSize tier = ZarnRenderAsset::GetMobileResolution(Settings->ResolutionLevel());
  PixelWidth = size.width;
  PixelHeight = size.height;
  // Small differences in size are ignored, so the display factor is set only when the view or the
  // chosen level really changes.
  if (s_lastResolution.Approximately(size, 2) && s_targetResolution == tier) return;
  s_targetResolution = tier;
  s_lastResolution = size;

  // Dividing the view's size by this gives the display's own size, whatever factor is in force, so
  // a later pass at the new size finds the same scale again.
  const float drawn = Screen::fixedDpiFactor() * 300 / Screen::dpi();  // pixels for each one of the display
  const float width = static_cast<float>(size.width) / drawn, height = static_cast<float>(size.height) / drawn;
  const float byWidth = static_cast<float>(tier.width) / width, byHeight = static_cast<float>(tier.height) / height;
  // The larger ratio wins: a display of 2400 x 1080 at level 1 (1440 x 810) has 0.6 and 0.75, and
  // so gets 1800 x 810.
  const float scale = std::max(byWidth, byHeight);  // texts stay legible on very wide screens
  // Capped at 1, so that no more pixels are drawn than the display has. This frame still uses the
  // PixelWidth and PixelHeight taken above.
  Screen::SetFixedDpiFactor(Screen::dpi() * std::min(scale, 1.0f) / 300);
  const ResolutionSize target{RoundHalfEven(static_cast<double>(width * scale)),
                              RoundHalfEven(static_cast<double>(height * scale))};
  Log(LogLevel::Info, "Render",
      zarn::Format("### Resolution Change ### cur {0} => target: {1} ({2}). native:{3}x{4}", size.ToString(),
                   target.ToString(), scale, width, height));
}

void ZarnRenderPipeline::UpdateViewPort(CommandBuffer& target, ResolutionSize size, const CustomRenderParameter& parameter,
                                        Camera& camera) {
  Vector2 scale, offset;
  // A ratio of 999 leaves the width practically without limit; only screens too narrow for
  // BottomMarginStartRatio are cut.
  ZarnRenderAsset::Settings::StrictResolution(size, 999, parameter.BottomMarginStartRatio, scale, offset);
  const auto height = static_cast<float>(size.height);
  const float aspect = static_cast<float>(size.width) / std::max(height, 1.0f);
  // The part of the height left free at the top. With an aspect of 1.5 and a TopMarginStartRatio
  // of 2 it is 1 - 0.75 = 0.25.
  const float margin = aspect < parameter.TopMarginStartRatio ? 1 - aspect / parameter.TopMarginStartRatio : 0;
  const auto pixel = [](float place) { return RoundHalfEven(static_cast<double>(place)); };
  // Places the picture's upper edge below the top margin and measures down from there. At a height
  // of 1000, a margin of 0.25 and a scale.y of 0.7, it starts at 750 - 700 = 50.
  CurrentViewPort = {pixel(offset.x), pixel((1 - margin) * height - scale.y * static_cast<float>(PixelHeight)),
                     pixel(scale.x * static_cast<float>(PixelWidth)), pixel(scale.y * static_cast<float>(PixelHeight))};
  // The same area in parts of the screen, for the camera and the shaders: in that example y is 1 -
  // 0.7 - 0.25 = 0.05.
  const Vector2 corner((1 - scale.x) / 2, 1 - scale.y - margin);
  camera.rect = {corner, scale};
  target.SetGlobal(ScreenParam2, Vector4(corner.x, corner.y, scale.x, scale.y));
  Execute(target);
}

void ZarnRenderPipeline::AllocRT() {
  if (PixelWidth <= 0 || PixelHeight <= 0) {
    Log(LogLevel::Error, "Render", zarn::Format("bad resolution => ({0}x{1}).", PixelWidth, PixelHeight));
    // Alloced stays false, so BindMainRT binds nothing and Render clears the screen to black.
    return;
  }
  buffer.GetTemporary(CurColorTargetID, PixelWidth, PixelHeight, 0, FilterMode::Bilinear, Format);
  buffer.GetTemporaryDepth(ShaderID::DepthTexture, PixelWidth, PixelHeight);
  // Sent at once, since BindMainRT may record into another buffer, whose commands need the targets
  // to exist.
  Execute(buffer);
  _mainRtStatus.Alloced = true;
}

void ZarnRenderPipeline::BindMainRT(CommandBuffer& target, bool dontCareLoad, bool enableDepth, bool saveDepth) {
  if (!_mainRtStatus.Alloced) AllocRT();
  if (!_mainRtStatus.Alloced) return;
  const LoadAction load = dontCareLoad ? LoadAction::DontCare : LoadAction::Load;
  TargetBinding depth;
  if (enableDepth) depth = {DepthStencil(), load, saveDepth ? StoreAction::Store : StoreAction::DontCare};
  else depth = {ColorTarget(), load};  // which has none
  target.SetTarget({ColorTarget(), load}, std::move(depth));
  _mainRtStatus.HasDepth = enableDepth;
  // Used as it stands, so UpdateViewPort must have run for this camera before.
  target.SetViewport(CurrentViewPort);
}

PropertyId ZarnRenderPipeline::SwapColorRT() {
  // Alternates between two names, so that a pass can read the old picture while it draws the new
  // one. From ColorTexture it moves to ColorTextureForPP, and the next call moves back.
  return ReallocMainColor(CurColorTargetID == ColorTextureForPP ? ColorTexture : ColorTextureForPP);
}

PropertyId ZarnRenderPipeline::ReallocMainColor(PropertyId to) {
  buffer.GetTemporary(to, PixelWidth, PixelHeight, 0, FilterMode::Bilinear, Format);
  Execute(buffer);
  // Returns the former target. ReleaseRT releases only the current one, so the former is left to
  // the caller.
  return std::exchange(CurColorTargetID, to);
}

void ZarnRenderPipeline::ReleaseRT() {
  buffer.ReleaseTemporary(CurColorTargetID);
  buffer.ReleaseTemporary(ShaderID::DepthTexture);
  _mainRtStatus = {};
  // After an odd number of swaps the other name would be current; the next frame starts with
  // ColorTexture regardless.
  CurColorTargetID = ColorTexture;
}

}  // namespace zarn
