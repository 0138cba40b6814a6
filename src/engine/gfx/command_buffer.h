#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/gfx/material.h"
#include "engine/gfx/mesh.h"
#include "engine/gfx/render_target.h"
#include "engine/gfx/renderer.h"

namespace zarn {

class RenderContext;

// Records drawing commands; RenderContext::Execute runs them, as often as one likes. Materials, meshes and
// renderers are looked at then, not now.
class CommandBuffer {
 public:
  explicit CommandBuffer(std::string name = {}) : name(std::move(name)) {}

  std::string name;

  // A target that is also the global texture of that name. It lives until it is released, also over several
  // frames. Taking a name again replaces its target; releasing what isn't there does nothing.
  void GetTemporary(PropertyId id, int width, int height, int depthBits = 0, FilterMode filter = FilterMode::Bilinear,
                    TextureFormat format = TextureFormat::RGBA32);
  void GetTemporaryDepth(PropertyId id, int width, int height);
  void ReleaseTemporary(PropertyId id);

  // The viewport becomes the whole target.
  void SetTarget(RenderTarget color, LoadAction load = LoadAction::Load, StoreAction store = StoreAction::Store);
  void SetTarget(TargetBinding color, TargetBinding depth);
  void SetTargets(TargetSetup targets);
  void SetViewport(RectInt pixels);  // from the lower left
  void Clear(bool depth, bool color, Color background);

  void SetGlobal(PropertyId id, float value) { SetGlobalValue(id, value); }
  void SetGlobal(PropertyId id, Vector4 value) { SetGlobalValue(id, value); }
  void SetGlobal(PropertyId id, Color value) { SetGlobalValue(id, value.ToVector()); }
  void SetGlobal(PropertyId id, const Matrix4x4& value) { SetGlobalValue(id, value); }
  void SetGlobal(PropertyId id, Ref<Texture> value) { SetGlobalValue(id, std::move(value)); }
  void SetGlobal(PropertyId id, Ref<RenderTexture> value) { SetGlobalValue(id, Ref<Texture>(value)); }
  void SetGlobal(PropertyId id, RenderTarget target);
  void SetKeyword(std::string_view keyword, bool enabled);
  // From the world to the camera, and from there to clip space.
  void SetViewProjection(const Matrix4x4& view, const Matrix4x4& projection);

  // Pass -1 means all passes.
  void DrawMesh(Ref<Mesh> mesh, const Matrix4x4& matrix, Ref<Material> material, int submesh = 0, int pass = -1);
  void DrawRenderer(Ptr<Renderer> renderer, Ref<Material> material, int submesh = 0, int pass = -1);
  // One pass over the whole target.
  void DrawFullScreen(Ref<Material> material, int pass = 0);
  void Copy(RenderTarget from, RenderTarget to);

  void BeginSample(std::string name);
  void EndSample(std::string name);

  void Reset() { commands.clear(); }
  size_t CommandCount() const { return commands.size(); }

 private:
  friend class RenderContext;
  struct Command {
    virtual ~Command() = default;
    virtual void Run(RenderContext& context) const = 0;
  };
  template <class F> void Add(F call);

  void SetGlobalValue(PropertyId id, PropertyValue value);

  std::vector<std::shared_ptr<const Command>> commands;
};

}  // namespace zarn
