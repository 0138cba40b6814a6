/*
 * Draws the cameras of a frame, one after the other, into the pipeline's main target. Render sets
 * the pipeline, context and buffer that the other methods rely on; each camera is then culled,
 * draws a scene or a canvas, and gets its post-processing. Commands are recorded in buffers while
 * draws go directly to the context, so a buffer must be executed before the draws that depend on
 * it. Blurs, grabs and canvas effects wait in lists of the shared render context. A kept picture
 * of the world can replace the scene cameras.
 */
#include "app/render/pipeline/zarn_camera_renderer.h"

#include <algorithm>

#include "app/render/pipeline/command_buffer_extensions.h"
#include "app/render/pipeline/scene_blur.h"
#include "app/render/pipeline/shader_id.h"
#include "app/render/pipeline/zarn_render_context.h"
#include "app/render/postprocess/post_process_stack.h"
#include "app/render/postprocess/ui_post_process.h"
#include "engine/scene/game_object.h"
#include "engine/ui/canvas.h"

namespace zarn {

namespace {

constexpr int lastOpaque = 2500, firstTransparent = 2501, lastTransparent = 5000;
constexpr int firstGrab = 3001;  // queues from here on can see what was drawn before

bool Has(RTClearFlags flags, RTClearFlags flag) { return (static_cast<int>(flags) & static_cast<int>(flag)) != 0; }

}  // namespace

ZarnCameraRenderer::ZarnCameraRenderer(const ZarnRenderAsset& asset)
    : _preZPass(asset.settings->PreZPass), m_lighting(LightingBase::CreateLighting(*asset.settings)) {
  // Cameras without a parameter of their own get this one, and so draw nothing but their
  // post-processing.
  defaultParameter->mode = CameraMode::Procedural;
}

ZarnCameraRenderer::~ZarnCameraRenderer() = default;

void ZarnCameraRenderer::Execute(CommandBuffer& commands) { CommandBufferExtensions::Execute(commands, *context); }

void ZarnCameraRenderer::Render(RenderContext& renderContext, std::span<const Ptr<Camera>> cameras,
                                ZarnRenderPipeline& renderPipeline) {
  pipeline = &renderPipeline;
  context = &renderContext;
  _buffer = &renderPipeline.Buffer();
  _isFirstCamera = true;
  const size_t worldEnd = pipeline->KeepsWorld ? CountWorldCameras(cameras) : 0;
  // Given up when it isn't wanted, so that no old picture appears when keeping begins again.
  if (worldEnd == 0) world = nullptr;
  // Decided once for the frame, as KeepWorld sets the picture in the middle of the loop.
  const bool hasWorld = HasWorld();
  for (size_t i = 0; i < cameras.size(); ++i) {
    // Happens between the last scene camera and the one after it. For scene, scene, canvas the end
    // is 2, so the world is kept or shown just before the canvas is drawn.
    if (worldEnd > 0 && i == worldEnd) hasWorld ? ShowWorld() : KeepWorld();
    isWorldDrawn = hasWorld && i < worldEnd;
    camera = cameras[i];
    if (!camera) continue;  // code of the game runs between them
    camParam = GetOrDefaultCamParam(*camera);
    pipeline->UpdateViewPort(*_buffer, {pipeline->PixelWidth, pipeline->PixelHeight}, *camParam, *camera);
    RenderCamera(i + 1 == cameras.size());
  }
  cullingResults = {};
}

// All up to the last one that shows a scene, if the interface comes after them.
size_t ZarnCameraRenderer::CountWorldCameras(std::span<const Ptr<Camera>> cameras) const {
  // Scene, canvas, scene, canvas gives 3. A list that ends with a scene, or has none, gives 0, and
  // no world is kept.
  size_t count = cameras.size();
  while (count > 0 && !(cameras[count - 1] && GetOrDefaultCamParam(*cameras[count - 1])->mode == CameraMode::Normal))
    --count;
  return count < cameras.size() ? count : 0;
}

bool ZarnCameraRenderer::HasWorld() const {
  // After a change of size the picture no longer fits, so the world is drawn and kept anew.
  return world && world->width() == pipeline->PixelWidth && world->height() == pipeline->PixelHeight;
}

void ZarnCameraRenderer::KeepWorld() {
  world = MakeRef<RenderTexture>(pipeline->PixelWidth, pipeline->PixelHeight, 0, pipeline->Format);
  world->SetName("World");
  _buffer->Copy(pipeline->ColorTarget(), world);
  Execute(*_buffer);
}

void ZarnCameraRenderer::ShowWorld() {
  // The scene cameras were skipped, so there may be no target to copy into yet.
  EnsureMainRT();
  _buffer->Copy(world, pipeline->ColorTarget());
  Execute(*_buffer);
  // The next camera draws over the world and must not clear it as the first one would.
  _isFirstCamera = false;
}

const Ref<CustomRenderParameter>& ZarnCameraRenderer::GetOrDefaultCamParam(const Camera& drawn) const {
  const Ptr<CustomCamera> custom = drawn.GetComponent<CustomCamera>();
  return custom && custom->Parameter ? custom->Parameter : defaultParameter;
}

void ZarnCameraRenderer::RenderCamera(bool isLast) {
  // Saved and put back at the end, so a change made while this camera is drawn doesn't last.
  const float fieldOfView = camera->fieldOfView;
  // The camera is tested again, as it may be gone after culling.
  if (Cull() && camera) {
    if (!isWorldDrawn) DrawSeen(isLast);  // who is in the picture counts as seen nevertheless
    ZarnRenderContext::Current()->ClearPerCameraData();
    // A procedural camera doesn't use up the first place; the next one still clears as the first.
    if (camParam->mode != CameraMode::Procedural) _isFirstCamera = false;
  }
  // Also when nothing was drawn, because the viewport set in Render is recorded here.
  Execute(*_buffer);
  context->Submit();
  if (camera) camera->fieldOfView = fieldOfView;
}

void ZarnCameraRenderer::DrawSeen(bool isLast) {
  Setup();
  if (camParam->mode == CameraMode::Canvas) DrawCanvas();
  else if (camParam->mode == CameraMode::Normal) DrawScene();
  DrawPostProcess(isLast);
}

bool ZarnCameraRenderer::Cull() {
  // Emptied first, so that the renderers of the camera before aren't drawn if culling gives
  // nothing.
  cullingResults.renderers.clear();
  if (camParam->mode == CameraMode::Procedural) return true;
  const std::optional<CullParameters> parameters = context->GetCullParameters(camera);
  if (!parameters) return false;
  cullingResults = context->Cull(*parameters);
  return true;
}

void ZarnCameraRenderer::Setup() {
  // Both modes must be on the camera before it is handed to the context.
  camera->transparencySortMode = camParam->transparencySortMode;
  camera->opaqueSortMode = camParam->opaqueSortMode;
  context->SetupCamera(camera);
}

void ZarnCameraRenderer::Draw(DrawSettings& settings, const FilterSettings& filter) {
  settings.camera = camera;
  context->Draw(cullingResults, settings, filter);
}

// What isn't cleared is still needed: another camera may have drawn it.
void ZarnCameraRenderer::BindAndClear(bool saveDepth, bool isAlwaysLoaded) {
  const RTClearFlags flags = CurrentClearFlag();
  // Old content can be dropped only if colour and depth are both cleared; if one is kept, the
  // target has to be loaded.
  const bool isNew = Has(flags, RTClearFlags::Color) && Has(flags, RTClearFlags::Depth);
  pipeline->BindMainRT(*_buffer, isNew && !isAlwaysLoaded, true, saveDepth);
  ClearMainRT(flags);
}

void ZarnCameraRenderer::ClearMainRT(RTClearFlags flags) {
  const bool color = Has(flags, RTClearFlags::Color), depth = Has(flags, RTClearFlags::Depth);
  if (!color && !depth) return;
  // The clear is meant for the whole target, including what lies outside this camera's viewport,
  // which is put back afterwards.
  _buffer->SetViewport({0, 0, pipeline->PixelWidth, pipeline->PixelHeight});
  _buffer->Clear(depth, color, camParam->ClearColor);
  _buffer->SetViewport(pipeline->CurrentViewPort);
  Execute(*_buffer);
}

void ZarnCameraRenderer::DrawScene() {
  if (camParam->RenderLight && m_lighting) {
    // Shadows and the light map come before the main target is bound, as the scene is drawn with
    // them.
    _shadow.DrawShadow(*context);
    m_lighting->DrawLightMap(*pipeline, cullingResults, *context);
  } else {
    LightingBase::Disable(*_buffer);
  }
  // Depth is saved only if something will grab, because the target is then bound again in the
  // middle of the scene.
  BindAndClear(!ZarnRenderContext::Current()->PendingGrabPass.empty(), false);
  _buffer->SetKeyword("_DEBUG_MIPMAPS", pipeline->Settings->debug && pipeline->Settings->debug->TexelDensity);
  DrawTransparent();
}

void ZarnCameraRenderer::DrawTransparent() {
  FilterSettings filter{.queueMin = firstTransparent, .queueMax = lastTransparent, .rendererMask = 1};
  m_litDrawSettings.sortFlags = static_cast<uint32_t>(pipeline->Settings->Criteria);
  const Ref<ZarnRenderContext> shared = ZarnRenderContext::Current();
  std::span<const Ptr<GrabPass>> grabs;
  const bool hasGrabs = shared->GetSortedGrabPass(grabs);
  // The queues from 3001 on are left to DrawGrabs.
  if (hasGrabs) filter.queueMax = firstGrab - 1;

  int32_t lower = camParam->sortingLayerMin;
  const int32_t upper = camParam->sortingLayerMax;
  std::span<const Ptr<SceneBlur>> blurs;
  // Draws don't pass through the buffer, so the target bound in it must take effect first.
  Execute(*_buffer);
  // Only the first blur counts. With layers 1 to 10 and a blur after 4, layers 1 to 4 are drawn
  // and blurred, then 5 to 10 are drawn sharp. A blur after 12 is cut to 10, and nothing follows
  // it.
  if (shared->GetSotrtedSceneBlur(blurs) && blurs.front() && lower <= blurs.front()->GrabAfterSortingLayer) {
    const Ptr<SceneBlur> blur = blurs.front();
    const int32_t last = std::min<int32_t>(blur->GrabAfterSortingLayer, upper);
    DrawLayers(filter, lower, last);
    blur->Render(*_buffer, *context);
    // The blur may have left another target bound; the picture in this one must be kept.
    pipeline->BindMainRT(*_buffer, false, true, hasGrabs);
    Execute(*_buffer);
    lower = last + 1;
  }
  if (lower <= upper) DrawLayers(filter, lower, upper);
  if (hasGrabs) DrawGrabs(filter, grabs);
}

void ZarnCameraRenderer::DrawLayers(const FilterSettings& filter, int32_t lower, int32_t upper) {
  // Done for each range and not once for all, so layers above a blur don't leave their depth
  // before it.
  if (_preZPass) {
    Draw(_preZDrawSettings,
         {.queueMin = 0, .queueMax = lastOpaque, .rendererMask = 1, .layerMin = lower, .layerMax = upper});
  }
  FilterSettings range = filter;
  range.layerMin = lower;
  range.layerMax = upper;
  Draw(m_litDrawSettings, range);
}

// What grabs in a queue sees all queues below it, and those who share a queue share the picture.
void ZarnCameraRenderer::DrawGrabs(FilterSettings filter, std::span<const Ptr<GrabPass>> grabs) {
  grabBuffer.name = "VFX Grab";
  filter.layerMin = camParam->sortingLayerMin;
  filter.layerMax = camParam->sortingLayerMax;
  camParam->ApplySortingLayerRange(filter);
  const auto drawQueues = [&](int first, int last) {
    filter.queueMin = first;
    filter.queueMax = last;
    Draw(m_litDrawSettings, filter);
  };
  // The grabs must be sorted by queue. For 3005, 3005 and 3010 it draws 3001 to 3004, grabs, skips
  // the second, draws 3005 to 3009, grabs again and draws 3010 to 5000. The 0 lets a grab in queue
  // 3001 itself pass as new.
  int next = firstGrab, grabbed = 0;
  for (const Ptr<GrabPass>& grab : grabs) {
    const int queue = grab ? grab->renderQueue() : -1;
    // Also skips the -1 of a grab that is missing or whose renderer is switched off.
    if (queue < next || queue > lastTransparent || queue == grabbed) continue;
    if (next < queue) drawQueues(next, queue - 1);
    Grab(*grab);
    grabbed = next = queue;
  }
  drawQueues(next, lastTransparent);
  grabBuffer.ReleaseTemporary(ShaderID::GrabTexture);
  // Whoever reads the name later finds black and not a texture that has been released.
  grabBuffer.SetGlobal(ShaderID::GrabTexture, Ref<Texture>(Texture2D::BlackTexture()));
  Execute(grabBuffer);
}

void ZarnCameraRenderer::Grab(const GrabPass& grab) {
  // Each level halves the size: 1920 by 1080 at level 2 becomes 480 by 270. The limits keep the
  // shift valid, and no side falls below 1.
  const int level = std::clamp(grab.m_downsampleLevel, 0, 15);
  // Frees the picture of the grab before, since all use the same name.
  grabBuffer.ReleaseTemporary(ShaderID::GrabTexture);
  grabBuffer.GetTemporary(ShaderID::GrabTexture, std::max(pipeline->PixelWidth >> level, 1),
                          std::max(pipeline->PixelHeight >> level, 1), 0, FilterMode::Bilinear, pipeline->Format);
  // A copy needs equal sizes; a smaller picture has to be drawn.
  if (level == 0) grabBuffer.Copy(pipeline->ColorTarget(), ShaderID::GrabTexture);
  else CommandBufferExtensions::TriangleBlit(grabBuffer, pipeline->ColorTarget(), ShaderID::GrabTexture);
  pipeline->BindMainRT(grabBuffer, false, pipeline->MainRtStatus().HasDepth, true);
  Execute(grabBuffer);
}

// The topmost one that this camera shows; there is one at most.
Ptr<UIPostProcess> ZarnCameraRenderer::ChooseUIPostProcess() const {
  const auto rank = [](const Ptr<UIPostProcess>& entry) {
    // Pairs compare the layer first and then the event, so on one layer AfterCanvas goes before
    // BeforeCanvas. Between equals the earlier in the list stays.
    return std::pair(entry->m_canvas->sortingLayerValue(), static_cast<int>(entry->m_hookEvent));
  };
  Ptr<UIPostProcess> chosen;
  for (const Ptr<UIPostProcess>& pending : ZarnRenderContext::Current()->PendingUIPostProcess) {
    if (!pending || !pending->m_canvas || !pending->m_canvas->enabled()) continue;
    const CameraEventType event = pending->m_hookEvent;
    const bool isHonoured = event == CameraEventType::BeforeTransparent || event == CameraEventType::BeforeCanvas ||
                            event == CameraEventType::AfterCanvas;
    if (!isHonoured || !CameraExtensions::Culls(camera, pending->m_canvas)) continue;
    if (!chosen || rank(pending) > rank(chosen)) chosen = pending;
  }
  return chosen;
}

void ZarnCameraRenderer::DrawUIPostProcess(UIPostProcess& entry) {
  EnsureMainRT();
  entry.Render(uiPostProcessBuffer);
  // The effect may have drawn elsewhere, and the canvases that follow need the main target with
  // its content.
  pipeline->BindMainRT(uiPostProcessBuffer, false, true, false);
  Execute(uiPostProcessBuffer);
}

void ZarnCameraRenderer::DrawCanvas() {
  const Ptr<UIPostProcess> effect = ChooseUIPostProcess();
  // BeforeOpaque stands for no effect here, as ChooseUIPostProcess never returns one with that
  // event.
  const CameraEventType event = effect ? effect->m_hookEvent : CameraEventType::BeforeOpaque;
  const bool isFirst = event == CameraEventType::BeforeTransparent;
  if (isFirst) DrawUIPostProcess(*effect);
  // The target is loaded even if it is to be cleared, as an effect may just have drawn into it.
  // Depth is saved if an effect will come between the canvases.
  BindAndClear(effect && !isFirst, true);
  Execute(*_buffer);

  FilterSettings filter{.queueMin = firstTransparent, .queueMax = lastTransparent};
  int32_t lower = camParam->sortingLayerMin;
  // Without bounds all canvases go in one draw, and there is no place between them for an effect.
  if (lower == 0 || camParam->sortingLayerMax == 0) return Draw(m_unlitDrawSettings, filter);
  const auto drawLayersUpTo = [&](int32_t last) {
    filter.layerMin = lower;
    filter.layerMax = last;
    if (lower <= last) Draw(m_unlitDrawSettings, filter);
    // Never goes back, even if the effect's layer lies below the range.
    lower = std::max(lower, last + 1);
  };
  if (effect && !isFirst) {
    const int32_t layer = effect->m_canvas->sortingLayerValue();
    // With layers 1 to 10 and the effect on 6, BeforeCanvas draws 1 to 5 before it and 6 to 10
    // after it; AfterCanvas draws 1 to 6 and then 7 to 10.
    drawLayersUpTo(event == CameraEventType::AfterCanvas ? layer : layer - 1);
    DrawUIPostProcess(*effect);
  }
  drawLayersUpTo(camParam->sortingLayerMax);
}

// Effects read a picture although no camera may have drawn one yet.
void ZarnCameraRenderer::EnsureMainRT() {
  if (pipeline->MainRtStatus().Alloced) return;
  pipeline->BindMainRT(*_buffer, true, true, true);
  ClearMainRT(RTClearFlags::All);
}

void ZarnCameraRenderer::DrawPostProcess(bool isLast) {
  // The camera is tested once more, as it may have gone while it was drawn.
  const Ptr<PostProcessStack> stack = camera ? camera->GetComponent<PostProcessStack>() : nullptr;
  if (!stack || !stack->isActiveAndEnabled()) return;
  EnsureMainRT();
  DrawStack(*stack, isLast);
}

void ZarnCameraRenderer::DrawStack(PostProcessStack& stack, bool isLast) {
  const int width = pipeline->PixelWidth, height = pipeline->PixelHeight;
  // If there is nothing to render, it leaves before the targets are swapped, but still executes
  // what Prepare has recorded.
  if (stack.IsUber() && !stack.UberRenderer().Prepare(postProcessBuffer, pipeline->ColorTarget(), width, height)) {
    return Execute(postProcessBuffer);
  }
  // The last camera reads the current target and draws to the screen. The others swap: the former
  // picture becomes the source, and ColorTarget(), asked only after the swap, is the new
  // destination.
  const PropertyId used = isLast ? pipeline->CurColorTargetID : pipeline->SwapColorRT();
  const RenderTarget source = used, destination = isLast ? RenderTarget::Camera() : pipeline->ColorTarget();
  if (stack.IsUber()) stack.UberRenderer().DoRender(postProcessBuffer, source, destination);
  else stack.Render(postProcessBuffer, source, destination, width, height);
  if (!isLast) postProcessBuffer.ReleaseTemporary(used);
  // The last stack has already put the picture on the screen, so the pipeline needn't copy it
  // there.
  pipeline->SkipFinalBlit = isLast;
  Execute(postProcessBuffer);
}

}  // namespace zarn
