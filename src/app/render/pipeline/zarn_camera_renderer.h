/*
 * Declares the object that draws a frame's cameras for ZarnRenderPipeline, which makes one in its
 * constructor and calls Render between its before and after events. The private methods take few
 * parameters because the present context, pipeline, buffer, camera and camera parameters are kept
 * in fields that they share. Those fields must therefore be set before a method that reads them
 * runs.
 */
#pragma once

#include "app/render/light/lighting.h"
#include "app/render/light/shadow.h"
#include "app/render/pipeline/custom_render_parameter.h"
#include "app/render/pipeline/grab_pass.h"
#include "app/render/pipeline/zarn_render_pipeline.h"

namespace zarn {

class PostProcessStack;
class UIPostProcess;

// Draws the cameras of a frame, one after the other, into the pipeline's targets.
class ZarnCameraRenderer {
 public:
  explicit ZarnCameraRenderer(const ZarnRenderAsset& asset);
  ~ZarnCameraRenderer();

  void Render(RenderContext& renderContext, std::span<const Ptr<Camera>> cameras, ZarnRenderPipeline& renderPipeline);
  const Ref<CustomRenderParameter>& GetOrDefaultCamParam(const Camera& camera) const;

 private:
  void RenderCamera(bool isLast);
  size_t CountWorldCameras(std::span<const Ptr<Camera>> cameras) const;
  bool HasWorld() const;
  void KeepWorld();
  void ShowWorld();
  void DrawSeen(bool isLast);
  bool Cull();
  void Setup();

  void DrawScene();
  void DrawTransparent();
  void DrawLayers(const FilterSettings& filter, int32_t lower, int32_t upper);
  void DrawGrabs(FilterSettings filter, std::span<const Ptr<GrabPass>> grabs);
  void Grab(const GrabPass& grab);

  void DrawCanvas();
  Ptr<UIPostProcess> ChooseUIPostProcess() const;
  void DrawUIPostProcess(UIPostProcess& entry);

  void DrawPostProcess(bool isLast);
  void DrawStack(PostProcessStack& stack, bool isLast);

  // Reads camParam without a check, so the camera's parameters must be set first.
  RTClearFlags CurrentClearFlag() const { return _isFirstCamera ? camParam->FirstClearFlag : camParam->MinorClearFlag; }
  void BindAndClear(bool saveDepth, bool isAlwaysLoaded);
  void ClearMainRT(RTClearFlags flags);
  void EnsureMainRT();
  void Execute(CommandBuffer& commands);
  void Draw(DrawSettings& settings, const FilterSettings& filter);

  // Of the present frame and camera.
  RenderContext* context = nullptr;
  // A plain pointer, since the pipeline owns this renderer and a counted reference back would keep
  // both alive.
  ZarnRenderPipeline* pipeline = nullptr;
  CommandBuffer* _buffer = nullptr;
  Ptr<Camera> camera;
  Ref<CustomRenderParameter> camParam;
  CullResults cullingResults;
  bool _isFirstCamera = true;
  bool isWorldDrawn = false;  // already, in the picture that is kept
  Ref<RenderTexture> world;   // the picture while it is kept

  // Fixed at construction, as is m_lighting, so a changed quality takes effect only through a new
  // renderer, which comes with a new ZarnRenderPipeline.
  const bool _preZPass;
  const std::unique_ptr<LightingBase> m_lighting;  // null when the quality has no lights
  Shadow _shadow;
  CommandBuffer grabBuffer{"Grab"};
  CommandBuffer postProcessBuffer{"Post Process"};
  CommandBuffer uiPostProcessBuffer{"UIPostProcess"};
  DrawSettings m_unlitDrawSettings{.tags = {"SRPUnlit"}};
  DrawSettings m_litDrawSettings{.tags = {"OutLine", "SRPUnlit"}};
  // Front to back, so that near surfaces fill the depth first and what lies behind them is
  // rejected early.
  DrawSettings _preZDrawSettings{.tags = {"PreZ"}, .sortFlags = SortFrontToBack | SortByState};
  // A member and not a local, so that a reference to it, of the kind GetOrDefaultCamParam returns,
  // outlives the call.
  const Ref<CustomRenderParameter> defaultParameter = MakeRef<CustomRenderParameter>();
};

}  // namespace zarn
