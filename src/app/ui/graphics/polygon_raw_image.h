#pragma once

#include "engine/ui/graphics/image.h"

namespace zarn::Moxa::UI {

// A texture seen through a polygon. The vertices are places in an area of the real size, which fills the rectangle.
class PolygonRawImage : public RawImage {
 public:
  List<Vector2> m_vertices;
  List<int32_t> m_triangles;  // three vertices each
  int32_t m_realWidth = 100, m_realHeight = 100;
  Vector2 m_offset;  // moves the texture

  void SetOffset(int32_t x, int32_t y) { SetOffset(Vector2(static_cast<float>(x), static_cast<float>(y))); }
  void SetOffset(Vector2 offset);
  void SetRealSize();
  Rect GetOriginalRect() const;  // the real size around the pivot
  Vector2 GetUVPosition(Vector2 vertex) const;

  HIDDEN void PopulateMesh(MeshBuilder& mesh) override;
};

}  // namespace zarn::Moxa::UI
