/*
 * Draws a list of triangles whose vertices are given in an area of the real size, and stretches
 * that area over the rectangle. PopulateMesh takes each vertex's place and, through GetUVPosition,
 * its part of the texture from GetOriginalRect.
 */
#include "app/ui/graphics/polygon_raw_image.h"

namespace zarn::Moxa::UI {

void PolygonRawImage::SetOffset(Vector2 offset) {
  m_offset = offset;
  SetVerticesDirty();
}

void PolygonRawImage::SetRealSize() {
  rectTransform().SetSize(0, static_cast<float>(m_realWidth));
  rectTransform().SetSize(1, static_cast<float>(m_realHeight));
}

Rect PolygonRawImage::GetOriginalRect() const {
  const Vector2 size(static_cast<float>(m_realWidth), static_cast<float>(m_realHeight));
  return {rectTransform().pivot() * size * -1, size};
}

Vector2 PolygonRawImage::GetUVPosition(Vector2 vertex) const {
  const Rect source = GetOriginalRect(), uv = uvRect();
  // Subtracting the offset moves the picture along with it, while the polygon stays. In an area of
  // 100 with a central pivot, the vertex at x = 0 with an offset of 10 reads u = 0.4.
  const Vector2 way = vertex - source.min() - m_offset;
  return {uv.x + way.x * uv.width / source.width, uv.y + way.y * uv.height / source.height};
}

void PolygonRawImage::PopulateMesh(MeshBuilder& mesh) {
  mesh.Clear();
  if (m_vertices.empty() || m_triangles.empty() || !texture() || m_realWidth <= 0 || m_realHeight <= 0) return;
  const Rect source = GetOriginalRect(), place = pixelAdjustedRect();
  for (const Vector2 vertex : m_vertices) {
    const Vector2 uv = GetUVPosition(vertex), part = vertex - source.min();
    mesh.AddVert({place.x + place.width / source.width * part.x, place.y + place.height / source.height * part.y, 0},
                 Color32(color()), {uv.x, uv.y, 0, 0});
  }
  // One or two indices left over at the end are ignored.
  for (size_t i = 0; i + 2 < m_triangles.size(); i += 3)
    mesh.AddTriangle(m_triangles[i], m_triangles[i + 1], m_triangles[i + 2]);
}

}  // namespace zarn::Moxa::UI
