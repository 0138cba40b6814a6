/*
 * Maps a point, less the offset (w, h), into uvRect() as a share of px by py, neither of which may
 * be 0.
 */
#include "app/ui/layout/clip_mesh.h"

namespace zarn::Moxa::UI {

Vector2 ClipMesh::GetUVPosition(int32_t px, int32_t py, float sx, float sy, float w, float h) const {
  const Rect uv = uvRect();
  return {uv.x + (sx - w) * uv.width / static_cast<float>(px), uv.y + (sy - h) * uv.height / static_cast<float>(py)};
}

}  // namespace zarn::Moxa::UI
