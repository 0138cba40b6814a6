#pragma once

#include <string>

#include "engine/assets/basic_assets.h"
#include "engine/gfx/camera.h"
#include "engine/gfx/command_buffer.h"

namespace zarn {

// An effect over a whole picture. It is authored data: stacks that name the same effect share it.
class PostProcessBase : public DataAsset {
 public:
  Ref<Shader> shader;
  bool quadSample = true;
  Vector2 center{0.5f, 0.5f};  // of effects that have one, in the camera's viewport
  std::string tag;

  PROPERTY Ref<zarn::Material> Material();  // made from the shader; null without one
  PROPERTY std::string Tag();               // the name of the class, when there is no other
  PROPERTY Ptr<Camera> camera();
  void SetCamera(Ptr<Camera> camera) { _camera = std::move(camera); }

  HIDDEN void SetBuffer(CommandBuffer& buffer) { this->buffer = &buffer; }
  // False: nothing was drawn.
  HIDDEN bool Render(RenderTarget source, RenderTarget destination, int width, int height, TextureFormat format);
  HIDDEN virtual bool DoRender(RenderTarget source, RenderTarget destination, int width, int height) = 0;

  Vector2 GetCenterWithOffset(Vector2 offset, Vector2 scale) const {
    constexpr float half = 0.5f;
    return offset + scale * (center - Vector2(half, half)) + Vector2(half, half);
  }
  void Play(Ptr<Transform> target);  // a radial blur goes out from there
  void Stop() {}

 protected:
  void GetRT(PropertyId id, int width, int height) { GetRT(id, width, height, defaultRTForamt); }
  void GetRT(PropertyId id, int width, int height, TextureFormat format);
  void ReleaseRT(PropertyId id) { buffer->ReleaseTemporary(id); }
  void Blit(RenderTarget source, RenderTarget destination, Ref<zarn::Material> material, int pass);
  void BlitLoad(RenderTarget source, RenderTarget destination, Ref<zarn::Material> material, int pass);
  void BlitClear(RenderTarget source, RenderTarget destination, Ref<zarn::Material> material, int pass);
  void SetRt(RenderTarget destination, LoadAction load = LoadAction::DontCare) {
    buffer->SetTarget(std::move(destination), load);
  }
  void DrawFullScreen(Ref<zarn::Material> material, int pass);

  TextureFormat defaultRTForamt = TextureFormat::RGBA32;  // of the present picture
  CommandBuffer* buffer = nullptr;                        // of the present picture

 private:
  Ref<zarn::Material> material;
  Ptr<Camera> _camera;
};

// An effect that can also be drawn in one pass together with others: it prepares what it needs, and switches its
// part of the common shader on.
class IUberPostProcessComponent {
 public:
  virtual ~IUberPostProcessComponent() = default;
  HIDDEN virtual bool Prepare(RenderTarget source, int width, int height) = 0;
  HIDDEN virtual void UpdateProperties(Material& material) = 0;
  HIDDEN virtual void CleanUp(Material& material) = 0;
  HIDDEN virtual std::string_view Keyword() const = 0;  // may be empty
};

}  // namespace zarn
