#include "engine/gfx/command_buffer.h"

#include "engine/gfx/render_context.h"

namespace zarn {

void CommandBuffer::GetTemporary(PropertyId id, int width, int height, int depthBits, FilterMode filter,
                                 TextureFormat format) {
  commands.push_back([=](RenderContext& c) { c.GetTemporary(id, width, height, depthBits, filter, format); });
}

void CommandBuffer::GetTemporaryDepth(PropertyId id, int width, int height) {
  commands.push_back([=](RenderContext& c) { c.GetTemporaryDepth(id, width, height); });
}

void CommandBuffer::ReleaseTemporary(PropertyId id) {
  commands.push_back([=](RenderContext& c) { c.ReleaseTemporary(id); });
}

void CommandBuffer::SetTarget(RenderTarget color, LoadAction load, StoreAction store) {
  SetTarget({color, load, store}, {color, load, store});
}

void CommandBuffer::SetTarget(TargetBinding color, TargetBinding depth) {
  SetTargets({{std::move(color)}, std::move(depth)});
}

void CommandBuffer::SetTargets(TargetSetup targets) {
  if (targets.colors.size() > 4) throw ArgumentError("At most 4 targets can be drawn into at once.");
  commands.push_back([targets = std::move(targets)](RenderContext& c) { c.SetTargets(targets); });
}

void CommandBuffer::SetViewport(RectInt pixels) {
  commands.push_back([=](RenderContext& c) { c.GetDevice().SetViewport(pixels); });
}

void CommandBuffer::Clear(bool depth, bool color, Color background) {
  commands.push_back([=](RenderContext& c) { c.GetDevice().Clear(depth, color, background); });
}

void CommandBuffer::SetGlobal(PropertyId id, RenderTarget target) {
  commands.push_back([=](RenderContext& c) { c.SetGlobal(id, c.ResolveSource(target)); });
}

void CommandBuffer::SetGlobalValue(PropertyId id, PropertyValue value) {
  commands.push_back([=](RenderContext& c) { c.SetGlobal(id, value); });
}

void CommandBuffer::SetKeyword(std::string_view keyword, bool enabled) {
  commands.push_back([keyword = std::string(keyword), enabled](RenderContext& c) {
    if (enabled) Shader::EnableKeyword(keyword);
    else Shader::DisableKeyword(keyword);
    c.GetDevice().OnKeyword(keyword, enabled);
  });
}

void CommandBuffer::SetViewProjection(const Matrix4x4& view, const Matrix4x4& projection) {
  commands.push_back([=](RenderContext& c) { c.SetViewProjection(view, projection); });
}

void CommandBuffer::DrawMesh(Ref<Mesh> mesh, const Matrix4x4& matrix, Ref<Material> material, int submesh, int pass) {
  commands.push_back([=](RenderContext& c) {
    if (mesh) c.DrawShape({mesh.Get(), matrix}, nullptr, material, submesh, pass, mesh->name());
  });
}

void CommandBuffer::DrawRenderer(Ptr<Renderer> renderer, Ref<Material> material, int submesh, int pass) {
  commands.push_back([=](RenderContext& c) {
    if (renderer) c.DrawShape(renderer->Describe(), renderer.Get(), material, submesh, pass, renderer->name());
  });
}

void CommandBuffer::DrawFullScreen(Ref<Material> material, int pass) {
  DrawMesh(Mesh::FullScreen(), {}, std::move(material), 0, pass);
}

void CommandBuffer::Copy(RenderTarget from, RenderTarget to) {
  commands.push_back([=](RenderContext& c) {
    const Ref<Texture> source = c.ResolveSource(from);
    const Ref<RenderTexture> target = c.Resolve(to);
    if (source && target && source != target) c.GetDevice().Copy(*source, target);
  });
}

void CommandBuffer::BeginSample(std::string name) {
  commands.push_back([name = std::move(name)](RenderContext& c) { c.GetDevice().BeginSample(name); });
}

void CommandBuffer::EndSample(std::string name) {
  commands.push_back([name = std::move(name)](RenderContext& c) { c.GetDevice().EndSample(name); });
}

}  // namespace zarn
