/*
 * Finds the nearest hit of a ray on a mesh by testing its triangles one after another in world
 * space. Each cast transforms all vertices again, so its cost grows with the size of the mesh.
 */
#include "engine/gfx/mesh_collider.h"

#include <algorithm>
#include <cmath>

#include "engine/gfx/renderer.h"
#include "engine/scene/transform.h"

namespace zarn {
namespace {

// Solves origin + distance * direction = a + u * first + v * second. The distance is counted in
// lengths of the direction, so it is a world distance only when that has length 1.
std::optional<float> FindTriangle(const Ray& ray, Vector3 a, Vector3 b, Vector3 c) {
  const Vector3 first = b - a, second = c - a, across = ray.direction.Cross(second);
  const float slope = first.Dot(across);
  if (std::abs(slope) < 1e-12f) return std::nullopt;  // seen from its edge
  const Vector3 from = ray.origin - a, up = from.Cross(first);
  const float u = from.Dot(across) / slope, v = ray.direction.Dot(up) / slope, distance = second.Dot(up) / slope;
  // The negated form also turns NaN into a miss.
  if (!(u >= 0 && v >= 0 && u + v <= 1 && distance >= 0)) return std::nullopt;
  return distance;
}

}  // namespace

std::optional<float> MeshCollider::Raycast(const Ray& ray) const {
  const Ptr<MeshFilter> filter = GetComponent<MeshFilter>();
  const Ref<Mesh> mesh = sharedMesh || !filter ? sharedMesh : filter->sharedMesh;
  if (!mesh) return std::nullopt;
  const Matrix4x4& toWorld = transform().localToWorldMatrix();
  std::vector<Vector3> places;
  // Corners index this list directly, so shared vertices are transformed just once.
  for (const Vertex& vertex : mesh->Vertices()) places.push_back(toWorld.MultiplyPoint(vertex.position));
  std::optional<float> nearest;
  for (int submesh = 0; submesh < mesh->subMeshCount(); ++submesh) {
    const std::vector<uint32_t>& corners = mesh->Triangles(submesh);
    for (size_t i = 0; i + 2 < corners.size(); i += 3) {
      const auto distance = FindTriangle(ray, places[corners[i]], places[corners[i + 1]], places[corners[i + 2]]);
      if (distance) nearest = std::min(nearest.value_or(*distance), *distance);
    }
  }
  return nearest;
}

}  // namespace zarn
