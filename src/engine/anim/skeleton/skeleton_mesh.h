#pragma once

#include <span>

#include "engine/anim/skeleton/skeleton.h"
#include "engine/gfx/mesh.h"

namespace zarn {

// Neighbours in the draw order that are drawn with one material.
struct SkeletonSubmesh {
  int startSlot = 0;
  int endSlot = 0;            // behind the last one
  Ref<Material> material;     // as the atlas has it; null when nothing is seen
  bool forceSeparate = false;  // what follows belongs to the next part
};

// Begins anew at each separator, and where the material changes unless everything is drawn with the first one.
List<SkeletonSubmesh> SplitSkeleton(const Skeleton& skeleton, bool hasOneMaterial,
                                    const List<Ptr<SkeletonSlot>>& separators);

struct HIDDEN SkeletonMeshOptions {
  Color tint{1, 1, 1, 1};
  float scale = 1;
  bool premultipliesColors = false;
};
// Replaces the mesh's content by a submesh for each of these.
void FillSkeletonMesh(Mesh& mesh, const Skeleton& skeleton, std::span<const SkeletonSubmesh> submeshes,
                      const SkeletonMeshOptions& options = {});

}  // namespace zarn
