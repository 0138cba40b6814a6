#pragma once

#include "engine/gfx/command_buffer.h"
#include "engine/gfx/render_context.h"

namespace zarn {

// What every pass of the pipeline needs. Whoever draws a whole picture draws one large triangle.
struct CommandBufferExtensions {
  static void Execute(CommandBuffer& buffer, RenderContext& context);  // and empties it
  static void ExecuteImmediate(CommandBuffer& buffer);                 // nothing in a program that doesn't draw

  // The source is "_MainTex" meanwhile. Without a material it is copied.
  static void TriangleBlit(CommandBuffer& buffer, RenderTarget source, RenderTarget destination,
                           Ref<Material> material = nullptr, int pass = 0, LoadAction load = LoadAction::DontCare);
  static void DrawFullScreen(CommandBuffer& buffer, RenderTarget source);
  static void DrawFullScreen(CommandBuffer& buffer, Ref<Material> material) {
    buffer.DrawFullScreen(std::move(material), -1);
  }
  static void ClearMRT4(CommandBuffer& buffer, Color color0, Color color1, Color color2, Color color3);

  static void BeginSampleDebug(CommandBuffer& buffer, std::string name) { buffer.BeginSample(std::move(name)); }
  static void EndSampleDebug(CommandBuffer& buffer, std::string name) { buffer.EndSample(std::move(name)); }

  static const Ref<Material>& BlitCopy();
};

struct RendererExtensions {
  // Its own copies, or those that it shares with others.
  static List<Ref<Material>> GetMats(Renderer& renderer, bool instance) {
    return instance ? renderer.materials() : renderer.sharedMaterials;
  }
  static void GetMats(Renderer& renderer, bool instance, List<Ref<Material>>& materials) {
    materials = GetMats(renderer, instance);
  }
  static Ref<Material> GetMat(Renderer& renderer, bool instance) {
    return instance ? renderer.material() : renderer.sharedMaterial();
  }
};

struct MaterialExtensions {
  static void SetKeyword(Material& material, std::string_view keyword, bool enable) {
    if (enable) material.EnableKeyword(keyword);
    else material.DisableKeyword(keyword);
  }
};

}  // namespace zarn
