/*
 * Submits command buffers and records full-screen draws. A blit sets the target, publishes the
 * source as the global main texture, draws, and takes the global away again. The two materials
 * used here are made at the first call that needs them and then shared by later calls.
 */
#include "app/render/pipeline/command_buffer_extensions.h"

#include "app/render/pipeline/shader_id.h"
#include "engine/gfx/graphics.h"

namespace zarn {

void CommandBufferExtensions::Execute(CommandBuffer& buffer, RenderContext& context) {
  context.Execute(buffer);
  // Emptied at once, so the caller can record into the same buffer without sending the earlier
  // commands twice.
  buffer.Reset();
}

void CommandBufferExtensions::ExecuteImmediate(CommandBuffer& buffer) {
  if (Graphics* graphics = Graphics::Current()) graphics->Context().Execute(buffer);
  // Also without graphics, or the commands would pile up from call to call.
  buffer.Reset();
}

const Ref<Material>& CommandBufferExtensions::BlitCopy() {
  // The pointer is never deleted, so no destructor runs for it when the program ends.
  static auto* material = new Ref<Material>(MakeRef<Material>("Hidden/Moxa/BlitCopy"));
  return *material;
}

void CommandBufferExtensions::TriangleBlit(CommandBuffer& buffer, RenderTarget source, RenderTarget destination,
                                           Ref<Material> material, int pass, LoadAction load) {
  buffer.SetTarget(std::move(destination), load);
  buffer.SetGlobal(ShaderID::MainTex, std::move(source));
  buffer.DrawFullScreen(material ? std::move(material) : BlitCopy(), pass);
  buffer.SetGlobal(ShaderID::MainTex, Ref<Texture>());  // everything without a texture of its own would show it
}

void CommandBufferExtensions::DrawFullScreen(CommandBuffer& buffer, RenderTarget source) {
  buffer.SetGlobal(ShaderID::MainTex, std::move(source));
  buffer.DrawFullScreen(BlitCopy(), -1);
  buffer.SetGlobal(ShaderID::MainTex, Ref<Texture>());
}

void CommandBufferExtensions::ClearMRT4(CommandBuffer& buffer, Color color0, Color color1, Color color2, Color color3) {
  static auto* material = new Ref<Material>(MakeRef<Material>("Custom/ClearMRT"));
  // The colours go in as globals and stay set after the draw.
  buffer.SetGlobal(ShaderID::Color0, color0);
  buffer.SetGlobal(ShaderID::Color1, color1);
  buffer.SetGlobal(ShaderID::Color2, color2);
  buffer.SetGlobal(ShaderID::Color3, color3);
  buffer.DrawFullScreen(*material);
}

}  // namespace zarn
