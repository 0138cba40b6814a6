#pragma once

#include "engine/gfx/renderer.h"
#include "engine/gfx/sprite.h"

namespace zarn {

class SpriteRenderer : public Renderer {
 public:
  SpriteRenderer();  // with the material that all sprites share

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
