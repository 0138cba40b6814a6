#pragma once

#include "engine/gfx/property.h"
#include "engine/gfx/sprite.h"
#include "engine/scene/component.h"
#include "engine/ui/canvas_part.h"
#include "engine/ui/events/event_handlers.h"

namespace zarn {

// Shows its object and everything below it only within its rectangle. Pointers don't reach what is cut off.
class RectMask : public Component, public CanvasPart, public IRaycastFilter {
 public:
  Vector4 insets;  // how far it ends within the rectangle: left, bottom, right, top

  // Tells shaders what is to be seen; `mask` may be null.
  HIDDEN static void Apply(const Ptr<RectMask>& mask, PropertySheet& properties);

  HIDDEN bool IsRaycastLocationValid(Vector2 screenPoint, Ptr<Camera> camera) const override;
  HIDDEN void Change(CanvasSetting& setting) override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 protected:
  // Whose alpha is multiplied with everything. Null: it has none.
  virtual Ref<Texture> ShapeTexture() const { return nullptr; }
  virtual Rect ShapePart() const { return {0, 0, 1, 1}; }  // of the texture

 private:
  Rect OwnRect() const;
  void Refresh();

  Ptr<RectMask> outer;
  Rect seen;  // what all masks together leave, in the space of this one
  Matrix4x4 place;
  Ref<Texture> texture;
  Matrix4x4 texturePlace;
  int refreshedIn = -1;  // the frame
};

// Also fades what is below it, by the alpha of a picture that is stretched over the rectangle.
class SoftMask final : public RectMask {
 public:
  Ref<Sprite> sprite;
  Ref<Texture> texture;  // when there is no sprite

 private:
  Ref<Texture> ShapeTexture() const override { return sprite ? Ref<Texture>(sprite->texture) : texture; }
  Rect ShapePart() const override { return sprite ? sprite->uvRect() : Rect(0, 0, 1, 1); }
};

}  // namespace zarn
