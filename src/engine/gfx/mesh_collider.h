#pragma once

#include <optional>

#include "engine/gfx/camera.h"
#include "engine/gfx/mesh.h"

namespace zarn {

// The triangles of a mesh, for rays.
class MeshCollider : public Component {
 public:
  Ref<Mesh> sharedMesh;  // null: that of the object's MeshFilter

  // How far it is from the ray's origin to the nearest triangle, seen from either side; nothing when it misses.
  std::optional<float> Raycast(const Ray& ray) const;
};

}  // namespace zarn
