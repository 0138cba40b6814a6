/*
 * Keeps vertices and groups of triangle corners, and works out their bounding box on demand.
 * Changes made through the methods here end in MarkChanged, which raises the version and marks the
 * box as old unless it was set by hand; bounds recomputes an old box when asked. Code that writes
 * through the reference accessors has to call MarkChanged itself. Triangles are checked against
 * the vertices, so the vertices must be filled in first.
 */
#include "engine/gfx/mesh.h"

#include "engine/core/json.h"
#include "engine/gfx/texture.h"

namespace zarn {

Mesh::Mesh(std::string name) : NamedObject(std::move(name)) {}
Mesh::~Mesh() = default;

// The version and the device copy are left out, so the new mesh starts at version 1 with no device
// copy.
Mesh::Mesh(const Mesh& other)
    : NamedObject(other),
      isReadable(other.isReadable),
      ownVertices(other.ownVertices),
      submeshes(other.submeshes),
      box(other.box),
      isBoxOld(other.isBoxOld),
      isBoxGiven(other.isBoxGiven) {}

// The lists are emptied one by one, which keeps their memory and the number of submeshes. A box
// set by hand is dropped before MarkChanged, as otherwise the box would not count as old.
void Mesh::Clear() {
  ownVertices.clear();
  for (auto& submesh : submeshes) submesh.clear();
  isBoxGiven = false;
  MarkChanged();
}

void Mesh::SetVertices(List<Vertex> vertices) {
  // Old corners could point past the end of a shorter list. With as many vertices or more they
  // stay valid.
  if (vertices.size() < ownVertices.size()) {
    for (auto& submesh : submeshes) submesh.clear();
  }
  ownVertices.assign(vertices.begin(), vertices.end());
  MarkChanged();
}

List<int> Mesh::GetTriangles(int submesh) const {
  const std::vector<uint32_t>& corners = Triangles(submesh);
  return {corners.begin(), corners.end()};
}

void Mesh::SetTriangles(const List<int>& corners, int submesh) {
  if (corners.size() % 3 != 0) throw ArgumentError("Every triangle needs three vertices.");
  // Checking before the first write leaves the mesh as it was when a corner is refused. A negative
  // corner becomes a huge size_t and fails too.
  for (int corner : corners) At(ownVertices, static_cast<size_t>(corner));
  Triangles(submesh).assign(corners.begin(), corners.end());
  MarkChanged();
}

std::vector<uint32_t>& Mesh::Triangles(int submesh) {
  if (submesh < 0) ThrowIndex(submesh, submeshes.size());
  // Writing to submesh 2 of a mesh with one submesh creates 1 and 2. Growing can move the lists,
  // so a reference from an earlier call may no longer be valid.
  if (submesh >= subMeshCount()) SetSubMeshCount(submesh + 1);
  return submeshes[static_cast<size_t>(submesh)];
}

const std::vector<uint32_t>& Mesh::Triangles(int submesh) const {
  // One shared empty list gives callers a reference that stays valid.
  static const std::vector<uint32_t> none;
  return submesh >= 0 && submesh < subMeshCount() ? submeshes[static_cast<size_t>(submesh)] : none;
}

void Mesh::MarkChanged() {
  isBoxOld = !isBoxGiven;
  ++version;
}

// A smaller count drops the last submeshes with their triangles.
void Mesh::SetSubMeshCount(int count) {
  if (count < 0) ThrowIndex(count, submeshes.size());
  submeshes.resize(static_cast<size_t>(count));
  MarkChanged();
}

const Bounds& Mesh::bounds() const {
  // This writes to mutable members although the method is const, so threads must not ask for an
  // old box at the same time.
  if (isBoxOld) {
    box = ownVertices.empty() ? Bounds() : Bounds(ownVertices[0].position, {});
    for (const Vertex& vertex : ownVertices) box.Encapsulate(vertex.position);
    isBoxOld = false;
  }
  return box;
}

void Mesh::SetBounds(const Bounds& bounds) {
  box = bounds;
  isBoxGiven = true;
  isBoxOld = false;
}

void Mesh::AddQuad(const Rect& place, const Rect& uv, Color32 color, float z, int submesh) {
  // The four corners go lower left, upper left, upper right, lower right. With 8 vertices already
  // there, the triangles are 8, 9, 10 and 10, 11, 8.
  const auto first = static_cast<uint32_t>(ownVertices.size());
  const float xs[] = {place.x, place.x, place.xMax(), place.xMax()}, ys[] = {place.y, place.yMax(), place.yMax(), place.y};
  const float us[] = {uv.x, uv.x, uv.xMax(), uv.xMax()}, vs[] = {uv.y, uv.yMax(), uv.yMax(), uv.y};
  for (int i = 0; i < 4; ++i) {
    ownVertices.push_back({.position = {xs[i], ys[i], z}, .color = color, .uv = {us[i], vs[i], 0, 0}});
  }
  std::vector<uint32_t>& triangles = Triangles(submesh);
  for (uint32_t corner : {0u, 1u, 2u, 2u, 3u, 0u}) triangles.push_back(first + corner);
  MarkChanged();
}

namespace {

// Parts that the data lacks keep their value from result, so the colour [1, 0, 0] keeps the alpha
// 1 passed in by ReadJson.
Vector4 ReadVector(const Json& data, Vector4 result) {
  float* const parts[] = {&result.x, &result.y, &result.z, &result.w};
  for (size_t i = 0; i < std::min<size_t>(data.Size(), 4); ++i) *parts[i] = data[i].ToFloat();
  return result;
}

List<int> ReadTriangles(const Json& data, size_t vertexCount) {
  List<int> corners;
  for (const Json& item : data.Items()) {
    // SetTriangles would refuse this too, but here the failure is raised on the JSON item
    // concerned.
    if (item.To<uint32_t>() >= vertexCount) item.Fail("There is no such vertex.");
    corners.push_back(item.ToInt());
  }
  if (corners.size() % 3 != 0) data.Fail("Every triangle needs three vertices.");
  return corners;
}

}  // namespace

void Mesh::ReadJson(const Json& data) {
  Clear();
  const Json &places = data["vertices"], &uvs = data["uv"], &normals = data["normals"], &colors = data["colors"];
  for (size_t i = 0; i < places.Size(); ++i) {
    Vertex vertex;
    const Vector4 place = ReadVector(places[i], {});
    vertex.position = {place.x, place.y, place.z};
    // The other lists may be shorter than the vertices; the rest keep the defaults of Vertex, such
    // as the normal (0, 0, -1).
    if (i < uvs.Size()) vertex.uv = ReadVector(uvs[i], {});
    if (i < normals.Size()) {
      const Vector4 normal = ReadVector(normals[i], {});
      vertex.normal = {normal.x, normal.y, normal.z};
    }
    if (i < colors.Size()) {
      const Vector4 color = ReadVector(colors[i], {1, 1, 1, 1});
      vertex.color = Color(color.x, color.y, color.z, color.w);
    }
    ownVertices.push_back(vertex);
  }
  const Json& triangles = data["triangles"];
  // The first item tells the two forms apart. An empty list takes the other branch, where
  // SetTriangles still marks the new vertices as changed.
  if (triangles.Size() > 0 && triangles[0].IsList()) {
    for (size_t i = 0; i < triangles.Size(); ++i) {
      SetTriangles(ReadTriangles(triangles[i], ownVertices.size()), static_cast<int>(i));
    }
  } else {
    SetTriangles(ReadTriangles(triangles, ownVertices.size()));
  }
}

const Ref<Mesh>& Mesh::FullScreen() {
  // The mesh is made at first use and never deleted, so it outlives other static objects at exit.
  static auto* mesh = [] {
    auto* made = new Ref<Mesh>(MakeRef<Mesh>("FullScreen"));
    // The long edge from (-1, 3) to (3, -1) passes through (1, 1), so the square from -1 to 1 is
    // covered. There uv runs from 0 to 1, though it reaches 2 at the far corners.
    for (const Vector2 corner : {Vector2(-1, -1), Vector2(-1, 3), Vector2(3, -1)}) {
      (*made)->Vertices().push_back({.position = corner, .uv = {corner.x / 2 + 0.5f, corner.y / 2 + 0.5f, 0, 0}});
    }
    (*made)->SetTriangles({0, 1, 2});
    return made;
  }();
  return *mesh;
}

}  // namespace zarn
