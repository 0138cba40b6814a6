/*
 * Draws a skeleton on a canvas as one single submesh. Awake has the skeleton built, and each
 * rebuild picks the texture anew and, with it, a material registered for that texture. After that
 * Update moves the animation on and marks the vertices dirty, and PopulateMesh turns the pose of
 * that moment into vertices.
 */
#include "engine/anim/skeleton/skeleton_graphic.h"

#include <algorithm>

#include "engine/anim/skeleton/skeleton_mesh.h"
#include "engine/core/frame_time.h"

namespace zarn {

void SkeletonGraphic::Awake() {
  Graphic::Awake();
  Initialize(false);
}

void SkeletonGraphic::OnRebuilt() {
  // With one material and no separators the split gives exactly one submesh, whose material is the
  // first one found in the draw order.
  const auto seen = skeleton() ? SplitSkeleton(*skeleton(), true, {}) : List<SkeletonSubmesh>();
  texture = !seen.empty() && seen.front().material ? seen.front().material->mainTexture() : nullptr;
  if (const Ref<Material> custom = GetCustomMaterial(texture)) SetSharedMaterial(custom);
  SetAllDirty();
}

void SkeletonGraphic::Update() {
  Advance(FrameTime::deltaTime);
  SetVerticesDirty();
}

void SkeletonGraphic::SetCustomMaterial(Ref<Texture> replaced, Ref<Material> material) {
  // Removing the old entry first keeps one entry per texture, so GetCustomMaterial can take the
  // first match.
  std::erase_if(customMaterials, [&](const CustomMaterial& custom) { return custom.texture == replaced; });
  if (replaced == texture && material) SetSharedMaterial(material);
  customMaterials.push_back({std::move(replaced), std::move(material)});
}

Ref<Material> SkeletonGraphic::GetCustomMaterial(Ref<Texture> wanted) const {
  const auto found = std::ranges::find(customMaterials, wanted, &CustomMaterial::texture);
  return found != customMaterials.end() ? found->material : nullptr;
}

void SkeletonGraphic::PopulateMesh(MeshBuilder& builder) {
  if (!skeleton()) return;
  FillSkeletonMesh(builder.Target(), *skeleton(), SplitSkeleton(*skeleton(), true, {}),
                   {.tint = color(), .scale = unitsPerUnit});
}

}  // namespace zarn
