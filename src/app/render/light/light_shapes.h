#pragma once

#include "engine/core/list.h"
#include "engine/gfx/sprite.h"

namespace zarn {

// Where the falloff around a free shape goes: along the middle of the two edges, or so that it is equally wide
// beside both of them.
enum class ExtrusionType : int32_t { A = 0, B = 1 };

// Meshes in the shape of a light. The third texture coordinate of a vertex is 1 inside and 0 where the falloff ends.
// Each makes the mesh when there is none, and returns the bounds.
class LightUtility {
 public:
  static Bounds GenerateParametricMesh(Ref<Mesh>& mesh, float radius, float falloff, Vector2 falloffOffset, float angle,
                                       int sides);
  static Bounds GenerateShapeMesh(Ref<Mesh>& mesh, const List<Vector2>& path, float falloff, Vector2 falloffOffset,
                                  ExtrusionType extrusion);
  static Bounds GenerateSpriteMesh(Ref<Mesh>& mesh, Ref<Sprite> sprite, float scale = 1);
  static Bounds GenerateFanMesh(Ref<Mesh>& mesh, float radius, float angle);

  // For each point of a closed path the way that its falloff goes. Points on top of each other and sharp turns back
  // take the normal of an edge beside them.
  HIDDEN static List<Vector2> GetFalloffShape(const List<Vector2>& path, ExtrusionType extrusion);
};

}  // namespace zarn
