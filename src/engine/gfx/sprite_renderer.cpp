/*
 * Draws a sprite with a material that all sprite renderers begin with. SetSprite puts the texture
 * into the renderer's own properties, so different sprites can share that material.
 */
#include "engine/gfx/sprite_renderer.h"

#include "engine/scene/game_object.h"

namespace zarn {

namespace {

const PropertyId mainTexture = PropertyToID("_MainTex");

}  // namespace

Ref<Material> SpriteRenderer::DefaultMaterial() {
  static auto* material = new Ref<Material>(MakeRef<Material>("Sprite"));
  return *material;
}

SpriteRenderer::SpriteRenderer() { sharedMaterials = {DefaultMaterial()}; }

void SpriteRenderer::SetSprite(Ref<Sprite> sprite) {
  ownSprite = std::move(sprite);
  if (ownSprite && ownSprite->texture) Properties().SetTexture(mainTexture, ownSprite->texture);
  else Properties().Remove(mainTexture);
}

Renderer::Shape SpriteRenderer::Describe() const {
  if (!ownSprite) return {};
  const Matrix4x4& place = transform().localToWorldMatrix();
  const Vector3 flip(flipX ? -1.0f : 1.0f, flipY ? -1.0f : 1.0f, 1);
  // The flip stands on the right, so it acts first and mirrors the sprite around its pivot before
  // the object's place applies.
  return {ownSprite->GetMesh().Get(), flipX || flipY ? place * Matrix4x4::Trs({}, {}, flip) : place, color};
}

Bounds SpriteRenderer::LocalBounds() const {
  if (!ownSprite) return {};
  Bounds box = ownSprite->bounds();
  // Mirroring moves the centre, say from 1 to -1, but keeps the size.
  if (flipX) box.center.x = -box.center.x;
  if (flipY) box.center.y = -box.center.y;
  return box;
}

}  // namespace zarn
