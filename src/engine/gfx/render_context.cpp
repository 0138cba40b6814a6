/*
 * Carries out what pipelines and command buffers ask for. Cull picks renderers and notifies them,
 * a camera or overlay setup binds the target and sets the global values of the view, and Draw
 * passes the surviving renderers to a DrawList. The setup made last decides what
 * RenderTarget::Camera() means, through cameraTarget. Temporary targets are kept by property
 * number and are also global textures under it; released ones wait in a free list for reuse until
 * EndFrame drops them.
 */
#include "engine/gfx/render_context.h"

#include <algorithm>

#include "engine/core/format.h"
#include "engine/core/frame_time.h"
#include "engine/core/text.h"
#include "engine/gfx/draw_list.h"
#include "engine/gfx/fog.h"
#include "engine/gfx/projection.h"
#include "engine/scene/game_object.h"

namespace zarn {

namespace {

const PropertyId viewProjectionId = PropertyToID("_ViewProjection"), viewId = PropertyToID("_View"),
                 cameraPositionId = PropertyToID("_CameraPosition"), timeId = PropertyToID("_Time"),
                 fogColorId = PropertyToID("_FogColor"), fogRangeId = PropertyToID("_FogRange");

// "q2501-3000 layers 1-4 [OutLine,SRPUnlit]"
std::string DescribeDraw(const DrawSettings& settings, const FilterSettings& filter) {
  std::string text;
  // Ranges at their defaults are left out, so an unfiltered draw shows just its tags.
  if (filter.queueMin > 0 || filter.queueMax < 5000) text += Format("q{0}-{1} ", filter.queueMin, filter.queueMax);
  if (filter.layerMin > INT32_MIN || filter.layerMax < INT32_MAX) {
    text += Format("layers {0}-{1} ", filter.layerMin, filter.layerMax);
  }
  return text + "[" + Join(settings.tags, ",") + "]";
}

bool IsDepth(const RenderTexture& texture) { return dynamic_cast<const DepthTexture*>(&texture) != nullptr; }

}  // namespace

// The member screen copies the parameter before cameraTarget moves from it. This depends on screen
// being declared first in the class.
RenderContext::RenderContext(Device& device, Ref<RenderTexture> screen)
    : device(device), screen(screen), cameraTarget(std::move(screen)) {}

void RenderContext::SetScreen(Ref<RenderTexture> texture) {
  // A camera's own target texture stays in place; the change is followed just when the old screen
  // was the target. The comparison must come before screen is replaced.
  if (cameraTarget == screen) cameraTarget = texture;
  screen = std::move(texture);
}

std::optional<CullParameters> RenderContext::GetCullParameters(Ptr<Camera> camera) const {
  if (!camera || camera->pixelWidth() <= 0 || camera->pixelHeight() <= 0) return std::nullopt;
  return CullParameters{camera, camera->cullingMask};
}

CullResults RenderContext::Cull(const CullParameters& parameters) {
  CullResults results;
  // Stays empty without a camera, and from then on tells the two kinds of culling apart.
  std::optional<Frustum> frustum;
  if (parameters.camera) {
    frustum.emplace(parameters.camera->projectionMatrix() * parameters.camera->worldToCameraMatrix());
  }
  for (const Ptr<Renderer>& renderer : Renderer::Enabled()) {
    // Equal values mean the wrong kind: an overlay renderer for a camera, or an ordinary one for
    // the overlay.
    if (renderer->IsOverlay() == frustum.has_value()) continue;
    if (!renderer->IsOnLayer(parameters.cullingMask)) continue;
    // Overlay renderers are taken without a test of their bounds.
    if (!frustum || frustum->Touches(renderer->bounds())) results.renderers.push_back(renderer);
  }
  device.OnCull(parameters.camera ? parameters.camera->name() : "overlay", results.renderers.size());
  // These run code of the game: anything may be gone afterwards.
  for (const Ptr<Renderer>& renderer : results.renderers) {
    // The pointer is tested again on the next line, because MarkSeen can call OnBecameVisible,
    // which may destroy the renderer.
    if (renderer) renderer->MarkSeen();
    if (renderer) renderer->Notify(&Component::OnWillRender);
  }
  return results;
}

// The camera is used without a check, so it must still be alive. Culling runs game code, which is
// why callers have to test it again after that.
void RenderContext::SetupCamera(Ptr<Camera> camera) {
  const Rect pixels = camera->pixelRect();
  SetCameraTarget(camera->targetTexture ? camera->targetTexture : screen,
                  {static_cast<int>(pixels.x), static_cast<int>(pixels.y), static_cast<int>(pixels.width),
                   static_cast<int>(pixels.height)});
  SetViewProjection(camera->worldToCameraMatrix(), camera->projectionMatrix());
  const Vector3 position = camera->transform().position();
  Shader::Globals().SetVector(cameraPositionId, {position.x, position.y, position.z, 1});
  // Fog is read at each camera setup, so a change made between two cameras counts from the second
  // one.
  Shader::Globals().SetColor(fogColorId, Fog::color);
  Shader::Globals().SetVector(fogRangeId, {Fog::density, Fog::linearStartDistance, Fog::linearEndDistance, 0});
}

void RenderContext::SetupOverlay() {
  SetCameraTarget(screen, {0, 0, screen->width(), screen->height()});
  constexpr float depth = 10000;  // what is turned towards or away from the viewer is still seen
  // One unit is one pixel: on a screen 800 wide, x = 0 lands at -1 and x = 800 at 1. With the
  // planes at -10000 and 10000, Z 0 lands in the middle of the depth range.
  SetViewProjection(
      {}, Orthographic({0, 0, static_cast<float>(screen->width()), static_cast<float>(screen->height())}, -depth, depth));
}

void RenderContext::SetCameraTarget(Ref<RenderTexture> target, RectInt viewport) {
  // Must be stored before SetTargets, which resolves RenderTarget::Camera() to it. The bindings
  // use the default Load, so the earlier contents remain until something clears them.
  cameraTarget = std::move(target);
  SetTargets({{{RenderTarget::Camera()}}, {RenderTarget::Camera()}});
  device.SetViewport(viewport);
  Shader::Globals().SetVector(timeId, {static_cast<float>(FrameTime::time), static_cast<float>(FrameTime::unscaledTime),
                                       FrameTime::deltaTime, FrameTime::unscaledDeltaTime});
}

void RenderContext::SetViewProjection(const Matrix4x4& view, const Matrix4x4& projection) {
  Shader::Globals().SetMatrix(viewId, view);
  // The view is applied first, then the projection.
  Shader::Globals().SetMatrix(viewProjectionId, projection * view);
}

void RenderContext::Draw(const CullResults& results, const DrawSettings& settings, const FilterSettings& filter) {
  DrawList list(device, settings, filter);
  for (const Ptr<Renderer>& renderer : results.renderers) {
    // Renderers may have been destroyed or disabled since culling, so they are tested again.
    if (renderer && renderer->isActiveAndEnabled()) renderer->Guarded([&] { list.Add(*renderer); });
  }
  // The description is put together just when the device writes things down, which spares the
  // string work otherwise.
  if (device.WritesDown()) device.BeginObjects(DescribeDraw(settings, filter));
  list.Draw(*stream);
  if (device.WritesDown()) device.EndObjects();
}

void RenderContext::DrawShape(const Renderer::Shape& shape, const Renderer* renderer, const Ref<Material>& material,
                              int submesh, int pass, std::string_view name) {
  if (shape.mesh == nullptr || !material || !material->shader || shape.mesh->Triangles(submesh).empty()) return;
  // The call holds raw pointers, one of them to this method's own name parameter, so it must not
  // be kept beyond the return.
  DrawCall call{.mesh = shape.mesh,
                .submesh = submesh,
                .matrix = shape.matrix,
                .tint = shape.tint,
                .shader = material->shader.Get(),
                .keywords = KeywordsOf(*material),
                .own = renderer != nullptr ? &renderer->Properties() : nullptr,
                .beside = renderer != nullptr ? renderer->BesideMaterial(*material) : nullptr,
                .material = material.Get(),
                .names = {&name, 1}};
  // A negative pass stands for all of them. With 3 passes, last is 2: pass -1 draws 0, 1 and 2,
  // pass 1 draws itself alone, and pass 3 draws nothing.
  const int last = material->shader->Passes().Count() - 1;
  if (pass > last) return;
  for (call.pass = std::max(pass, 0); call.pass <= (pass < 0 ? last : pass); ++call.pass) device.Draw(call);
}

void RenderContext::Execute(const CommandBuffer& buffer) {
  // Index and size are read anew in each round, so commands appended during the run would be
  // carried out too.
  for (size_t i = 0; i < buffer.commands.size(); ++i) buffer.commands[i]->Run(*this);
}

void RenderContext::Submit() { device.Submit(); }

void RenderContext::EndFrame() {
  constexpr int patience = 3;  // frames; windows that change size shouldn't pile up targets
  // The count starts at 0 on release and rises here, so an unused target outlasts three calls and
  // goes in the fourth.
  std::erase_if(freeTargets, [](FreeTarget& target) { return ++target.unusedFrames > patience; });
}

Ref<Texture> RenderContext::ResolveSource(const RenderTarget& target) const {
  // A dead texture has to end here as null. Its temporary may be None as well, and would otherwise
  // resolve to the camera's target.
  if (target.isTexture) return target.texture ? target.texture : nullptr;
  if (target.temporary == PropertyId::None) return cameraTarget;
  const auto found = temporaries.find(target.temporary);
  return found != temporaries.end() ? found->second : nullptr;
}

Ref<RenderTexture> RenderContext::Resolve(const RenderTarget& target) const {
  // A texture that can't be drawn into fails the cast and becomes null.
  return Ref<RenderTexture>(dynamic_cast<RenderTexture*>(ResolveSource(target).Get()));
}

void RenderContext::GetTemporary(PropertyId id, int width, int height, int depthBits, FilterMode filter,
                                 TextureFormat format) {
  // Sizes that were halved down to 0 still give a target of one pixel.
  width = std::max(width, 1);
  height = std::max(height, 1);
  TakeTemporary(
      id, filter,
      [&](const RenderTexture& free) {
        // The filter isn't compared, since TakeTemporary sets it afterwards. Of depth, just its
        // presence counts, not the number of bits. A DepthTexture has depth too and must be
        // excluded by its type.
        return free.width() == width && free.height() == height && free.format() == format &&
               free.hasDepth() == (depthBits > 0) && !IsDepth(free);
      },
      [&] { return MakeRef<RenderTexture>(width, height, depthBits, format); });
}

void RenderContext::GetTemporaryDepth(PropertyId id, int width, int height) {
  width = std::max(width, 1);
  height = std::max(height, 1);
  TakeTemporary(
      id, FilterMode::Point,
      [&](const RenderTexture& free) { return free.width() == width && free.height() == height && IsDepth(free); },
      [&] { return Ref<RenderTexture>(MakeRef<DepthTexture>(width, height)); });
}

template <class Fits, class Make> void RenderContext::TakeTemporary(PropertyId id, FilterMode filter, Fits fits, Make make) {
  // Released first, so that a second request under the same id can reuse the target it already
  // had. A reused target isn't cleared here, so callers can't count on its contents.
  ReleaseTemporary(id);
  Ref<RenderTexture> target;
  const auto found =
      std::find_if(freeTargets.begin(), freeTargets.end(), [&](const FreeTarget& free) { return fits(*free.texture); });
  if (found != freeTargets.end()) {
    target = found->texture;
    freeTargets.erase(found);
  } else {
    target = make();
  }
  if (target->name() != PropertyName(id)) target->SetName(PropertyName(id));
  target->filterMode = filter;
  temporaries[id] = target;
  Shader::Globals().SetTexture(id, target);
  device.OnTemporary(id, *target);
}

void RenderContext::ReleaseTemporary(PropertyId id) {
  const auto found = temporaries.find(id);
  if (found == temporaries.end()) return;
  device.OnRelease(id);
  // Another texture may have been set under this id meanwhile, and that one must stay. The
  // comparison has to come before the target is moved into the free list.
  if (Shader::Globals().GetTexture(id) == found->second) Shader::Globals().Remove(id);
  freeTargets.push_back({std::move(found->second)});
  temporaries.erase(found);
}

void RenderContext::SetTargets(const TargetSetup& setup) {
  FixedList<DeviceTarget, 4> colors;
  // All colours are resolved before the device is touched, so an exception leaves its targets as
  // they were.
  for (const TargetBinding& binding : setup.colors) {
    Ref<RenderTexture> texture = Resolve(binding.target);
    // Drawing elsewhere instead would spoil another picture.
    if (!texture)
      throw InvalidOperationError(Format("The target {0} doesn't exist.", PropertyName(binding.target.temporary)));
    colors.push_back({std::move(texture), binding.load, binding.store});
  }
  // Unlike a colour, a depth target that doesn't resolve is passed on as null without an
  // exception.
  device.SetTargets({colors.data(), colors.size()}, {Resolve(setup.depth.target), setup.depth.load, setup.depth.store});
}

void RenderContext::SetGlobal(PropertyId id, PropertyValue value) {
  // The device is told first, because the value may be moved away below.
  device.OnGlobal(id, value);
  const auto* texture = std::get_if<Ref<Texture>>(&value);
  if (texture != nullptr && !*texture) Shader::Globals().Remove(id);  // the shaders' own defaults count again
  else Shader::Globals().Set(id, std::move(value));
}

}  // namespace zarn
