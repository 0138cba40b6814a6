/*
 * Finds the values a draw call works with and keeps the load counters of a Device.
 */
#include "engine/gfx/device.h"

namespace zarn {

// The nearest source wins: the renderer's own sheet, the one beside the material, the material,
// the globals, then the shader's default. The pointer leads into that source, so use it before the
// source changes.
const PropertyValue* FindValue(const DrawCall& call, PropertyId id) {
  const PropertyValue* found = call.own != nullptr ? call.own->FindOwn(id) : nullptr;
  if (found == nullptr && call.beside != nullptr) found = call.beside->FindOwn(id);
  if (found == nullptr && call.material != nullptr) found = call.material->FindOwn(id);
  if (found == nullptr) found = Shader::Globals().FindOwn(id);
  if (found != nullptr) return found;
  const Shader::Property* property = call.shader->FindProperty(id);
  return property != nullptr ? &property->standard : nullptr;
}

// Needs a real pass index; -1 for all passes isn't allowed here. A property that is missing or
// isn't a float counts as 0.
float StateValue(const DrawCall& call, RenderState::Setting setting) {
  const RenderState::Value& value = call.shader->Passes()[static_cast<size_t>(call.pass)].state.values[setting];
  if (value.property == PropertyId::None) return value.number;
  const PropertyValue* found = FindValue(call, value.property);
  const float* number = found != nullptr ? std::get_if<float>(found) : nullptr;
  return number != nullptr ? *number : 0;
}

void Device::Count(const DrawCall& call) {
  ++load.drawCalls;
  load.vertices += call.mesh->vertexCount();
  // Shaders A, A, B, A count as three changes if another came before.
  if (std::exchange(lastShader, call.shader) != call.shader) ++load.shaderChanges;
}

}  // namespace zarn
