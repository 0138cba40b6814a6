/*
 * Gives effects their common ground: a material that follows the shader, a tag, a camera and short
 * ways to blit. SetBuffer has to come before Render, as the helpers record into that buffer.
 * Render then notes the format, sets the common keyword and leaves the drawing to DoRender.
 */
#include "app/render/postprocess/post_process_base.h"

#include "app/render/pipeline/command_buffer_extensions.h"
#include "engine/core/type.h"
#include "engine/scene/game_object.h"

namespace zarn {

namespace {

std::string ClassName(const PostProcessBase& effect) {
  const Type* type = TypeOf(static_cast<const Object&>(effect));
  return type != nullptr ? std::string(type->Name()) : "";
}

}  // namespace

Ref<Material> PostProcessBase::Material() {
  // Three cases: no shader drops the material, the first shader makes one, and a later shader is
  // put into the material already there.
  if (!shader) material = nullptr;
  else if (!material) (material = MakeRef<zarn::Material>(shader))->SetName(ClassName(*this));
  else material->shader = shader;
  return material;
}

std::string PostProcessBase::Tag() {
  // A tag that was authored wins; otherwise the class name is stored in the same field and found
  // there next time.
  if (tag.empty()) tag = ClassName(*this);
  return tag;
}

Ptr<Camera> PostProcessBase::camera() {
  if (!_camera) _camera = Camera::main();
  return _camera;
}

bool PostProcessBase::Render(RenderTarget source, RenderTarget destination, int width, int height, TextureFormat format) {
  // Has to be set before DoRender, because GetRT without a format uses it.
  defaultRTForamt = format;
  if (const Ref<zarn::Material> own = Material()) MaterialExtensions::SetKeyword(*own, "QUAD_SAMPLE", quadSample);
  return DoRender(std::move(source), std::move(destination), width, height);
}

void PostProcessBase::Play(Ptr<Transform> target) {
  if (Tag() != "RadialBlur") return;
  const Ptr<Camera> eye = target ? camera() : nullptr;
  // With no target or no camera the centre falls back to the middle of the picture.
  center = eye ? eye->WorldToViewportPoint(target->position()).XY() : Vector2(0.5f, 0.5f);
}

void PostProcessBase::GetRT(PropertyId id, int width, int height, TextureFormat format) {
  buffer->GetTemporary(id, width, height, 0, FilterMode::Bilinear, format);
}

void PostProcessBase::Blit(RenderTarget source, RenderTarget destination, Ref<zarn::Material> with, int pass) {
  CommandBufferExtensions::TriangleBlit(*buffer, std::move(source), std::move(destination), std::move(with), pass);
}

// Keeps what the destination already holds, for passes that blend over it.
void PostProcessBase::BlitLoad(RenderTarget source, RenderTarget destination, Ref<zarn::Material> with, int pass) {
  CommandBufferExtensions::TriangleBlit(*buffer, std::move(source), std::move(destination), std::move(with), pass,
                                        LoadAction::Load);
}

void PostProcessBase::BlitClear(RenderTarget source, RenderTarget destination, Ref<zarn::Material> with, int pass) {
  CommandBufferExtensions::TriangleBlit(*buffer, std::move(source), std::move(destination), std::move(with), pass,
                                        LoadAction::Clear);
}

void PostProcessBase::DrawFullScreen(Ref<zarn::Material> with, int pass) { buffer->DrawFullScreen(std::move(with), pass); }

}  // namespace zarn
