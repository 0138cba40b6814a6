/*
 * Each recording method packs its arguments and one call into a Command object and appends it to
 * the list; nothing reaches the RenderContext or its Device until the commands are run. Arguments
 * are copied into the command, since the caller's own may be gone by then. Targets given as
 * RenderTarget are resolved only during the run, so a temporary one has to exist then, not while
 * recording.
 */
#include "engine/gfx/command_buffer.h"

#include "engine/gfx/drawing_memory.h"
#include "engine/gfx/render_context.h"

namespace zarn {

// Run is const and calls a const copy of the lambda, so a command can't use itself up and may run
// repeatedly. The memory behind DrawingMemory has to outlive the commands, because the last
// shared_ptr gives its block back there.
template <class F> void CommandBuffer::Add(F call) {
  struct Call final : Command {
    explicit Call(F call) : call(std::move(call)) {}
    void Run(RenderContext& context) const override { call(context); }
    F call;
  };
  commands.push_back(std::allocate_shared<Call>(std::pmr::polymorphic_allocator<Call>(&DrawingMemory()), std::move(call)));
}

void CommandBuffer::GetTemporary(PropertyId id, int width, int height, int depthBits, FilterMode filter,
                                 TextureFormat format) {
  Add([=](RenderContext& c) { c.GetTemporary(id, width, height, depthBits, filter, format); });
}

void CommandBuffer::GetTemporaryDepth(PropertyId id, int width, int height) {
  Add([=](RenderContext& c) { c.GetTemporaryDepth(id, width, height); });
}

void CommandBuffer::ReleaseTemporary(PropertyId id) {
  Add([=](RenderContext& c) { c.ReleaseTemporary(id); });
}

void CommandBuffer::SetTarget(RenderTarget color, LoadAction load, StoreAction store) {
  // The same target serves for colour and depth, with the same load and store actions.
  SetTarget({color, load, store}, {color, load, store});
}

void CommandBuffer::SetTarget(TargetBinding color, TargetBinding depth) {
  SetTargets({{std::move(color)}, std::move(depth)});
}

void CommandBuffer::SetTargets(TargetSetup targets) {
  Add([targets = std::move(targets)](RenderContext& c) { c.SetTargets(targets); });
}

// Has to be recorded after the target is set, because setting targets makes the viewport whole
// again.
void CommandBuffer::SetViewport(RectInt pixels) {
  Add([=](RenderContext& c) { c.GetDevice().SetViewport(pixels); });
}

void CommandBuffer::Clear(bool depth, bool color, Color background) {
  Add([=](RenderContext& c) { c.GetDevice().Clear(depth, color, background); });
}

void CommandBuffer::SetGlobal(PropertyId id, RenderTarget target) {
  // Looked up while running: the name then stands for whatever target exists at that point in the
  // order of commands.
  Add([=](RenderContext& c) { c.SetGlobal(id, c.ResolveSource(target)); });
}

void CommandBuffer::SetGlobalValue(PropertyId id, PropertyValue value) {
  Add([=](RenderContext& c) { c.SetGlobal(id, value); });
}

void CommandBuffer::SetKeyword(std::string_view keyword, bool enabled) {
  // Owns a copy of the text, as a string_view could outlast what it points to. The keyword is
  // switched globally and stays so after the buffer has run, until something switches it again.
  Add([keyword = std::string(keyword), enabled](RenderContext& c) {
    if (enabled) Shader::EnableKeyword(keyword);
    else Shader::DisableKeyword(keyword);
    c.GetDevice().OnKeyword(keyword, enabled);
  });
}

void CommandBuffer::SetViewProjection(const Matrix4x4& view, const Matrix4x4& projection) {
  Add([=](RenderContext& c) { c.SetViewProjection(view, projection); });
}

void CommandBuffer::DrawMesh(Ref<Mesh> mesh, const Matrix4x4& matrix, Ref<Material> material, int submesh, int pass) {
  Add([=](RenderContext& c) {
    // A null mesh makes the command do nothing.
    if (mesh) c.DrawShape({mesh.Get(), matrix}, nullptr, material, submesh, pass, mesh->name());
  });
}

void CommandBuffer::DrawRenderer(Ptr<Renderer> renderer, Ref<Material> material, int submesh, int pass) {
  Add([=](RenderContext& c) {
    // Tested while running, since the renderer may have gone after recording. Describe then gives
    // its shape as it is at that moment.
    if (renderer) c.DrawShape(renderer->Describe(), renderer.Get(), material, submesh, pass, renderer->name());
  });
}

void CommandBuffer::DrawFullScreen(Ref<Material> material, int pass) {
  DrawMesh(Mesh::FullScreen(), {}, std::move(material), 0, pass);
}

void CommandBuffer::Copy(RenderTarget from, RenderTarget to) {
  Add([=](RenderContext& c) {
    const Ref<Texture> source = c.ResolveSource(from);
    const Ref<RenderTexture> target = c.Resolve(to);
    // Skipped when either side can't be resolved or both are the same texture.
    if (source && target && source != target) c.GetDevice().Copy(*source, target);
  });
}

void CommandBuffer::BeginSample(std::string name) {
  Add([name = std::move(name)](RenderContext& c) { c.GetDevice().BeginSample(name); });
}

void CommandBuffer::EndSample(std::string name) {
  Add([name = std::move(name)](RenderContext& c) { c.GetDevice().EndSample(name); });
}

}  // namespace zarn
