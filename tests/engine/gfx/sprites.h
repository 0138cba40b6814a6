#pragma once

#include <string>

#include "engine/gfx/sprite_renderer.h"
#include "engine/scene/game_object.h"

namespace zarn {

// 8 × 8 pixels: a frame of the colour around a white middle, the lower left corner black.
inline Ref<Sprite> MakeSprite(Color color, float pixelsPerUnit = 4) {
  Ref<Texture2D> texture = MakeRef<Texture2D>(8, 8);
  texture->filterMode = FilterMode::Point;
  for (int y = 0; y < 8; ++y) {
    for (int x = 0; x < 8; ++x) {
      const bool isMiddle = x > 1 && x < 6 && y > 1 && y < 6;
      texture->SetPixel(x, y, x < 2 && y < 2 ? Color::Black() : isMiddle ? Color::White() : color);
    }
  }
  return MakeRef<Sprite>(texture, pixelsPerUnit);
}

inline Ptr<SpriteRenderer> AddSprite(const std::string& name, Ref<Sprite> sprite, Vector3 position = {}) {
  Ptr<GameObject> object = GameObject::Create(name);
  object->transform().SetPosition(position);
  Ptr<SpriteRenderer> renderer = object->AddComponent<SpriteRenderer>();
  renderer->SetSprite(std::move(sprite));
  return renderer;
}

}  // namespace zarn
