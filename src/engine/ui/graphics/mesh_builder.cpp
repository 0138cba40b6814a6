/*
 * Appends vertices and triangles to a mesh that it refers to but doesn't own, and gives access to
 * single vertices by index. Both ways of adding a quad end in the same function, which shares four
 * new vertices between two triangles.
 */
#include "engine/ui/graphics/mesh_builder.h"

#include "engine/core/access.h"

namespace zarn {

void MeshBuilder::AddVert(Vector3 position, Color32 color, Vector4 uv) {
  mesh.Vertices().push_back({.position = position, .color = color, .uv = uv});
}

void MeshBuilder::AddTriangle(int a, int b, int c) {
  // All three are checked before one is stored, so a wrong index leaves no partial triangle
  // behind. A negative one becomes huge by the cast and fails too.
  for (int corner : {a, b, c}) At(mesh.Vertices(), static_cast<size_t>(corner));
  for (int corner : {a, b, c}) mesh.Triangles().push_back(static_cast<uint32_t>(corner));
}

Vertex MeshBuilder::GetUIVertex(int index) const { return At(mesh.Vertices(), static_cast<size_t>(index)); }
void MeshBuilder::SetUIVertex(const Vertex& vertex, int index) { At(mesh.Vertices(), static_cast<size_t>(index)) = vertex; }

List<Vertex> MeshBuilder::GetUIVertexStream() const {
  List<Vertex> stream;
  for (int submesh = 0; submesh < mesh.subMeshCount(); ++submesh) {
    for (uint32_t corner : mesh.Triangles(submesh)) stream.push_back(mesh.Vertices()[corner]);
  }
  return stream;
}

void MeshBuilder::AddQuad(const Rect& place, const Rect& uv, Color32 color, int submesh) {
  const Vector2 corners[] = {place.min(), {place.x, place.yMax()}, place.max(), {place.xMax(), place.y}};
  const Vector2 uvs[] = {uv.min(), {uv.x, uv.yMax()}, uv.max(), {uv.xMax(), uv.y}};
  AddQuad(corners, uvs, color, submesh);
}

void MeshBuilder::AddQuad(const Vector2 (&corners)[4], const Vector2 (&uvs)[4], Color32 color, int submesh) {
  // Indices count through the whole mesh, whatever the submesh: a second quad gets 4, 5, 6, 6, 7,
  // 4.
  const auto first = static_cast<uint32_t>(mesh.vertexCount());
  for (int i = 0; i < 4; ++i) AddVert(corners[i], color, {uvs[i].x, uvs[i].y, 0, 0});
  std::vector<uint32_t>& triangles = mesh.Triangles(submesh);
  for (uint32_t corner : {0u, 1u, 2u, 2u, 3u, 0u}) triangles.push_back(first + corner);
}

}  // namespace zarn
