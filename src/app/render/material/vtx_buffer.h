#pragma once

#include "engine/core/list.h"
#include "engine/gfx/mesh.h"

namespace zarn {

// Points and triangles on the way to a mesh.
class VtxBuffer {
 public:
  List<Vector3> vertices;
  List<Vector2> uvs;
  List<int32_t> indexs;

  int32_t FindVector3Index(Vector3 point, float tolerance) const;  // the first one so near; -1: none
  void AddTriangleByPos(Vector3 a, Vector3 b, Vector3 c);  // corners that stand there already are used again
  void AddSimpleQuad(Rect place);
  // Vertices in pixels move around the middle of the rectangle and become units; their old places give the texture
  // coordinates.
  void RemapPositionAndGenerateUV(Rect pixels, Vector2 scale, float pixelsPerUnit);
  Ref<Mesh> ToMesh() const;
  HIDDEN void ToMesh(Ref<Mesh>& mesh) const;  // made when there is none
};

}  // namespace zarn
