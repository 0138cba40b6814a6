/*
 * Writes the place, offset, range and colour of a light into a renderer's material at every
 * update, so a moved object or a changed field needs no further call.
 */
#include "app/render/pipeline/deferred_light.h"

#include "app/render/pipeline/shader_id.h"
#include "engine/scene/game_object.h"

namespace zarn {

void DeferredLight::Awake() {
  if (targetRenderer) targetRenderer->material();  // a copy, which Update writes into
}

void DeferredLight::Update() {
  const Ref<Material> material = targetRenderer ? targetRenderer->sharedMaterial() : nullptr;
  // Without a renderer or a material there is nowhere to write.
  if (!material) return;
  const Vector3 place = transform().position();
  material->SetVector(ShaderID::LightPosition, {place.x, place.y, place.z, 0});
  material->SetVector(ShaderID::LightOffset, {lightOffset.x, lightOffset.y, lightOffset.z, 0});
  material->SetFloat(ShaderID::LightRange, lightRange);
  material->SetColor(ShaderID::LightColor, lightColor);
}

}  // namespace zarn
