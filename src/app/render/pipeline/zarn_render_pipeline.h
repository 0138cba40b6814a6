#pragma once

#include "app/render/pipeline/zarn_render_asset.h"
#include "engine/gfx/command_buffer.h"
#include "engine/gfx/pipeline.h"

namespace zarn {

class CustomRenderParameter;
class ZarnCameraRenderer;

// What has become of the targets of this frame.
struct MainRtStatus {
  bool Alloced = false;
  bool HasDepth = false;
  bool Cleared = false;
  bool Actived = false;
};

// The game's own way to draw a frame: all cameras draw into one target, which becomes the picture at the end.
// An asset makes a new one whenever its settings change, so nobody keeps it.
class ZarnRenderPipeline : public Pipeline {
 public:
  explicit ZarnRenderPipeline(ZarnRenderAsset& asset);
  ~ZarnRenderPipeline() override;

  PROPERTY static Ptr<ZarnRenderPipeline> Current();  // null when another one draws

  HIDDEN void Render(RenderContext& context, std::span<const Ptr<Camera>> cameras) override;

  PropertyId CurColorTargetID = ColorTexture;
  PROPERTY RenderTarget ColorTarget() const { return CurColorTargetID; }
  PROPERTY RenderTarget DepthStencil() const;
  Vector2 ScreenScale{1, 1};
  Vector2 ScreenOffset;
  int32_t PixelWidth = 0, PixelHeight = 0;
  TextureFormat Format = TextureFormat::RGBA32;
  Ref<ZarnRenderAsset::Settings> Settings;
  RectInt CurrentViewPort;
  bool SkipFinalBlit = false;
  bool KeepsWorld = false;  // what lies behind the interface stands still: it is drawn once, and its picture stays

  PROPERTY CommandBuffer& Buffer() { return buffer; }
  PROPERTY zarn::MainRtStatus MainRtStatus() const { return _mainRtStatus; }

  void UpdateResolution();
  void UpdateViewPort(CommandBuffer& target, ResolutionSize size, const CustomRenderParameter& parameter, Camera& camera);
  // The targets that all cameras draw into.
  void AllocRT();
  void BindMainRT(CommandBuffer& target, bool dontCareLoad, bool enableDepth, bool saveDepth);
  PropertyId SwapColorRT();  // the one before, which its user releases
  PropertyId ReallocMainColor(PropertyId to);
  void ReleaseRT();

  static const PropertyId ColorTexture, ColorTextureForPP, ScreenParam2;

 private:
  void Execute(CommandBuffer& commands);

  CommandBuffer buffer{"ZarnRenderPipeline"};
  RenderContext* context = nullptr;  // of the present frame
  Ptr<ZarnRenderAsset> _asset;
  std::unique_ptr<ZarnCameraRenderer> cameraRender;
  zarn::MainRtStatus _mainRtStatus;

  static inline ResolutionSize s_lastResolution{-1, -1};
  static inline ResolutionSize s_targetResolution;
};

}  // namespace zarn
