/*
 * Declares a renderer that draws one sprite with a colour and two flips, and that answers for the
 * sprite's shape and its local bounds.
 */
#pragma once

#include "engine/gfx/renderer.h"
#include "engine/gfx/sprite.h"

namespace zarn {

class SpriteRenderer : public Renderer {
 public:
  SpriteRenderer();
  static Ref<Material> DefaultMaterial();  // which all sprites share that have no other

  PROPERTY SAVED Ref<Sprite> sprite() const { return ownSprite; }
  void SetSprite(Ref<Sprite> sprite);
  Color color{1, 1, 1, 1};
  bool flipX = false;
  bool flipY = false;

  HIDDEN Shape Describe() const override;
  HIDDEN Bounds LocalBounds() const override;

 private:
  Ref<Sprite> ownSprite;
};

}  // namespace zarn
