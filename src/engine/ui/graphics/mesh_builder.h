#pragma once

#include "engine/core/list.h"
#include "engine/gfx/mesh.h"

namespace zarn {

// Fills the mesh of a graphic, and lets others change it afterwards.
class MeshBuilder {
 public:
  HIDDEN explicit MeshBuilder(Mesh& mesh) : mesh(mesh) {}

  PROPERTY int currentVertCount() const { return mesh.vertexCount(); }
  void Clear() { mesh.Clear(); }
  void AddVert(const Vertex& vertex) { mesh.Vertices().push_back(vertex); }
  void AddVert(Vector3 position, Color32 color, Vector4 uv);
  void AddTriangle(int a, int b, int c);  // IndexError unless these vertices exist
  Vertex GetUIVertex(int index) const;    // IndexError, as the next one
  void SetUIVertex(const Vertex& vertex, int index);
  // The corners of all triangles one after the other: six for each quad.
  List<Vertex> GetUIVertexStream() const;

  // The usual parts of graphics. The corners of a quad come in the order lower left, upper left, upper right,
  // lower right.
  HIDDEN void AddQuad(const Rect& place, const Rect& uv, Color32 color, int submesh = 0);
  HIDDEN void AddQuad(const Vector2 (&corners)[4], const Vector2 (&uvs)[4], Color32 color, int submesh = 0);
  HIDDEN Mesh& Target() { return mesh; }

 private:
  Mesh& mesh;
};

}  // namespace zarn
