#pragma once

#include "engine/gfx/mesh.h"
#include "engine/gfx/texture.h"

namespace zarn {

// A part of a texture, with the size that it has in the world.
class Sprite : public NamedObject {
 public:
  Sprite() = default;
  explicit Sprite(Ref<Texture2D> texture, float pixelsPerUnit = 100);  // all of it

  Ref<Texture2D> texture;
  Rect rect;                 // in pixels, from the lower left; without a width: the whole texture
  Vector2 pivot{0.5f, 0.5f};  // 0 to 1 within the rectangle
  float pixelsPerUnit = 100;
  Vector4 border;            // in pixels: left, bottom, right, top; what stays unstretched

  PROPERTY Bounds bounds() const;  // in units, around the pivot
  // The rectangle within the texture, from 0 to 1.
  PROPERTY Rect uvRect() const;
  HIDDEN Rect PixelRect() const;  // the rectangle with its true size

  // Its outline in units, around the pivot. When empty the sprite is its whole rectangle.
  List<Vector2> outline;
  List<int> outlineTriangles;

  // What renderers draw; made anew when one of the fields has changed.
  HIDDEN const Ref<Mesh>& GetMesh() const;

 private:
  struct Shape {
    Rect rect;
    Rect uv;
    Vector2 pivot;
    float pixelsPerUnit = 0;
    size_t outlinePoints = 0;
    bool operator==(const Shape&) const = default;
  };

  mutable Ref<Mesh> mesh;
  mutable Shape meshShape;
};

}  // namespace zarn
