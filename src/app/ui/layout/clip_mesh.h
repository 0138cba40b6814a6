#pragma once

#include "app/ui/graphics/polygon_raw_image.h"

namespace zarn::Moxa::UI {

// The same with what authors draw it with.
class ClipMesh : public PolygonRawImage {
 public:
  List<Vector2> tmpVertices;
  Vector2 m_editAddSpan;
  bool m_editMode = false, m_keepNativeSize = true, Drawing = false;

  using PolygonRawImage::GetUVPosition;
  Vector2 GetUVPosition(int32_t px, int32_t py, float sx, float sy, float w, float h) const;
};

}  // namespace zarn::Moxa::UI
