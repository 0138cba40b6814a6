#pragma once

#include "engine/gfx/material.h"
#include "engine/gfx/sprite.h"

namespace zarn {

struct VFXUtils {
  // The material shows the sprite's piece of its texture.
  static void SetSpriteToMeshMaterial(Ptr<Sprite> sprite, Ptr<Material> material);
};

}  // namespace zarn
