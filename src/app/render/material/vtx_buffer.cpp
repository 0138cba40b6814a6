/*
 * Gathers vertices, texture coordinates and triangle indexes, then copies them into a mesh. An
 * index counts places in vertices, and uvs belong to vertices by position. AddTriangleByPos adds
 * no uvs; RemapPositionAndGenerateUV makes them for all vertices, and ToMesh uses zero where one
 * is lacking.
 */
#include "app/render/material/vtx_buffer.h"

namespace zarn {

int32_t VtxBuffer::FindVector3Index(Vector3 point, float tolerance) const {
  const auto isNear = [&](Vector3 vertex) { return (vertex - point).SqrMagnitude() < tolerance * tolerance; };
  const auto found = std::ranges::find_if(vertices, isNear);
  return found != vertices.end() ? static_cast<int32_t>(found - vertices.begin()) : -1;
}

void VtxBuffer::AddTriangleByPos(Vector3 a, Vector3 b, Vector3 c) {
  for (const Vector3& corner : {a, b, c}) {
    // Corners are looked up one after another, so two of the same triangle that lie nearer than
    // 0.001 also share an index.
    int32_t index = FindVector3Index(corner, 0.001f);
    if (index < 0) {
      index = vertices.Count();
      vertices.push_back(corner);
    }
    indexs.push_back(index);
  }
}

void VtxBuffer::AddSimpleQuad(Rect place) {
  // Indexes start after the vertices present: with four there, they are 4, 5, 6, 4, 6, 7. The uvs
  // fit only if there were as many as vertices before.
  const int32_t first = vertices.Count();
  vertices.insert(vertices.end(), {Vector3(place.x, place.y), Vector3(place.x, place.yMax()),
                                   Vector3(place.xMax(), place.yMax()), Vector3(place.xMax(), place.y)});
  uvs.insert(uvs.end(), {{0, 0}, {0, 1}, {1, 1}, {1, 0}});
  for (const int32_t corner : {0, 1, 2, 0, 2, 3}) indexs.push_back(first + corner);
}

void VtxBuffer::RemapPositionAndGenerateUV(Rect pixels, Vector2 scale, float pixelsPerUnit) {
  // The last pixel gets 1: in a width of 5, place 4 gives 4 / 4. Size 1 would divide by zero and
  // gives 0.
  const auto part = [](float place, float size) { return size != 1 ? place / (size - 1) : 0; };
  uvs.clear();
  for (Vector3& vertex : vertices) {
    // The uv must be taken before the next line overwrites the place in pixels.
    uvs.push_back({part(vertex.x, pixels.width), part(vertex.y, pixels.height)});
    vertex = (vertex.XY() - pixels.center()) * scale / pixelsPerUnit;
  }
}

Ref<Mesh> VtxBuffer::ToMesh() const {
  Ref<Mesh> mesh;
  ToMesh(mesh);
  return mesh;
}

void VtxBuffer::ToMesh(Ref<Mesh>& mesh) const {
  if (!mesh) mesh = MakeRef<Mesh>();
  mesh->Clear();
  for (size_t i = 0; i < vertices.size(); ++i) {
    const Vector2 uv = i < uvs.size() ? uvs[i] : Vector2();
    mesh->Vertices().push_back({.position = vertices[i], .uv = {uv.x, uv.y, 0, 0}});
  }
  mesh->SetTriangles(indexs);
  mesh->MarkChanged();
}

}  // namespace zarn
