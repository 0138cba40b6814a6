/*
 * Builds the sprites and the scene that the drawing tests share. MakeSprite paints a texture,
 * AddSprite puts a sprite on an object of its own, and MakeSpriteScene combines them, so a change
 * here shows in both the picture and the trace.
 */
#pragma once

#include <string>

#include "engine/gfx/line_renderer.h"
#include "engine/gfx/sprite_renderer.h"
#include "engine/scene/game_object.h"

namespace zarn {

// 8 × 8 pixels: a frame of the colour around a white middle, the lower left corner black.
inline Ref<Sprite> MakeSprite(Color color, float pixelsPerUnit = 4) {
  // At 4 pixels per unit the sprite is 2 units wide.
  Ref<Texture2D> texture = MakeRef<Texture2D>(8, 8);
  texture->filterMode = FilterMode::Point;
  for (int y = 0; y < 8; ++y) {
    for (int x = 0; x < 8; ++x) {
      const bool isMiddle = x > 1 && x < 6 && y > 1 && y < 6;
      // The black corner shows which way a sprite is flipped or turned.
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

// Drawn as a picture by one test, and as lines of text by another.
inline void MakeSpriteScene() {
  // Sprites of the same texture can share a draw call.
  const Ref<Sprite> red = MakeSprite({1, 0, 0}), green = MakeSprite({0, 1, 0});
  AddSprite("Plain", red, {-6, 2});
  AddSprite("Flipped", red, {-3, 2})->flipX = true;
  AddSprite("Tinted", red, {0, 2})->color = {0.5f, 0.5f, 1, 0.5f};
  auto turned = AddSprite("Turned", green, {3, 2});
  turned->transform().SetLocalEulerAngles({0, 0, 30});
  turned->transform().SetLocalScale({1.5f, 1, 1});
  // Overlaps Below and is added first, so only the sorting order puts it on top.
  AddSprite("Above", green, {-5, -2})->sortingOrder = 2;
  AddSprite("Below", red, {-4, -2.5f})->sortingOrder = 1;
  // Beyond the camera's view, so culling must drop it.
  AddSprite("Outside", red, {40, 0});
  Ptr<LineRenderer> line = GameObject::Create("Line")->AddComponent<LineRenderer>();
  line->SetPositions({{0, -3}, {3, -1}, {6, -3}});
  line->startWidth = 0.2f;
  line->endWidth = 0.6f;
  line->endColor = {1, 1, 0};
}

}  // namespace zarn
