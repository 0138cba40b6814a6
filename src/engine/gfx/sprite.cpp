/*
 * Works out where a part of a texture lies in the world and within the texture, and builds the
 * mesh for it. The mesh is kept together with the measures it was built from, and GetMesh refills
 * the same object when they differ. With an outline, bounds goes through GetMesh too.
 */
#include "engine/gfx/sprite.h"

#include <algorithm>

namespace zarn {

Sprite::Sprite(Ref<Texture2D> texture, float pixelsPerUnit)
    : NamedObject(texture->name()), texture(std::move(texture)), pixelsPerUnit(pixelsPerUnit) {}

Rect Sprite::PixelRect() const {
  if (rect.width > 0 || !texture) return rect;
  return {0, 0, static_cast<float>(texture->width()), static_cast<float>(texture->height())};
}

Bounds Sprite::bounds() const {
  if (!outline.empty()) return GetMesh()->bounds();
  if (pixelsPerUnit <= 0) return {};
  const Vector2 size = PixelRect().size() / pixelsPerUnit;
  // 200 × 100 pixels at 100 per unit are 2 × 1 units; with the pivot at (0, 0) the centre lies at
  // (1, 0.5).
  return {size * (Vector2(0.5f, 0.5f) - pivot), size};
}

Rect Sprite::uvRect() const {
  if (!texture) return {0, 0, 1, 1};
  const float width = static_cast<float>(texture->width()), height = static_cast<float>(texture->height());
  const Rect pixels = PixelRect();
  return {pixels.x / width, pixels.y / height, pixels.width / width, pixels.height / height};
}

const Ref<Mesh>& Sprite::GetMesh() const {
  const Shape shape{PixelRect(), uvRect(), pivot, pixelsPerUnit, outline.size()};
  if (mesh && shape == meshShape) return mesh;
  meshShape = shape;
  if (!mesh) mesh = MakeRef<Mesh>(name());
  mesh->Clear();
  if (pixelsPerUnit <= 0) return mesh;
  const Vector2 size = PixelRect().size() / pixelsPerUnit;
  const Rect place(-(size * pivot), size);
  if (outline.empty()) {
    mesh->AddQuad(place, shape.uv);
    return mesh;
  }
  for (const Vector2 point : outline) {
    // The point's share of the rectangle: one 2 units wide with a centred pivot begins at -1, so x
    // = 0.5 gives u = 0.75.
    const float u = (point.x - place.x) / size.x, v = (point.y - place.y) / size.y;
    mesh->Vertices().push_back(
        {.position = point, .uv = {shape.uv.x + u * shape.uv.width, shape.uv.y + v * shape.uv.height, 0, 0}});
  }
  std::vector<uint32_t>& triangles = mesh->Triangles();
  // One or two indices left over at the end make no triangle and are ignored.
  for (size_t i = 0; i + 2 < outlineTriangles.size(); i += 3) {
    const int corners[] = {outlineTriangles[i], outlineTriangles[i + 1], outlineTriangles[i + 2]};
    // Authored data may name points that aren't there.
    if (std::any_of(corners, corners + 3, [&](int corner) { return corner < 0 || corner >= outline.Count(); })) continue;
    for (int corner : corners) triangles.push_back(static_cast<uint32_t>(corner));
  }
  mesh->MarkChanged();
  return mesh;
}

}  // namespace zarn
